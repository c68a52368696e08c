/*
 * Plays music on two audio sources that it adds to its own object. Play() and Stop() share the one
 * routine in mRequest, so a newer request drops whatever the older one was still waiting for.
 * Fades of the main channel go through Fade(), which keeps one tween at a time. Screens may fade
 * that channel while a switch is under way, and mGoalVolume tells the switch what they last asked
 * for. The second channel has its own tween and needs no routine.
 */
#include "ui/sound/bgm_manager.h"

#include "data/tables/BGM.h"
#include "engine/scene/type.h"
#include "ui/sound/sound_settings.h"
#include "ui/sound/sound_tables.h"

namespace ui {

using data::BGMCsvData;
using engine::AudioSource;

COMPONENT(ui::BGMManager, engine::Component)

static float Or(float value, float otherwise) { return value < 0 ? otherwise : value; }

static void Start(AudioSource& channel, int bgmId) {
  channel.clip = engine::Clip::Load("BGM/" + BGMCsvData::ClipName(bgmId));
  channel.loop = true;
  channel.Play();
}

void BGMManager::Created() {
  NeedTable<BGMCsvData>("BGM");
  mAudio = &GetObject().Add<AudioSource>();
  mSubAudio = &GetObject().Add<AudioSource>();
  SoundSettings::changed.Add(this, &BGMManager::ObeySettings);
  // The event tells only of later changes, so the stored switch is applied once here.
  ObeySettings();
}

void BGMManager::ObeySettings() { Mute(!SoundSettings::BGMEnable()); }
void BGMManager::Mute(bool value) { mAudio->mute = mSubAudio->mute = value; }

void BGMManager::Play(int bgmId, float volume, float delayTime, float fadeInTime) {
  const data::BGMRecord& record = BGMCsvData::At(bgmId);
  mCurrentId = bgmId;
  // Without this, a track requested during a pause would wait in Switch() until somebody called
  // UnPause().
  mPaused = false;
  mGoalVolume = Or(volume, record.DefaultVolume);
  mRequest.Stop();
  mRequest = Run(Switch(bgmId, mGoalVolume, Or(delayTime, record.DefaultDelayTimeToPlay),
                        Or(fadeInTime, record.DefaultFadeInTime)));
}

engine::Routine<> BGMManager::Switch(int bgmId, float volume, float delayTime, float fadeInTime) {
  if (IsPlaying()) co_await FadeAway(-1, -1);
  mSubAudio->Stop();
  if (delayTime > 0) co_await engine::Seconds(delayTime);
  co_await engine::Until([this] { return !mPaused; });
  // The fade starts from silence. A track asked for at 0.8 rises to 0.8, or stays at 0 if
  // FadeOut() has set the goal to 0 during the waits above.
  mAudio->volume = 0;
  Start(*mAudio, bgmId);
  // A screen may have faded the music out while the last track was ending.
  Fade(TweenTo(mAudio.Get(), &AudioSource::volume, std::min(volume, mGoalVolume), fadeInTime)
           .Eased(engine::Ease::Linear));
}

void BGMManager::Stop(float delayTime, float fadeOutTime) {
  // This comes before the test, so that a track still waiting for its delay is dropped even when
  // nothing plays yet.
  mRequest.Stop();
  if (IsPlaying()) mRequest = Run(FadeAway(delayTime, fadeOutTime));
}

engine::Routine<> BGMManager::FadeAway(float delayTime, float fadeOutTime) {
  const data::BGMRecord& record = BGMCsvData::At(mCurrentId);
  const float fade = Or(fadeOutTime, record.DefaultFadeOutTime);
  co_await engine::Seconds(Or(delayTime, record.DefaultDelayTimeToStop));
  // If FadeIn() replaces the tween, the volume is still above 0 when the wait ends, and the loop
  // fades again. The track is therefore not cut off while it can be heard.
  do {
    Fade(TweenTo(mAudio.Get(), &AudioSource::volume, 0, fade).Eased(engine::Ease::Linear));
    co_await mFade;
  } while (mAudio->volume > 0);  // a screen has begun a fade of its own meanwhile
  mAudio->Stop();
}

void BGMManager::Pause() {
  // Switch() needs this flag, because a track that has not started yet cannot be paused at its
  // source.
  mPaused = true;
  mAudio->Pause();
}
void BGMManager::UnPause() {
  mPaused = false;
  mAudio->Resume();
}

void BGMManager::StopImmediate() {
  mRequest.Stop();
  mAudio->Stop();
}

void BGMManager::Fade(engine::Tween tween) {
  mFade.Kill();
  mFade = tween;
}
void BGMManager::FadeOut() {
  // The goal changes at once although the volume takes a second to follow, so whoever reads it
  // meanwhile sees where the fade will end.
  mGoalVolume = 0;
  Fade(TweenTo(mAudio.Get(), &AudioSource::volume, 0, 1));
}
void BGMManager::FadeIn(float volume) {
  mGoalVolume = volume;
  Fade(TweenTo(mAudio.Get(), &AudioSource::volume, volume, 1).Eased(engine::Ease::InCubic));
}

void BGMManager::PlayOtherChannel(int bgmId, float volume, float delayTime, float fadeInTime) {
  const data::BGMRecord& record = BGMCsvData::At(bgmId);
  mSubFade.Complete();  // of a channel that is fading out: it stops here
  // The track runs from here on. The delay holds back only the rise of its volume.
  Start(*mSubAudio, bgmId);
  mSubFade = TweenTo(mSubAudio.Get(), &AudioSource::volume, Or(volume, record.DefaultVolume),
                     Or(fadeInTime, record.DefaultFadeInTime))
                 .Delay(std::max(delayTime, 0.0f));
}
void BGMManager::StopOtherChannel() {
  // Killing the fade leaves the volume where it is, and the fade to 0 goes on from there.
  // Completing it would first jump to its final volume.
  mSubFade.Kill();
  mSubFade = TweenTo(mSubAudio.Get(), &AudioSource::volume, 0, 1).OnDone({mSubAudio.Get(), &AudioSource::Stop});
}

}  // namespace ui
