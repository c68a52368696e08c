// What the guide says, and where her pad stands.
#include "data/localisation.h"
#include "data/tables/Sfx.h"
#include "data/tables/TutorialText.h"
#include "engine/widgets/interface.h"
#include "tutorial/overlay/tutorial.h"
#include "ui/sound/sfx_manager.h"
#include "ui/sound/speech_line_manager.h"

namespace tutorial {

COMPONENT(tutorial::TutorialPad, engine::Component)

using data::TutorialTextCsvData;
using engine::Callback;
using engine::Routine;

constexpr int OpenGroup = 100, CloseGroup = 200;
constexpr float LetterSeconds = 0.01f;
// Interface units that stay free around what is pointed at. The hand may lie to its left or right.
constexpr engine::Vec2 PointerMargin{84, 24};
constexpr float DodgeSpeed = 14;  // shares of the remaining way in a second

Routine<> Tutorial::Say(int dialogId) {
  ShowDialog(dialogId);
  co_await DialogCloses();
}

Routine<> Tutorial::LineStarts(int index) {
  co_await engine::Until([&] { return !HasDialog() || mCurrentDialog >= index; });
}

Routine<> Tutorial::DialogCloses() {
  co_await engine::Until([&] { return !HasDialog() && !mPlayingTween; });
}

void Tutorial::ShowDialog(int dialogId, bool isFlip, Callback<int> onStart, Callback<int> onEnd,
                          Callback<> onFinished) {
  if (isFlip) dialog->spritePadArrow->mirrorX = true;
  ShowDialog(dialogId, std::move(onStart), std::move(onEnd), std::move(onFinished));
}

void Tutorial::ShowDialog(int dialogId, Callback<int> onStart, Callback<int> onEnd, Callback<> onFinished) {
  const data::TutorialTextRecord& text = TutorialTextCsvData::At(dialogId);
  const bool floats = text.PadType == "float";
  engine::Object& place = floats ? *boardPos.at(size_t(text.PadPosition - 1)) : *fixedPos;
  DropDialog();
  mDialogId = dialogId;
  mOnDialogStart = std::move(onStart);
  mOnDialogEnd = std::move(onEnd);
  mOnDialogFinished = std::move(onFinished);
  mPad = floats ? dialog : dialog2;
  place.Get<engine::Widget>()->FollowAnchor();
  mPadPlace = &place;
  mPad->GetObject().SetScale(place.Scale());
  mPad->Show(true);
  NextDialog();
  PlacePad(0);
}

void Tutorial::DropDialog() {
  mTyping.Stop();
  if (mPad) {
    mPad->playTween->finished.Clear();
    mPad->Show(false);
  }
  mDialogId = NoDialog;
  mCurrentDialog = -1;
  mDialogSaying = mPlayingTween = mPadDodges = false;
  mKeptClear.clear();
}

void Tutorial::NextDialog() {
  PauseDialog = false;
  if (!HasDialog() || std::exchange(mDialogSaying, false)) return;
  if (++mCurrentDialog >= std::ssize(TutorialTextCsvData::NameArray(mDialogId))) return CloseDialog();
  if (mCurrentDialog == 0) PlayPad(OpenGroup, {});
  StartLine();
  mTyping.Stop();
  mTyping = Run(ShowDialogWords());
}

void Tutorial::GoOn() {
  if (mDialogSaying) NextDialog();
  NextDialog();
}

void Tutorial::StartLine() {
  const data::TutorialTextRecord& text = TutorialTextCsvData::At(mDialogId);
  const size_t line = size_t(mCurrentDialog);
  mKeptClear.clear();
  mPadStands = false;
  mPad->spriteGuilder->name = mPad->spriteGuilderShadow->name = text.CharacterSprite.at(line);
  mPad->labelDialog->text = data::Loc::Str(text.Name[line]);
  if (line < text.Speech.size()) ui::SpeechLineManager::Instance().Play(text.Speech[line]);
}

// A callback may start another dialogue or advance this one; the rest of this line is left out then.
Routine<> Tutorial::ShowDialogWords() {
  const int id = mDialogId, line = mCurrentDialog;
  const auto replaced = [&] { return mDialogId != id || mCurrentDialog != line; };
  const engine::Ref<engine::Label> label = mPad->labelDialog;
  const Callback<int> onStart = mOnDialogStart, onEnd = mOnDialogEnd;
  onStart(line);
  if (replaced()) co_return;
  mDialogSaying = line > 0;
  for (int letters = 1; mDialogSaying && letters <= label->Length(); ++letters) {
    label->shown = letters;
    co_await engine::RealSeconds(LetterSeconds);
  }
  label->shown = -1;
  mDialogSaying = false;
  onEnd(line);
}

void Tutorial::CloseDialog() {
  mTyping.Stop();
  mDialogId = NoDialog;
  PlayPad(CloseGroup, {this, [this] {
                         mPad->Show(false);
                         std::exchange(mOnDialogFinished, {})();
                       }});
}

void Tutorial::PlayPad(int group, Callback<> finished) {
  mPlayingTween = true;
  mPad->playTween->finished.Clear();
  mPad->playTween->finished.Once(this, [this, finished] {
    mPlayingTween = false;
    finished();
  });
  mPad->playTween->Play(group);
}

bool Tutorial::TapAdvances() const { return HasDialog() && mOnClick.empty() && !mPlayingTween && !PauseDialog; }

// While a box is armed, nothing beside it reacts, however alive it looks. What is carried has two places that must be
// seen, and a note that says so.
void Tutorial::OnTapScreen() {
  if (TapAdvances()) {
    ui::SFXManager::Instance().Play(data::ERId::SFX_CLICK_NORMAL_BUTTON);
    NextDialog();
  } else if (catcherRoot->ActiveSelf() && !targetDragDrop->ActiveSelf()) {
    Focus(mSpots.at(&*catcherRoot));
  }
}

void Tutorial::KeepClearOf(const std::vector<Vec3>& places) {
  const engine::Mat4 toOverlay = glm::inverse(GetObject().World());
  for (const Vec3 place : places) mKeptClear.emplace_back(toOverlay * engine::Vec4(place, 1));
  mPadStands = false;
}

int Tutorial::PlacesUnderPadAt(Vec2 place) const {
  const engine::Object& pad = mPad->GetObject();
  const Vec2 reach = pad.Size() * Vec2(pad.Scale()) / 2.0f + PointerMargin;
  const engine::Rect covered{place.x - reach.x, place.y - reach.y, place.x + reach.x, place.y + reach.y};
  std::vector<Vec2> places = mKeptClear;
  for (const engine::Object* pointer : {&hand->GetObject(), &*arrow, &*catcherRoot, &*focusCenter, &*targetDragDrop})
    if (pointer->Active()) places.emplace_back(pointer->Position());
  return int(std::ranges::count_if(places, [&](Vec2 kept) { return covered.Contains(kept); }));
}

// At the other edge, as far from what the usual place keeps clear of: a bar for gestures lies at the lower edge only.
engine::Vec2 Tutorial::OppositePlace() const {
  const bool isSafe = mPadPlace->Get<engine::Widget>()->anchor.to == engine::Anchoring::To::SafeArea;
  const float middle = isSafe ? engine::Interface::Root()->SafeArea().Centre().y : 0;
  const Vec2 usual = mPadPlace->Position();
  return {usual.x, 2 * middle - usual.y};
}

// The pad stays on the side that it has moved to until it would cover something there. While it opens, it does not
// slide.
void Tutorial::PlacePad(float seconds) {
  if (!HasDialog()) return;
  Vec2 place = mPadPlace->Position(), other = OppositePlace();
  if (mPadDodges) std::swap(place, other);
  if (!std::exchange(mPadStands, true) && PlacesUnderPadAt(other) < PlacesUnderPadAt(place)) {
    mPadDodges = !mPadDodges;
    std::swap(place, other);
  }
  engine::Object& pad = mPad->GetObject();
  const float share = mPlayingTween ? 1 : std::min(1.0f, DodgeSpeed * seconds);
  pad.SetPosition(engine::Lerp(pad.Position(), Vec3(place, 0), share));
  mPad->spriteMore->Show(TapAdvances() && !mDialogSaying && fullscreenButton->Running());
}

void Tutorial::ShowFixPad(const std::string& text) {
  labelDialogFixPad->text = text;
  dialogFixPad->finished.Clear();
  dialogFixPad->Show(true);
  dialogFixPad->Play(OpenGroup);
}

void Tutorial::HideFixPad() {
  dialogFixPad->finished.Once(this, [this] { dialogFixPad->Show(false); });
  dialogFixPad->Play(CloseGroup);
}

}  // namespace tutorial
