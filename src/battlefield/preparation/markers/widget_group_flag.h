// A banner with the army type that floats over a troop, and bobs in step while the troop marches.
#pragma once
#include <vector>

#include "battle/groups/unit_group.h"
#include "battlefield/figures/glide.h"
#include "battlefield/flow/battle_part.h"
#include "battlefield/preparation/markers/restriction_hint.h"
#include "engine/scene/tween.h"

namespace battlefield {

class WidgetGroupFlag : public engine::Component {
 public:
  PART(engine::Sprite2D, armyTypeSprite, plate, line);
  PART(RestrictionHint, resistanceRoot);
  OPTIONAL_PART(engine::Object, level);  // visible in the preparation only

  void Init(const battle::UnitGroup& group);
  const battle::UnitGroup& Group() const { return *mGroup; }
  void Deinit();  // the flag shrinks, and is destroyed

  void Show(bool animation);
  void Hide(bool animation);
  void StartFloating() { mIsBumpy = true; }
  void EndFloating() { mIsBumpy = false; }
  void OnSelect();
  void ShowResistanceHint(const battle::UnitGroup& selected);
  void HideRestrictionHint() { resistanceRoot->HideHint(); }

  void UpdatePosition();  // its owner calls this once a battle step
  void LateUpdate() override;

 private:
  engine::Tween& Animate(engine::Tween tween);  // replaces the last animation

  const battle::UnitGroup* mGroup = nullptr;
  engine::Vec2 mMapPos{0};  // trails the group's centre
  float mRestHeight = 0, mBob = 0, mBobHeight = 0;
  float mBobClock = 0, mBobRate = 0;  // seconds, and radians a second
  bool mIsBumpy = false;
  Glide mPlaceGlide, mIconGlide;
  engine::Tween mAnimation;
};

// Gives a flag to each troop without a hero; for others the hero's bar shows the army type. When the troop meets its
// enemy, its flag is removed, to leave the fight in view.
class GroupFlags : public engine::Component, public BattlePart {
 public:
  engine::Template FIELD(flagTemplate);

  void OnStartBattle() override;
  void OnStepped(int steps) override;
  void OnEndBattle(battle::EBattleOutcome) override { Clear(); }
  void OnDeinitBattle() override { Clear(); }

 private:
  void Clear();

  std::vector<engine::Ref<WidgetGroupFlag>> mFlags;
};

}  // namespace battlefield
