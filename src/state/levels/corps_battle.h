#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/ordered_map.h"
#include "state/heroes/hero_data.h"
#include "state/wire.h"

namespace state {

// The corps trials: stages in chapters, each won once for three stars.
class CorpsBattleData {
 public:
  static constexpr int EnergyCost = 6;

  struct Level {
    int CorpBattleId;  // row of CorpsBattle
    int IndexOrder;    // place in that table, from 0
    int ChapterOrder;  // place in the chapter, from 0
    int Chapter;       // from 1
    int MapLevelId;
    bool HasSmallTreasures, HasBigTreasures;
    bool SmallTreasuresOpened = false, BigTreasuresOpened = false;
    bool Unlocked = false;
    bool IsWin = false;

    // A line for each special rule of the stage. Throws when the rules' file is missing.
    std::vector<std::string> RuleDescription() const;
  };

  int ChallengeCount = 0;  // as the server counts entries
  bool CanReceiveMedal = false;
  int StarNumber = 0;
  core::OrderedMap<int, std::shared_ptr<Level>> LevelsData;                  // by CorpBattleId
  core::OrderedMap<int, std::vector<std::shared_ptr<Level>>> ChapterLevels;  // the same by chapter, in order
  std::vector<FightHeroData> FightHeroes;                                    // of the last battle

  void Update(const wire::CorpsChallenge& challenge);
  // Counts the stars and unlocks what the won stages and the player's level have opened.
  void UpdateState();
  bool IsChapterUnlock(int chapter) const;
  bool IsChapterAllWin(int chapter) const;
};

}  // namespace state
