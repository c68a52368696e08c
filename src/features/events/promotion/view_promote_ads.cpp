/*
 * Shows one promotion picture and reports on closing whether it shall stay away for today. SetInfo
 * picks the image for the current language and sets the box; taps on the box just flip a flag,
 * which OnClose reads. A script step that closes the pictures one after another is registered here
 * too.
 */
#include "features/events/promotion/view_promote_ads.h"

#include "core/asset_bundle.h"
#include "engine/base/files.h"
#include "engine/base/resources.h"
#include "engine/draw/atlas.h"
#include "engine/run/script.h"
#include "engine/widgets/input_lock.h"
#include "ui/view_manager.h"

namespace features {

VIEW(features::ViewPromoteAds, ui::View, "View/Events/ViewPromoteAds")

// A step for scripts, which cannot know how many pictures today brings.
static engine::Routine<> ClosePicturesStep(engine::Script::Values) {
  // Looks for the view anew each round, since closing one picture can bring up another. While
  // input is locked it waits and tries again.
  while (auto* picture = ui::ViewManager::GetView<ViewPromoteAds>()) {
    if (!engine::InputLock::Locked()) picture->Close();
    co_await engine::Seconds(0.3f);
  }
}

static const bool closePicturesTaught = [] {
  engine::Script::Teach("close pictures", ClosePicturesStep);
  return true;
}();

void ViewPromoteAds::SetInfo(const std::string& textureName, bool offersBox) {
  mTextureName = textureName;
  Load();
  buttonNotShow->Show(offersBox);
  // Without the box the flag starts out true, so closing raises keptAway with no tap from the
  // player.
  SetNotShow(!offersBox);
}

void ViewPromoteAds::Load() {
  constexpr const char* Suffixes[] = {"", "CNT", "EN"};  // by Language::Type
  // In English "1000" becomes "IMG_AD/1000EN"; the first language has an empty suffix, so `local`
  // equals `plain`.
  const std::string plain = "IMG_AD/" + mTextureName,
                    local = plain + Suffixes[data::LocalizationMgr::CurrentLanguage()];
  // A plain name is tried at once just when the bundle holds that file; otherwise the shipped
  // picture below is used. A missing translated picture also falls through to it.
  const bool hasOwnWords = local != plain || core::AssetBundleMgr::ContainsFile("Assets/Resources/" + plain + ".png");
  if (hasOwnWords && textureImage->SetPath(local)) return;

  // The shipped file is read past the patch, whose picture of that name speaks Chinese.
  if (const auto shipped = engine::Resources::Find(plain, engine::Resources::Kind::Picture)) {
    textureImage->texture = engine::Texture::FromFile(engine::Files::Read(*shipped).value_or(""));
    engine::Templates::TryMake("Poster/" + mTextureName, &textureImage->GetObject());
  } else {
    textureImage->SetPath(plain);
  }
}

void ViewPromoteAds::OnStart() {
  buttonNotShow->click.Set(this, [this] { SetNotShow(!mNotShow); });
}

void ViewPromoteAds::SetNotShow(bool notShow) {
  mNotShow = notShow;
  spriteCheckbox->Show(notShow);
}

void ViewPromoteAds::OnClose() {
  // Raised on closing and not at the tick, so the player can still change his mind.
  if (mNotShow) keptAway.Raise();
}

}  // namespace features
