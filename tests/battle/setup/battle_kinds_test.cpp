// Every kind of battle, set up from the client's state with the real tables and maps, and started. Those that
// the survey of maps leaves out are fought to their end and replayed.
#include "battle/groups/battle_group_manager.h"
#include "battle/rules/jamming_rule.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/battle_recording.h"
#include "battle/run/battle_run.h"
#include "battle/setup/battle_init_data.h"
#include "battle/setup/files/json_reader.h"
#include "battle/setup/map_data.h"
#include "core/save_store.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Cutscene.h"
#include "data/tables/GuildAthletic.h"
#include "data/tables/Heroes.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/TeamBuff.h"
#include "engine/base/resources.h"
#include "proto/arena.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "proto/guild_team.sproto.h"
#include "state/arena/arena_data.h"
#include "state/game_data.h"
#include "state/guild/guild_arena_data.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/crusade.h"
#include "state/levels/jamming_rule.h"
#include "tests/battle/field.h"
#include "tests/battle/setup/errors.h"

namespace battle {
namespace {

using state::GameData;
namespace rid = data::ERId;
namespace wire = state::wire;

// The player has a hero of each army: of level 40, 30 and 10.
class BattleKinds : public testing::Test {
 protected:
  BattleKinds() {
    LoadTables();
    GameData::Init();
    GameData::Player.AccountId = "player";
    GameData::AddHero(*WireHero(footman, 40));
    GameData::AddHero(*WireHero(rider, 30));
    GameData::AddHero(*WireHero(archer, 10));
  }
  // The battle goes first, then the client's state that it was set up from. Both are static and
  // would otherwise reach the next test.
  ~BattleKinds() override {
    BattleRun::Deinit();
    GameData::Init();
    GameData::Player.AccountId.clear();
    startByHomeData = {};
    for (const engine::LogEntry& entry : log.entries) ADD_FAILURE() << entry.text;
  }

  static int HeroOf(EArmyType army) {
    // The members footman, rider and archer call this before the constructor's body has run, so
    // the tables have to be loaded here as well.
    LoadTables();
    for (const auto& [id, row] : data::HeroesCsvData::Data) {
      // The first matching row in the table's order wins; 0 means that no hero has this army.
      if (UnitHelper::GetUnitArmyType(row.CharacterType) == army) return id;
    }
    return 0;
  }
  static std::shared_ptr<wire::Hero> WireHero(int id, int level) {
    return proto::Make<wire::Hero>({.id = id, .lv = level, .evl = 2});
  }

  // ForLevel builds the input from GameData, so a test must fill in the client's state first. It
  // may be called again without a Deinit in between. The returned data belongs to BattleRun and is
  // still used after a Restart in the guild arena test.
  static MapData& Enter(const StartByHomeData& start, int tutorialId = 0) {
    startByHomeData = start;
    BattleInitData input = BattleInitData::ForLevel(start);
    input.TutorialId = tutorialId;
    BattleRun::Init(input);
    return BattleRun::Data();
  }
  // Puts the troops on the field without the walk of BattlePreparation::Start. The fixed seed
  // keeps the outcome the same from run to run.
  static void Start() {
    BattlePreparation::LoadBattleWaveTroops();
    BattleRun::StartBattle(1);
  }

  // Needs a battle that Start has begun. Afterwards BattleRun holds the replay and not the battle
  // that was fought.
  static void ExpectItEndsAndReplays() {
    BattleRun::SetAutomaticBattle(true);
    const EBattleOutcome outcome = BattleRun::FightToEnd(10 * 60 * 25);
    ASSERT_THAT(outcome, testing::AnyOf(EBattleOutcome::Won, EBattleOutcome::Lost));
    // More than 125 frames, or five seconds, rules out a battle that is decided at once because
    // one side has hardly anybody on the field.
    EXPECT_GT(BattleData::BattleFrameCount, 5 * 25);
    // The recording has to be taken before Restart. It goes through its text form, so whatever the
    // JSON loses shows up as a difference.
    const BattleRecording read = BattleRecording::Read({"replay", BattleRun::Recording().ToJsonObject().ToString()});
    BattleRun::Restart();
    const auto difference = CheckReplay(read);
    // The message is evaluated only when the check fails, and then difference holds a value.
    EXPECT_FALSE(difference) << "from step " << difference->Step;
    EXPECT_EQ(BattleRun::Outcome(), outcome);
  }

  // Troop ids with their slots.
  using Places = std::vector<std::pair<int, int>>;
  // The pairs come in the order of the troops and not of the slots, and most comparisons in these
  // tests depend on that order.
  static Places Placed(ETeamSide side) {
    Places places;
    for (const BattleTroopData& troop : BattleRun::Data().GetTroopDataOnSlot(side))
      places.emplace_back(troop.Id, BattleRun::Data().GetBattleSlotId(troop.Id, side));
    return places;
  }
  static const BattleTroopParam& Troop(int id, ETeamSide side) {
    return BattleRun::Data().GetTroopData(id, side).Param;
  }
  // The index counts the groups in the order in which Placed lists their troops; at() throws if
  // there are too few.
  static BattleGroup& Group(ETeamSide side, int index) { return *BattleGroupManager::Find(side).at(index); }
  static int Wounds(const BattleObject& object) { return object.MaxHitPoint - object.CurHitPoint; }

  // Every placed troop has its group with all its members: one who was put beyond the edge of the map would be missing.
  static void ExpectEverybodyOnTheField() {
    for (const ETeamSide side : BothTeams) {
      ASSERT_EQ(BattleGroupManager::Find(side).size(), Placed(side).size());
      for (const BattleGroup* group : BattleGroupManager::Find(side)) {
        const BattleTroopParam& troop = group->Data();
        // A hero or a tower counts as one member on top of the soldiers, so a hero with 10
        // soldiers makes 11. A boss has neither and is himself the single character.
        EXPECT_EQ(group->MemberNum(), troop.CharacterNum + (troop.HeroParam || troop.TowerParam));
      }
    }
  }

  const int footman = HeroOf(EArmyType::Melee), rider = HeroOf(EArmyType::Rider), archer = HeroOf(EArmyType::Ranged);
  engine::LogCapture log{engine::LogLevel::Error};
};

TEST_F(BattleKinds, EveryMapReadsBackAndHasRoomForItsHeroes) {
  int maps = 0;
  for (const std::string& path : engine::Resources::List("Map", engine::Resources::Kind::Text)) {
    if (!path.starts_with("Map/BattleMap/") && !path.starts_with("Map/Tutorial")) continue;
    ++maps;
    const BattleFile file = BattleFile::Load(path);
    const auto map = BattleMapJsonData::Read(file);
    // The file's text is parsed and written again before comparing, so its layout doesn't matter,
    // but a field that Read drops or changes does.
    EXPECT_EQ(map.ToJsonObject().ToString(), core::JSONObject::Parse(file.Text).ToString()) << path;
    EXPECT_GE(std::ssize(map.AvaliableGrid), map.MaxFightingHeroNum) << path;
  }
  // Without a lower bound the test would pass on an empty listing.
  EXPECT_GT(maps, 400);
}

TEST_F(BattleKinds, EveryStoryAndEliteLevel) {
  int towers = 0, bosses = 0;
  for (const auto& [id, level] : data::MapLevelCsvData::Data) {
    if (level.LevelType != "Story") continue;
    SCOPED_TRACE(id);
    Enter({.LevelId = id});
    EXPECT_EQ(Placed(Side::Player).size(), 3u);
    ASSERT_FALSE(Placed(Side::Ai).empty());
    for (const BattleTroopData& troop : BattleRun::Data().GetTroopDataOnSlot(Side::Ai)) {
      towers += troop.Param.TowerParam.has_value();
      bosses += troop.Param.IsBoss;
    }
    Start();
    ExpectEverybodyOnTheField();
  }
  // The level table must contain both kinds, or the loop above would have shown nothing about
  // them.
  EXPECT_GT(towers, 0);
  EXPECT_GT(bosses, 0);
}

TEST_F(BattleKinds, AStoryLevelRemembersTheLastLineup) {
  // The rider is missing from the remembered line-up, so he fills a free slot, and the test leaves
  // open which one. The other two must get exactly the slots they had.
  GameData::SetFightHeroes({{archer, 34}, {footman, 29}});
  Enter({.LevelId = 201});
  EXPECT_THAT(Placed(Side::Player),
              testing::ElementsAre(std::pair(footman, 29), testing::Key(rider), std::pair(archer, 34)));
  EXPECT_EQ(Troop(footman, Side::Player).HeroParam->HitPoint, GameData::Hero(footman)->HP);
  EXPECT_THAT(startByHomeData.ToString(), testing::StartsWith("type: Story level: 201 attackOn: 0"));
  EXPECT_EQ(StartByHomeData{.LevelId = 7}.LevelType(), ELevelType::None);
}

TEST_F(BattleKinds, EveryTutorialLineupOnBothPrologueMaps) {
  for (const std::string& player : engine::Resources::List("Map/PlayerData", engine::Resources::Kind::Text)) {
    for (const char* const map : {"Map/Tutorial_First_Battle", "Map/Tutorial_Second_Boss_Battle"}) {
      SCOPED_TRACE(player + " on " + map);
      // The input is made of the two files alone, without ForLevel, so the heroes come from the
      // player file and not from GameData.
      BattleRun::Init({.BattleMapFile = BattleFile::Load(map), .PlayerDataFile = BattleFile::Load(player)});
      EXPECT_FALSE(Placed(Side::Player).empty());
      Start();
      ExpectEverybodyOnTheField();
    }
  }
}

TEST_F(BattleKinds, EveryTroopsChallengeAdmitsOneArmy) {
  GameData::SetTroopsChallengeFightingHeroes({{footman, 25}, {rider, 26}, {archer, 27}});
  // Indexed by the table's army number, which starts at 1, so entry 0 is only a filler. The
  // remembered slots follow the same order: army 2 admits the rider alone, in slot 24 + 2 = 26.
  const int heroOfArmy[] = {0, footman, rider, archer};
  for (const auto& [id, mode] : data::PlayModeAttackOnCsvData::Data) {
    for (int stage = 0; stage < std::ssize(mode.MapLevel1); ++stage) {
      // Stages count from 0 in the table's arrays, but AttackOnSubLevelId counts from 1.
      Enter({.LevelId = mode.MapLevel1[stage], .AttackOnId = id, .AttackOnSubLevelId = stage + 1});
      const int army = mode.LimitedArmyType[stage];
      EXPECT_EQ(Placed(Side::Player), (Places{{heroOfArmy[army], 24 + army}})) << mode.MapLevel1[stage];
      Start();
      ExpectEverybodyOnTheField();
    }
  }
}

TEST_F(BattleKinds, EveryCorpsTrialHasItsRules) {
  for (const auto& [id, trial] : data::CorpsBattleCsvData::Data) {
    SCOPED_TRACE(id);
    const MapData& map = Enter({.LevelId = trial.MapLevel, .CorpsBattleId = id});
    const bool limitsArmy = JammingRuleManager::Has(EJamRule::BattleLimitArmyTypeRule);
    // The trials repeat in groups of four: ids 1, 5, 9 limit the army, and 2, 6, 10 allow three
    // heroes instead of five.
    EXPECT_EQ(limitsArmy, id % 4 == 1);
    EXPECT_EQ(Placed(Side::Player).size(), limitsArmy ? 0u : 3u) << "under a limit the player chooses";
    EXPECT_EQ(map.MaxBattleHero, id % 4 == 2 ? 3 : 5);
    Start();
    ExpectEverybodyOnTheField();
  }
}

TEST_F(BattleKinds, Arena) {
  const StartByHomeData start = {.LevelId = rid::LEVEL_PVP_01};
  // The arena takes its opponent from the client's state, so entering without one must fail with a
  // message that says so.
  EXPECT_EQ(ErrorOf([&] { Enter(start); }), "No arena battle has been started");

  wire::ArenaStartBattle::response opponent;
  opponent.opponentHeroes = {WireHero(footman, 40), WireHero(rider, 20), WireHero(archer, 20)};
  // The rider's cell -1 stands for no place, so he is given a free one, 11. Hero 999 is not among
  // the opponent's heroes and is dropped. The archer is, but doesn't defend, so he stays out.
  for (const auto& [id, cell] : Places{{rider, -1}, {footman, 10}, {999, 4}})
    opponent.opponentDefendHeroes.push_back(proto::Make<wire::FightHero>({.id = id, .pos = cell}));
  GameData::Update(opponent);
  // These are the story's slots, 33 and 34. The arena takes over the heroes and their order but
  // not the slots, so they end up in 20 and 21.
  GameData::SetFightHeroes({{archer, 33}, {rider, 34}});

  const MapData& map = Enter(start);
  EXPECT_EQ(Placed(Side::Ai), (Places{{rider, 11}, {footman, 10}}));
  EXPECT_EQ(map.GetSlot(10, Side::Ai), (BattleMapSlot{{84, 16}, {1, 0}}));
  EXPECT_EQ(map.EnemyHeroCastSkillWeight.size(), 2u);
  EXPECT_EQ(Placed(Side::Player), (Places{{archer, 20}, {rider, 21}})) << "the first time, the story's heroes in a row";
  Enter(start, 111);
  EXPECT_EQ(Placed(Side::Player).size(), 3u) << "the tutorial fills up";

  // An opponent's streak of three wins gives him 3 per cent, in whole points. A streak that the table doesn't have
  // gives nothing.
  GameData::GetArenaData().Battle->opponentWinningStreak = 3;
  GameData::GetArenaData().Battle->playerWinningStreak = 1000;
  // The rider and the archer both claim slot 31: the first keeps it and the other moves to 30. The
  // player has no hero 999, so that entry disappears.
  GameData::SetArenaFightHeroes({{rider, 31}, {999, 22}, {archer, 31}});
  Enter(start);
  // The opponent's footman has the same level as the player's, so the player's damage is the base
  // for both.
  const int damage = GameData::Hero(footman)->Damage;
  // The division comes last and cuts off the fraction: a damage of 150 would gain 450 / 100 = 4
  // points.
  EXPECT_EQ(Troop(footman, Side::Ai).HeroParam->Damage, damage + damage * 3 / 100);
  // The footman isn't in the line-up here, but his troop data exists for every hero the player
  // could still place.
  EXPECT_EQ(Troop(footman, Side::Player).HeroParam->Damage, damage);
  EXPECT_EQ(Placed(Side::Player), (Places{{rider, 31}, {archer, 30}})) << "a stale line-up is made to fit";
  Start();
  ExpectEverybodyOnTheField();
  // Nothing in this test has switched it on; an arena battle starts out automatic.
  EXPECT_TRUE(BattleRun::IsAutomaticBattle());
  ExpectItEndsAndReplays();
}

TEST_F(BattleKinds, BothDefenderLineupsStandOnTheFarSide) {
  GameData::GetArenaData().DefenderHeroes = {{footman, 12}, {archer, 0}};
  auto first = proto::Make<wire::GuildArenaTroopBase>({.id = 1, .battlePower = 100});
  first->heroes = {proto::Make<wire::GuildArenaHeroBase>({.id = rider, .pos = 7})};
  GameData::GetGuildArenaData().UpdatePlayerLineup({first});

  for (const auto& [level, places] : {std::pair{rid::LEVEL_PVP_DEFENDER, Places{{footman, 12}, {archer, 0}}},
                                      {rid::LEVEL_GUILD_ARENA_DEFENDER, Places{{rider, 7}}}}) {
    Enter({.LevelId = level});
    EXPECT_EQ(Placed(Side::Player), places);
    // These levels are for arranging troops and not for fighting, so only the preparation is
    // started.
    BattlePreparation::Start();
    ExpectEverybodyOnTheField();
    EXPECT_EQ(Group(Side::Player, 0).Direction(), FVector2(1, 0));
  }
}

TEST_F(BattleKinds, AGuildArenaMatchGoesFromLineupToLineup) {
  const auto lineups = [&](std::array<int, 3> powers) {
    proto::Records<wire::GuildArenaTroopBase> troops;
    // Makes three line-ups of one hero each, numbered 1 to 3, in cells 0, 5 and 10. The counter
    // moves on in the last use of each round, after the id and the power have been read.
    for (int i = 0; const int hero : {footman, rider, archer}) {
      troops.push_back(proto::Make<wire::GuildArenaTroopBase>({.id = i + 1, .battlePower = powers[i]}));
      troops.back()->heroes = {proto::Make<wire::GuildArenaHeroBase>({.id = hero, .pos = 5 * i++})};
    }
    return troops;
  };
  state::GuildArenaData& match = GameData::GetGuildArenaData();
  // The player's second line-up has a power of 9000 against 100, which is enough to win that round
  // without a fight. The match therefore goes from the first round straight to the third.
  match.UpdatePlayerLineup(lineups({100, 9000, 100}));
  wire::GuildArenaStartBattle::response opponent;
  opponent.opponentHeroes = {WireHero(footman, 40), WireHero(rider, 20), WireHero(archer, 20)};
  opponent.fightHeroes = lineups({100, 100, 100});
  GameData::Update(opponent);

  MapData& map = Enter({.LevelId = rid::LEVEL_GUILD_ARENA});
  // The cells of a line-up are turned round for the player's side: his cell 0 becomes slot 30, and
  // cell 10 becomes 20 below. The opponent's keep their numbers.
  EXPECT_EQ(Placed(Side::Player), (Places{{footman, 30}}));
  EXPECT_EQ(Placed(Side::Ai), (Places{{footman, 0}}));
  const int hitPoints = GameData::Hero(footman)->HP;
  const int bonus = data::GuildAthleticCsvData::ConditionParam1FromArray(rid::GUILD_ATHLETIC_DEFENSE_HERO_HP_PLUS, 0);
  // Only the defending side gets the bonus, in per cent. The tolerance of 1 allows for rounding.
  EXPECT_NEAR(Troop(footman, Side::Ai).HeroParam->HitPoint, hitPoints * (100 + bonus) / 100, 1);
  EXPECT_EQ(Troop(footman, Side::Player).HeroParam->HitPoint, hitPoints);
  EXPECT_EQ(GameData::Hero(footman)->SparFactor, 100);
  Start();
  ExpectItEndsAndReplays();

  // The finished round must be marked before the update picks the next one, and Restart then puts
  // the new line-ups on the field. Enter isn't called again.
  match.GetCurrentBattle()->WaitingToBattle = false;
  map.UpdateGuildArenaBattle();
  BattleRun::Restart();
  EXPECT_EQ(Placed(Side::Player), (Places{{archer, 20}})) << "the second is won without a fight";
  EXPECT_EQ(Placed(Side::Ai), (Places{{archer, 10}}));
  // One weight and not two: the new round's weights replace those of the last.
  EXPECT_EQ(map.EnemyHeroCastSkillWeight.size(), 1u);
  Start();
  ExpectEverybodyOnTheField();
  ExpectItEndsAndReplays();
}

TEST_F(BattleKinds, TheCrusadeCarriesLossesOnBothSides) {
  const StartByHomeData start = {.LevelId = rid::LEVEL_CRUSADE_1, .CrusadeChallengeId = 1};
  EXPECT_EQ(ErrorOf([&] { Enter(start); }), "No crusade battle has been chosen");

  state::CursadeChallengeData& crusade = GameData::CursadeChallengeData;
  crusade.CurrentLevel = crusade.SelectedIndex = 1;
  // Three kinds of loss on the enemy's side. The footman's troop is wiped out. The rider's hero is
  // dead, but soldiers are left, so the troop still fights. The archer's hero is dead and 500
  // losses are more than he has soldiers, so nobody remains, even though AllDead isn't set.
  crusade.LevelsData = {
      {.Battles = {{.GroupData = {{footman, GameData::Hero(footman), {.AllDead = true}},
                                  {rider, GameData::Hero(rider), {.HeroDead = true, .DeadNum = 2}},
                                  {archer, GameData::Hero(archer), {.HeroDead = true, .DeadNum = 500}}},
                    .FightintHeroes = {{footman, 1}, {rider, 2}, {archer, 3}}}}}};
  crusade.PlayerGroupStateData = {{footman, {.DeadNum = 3, .HitPointLose = 50}}, {rider, {.AllDead = true}}};
  crusade.FightHeroes = {{rider, 20}, {footman, 27}, {archer, 30}};

  Enter(start);
  EXPECT_EQ(Placed(Side::Player), (Places{{footman, 27}})) << "the rider is dead and the archer too young";
  EXPECT_EQ(Placed(Side::Ai), (Places{{rider, 2}}));
  Start();
  const UnitGroup& own = *Group(Side::Player, 0).AsUnitGroup();
  EXPECT_EQ(own.CharacterNum(), GameData::Hero(footman)->CharacterCount - 3);
  EXPECT_EQ(Wounds(*own.Hero), 50);
  // The dead hero isn't counted, so the members are just the surviving soldiers. With a living
  // hero there would be one more.
  EXPECT_EQ(Group(Side::Ai, 0).MemberNum(), GameData::Hero(rider)->CharacterCount - 2);
  ExpectItEndsAndReplays();
}

TEST_F(BattleKinds, TheGuildTowerHasFourKindsOfEnemyWithLossesAndBuffs) {
  auto enemies = proto::Make<wire::GuildBattleEnemyInfo>();
  // In order: a hero, plain soldiers, a boss, two towers and a hero again. The wire's positions
  // count from 1 and the slots from 0, so position 2 * id becomes slot 2 * id - 1.
  for (int id = 0; const int type : {footman, chara::Archer, 1002, 10001, 10001, footman}) {
    ++id;
    enemies->enemy.push_back(proto::Make<wire::GuildBattleEnemyTroopInfo>({.id = id,
                                                                           .type = type,
                                                                           .lv = 55,
                                                                           .attrLv = 20,
                                                                           .attrRate = id == 1 ? 150 : 100,
                                                                           .star = 2,
                                                                           .pos = 2 * id,
                                                                           .skillTreeStage = 1,
                                                                           .characterCount = 7}));
  }
  enemies->lost = {proto::Make<wire::GuildBattleTroopLossInfo>({.id = 2, .deadNum = 4}),
                   proto::Make<wire::GuildBattleTroopLossInfo>({.id = 4}),
                   proto::Make<wire::GuildBattleTroopLossInfo>({.id = 5, .allDead = true}),
                   proto::Make<wire::GuildBattleTroopLossInfo>({.id = 3})};
  // The first number belongs to the hero or the tower and the rest to the soldiers. Enemy 2 has no
  // hero, and 4 of its 7 soldiers are dead, so the three left have lost 11, 0 and 13. The boss
  // counts as a soldier, so his 700 comes second.
  enemies->lost[0]->hpLost = {0, 11, 0, 13};
  enemies->lost[1]->hpLost = {300};
  enemies->lost[3]->hpLost = {0, 700};
  wire::GuildBattleInfo battle = {.tour = 1, .enemy = enemies};
  battle.buff = {proto::Make<wire::GuildBattleBuffInfo>({.index = 1})};
  state::GuildTeamData& team = GameData::GetGuildCurrentTeamData();
  team.Battle.Update(battle);
  // Three troops share the same rider, so they are told apart by their own ids and not by the
  // hero's. Troop 72 is dead and 74 doesn't exist, so both drop out of the line-up below.
  team.PlayerTroopData = {{71, GameData::Hero(rider), {.HitPointLose = 9}},
                          {72, GameData::Hero(rider), {.AllDead = true}},
                          {73, GameData::Hero(rider), {}}};
  team.FightHeroes = {{73, 21}, {72, 22}, {71, 23}, {74, 24}};

  const MapData& map = Enter({.LevelId = rid::LEVEL_GUILD_TOWER});
  EXPECT_EQ(Placed(Side::Player), (Places{{73, 21}, {71, 23}}));
  EXPECT_EQ(Troop(73, Side::Player).HeroParam->DId, 73);
  EXPECT_EQ(Placed(Side::Ai), (Places{{1, 1}, {2, 3}, {3, 5}, {4, 7}, {6, 11}}));
  // Only the two enemies led by a hero have a skill to weigh; soldiers, boss and towers get no
  // entry.
  EXPECT_THAT(map.EnemyHeroCastSkillWeight, testing::ElementsAre(testing::Key(1), testing::Key(6)));
  EXPECT_TRUE(JammingRuleManager::Find<ArmyTypeAttackDamageJammingRule>(Side::Player));

  const BattleTroopParam& strong = Troop(1, Side::Ai);
  const BattleTroopParam& plain = Troop(6, Side::Ai);
  // Both are the same hero at the same level, and only the rate differs, 150 against 100. It
  // raises the hero's values, while the soldiers' stay equal.
  EXPECT_EQ(strong.HeroParam->HitPoint, plain.HeroParam->HitPoint * 3 / 2);
  EXPECT_EQ(strong.HeroParam->MagicDamage, plain.HeroParam->MagicDamage * 1.5_fi);
  EXPECT_EQ(strong.HeroParam->CriticalHit, plain.HeroParam->CriticalHit * 1.5_fi);
  EXPECT_EQ(strong.CharacterParam, plain.CharacterParam);
  // The wire's attrLv of 20 becomes Level, and its lv of 55 becomes DifferentLevel.
  EXPECT_EQ(std::pair(strong.CharacterParam->Level, strong.CharacterParam->DifferentLevel), std::pair(20, 55));
  EXPECT_EQ(std::pair(Troop(4, Side::Ai).TowerParam->Stars, Troop(4, Side::Ai).TowerParam->DifferentLevel),
            std::pair(1, 55));

  Start();
  std::vector<int> wounds;
  for (const BattleObject* soldier : Group(Side::Ai, 1).MemberList()) wounds.push_back(Wounds(*soldier));
  EXPECT_THAT(wounds, testing::ElementsAre(11, 0, 13));
  // The wire asks for 7 characters here as well, but the number is ignored for a boss.
  EXPECT_EQ(Troop(3, Side::Ai).CharacterNum, 1) << "a boss comes alone";
  EXPECT_EQ(Wounds(*Group(Side::Ai, 2).MemberList().at(0)), 700);
  EXPECT_EQ(Wounds(*Group(Side::Ai, 3).MemberList().at(0)), 300);
  EXPECT_EQ(Wounds(*Group(Side::Player, 1).AsUnitGroup()->Hero), 9);
  ExpectItEndsAndReplays();
}

TEST_F(BattleKinds, EveryBuffOfTheGuildTowerIsARule) {
  for (const auto& [id, row] : data::TeamBuffCsvData::Data) {
    for (int i = 0; i < std::ssize(row.Rule); ++i) {
      // Each rule of a row is written as the client would send it and read back alone, so a
      // failure points to a single rule. An empty error means that Read accepted it.
      const JsonReader buffs(JsonArray(std::array{state::JammingRules::ToJsonObject(row, i)}), row.Rule[i]);
      EXPECT_EQ(ErrorOf([&] { BattleRules::Read(buffs); }), "") << id;
    }
  }
}

TEST_F(BattleKinds, ACutsceneIsOfferedUntilItHasBeenSeen) {
  const auto level =
      std::ranges::find_if(data::MapLevelCsvData::Data, [](auto& row) { return row.second.Cutscene > 0; });
  const std::string_view key = data::CutsceneCsvData::RecordIdValue.at(level->second.Cutscene);
  core::VellSaveObject& seen = core::VellSave::GetSaveObj(core::VellSave::BATTLE_SAVE);
  BattleInitData input;
  input.TakeUnseenCutscene(level->first);
  EXPECT_EQ(input.StartBattleCutsceneId, level->second.Cutscene);
  seen.SetInt(key, 1);
  // The same input is used again, so the call has to clear the id that the first one left in it.
  input.TakeUnseenCutscene(level->first);
  EXPECT_EQ(input.StartBattleCutsceneId, 0);
  // The save is shared with other tests, so the mark must not stay behind.
  seen.DeleteKey(key);
}

}  // namespace
}  // namespace battle
