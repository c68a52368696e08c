// What is seen of a story dialogue: the speakers and the box with their words.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "tutorial/dialogue/dialog_data.h"

namespace tutorial {

// One of the four places where somebody stands. The face lies on the portrait, and moves and fades with it.
class DialogActor : public engine::Component {
 public:
  PART(engine::Picture, sprite);
  PART(engine::Sprite, face);

  int Id() const { return mId; }  // a row of DialogActor; 0: nobody
  bool IsFocus() const { return mIsFocus; }

  // The speaker who stands here leaves, and `actor` comes; 0 only empties the place. Returns the seconds that this
  // takes.
  float SetActor(int actor, const std::string& emotion);
  // After `delay` seconds the speaker is lit or dimmed, and then plays the effect.
  void SetFocus(bool focus, EDialogTween effect, float delay);
  void CompleteTweens();
  void UpdateSprite(int actor, const std::string& emotion);  // without an entrance
  void SetSilhouette(bool black);                            // against a flash
  void Clear();                                              // at once

 private:
  engine::Tween PlayTween(EDialogTween effect);
  engine::Colour Tint() const { return mTint; }
  void SetTint(engine::Colour tint);

  int mId = 0;
  bool mIsFocus = false, mIsSilhouette = false;
  engine::Colour mTint;
  engine::Tween mEntrance, mFocusTween;
};

class DialogText : public engine::Component {
 public:
  PART(engine::Label, actorWords, actorName);
  PART(engine::Sprite, dialogTextWidget, tapIndicator, actorNameBGImage);
  float FIELD(crossFade, 0);  // seconds in which the old words go, and then the new ones come; 0: they are typed

  // The share of the screen's width that stays free on each side: 2 % at 4:3, 8 % from 16:9 on.
  static float Margin(engine::Vec2 screen);

  bool IsVisible() const { return mIsVisible; }
  void ChangeSkin(const std::string& name);  // "Green" or "Blue" in any letter case; another name changes nothing
  engine::Routine<> StartFadeInDialogText();
  // Shows the line. The name stands on the speaker's side of the box; without a name there is no plate.
  engine::Routine<> StartChangeWords(std::string name, std::string text, bool onTheRight);
  void CompleteTextTween() { mTextTween.Complete(); }
  void ClearAndHide();

  void Created() override;
  void Update() override { UpdateAspect(); }

 private:
  engine::Tween ChangeActorWords(std::string text, float animTime);  // cross-fades
  engine::Tween TypeActorWords(std::string text);
  void SetWords(std::string text);
  void UpdateAspect();

  bool mIsVisible = false;
  engine::Tween mTextTween;
};

}  // namespace tutorial
