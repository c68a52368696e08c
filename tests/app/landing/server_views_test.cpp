#include "app/landing/server_views.h"

#include "app/landing/announcements.h"
#include "app/landing/login.h"
#include "engine/base/settings.h"
#include "tests/ui/every_view.h"

namespace app {
namespace {

using LandingViews = ui::UiTest;
using ui::ViewManager;

// 230 realms, the newest first; the player has chosen realm 5.
std::vector<ServerInfo> ManyRealms() {
  std::vector<ServerInfo> realms;
  for (int area = 230; area >= 1; --area)
    realms.push_back({.NameId = std::to_string(area), .Area = area, .Name = "Lower Ford", .Ol_State = "Normal"});
  GameServerData::CurrentServer = realms[225];
  return realms;
}

GameServerData::Announcements ManyNews() {
  GameServerData::Announcements news;
  for (int day = 1; day <= 14; ++day)
    news.push_back({.Category = fmt::format("Day {}", day),
                    .Title = fmt::format("Fair, day {}", day),
                    .Content = "See [url=https://example.org]the programme, 节目单[/url] for the goose race."});
  return news;
}

SAMPLE(ViewChangeServer, Many) { view.SetInfo(ManyRealms()); }
SAMPLE(ViewAnnouncement, Many) { view.SetInfo(ManyNews()); }

bool CanBeTouched(const engine::Toggle& tab) {
  const engine::Vec2 middle = engine::Interface::ScreenPlace(tab.GetObject()).Centre();
  return engine::Interface::At(engine::Interface::FromScreen(middle)) == &tab.GetObject();
}

TEST_F(LandingViews, TheColumnOfRealmGroupsOpensAtTheChosenOne) {
  auto& view = ViewManager::Show<ViewChangeServer>();
  view.SetInfo(ManyRealms());
  Wait(0.5f);
  const auto tabs = view.buttongrid->Rows<engine::Toggle>();
  EXPECT_TRUE(tabs.back()->On());
  EXPECT_TRUE(CanBeTouched(*tabs.back()));
  EXPECT_FALSE(CanBeTouched(*tabs.front()));
}

TEST_F(LandingViews, TheColumnOfNewsScrollsAndClips) {
  auto& view = ViewManager::Show<ViewAnnouncement>();
  view.SetInfo(ManyNews());
  Wait(0.5f);
  const auto tabs = view.CategoryButtonGrid->Rows<engine::Toggle>();
  EXPECT_FALSE(CanBeTouched(*tabs[6]));
  view.CategoryButtonGrid->view->SetPosition(1);
  Step();
  EXPECT_TRUE(CanBeTouched(*tabs.back()));
}

TEST_F(LandingViews, TheCaretOfAnEmptyFieldStandsWhereTheTextWillBe) {
  auto& field = *ViewManager::Show<ViewLogin>().inputAccountId;
  Wait(0.5f);
  const float empty = field.label->Current().CaretAt(0).bottom;
  field.SetText("anna");
  EXPECT_NEAR(field.label->Current().CaretAt(0).bottom, empty, 1);
}

TEST_F(LandingViews, TheLastRealmIsFoundUnderATranslatedName) {
  const auto chosenOf = [](const std::vector<ServerInfo>& realms) {
    ViewManager::Show<ViewSelectServer>().SetInfo(realms);
    return GameServerData::CurrentServer->NameId;
  };
  engine::Settings::Remove("LastSelectedServerNameId");
  engine::Settings::Set("LastSelectedServerName", "Reedmarket");
  EXPECT_EQ(chosenOf({{.NameId = "r4", .Name = "Lower Ford"}, {.NameId = "r3", .Name = "Reedmarket"}}), "r3");
  EXPECT_EQ(chosenOf({{.NameId = "r4", .Name = "下渡口"}, {.NameId = "r3", .Name = "芦苇集"}}), "r3");
  EXPECT_EQ(chosenOf({{.NameId = "r5", .Name = "Tin Hill"}, {.NameId = "r4", .Name = "Lower Ford"}}), "r5");
}

}  // namespace
}  // namespace app
