/*
 * Keeps the view and hero given to a page and shows or hides it through tween groups, with its
 * object active until the hiding tween has finished.
 */
#include "features/heroes/info/widget_hero_sub_info.h"

#include "features/heroes/info/view_hero_info.h"

namespace features {

COMPONENT(features::WidgetHeroSubInfo, engine::Component)

ViewHeroInfo* WidgetHeroSubInfo::ContextView() const { return static_cast<ViewHeroInfo*>(mView.Get()); }

void WidgetHeroSubInfo::SetInfo(ViewHeroInfo* view, HeroPtr heroData) {
  mView = view;
  mHeroData = std::move(heroData);
}

engine::PlayTween* WidgetHeroSubInfo::Player() { return tween ? tween.Get() : Get<engine::PlayTween>(); }

// NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
void WidgetHeroSubInfo::Show() {
  GetObject().SetActive(true);
  if (engine::PlayTween* player = Player()) {
    // A Hide() still under way has left a handler here that deactivates the object; kept, it would
    // switch the page off again when the showing tween ends.
    player->finished.Clear();
    engine::StopTweens(GetObject(), 600, false);
    player->Play(500);
  }
}

void WidgetHeroSubInfo::Hide() {
  engine::PlayTween* player = Player();
  if (!player) return GetObject().SetActive(false);
  player->Play(600);
  player->finished.Set(this, [this] { GetObject().SetActive(false); });
}

}  // namespace features
