// Music on two channels: the scene's own, and over it the one of a screen that has music of its own:
//
//   HushMusicFor(*this);                                   // in OnStart(), from quiet_music.h
//   BGMManager::Instance().PlayOtherChannel(BGM_TAVERN);   // in OnStartTweenFinished()
//   BGMManager::Instance().StopOtherChannel();             // in OnClose()
//
// Ids are those of the BGM table; a negative volume, delay or time stands for what its record says. Times are seconds
// of game time, volumes 0 to 1. The newest request wins. The player's switch for music mutes both channels.
#pragma once
#include "engine/audio/audio.h"
#include "engine/scene/singleton.h"
#include "engine/scene/tween.h"

namespace ui {

class BGMManager : public engine::Singleton<BGMManager> {
 public:
  void Init() {}  // calling it through Instance() creates the manager

  // Fades out what plays, waits `delayTime`, starts the new track and fades it in.
  void Play(int bgmId, float volume = -1, float delayTime = -1, float fadeInTime = -1);
  void Stop(float delayTime = -1, float fadeOutTime = -1);
  void StopImmediate();
  bool IsPlaying() const { return mAudio->Playing(); }
  // The pause also holds back a track that was to follow, until UnPause() or the next Play().
  void Pause();
  void UnPause();

  float Volume() const { return mAudio->volume; }
  float GoalVolume() const { return mGoalVolume; }  // where the fade under way will end
  void FadeOut();                                   // in a second; the track goes on unheard
  void FadeIn(float volume);

  void PlayOtherChannel(int bgmId, float volume = -1, float delayTime = 0, float fadeInTime = -1);
  void StopOtherChannel();

  void Mute(bool value);
  void Created() override;

 private:
  engine::Routine<> Switch(int bgmId, float volume, float delayTime, float fadeInTime);
  engine::Routine<> FadeAway(float delayTime, float fadeOutTime);
  void Fade(engine::Tween tween);  // replaces the main channel's running fade
  void ObeySettings();

  engine::Ref<engine::AudioSource> mAudio, mSubAudio;
  engine::RoutineRef mRequest;
  engine::Tween mFade, mSubFade;
  float mGoalVolume = 0;
  bool mPaused = false;
  int mCurrentId = 0;  // the record of the last Play(); Stop() takes its default times from it
};

}  // namespace ui
