// The rules of refining a hero's emblem, and of handing it on. The tables and the server call an emblem a badge.
#pragma once
#include <array>
#include <memory>
#include <vector>

#include "state/heroes/hero_data.h"
#include "state/terms.h"

namespace features::emblem {

enum class RefiningResult { Unknwon, SUCCESS, KEEP, FAILED };
RefiningResult ResultOf(int oldLevel, int newLevel);

using state::terms::GemsOfCrestTransfer;

int MaxLevel();
// The three levels that are reached by a refining with high stones; the top level for those that the table lacks.
std::array<int, 3> Milestones();
int Percent(float chance);  // rounded down, at most 100

// The refining from one level. At the top level there is none, and everything is 0.
struct Step {
  int normalStones = 0, highStones = 0;
  int protectItem = 0, protectCount = 0;
  int percent = 0;
  int levelsLost = 0;  // at most, by a failure without protection

  static Step From(int level);
  bool CanProtect() const;  // the level offers protection, and the player holds enough of its item
  int Lack() const;         // the text that tells which stones he lacks; 0: none
};

int FailureTip(int level, bool isProtected);  // a text

// The player's heroes with a lower emblem than the source's, by id.
std::vector<std::shared_ptr<state::HeroData>> Heirs(const state::HeroData& source);
// The text that tells why not; 0: he may. `target` may be null.
int TransferFault(const state::HeroData& source, const state::HeroData* target, int gems);

}  // namespace features::emblem
