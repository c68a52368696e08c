// Shows one sprite after the other on the Sprite2D of its object. Clips come from a library, a file below resources/:
//
//   { "Run_0": { "rate": 12, "loop": true, "frames": ["archer_run_0_1", "archer_run_0_2"] }, ... }
#pragma once
#include "engine/draw/sprite2d.h"

namespace engine {

class Animator : public Component {
 public:
  void SetLibrary(const std::string& path);  // logs an error when it is missing or damaged; there are no clips then

  // `rate` is in frames a second; 0 takes the clip's own. An unknown clip changes nothing and returns false.
  bool Play(const std::string& clip, float rate = 0);
  void Stop() { mPlaying = false; }  // stays at its frame
  void Reset() { SetFrame(0); }
  void SetFrame(int frame);

  void Update() override;

 private:
  struct Frames {
    float rate = 12;
    bool loop = false;
    std::vector<std::string> frames;
  };
  using Library = std::map<std::string, Frames>;
  static std::shared_ptr<const Library> Load(const std::string& path);
  void ShowFrame();

  std::shared_ptr<const Library> mLibrary;
  const Frames* mClip = nullptr;
  float mTime = 0, mRate = 12;
  bool mPlaying = false;
};

}  // namespace engine
