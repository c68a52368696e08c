/*
 * Asks the gateway for a patch, waits for the player's consent, downloads the file into memory and
 * hands it to AssetBundleMgr. LandingAutoUpdate runs the steps in that order; a step that fails
 * gives a StatusCode, which TellFailure shows before the same step runs again. The views decide
 * nothing: they show numbers and raise events, and the routines wait for those. When the offered
 * version is already the local or the cached one, the routine ends before the player is asked.
 */
#include "app/landing/patch.h"

#include <nlohmann/json.hpp>

#include "app/landing/gateway.h"
#include "app/landing/landing.h"
#include "core/asset_bundle.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/device/http.h"
#include "engine/device/services.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/ui_helper.h"
#include "ui/view_manager.h"

namespace app {

using core::AssetBundleMgr;
using data::Loc;
using engine::Routine;
using ui::ViewManager;
using ui::UIHelper::GetSizeString;
using namespace data::ERId;

VIEW(app::ViewNewPatch, ui::View, "View/Landing/ViewNewPatch")
VIEW(app::ViewConfirmCarrierDownload, ui::View, "View/Landing/ViewConfirmCarrierDownload")
VIEW(app::ViewDownloadProgress, ui::View, "View/Landing/ViewDownloadProgress")

namespace {

// Apart from ERR_NETWORK, a failure is shown to the player as its number here, so ERR_SAVE_FILE
// appears as 4. A new code in the middle would shift the numbers after it.
enum StatusCode { OK, ERR_NETWORK, ERR_BAD_RESPONSE, ERR_MALFORMED_FILE, ERR_SAVE_FILE, ERR_SERVER_FAIL, ERR_UNKNOWN };

constexpr float StalledAfter = 60;        // seconds without a byte, on a slow line
constexpr int LargestPatch = 1024 << 20;  // bytes; it is held in memory

// Reads the gateway's description of a patch. A field that it lacks stays empty: no patch, or one of unknown size.
PatchInfo ReadPatch(const nlohmann::json& patch) {
  const auto number = [&](const char* key, int64_t last) {
    return patch.contains(key) ? WholeNumber(patch, key, 0, last) : 0;
  };
  // A version or url that is present but no string makes value() throw, which CheckPatch turns
  // into ERR_BAD_RESPONSE.
  return {patch.value("version", ""), patch.value("url", ""), int(number("size", LargestPatch)),
          uint32_t(number("crc", std::numeric_limits<uint32_t>::max()))};
}

// Drops a stored patch that the gateway no longer offers. True when the one it offers is not in place yet.
bool ShouldDownload(const std::string& version) {
  // Comes before the test for an empty version, so a stored patch is checked also when none is
  // offered, and before GetCachedVersion, so the answer below reflects what is left.
  engine::Guard("stored patch", [&] { AssetBundleMgr::CheckExpire(version); });
  return !version.empty() && version != AssetBundleMgr::GetLocalVersion() &&
         version != AssetBundleMgr::GetCachedVersion();
}

struct PatchOffer {
  StatusCode status;
  PatchInfo info;
};

Routine<PatchOffer> CheckPatch() {
  const GatewayAnswer answer = co_await AskGateway(
      fmt::format("/getpatch?group={}&channel={}", Landing::SERVER_GROUP_NUM, Landing::CHANNEL_ID_NUM), StalledAfter,
      0.5f);
  if (answer.state != GatewayAnswer::Whole) co_return {ERR_NETWORK};
  try {
    const nlohmann::json patch = answer.Read();
    // An answer without an error field counts as a success, and with no version either it means
    // that there is nothing to download. The fields are read even when the gateway reports an
    // error.
    const PatchOffer offer{patch.value("error", 0) == 0 ? OK : ERR_SERVER_FAIL, ReadPatch(patch)};
    if (offer.status != OK) engine::Log::Warning("The gateway has no patch: {}", patch.value("content", ""));
    co_return offer;
  } catch (const std::exception& unreadable) {
    engine::Log::Warning("Parse json failed: {}\n{}", unreadable.what(), answer.body);
    co_return {ERR_BAD_RESPONSE};
  }
}

StatusCode Install(const PatchInfo& info, std::string_view bytes) {
  switch (AssetBundleMgr::Save(bytes, info.crc)) {
    case AssetBundleMgr::SaveError::None:
      return OK;
    case AssetBundleMgr::SaveError::CrcFail:
      engine::Log::Warning("patch file malformed(url:{} crc:{})", info.url, info.crc);
      return ERR_MALFORMED_FILE;
    case AssetBundleMgr::SaveError::SaveFail:
      engine::Log::Warning("save patch file failed");
      return ERR_SAVE_FILE;
  }
  return ERR_UNKNOWN;
}

Routine<StatusCode> DownloadPatch(PatchInfo info, engine::Ref<ViewDownloadProgress> view) {
  const int expected = info.size > 0 ? info.size : LargestPatch;
  engine::HttpGet request(info.url, LargestPatch + size_t{1});  // one more shows that a file is too long
  size_t received = 0;
  // Starts the clock at the request, so a server that sends nothing at all is also given up after
  // 60 seconds.
  double lastByte = engine::Time::realNow;
  view->OnProgress(0, info.size);
  while (!request.Poll()) {
    co_await engine::Frames(1);
    if (received != request.Body().size()) lastByte = engine::Time::realNow;
    received = request.Body().size();
    if (received > size_t(expected)) break;
    view->OnProgress(int(received), info.size);
    if (engine::Time::realNow - lastByte > StalledAfter) co_return ERR_NETWORK;
  }
  // Tested again after the loop, because the last bytes can arrive with the Poll that ends it: 90
  // of 100 bytes seen in the loop, then 120 at the end. It also goes before the error text, so an
  // overlong body is reported as malformed whatever the request says.
  if (request.Body().size() > size_t(expected)) {
    engine::Log::Warning("The patch is longer than {} bytes (url:{})", expected, info.url);
    co_return ERR_MALFORMED_FILE;
  }
  co_await engine::Seconds(0.5f);  // the full bar is seen
  if (request.Error().empty()) co_return Install(info, request.Body());
  engine::Log::Warning("The patch did not arrive: {}", request.Error());
  co_return ERR_NETWORK;
}

Routine<> TellFailure(StatusCode status) {
  return ui::SystemMsgBox::Tell(
      status == ERR_NETWORK ? Loc::Str(LOC_NETWORK_CONNECT_FAILED) : Loc::Str(LOC_ALERT_ERROR_CODE, int(status)),
      LOC_PAN_NEW_VERSION_RETRY);
}

// Ends when the player wants the download.
Routine<> Offer(int size) {
  for (;;) {
    auto& offer = ViewManager::Show<ViewNewPatch>();
    offer.SetInfo(size);
    co_await Next(offer.afterClose);
    if (engine::Device::Reachability() != engine::Device::Network::Carrier) co_return;

    auto& confirm = ViewManager::Show<ViewConfirmCarrierDownload>();
    confirm.SetInfo(size);
    // Without an answer, as with a refusal, the loop starts over with the first box.
    if ((co_await Next(confirm.answered)).value_or(false)) co_return;
  }
}

}  // namespace

Routine<> LandingAutoUpdate() {
  PatchOffer patch = co_await CheckPatch();
  while (patch.status != OK) {
    co_await TellFailure(patch.status);
    patch = co_await CheckPatch();
  }
  if (!ShouldDownload(patch.info.version)) co_return;

  co_await Offer(patch.info.size);
  // One view serves all attempts; each attempt sets it back to 0 and fetches the whole file again.
  const engine::Ref<ViewDownloadProgress> view = &ViewManager::Show<ViewDownloadProgress>();
  for (;;) {
    const StatusCode status = co_await DownloadPatch(patch.info, view);
    if (status == OK) break;
    co_await TellFailure(status);
  }
  view->Close();
}

void ViewNewPatch::SetInfo(int size) {
  labelSize->text = Loc::Str(LOC_PAN_NEW_VERSION_DATA, GetSizeString(size));
  buttonOk->click.Set(this, &View::Close);
}

void ViewConfirmCarrierDownload::SetInfo(int size) {
  labelSize->text = Loc::Str(LOC_PAN_NEW_VERSION_DATA, GetSizeString(size));
  buttonOk->click.Set(this, [this] { Answer(true); });
  buttonCancel->click.Set(this, [this] { Answer(false); });
}

void ViewConfirmCarrierDownload::Answer(bool accepted) {
  // Raised before Close, so that Offer, which waits for this event, gets the answer while the view
  // is still open.
  answered.Raise(accepted);
  Close();
}

void ViewDownloadProgress::OnProgress(int bytesDownloaded, int size) {
  labelProgress->text = Loc::Str(LOC_PAN_NEW_VERSION_TITLE_4, GetSizeString(bytesDownloaded), GetSizeString(size));
  sliderProgress->SetPart(bytesDownloaded, size);
}

}  // namespace app
