// The ways between the title, home and battles. Each change covers the screen with an overlay, passes through the small
// scene "Loading", which frees what the old one held, and uncovers the new scene two seconds later at the earliest.
//
//   GameLoadingManager::LoadHomeAtBattle();
//
// One change at a time: another one asked for meanwhile is refused. When the new scene cannot be built or set up, the
// player is told, and the way leads home; from home, back to the title.
#pragma once
#include <string>

#include "engine/scene/component.h"

namespace app {

// Hooks that run during a scene change. Any of them may be null.
struct LoadingWorker {
  void (*BeforeStartLoadingAction)();       // the old scene is still seen
  void (*OnStartRunBeforeLoadingAction)();  // the overlay covers everything
  void (*OnStartRunAfterLoadingAction)();   // the overlay has faded away
  // Work that takes time. The change waits for it: before the old scene goes, and before the overlay fades.
  engine::Routine<> (*RunBeforeLoadingAction)();
  engine::Routine<> (*RunAfterLoadingAction)();
};
extern const LoadingWorker LoadingGameLoadingWorker, Landing2HomeGameLoadingWorker;

struct GameLoadingManager {
  // `fromScene` is "landing", "home" or "battle": overlays are chosen by it.
  static void StartLoading(std::string_view fromScene, const std::string& sceneName, const LoadingWorker& worker);
  static void LoadHomeAtHome();
  static void LoadHomeAtBattle();
  static void LoadBattleAtHome(const std::string& battleScene);
  static void LoadBattleAtBattle(const std::string& battleScene);

  static bool IsLoading();
  static void Stop();  // for a restart of the game: removes the overlay and abandons the change

  static inline int HeroId = 0;  // shown by the overlay; 0: any hero

  // Listened to by the battle, whose folder this one cannot include. The home base needs no such event: it waits until
  // IsLoading() is false.
  static inline engine::Event<> leavingBattle;  // the overlay covers the battle, which can now be torn down

  // The overlay's template for a change from `fromScene`. Empty when no row of the table Loading applies.
  static std::string LoadLoading(std::string_view fromScene);
};

}  // namespace app
