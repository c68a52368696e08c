// The fate of a tour: what the server's dice have decided, and the strip that rolls towards it.
#pragma once
#include "engine/widgets/images.h"
#include "state/wire.h"

namespace features {

struct TowerFate {
  static constexpr int Kinds = 4;  // from the best to the worst

  // A point that the table lacks counts as the worst.
  static int KindOf(int point);
  static const TowerFate& Of(int kind);

  const char* icon;
  int flagText, titleText;
  const char* particle;
  int sound;
};

struct TowerBuffLine {
  std::string text;
  bool isBuff;
};
// Buffs before debuffs. An entry that the tables lack is logged and left out.
std::vector<TowerBuffLine> TowerBuffLines(const state::wire::GuildBattleInfo& tour);

int CurrentRefreshBuffPrice();  // gems

// Seconds in which the strip speeds up, slows down, and keeps its speed between the two.
struct DiceTime {
  float accelerate = 0.5f, deceleration = 1, keep = 0.5f;

  float Seconds() const { return accelerate + keep + deceleration; }
  float WayAt(float seconds) const;  // how far the strip has moved by then, in seconds at full speed
};
RECORD(DiceTime, (accelerate, deceleration, keep))

// An endless band with the kinds of fate behind a window. Its distance is computed before it starts, so it stops
// exactly at the right cell at any frame rate.
class WidgetGuildTowerFateStrip : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Sprite>> FIELD(cells);  // every kind twice
  float FIELD(gap, 110);                                  // between the centres of two cells
  float FIELD(maxSpeed, 13);                              // cells a second, about

  engine::Routine<> Roll(int kind, DiceTime time);
  int KindAtMark() const;

 private:
  void Place(float position);

  float mPosition = 0;  // the number of the cell in the middle of the window
};

}  // namespace features
