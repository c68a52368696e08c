#include "features/home/rules/gates.h"

#include "data/localisation.h"
#include "data/tables/Feature.h"
#include "data/tables/PlayModeAttackOn.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

namespace {
struct GateRow {
  int feature;
  bool (*isOpen)();
};
// In the order of Gate.
constexpr GateRow Gates[] = {{FEATURE_UNLOCK_TROOPS, GameData::IsTroopsChallengeUnlocked},
                             {FEATURE_UNLOCK_CORPS, GameData::IsCorpsChallengeUnlocked},
                             {FEATURE_UNLOCK_CRUSADE, GameData::IsCrusadeChallengeUnlocked},
                             {FEATURE_UNLOCK_ARENA, GameData::IsArenaUnlocked},
                             {FEATURE_UNLOCK_SHOP, GameData::IsShopUnlocked},
                             {FEATURE_UNLOCK_DAILYQUEST, GameData::IsDailyQuestUnlocked},
                             {FEATURE_UNLOCK_EQUIPMENT, GameData::IsEquipmentUnlocked},
                             {FEATURE_UNLOCK_GUILD, GameData::IsGuildUnlocked}};
}  // namespace

bool IsOpen(Gate gate) { return Gates[int(gate)].isOpen(); }

int LevelOf(Gate gate) {
  const auto& row = data::FeatureCsvData::At(Gates[int(gate)].feature);
  return gate == Gate::Troops ? data::PlayModeAttackOnCsvData::At(row.IdParam).KnightLevelRequired.at(0) : row.Param;
}

bool Passes(Gate gate) {
  if (IsOpen(gate)) return true;
  ViewManager::RedMessage(Loc::Str(data::FeatureCsvData::DescKey(Gates[int(gate)].feature), LevelOf(gate)));
  return false;
}

}  // namespace features
