/*
 * Fetches the operators' news from the gateway as JSON and shows them with one button per item.
 * Both landing routines go through Fetch, which fills a list in GameServerData and reports a
 * failure as the id of a text. The routine for the group then shows the active items in
 * ViewAnnouncement and waits until it closes; the one for the server only leaves its list in
 * GameServerData.
 */
#include "app/announcements.h"

#include <nlohmann/json.hpp>

#include "app/gateway.h"
#include "app/landing.h"
#include "app/waits.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/device/services.h"
#include "ui/view_manager.h"

namespace app {

using data::Loc;
using engine::Routine;
using namespace data::ERId;

COMPONENT(app::ViewAnnouncement, ui::View,
          (LabelTitle, LabelContent, links, CategoryButtonGrid, ScrollContent, categoryButton))
VIEW(app::ViewAnnouncement, "View/Landing/ViewAnnouncement")

namespace {

// "2016-03-05 18:07:00", with or without seconds.
core::DateTime ReadTime(const std::string& text) {
  // A form counts only if it uses up the whole text, apart from white space at the end.
  // "2016-03-05 18:07" fails the first form for want of seconds and the second for want of a T,
  // and matches the third. Each attempt starts with a fresh stream and a zeroed time, so nothing
  // is left over from a failed one.
  for (const char* form : {"%Y-%m-%d %H:%M:%S", "%Y-%m-%dT%H:%M:%S", "%Y-%m-%d %H:%M", "%Y/%m/%d %H:%M:%S",
                           "%Y/%m/%d %H:%M", "%Y-%m-%d"}) {
    std::tm time{};
    std::istringstream stream(text);
    // timegm takes the fields as UTC, whatever the zone of the device; ToClientTime then converts
    // the result.
    if (stream >> std::get_time(&time, form) && (stream >> std::ws).eof())
      return core::TimeUtility::ToClientTime(timegm(&time));
  }
  throw std::runtime_error(text + " is no time");
}

GameServerData::Announcements ReadAnnouncements(const nlohmann::json& list) {
  if (!list.is_array()) throw std::runtime_error("The news are no list");
  // Collected in a local list: one malformed item throws and discards them all, and the caller's
  // list never holds half of the news.
  GameServerData::Announcements announcements;
  for (const auto& one : list)
    announcements.push_back({.Id = WholeNumber(one, "id"),
                             .Category = Text(one, "category"),
                             .Title = Text(one, "title"),
                             .Content = Text(one, "content"),
                             .StartTime = ReadTime(Text(one, "start_time")),
                             .Endtime = ReadTime(Text(one, "end_time")),
                             .IsHide = WholeNumber(one, "hide") != 0,
                             .Order = WholeNumber(one, "order")});
  return announcements;
}

// Fills `list`, or leaves it empty and says in `wrong` what the player is told.
Routine Fetch(std::string question, float patience, GameServerData::Announcements& list, int& wrong) {
  // Clears the news of an earlier fetch, which would otherwise survive a failure. Both references
  // must outlive the routine, which holds as the callers await it.
  list.clear();
  GatewayAnswer answer;
  co_await AskGateway(std::move(question), patience, 0.5f, answer);
  try {
    list = ReadAnnouncements(answer.Read());
  } catch (const std::exception&) {
    // Whole means that the answer arrived but couldn't be read as news. `wrong` is not touched on
    // success, so callers have to start it at 0.
    wrong = answer.state == GatewayAnswer::Whole  ? LOC_PARSE_ANNOUNCEMENT_FAILED
            : answer.state == GatewayAnswer::Late ? LOC_GET_ANNOUNCEMENT_TIME_OUT
                                                  : LOC_GET_ANNOUNCEMENT_FAILED;
  }
}

}  // namespace

Routine LandingGetGroupAnnouncementPharse() {
  int wrong = 0;
  co_await Fetch(fmt::format("/getgroupannouncement?group={}", Landing::SERVER_GROUP_NUM), 8,
                 GameServerData::ChannelAnnouncements, wrong);
  if (wrong) {
    co_await Tell(Loc::Str(wrong), LOC_OK);
    co_return;
  }
  GameServerData::Announcements news = GameServerData::GetActiveChannelAnnounments();
  // Leaving here doesn't mark the day as shown, so news that become active later today can still
  // appear. The mark is set only after the view has closed.
  if (news.empty() || GameServerData::HasShowedChannelAnnouncementToday()) co_return;
  auto& view = ui::ViewManager::Show<ViewAnnouncement>();
  view.SetInfo(std::move(news));
  co_await Closing(view);
  GameServerData::SetShowedChannelAnnouncementToday();
}

Routine LandingGetServerAnnouncementPharse() {
  const std::string server = GameServerData::CurrentServer ? GameServerData::CurrentServer->NameId : "";
  int wrong = 0;
  co_await Fetch(fmt::format("/getserverannouncement?group={}&server={}", Landing::SERVER_GROUP_NUM, server), 3,
                 GameServerData::ServerAnnouncements, wrong);
  if (wrong) engine::Log::Warning("{}", Loc::Str(wrong));
}

void ViewAnnouncement::SetInfo(GameServerData::Announcements announcements) {
  mAnnouncements = std::move(announcements);
  // With an empty list SetAnnouncementInfo returns early, and the labels would keep their former
  // text.
  LabelTitle->text = LabelContent->text = "";
  links->tapped.Set([](const std::string& address) { engine::Device::OpenAddress(address); });
  // Buttons are added and none are removed, so this is meant to run once for a view.
  for (size_t i = 0; i < mAnnouncements.size(); ++i) {
    auto& toggle = categoryButton.Make<engine::Toggle>(&CategoryButtonGrid->GetObject());
    toggle.GetObject().GetBelow<engine::Label>()->text = mAnnouncements[i].Category;
    // The index and the button's address are captured by value because both loop variables are
    // gone when the player taps. The test of On() ignores the button that is being switched off.
    toggle.changed.Set({this, [this, i, toggle = &toggle] {
                          if (toggle->On()) SetAnnouncementInfo(i);
                        }});
    toggle.SetOn(i == 0);
  }
  // Shows the first item explicitly, so that its text doesn't depend on SetOn raising `changed`.
  SetAnnouncementInfo(0);
}

void ViewAnnouncement::SetAnnouncementInfo(size_t i) {
  if (i >= mAnnouncements.size()) return;
  LabelTitle->text = mAnnouncements[i].Title;
  LabelContent->text = mAnnouncements[i].Content;
  ScrollContent->Reset();
}

}  // namespace app
