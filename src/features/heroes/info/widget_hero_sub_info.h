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
  // Plays group 500 to show the page and 600 to hide it. By default the PlayTween on the page's own object; without
  // any, the page appears and disappears at once.
  engine::PartRef<engine::PlayTween> FIELD(tween);

  ViewHeroInfo* ContextView() const;  // null for a page that stands alone
  const HeroPtr& Hero() const { return mHeroData; }

  // Subclasses override it and call this one first.
  virtual void SetInfo(ViewHeroInfo* view, HeroPtr heroData);
  virtual void UpdateInfo() {}  // after a change, call the screen's UpdateInfo() instead, which updates this page, too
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
