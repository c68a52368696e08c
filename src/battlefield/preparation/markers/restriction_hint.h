// The badge over an enemy that tells whether the player's selected group counters it, or is countered by it.
#pragma once
#include "battle/groups/battle_group.h"
#include "battle/run/arrangement.h"
#include "engine/draw/sprite2d.h"
#include "engine/draw/text_mesh.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"

namespace battlefield {

using battle::Matchup;
using battle::MatchupOf;

// Shows the group's army type on the plate of its side: a blue disc or a red shield.
void ShowArmyType(const battle::BattleGroup& group, engine::Sprite2D& icon, engine::Sprite2D& plate);

// Shows who counters whom. A badge rises into this place, and further when it goes. Several may be fading at once.
class RestrictionHint : public engine::Component {
 public:
  engine::Template FIELD(badgeTemplate);

  void ShowHint(Matchup matchup);  // replaces the last badge; Even shows none
  void HideHint();

 private:
  engine::Ref<engine::Object> mBadge;
};

}  // namespace battlefield
