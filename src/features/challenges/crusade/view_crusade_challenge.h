// The crusade: twelve levels against other players' armies, with losses that stay. A won level leaves a chest, and
// opening it leads on to the next.
#pragma once
#include "features/challenges/crusade/crusade_map.h"
#include "ui/view.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class ViewCrusadeChallenge : public ui::View {
 public:
  static constexpr int AUTO_SLIDE_LEVEL = 8;  // above it, the map opens at its far end

  PART(CrusadeMap, map);
  PART(engine::Label, labelLeftTimes);
  PART(engine::Button, buttonResetTimes, buttonShop, buttonRules);
  PART(ui::WidgetPlayTween, crusadeRules);

  // `isBackFromGame`: after a battle; the line to a level that has just been won is drawn. If no crusade has begun, one
  // is begun, which uses up no reset.
  void SetInfo(bool isBackFromGame, bool thenShop = false);
  void OpenShop();
  bool LoadOver() const { return mIsLoadOver; }  // the player's crusade has begun
  void UpdateInfo() override;

  void OnTapLevel(int level);
  engine::Routine<> OnTapChallenge(int selectIndex);  // the team, from 1
  engine::Routine<> OnTapTreasure(int level);
  engine::Routine<> OnTapResetTimes();

 private:
  engine::Routine<> Open(bool isBackFromGame, bool thenShop);
  engine::Routine<> Reset();
  void Advance();
  engine::Routine<> PlayAdvance(int level);
  float MapPlace(int level) const;

  bool mIsLoadOver = false;
  engine::RoutineRef mAnimation;
};

}  // namespace features
