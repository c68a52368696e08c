/*
 * Picks the army type sprites for a group, and shows a badge that rises in, then rises on and
 * fades out. RestrictionHint holds only the current badge. HideHint lets go of it at once while
 * its last tween runs, so ShowHint can make the next one without waiting.
 */
#include "battlefield/preparation/markers/restriction_hint.h"

#include "battle/rules/battle_config.h"
#include "data/localisation.h"
#include "data/tables/texts_battle.h"
#include "engine/scene/tween.h"
#include "ui/items/icons.h"

namespace battlefield {

COMPONENT(battlefield::RestrictionHint, engine::Component)

namespace {

constexpr float HintSeconds = 0.4f;
constexpr float HintRise = 5;  // world units

// Moves and fades the badge from its present height and opacity, so that it can leave before it has arrived.
engine::Tween MoveBadge(engine::Object& badge, float height, float alpha) {
  const auto setAlpha = [&badge](float value) {
    badge.Get<engine::Sprite2D>()->colour.a = value;
    engine::TextMesh& caption = *badge.GetBelow<engine::TextMesh>();
    caption.colour.a = caption.outline.a = value;
  };
  // A badge that comes in starts transparent, and one that leaves starts from its present opacity:
  // hidden at 0.6, it fades from 0.6 to 0 without a jump.
  const float from = alpha > 0 ? 0 : badge.Get<engine::Sprite2D>()->colour.a;
  setAlpha(from);
  // Stops the entry that may still be running, which would pull against the new movement.
  engine::Tweens::Kill(&badge);
  engine::MoveYTo(badge, height, HintSeconds);
  return engine::CountTo(&badge, from, alpha, HintSeconds, setAlpha);
}

}  // namespace

void ShowArmyType(const battle::BattleGroup& group, engine::Sprite2D& icon, engine::Sprite2D& plate) {
  using battle::BattleConfig;
  const bool isOwn = group.Side == battle::Side::Player;
  plate.name = isOwn ? "GroupPlateOwn" : "GroupPlateEnemy";
  icon.name = ui::UIHelper::GetArmyTypeSpriteIcon(group.ArmyType);
  // The test has to precede the suffix, after which the name would no longer be empty.
  if (icon.name.empty())
    icon.name = "GroupTower";  // only towers have no army type
  else
    icon.name += isOwn ? BattleConfig::Team1ArmyTypeIconSuffixName : BattleConfig::Team2ArmyTypeIconSuffixName;
}

void RestrictionHint::ShowHint(Matchup matchup) {
  // Removing the old badge first also covers Even, which returns with none left.
  HideHint();
  if (matchup == Matchup::Even) return;
  const bool counters = matchup == Matchup::Counters;
  mBadge = &badgeTemplate.Make(&GetObject());
  mBadge->name = counters ? "hintCounters" : "hintCountered";
  mBadge->Get<engine::Sprite2D>()->name = counters ? "TXT_ke" : "TXT_beike";
  mBadge->GetBelow<engine::TextMesh>()->text =
      data::Loc::Str(counters ? data::ERId::LOC_BATTLE_HINT_COUNTERS : data::ERId::LOC_BATTLE_HINT_COUNTERED);
  mBadge->SetPosition({0, -HintRise, 0});
  MoveBadge(*mBadge, 0, 1);
}

void RestrictionHint::HideHint() {
  if (!mBadge) return;
  // The target counts from the present height: a badge at 0 goes to 5, and one caught at -2 goes
  // to 3.
  MoveBadge(*mBadge, mBadge->Position().y + HintRise, 0);
  // The delay equals the tween's length, so the badge lives until it has faded.
  mBadge->Destroy(HintSeconds);
  mBadge = nullptr;
}

}  // namespace battlefield
