/*
 * Plays short sounds through one audio source. Play() decides whether a sound may be heard and
 * loads its clip if need be, then starts it through PlaySound() or puts it in a queue that
 * GameUpdate() counts down. The widgets' static click and tap events lead to the same Play(), so
 * its rules hold for them too.
 */
#include "ui/sound/sfx_manager.h"

#include "core/time_clock.h"
#include "data/tables/Sfx.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "ui/sound/sound_settings.h"
#include "ui/sound/sound_tables.h"

namespace ui {

using data::SfxCsvData;
using engine::Random;

COMPONENT(ui::SFXManager, engine::Component)

void SFXManager::Created() {
  NeedTable<SfxCsvData>("Sfx");
  mAudio = &GetObject().Add<engine::AudioSource>();
  SoundSettings::changed.Add(this, &SFXManager::ObeySettings);
  ObeySettings();
  engine::Button::clicked.Add(
      this, [this](engine::Button& button) { PlayNamed(button.sound, data::ERId::SFX_CLICK_NORMAL_BUTTON); });
  engine::Toggle::tapped.Add(this, [this](engine::Toggle& toggle) { PlayNamed(toggle.sound, data::ERId::SFX_TABS); });
  engine::RadioButton::tapped.Add(this, [this](engine::RadioButton&) { Play(data::ERId::SFX_TABS); });
}

void SFXManager::ObeySettings() { Enabled = SoundSettings::SFXEnable(); }

void SFXManager::PlayNamed(const std::string& name, int usual) {
  // "none" is silence and an empty name means the usual sound. Other names must stand in the
  // table.
  if (name != "none") Play(name.empty() ? usual : SfxCsvData::IdRecordValue.at(name));
}

SFXManager::Sound& SFXManager::Load(int recordId) {
  // This replaces an entry that exists, so loading again also forgets when the sound was last
  // played.
  return mSounds[recordId] = {engine::Clip::Load("SFX/" + SfxCsvData::Prefab(recordId))};
}

void SFXManager::Init() {
  for (const auto& [id, record] : SfxCsvData::Data)
    if (record.PreLoad) Load(id);
}

void SFXManager::Play(int recordId, float delay) {
  if (recordId == 0 || !Enabled || !SfxCsvData::Data.contains(recordId)) return;
  const auto known = mSounds.find(recordId);
  const Sound& sound = known == mSounds.end() ? Load(recordId) : known->second;
  const data::SfxRecord& record = SfxCsvData::At(recordId);
  // With a pause of 0.1 to 0.3 s, a repeat after 0.05 s is dropped, one after 0.2 s may be, and
  // one after 0.4 s is heard. A delayed sound is tested here, when it is requested, and not again
  // when its time comes.
  if (engine::Time::now - sound.lastPlay < Random::Float(record.MinInterval, record.MaxInterval)) return;
  if (delay == 0)
    PlaySound(recordId);
  else
    mPlayQueue.Enqueue({delay, recordId});
}

void SFXManager::PlaySound(int recordId) {
  const data::SfxRecord& record = SfxCsvData::At(recordId);
  // The entry exists, because Play() loads it before it starts or queues a sound.
  Sound& sound = mSounds.at(recordId);
  mAudio->PlayOnce(sound.clip, std::clamp(Random::Float(record.MinVolume, record.MaxVolume), 0.0f, 1.0f));
  sound.lastPlay = engine::Time::now;
  played.Raise(recordId);
}

void SFXManager::GameUpdate() {
  // While effects are off the queue stands still: its sounds are neither counted down nor dropped.
  if (!Enabled) return;
  // All items lose the same time, so their order in the queue still holds.
  for (QueueItem& item : mPlayQueue) item.TimeToPlay -= core::TimeClock::DeltaTimeF;
  while (mPlayQueue.Count() > 0 && mPlayQueue.Peek().TimeToPlay <= 0) PlaySound(mPlayQueue.Dequeue().RecordId);
}

void SFXManager::ClearQueue() { mPlayQueue.Clear(); }

}  // namespace ui
