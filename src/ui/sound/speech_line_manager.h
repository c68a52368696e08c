// Spoken lines of dialogues, by the ids of the Speech table. Lines that are asked for together follow each other; one
// that comes while another is spoken cuts it off.
#pragma once
#include <deque>

#include "engine/audio/audio.h"
#include "engine/scene/singleton.h"

namespace ui {

class SpeechLineManager : public engine::Singleton<SpeechLineManager> {
 public:
  void Play(int recordId);
  void StopAndClean();

  void Created() override;
  void Update() override;

 private:
  std::array<engine::Ref<engine::AudioSource>, 2> mAudioSource;  // lines alternate between the two
  std::deque<std::shared_ptr<engine::Clip>> mClipsToPlay;
  size_t mFlip = 0;
  double mNextEventTime = 0;  // game time after which the next line may start
};

}  // namespace ui
