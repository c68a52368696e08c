// A hero's figure inside the interface. It is drawn among the widgets, stands with its feet on the presenter's place,
// and needs no camera.
#pragma once
#include "engine/draw/model.h"
#include "engine/widgets/touchable.h"
#include "engine/widgets/widget.h"

namespace features {

// What both presenters share.
class HeroFigure : public engine::Component {
 public:
  float FIELD(height, 260);  // interface units for a tall hero with all that he carries; small heroes are lower

  engine::Model* Figure() const { return mAnim.Get(); }  // null while nobody is shown
  void PlayAnimWhenGetNewHero();                         // cheers once

 protected:
  // Replaces the figure. Null for a hero who is unknown or has none.
  engine::Object* Load(int heroId);
  void Turn(float degrees);  // relative to the direction in which he faces at first

  engine::Routine<> Rest();  // back to "Idle" after the clip that plays

  engine::Ref<engine::Model> mAnim;

 private:
  float mPitch = 0;
};

// A figure that turns when dragged and plays a clip when tapped. Widget/Hero/Presenter is a ready one with the
// parameter `height`.
class HeroPresenter : public HeroFigure {
 public:
  OPTIONAL_PART(engine::Listener, pressDown);

  void Present(int heroId);
  void Started() override;

 private:
  void OnTap();

  float mYaw = 0;
};

// A place in the formation of a guild team. It needs nothing but its component: {"type": "GuildHeroPresenter"}.
class GuildHeroPresenter : public HeroFigure {
 public:
  int heroIdLast = 0;  // 0 after Unload()

  engine::Object* Present(int heroId);
  void SetEmpty() { mIsEmpty = true; }  // the next hero arrives with an effect
  void Unload();

 private:
  bool mIsEmpty = false;
};

}  // namespace features
