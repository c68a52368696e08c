/*
 * Draws one level's spot on the map and the pointer that can close in on it. SetInfo stores the
 * level id and comes before UpdateInfo, which works out the look, the stars and the hints from the
 * current state at each call, so it can be repeated after any change.
 */
#include "features/worldmap/map/level_node.h"

#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "features/worldmap/map/map_rules.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"
#include "ui/items/icons.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetLevelNodePointFx, engine::Component)
COMPONENT(features::WidgetLevelNode, engine::Component)

void WidgetLevelNodePointFx::Play() {
  constexpr int CloseIn = 160, Bob = 161;
  Show(true);
  playTweenFx02->Show(false);
  playTweenFx01->Play(CloseIn);
  // The second tween waits for the first to end. The handler is registered for one finish only,
  // and each Play registers it again.
  playTweenFx01->finished.Once(this, [this] {
    playTweenFx02->Show(true);
    playTweenFx02->Play(Bob);
  });
}

void WidgetLevelNode::SetInfo(int levelId) {
  LevelId = levelId;
  button->GetObject().name = fmt::format("level_{}", levelId);  // for scripts
  labelNumber->text = std::to_string(levelId % 100);
}

void WidgetLevelNode::UpdateInfo(bool marker) {
  const auto level = GameData::Level(LevelId);
  const bool passed = GameData::IsPassLevel(LevelId);
  // A level without data counts as having 0 stars and still gets a look; it cannot carry the
  // marker.
  const NodeLook look = LookOfLevel(LevelId, level ? level->Star : 0);
  sprite->name = look.spot;
  qmark->name = look.mark;
  button->SetEnabled(look.tappable);
  starRow->SetActive(look.stars > 0);
  for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(int(i) < look.stars);

  point->SetActive(marker && level && !passed);
  spritePlayerHead->name = ui::UIHelper::GetPlayerHead(GameData::GetPlayerHead());

  // The hints tell what a first victory unlocks, so a passed level is given 0, which hides them.
  // The feature value is itself the id of the text to show.
  ShowNewHero(passed ? 0 : HeroUnlockedBy(LevelId));
  const int feature = passed ? 0 : FeatureUnlockedBy(LevelId);
  tipUnlockFeatureDes->SetActive(feature != 0);
  if (feature != 0) labelUnlockFeature->text = Loc::Str(feature);
}

void WidgetLevelNode::ShowNewHero(int hero) {
  tipNewHero->SetActive(hero != 0);
  // Without a hero there is nothing to look up in the table, and the hidden tip keeps its old
  // content.
  if (hero == 0) return;
  const bool rankS = data::HeroesCsvData::Rank(hero) == "S";
  spriteNewHeroIcon->name = data::HeroesCsvData::UISpriteIconName(hero);
  labelUnlockNewHeroDes->text = Loc::Str(rankS ? LOC_MAPLEVELPOINT_NEW_S_HERO : LOC_MAPLEVELPOINT_NEW_HERO);
  spriteHeroRank->name = ui::UIHelper::GetHeroRankSmallIconLeft(hero);
  spriteHeroRank->Show(rankS);
}

}  // namespace features
