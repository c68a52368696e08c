#include "app/services/notify.h"

#include "app/services/device_time.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "state/game_data.h"
#include "state/home/mine_data.h"

namespace app {

using core::DateTime;
using engine::Notification;
using engine::Services;
using state::GameData;
using namespace data::ERId;
using namespace std::chrono_literals;

std::vector<Notification> NotifyMgr::Reminders(DateTime now) {
  std::vector<Notification> list;
  const auto add = [&](int text, DateTime moment) {
    const int64_t delay = std::chrono::duration_cast<std::chrono::seconds>(moment - now).count();
    if (delay > 0)  // a moment in the past gets no reminder
      list.push_back({int(list.size()) + 1, data::Loc::Str(LOC_GAME_TITLE_1), data::Loc::Str(text), delay});
  };
  const state::MineData& mine = GameData::GetMineData();
  if (mine.MineState == state::GoldMineState::MINEING)  // the server's time can differ from the device's
    add(PUSH_11, now + (mine.ExploredEndTime() - core::TimeClock::Now()));
  const DateTime today = std::chrono::floor<std::chrono::days>(now);

  struct Ration {
    std::chrono::hours hour;
    int text;
  };
  constexpr Ration Rations[] = {{12h, PUSH_01}, {17h, PUSH_02}, {21h, PUSH_03}};
  // The order gives the ids: today's reminders come latest first, those of the next days earliest first.
  for (const int i : {2, 1, 0}) add(Rations[i].text, today + Rations[i].hour);
  for (const int day : {1, 2, 3})
    for (const Ration& ration : Rations) add(ration.text, today + 24h * day + ration.hour);
  add(PUSH_05, now + 48h);

  const DateTime full = now + std::chrono::seconds(std::max<int64_t>(0, GameData::Player.GetSecondsForEnergyFull()));
  const DateTime morning = std::chrono::floor<std::chrono::days>(full - 9h) + 24h + 9h;  // the first 09:00 after that
  for (const int day : {0, 1, 2, 3}) add(PUSH_10, morning + 24h * day);
  return list;
}

void NotifyMgr::RegisterAllEvents() {
  if (!GameData::IsLoaded()) return;
  for (Notification& reminder : Reminders(DeviceTime::Now())) Services::notifications->Schedule(std::move(reminder));
}

void NotifyMgr::CancelAllEvents() { Services::notifications->CancelAll(); }

}  // namespace app
