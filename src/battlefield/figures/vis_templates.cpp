/*
 * Builds the template path of a view from a folder and the PrefabName in a table row.
 */
#include "battlefield/figures/vis_templates.h"

#include "battle/core/battle_object.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Towers.h"

namespace battlefield {

std::string TemplateOfUnit(int rid) {
  // Ids up to 99 are rows of Characters, 100 to 999 of Heroes, and from 1000 of Boss, where the
  // boss's type names the prefab.
  constexpr int FirstHero = 100, FirstBoss = 1000;
  if (rid < FirstHero) return "Characters/" + data::CharactersCsvData::At(rid).PrefabName;
  if (rid < FirstBoss) return "Heroes/" + data::HeroesCsvData::At(rid).PrefabName;
  return "Characters/" + data::BossTypeCsvData::At(data::BossCsvData::At(rid).BossType).PrefabName;
}

std::string TemplateOfTower(int rid) { return "Towers/" + data::TowersCsvData::At(rid).PrefabName; }

std::string TemplateOf(const battle::BattleObject& object) {
  // The kind is asked first, because the number alone does not tell a tower from a unit.
  return object.IsTower() ? TemplateOfTower(object.RID) : TemplateOfUnit(object.RID);
}

}  // namespace battlefield
