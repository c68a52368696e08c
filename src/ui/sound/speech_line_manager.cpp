/*
 * Speaks queued lines in turn. Play() adds a clip, and Update() starts the front one once
 * mNextEventTime has passed, then moves that time to the clip's end.
 */
#include "ui/sound/speech_line_manager.h"

#include "data/tables/Speech.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"

namespace ui {

using engine::Time;

COMPONENT(ui::SpeechLineManager, engine::Component)

void SpeechLineManager::Created() {
  for (auto& source : mAudioSource) source = &GetObject().Add<engine::AudioSource>();
}

void SpeechLineManager::Play(int recordId) {
  if (recordId < 1) return;
  const auto clip = engine::Clip::Load("Speech/" + data::SpeechCsvData::FileName(recordId));
  if (!clip) return;
  mClipsToPlay.push_back(clip);
  // This overwrites the end of the line being spoken, so the front of the queue cuts it off after
  // 0.2 s. Each further request within that time starts the wait anew, and the lines gather in
  // order.
  mNextEventTime = Time::now + 0.2;
}

void SpeechLineManager::Update() {
  if (mClipsToPlay.empty() || Time::now <= mNextEventTime) return;
  mAudioSource[mFlip]->Stop();
  mFlip = 1 - mFlip;
  mAudioSource[mFlip]->clip = mClipsToPlay.front();
  mAudioSource[mFlip]->Play();
  mNextEventTime = Time::now + mClipsToPlay.front()->Length();
  mClipsToPlay.pop_front();
}

void SpeechLineManager::StopAndClean() {
  for (const auto& source : mAudioSource) source->Stop();
  mClipsToPlay.clear();
}

}  // namespace ui
