#include "features/battle/enemy_leader.h"

#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"

namespace features {

bool ShowEnemyLeader(int level, ui::WidgetItemInfo& icon, engine::Label& name, engine::Picture& portrait) {
  icon.Show(false);
  const auto* enemies = state::GameData::LevelEnemy(level);
  if (!enemies) return false;
  const auto leader = std::ranges::find_if(*enemies, &state::EnemyData::IsLeader);
  if (leader == enemies->end() || !data::HeroesCsvData::Data.contains(leader->Id)) return false;
  icon.SetHeroInfo(leader->Id, leader->Level, leader->Star, leader->Break, leader->Character);
  const data::HeroesRecord& hero = data::HeroesCsvData::At(leader->Id);
  name.text = data::Loc::Str(hero.NameKey);
  portrait.SetPath("Portrait/" + hero.UISpritePoseName);
  return true;
}

}  // namespace features
