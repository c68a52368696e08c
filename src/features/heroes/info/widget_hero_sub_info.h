// Base of the pages of the hero screen. A page is hidden at first; the screen calls SetInfo() and Show() when its tab
// is chosen, and SetInfo() alone when the hero changes.
#pragma once
#include <memory>

#include "engine/widgets/play_tween.h"
#include "state/heroes/hero_data.h"

namespace features {

class ViewHeroInfo;
using HeroPtr = std::shared_ptr<state::HeroData>;

class WidgetHeroSubInfo : public engine::Component {
 public:
  // Groups 500 (show) and 600 (hide). The one on the page's own object, unless the template names another; without one
  // the page comes and goes at once.
  engine::PartRef<engine::PlayTween> FIELD(tween);

  ViewHeroInfo* ContextView() const;  // null for a page that stands alone
  const HeroPtr& Hero() const { return mHeroData; }

  // Subclasses call this one first, then fill themselves.
  virtual void SetInfo(ViewHeroInfo* view, HeroPtr heroData);
  virtual void UpdateInfo() {}  // after a step, the page calls the screen's, which draws all of it
  // NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
  void Show();
  void Hide();

 protected:
  HeroPtr mHeroData;

 private:
  engine::PlayTween* Player();

  engine::Ref<engine::Component> mView;
};

}  // namespace features
