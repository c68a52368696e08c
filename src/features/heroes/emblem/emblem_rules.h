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
// The first three levels that can only be reached with high stones. If the table has fewer, the rest are the top level.
std::array<int, 3> Milestones();
int Percent(float chance);  // rounded down, at most 100

// What refining costs and risks at one level. At the top level everything is 0.
struct Step {
  int normalStones = 0, highStones = 0;
  int protectItem = 0, protectCount = 0;
  int percent = 0;
  int levelsLost = 0;  // at most, by a failure without protection

  static Step From(int level);
  bool CanProtect() const;  // the level offers protection, and the player holds enough of its item
  int Lack() const;         // the text that tells which stones he lacks; 0: none
};

int FailureTip(int level, bool isProtected);  // id of the text that says what a failure does

// The player's heroes with a lower emblem than the source's, by id.
std::vector<std::shared_ptr<state::HeroData>> Heirs(const state::HeroData& source);
// The id of the text that says why `source` may not hand his level to `target`; 0: he may. `target` may be null.
int TransferFault(const state::HeroData& source, const state::HeroData* target, int gems);

}  // namespace features::emblem
