// The first battle in the arena. The server hears of it only with the tutorial's completion, and makes the line-up that
// fought it the player's first defence.
#pragma once

namespace tutorial {

// The defender's cell that mirrors an attacker's: the same row, and as near to the front.
constexpr int DefenceCellOf(int attackCell) {
  if (attackCell < 25) return attackCell - 10;
  return attackCell < 30 ? attackCell - 20 : attackCell - 30;
}

}  // namespace tutorial
