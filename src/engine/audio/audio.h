// Sound: clips, and sources that play them. Playing times follow game time, with a sound card and without one: the card
// only makes it heard.
#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

struct Mix_Chunk;

namespace engine {

struct Audio {
  // Opens the sound card. Without one, when `silent`, and before the first call, everything plays unheard.
  static void Open(bool silent);
  static void Close();
};

// A sound in memory, shared by all who play it and kept as long as anybody holds it.
class Clip {
 public:
  // Loads a resource, by path without extension ("SFX/Tabs"). Null when it is missing or damaged.
  static std::shared_ptr<Clip> Load(std::string_view path);
  ~Clip();
  float Length() const { return mLength; }  // seconds

 private:
  friend class AudioSource;
  Mix_Chunk* mChunk = nullptr;
  float mLength = 0;
};

// Plays one main clip, and any number of others once at the same time. All sound ends when the object is hidden or
// destroyed. Fade by tweening `volume`: it is applied every frame.
class AudioSource : public Component {
 public:
  std::shared_ptr<Clip> clip;  // a change takes effect at the next Play()
  float volume = 1;            // 0 to 1
  bool mute = false;
  bool loop = false;  // switched off during play, the clip still plays to its end
  void SetClip(std::string path) { clip = Clip::Load(path); }

  void Play();  // from the beginning; without a clip it only stops the last one
  void Stop();  // all it plays
  void Pause();
  void Resume();
  bool Playing() const;  // whether the main clip is neither paused nor over

  void PlayOnce(std::shared_ptr<Clip> once, float share = 1);  // at this share of `volume`

  void Hidden() override { Stop(); }
  void LateUpdate() override;

 private:
  struct Voice {
    std::shared_ptr<Clip> clip;
    float share = 1;
    bool loops = false;  // on the card
    double end = 0;      // game time; of a loop, the end of this round
    int64_t ticket = 0;  // identifies the voice on the card
  };
  Voice Start(std::shared_ptr<Clip> started, float share, bool loops) const;
  void SetVolume(const Voice& voice) const;
  template <class F>
  void ForEachVoice(F f);

  Voice mMain;
  std::vector<Voice> mOnce;
  bool mPaused = false;
  double mPausedAt = 0;
};

}  // namespace engine
