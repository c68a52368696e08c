/*
 * Asks the gateway whether this version may play, and holds the landing until it may. The sign of
 * the error field decides: 0 ends the routine, a positive number shows UpgradeMessageBox for good,
 * and a negative one, like an unreadable answer, leads to a message and another request.
 */
#include "app/landing/version_check.h"

#include <nlohmann/json.hpp>

#include "app/landing/gateway.h"
#include "app/landing/landing.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/device/services.h"
#include "net/version.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

namespace app {

using data::Loc;
using namespace data::ERId;

VIEW(app::UpgradeMessageBox, ui::View, "View/Landing/UpgradeMessageBox")

void UpgradeMessageBox::SetInfo(const std::string& line1, const std::string& line2, const std::string& line3,
                                const std::string& url) {
  lineMsg1->text = line1;
  lineMsg2->text = line2;
  lineMsg3->text = line3;
  // Copies the address, since the click comes after the argument is gone.
  buttonOk->click.Set(this, [url] { engine::Device::OpenAddress(url); });
}

static void ShowUpgrade(const nlohmann::json& answer) {
  const std::string newest = Text(answer, "latest_ver"), own = Text(answer, "client_ver");
  const std::string url = Text(answer, "download_url");
  ui::ViewManager::Show<UpgradeMessageBox>().SetInfo(
      Loc::Str(LOC_NEWEST_VERSION, newest), Loc::Str(LOC_LOCAL_VERSION, own), Loc::Str(LOC_UPDATE_VERSION_TIPS), url);
}

engine::Routine<> LandingCheckUpgradePharse() {
  for (;;) {
    const GatewayAnswer answer =
        co_await AskGateway(fmt::format("/getversion?version={}&group={}&platform={}&channel={}", net::Version::Number,
                                        Landing::SERVER_GROUP_NUM, engine::Device::Platform(), Landing::CHANNEL_ID_NUM),
                            8, 1);
    try {
      const nlohmann::json version = answer.Read();
      const int error = WholeNumber(version, "error");
      if (error == 0) co_return;
      if (error > 0) {
        ShowUpgrade(version);
        // Never ends, so the landing cannot go on behind the box, and the request is not repeated.
        co_await engine::Until([] { return false; });
      }
    } catch (const std::exception& unreadable) {
      engine::Log::Warning("Version check: {}", unreadable.what());
    }
    // Stands outside the handler because co_await is not allowed in one; a negative error arrives
    // here without an exception.
    co_await ui::SystemMsgBox::Tell(Loc::Str(LOC_GET_VEISION_FAIL), LOC_TXT_REACQUIRE);
  }
}

}  // namespace app
