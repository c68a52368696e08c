// Plays the sounds that a template lists, one after another, again and again: wind, birds, a fire. Silent while the
// player's music is off.
#pragma once
#include "engine/audio/audio.h"
#include "engine/scene/type.h"

namespace ui {

class SoundPlayer : public engine::Component {
 public:
  struct Sound {
    std::string clip;
    float volume = 1;
    float delay = 0;    // silence before it, in seconds
    bool loop = false;  // this sound repeats, and the list does not advance
  };
  float FIELD(delay, 0);   // seconds of silence before the very first sound
  bool FIELD(loop, true);  // IEStart() begins again after the last sound
  std::vector<Sound> FIELD(sounds);

  void Play();  // prepares the next sound
  void Resume();
  void Pause();
  void Stop();   // silences it; the list starts over after the first sound's delay
  void ReSet();  // the list starts over, but the current sound is not silenced

  // Plays the list in another way: as one-shot sounds, each followed by its delay.
  engine::Routine<> IEStart();

  void Created() override;
  void Started() override { Play(); }
  void Update() override;

 private:
  void Prepare(const Sound& sound);

  engine::Ref<engine::AudioSource> mAudio;
  bool mFirst = true, mPaused = true, mWaits = false, mLooping = false;
  size_t mCurrent = 0;                    // the next one to prepare
  float mUntilNext = 0, mUntilStart = 0;  // seconds
};
RECORD(SoundPlayer::Sound, (clip, volume, delay, loop))

}  // namespace ui
