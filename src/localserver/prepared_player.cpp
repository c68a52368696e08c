#include "localserver/prepared_player.h"

#include <nlohmann/json.hpp>

#include "data/record_ids.h"
#include "data/tables/BadgeUpgrade.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/CorpsBreak.h"
#include "data/tables/Dialog.h"
#include "data/tables/Exp.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/MainQuest.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/Spar.h"
#include "data/tables/TeamTournamen.h"
#include "data/tables/Tutorial.h"
#include "data/tables/VIP.h"
#include "localserver/battles/battles.h"
#include "localserver/guild/guild.h"
#include "localserver/player/quests.h"
#include "localserver/player/tutorials.h"
#include "localserver/realm.h"
#include "localserver/world/persons.h"
#include "localserver/world/texts.h"
#include "state/data_helper.h"
#include "state/heroes/skill_tree_data.h"
#include "state/quests/offers.h"

namespace localserver {

namespace {

using Json = nlohmann::ordered_json;

// The id of a row of this sheet, by its name.
template <class Sheet>
int IdNamed(const std::string& name) {
  const std::optional<int> id = FindRecordId(name);
  if (!id || !Sheet::Data.contains(*id)) throw std::runtime_error(name + " is not in its sheet.");
  return *id;
}

void PrepareName(Caller& me, const Json& name) {
  me.player.name = name.get<std::string>();
  me.player.recordInfo->needSetName = false;
}

void PrepareLevel(Caller& me, const Json& level) {
  me.player.level = Within(level, 1, std::ssize(ExpCsvData::Data));
  me.player.energy = Nth(ExpCsvData::Data, me.player.level).MaxStamina;
}

void PrepareVip(Caller& me, const Json& vip) {
  Add(me.player, {ITEM_VIP_EXP, Nth(VIPCsvData::Data, Within(vip, 0, 99) + 1).Recharge});
}

void PrepareTutorials(Caller& me, const Json& tutorials) {
  if (tutorials == "all") return SkipTutorials(me);
  for (const Json& row : tutorials) SkipTutorial(me, row.is_number() ? row.get<int>() : IdNamed<TutorialCsvData>(row));
}

// These errands replace those that chance has dealt.
void PrepareErrands(Caller& me, const Json& errands) {
  Allow(errands.size() <= 2, "The board has room for two errands.");
  std::erase_if(me.player.mainQuests, [](const auto& quest) { return quest->slot > 1; });
  for (int64_t slot = 2; const Json& name : errands) PinQuest(me.player, IdNamed<MainQuestCsvData>(name), slot++);
}

// Marks this many of the story's quests as claimed; after the last one there is none to accept.
void PrepareStoryQuestsDone(Caller& me, const Json& count) {
  for (int64_t left = Within(count, 0, INT32_MAX); left > 0; --left)
    Allow(SkipStoryQuest(me.player), "The story has fewer quests.");
}

// Raises the skill trees of all army types to this many steps, on all their lines.
void PrepareSkillTrees(Caller& me, const Json& count) {
  using Rules = state::SkillTreeData;
  const int64_t steps = Within(count, 1, Rules::MaxStage * Rules::StepsPerStage);
  for (const auto& tree : me.player.skillTree) {
    tree->stage = (steps - 1) / Rules::StepsPerStage + 1;
    std::ranges::fill(tree->attributeLevels, (steps - 1) % Rules::StepsPerStage + 1);
  }
}

// Puts a spar of the finest quality into each of the hero's slots.
void PrepareSpars(SparInfo& bag, Hero& hero, int64_t level) {
  for (const int type : {ITEM_SPAR_RED_ATK_4, ITEM_SPAR_YELLOW_HP_4, ITEM_SPAR_BLUE_ARP_4, ITEM_SPAR_RED_MGK_4}) {
    bag.spars.push_back(Make<Spar>({.id = bag.maxId += 1, .type = type, .exp = 0, .level = level}));
    hero.spars.push_back(Make<SparSlot>({.id = bag.maxId, .slot = std::ssize(hero.spars) + 1}));
  }
}

int64_t NumberOf(const Json& wish, const std::string& key, int64_t otherwise, int64_t least, int64_t most) {
  const int64_t number = wish.value(key, otherwise);
  if (number < least || number > most)
    throw std::runtime_error(fmt::format(R"("{}" goes from {} to {}.)", key, least, most));
  return number;
}

void PrepareHero(Player& player, int64_t id, const Json& wish) {
  Allow(Row<HeroesCsvData>(id).IsForPlayer, "No player can have this hero.");
  const auto hero = RaisedHero(id, NumberOf(wish, "level", 1, 1, HeroLevelCap(player)));
  const HeroEvolveRecord& stars = HeroEvolveCsvData::At(Row<HeroesCsvData>(id).EvolveId);
  hero->evl = NumberOf(wish, "stars", hero->evl, 1, std::ssize(stars.HeroStar));
  const int64_t steps = std::ssize(state::DataHelper::GetCorpsBreakRecord(int(id)).CorpsBreak);
  hero->brk = NumberOf(wish, "promotions", hero->brk, 0, steps);
  hero->badgeLevel = NumberOf(wish, "crest", 0, 0, std::ssize(BadgeUpgradeCsvData::Data));
  if (wish.contains("gear")) hero->equips = RaisedHero(id, NumberOf(wish, "gear", 1, 1, hero->lv))->equips;
  if (wish.contains("glass"))
    PrepareSpars(*player.sparInfo, *hero,
                 NumberOf(wish, "glass", 1, 1, std::ssize(SparCsvData::At(SPAR_RED_ATK_4).Level)));
  static constexpr std::string_view Keys[] = {"level", "stars", "promotions", "crest", "gear", "glass"};
  for (const auto& [key, value] : wish.items()) Allow(std::ranges::count(Keys, key) > 0, "A hero has an unknown key.");
  Remove(player.heroes, id);
  player.heroes.push_back(hero);
}

void PrepareHeroes(Caller& me, const Json& heroes) {
  for (const auto& [name, wish] : heroes.items())
    for (const int64_t id : name == "all" ? PlayableHeroes() : Ids{IdNamed<HeroesCsvData>(name)})
      PrepareHero(me.player, id, wish);
}

// A count replaces what a newcomer has of that item.
void PrepareItems(Caller& me, const Json& items) {
  for (const auto& [name, count] : items.items()) {
    const int item = IdNamed<ItemCsvData>(name);
    Add(me.player, {item, Within(count, 0, INT32_MAX) - Held(me.player, item)});
  }
}

// All levels up to this one are won with three stars, and their story has been told.
void PrepareLevelsWon(Caller& me, const Json& name) {
  const int64_t last = IdNamed<MapLevelCsvData>(name);
  int64_t id = last >= FirstEliteLevel ? FirstEliteLevel : LEVEL_101;
  for (; id != 0 && id <= last; id = LevelAfter(id)) {
    Need(me.player.levels, id, "This level isn't open.").str = 3;
    if (const int64_t next = LevelAfter(id)) me.player.levels.push_back(NewLevel(next));
  }
  if (last >= FirstEliteLevel) return;
  const int64_t chapter = me.player.recordInfo->showedChapter = std::max(id, last) / LevelsOfChapter;
  for (const auto& [dialog, row] : DialogCsvData::Data)
    if (row.TriggerParam <= (row.TriggerType == "chapter" ? chapter : last))
      me.player.recordInfo->showedDialog.push_back(dialog);
}

void PrepareTroopsWon(Caller& me, const Json& count) {
  for (const auto& [id, row] : PlayModeAttackOnCsvData::Data) {
    const auto mode = Make<TroopsAttack>({.id = id});
    for (int64_t level = Within(count, 0, std::ssize(row.SubLevel)); level > 0; --level)
      mode->conqueredLevels.push_back(level);
    me.player.troopsChallenge->attacks.push_back(mode);
  }
}

void PrepareCorpsWon(Caller& me, const Json& count) {
  for (int64_t stage = Within(count, 0, std::ssize(CorpsBattleCsvData::Data)); stage > 0; --stage)
    me.player.corpsChallenge->conqueredLevels.push_back(stage);
}

// He has fought for his place, last with his strongest heroes side by side in the front row.
void PrepareArenaRank(Caller& me, const Json& rank) {
  constexpr int64_t FrontRow = 20;  // the first cell of the attacker
  Ids& ladder = me.world.ladder;
  me.player.arenaInfo->historyHighRank = Within(rank, 1, std::ssize(ladder) + 1);
  ladder.insert(ladder.begin() + me.player.arenaInfo->historyHighRank - 1, me.player.id);
  for (int64_t cell = FrontRow; const int64_t id : PersonOf(me.account).Strongest(HeroesOfLineup))
    me.player.arenaInfo->fightHeroes.push_back(Make<FightHero>({.id = id, .pos = cell++}));
}

// A leader founds a guild that bears his name. A member joins the strongest that has room.
void PrepareGuild(Caller& me, const Json& role) {
  if (role == "leader") {
    Guild& guild = FoundGuild(me.world, me.player.name, me.player.id);
    guild.announcement = Text(LOC_SERVER_GUILD_NOTICE);
    for (int turn = 0; turn < 6; ++turn) PlayNeighboursTurn(me.world, Now());
    return;
  }
  Allow(role == "member", R"(It is "leader" or "member".)");
  const auto hasRoom = [](const auto& guild) { return guild->isOpen && std::ssize(guild->members) < MostMembers; };
  const auto guild = std::ranges::find_if(me.world.guilds, hasRoom);
  Allow(guild != me.world.guilds.end(), "No guild has room.");
  JoinGuild(me.world, **guild, me.player.id);
}

void PrepareToursWon(Caller& me, const Json& count) {
  me.account.climb->bestTour = Within(count, 0, std::ssize(TeamTournamenCsvData::Data) - 1);
}

// The keys of a player's file, in the order in which they are applied, whatever the file's order.
const std::vector<std::pair<std::string, void (*)(Caller&, const Json&)>> PreparedKeys = {
    {"account", [](Caller&, const Json&) {}},
    {"offers", [](Caller&, const Json&) {}},  // a setting of the device, not of the account
    {"name", PrepareName},
    {"level", PrepareLevel},
    {"vip", PrepareVip},
    {"tutorialsDone", PrepareTutorials},
    {"heroes", PrepareHeroes},
    {"skillTrees", PrepareSkillTrees},
    {"items", PrepareItems},
    {"levelsWon", PrepareLevelsWon},
    {"eliteLevelsWon", PrepareLevelsWon},
    {"troopsWon", PrepareTroopsWon},
    {"corpsWon", PrepareCorpsWon},
    {"arenaRank", PrepareArenaRank},
    {"guild", PrepareGuild},
    {"toursWon", PrepareToursWon},
    {"storyQuestsDone", PrepareStoryQuestsDone},
    {"errands", PrepareErrands},
};

void Prepare(Caller& me, Json description) {
  for (const auto& [key, prepare] : PreparedKeys) {
    try {
      if (description.contains(key)) prepare(me, description[key]);
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format(R"("{}": {})", key, error.what()));
    }
    description.erase(key);
  }
  if (!description.empty())
    throw std::runtime_error(fmt::format(R"("{}" is no key of a player.)", description.begin().key()));
}

}  // namespace

std::string AddPreparedPlayer(Realm& realm, std::string_view description) try {
  const Json json = Json::parse(description);
  const std::string login = json.at("account");
  if (realm.FindAccount(login)) return login;
  const bool offers = json.value("offers", false);
  realm.Create(login, [&](World& world, Account& account) {
    Caller me(world, account);
    Prepare(me, json);
  });
  state::Offers::Mute(login, !offers);
  return login;
} catch (const Json::exception& error) {
  throw std::runtime_error(error.what());
}

}  // namespace localserver
