// Plays the sounds that a template lists, one after another, again and again: wind, birds, a fire. Silent while the
// player's music is off.
#pragma once
#include "engine/audio/audio.h"

namespace ui {

class SoundPlayer : public engine::Component {
 public:
  struct Sound {
    std::string clip;
    float volume = 1;
    float delay = 0;    // silence before it, in seconds
    bool loop = false;  // stays with this one
  };
  float FIELD(delay, 0);  // before the very first
  std::vector<Sound> FIELD(sounds);

  void Play();  // prepares the next sound
  void Resume();
  void Pause();
  void Stop();  // and begins anew after the first sound's delay

  void Started() override;
  void Update() override;

 private:
  void Prepare(const Sound& sound);

  engine::Ref<engine::AudioSource> mAudio;
  bool mFirst = true, mPaused = true, mWaits = false, mLooping = false;
  size_t mCurrent = 0;                    // the next one to prepare
  float mUntilNext = 0, mUntilStart = 0;  // seconds
};

}  // namespace ui
