// Downloads a patch that the gateway offers. The player cannot skip it: the game goes on only when there is no patch,
// or when it is installed.
#pragma once
#include "engine/widgets/bars.h"
#include "ui/view.h"

namespace app {

struct PatchInfo {
  std::string version;  // empty: none is offered
  std::string url;
  int size = 0;  // bytes
  uint32_t crc = 0;
};

engine::Routine<> LandingAutoUpdate();

// Offers a download of that size; on a network that is paid by volume it asks once more.
class ViewNewPatch : public ui::View {
 public:
  PART(engine::Label, labelSize);
  PART(engine::Button, buttonOk);
  void SetInfo(int size);
};

class ViewConfirmCarrierDownload : public ui::View {
 public:
  PART(engine::Label, labelSize);
  PART(engine::Button, buttonOk, buttonCancel);
  engine::Event<bool> answered;  // true: the player wants the download
  void SetInfo(int size);

 private:
  void Answer(bool accepted);
};

class ViewDownloadProgress : public ui::View {
 public:
  PART(engine::Label, labelProgress);
  PART(engine::ProgressBar, sliderProgress);
  void OnProgress(int bytesDownloaded, int size);
};

}  // namespace app
