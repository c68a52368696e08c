// The menu in which the player chooses who fights: a dock of those on the field, and a list of all that he has. It
// changes the battle only through battle::BattlePreparation. The camera draws back while it is open, and a press
// anywhere else closes it.
#pragma once
#include <vector>

#include "battlefield/hud/heroes/hero_entries.h"
#include "engine/scene/templates.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/list.h"

namespace battlefield {

class MenuBattleChangeHero : public engine::Component {
 public:
  static constexpr int DockSize = 5;

  engine::Template FIELD(TemplateWidgetHeroInfo), FIELD(TemplateWidgetHeroInfo2);  // the second shows losses
  engine::Template FIELD(TemplateDockHeroInfo), FIELD(TemplateHeroTooltip);
  engine::Easing FIELD(rightPanelOffsetCurve);  // how far the rows bend to the left: 0 is the list's top, 1 its bottom
  PART(engine::List, widgetHeroList);
  PART(engine::Grid, DockGrid);
  PART(engine::Label, labelCount);
  PART(engine::Listener, blockingTouchCollider);

  std::vector<engine::Ref<WidgetHeroOnBattle>> fightingHeroes;  // the dock
  std::vector<engine::Ref<WidgetBattleHeroList>> libHeroes;     // the list, the strongest first
  engine::Event<bool> openChanged;

  void Open();
  void Close();  // the menu slides away, and the camera comes back
  bool IsOpen() const { return mIsOpen; }
  void Deinit();  // hides and empties it, without a camera move
  int GetFightingHeroNum() const;

  void Created() override;
  void LateUpdate() override;

 private:
  void Fill();
  void ShowLineup();
  void SetOpen(bool open);
  void Hide();                                    // hides the menu and switches the camera's limits on again
  WidgetHeroOnBattle* SlotOf(int troopId) const;  // null: the troop is not on the field
  void OnEntryTap(const battle::BattleTroopData& troop);
  void TakeOff(WidgetHeroOnBattle& slot);
  void ShowTooltip(const battle::BattleTroopData* troop);  // null hides it

  bool mIsOpen = false;
  int mMaxHeroNum = 0;
  engine::Ref<engine::Object> mHeroTooltip;
  engine::Tween mCameraMove;
};

}  // namespace battlefield
