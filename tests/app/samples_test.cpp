// Every view of this room, filled.
#include "app/landing/announcements.h"
#include "app/landing/login.h"
#include "app/landing/patch.h"
#include "app/landing/server_views.h"
#include "app/landing/version_check.h"
#include "app/loading/loading_views.h"
#include "data/tables/Localization.h"
#include "tests/ui/every_view.h"
#include "ui/roots.h"

namespace app {
namespace {

using ui::EveryView;

// The real home base lies in the room above.
const bool homeIsEmpty = [] {
  engine::Scenes::Define("Home", [] {});
  return true;
}();

TEST_F(EveryView, OpensStartsAndCloses) { CheckViewsOf("app"); }

TEST_F(EveryView, Clouds) {
  ui::Roots::Scene();
  CloudLoading::Instance().Close({});
  Save("clouds");
}

std::vector<ServerInfo> Realms() {
  GameServerData::Init();
  return {{.NameId = "2", .Area = 2, .Name = "Lower Ford", .Flag = "New", .Ol_State = "Normal"},
          {.NameId = "1", .Area = 1, .Name = "Reedmarket", .Status = "Closed"}};
}

SAMPLE(ViewAnnouncement, Two) {
  view.SetInfo(
      {{.Category = "News", .Title = "The ferry runs again", .Content = "Mind your hat."}, {.Category = "Fair"}});
}
SAMPLE(ViewLogin, Refused) {
  view.afterStart.Add(&view, [&view] { view.DisplayErrorMessage(data::Loc::Str(data::ERId::LOC_ALREADY_PASSWORD)); });
}
SAMPLE(ViewNewPatch, Offer) { view.SetInfo(3'000'000); }
SAMPLE(ViewConfirmCarrierDownload, Offer) { view.SetInfo(3'000'000); }
SAMPLE(ViewDownloadProgress, Third) { view.OnProgress(1'000'000, 3'000'000); }
SAMPLE(ViewSelectServer, Newest) { view.SetInfo(Realms()); }
SAMPLE(ViewChangeServer, Two) { view.SetInfo(Realms()); }
SAMPLE(UpgradeMessageBox, Newer) { view.SetInfo("Newest: 1.0", "Yours: 0.9", "Please update.", "https://example.org"); }

}  // namespace
}  // namespace app
