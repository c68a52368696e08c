// Which class a record id becomes.
#include <fmt/format.h>

#include <stdexcept>

#include "battle/bosses/kinds/desert_wolf.h"
#include "battle/bosses/kinds/dragon.h"
#include "battle/bosses/kinds/ice_bear.h"
#include "battle/bosses/kinds/minotaur.h"
#include "battle/units/hero.h"
#include "battle/units/special_units.h"
#include "battle/units/unit_helper.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"

namespace battle {
namespace {

// A character without a case here is no error: it becomes a plain Character. A new special class
// therefore needs its own case, or its units silently lack their special behaviour.
Unit* CreateCharacter(int rid) {
  using namespace data::ERId;
  switch (rid) {
    case CHARA_STEAM_TANK:
      return Make<SteamTank>(rid);
    case CHARA_ILLUSION_BLUE:
      // Both illusions share a class and differ in the damage type passed in.
      return Make<Illusion>(rid, EDamageType::Physical);
    case CHARA_ILLUSION_RED:
      return Make<Illusion>(rid, EDamageType::Magical);
    case CHARA_3D_SORCERY_NECROMANCE:
    case CHARA_3D_DARK_NECROMANCE:
      return Make<Necromance>(rid);
    case CHARA_3D_HUGE_STONE:
    case CHARA_3D_STONE_MONSTER:
      return Make<HugeStone>(rid);
    case CHARA_3D_SOUL_HUNTER:
      return Make<SoulHunter>(rid);
    default:
      return Make<Character>(rid);
  }
}

Unit* CreateBoss(int rid) {
  using namespace data::ERId;
  // Chosen by the record's BossType and not by its rid, so several boss records can share a class.
  switch (data::BossCsvData::BossType(rid)) {
    case BOSS_TYPE_ASTAROTH:
    case BOSS_TYPE_DRAGON:
      return Make<Dragon>(rid);
    case BOSS_TYPE_ICE_BEAR:
    case BOSS_TYPE_ICE_BEAR_SON:
      return Make<IceBear>(rid);
    case BOSS_TYPE_DESERT_WOLF:
      return Make<DesertWolf>(rid);
    case BOSS_TYPE_MINOTAUR:
      return Make<Minotaur>(rid);
    default:
      // Unlike CreateCharacter, there is no general class to fall back on: a boss type without a
      // case throws even though the Boss table holds the rid.
      throw std::runtime_error(fmt::format("Can not create boss by rid {}", rid));
  }
}

}  // namespace

Unit* UnitHelper::CreateInstance(int rid) {
  // The first table that holds the rid decides the class, so an id must not stand in two of them.
  if (data::CharactersCsvData::RecordIdValue.contains(rid)) return CreateCharacter(rid);
  if (data::BossCsvData::RecordIdValue.contains(rid)) return CreateBoss(rid);
  if (data::HeroesCsvData::RecordIdValue.contains(rid)) return Make<Hero>(rid);
  throw std::runtime_error(fmt::format("Can not create unit by rid {}", rid));
}

}  // namespace battle
