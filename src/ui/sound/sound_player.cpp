/*
 * Plays a list of sounds by two countdowns. Play() only prepares a sound and moves mCurrent on;
 * Update() starts the sound when mUntilStart runs out, and calls Play() for the next when
 * mUntilNext does. IEStart() walks the same list with the same index, but as a routine that uses
 * neither countdown.
 */
#include "ui/sound/sound_player.h"

#include "engine/base/clock.h"
#include "ui/sound/sound_settings.h"

namespace ui {

COMPONENT(ui::SoundPlayer, engine::Component, (), (Play, Resume, Pause, Stop, ReSet))

void SoundPlayer::Created() {
  mAudio = Get<engine::AudioSource>();
  if (!mAudio) mAudio = &GetObject().Add<engine::AudioSource>();
}

void SoundPlayer::Prepare(const Sound& sound) {
  mAudio->volume = sound.volume;
  mAudio->SetClip(sound.clip);
  mLooping = sound.loop;
  // Both counts run from now. When a later sound has a clip of 3 s and a delay of 2 s, it starts
  // after 2 s and the next is prepared after 5 s. A missing clip counts as 0 s long.
  mUntilNext = (mAudio->clip ? mAudio->clip->Length() : 0) + sound.delay;
  mUntilStart = sound.delay + (std::exchange(mFirst, false) ? delay : 0);
  mWaits = true;
}

void SoundPlayer::Play() {
  if (!SoundSettings::BGMEnable() || sounds.empty()) return;
  mPaused = false;
  Prepare(sounds[mCurrent]);
  if (!mLooping) mCurrent = (mCurrent + 1) % sounds.size();
}

void SoundPlayer::Update() {
  if (mPaused) return;
  mUntilNext -= engine::Time::delta;
  // While the music is off, Play() returns at once and the count stays below 0, so this tries
  // again each frame until the music is on.
  if (mUntilNext <= 0) Play();
  if (!mWaits) return;
  if (mUntilStart > 0) mUntilStart -= engine::Time::delta;
  if (mUntilStart > 0) return;
  mWaits = false;
  if (SoundSettings::BGMEnable()) mAudio->Play();
}

void SoundPlayer::Resume() {
  if (!SoundSettings::BGMEnable()) return;
  mPaused = false;
  mAudio->Resume();
}
void SoundPlayer::Pause() {
  if (!SoundSettings::BGMEnable()) return;
  mPaused = true;
  mAudio->Pause();
}
void SoundPlayer::Stop() {
  mAudio->Stop();
  ReSet();
}

void SoundPlayer::ReSet() {
  mCurrent = 0;
  mUntilNext = mUntilStart = 0;
  mPaused = mWaits = false;
}

engine::Routine<> SoundPlayer::IEStart() {
  if (sounds.empty()) co_return;
  co_await engine::Seconds(delay);
  do {
    // This is a copy because the routine waits below, and a reference would dangle if the list
    // were changed meanwhile.
    const Sound sound = sounds[mCurrent];
    const auto clip = engine::Clip::Load(sound.clip);
    mAudio->volume = sound.volume;
    mAudio->PlayOnce(clip);
    co_await engine::Seconds((clip ? clip->Length() : 0) + std::max(sound.delay, 0.0f));
    mCurrent = (mCurrent + 1) % sounds.size();
  } while (loop || mCurrent != 0);
}

}  // namespace ui
