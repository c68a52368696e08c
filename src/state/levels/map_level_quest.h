#pragma once

namespace state {

// Where a quest to beat somebody leads: the level of the map on which he fights.
struct MapLevelQuest {
  static void Init();  // after the enemies of all levels are known
  // `enemy`: a hero, troop kind or tower. The newest level that the player has left behind, else for a quest of the
  // story the level nearest to where he stands; 0 when there is none.
  static int FindMap(bool isMain, int enemy);
};

}  // namespace state
