// What each skill does to the scene of skirmish.h, worked out on paper.
#include <gmock/gmock.h>

#include <set>

#include "battle/groups/battle_group_manager.h"
#include "tests/battle/hero_skills/skirmish.h"

namespace battle {
namespace {

using namespace data::ERId;

struct CastCase {
  int rid;
  const char* settings;
  const char* outcome;
  int draws = 0;
  std::set<int> effects;  // effects that the cast and its states play, except those of stuns
  int textNumber = 0;     // the first number of the last battle text
  const char* summons = "";
};

// From the caster: spear 8 ahead, rear 8.5 behind, tower 11.7 and knight 13.9 away and both a little over 30 degrees
// aside, lord 20 and pike 22 ahead, bow 45.6 and duke 50 away. A body adds 1 to the reach of most strikes.
const CastCase Casts[] = {
    // Around the caster.
    {SKILL_EARTHQUAKE,
     "DamageRadius:12, KnockbackDuration:5, KnockbackForce:30",
     "spear -600 knocked, rear -600 knocked, tower -600",
     0,
     {10001},
     1800},
    {SKILL_ICE_BLAST,
     "DamageRadius:12, DurationSecond:6",
     "spear -600 speed-20% swing+20%, rear -600 speed-20% swing+20%, tower -600",
     0,
     {10084},
     1800},
    {SKILL_BLADE_SPIN,
     "DamageRadius:9, DurationSecond:6",
     "spear -600 armor-20, rear -600 armor-20",
     0,
     {10085, 10086},
     1200},
    // 250 percent count as twice.
    {SKILL_MECH_CYCLONE,
     "RepeatCount:3, RepeatInterval:6, DamageRadius:12, TowerDamageFactor:250",
     "spear -1800, rear -1800, tower -3600",
     0,
     {10082, 10083},
     2400},

    // In a sector. The wave goes by middles, the others by bodies. 600 / 7 is 85.
    {SKILL_SHOCK_WAVE,
     "DamageRadius:21, DamageTheta:60, StunDuration:2",
     "spear -600 stun, lord -600 stun",
     0,
     {10012},
     1200},
    {SKILL_THUNDER_STRIKE,
     "DamageRadius:22, DamageTheta:60, StunDuration:2",
     "spear -600 stun, knight -600 stun, pike -600 stun, lord -600 stun, tower -600",
     0,
     {10045},
     3000},
    {SKILL_SHADOW_WOLF, "DamageRadius:10, DamageTheta:90, StunDuration:2", "spear -600 stun", 0, {10045}, 600},
    {SKILL_BULLET_BARRAGE,
     "RepeatCount:7, RepeatInterval:5, DamageRadius:15, DamageTheta:90",
     "spear -595, knight -595, tower -595",
     0,
     {10089},
     1785},

    // Along a line. The slash strikes last at 18.4, which with its radius and a body just reaches the pike.
    {SKILL_CROSS_SLASH,
     "RepeatInterval:5, DamageRadius:3, MoveSpeed:10, Distance:20",
     "spear -600, pike -600, lord -600",
     0,
     {10102},
     600},
    {SKILL_TORNADO,
     "RepeatInterval:2, DamageRadius:2, MoveSpeed:20, Distance:30, BlowOffDuration:1, StunDuration:2",
     "spear -600 whirled, pike -600 thrown, lord -600 thrown",
     1,
     {10017},
     1800},
    // The knight stands beside the narrow box, but inside the circle through its corners.
    {SKILL_STONE_BURST,
     "DamageAreaWidth:20, DamageAreaHeight:4, ForwardDistance:2, StunDuration:2, BlowDuration:1",
     "spear -600 thrown, knight thrown, pike -600 thrown, lord -600 thrown",
     0,
     {10091},
     1800},
    {SKILL_SOUL_HUNTER,
     "DamageAreaWidth:10, DamageAreaHeight:14, ForwardDistance:2, StunDuration:2, BlowDuration:1",
     "spear -600 thrown, knight -600 thrown, tower -600",
     0,
     {10091},
     1800},
    {SKILL_BURST_LIGHT,
     "DamageRadius:4, TargetHeroDamageFactor:150, OtherHeroDamageFactor:75",
     "spear -600, pike -600, lord -900, duke -450",
     0,
     {10087, 10088},
     2550},
    // The arcs pass 8.2 beside the spear, one over the knight and one over the tower, and meet on the lord.
    {SKILL_WIND_AXE,
     "DamageRadius:2, FlyingDistance:20, FlyingSpeed:20, HeroDamageFactor:50",
     "knight -600, pike -1200, lord -600, tower -600",
     0,
     {10105, 10106},
     3000},

    // About the nearest hero, from whom the knight is 10.6 away, the tower 11.7 and the spear 12. A push draws thrice.
    {SKILL_RAGE_OF_EARTH,
     "RepeatCount:4, RepeatInterval:3, DamageRadius:12, BlowOffDuration:1, PushBackForce:8, RiderDamageFactor:150",
     "spear -600 pushed, knight -900 pushed, pike -600 pushed, lord -600 thrown, tower -600",
     9,
     {10081},
     3300},
    {SKILL_FIRESTORM, "DamageRadius:3, HeroDamageFactor:200", "pike -600, lord -1200", 0, {10076}, 1800},
    {SKILL_DARK_NECROMANCE,
     "DamageRadius:10, HeroDamageFactor:150",
     "knight -600, pike -600, lord -900",
     0,
     {10076},
     2100},
    {SKILL_POWER_OF_SOLEMN,
     "DamageAreaRadius:3, StunDuration:2, HeroDamageFactor:150",
     "pike -600 stun, lord -900 stun",
     0,
     {10034, 10035},
     1500},
    {SKILL_OCEAN_RUSH,
     "HeroDamageFactor:150, DamageRadius:3, SecondTargetMaxFindDistance:60",
     "pike -600, lord -900, duke -900",
     0,
     {10103, 10104},
     900},

    // On a group. The caster's troop has its middle at (102, 48), to which the rear is nearer than the spear.
    {SKILL_RAIN_OF_ARROWS,
     "ArrowAreaRadius:1, ArrowNumber:5, ArrorDamageRadius:1",
     "rear -3000",
     25,
     {10051, 10053, 10054},
     600},
    {SKILL_FIRE_METEOR, "StunDuration:2", "bow -600 stun", 0, {}, 600},
    {SKILL_SUPER_POWER,
     "RepeatCount:3, RepeatInterval:4, BombAreaRadius:1, DamageRadius:1, TowerDamageFactor:150",
     "tower -2700",
     6,
     {},
     900},
    {SKILL_SUPER_BOMB,
     "DamageRadius:2, RangedDamageFactor:150, TowerDamageFactor:150",
     "spear -600 knocked, rear -600 knocked",
     0,
     {},
     600},
    {SKILL_ULTRA_CYCLONE,
     "DamageRadius:8, BlowOffDuration:1, StunDuration:2",
     "spear -600 whirled, knight -600 whirled, tower -600",
     2,
     {10097},
     1800},
    {SKILL_POISON, "DurationSecond:5", "spear -1200 poison speed-20%", 0, {10042}, -20},
    {SKILL_WEAKNESS,
     "DurationSecond:8, DecreaseDamagePercentage:30, DecreaseAttackSpeedPercentage:15",
     "spear damage-30% swing+15%",
     0,
     {},
     -30},

    // On single enemies. The lord has lost half of his hit points.
    {SKILL_LIGHTNING, "StunDuration:2", "lord -600 stun, duke -600 stun", 0, {10002}, 1200},
    {SKILL_REFINED_AXE, "FindRadius:25, DamageFactor:10", "lord -900"},
    {SKILL_SNIPE, "SkillPointBonus:2", "lord -600"},

    // The tutorial. Sixteen arrows draw five times each. The numbers that these show are made up.
    {SKILL_RAIN_OF_ARROWS_TUTORIAL, "", "spear -1000", 80, {10048, 10049}},
    {SKILL_THUNDER_STRIKE_TUTORIAL, "DamageRadius:1, DamageTheta:1, StunDuration:2", "spear -1000 stun", 0, {10045}},
    {SKILL_FIRE_METEOR_TUTORIAL,
     "",
     "spear -1000, knight -1000, pike -1000, lord -1000, rear -1000, bow -1000, duke -1000",
     0,
     {10032}},

    // Heals. The touch ticks after 0, 2 and 4 seconds, with 600 / 5 x 2 points.
    {SKILL_RECOVER_TARGET, "HealPoint:700", ""},
    {SKILL_PRAY_HEAL, "HealPoint:700", "rider +700, shield +700, captain +700", 0, {10018}},
    {SKILL_ACUPUNCTURE, "HeroCureFactor:50", "rider +600, shield +600, captain +300", 0, {10018}},
    {SKILL_TOUCH_OF_HOLY_SPIRTE,
     "DurationSecond:5, Interval:2",
     "shield +720 cure armor+20%, captain +720 cure armor+20%",
     0,
     {10046, 10061},
     20},
    {SKILL_HEALTH_RING, "HealRadius:12, CallerCureFactor:150", "guard +600, caster +900, rider +600", 0, {10075}},
    {SKILL_LIGHT_OF_HILL, "HealRadius:5, HeroCureFactor:250", "shield +600, captain +1200", 0, {10074}},

    // Shields. The flames burn after 1 and 2.5 seconds.
    {SKILL_HOLY_SHIELD, "MaxDamageAbsorb:1000, MaxDurationSeconds:2", "rider immune"},
    {SKILL_MANA_SHIELD,
     "DurationSecond:5",
     "guard ward+20, caster ward+20, rider ward+20, shield ward+20, captain ward+20, scout ward+20",
     0,
     {10041},
     20},
    {SKILL_FLAME_SHIELD,
     "DurationSecond:3, FlameDamageInterval:15, FlameDamageRadius:8",
     "caster flames armor+20, spear -1200, rear -1200",
     0,
     {10033, 10060},
     20},
    {SKILL_COMMAND_TO_SHIELD, "Duration:5", "shield armor+2000%, captain armor+2000%", 0, {10039}, 20},
    {SKILL_TORTOISE, "ImmuneDuration:2", "caster +600 immune", 0, {10077}},

    // Buffs.
    {SKILL_BLOODTHIRSTY,
     "DurationSecond:2",
     "guard speed+20% swing-20%, caster speed+20% swing-20%, rider speed+20% swing-20%",
     0,
     {10078, 10079},
     20},
    {SKILL_RAGE_OF_DRAGON,
     "DurationSecond:2",
     "guard armor+20% ward+20%, caster armor+20% ward+20%, rider armor+20% ward+20%",
     0,
     {10072, 10073},
     20},
    {SKILL_WOLF_BLOODTHIRSTY, "DurationSecond:2", "guard steal, caster steal, rider steal", 0, {10070, 10071}},
    {SKILL_POWER_OF_BARBARIAN,
     "DurationSecond:2",
     "guard damage+20%, caster damage+20%, rider damage+20%, shield damage+20%, captain damage+20%",
     0,
     {10098, 10099},
     20},
    {SKILL_DIVINE_POWER,
     "AttackDamageFactor:30, IncreaseAttackDamagePercentage:33, DecreaseDamageMadePercentage:40, DurationSecond:2",
     "shield damage+30% taken-40%, captain damage+30% taken-40%",
     0,
     {10020},
     33},
    {SKILL_RAGE_OF_TITAN, "DurationSecond:2", "caster spray damage+50 swing-20%", 0, {10043}, 20},
    {SKILL_HUGE_STONE, "DurationSecond:2", "caster spray damage+50 swing-20%", 0, {10043}, 20},
    {SKILL_SPRINT_MARCH,
     "IncreaseMoveSpeedPercentage:50, DurationSecond:2, AffectRadius:12, RationToAffect:90",
     "guard speed+50%, caster speed+50%, rider speed+50%",
     0,
     {10019}},
    {SKILL_KNIGHT_RAGE,
     "IncreaseMoveSpeedPercentage:30, IncreaseAttackSpeedPercentage:40, DurationSecond:2, AffectedRadius:9",
     "rider speed+30% swing-40%",
     0,
     {10019},
     30},
    {SKILL_SOUL_LINK, "Duration:2", "rider link, scout link", 0, {10043, 10046}},

    // Summons draw twice for each slot and thrice for each soldier. A fifth is a little less than 0.2.
    {SKILL_REINFORCEMENT, "SummonNum:3", "", 15, {10003}, 0, "3 of record 4 with their own hit points"},
    {SKILL_CALL_THE_APPARITION, "", "", 100, {10003}, 0, "20 of record 5 with 5000 hit points"},
    {SKILL_SOUL_SPLIT, "", "", 10, {10109}, 0, "2 of record 31 with 1999 hit points"},
};

std::string SummonsSince(int groupCount) {
  if (BattleGroupManager::GroupCount() == groupCount) return "";
  const UnitGroup& troop = *BattleGroupManager::FindUnitGroup(Side::Player).back();
  const Unit& unit = *troop.UnitList().at(0);
  const bool isOwn = unit.MaxHitPoint == UnitHelper::GetMaxHitPoint(unit.RID);
  return fmt::format("{} of record {} with {} hit points", troop.MemberNum(), unit.RID,
                     isOwn ? "their own" : std::to_string(unit.MaxHitPoint));
}

TEST(HeroSkillCasts, DoWhatWasWorkedOutOnPaper) {
  constexpr int StunEffect = 10016;
  for (const CastCase& cast : Casts) {
    SCOPED_TRACE(fmt::format("skill {}", cast.rid));
    Skirmish scene;
    const int groupCount = BattleGroupManager::GroupCount();
    ASSERT_TRUE(scene.Cast(cast.rid, cast.settings));
    scene.Settle();

    EXPECT_EQ(scene.Outcome(), cast.outcome);
    EXPECT_EQ(scene.TakeDraws(), cast.draws);
    EXPECT_EQ(SummonsSince(groupCount), cast.summons);
    std::set<int> effects;
    for (const cue::Effect& effect : scene.Cues<cue::Effect>())
      if (effect.rid != StunEffect) effects.insert(effect.rid);
    EXPECT_EQ(effects, cast.effects);
    const std::vector<cue::Text> texts = scene.Cues<cue::Text>();
    const int number = texts.empty() ? 0 : texts.back().first.number;
    if (cast.rid >= SKILL_RAIN_OF_ARROWS_TUTORIAL)
      EXPECT_GE(number, 100'000);
    else
      EXPECT_EQ(number, cast.textNumber);
  }
}

TEST(HeroSkillCasts, CoverEveryRecord) {
  LoadTables();
  for (const auto& [rid, record] : data::SkillCsvData::Data)
    EXPECT_EQ(std::ranges::count(Casts, rid, &CastCase::rid), 1) << rid;
}

// If a skill read a key only later, a missing one would fail in the middle of a battle, perhaps only on a rare path.
TEST(HeroSkillCasts, AnyMissingKeyFailsTheCastAtOnce) {
  const std::set<int> mayStrikeOnce = {SKILL_MECH_CYCLONE, SKILL_RAGE_OF_EARTH, SKILL_SUPER_POWER};
  Skirmish scene;
  for (const CastCase& cast : Casts) {
    const std::string settings = cast.settings;
    for (std::size_t colon = settings.find(':'); colon != std::string::npos; colon = settings.find(':', colon + 1)) {
      const std::size_t start = settings.rfind(' ', colon) + 1;
      const std::string key = settings.substr(start, colon - start);
      if (key == "RepeatCount" && mayStrikeOnce.contains(cast.rid)) continue;
      EXPECT_FALSE(scene.Cast(cast.rid, std::string(settings).insert(start, "No"))) << cast.rid << " " << key;
      EXPECT_THAT(scene.TakeErrors(), testing::ElementsAre(testing::HasSubstr("key " + key)));
    }
  }
  EXPECT_THAT(scene.Cues<cue::Effect>(), testing::IsEmpty());
}

}  // namespace
}  // namespace battle
