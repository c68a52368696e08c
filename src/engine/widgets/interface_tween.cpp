#include "engine/widgets/interface_tween.h"

#include "engine/base/clock.h"
#include "engine/widgets/play_tween.h"

namespace engine {

COMPONENT(InterfaceTween, Component, (group, time, delay, ease, loop, autoStart), (Stop))
COMPONENT(TweenAlpha, InterfaceTween, (from, to))
COMPONENT(TweenColour, InterfaceTween, (from, to))
COMPONENT(TweenScale, InterfaceTween, (from, to))
COMPONENT(TweenPosition, InterfaceTween, (from, to, relative))
COMPONENT(TweenRotation, InterfaceTween, (from, to))
COMPONENT(TweenWidth, InterfaceTween, (from, to))
COMPONENT(TweenHeight, InterfaceTween, (from, to))
COMPONENT(PlayTween, Component, (target, group, showTarget), ((void(bool))Play))

static std::vector<Ref<InterfaceTween>>& Moving() {
  static std::vector<Ref<InterfaceTween>> running;
  return running;
}
static std::vector<Ref<PlayTween>>& Players() {
  static std::vector<Ref<PlayTween>> players;
  return players;
}

// Tweens.

void InterfaceTween::Play(bool forward) {
  Reset(forward);
  Resume(forward);
  mWaited = 0;
}

void InterfaceTween::Resume(bool forward) {
  mForward = forward;
  mPlaying = true;
  mWaited = delay;
  ++mPlay;
  // Of two groups that move the same, the later one wins.
  for (const auto& component : GetObject().Components())
    if (auto* other = dynamic_cast<InterfaceTween*>(component.get());
        other && other->group != group && other->loop == Loop::Once && typeid(*other) == typeid(*this))
      other->Stop();
  if (!std::exchange(mListed, true)) Moving().push_back(this);
}

void InterfaceTween::Reset(bool forward) {
  mPlaying = false;
  Sample(forward ? 0 : 1);
}

void InterfaceTween::Sample(float share) {
  mShare = std::clamp(share, 0.0f, 1.0f);
  Apply(ease.At(mShare));
}

void InterfaceTween::Advance(float seconds) {
  // What begins meanwhile begins with the next frame.
  const size_t count = Moving().size();
  for (size_t i = 0; i < count; ++i)
    if (const Ref<InterfaceTween> tween = Moving()[i]; tween && tween->mPlaying)
      Guard("interface tween", [&] { tween->Step(seconds); });
  std::erase_if(Moving(), [](const Ref<InterfaceTween>& tween) {
    if (tween && !tween->mPlaying) tween->mListed = false;
    return !tween || !tween->mPlaying;
  });
  PlayTween::CheckAll();
}

void InterfaceTween::Step(float seconds) {
  static constexpr float Moment = 1e-5f;  // sums of frames are never exact
  if (mWaited < delay) {
    mWaited += seconds;
    seconds = mWaited - delay;
    if (seconds < Moment) return;
  }
  float share = mShare + (time > 0 ? (seconds + Moment) / time : 1) * (mForward ? 1.0f : -1.0f);
  while (loop != Loop::Once && time > 0 && (share > 1 || share < 0)) {
    const float over = share > 1 ? share - 1 : -share;
    if (loop == Loop::BackAndForth) mForward = !mForward;
    share = mForward ? over : 1 - over;
  }
  Sample(share);
  if (mShare != (mForward ? 1.0f : 0.0f) || loop != Loop::Once) return;
  mPlaying = false;
  finished.Raise();
}

Widget& InterfaceTween::OwnWidget() {
  Widget* widget = Get<Widget>();
  return widget ? *widget : GetObject().Add<Widget>();
}

void TweenPosition::Apply(float share) {
  const Vec2 place = Lerp(from, to, share);
  if (relative)
    OwnWidget().shift = place;
  else
    GetObject().SetPosition({place.x, place.y, GetObject().Position().z});
}

// Players.

static void Collect(Object& object, int group, bool below, const Object* top, std::vector<InterfaceTween*>& found) {
  if (&object != top && (!object.ActiveSelf() || object.Get<PlayTween>())) return;
  for (const auto& component : object.Components())
    if (auto* tween = dynamic_cast<InterfaceTween*>(component.get());
        tween && tween->group == group && tween->EnabledSelf())
      found.push_back(tween);
  if (below)
    for (const auto& child : object.Children()) Collect(*child, group, below, top, found);
}

std::vector<InterfaceTween*> PlayTween::Find() const {
  std::vector<InterfaceTween*> found;
  Object* top = target ? target.Get() : &GetObject();
  Collect(*top, group, true, top, found);
  return found;
}

void PlayTween::Play(int newGroup, bool forward) {
  group = newGroup;
  Play(forward);
}

void PlayTween::Play(bool forward) {
  if (target && showTarget) target->SetActive(true);
  mParts.clear();
  // When several tweens change the same value one after another, only the earliest applies its start value now.
  std::vector<InterfaceTween*> tweens = Find();
  std::ranges::stable_sort(tweens, std::greater(), &InterfaceTween::delay);
  for (InterfaceTween* tween : tweens) {
    tween->Play(forward);
    if (tween->loop == InterfaceTween::Loop::Once) mParts.push_back({tween, tween->mPlay});
  }
  mFrame = Time::frame;
  if (!std::exchange(mPlaying, true) && std::ranges::find(Players(), Ref<PlayTween>(this)) == Players().end())
    Players().push_back(this);
}

bool PlayTween::Over() const {
  if (mFrame == Time::frame) return false;
  return std::ranges::none_of(
      mParts, [](const Part& part) { return part.tween && part.tween->mPlaying && part.tween->mPlay == part.play; });
}

void PlayTween::CheckAll() {
  for (size_t i = 0; i < Players().size(); ++i) {
    const Ref<PlayTween> player = Players()[i];
    if (!player || !player->mPlaying || !player->Over()) continue;
    player->mPlaying = false;
    player->finished.Raise();
  }
  std::erase_if(Players(), [](const Ref<PlayTween>& player) { return !player || !player->mPlaying; });
}

void PlayTweens(Object& target, int group, bool below, bool forward) {
  std::vector<InterfaceTween*> found;
  Collect(target, group, below, &target, found);
  for (InterfaceTween* tween : found) tween->Play(forward);
}

void StopTweens(Object& target, int group, bool below) {
  std::vector<InterfaceTween*> found;
  Collect(target, group, below, &target, found);
  for (InterfaceTween* tween : found) tween->Reset();
}

}  // namespace engine
