/*
 * Turns what happens in the game into named calls with text fields for the analytics service.
 * Events, levels and missions given as an enumerator first pass an IsDue check, which for one-time
 * and daily reports looks up and sets a mark in VellSave; the rest is sent on every call.
 * Everything leaves through Tell. Init puts StateReports into state::Ports, so that reports from
 * the state layer take the same path. The marks contain GameData::Player.AccountId, so the account
 * has to be known before such a report is made.
 */
#include "app/services/analytics.h"

#include <boost/describe/enum_from_string.hpp>
#include <boost/describe/enum_to_string.hpp>

#include "app/landing/landing.h"
#include "core/save_store.h"
#include "core/time_clock.h"
#include "engine/device/services.h"
#include "state/game_data.h"
#include "state/screen_port.h"

namespace app {

using core::TimeClock;
using core::VellSave;
using state::GameData;

namespace {

void Tell(std::string call, AnalyticsMgr::Parameters fields) {
  engine::Services::analytics->Send({std::move(call), std::move(fields)});
}

template <class Enum>
std::string Name(Enum value) {
  // A value without an enumerator gives an empty name.
  return boost::describe::enum_to_string(value, "");
}

// One write for all reports of a frame: each waits for the disk, several times as long as a frame may last.
engine::Routine<> SaveAtEndOfFrame() {
  co_await engine::EndOfFrame();
  VellSave::Save();
}

// True the first time on this device for the player's account.
bool IsFirst(const std::string& report) {
  // The account is part of the key, so a second account on the device gets its own first time. The
  // mark is set at once, before anything is sent; only the write to disk waits, so a repeat within
  // the same frame is already refused.
  const std::string key = report + GameData::Player.AccountId;
  if (VellSave::HasKey(key)) return false;
  VellSave::SetString(key, "1");
  static engine::RoutineRef saving;
  // Further marks of the frame join the save that is already waiting.
  if (!saving.Running()) saving = engine::Engine::Run(SaveAtEndOfFrame());
  return true;
}

bool IsFirstToday(const std::string& report) {
  // Yesterday's mark is of no more use and is removed, so that daily reports don't pile up marks.
  // The date has to be cut and placed exactly as in today's key below, or the old mark isn't
  // found.
  const std::string yesterday = report + TimeClock::YesterdayDateString().substr(2) + GameData::Player.AccountId;
  if (VellSave::HasKey(yesterday)) VellSave::DeleteKey(yesterday);
  return IsFirst(report + TimeClock::CurrentDateString().substr(2));
}

bool IsDue(const char* prefix, AnalyticsMissionType mission) {
  using enum AnalyticsMissionType;
  const std::string report = prefix + Name(mission);
  if (mission == Unkown || mission == ArenaTicketsUnlockCurrentDay) return true;
  // This goes by the order of the enumerators: ChangeName stands before EliteLevel and is reported
  // once for an account, DailyQuest stands after it and is reported once a day. The three named
  // one by one lie behind that limit but also go out just once.
  const bool once = mission <= EliteLevel || mission == TroopsGoldUnlockTutorial ||
                    mission == TroopsGoldFirstChallenge || mission == ArenaUnlockTutorial;
  return once ? IsFirst(report) : IsFirstToday(report);
}

bool IsDue(AnalyticsEventType event, const AnalyticsMgr::Parameters& parameters) {
  using enum AnalyticsEventType;
  // Loading is reported each time, except with a "NewPlayer" parameter: then IsFirst decides. It
  // is reached only in that case, so ordinary loading leaves no mark.
  if (event == GameLoading)
    return std::ranges::find(parameters, "NewPlayer", [](auto& p) { return p.first; }) == parameters.end() ||
           IsFirst("GameLoadingNew");
  const bool once = (event >= PrologueStory1Start && event <= FirstEnterGame) ||
                    (event >= Formation && event <= Equiprank) || event == EliteLevel;
  return !once || IsFirst(Name(event));
}

bool IsDue(const char* prefix, const std::string& levelMission, int levelId) {
  // The range is tested first, so levels outside it leave no mark. Entering level 102 gives the
  // key "LevelEnterBeginEnter102" followed by the account.
  return levelId >= 102 && levelId <= 400 && IsFirst(prefix + levelMission);
}

// The state layer lies below this room, so it names its events by strings.
struct StateReports : state::AnalyticsPort {
  void SetAccountName(std::string_view account, std::string_view name) override {
    AnalyticsMgr::SetAccountName(account, name);
  }
  void SetAccountLevel(std::string_view account, int level) override { AnalyticsMgr::SetAccountLevel(account, level); }
  void Reward(double gems, std::string_view reason) override { AnalyticsMgr::Reward(gems, reason); }
  void ItemPurchase(std::string_view item, int count, double gems) override {
    AnalyticsMgr::ItemPurchase(item, count, gems);
  }
  void ItemUse(std::string_view item, int count) override { AnalyticsMgr::ItemUse(item, count); }
  void MissionDone(std::string_view mission) override { AnalyticsMgr::MissionDone(Type(mission)); }

  static AnalyticsMissionType Type(std::string_view name) {
    AnalyticsMissionType type{};
    // An unknown name throws here; otherwise it would go out as the first enumerator, Unkown,
    // which is always due.
    if (!boost::describe::enum_from_string(std::string(name).c_str(), type))
      throw std::runtime_error("No analytics mission " + std::string(name));
    return type;
  }
};

}  // namespace

void AnalyticsMgr::Init() {
  state::Ports::analytics = std::make_unique<StateReports>();
  StartReporting();
}

void AnalyticsMgr::StartReporting() {
  Tell("Start", {{"app", Landing::ANALYTICS_APP_ID}, {"channel", std::to_string(Landing::CHANNEL_ID_NUM)}});
}
void AnalyticsMgr::StopReporting() { Tell("Stop", {}); }

void AnalyticsMgr::SetAccountServer(std::string_view account, std::string_view serverName) {
  Tell("Account", {{"account", std::string(account)}, {"server", std::string(serverName)}});
}
void AnalyticsMgr::SetAccountName(std::string_view account, std::string_view name) {
  Tell("Account", {{"account", std::string(account)}, {"name", std::string(name)}});
}
void AnalyticsMgr::SetAccountLevel(std::string_view account, int level) {
  Tell("Account", {{"account", std::string(account)}, {"level", std::to_string(level)}});
}

void AnalyticsMgr::Reward(double virtualCurrencyAmount, std::string_view reason) {
  Tell("Reward", {{"amount", fmt::format("{}", virtualCurrencyAmount)}, {"reason", std::string(reason)}});
}
void AnalyticsMgr::Reward(double virtualCurrencyAmount, GemDealEventType eventType) {
  Reward(virtualCurrencyAmount, Name(eventType));
}
void AnalyticsMgr::ItemPurchase(std::string_view item, int itemNumber, double priceInVirtualCurrency) {
  Tell("Purchase", {{"item", std::string(item)},
                    {"count", std::to_string(itemNumber)},
                    {"price", fmt::format("{}", priceInVirtualCurrency)}});
}
void AnalyticsMgr::ItemPurchase(GemDealEventType eventType, int itemNumber, double priceInVirtualCurrency) {
  ItemPurchase(Name(eventType), itemNumber, priceInVirtualCurrency);
}
void AnalyticsMgr::ItemUse(std::string_view item, int itemNumber) {
  Tell("Use", {{"item", std::string(item)}, {"count", std::to_string(itemNumber)}});
}
void AnalyticsMgr::ItemUse(ConsumeItemEventType consumeItemEventType, int itemNumber) {
  ItemUse(Name(consumeItemEventType), itemNumber);
}

void AnalyticsMgr::OnEvent(AnalyticsEventType eventID, const Parameters& parameters) {
  // Asking sets the mark, so IsDue may be called just once for a report.
  if (!IsDue(eventID, parameters)) return;
  Parameters fields{{"id", Name(eventID)}};
  fields.insert(fields.end(), parameters.begin(), parameters.end());
  Tell("Event", std::move(fields));
}

void AnalyticsMgr::MissionBegin(std::string_view missionID) { Tell("MissionBegin", {{"id", std::string(missionID)}}); }
void AnalyticsMgr::MissionCompleted(std::string_view missionID) {
  Tell("MissionCompleted", {{"id", std::string(missionID)}});
}
void AnalyticsMgr::MissionFailed(std::string_view missionID, std::string_view msg) {
  Tell("MissionFailed", {{"id", std::string(missionID)}, {"reason", std::string(msg)}});
}
void AnalyticsMgr::MissionBegin(AnalyticsMissionType missionType) {
  // Name gives a string, which selects the text overload; passing the enumerator on would call
  // this method again.
  if (IsDue("MissionBegin", missionType)) MissionBegin(Name(missionType));
}
void AnalyticsMgr::MissionCompleted(AnalyticsMissionType missionType) {
  if (IsDue("MissionCompleted", missionType)) MissionCompleted(Name(missionType));
}
void AnalyticsMgr::MissionFailed(AnalyticsMissionType missionType, std::string_view msg) {
  if (IsDue("MissionFailed", missionType)) MissionFailed(Name(missionType), msg);
}
void AnalyticsMgr::MissionDone(AnalyticsMissionType missionType) {
  MissionBegin(missionType);
  MissionCompleted(missionType);
}

void AnalyticsMgr::LevelEnterMissionBegin(int levelId) {
  const std::string mission = fmt::format("Enter{}", levelId);
  if (IsDue("LevelEnterBegin", mission, levelId)) MissionBegin(mission);
}
void AnalyticsMgr::LevelEnterMissionCompleted(int levelId) {
  const std::string mission = fmt::format("Enter{}", levelId);
  if (IsDue("LevelEnterCompleted", mission, levelId)) MissionCompleted(mission);
}
void AnalyticsMgr::LevelResultMissionBegin(int levelId) {
  const std::string mission = fmt::format("Result{}", levelId);
  if (IsDue("LevelResultBegin", mission, levelId)) MissionBegin(mission);
}
void AnalyticsMgr::LevelResultMissionCompleted(int levelId, bool isWin) {
  const std::string mission = fmt::format("Result{}", levelId);
  // Win and loss share one mark, so the first result counts: after a lost first try, a later win
  // is not reported.
  if (!IsDue("LevelResultCompleted", mission, levelId)) return;
  isWin ? MissionCompleted(mission) : MissionFailed(mission, "Level Challenge Failure");
}

}  // namespace app
