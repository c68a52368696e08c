// Values from the server that the tables cannot serve: each is logged and left out, and everything else is applied.
#include "data/tables/Equipment.h"
#include "data/tables/GuildAthletic.h"
#include "data/tables/HeroBadge.h"
#include "proto/guild_arena.sproto.h"
#include "proto/player.sproto.h"
#include "state/arena/arena_data.h"
#include "state/guild/guild_arena_data.h"
#include "state/heroes/opponent_builder.h"
#include "state/levels/crusade.h"
#include "state/quests/quest_data.h"
#include "tests/state/opponents.h"
#include "tests/state/snapshot.h"

namespace state {
namespace {

using testing::IsEmpty;

// Dora's player, whose riders have a skill tree. She wears a sword and the spar with the id 1.
class Nonsense : public Opponents {
 protected:
  static constexpr int Sword = 822;

  Nonsense() {
    data::EquipmentRecord& sword = Rows<data::EquipmentCsvData>()[Sword] = {};
    sword.Evolve_CriticalHit = sword.Evolve_ArmorPenetration = sword.Evolve_MagicPenetration = sword.Evolve_Hitpoints =
        sword.Evolve_Armor = sword.Evolve_Magic = sword.Evolve_MagicDef = {0, 0};
    Rows<data::HeroBadgeCsvData>()[72] = {.AddBadgeAttribute = {0, 0}};
    Rows<data::HeroesCsvData>()[Dora].HeroBadge = 72;
  }

  static wire::Player Player() {
    auto dora = HeroOf(Dora);
    dora->equips = {Make<wire::Equipment>({.id = Sword, .lv = 1})};
    dora->spars = {Make<wire::SparSlot>({.id = 1, .slot = 2})};
    dora->badgeLevel = 2;
    wire::Player player = Snapshot();
    player.heroes = {dora};
    player.skillTree = {Make<wire::SkillTree>({.armyType = 2, .stage = 1, .attributeLevels = {0, 0, 0, 0}})};
    player.sparInfo = Make<wire::SparInfo>();
    player.sparInfo->spars = {Make<wire::Spar>({.id = 1, .type = Gem, .level = 1})};
    return player;
  }
  static void Login(const wire::Player& player) { GameData::Update(player, Now, 0, {}, true); }

  static std::string Describe(const HeroData& hero) {
    const auto& tree = hero.Character->SkillTree;
    const EquipmentData& sword = *hero.GetAllEquipments().at(0);
    return fmt::format("level {} star {} break {} sword {}/{} tree {} spars {} badge {}", hero.Level, hero.Star,
                       hero.Break, sword.Level, sword.Evolve,
                       tree ? fmt::format("{}:{}", tree->Stage, fmt::join(tree->AttributeLevels, "")) : "none",
                       hero.GetSpar().size(), hero.BadgeLevel);
  }

  engine::LogCapture log;
};

TEST_F(Nonsense, InASnapshotCostsOnlyTheTreeSparOrBadge) {
  const struct {
    void (*spoil)(wire::Player&);
    const char* left;
  } cases[] = {
      {[](wire::Player& p) { p.skillTree[0]->attributeLevels = {}; }, "tree none spars 1 badge 2"},
      {[](wire::Player& p) { p.skillTree[0]->attributeLevels = {0, 5, 0, 0}; }, "tree none spars 1 badge 2"},
      {[](wire::Player& p) { p.skillTree[0]->stage = 5; }, "tree none spars 1 badge 2"},
      {[](wire::Player& p) { p.skillTree[0]->stage = 0; }, "tree none spars 1 badge 2"},
      {[](wire::Player& p) { p.skillTree[0]->armyType = 9; }, "tree none spars 1 badge 2"},
      {[](wire::Player& p) { p.sparInfo->spars[0]->level = 99; }, "tree 1:0000 spars 0 badge 2"},
      {[](wire::Player& p) { p.heroes[0]->spars[0]->slot = 9; }, "tree 1:0000 spars 0 badge 2"},
      {[](wire::Player& p) { p.heroes[0]->badgeLevel = 99; }, "tree 1:0000 spars 1 badge 0"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    wire::Player player = Player();
    c.spoil(player);
    log.entries.clear();
    Login(player);
    const auto dora = GameData::Hero(Dora);
    EXPECT_THAT(dora ? Describe(*dora) : "gone", testing::EndsWith(c.left));
    EXPECT_FALSE(log.entries.empty());
    EXPECT_EQ(GameData::FindSkillTree(9), nullptr);
  }
}

TEST_F(Nonsense, InAnAnswerLeavesTheHeroAsHeWas) {
  using Pieces = HeroData::Equipments;
  void (*const answers[])(HeroData&) = {
      [](HeroData& h) { GameData::Update(wire::HeroUpgrade::response{}, h); },
      [](HeroData& h) { GameData::Update(wire::HeroUpgrade::response{.heroLevel = (1LL << 32) + 2}, h); },
      [](HeroData& h) { GameData::Update(wire::HeroEvolve::response{.starlv = 99}, h); },
      [](HeroData& h) { GameData::Update(wire::HeroBreak::response{.breaklv = 99}, h); },
      [](HeroData& h) {
        GameData::Update(wire::EquipmentEvolve::response{.evolveLevels = {99}}, Pieces(h.GetAllEquipments()), h);
      },
      [](HeroData&) { GameData::Update(wire::SkillTreeEvolve::response{.attributeLevels = {0, 0, 0, 0}}, 2); },
      [](HeroData&) { GameData::Update(wire::SkillTreeEvolve::response{.stage = 1}, 2); },
      [](HeroData&) { GameData::Update(wire::SkillTreeUpgrade::response{.attributeLevel = 9}, 2, 0); },
      [](HeroData&) { GameData::Update(wire::SparUpgrade::response{.spar = Make<wire::Spar>({.id = 1, .level = 1})}); },
  };
  for (const auto& answer : answers) {
    SCOPED_TRACE(&answer - answers);
    Login(Player());
    HeroData& dora = *GameData::Hero(Dora);
    const int hitPoints = dora.HP;
    log.entries.clear();
    EXPECT_NO_THROW(answer(dora));
    EXPECT_EQ(Describe(dora), "level 1 star 1 break 0 sword 1/0 tree 1:0000 spars 1 badge 2");
    EXPECT_FALSE(log.entries.empty());
    EXPECT_NO_THROW(dora.UpdateAttributes());
    EXPECT_EQ(dora.HP, hitPoints);
  }
}

TEST_F(Nonsense, LeavesThePlayerHisLevels) {
  wire::Player player = Player();
  player.level = 1'000;
  player.vip = -4;
  Login(player);
  const auto levels = [] { return std::pair(GameData::Player.Level, GameData::Player.VIP); };
  EXPECT_EQ(levels(), std::pair(100, 0)) << "the nearest that exist";

  Login(Player());
  GameData::Update(wire::MailReceiveAttachments::response{}, 1);
  GameData::Update(wire::MailReceiveAttachments::response{.vip = 99, .level = 0}, 1);
  GameData::Update(wire::LevelEndBattle::response{.playerLevel = 1LL << 40}, {.levelId = 101});
  EXPECT_EQ(levels(), std::pair(10, 1));
}

TEST_F(Nonsense, ABalanceStopsAtItsEnds) {
  wire::Player player = Player();
  player.gold = 2'147'483'000;
  player.battleSoul = 3'000'000'000;
  Login(player);
  GameData::UpdateAddRewards(Reward(data::ERId::ITEM_GOLD, 1'000));
  EXPECT_EQ(GameData::Player.Gold, INT32_MAX);
  EXPECT_EQ(GameData::Player.BattleSoul, INT32_MAX);
  for (int i = 0; i < 2; ++i) GameData::Update(wire::MailReceiveAttachments::response{.vipExp = INT64_MAX}, 1);
  EXPECT_EQ(GameData::Player.Gem, INT32_MAX);
  GameData::UpdateRemoveItem(data::ERId::ITEM_CRYSTAL, INT64_MIN);
  EXPECT_EQ(GameData::Player.Gem, INT32_MAX);
  GameData::Update(wire::RushLevel::response{}, 101);
  EXPECT_EQ(GameData::Player.Gold, INT32_MAX) << "an answer without a balance says nothing of it";
}

TEST_F(Nonsense, ATimeBeyondTheCalendarIsItsLastDay) {
  wire::Player player = Player();
  player.accountBanTalkEndTime = 999'999'999'999;
  Login(player);
  EXPECT_FALSE(GameData::CanChat());
  EXPECT_TRUE(log.Contains("999999999999"));

  wire::LevelEndBattle::response end;
  end.energy = 3;
  end.energyRegenFrom = Now * 1000;
  end.rewards = Reward(500, 2);
  GameData::Update(end, {.levelId = 101});
  EXPECT_EQ(GameData::Player.Energy(), 3);
  EXPECT_EQ(GameData::ItemCount(500), 2);
}

TEST_F(Nonsense, ASkippedHeroStandsInNoLineup) {
  const proto::Records<wire::Hero> heroes = {HeroOf(Nobody), HeroOf(Carla)};
  wire::ArenaStartBattle::response arena;
  arena.opponentHeroes = heroes;
  arena.opponentDefendHeroes = {Make<wire::FightHero>({.id = Nobody, .pos = 1}),
                                Make<wire::FightHero>({.id = Carla, .pos = 2})};
  GameData::Update(arena);
  EXPECT_EQ(Text(GameData::GetArenaData().Battle->fightHeroes), "721@2");

  Rows<data::GuildAthleticCsvData>()[data::ERId::GUILD_ATHLETIC_SPAR_BADGE_PLUS] = {.ConditionParam1 = {100}};
  auto troop = Make<wire::GuildArenaTroopBase>({.id = 1});
  troop->heroes = {Make<wire::GuildArenaHeroBase>({.id = Nobody})};
  wire::GuildArenaStartBattle::response guild;
  guild.opponentHeroes = heroes;
  guild.fightHeroes = {troop};
  GameData::Update(guild);
  EXPECT_THAT(GameData::GetGuildArenaData().GetOpponentLineup(1), IsEmpty());
}

TEST_F(Nonsense, ASkippedSparIsNotInTheHistory) {
  const auto unknown = Make<wire::Spar>({.id = 5, .type = 31337, .level = 1});
  wire::SparDrawOpen::response opened;
  opened.rewardSpars = {unknown};
  GameData::Update(opened);
  wire::SparDrawUnlock::response unlocked;
  unlocked.rewards = {Make<wire::Reward>({.spars = {unknown}})};
  GameData::Update(unlocked);
  EXPECT_THAT(GameData::GetSparHistory(), IsEmpty());
}

TEST_F(Nonsense, AnUnknownQuestChangesNothing) {
  const wire::Quest unknown{.id = 31337};
  GameData::UpdateMainQuest(unknown);
  GameData::UpdateDailyQuest(unknown);
  GameData::UpdateSevenDailyQuest(unknown);
  GameData::Update(1, unknown);
  EXPECT_THAT(GameData::GetMainQuests(), IsEmpty());
  EXPECT_THAT(GameData::GetDailyQuests(), IsEmpty());
  EXPECT_THAT(GameData::GetSevenDailyQuests(), IsEmpty());
}

TEST_F(Nonsense, ALineupThatDoesNotExistIsEmpty) {
  for (int index : {0, 4}) {
    EXPECT_THAT(GameData::GetGuildArenaData().GetPlayerLineup(index), IsEmpty());
    EXPECT_THAT(GameData::GetGuildArenaData().GetOpponentLineup(index), IsEmpty());
  }
}

TEST_F(Nonsense, TheFirstOfTwoCrusadeStatesCounts) {
  wire::CrusadeChallenge challenge;
  challenge.heroes = {Make<wire::CrusadeHero>({.id = Dora, .hp = 10}), Make<wire::CrusadeHero>({.id = Dora, .hp = 20})};
  GameData::UpdateCrusadeChallenge(challenge);
  EXPECT_EQ(GameData::CursadeChallengeData.PlayerGroupStateData.at(Dora).HitPointLose, 10);
}

}  // namespace
}  // namespace state
