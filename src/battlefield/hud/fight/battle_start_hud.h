// The interface of the running fight. It keeps to the edges: who is winning at the top, the skill points at the bottom,
// speed, pause and automatic battle in the corners.
#pragma once
#include "battlefield/hud/fight/announcements.h"
#include "battlefield/hud/fight/skill_points.h"
#include "engine/widgets/buttons.h"

namespace battle {
class Unit;
}

namespace battlefield {

class WidgetBattleTroopHealthBar;

class BattleStartHud : public engine::Component {
 public:
  engine::Template FIELD(redCutin), FIELD(blueCutin);
  PART(engine::Object, cutinRoot);  // over the skill points, which are of no use while a hero casts
  PART(WidgetBattleTroopHealthBar, troopHealthBar);
  PART(WidgetSkillPointList, skillPointList);
  PART(engine::Sprite, manaTimeline);
  PART(WidgetEffectText, firstBloodText, heroKillText);
  PART(WidgetBattleChatBox, castSkillTips);

  PART(engine::Button, ChangeSpeed, ButtonPause);
  PART(engine::Sprite, ChangeSpeedImage);
  PART(engine::Toggle, ButtonAutoBattle);
  PART(engine::Button, ButtonAutoBattleDisable);  // replaces the toggle while automatic battle is locked
  PART(engine::Object, AutoBattleHint);           // says that automatic battle is locked
  PART(engine::Object, autoBattleForced);  // replaces the toggle in the arena, where battles are always automatic

  bool ShowCastSkillTips = false;

  void Init();  // call it at each start of a fight
  void Deinit();
  void PlayHeroSillCutin(const battle::Unit& hero);
  // Returns the part of the screen between the bars at the top and the skill points, in interface units from the middle
  // of the screen.
  engine::Rect FreeField() const;

  void Created() override;
  void Update() override;
  void LateUpdate() override;

 private:
  void WaitForPlayer();
  void InitAutoBattle();
  void OnAutoBattleTap(bool on);
  void OnChangeSpeedTap();
  void ShowSpeed();
  void UpdateCastSkillTips(int skillPoints);

  std::vector<engine::Ref<WidgetSkillCutin>> mCutins;  // from the lowest row up; null: the row is free
  std::vector<std::string> mCutinsToLoad;
  std::vector<std::shared_ptr<engine::Texture>> mCutinPictures;  // preloaded for the casts of this fight
  bool mIsInit = false;
  bool mPlayerHasLeft = false;  // for another window, and the fight has not paused yet
};

}  // namespace battlefield
