// Raises a hero's level for valour. A tap buys one level. While the button is held, levels are counted at a rising
// pace, and all of them are bought when it is released. A press that is cut off buys nothing.
#pragma once
#include "features/heroes/info/widget_hero_info.h"
#include "proto/heroes.sproto.h"
#include "state/game_data.h"

namespace features {

enum class UpgradeCheck { Possible, AboveCap, TooLittleSoul };
UpgradeCheck CheckUpgrade(const state::HeroData& hero, int levels);

class WidgetHeroUpgrade : public WidgetHeroInfo {
 public:
  using Call = state::wire::HeroUpgrade;
  using Finger = engine::Listener::Finger;

  PART(engine::Label, labelNextExp);
  PART(engine::Button, buttonUpgrade);         // its object carries a Listener too
  PART(engine::Object, levelCost, levelFull);  // levelFull: in place of price and button at the highest level
  PART(engine::PlayTween, tweenUpgrade);

  engine::Callback<std::optional<int>> onBattleSoulChange;  // valour left after the counted levels; null: not counting
  engine::Event<> onUpgradeSuccess;
  engine::Callback<Call::request> UpgradeDelegate;         // for tutorials: gets the request instead of the server
  void OnUpgradeComplete(const Call::response& response);  // for tutorials: takes the answer to that request

  UpgradeCheck CanUpgrade(int levels) const { return CheckUpgrade(*mHeroData, levels); }
  void SetInfo(HeroPtr hero);    // also ends the counting for the hero before
  void OnFinger(Finger finger);  // on the button, or on what a tutorial lays over it
  void OnPressUpgrade(bool isDown);
  engine::Routine<> DoUpgrade(int levels);

  void UpdateInfo() override;
  void Started() override;
  void Update() override;
  void Hidden() override;

 private:
  void EndHold();  // ends the counting without buying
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
