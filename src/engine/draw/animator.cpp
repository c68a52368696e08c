/*
 * Plays clips by turning elapsed time into a frame number and writing that frame's name to the
 * Sprite2D. Libraries are shared between animators through Load; Play picks a clip from the
 * current one, and Update advances the time until a clip that does not loop has run out.
 */
#include "engine/draw/animator.h"

#include <nlohmann/json.hpp>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Animator, Component, (SetLibrary), (Reset, Stop))

std::shared_ptr<const Animator::Library> Animator::Load(const std::string& path) {
  // Weak pointers: a library lives as long as an animator holds it, and is read again after that.
  static auto& known = *new std::map<std::string, std::weak_ptr<const Library>>;
  if (std::shared_ptr<const Library> library = known[path].lock()) return library;
  auto library = std::make_shared<Library>();
  const bool read = Guard(path, [&] {
    const std::optional<std::string> text = Resources::Text(path);
    if (!text) throw std::runtime_error("no animation " + path);
    const auto json = nlohmann::json::parse(*text);
    for (const auto& [name, clip] : json.items()) {
      Frames& frames = (*library)[name];
      frames = {clip.value("rate", 12.0f), clip.value("loop", false),
                clip.at("frames").get<std::vector<std::string>>()};
      if (frames.frames.empty() || frames.rate <= 0) throw std::runtime_error(name + " has no frames or no rate");
    }
  });
  // All or nothing: clips read before the error are dropped as well.
  if (!read) library->clear();
  known[path] = library;
  return library;
}

void Animator::SetLibrary(const std::string& path) {
  mLibrary = Load(path);
  // The clip points into the old library, which may just have been freed.
  mClip = nullptr;
  mPlaying = false;
}

bool Animator::Play(const std::string& clip, float rate) {
  const auto found = mLibrary ? mLibrary->find(clip) : Library::const_iterator{};
  if (!mLibrary || found == mLibrary->end()) return false;
  mClip = &found->second;
  mRate = rate > 0 ? rate : mClip->rate;
  mTime = 0;
  mPlaying = true;
  ShowFrame();
  return true;
}

void Animator::SetFrame(int frame) {
  // Leaves mPlaying alone: a running clip goes on from this frame, a stopped one stays there.
  mTime = float(frame) / mRate;
  if (mClip) ShowFrame();
}

void Animator::ShowFrame() {
  // The small addition makes up for rounding: 6.9999995 would otherwise show frame 6 instead of 7.
  // Of three frames, number 7 is frame 1 in a loop and frame 2 without one.
  const int count = int(mClip->frames.size()), frame = std::max(0, int(mTime * mRate + 1e-4f));
  if (Sprite2D* sprite = Get<Sprite2D>())
    sprite->name = mClip->frames[size_t(mClip->loop ? frame % count : std::min(frame, count - 1))];
}

void Animator::Update() {
  if (!mPlaying) return;
  mTime += Time::delta;
  ShowFrame();
  // The last frame gets its full time, too: three frames at 12 a second end after 0.25 seconds.
  mPlaying = mClip->loop || mTime * mRate < float(mClip->frames.size());
}

}  // namespace engine
