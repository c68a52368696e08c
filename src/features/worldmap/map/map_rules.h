// What the world map shows, as plain questions to the tables and the player's state.
#pragma once
#include <string_view>
#include <vector>

namespace features {

// The ids of a chapter's levels, in the order of its road.
std::vector<int> GetLevels(int chapter, bool elite);

struct NodeLook {
  std::string_view spot, mark;  // sprites; an ordinary level has no mark
  bool tappable = true;         // false for an ordinary level that has been won
  int stars = 0;                // stars that count for the chest; 0: none are shown
};
// `star` is the player's best result, 0 while he has not won the level.
NodeLook LookOfLevel(int levelId, int star);

int HeroUnlockedBy(int levelId);     // who joins after the first victory there, or 0
int FeatureUnlockedBy(int levelId);  // the text that names what the first victory opens, or 0
int OpeningDialogOf(int chapter);    // a row of Dialog, or 0

// The levels of a range that can still be fought. Empty if the table has no level `from`.
std::vector<int> GetNeedLevels(int from, int to);
std::vector<int> GetMainMissionLevels();  // the levels that the story's quest asks for; empty when it is completed

struct ChapterChest {
  enum class Status { NOT, TODO, DONE };  // too few stars, to be claimed, claimed
  int id = 0;                             // row of MapLevelChest; 0: the page has no chest
  int stars = 0, starsNeeded = 0;
  Status status = Status::NOT;
};
ChapterChest ChestOf(int chapter, bool elite, int place = 0);  // the place counts the chests of the page
bool HasChestToClaim(int firstChapter, int lastChapter, bool elite);

}  // namespace features
