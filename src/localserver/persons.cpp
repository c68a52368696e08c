/*
 * Makes the picture others see of a player, either from an account or from a bare arena rank.
 * Invented players are not stored: the rank seeds a generator of their own, and head, name and
 * heroes are drawn from it in a fixed order. An extra draw in between would change those that
 * follow it. The id holds the rank, so Find can rebuild a person from the id alone.
 */
#include "localserver/persons.h"

#include <random>

#include "data/localisation.h"
#include "data/tables/ArenaRobotNameBase.h"
#include "data/tables/EquipmentEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/NameBase_CN.h"
#include "engine/base/random.h"
#include "localserver/holdings.h"

namespace localserver {

using namespace data;
using namespace QuillornSprotoType;

namespace {

constexpr std::int64_t FirstId = 1'000'000;  // of the invented ones, before rank 1

// An adjective and a trade: "Old Ferryman".
std::string NameOf(std::minstd_rand& random) {
  const ArenaRobotNameBaseRecord& words = ArenaRobotNameBaseCsvData::Data.at(1);
  // The lists must not be empty, as the remainder by zero is undefined.
  const auto pick = [&](const std::vector<std::string>& list) { return list.at(random() % list.size()); };
  // Each branch draws twice, so the heroes drawn afterwards don't depend on the language.
  switch (LocalizationMgr::CurrentLanguage()) {
    case Language::CN:
      return pick(words.Name_11) + pick(words.Name_21);
    case Language::CNT:
      return pick(words.Name_11_CNT) + pick(words.Name_21_CNT);
    default:
      return pick(words.Name_10) + " " + pick(words.Name_20);
  }
}

// As far as a player of that level usually gets.
std::shared_ptr<Hero> Raised(std::int64_t id, std::int64_t level) {
  const auto hero = NewHero(id);
  hero->lv = level;
  // Level 57 gives 1 + 2 = 3. The hero's own starting stage is the lower bound, so one who begins
  // higher isn't set back; that stage must not exceed 6.
  hero->evl = std::clamp<std::int64_t>(1 + level / 20, hero->evl, 6);
  // Level 57 gives 5, and from level 90 on it stays at 9.
  hero->brk = std::min<std::int64_t>(level / 10, 9);
  for (const auto& piece : hero->equips) {
    piece->lv = std::min<std::int64_t>(level, 80);
    const auto isDue = [&](const EquipmentEvolveRecord& step) { return step.LevelRequire <= piece->lv; };
    // Stages count from 0, so three steps within reach mean stage 2. At least one step must be
    // within reach of the lowest level, or the result would be -1.
    piece->evl = std::ranges::count_if(EquipmentEvolveCsvData::Data, isDue) - 1;
  }
  return hero;
}

}  // namespace

Person Person::OfRank(std::int64_t rank) {
  rank = std::clamp<std::int64_t>(rank, 1, Invented);
  std::minstd_rand random{std::uint32_t(rank)};
  Person person{.id = FirstId + rank,
                .level = 100 - std::lround(25 * std::log10(double(rank))),
                .vip = 0,
                .head = 1001 + std::int64_t(random() % 4),
                .frame = 2001,
                .arenaRank = rank,
                .arenaPoint = (Invented - rank) / 2};
  person.name = NameOf(random);
  std::vector<int> choice;
  for (const auto& [id, row] : HeroesCsvData::Data)
    if (row.IsForPlayer) choice.push_back(id);
  // A shuffle that stops after five: each turn swaps a random hero from the rest into place i, so
  // none is picked twice. A shorter table gives fewer heroes.
  for (std::size_t i = 0; i < 5 && i < choice.size(); ++i) {
    std::swap(choice[i], choice[i + random() % (choice.size() - i)]);
    person.heroes.push_back(Raised(choice[i], person.level));
  }
  for (const std::int64_t army : {1, 2, 3})
    person.skillTree.push_back(proto::Make<SkillTree>({.armyType = army, .stage = 1, .attributeLevels = {0, 0, 0, 0}}));
  return person;
}

// Needs a finished player, since the portrait is reached through recordInfo. The heroes are the
// whole collection, not a team of five.
Person Person::Of(const Account& account) {
  const Player& player = *account.player;
  const PlayerHeadFrame& shown = *player.recordInfo->headFrame;
  return {.id = player.id,
          .level = player.level,
          .vip = player.vip,
          .head = shown.headId,
          .frame = shown.frameId,
          .arenaRank = account.arenaRank,
          .arenaPoint = player.arenaPoint,
          .name = player.name,
          .heroes = player.heroes,
          .skillTree = player.skillTree};
}

// Id 1,000,042 becomes rank 42. OfRank clamps whatever falls outside, so a person is always found.
Person Person::Find(const Account& me, std::int64_t id) { return id == me.player->id ? Of(me) : OfRank(id - FirstId); }

std::int64_t Person::FightPower() const {
  std::int64_t sum = 0;
  // The namespace must be named, because inside the class the member of the same name hides the
  // free function.
  for (const auto& hero : heroes) sum += localserver::FightPower(*hero, skillTree);
  return sum;
}

std::shared_ptr<ArenaPlayer> Person::InArena() const {
  const auto player = proto::Make<ArenaPlayer>({.id = id, .name = name, .level = level});
  for (const auto& hero : heroes) player->heroes.push_back(Summary(*hero, skillTree));
  player->battlePower = FightPower();
  player->arenaPoint = arenaPoint;
  player->arenaRank = player->arenaRankLast = arenaRank;
  // Whole-number division gives 30 at rank 1, 20 at rank 1500 and 10 at rank 3000, so beating a
  // higher rank is worth more.
  player->winPoint = 30 - 20 * arenaRank / Invented;
  player->head = head;
  player->frame = frame;
  player->vipLevel = vip;
  return player;
}

std::string NameForPlayer() {
  const NameBase_CNRecord& words = NameBase_CNCsvData::Data.at(ERId::SURNAME_NAME_CN);
  const auto pick = [](const std::vector<std::string>& list) {
    return list.at(std::size_t(engine::Random::Int(0, int(list.size()))));
  };
  // Joined by a dot because the name screen's rules bar the space, and a proposed name must pass
  // them. Languages other than English get a Chinese name.
  if (LocalizationMgr::CurrentLanguage() == Language::EN) return pick(words.EAMaleName) + "·" + pick(words.EASurname);
  return pick(words.CHMaleSurname) + pick(words.CHMaleName);
}

std::shared_ptr<HeroBase> Summary(const Hero& hero, const proto::Records<SkillTree>& trees) {
  return proto::Make<HeroBase>(
      {.id = hero.id, .lv = hero.lv, .evl = hero.evl, .brk = hero.brk, .battlePower = FightPower(hero, trees)});
}

}  // namespace localserver
