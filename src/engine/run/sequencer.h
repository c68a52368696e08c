// Plays a cut-scene that its template tells as four tracks. Every entry has its time `at`, in seconds from the start.
//
//   { "type": "Sequencer", "duration": 8,
//     "shots": [{ "at": 0, "target": [0, 2, 0], "distance": 40, "pitch": 10 }, { "at": 0, "seconds": 3, ... }],
//     "acts": [{ "at": 1, "who": "stage/bear", "seconds": 2, "route": [[0, 0, -20]], "clip": "Run", "then": "Idle" }],
//     "captions": [{ "at": 1, "seconds": 2.5, "key": "LOC_CUTSCENE_BEAR_1" }],
//     "cues": [{ "at": 3, "sound": "SFX_BOSS_BEAR_SKILL_ROAR", "shake": 0.5 }] }
//
// It drives the main camera while it plays, and leaves it where the last shot ended.
#pragma once
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/widgets/label.h"

namespace engine {

// A view of the stage, in the stage's own space. The camera goes there from where the shot before has brought it.
struct Shot {
  float at = 0;
  float seconds = 0;  // 0: a cut
  Easing ease = Ease::InOutSine;
  Vec3 target{0};
  float distance = 50;
  float pitch = 15, angle = 0;  // degrees, as in Camera::Orbit
};
RECORD(Shot, (at, seconds, ease, target, distance, pitch, angle))

// What objects do: figures, effects and widgets alike. What an act does not name stays as it is.
struct Act {
  float at = 0;
  std::vector<Ref<Object>> who;  // a path, with `*` for a crowd
  float stagger = 0;             // seconds by which each of them is later than the one before
  std::optional<bool> show;      // showing also starts its particles anew
  std::string clip, then;        // of its figure: `then` follows after `seconds`, or without them when `clip` is over
  // These take `seconds`.
  float seconds = 0;
  Easing ease;
  std::vector<Vec3> route;   // way points, counted from where it stands
  bool ahead = false;        // it looks along its route
  std::optional<Vec3> turn;  // degrees
  std::optional<float> scale;
  std::optional<float> alpha;  // of its widget: a fade
};
RECORD(Act, (at, who, stagger, show, clip, then, seconds, ease, route, ahead, turn, scale, alpha))

struct Caption {
  float at = 0, seconds = 2;
  std::string key;  // of its text
};
RECORD(Caption, (at, seconds, key))

// A moment: what is heard, and how hard the camera is knocked.
struct SequenceCue {
  float at = 0;
  std::string sound, music;  // names that mean something to the listener of Sequencer::cued
  float shake = 0;           // world units
};
RECORD(SequenceCue, (at, sound, music, shake))

class Sequencer : public Component {
 public:
  PART(Object, stage);
  OPTIONAL_PART(Label, caption);
  float FIELD(duration, 6);
  float FIELD(fieldOfView, 30);    // of the camera while it plays
  std::vector<Shot> FIELD(shots);  // in the order of their times
  std::vector<Act> FIELD(acts);
  std::vector<Caption> FIELD(captions);
  std::vector<SequenceCue> FIELD(cues);

  Event<const SequenceCue&> cued;
  Handlers<> finished;  // at its end, or at Stop()

  void Play();  // from the start, with everything back where the template puts it
  void Stop();  // does nothing unless it plays
  bool IsPlaying() const { return mPlaying; }
  float RunningTime() const { return mTime; }
  void SetRunningTime(float seconds);  // goes to that moment, without the cues on the way

  void Created() override;
  void Update() override;

 private:
  // One object's share of an act.
  struct Entrance {
    float at;
    const Act* act;
    Ref<Object> object;
    bool closing;  // the moment of the act's `then`
  };
  // An object as the template has made it.
  struct Mark {
    Ref<Object> object;
    bool shown;
    Vec3 position, scale;
    Quat rotation;
    float alpha;
    std::string clip;
  };
  struct Motion {
    float since;
    Tween tween;
  };

  void Rewind();
  void Advance(float time);
  void Begin(const Entrance& entrance);
  void MoveAll(float time);
  void AimCamera() const;
  void ShowCaption() const;

  std::vector<Entrance> mEntrances;  // by time
  std::vector<Mark> mMarks;
  std::vector<Motion> mMotions;
  size_t mNextEntrance = 0;
  float mTime = 0;
  float mFieldOfViewBefore = 0;
  bool mPlaying = false;
};

}  // namespace engine
