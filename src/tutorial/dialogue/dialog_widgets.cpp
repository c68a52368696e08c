/*
 * Moves the portraits of the speakers in and out and shows their words in the box. A DialogActor
 * builds its changes from the tweens of PlayTween: SetActor exchanges the figure, SetFocus brings
 * it forward or dims it. A DialogText fades its box in, and then StartChangeWords sets the name
 * and types or cross-fades the words. Clear and ClearAndHide bring the two back to an empty state.
 */
#include "tutorial/dialogue/dialog_widgets.h"

#include "data/tables/DialogActor.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "ui/roots.h"

namespace tutorial {

COMPONENT(tutorial::DialogActor, engine::Component)
COMPONENT(tutorial::DialogText, engine::Component)

using engine::Colour;
using engine::Ease;
using engine::Sequence;

namespace {

constexpr float SlideSeconds = 0.2f, ShadeSeconds = 0.15f, JoltSeconds = 0.1f;
constexpr float SlideWay = 60, HopHeight = 16;  // interface units
constexpr float SwellScale = 1.15f;
constexpr float LettersPerSecond = 40, BoxFadeSeconds = 0.3f;
constexpr float PlateMargin = 28;  // interface units from the side of the box

struct DialogSkin {
  const char *name, *imageNameBG, *imageDialogBG, *imageTapIndicator, *nameColor, *textColor;
};
// ChangeSkin searches with a name in lower case, so a new row needs its name written that way, and
// colours that Colour::Parse accepts.
constexpr DialogSkin DialogSkins[] = {
    {"green", "ui_DialougeNameLabel_Green", "ui_DialoguePanel_Green", "ui_Dialouge_Cone_Green", "#E2FFD4", "#665855"},
    {"blue", "ui_DialougeNameLabel_Blue", "ui_DialoguePanel_Blue", "ui_Dialouge_Cone_Blue", "#DEFBFF", "#50677F"}};

}  // namespace

// The looped effects go there and back and end where they began: a hop takes 0.1 s up and 0.1 s
// down. None gives an empty sequence, so callers can append the result without asking.
engine::Tween DialogActor::PlayTween(EDialogTween effect) {
  engine::Object& figure = sprite->GetObject();
  // These tweens name their start value, and take it only when their turn in a sequence has come.
  const auto slide = [&](float from, float to) {
    return engine::CountTo(this, from, to, SlideSeconds, [&figure](float x) { figure.SetPosition({x, 0, 0}); });
  };
  const auto fade = [&](float from, float to) {
    return engine::CountTo(this, from, to, ShadeSeconds, [this](float alpha) { sprite->alpha = alpha; });
  };
  switch (effect) {
    case EDialogTween::Happy:
    case EDialogTween::Scare:
      return MoveYTo(figure, HopHeight, JoltSeconds).Eased(Ease::OutQuad).Loop(2, engine::Loop::BackAndForth);
    case EDialogTween::Angry:
    case EDialogTween::Sway:
    case EDialogTween::Sad:
      return ScaleTo(figure, SwellScale, JoltSeconds).Eased(Ease::Linear).Loop(2, engine::Loop::BackAndForth);
    case EDialogTween::EaseIn:
      return Sequence(this).Append(slide(SlideWay, 0).Eased(Ease::OutQuad)).Join(fade(0, 1));
    case EDialogTween::EaseOut:
      return Sequence(this).Append(slide(0, SlideWay).Eased(Ease::InCubic)).Join(fade(1, 0).Eased(Ease::InCubic));
    case EDialogTween::AlphaFadeIn:
      return FadeTo(*sprite, 1, ShadeSeconds);
    case EDialogTween::AlphaFadeOut:
      return FadeTo(*sprite, 0, ShadeSeconds);
    case EDialogTween::Dimming:
      // Goes through SetTint instead of the sprite's colour, so a silhouette stays black while the
      // tint beneath it changes.
      return TweenTo(this, &DialogActor::Tint, &DialogActor::SetTint, DialogGrey, ShadeSeconds);
    case EDialogTween::Lighting:
      return TweenTo(this, &DialogActor::Tint, &DialogActor::SetTint, Colour(), ShadeSeconds);
    case EDialogTween::None:
      break;
  }
  return Sequence(this);
}

float DialogActor::SetActor(int actor, const std::string& emotion) {
  // In a replacement mId changes only in the call back between leaving and entering, so a change
  // under way is completed before mId is compared.
  CompleteTweens();
  if (actor == mId) {
    UpdateSprite(actor, emotion);
    return 0;
  }
  Sequence change(this);
  if (mId != 0) {
    change.Append(PlayTween(EDialogTween::EaseOut));
    change.Call({this, [this, actor, emotion] { UpdateSprite(actor, emotion); }});
  } else {
    // The fade sets its start value only when it begins; without this line the new portrait could
    // flash up before it slides in.
    sprite->alpha = 0;
    UpdateSprite(actor, emotion);
  }
  if (actor != 0) change.Append(PlayTween(EDialogTween::EaseIn));
  mEntrance = change;
  return change.Seconds();
}

void DialogActor::SetFocus(bool focus, EDialogTween effect, float delay) {
  Sequence steps(this);
  steps.Interval(delay);
  if (std::exchange(mIsFocus, focus) != focus)
    steps.Append(PlayTween(focus ? EDialogTween::Lighting : EDialogTween::Dimming));
  if (effect != EDialogTween::None) steps.Append(PlayTween(effect));
  mFocusTween = steps;
  Get<engine::Widget>()->depth = focus ? 1 : 0;  // before his neighbour
}

void DialogActor::CompleteTweens() {
  std::exchange(mEntrance, {}).Complete();
  std::exchange(mFocusTween, {}).Complete();
}

// The face follows the emotion on each call, but the portrait is loaded only for another actor.
// mId is set even when loading fails, so repeating the same actor does not try again.
void DialogActor::UpdateSprite(int actor, const std::string& emotion) {
  const std::string portrait = actor != 0 ? data::DialogActorCsvData::Portrait(actor) : "";
  face->name = portrait.empty() || emotion.empty() ? "" : portrait + "_" + emotion;
  if (std::exchange(mId, actor) == actor) return;
  if (portrait.empty())
    sprite->texture = nullptr;
  else if (!sprite->SetPath("Portrait/" + portrait))
    engine::Log::Error("Can not load portrait at Resources/Portrait/{}", portrait);
}

void DialogActor::SetTint(Colour tint) {
  mTint = tint;
  sprite->colour = face->colour = mIsSilhouette ? Colour{0, 0, 0, 1} : tint;
}

void DialogActor::SetSilhouette(bool black) {
  mIsSilhouette = black;
  SetTint(mTint);
}

void DialogActor::Clear() {
  // Comes first, or a change under way could still put its actor into the emptied slot.
  CompleteTweens();
  UpdateSprite(0, "");
  SetTint({});
  mIsFocus = false;
}

// The share of the width left free on each side grows with the shape of the screen: 4:3 gives
// 0.02, 16:10 about 0.056, and 16:9 or wider 0.08, which is about 154 units of 1920.
float DialogText::Margin(engine::Vec2 screen) {
  return engine::Lerp(0.02f, 0.08f, std::clamp((screen.x / screen.y - 1.3333f) / 0.4444f, 0.0f, 1.0f));
}

void DialogText::Created() {
  UpdateAspect();
  ClearAndHide();
}

void DialogText::UpdateAspect() {
  const engine::Vec2 screen = ui::Roots::Scene().Size();
  dialogTextWidget->anchor.left = dialogTextWidget->anchor.right = screen.x * Margin(screen);
}

void DialogText::ChangeSkin(const std::string& name) {
  const DialogSkin* skin = std::ranges::find(DialogSkins, engine::LowerCase(name), &DialogSkin::name);
  if (skin == std::end(DialogSkins)) return;
  actorNameBGImage->name = skin->imageNameBG;
  dialogTextWidget->name = skin->imageDialogBG;
  tapIndicator->name = skin->imageTapIndicator;
  actorName->colour = *Colour::Parse(skin->nameColor);
  actorWords->colour = *Colour::Parse(skin->textColor);
}

engine::Routine<> DialogText::StartFadeInDialogText() {
  co_await FadeTo(*dialogTextWidget, 1, BoxFadeSeconds);
  mIsVisible = true;
}

engine::Routine<> DialogText::StartChangeWords(std::string name, std::string text, bool onTheRight) {
  engine::Anchoring& plate = actorNameBGImage->anchor;
  (onTheRight ? plate.right : plate.left) = PlateMargin;
  (onTheRight ? plate.left : plate.right).reset();
  actorNameBGImage->Show(!name.empty());
  // Set before the words, because SetWords centres them when there is no name.
  actorName->text = std::move(name);
  tapIndicator->alpha = 0;
  mTextTween = crossFade > 0 ? ChangeActorWords(std::move(text), crossFade) : TypeActorWords(std::move(text));
  co_await mTextTween;
  tapIndicator->alpha = 1;
}

// Old words fade out before the new ones come, so an animTime of 0.2 takes 0.4 s, or 0.2 s when
// the box held no words.
engine::Tween DialogText::ChangeActorWords(std::string text, float animTime) {
  Sequence change(this);
  if (actorWords->text.empty())
    actorWords->alpha = 0;
  else
    change.Append(FadeTo(*actorWords, 0, animTime));
  change.Call({this, [this, text = std::move(text)] { SetWords(text); }});
  change.Append(FadeTo(*actorWords, 1, animTime));
  return change;
}

// At 40 letters a second, 80 letters take 2 s at an even pace. On reaching the full length shown
// becomes -1 instead of the count, which also covers an empty text.
engine::Tween DialogText::TypeActorWords(std::string text) {
  SetWords(std::move(text));
  actorWords->shown = 0;
  const int length = actorWords->Length();
  const auto show = [this, length](int letters) { actorWords->shown = letters < length ? letters : -1; };
  return engine::CountTo(this, 0, length, float(length) / LettersPerSecond, show).Eased(Ease::Linear);
}

void DialogText::SetWords(std::string text) {
  actorWords->align = actorName->text.empty() ? engine::Align::Centre : engine::Align::Left;
  actorWords->text = std::move(text);
}

void DialogText::ClearAndHide() {
  mIsVisible = false;
  dialogTextWidget->alpha = tapIndicator->alpha = 0;
  actorNameBGImage->Show(false);
  actorName->text.clear();
  actorWords->text.clear();
}

}  // namespace tutorial
