/*
 * Brings the asset patch on this device in line with the one that the gateway offers.
 * LandingAutoUpdate leads: it asks the gateway, compares the answer with the versions in
 * AssetBundleMgr, lets the player agree, then downloads and installs. The steps hand their result
 * back through a StatusCode reference, and a failed check or download is told to the player and
 * runs again until the status is OK. When the offered version is already in place, no view is
 * shown for it.
 */
#include "app/patch.h"

#include <nlohmann/json.hpp>

#include "app/gateway.h"
#include "app/landing.h"
#include "app/waits.h"
#include "core/asset_bundle.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/device/http.h"
#include "engine/device/services.h"
#include "ui/ui_helper.h"
#include "ui/view_manager.h"

namespace app {

using core::AssetBundleMgr;
using data::Loc;
using engine::Routine;
using ui::ViewManager;
using ui::UIHelper::GetSizeString;
using namespace data::ERId;

COMPONENT(app::ViewNewPatch, ui::View, (labelSize, buttonOk))
VIEW(app::ViewNewPatch, "View/Landing/ViewNewPatch")
COMPONENT(app::ViewConfirmCarrierDownload, ui::View, (labelSize, buttonOk, buttonCancel))
VIEW(app::ViewConfirmCarrierDownload, "View/Landing/ViewConfirmCarrierDownload")
COMPONENT(app::ViewDownloadProgress, ui::View, (labelProgress, sliderProgress))
VIEW(app::ViewDownloadProgress, "View/Landing/ViewDownloadProgress")

namespace {

// The player sees the number of a failure other than ERR_NETWORK, so a new order changes what a
// reported number means: a failed checksum shows 3.
enum StatusCode { OK, ERR_NETWORK, ERR_BAD_RESPONSE, ERR_MALFORMED_FILE, ERR_SAVE_FILE, ERR_SERVER_FAIL, ERR_UNKNOWN };

constexpr float StalledAfter = 15;  // seconds without a byte

PatchInfo ReadPatch(const nlohmann::json& patch) {
  // A missing key takes its default, but a value of the wrong type throws, which CheckPatch turns
  // into ERR_BAD_RESPONSE.
  return {patch.value("version", ""), patch.value("url", ""), patch.value("size", 0), patch.value("crc", 0u)};
}

// Drops a stored patch that the gateway no longer offers. True when the one it offers is not in place yet.
bool ShouldDownload(const std::string& version) {
  engine::Guard("stored patch", [&] { AssetBundleMgr::CheckExpire(version); });
  // An empty version means that no patch is offered. Any difference counts, not just a higher
  // version, so the gateway can also lead back to an earlier patch.
  return !version.empty() && version != AssetBundleMgr::GetLocalVersion() &&
         version != AssetBundleMgr::GetCachedVersion();
}

Routine CheckPatch(PatchInfo& info, StatusCode& status) {
  GatewayAnswer answer;
  co_await AskGateway(fmt::format("/getpatch?group={}&channel={}", Landing::SERVER_GROUP_NUM, Landing::CHANNEL_ID_NUM),
                      8, 0.5f, answer);
  status = ERR_NETWORK;
  if (answer.state != GatewayAnswer::Whole) co_return;
  try {
    const nlohmann::json patch = answer.Read();
    status = patch.value("error", 0) == 0 ? OK : ERR_SERVER_FAIL;
    // If this throws, the handler replaces the status that was just set, and `info` keeps its
    // former value.
    info = ReadPatch(patch);
    if (status == ERR_SERVER_FAIL) engine::Log::Warning("The gateway has no patch: {}", patch.value("content", ""));
  } catch (const std::exception& unreadable) {
    status = ERR_BAD_RESPONSE;
    engine::Log::Warning("Parse json failed: {}\n{}", unreadable.what(), answer.body);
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

Routine DownloadPatch(PatchInfo info, ViewDownloadProgress& view, StatusCode& status) {
  engine::HttpGet request(info.url);
  size_t received = 0;
  double lastByte = engine::Time::realNow;
  view.OnProgress(0, info.size);
  status = ERR_NETWORK;
  while (!request.Poll()) {
    co_await engine::Frames(1);
    // Compared before `received` is updated: the other way round the sizes would always match, and
    // even a steady download would end 15 seconds after its start. With bytes last seen at second
    // 3, the wait ends just after second 18.
    if (received != request.Body().size()) lastByte = engine::Time::realNow;
    received = request.Body().size();
    view.OnProgress(int(received), info.size);
    // The status is still the ERR_NETWORK that was set before the loop.
    if (engine::Time::realNow - lastByte > StalledAfter) co_return;
  }
  co_await engine::Seconds(0.5f);  // the full bar is seen
  if (request.Error().empty())
    status = Install(info, request.Body());
  else
    engine::Log::Warning("The patch did not arrive: {}", request.Error());
}

Routine TellFailure(StatusCode status) {
  return Tell(
      status == ERR_NETWORK ? Loc::Str(LOC_NETWORK_CONNECT_FAILED) : Loc::Str(LOC_ALERT_ERROR_CODE, int(status)),
      LOC_PAN_NEW_VERSION_RETRY);
}

// Ends when the player wants the download.
Routine Offer(int size) {
  for (bool wanted = false; !wanted;) {
    auto& offer = ViewManager::Show<ViewNewPatch>();
    offer.SetInfo(size);
    co_await Closing(offer);
    // Read once the offer is closed, so a change of network while it was open counts. Refusing the
    // carrier download leads back to the offer.
    wanted = engine::Device::Reachability() != engine::Device::Network::Carrier;
    if (wanted) co_return;

    auto& confirm = ViewManager::Show<ViewConfirmCarrierDownload>();
    confirm.SetInfo(size);
    co_await Closing(confirm);
    wanted = confirm.accepted;
  }
}

}  // namespace

Routine LandingAutoUpdate() {
  PatchInfo info;
  StatusCode status = ERR_UNKNOWN;
  for (;;) {
    co_await CheckPatch(info, status);
    if (status == OK) break;
    co_await TellFailure(status);
  }
  if (!ShouldDownload(info.version)) co_return;

  co_await Offer(info.size);
  // One view serves all attempts; DownloadPatch sets it back to zero at each start.
  auto& view = ViewManager::Show<ViewDownloadProgress>();
  for (;;) {
    co_await DownloadPatch(info, view, status);
    if (status == OK) break;
    co_await TellFailure(status);
  }
  view.Close();
}

void ViewNewPatch::SetInfo(int size) {
  labelSize->text = Loc::Str(LOC_PAN_NEW_VERSION_DATA, GetSizeString(size));
  buttonOk->click.Set({this, &View::Close});
}

void ViewConfirmCarrierDownload::SetInfo(int size) {
  labelSize->text = Loc::Str(LOC_PAN_NEW_VERSION_DATA, GetSizeString(size));
  // `accepted` has to be set before Close, because Offer reads it once the closing is over.
  buttonOk->click.Set({this, [this] {
                         accepted = true;
                         Close();
                       }});
  buttonCancel->click.Set({this, &View::Close});
}

void ViewDownloadProgress::OnProgress(int bytesDownloaded, int size) {
  labelProgress->text = Loc::Str(LOC_PAN_NEW_VERSION_TITLE_4, GetSizeString(bytesDownloaded), GetSizeString(size));
  sliderProgress->SetPart(bytesDownloaded, size);
}

}  // namespace app
