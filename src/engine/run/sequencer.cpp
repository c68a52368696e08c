#include "engine/run/sequencer.h"

#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/draw/model.h"
#include "engine/draw/particles.h"

namespace engine {

COMPONENT(Sequencer, Component)

void Sequencer::Created() {
  for (const Act& act : acts) {
    float at = act.at;
    for (const Ref<Object>& object : act.who) {
      mEntrances.push_back({at, &act, object, false});
      if (!act.then.empty() && act.seconds > 0) mEntrances.push_back({at + act.seconds, &act, object, true});
      at += act.stagger;
      if (std::ranges::find(mMarks, object, &Mark::object) != mMarks.end()) continue;
      const Widget* widget = object->Get<Widget>();
      const Model* figure = object->Get<Model>();
      mMarks.push_back({object, object->ActiveSelf(), object->Position(), object->Scale(), object->Rotation(),
                        widget ? widget->alpha : 1, figure ? figure->Clip() : ""});
    }
  }
  // A clip that begins wins over the `then` of an act that ends in the same moment.
  std::ranges::stable_sort(mEntrances, {}, [](const Entrance& one) { return one.at - (one.closing ? 1e-3f : 0); });
}

void Sequencer::Play() {
  Rewind();
  Advance(0);
  if (Camera* camera = Camera::Main(); camera && !mPlaying)
    mFieldOfViewBefore = std::exchange(camera->fieldOfView, fieldOfView);
  mPlaying = true;
}

void Sequencer::Stop() {
  if (!std::exchange(mPlaying, false)) return;
  if (Camera* camera = Camera::Main(); camera && mFieldOfViewBefore > 0) camera->fieldOfView = mFieldOfViewBefore;
  finished.Raise();
}

void Sequencer::SetRunningTime(float seconds) {
  if (seconds <= mTime) Rewind();
  Advance(std::clamp(seconds, 0.0f, duration));
}

void Sequencer::Update() {
  if (!mPlaying) return;
  const float before = mTime;
  Advance(std::min(mTime + Time::delta, duration));
  for (const SequenceCue& cue : cues) {
    if (cue.at < before || cue.at >= mTime) continue;
    if (Camera* camera = Camera::Main(); camera && cue.shake > 0)
      Shake(camera->GetObject(), 0.6f, Vec3(cue.shake), {.vibrato = 22});
    cued.Raise(cue);
  }
  if (mTime >= duration) Stop();
}

void Sequencer::Rewind() {
  for (Motion& motion : mMotions) motion.tween.Kill();
  mMotions.clear();
  mNextEntrance = 0;
  for (const Mark& mark : mMarks) {
    Object& object = *mark.object;
    object.SetActive(mark.shown);
    object.SetPosition(mark.position);
    object.SetRotation(mark.rotation);
    object.SetScale(mark.scale);
    if (Widget* widget = object.Get<Widget>()) widget->alpha = mark.alpha;
    if (Model* figure = object.Get<Model>(); figure && !mark.clip.empty()) figure->SetClip(mark.clip);
  }
}

// Each act finds its object where the acts before have left it at that moment, however long the frame was.
void Sequencer::Advance(float time) {
  for (; mNextEntrance < mEntrances.size() && mEntrances[mNextEntrance].at <= time; ++mNextEntrance) {
    MoveAll(mEntrances[mNextEntrance].at);
    Begin(mEntrances[mNextEntrance]);
  }
  MoveAll(time);
  mTime = time;
  AimCamera();
  ShowCaption();
}

void Sequencer::Begin(const Entrance& entrance) {
  const Act& act = *entrance.act;
  Object& object = *entrance.object;
  if (Model* figure = object.Get<Model>()) {
    figure->CrossFade(entrance.closing ? act.then : act.clip);
    if (act.seconds <= 0 && !act.then.empty()) figure->Queue(act.then);
  }
  if (entrance.closing) return;

  if (act.show) object.SetActive(*act.show);
  if (act.show.value_or(false)) {
    for (Particles* particles : object.AllBelow<Particles>()) {
      particles->Clear();
      particles->Play();
    }
  }

  const auto move = [&](Tween tween) { mMotions.push_back({entrance.at, tween.Eased(act.ease).Paused()}); };
  std::vector<Vec3> route = act.route;
  for (Vec3& point : route) point += object.Position();
  if (!route.empty()) move(FollowPath(object, std::move(route), act.seconds, act.ahead));
  if (act.turn) move(TurnTo(object, *act.turn, act.seconds));
  if (act.scale) move(ScaleTo(object, *act.scale, act.seconds));
  if (Widget* widget = object.Get<Widget>(); widget && act.alpha) move(FadeTo(*widget, *act.alpha, act.seconds));
}

void Sequencer::MoveAll(float time) {
  for (Motion& motion : mMotions) motion.tween.GoTo(time - motion.since);
  std::erase_if(mMotions, [](const Motion& motion) { return motion.tween.Completed(); });
}

void Sequencer::AimCamera() const {
  Camera* camera = Camera::Main();
  if (!camera || shots.empty()) return;
  Shot view = shots.front();
  for (const Shot& shot : shots) {
    if (shot.at > mTime) break;
    const float share = mTime >= shot.at + shot.seconds ? 1 : shot.ease.At((mTime - shot.at) / shot.seconds);
    view.target = Lerp(view.target, shot.target, share);
    view.distance = Lerp(view.distance, shot.distance, share);
    view.pitch = Lerp(view.pitch, shot.pitch, share);
    view.angle = Lerp(view.angle, shot.angle, share);
  }
  const Vec3 target(stage->World() * Vec4(view.target, 1));
  camera->Orbit(target, view.distance, view.pitch, view.angle + ToEuler(stage->WorldRotation()).y);
}

void Sequencer::ShowCaption() const {
  constexpr float FadeSeconds = 0.2f;
  if (!caption) return;
  caption->alpha = 0;
  for (const Caption& line : captions) {
    const float fromEnds = std::min(mTime - line.at, line.at + line.seconds - mTime);
    if (fromEnds <= 0) continue;
    if (caption->Key() != line.key) caption->SetKey(line.key);
    caption->alpha = std::min(fromEnds / FadeSeconds, 1.0f);
  }
}

}  // namespace engine
