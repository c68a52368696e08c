// Sound effects, by the ids of the Sfx table:
//
//   SFXManager::Instance().Play(SFX_GET_GOLD);
//
// Each record keeps a random pause between two plays, so many units do not repeat it rapidly. Delayed sounds count
// battle steps, and wait for the next battle when there is none. The player's switch for effects silences all.
//
// From its first use on, buttons, toggles and radio buttons sound by themselves. The field `sound` of the first two
// names another record ("SFX_TABS"), or "none".
#pragma once
#include <unordered_map>

#include "core/priority_queue.h"
#include "engine/audio/audio.h"
#include "engine/scene/singleton.h"
#include "engine/widgets/buttons.h"

namespace ui {

class SFXManager : public engine::Singleton<SFXManager> {
 public:
  void Init();  // loads the clips that battles need at once; again before each

  // Now when `delay` is 0, else after so many seconds of battle steps. Id 0 is silence.
  void Play(int recordId, float delay = 0);
  void GameUpdate();  // each battle step
  void ClearQueue();  // when a battle is torn down

  bool Enabled = true;
  engine::Event<int> played;  // each sound as it starts, by its record

  void Created() override;

 private:
  struct Sound {
    std::shared_ptr<engine::Clip> clip;  // null: there is none
    double lastPlay = 0;                 // game time
  };
  struct QueueItem {
    float TimeToPlay;
    int RecordId;
    bool operator<(const QueueItem& other) const { return TimeToPlay < other.TimeToPlay; }
  };
  Sound& Load(int recordId);
  void PlaySound(int recordId);
  void PlayNamed(const std::string& name, int usual);
  void ObeySettings();

  engine::Ref<engine::AudioSource> mAudio;
  std::unordered_map<int, Sound> mSounds;
  core::PriorityQueue<QueueItem> mPlayQueue;
};

}  // namespace ui
