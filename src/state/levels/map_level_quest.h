#pragma once

namespace state {

// Finds the level of the map to which a quest to beat an enemy leads.
struct MapLevelQuest {
  static void Init();  // after the enemies of all levels are known
  // `enemy` is the id of a hero, troop kind or tower. Returns the latest level with this enemy before the player's
  // current one. Without any, a quest of the story gets the level nearest to the current one, and other quests 0.
  static int FindMap(bool isMain, int enemy);
};

}  // namespace state
