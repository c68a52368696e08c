/*
 * Keeps which troop of each side stands in which slot, and picks the player's fighters and their
 * places. Placement maps a slot to a troop id, so finding a troop's slot is a search. For the
 * player, slot ids double as cell numbers of the preparation grid. AutoChooseFightingHero() only
 * returns ids; AutoAssiginSlot() takes a list of ids and fills the placement. It scores cells by
 * the enemy's slots, so those must be in place first.
 */
#include "battle/setup/map_data.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "battle/map/map_settings.h"
#include "battle/rules/jamming_rule.h"
#include "engine/base/log.h"
#include "state/heroes/hero_data.h"

namespace battle {
namespace {

constexpr int GridRows = MapSettings::PrepareGridNumY;

// How well each cell of the preparation grid suits a kind of troop.
using CellScores = std::array<int, MapSettings::PrepareGridCells>;

CellScores ScoresByColumn(const std::array<int, MapSettings::PrepareGridNumX>& columns) {
  CellScores scores;
  // Cells are numbered column by column. With 5 rows, cell 22 would be in column 22 / 5 = 4 and
  // row 22 % 5 = 2.
  for (std::size_t cell = 0; cell < scores.size(); ++cell) scores[cell] = columns[cell / GridRows];
  return scores;
}

void FavourRow(CellScores& scores, int row) {
  for (std::size_t cell = row; cell < scores.size(); cell += GridRows) ++scores[cell];
}

// The row of the grid that a position is level with, or the nearest.
int RowAt(FVector2 position, int mapHeight) {
  // The grid is centred on the map's height. With 5 rows of 10 on a height of 70 the lower edge
  // would be at 10, so Y 34 gives row 2, and Y 80 is clamped to row 4.
  const int lowerEdge = (mapHeight - GridRows * MapSettings::PrepareGridLen) / 2;
  return std::clamp((position.Y.ToInt() - lowerEdge) / MapSettings::PrepareGridLen, 0, GridRows - 1);
}

template <class Map>
auto ValuesOf(const Map& map) {
  std::vector<typename Map::mapped_type> values;
  for (const auto& [key, value] : map) values.push_back(value);
  return values;
}

}  // namespace

const MapData::Team& MapData::TeamOf(ETeamSide side) const {
  if (side == ETeamSide::Team1) return mTeam1;
  if (side == ETeamSide::Team2) return mTeam2;
  throw std::runtime_error("can not handle side");
}

// The cast gives back only the write access that the caller has, as this overload is for objects
// that aren't const.
MapData::Team& MapData::TeamOf(ETeamSide side) { return const_cast<Team&>(std::as_const(*this).TeamOf(side)); }

void MapData::Clear() {
  mTeam1 = {};
  mTeam2 = {};
  EnemyHeroCastSkillWeight.clear();
  SkillTrees.clear();
  Width = Height = MaxBattleHero = 0;
  BossBattle = false;
  battlePrepareGrid.Clear();
}

// try_emplace() leaves a taken slot as it is. Neither the slot nor the troop is looked up here; an
// unknown one shows later, when GetSlot() or GetTroopData() throws.
void MapData::AddTroopInSlot(int id, int slotId, ETeamSide side) {
  if (!TeamOf(side).placement.try_emplace(slotId, id).second)
    throw std::runtime_error(fmt::format("Slot {} of {} is taken", slotId, NameOf(side)));
}

void MapData::RemoveTroopInSlot(int id, ETeamSide side) {
  if (!ContansTroopInSlot(id, side)) throw std::runtime_error(fmt::format("can not find team id {}", id));
  TeamOf(side).placement.erase(GetBattleSlotId(id, side));
}

int MapData::GetEmptySlotIndex(ETeamSide side) const {
  const Team& team = TeamOf(side);
  for (const auto& [slotId, slot] : team.slots) {
    if (!team.placement.contains(slotId)) return slotId;
  }
  return -1;
}

int MapData::GetBattleSlotId(int id, ETeamSide side) const {
  for (const auto& [slotId, troopId] : TeamOf(side).placement) {
    if (troopId == id) return slotId;
  }
  return -1;
}

int MapData::GetTroopDataIdBySlotId(int slotId, ETeamSide side) const {
  const auto& placement = TeamOf(side).placement;
  // 0 stands for an empty slot here, not -1, so no troop may have the id 0.
  return placement.contains(slotId) ? placement.at(slotId) : 0;
}

const BattleMapSlot& MapData::GetSlot(int slotId, ETeamSide side) const {
  const auto& slots = TeamOf(side).slots;
  if (!slots.contains(slotId)) throw std::runtime_error(fmt::format("{} has no slot {}", NameOf(side), slotId));
  return slots.at(slotId);
}

const BattleMapSlot* MapData::GetBattleSlot(const BattleTroopData& troop, ETeamSide side) const {
  const int slotId = GetBattleSlotId(troop.Id, side);
  // Null means that the troop isn't placed. The pointer leads into the side's slots and must not
  // be used after Clear().
  return slotId < 0 ? nullptr : &GetSlot(slotId, side);
}

std::vector<BattleMapSlot> MapData::GetSlots(ETeamSide side) const { return ValuesOf(TeamOf(side).slots); }

const BattleTroopData& MapData::GetTroopData(int id, ETeamSide side) const {
  const auto& troops = TeamOf(side).troops;
  if (!troops.contains(id)) throw std::runtime_error(fmt::format("{} has no troop {}", NameOf(side), id));
  return troops.at(id);
}

std::vector<BattleTroopData> MapData::GetTroopData(ETeamSide side) const { return ValuesOf(TeamOf(side).troops); }

std::vector<BattleTroopData> MapData::GetTroopDataOnSlot(ETeamSide side) const {
  std::vector<BattleTroopData> troops;
  for (const auto& [slotId, id] : TeamOf(side).placement) troops.push_back(GetTroopData(id, side));
  return troops;
}

void MapData::UpdateMaxPlayerHeroNumberInBattle(int value) {
  const auto* const rule = JammingRuleManager::Find<BattleLimitGroupNumberJammingRule>();
  MaxBattleHero = rule ? rule->MaxGroupNum : value;
}

std::vector<int> MapData::AutoChooseFightingHero(std::span<const int> current, int maxHeroNum, bool autoFill,
                                                 int minHeroLevel, bool applyGroupDead) const {
  const auto levelOf = [&](int id) {
    const auto& hero = GetTroopData(id, Side::Player).Param.HeroParam;
    return hero ? hero->Level : 0;
  };
  const auto* const armyLimit = JammingRuleManager::Find<BattleLimitArmyTypeJammingRule>(Side::Player);
  std::vector<int> others;
  for (const auto& [id, troop] : mTeam1.troops) {
    const bool isBarred = armyLimit && !SharesBit(troop.Param.ArmyType, armyLimit->AllowedArmyType);
    const bool isDead = applyGroupDead && troop.Param.IsTroopDead;
    if (!isBarred && !isDead && levelOf(id) >= minHeroLevel) others.push_back(id);
  }

  std::vector<int> chosen;
  for (const int id : current) {
    // Taking each id out of `others` drops those who may not fight, counts a repeated id once and
    // keeps the fill below from adding it again.
    if (std::erase(others, id) > 0) chosen.push_back(id);
  }
  // The given order is kept unless some must go. With room for 2, levels 10, 30 and 20 become 30
  // and 20; with room for 3 they stay as they are.
  if (std::ssize(chosen) > maxHeroNum) std::ranges::stable_sort(chosen, std::greater(), levelOf);
  if (autoFill) {
    std::ranges::stable_sort(others, std::greater(), levelOf);
    chosen.insert(chosen.end(), others.begin(), others.end());
  }
  if (std::ssize(chosen) > maxHeroNum) chosen.resize(std::max(maxHeroNum, 0));
  return chosen;
}

bool MapData::IsFreeCell(int cell) const { return mTeam1.slots.contains(cell) && !mTeam1.placement.contains(cell); }

void MapData::AutoAssiginSlot(std::span<const int> troopIds, const Lineup& remembered) {
  const auto lastCellOf = [&](int id) {
    const auto entry = std::ranges::find(remembered, id, &state::FightHeroData::Id);
    return entry == remembered.end() ? -1 : entry->Pos;
  };
  // A line-up that this map has no room for is given up as a whole.
  const bool keepsLineup = std::ranges::all_of(
      troopIds, [&](int id) { return lastCellOf(id) < 0 || mTeam1.slots.contains(lastCellOf(id)); });
  const auto cellFor = [&](int id, const CellScores& scores) {
    // A remembered cell that is already taken falls through to the scores, as does the -1 of a
    // troop without one. Ties there go to the lowest cell.
    if (keepsLineup && IsFreeCell(lastCellOf(id))) return lastCellOf(id);
    int best = -1;
    for (int cell = 0; cell < std::ssize(scores); ++cell) {
      if (IsFreeCell(cell) && (best < 0 || scores[cell] > scores[best])) best = cell;
    }
    return best;
  };

  // Melee troops face the enemy's rows in the front column, and ranged ones line up behind them.
  CellScores melee = ScoresByColumn({0, 10, 20, 30, 140, 130, 120});
  // Columns are at least 10 apart and FavourRow() adds 1 at a time, so up to nine favours only
  // decide within a column. The first four columns are a last resort for both kinds.
  CellScores ranged = ScoresByColumn({0, 10, 20, 30, 140, 150, 160});
  for (const auto& [slotId, slot] : mTeam2.slots) FavourRow(melee, RowAt(slot.StartPosition, Height));
  // Melee troops go first because each one placed raises its row for the ranged. One in row 2
  // makes row 2 of the last column listed worth 161, against 160 for the cells beside it.
  for (const bool isRanged : {false, true}) {
    for (const int id : troopIds) {
      if (GetTroopData(id, Side::Player).Param.IsRanged != isRanged) continue;
      const int cell = cellFor(id, isRanged ? ranged : melee);
      if (cell < 0) {
        engine::Log::Warning("No cell is left for troop {}", id);
        continue;
      }
      AddTroopInSlot(id, cell, Side::Player);
      if (!isRanged) FavourRow(ranged, cell % GridRows);
    }
  }
}

}  // namespace battle
