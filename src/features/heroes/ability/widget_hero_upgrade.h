// Raises a hero's level with battle soul. A tap buys one level. A hold counts levels at a rising pace, and buys them
// all when it ends.
#pragma once
#include "features/heroes/info/widget_hero_info.h"
#include "state/game_data.h"

namespace features {

enum class UpgradeCheck { Possible, AboveCap, TooLittleSoul };
UpgradeCheck CheckUpgrade(const state::HeroData& hero, int levels);

class WidgetHeroUpgrade : public WidgetHeroInfo {
 public:
  using Call = state::wire::HeroUpgrade;

  PART(engine::Label, labelNextExp);
  PART(engine::Button, buttonUpgrade);         // its object carries a Listener too
  PART(engine::Object, levelCost, levelFull);  // the second replaces price and button at the highest level of all
  PART(engine::PlayTween, tweenUpgrade);

  engine::Callback<std::optional<int>> onBattleSoulChange;  // what the counted levels would leave; none: they are off
  engine::Event<> onUpgradeSuccess;
  engine::Callback<Call::request> UpgradeDelegate;         // a tutorial takes the request in the server's place...
  void OnUpgradeComplete(const Call::response& response);  // ...and answers here

  UpgradeCheck CanUpgrade(int levels) const { return CheckUpgrade(*mHeroData, levels); }
  void SetInfo(HeroPtr hero);  // ends a hold, which was for the hero before
  void OnPressUpgrade(bool isDown);
  engine::Routine<> DoUpgrade(int levels);

  void UpdateInfo() override;
  void Started() override;
  void Update() override;
  void Hidden() override { mIsUpgradePressed = false; }

 private:
  void EndHold();  // without buying
  void RollLevel();
  void FillBar(float seconds);
  engine::Routine<> Celebrate(HeroPtr hero, int oldPower);

  bool mIsUpgradePressed = false;
  bool mMayTap = false;   // the finger has been lifted before a level was counted: a click buys one
  float mPressTime = 0;   // seconds since the press or the last counted level
  int mUpgradeLevel = 0;  // levels counted in the latest hold
  engine::Tween mBar;
};

}  // namespace features
