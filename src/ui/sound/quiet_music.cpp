/*
 * Keeps one list of the views that want silence: the first fades the music out, and the last to
 * close brings it back.
 */
#include "ui/sound/quiet_music.h"

#include "ui/sound/bgm_manager.h"

namespace ui {

void HushMusicFor(View& view) {
  static std::vector<engine::Ref<View>> quietViews;
  static float volume = 0;
  // A change of the scene takes its views away unclosed.
  const auto forget = [](const View* closed) {
    std::erase_if(quietViews, [closed](const auto& each) { return !each || each.Get() == closed; });
  };
  // Views lost with their scene must go first, or the list would not be empty and the next scene's
  // music would play on.
  forget(nullptr);
  if (quietViews.empty()) {
    // The goal is noted, not the present volume: halfway through a fade to 0.8 that could be 0.3,
    // and the music would come back too soft.
    volume = BGMManager::Instance().GoalVolume();
    BGMManager::Instance().FadeOut();
  }
  quietViews.push_back(&view);
  view.afterClose.Add(&view, [&view, forget] {
    forget(&view);
    if (quietViews.empty()) BGMManager::Instance().FadeIn(volume);
  });
}

}  // namespace ui
