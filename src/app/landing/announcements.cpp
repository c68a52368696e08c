#include "app/landing/announcements.h"

#include <nlohmann/json.hpp>
#include <regex>

#include "app/landing/gateway.h"
#include "app/landing/landing.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/device/services.h"
#include "state/each.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

namespace app {

using data::Loc;
using engine::Ref;
using engine::Routine;
using namespace data::ERId;

VIEW(app::ViewAnnouncement, ui::View, "View/Landing/ViewAnnouncement")

namespace {

// "2016-03-05 18:07:00" and its relatives: slashes, the month first, no time or no seconds, fractions of a second, and
// a time zone, without which it is UTC. Also "Sat, 05 Mar 2016 18:07:00 GMT", as web servers write it.
core::DateTime ReadTime(const std::string& text) {
  std::tm webTime{};
  if (std::istringstream(text) >> std::get_time(&webTime, "%a, %d %b %Y %H:%M:%S GMT"))
    return core::TimeUtility::ToClientTime(timegm(&webTime));

  static const std::regex Form(R"(\s*(?:(\d{4})[-/](\d\d?)[-/](\d\d?)|(\d\d?)/(\d\d?)/(\d{4})))"
                               R"((?:[T\s]\s*(\d\d?):(\d\d)(?::(\d\d)(?:\.\d+)?)?(?:\s*([AP])M)?)"
                               R"(\s*(?:Z|UTC|GMT|([+-])(\d\d):?(\d\d)?)?)?\s*)",
                               std::regex::icase);
  std::smatch part;
  constexpr size_t Longest = 64;  // matching takes a stack frame for each character
  if (text.size() > Longest || !std::regex_match(text, part, Form)) throw std::runtime_error(text + " is no time");
  const auto number = [&](int i) { return part[i].matched ? std::stoi(part[i]) : 0; };
  const bool yearFirst = part[1].matched;
  const std::chrono::year_month_day day{std::chrono::year(number(yearFirst ? 1 : 6)),
                                        std::chrono::month(unsigned(number(yearFirst ? 2 : 4))),
                                        std::chrono::day(unsigned(number(yearFirst ? 3 : 5)))};
  int hour = number(7);
  if (part[10].matched) hour = hour % 12 + (part[10] == "P" || part[10] == "p" ? 12 : 0);
  const std::chrono::minutes ahead(number(12) * 60 + number(13));
  const auto time = std::chrono::sys_days(day) + std::chrono::hours(hour) + std::chrono::minutes(number(8)) +
                    std::chrono::seconds(number(9)) - (part[11] == "-" ? -ahead : ahead);
  if (!day.ok() || hour > 23 || number(8) > 59 || number(9) > 60) throw std::runtime_error(text + " is no time");
  return core::TimeUtility::ToClientTime(time.time_since_epoch().count());
}

AnnouncementInfo ReadAnnouncement(const nlohmann::json& one) {
  return {.Id = WholeNumber(one, "id"),
          .Category = Text(one, "category"),
          .Title = Text(one, "title"),
          .Content = Text(one, "content"),
          .StartTime = ReadTime(Text(one, "start_time")),
          .Endtime = ReadTime(Text(one, "end_time")),
          .IsHide = WholeNumber(one, "hide") != 0,
          .Order = WholeNumber(one, "order")};
}

// Leaves out entries that cannot be read. Throws if none of them can.
GameServerData::Announcements ReadAnnouncements(const nlohmann::json& list) {
  if (!list.is_array()) throw std::runtime_error("The news are no list");
  GameServerData::Announcements announcements;
  for (const auto& one : list)
    state::SkipIfInvalid("announcements", [&] { announcements.push_back(ReadAnnouncement(one)); });
  if (announcements.empty() && !list.empty()) throw std::runtime_error("None of the news can be read");
  return announcements;
}

// Makes each link blue. The label underlines it by itself.
std::string ColourLinks(std::string text) {
  for (size_t at = 0; (at = text.find("[url=", at)) != text.npos;) {
    const size_t end = text.find("[/url]", at);
    if (end == text.npos) break;
    text.insert(end, "[-]");
    text.insert(at, "[1F5FA8]");
    at = text.find("[/url]", at);
  }
  return text;
}

struct News {
  GameServerData::Announcements list;
  int wrong = 0;  // the id of the error text; 0: the list arrived
};

Routine<News> Fetch(std::string question, float patience) {
  const GatewayAnswer answer = co_await AskGateway(std::move(question), patience, 0.5f);
  try {
    co_return News{.list = ReadAnnouncements(answer.Read())};
  } catch (const std::exception&) {
    co_return News{.wrong = answer.state == GatewayAnswer::Whole  ? LOC_PARSE_ANNOUNCEMENT_FAILED
                            : answer.state == GatewayAnswer::Late ? LOC_GET_ANNOUNCEMENT_TIME_OUT
                                                                  : LOC_GET_ANNOUNCEMENT_FAILED};
  }
}

// Fetches the group's news and ends when the player has closed them. False: they could not be fetched, and a box has
// told him.
Routine<bool> ShowGroupNews() {
  const auto [list, wrong] =
      co_await Fetch(fmt::format("/getgroupannouncement?group={}", Landing::SERVER_GROUP_NUM), 8);
  GameServerData::ChannelAnnouncements = list;
  if (wrong) {
    co_await ui::SystemMsgBox::Tell(Loc::Str(wrong), LOC_OK);
    co_return false;
  }
  auto& view = ui::ViewManager::Show<ViewAnnouncement>();
  view.SetInfo(GameServerData::GetActiveChannelAnnounments());
  co_await Next(view.afterClose);
  co_return true;
}

Routine<> AskAgainOnTap(Ref<Landing> landing) {
  while (co_await Next(landing->buttonContinue->click))
    if (co_await ShowGroupNews()) co_return;
}

}  // namespace

// Without the news the landing goes on. A tap beside the choice of a server then asks for them again.
Routine<> LandingGetGroupAnnouncementPharse(Ref<Landing> landing) {
  if (!co_await ShowGroupNews()) landing->Run(AskAgainOnTap(landing));
}

Routine<> LandingGetServerAnnouncementPharse() {
  const std::string server = GameServerData::CurrentServer ? GameServerData::CurrentServer->NameId : "";
  const auto [list, wrong] =
      co_await Fetch(fmt::format("/getserverannouncement?group={}&server={}", Landing::SERVER_GROUP_NUM, server), 3);
  GameServerData::ServerAnnouncements = list;
  if (wrong) engine::Log::Warning("{}", Loc::Str(wrong));
}

void ViewAnnouncement::SetInfo(const GameServerData::Announcements& announcements) {
  links->tapped.Set([](const std::string& address) { engine::Device::OpenAddress(address); });
  CategoryButtonGrid->Fill<engine::Toggle>(announcements, [&](engine::Toggle& tab, const AnnouncementInfo& one) {
    tab.GetObject().GetBelow<engine::Label>()->text = one.Category;
    tab.changed.Set(this, [this, one](bool on) {
      if (on) SetAnnouncementInfo(one);
    });
    tab.SetOn(&one == &announcements.front());
  });
  SetAnnouncementInfo(announcements.empty() ? AnnouncementInfo() : announcements.front());
}

void ViewAnnouncement::SetAnnouncementInfo(const AnnouncementInfo& announcement) {
  LabelTitle->text = announcement.Title;
  LabelContent->text = ColourLinks(announcement.Content);
  ScrollContent->Reset();
}

}  // namespace app
