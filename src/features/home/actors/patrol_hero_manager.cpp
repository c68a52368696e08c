/*
 * Brings other players' heroes into the home base. The list of players comes from the save while
 * it is less than a day old, and from the server otherwise; a choice is made from it on each entry
 * and stored with the time. Each hero then gets a routine of his own that leads him from route to
 * route, and these routines share mCurrentPathIndex to keep off each other's routes. A separate
 * loop lets one hero at a time speak.
 */
#include "core/base64.h"
#include "core/save_store.h"
#include "data/tables/MapLevel.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "features/home/actors/patrol_choice.h"
#include "features/home/actors/patrol_hero.h"
#include "proto/player.sproto.h"
#include "state/ask.h"

namespace features {

using core::TimeClock, core::VellSave;
using engine::Random;

COMPONENT(features::PatrolHeroManager, engine::Component)

namespace {

constexpr std::string_view VisitorsKey = "PatrolHeroesData";  // the server's answer, encoded, as Base64

core::VellSaveObject& PatrolSave() { return VellSave::GetSaveObj(VellSave::PATROL_SAVE); }

// The stored answer of the server; empty if the text is damaged.
state::wire::HomePromotePlayers::response StoredVisitors() try {
  state::wire::HomePromotePlayers::response list;
  proto::Decode(core::DecodeBase64(PatrolSave().GetString(VisitorsKey)), list);
  return list;
} catch (const std::exception& error) {
  engine::Log::Warning("Can't read the stored visitors: {}", error.what());
  return {};
}

}  // namespace

void PatrolHeroManager::ClearRecord() { VellSave::ClearAllSave(VellSave::PATROL_SAVE); }

void PatrolHeroManager::Started() {
  if (!state::GameData::IsLoaded() || !state::GameData::IsPassLevel(data::ERId::LEVEL_105)) return;
  // The routes must be gathered before Invite runs, since the patrols index into this list.
  mPaths = GetObject().AllBelow<engine::Route>();
  Run(Invite());
  Run(MakeRemarks());
}

engine::Routine<> PatrolHeroManager::Invite() {
  state::PatrolHeroSaveData memory = state::PatrolHeroSaveData::Load();
  // An unknown time reads as exactly a day ago, and must lead to a fetch too.
  if (PatrolSave().HasKey(VisitorsKey) && TimeClock::Now() - memory.GetDataFromServerTime < std::chrono::days(1))
    co_return StartHeroWalk(StoredVisitors(), memory);
  const auto answer = co_await state::Ask<state::wire::HomePromotePlayers>({}).InBackground().Quietly();
  // Nothing has been saved at this point, so a failed request leaves the earlier record as it was.
  if (!answer) co_return;
  PatrolSave().SetString(VisitorsKey, core::EncodeBase64(proto::Encode(*answer)));
  StartHeroWalk(*answer, {.GetDataFromServerTime = TimeClock::Now()});
}

void PatrolHeroManager::StartHeroWalk(const Players& list, state::PatrolHeroSaveData memory) {
  std::vector<std::int64_t> ids;
  for (const auto& player : list.players) ids.push_back(player->id);
  const int allNum = Random::IntBetween(3, 6), newNum = Random::IntBetween(0, 5);
  ChooseWalkers(ids, allNum, newNum, memory);
  memory.RefreshHeroDataTimes = TimeClock::Now();
  memory.Save();

  const int count = int(memory.PatrolingPlayerId.size());
  const int firstPresent = Random::Int(0, count), secondPresent = Random::Int(0, count);
  for (int i = 0; i < count; ++i) {
    // Relies on ChooseWalkers leaving only ids that occur in this list, because the position found
    // is used as an index without a check.
    const auto index = std::ranges::find(ids, memory.PatrolingPlayerId[size_t(i)]) - ids.begin();
    // Both draws may hit the same hero, and then a single present is handed out.
    const bool isReward = i == firstPresent || i == secondPresent;
    if (PatrolHero* hero = PatrolHero::Make(list.players[size_t(index)], isReward, GetObject())) Run(Patrol(hero));
  }
}

engine::Routine<> PatrolHeroManager::Patrol(engine::Ref<PatrolHero> hero) {
  while (const auto path = GetOnlyIndex(mCurrentPathIndex, int(mPaths.size()))) {
    // Taken before the wait, so that the patrols started next already see the route as occupied.
    mCurrentPathIndex.push_back(*path);
    co_await hero->Run(hero->Walk(mPaths[size_t(*path)]));
    // The route is released before the check of the hero, or one who vanished on his way would
    // block it for good.
    std::erase(mCurrentPathIndex, *path);
    if (!hero) co_return;
  }
  hero->GetObject().DestroyNow();  // there are more walkers than routes
}

engine::Routine<> PatrolHeroManager::MakeRemarks() {
  for (int pause = 7;;) {
    co_await engine::RealSeconds(float(pause));
    // When nobody may speak now, somebody soon will.
    pause = 1;
    // Gathered anew each time, because heroes may have gone during the pause.
    auto speakers = GetObject().AllBelow<PatrolHero>();
    std::erase_if(speakers, [](const PatrolHero* hero) { return !hero->MaySpeak(); });
    if (speakers.empty()) continue;
    speakers[size_t(Random::Int(0, int(speakers.size())))]->UpdateChat(false);
    pause = Random::IntBetween(12, 17);
  }
}

}  // namespace features
