/*
 * Carries out console commands on the running battle: drawing shapes, damaging groups, making
 * units, playing effects and trying out the automatic arrangement. Commands that depend on a
 * battle or on sensible values check these first and throw before anything is changed, then leave
 * the work to the battle's own managers. The drawing commands share DrawOutline, which lends them
 * the global debug switch for one shape. The map panel is a component of the battle map, added
 * when it is first displayed and afterwards only switched on and off.
 */
#include "tools/console/battle_commands.h"

#include <imgui.h>

#include "battle/core/battle_object_manager.h"
#include "battle/core/damage_source.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/debug_draw.h"
#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/rules/battle_gizmo_config.h"
#include "battle/run/arrangement.h"
#include "battle/run/battle_run.h"
#include "battle/setup/map_data.h"
#include "battle/units/character.h"
#include "battle/units/hero.h"
#include "battlefield/effects/effects_manager.h"
#include "battlefield/ground/vis_battle_map.h"
#include "tools/console/command_values.h"
#include "tools/console/dev_panel.h"
#include "tools/playground/panel_rows.h"

namespace tools {
namespace {

using battle::BattleGroupManager;
using battle::DebugDraw;
using battle::ETeamSide;
using battle::MapHelper;

void RequireBattle() {
  if (!battle::BattleRun::IsInit()) throw VellCommandException("There is no battle");
}

// While the switch is on the simulation draws its own outlines too, so it is on for one shape only.
template <class F>
void DrawOutline(F draw) {
  RequireBattle();
  // Switched on only after the check for a battle, so a refused command leaves it alone. The
  // former value comes back afterwards, not simply false, which keeps the outlines on for someone
  // who already had them on.
  const bool before = std::exchange(DebugDraw::enabled, true);
  draw();
  DebugDraw::enabled = before;
}

template <class Kind>
void DamageMembers(int groupId) {
  constexpr int Points = 9999;
  const battle::BattleGroup* group = BattleGroupManager::Find(groupId);
  if (!group) return;
  // The loop walks a copy of the list, so a member that leaves the group because of the damage
  // cannot invalidate the iteration. The cast serves as a filter: it gives null for members of
  // another kind, and they are passed over.
  for (battle::BattleObject* member : std::vector(group->MemberList()))
    if (dynamic_cast<Kind*>(member)) member->MadeDamage(battle::DebugDamageSource(), Points, true, true);
}

// Both ways of making a unit call this first, so a refused command makes nothing. ReadText also
// accepts "none" and "all" as a side, but a unit must belong to one of the two teams.
void RequirePlaceAndSide(core::FVector2 mapPos, ETeamSide side) {
  RequireBattle();
  if (side != ETeamSide::Team1 && side != ETeamSide::Team2) throw VellCommandException("The side is Team1 or Team2");
  if (MapHelper::IsOutOfMapRange(MapHelper::MapToCellCoord(mapPos))) throw VellCommandException("That is off the map");
}

int IdOfNew(const battle::Unit* unit) {
  // By now the manager has been called, so this is not a VellCommandException, which promises that
  // nothing has happened.
  if (!unit) throw std::runtime_error("No unit was made");
  return unit->Id;
}

class MapDebugInfo : public DevPanel {
  void Draw() override {
    ImGui::SetNextWindowPos({8, 8}, ImGuiCond_Appearing);
    // The window grows with its rows up to the height of the display less 16, which leaves 8 free
    // above and below: on a display 1080 high it stops at 1064.
    ImGui::SetNextWindowSizeConstraints({0, 0}, {FLT_MAX, ImGui::GetIO().DisplaySize.y - 16});
    // The console that has opened it keeps the keyboard.
    if (ImGui::Begin("Map", nullptr, ImGuiWindowFlags_AlwaysAutoResize | ImGuiWindowFlags_NoFocusOnAppearing)) {
      Get<battlefield::VisBattleMap>()->DrawDebugInfo();
      GizmoRows();
    }
    // ImGui wants End after every Begin, even one that returned false for a collapsed window, so
    // it stands outside the condition.
    ImGui::End();
  }
};

}  // namespace

void DebugController::RemoveUnits(int groupId) { DamageMembers<battle::Character>(groupId); }
void DebugController::RemoveHero(int groupId) { DamageMembers<battle::Hero>(groupId); }

void BattleCommands::DrawSector(const core::Sector& sector, battle::Tint color, float duration) {
  DrawOutline([&] { DebugDraw::DrawSector(sector, color, duration); });
}

void BattleCommands::DrawLine(FVector2 start, FVector2 end, battle::Tint color, float duration) {
  DrawOutline([&] { DebugDraw::DrawLine(start, end, color, duration); });
}

void BattleCommands::DrawCell(battle::CellCoord coord, battle::Tint color, float duration) {
  DrawOutline([&] { DebugDraw::DrawCell(coord, color, duration); });
}

void BattleCommands::DrawCheckAutoAssinginBox(int groupId) {
  // The cast gives null both for an unknown id and for a group of another class, so the two cases
  // end in the same message.
  const auto* group = dynamic_cast<const battle::UnitGroup*>(BattleGroupManager::Find(groupId));
  if (!group) throw VellCommandException(fmt::format("There is no group {}", groupId));
  DrawSector(group->FOV, {1, 0, 0}, 10);
}

int BattleCommands::CreateUnitLater(int rid, FVector2 mapPos, FVector2 direction, ETeamSide side) {
  RequirePlaceAndSide(mapPos, side);
  return IdOfNew(battle::BattleObjectManager::CreateUnitLater(rid, mapPos, direction, side));
}

int BattleCommands::CreateUnit(int rid, FVector2 mapPos, FVector2 direction, ETeamSide side) {
  RequirePlaceAndSide(mapPos, side);
  return IdOfNew(battle::BattleObjectManager::CreateUnit(rid, mapPos, direction, side));
}

void BattleCommands::PlayEffect(int recordId, FVector2 mapPos, float delay) {
  // The missing effects manager is itself taken as the sign that there is no battle, so
  // RequireBattle is not needed.
  auto* effects = battlefield::EffectsManager::Find();
  if (!effects) throw VellCommandException("There is no battle");
  effects->Play({.rid = recordId, .mapPos = mapPos, .delay = delay});
}

std::string BattleCommands::GetAutoAssiginScoreForPlayer(const std::vector<int>& troopsId) {
  RequireBattle();
  // Grows in step with `troops`, because a placement names its troop only by index: if heroes 12
  // and 15 were taken in that order, troop 1 is printed as 15. Anything that skips a group must
  // skip it for both lists.
  std::vector<int> ids;
  std::vector<battle::ArrangedTroop> troops;
  for (const battle::BattleGroup* group : BattleGroupManager::Find(battle::Side::Player)) {
    const auto& hero = group->Data().HeroParam;
    if (!hero || !std::ranges::count(troopsId, hero->DId)) continue;
    ids.push_back(hero->DId);
    troops.push_back(battle::ArrangedTroop::Of(dynamic_cast<const battle::UnitGroup&>(*group)));
  }
  std::string lines;
  for (const battle::Placement& place :
       battle::ArrangeTroops(battle::BattleRun::Data().battlePrepareGrid, MapHelper::MapWidth(), troops,
                             battle::OpposingTroop::OnField(), [] { return false; }))
    lines += fmt::format("troop {}: cell {}, score {}\n", ids.at(size_t(place.troop)), place.cell, place.score);
  return lines;
}

void BattleCommands::UpdateConfigParameter() {
  battle::BattleConfig::Init();
  battle::BoidConfig::Init();
  battle::BattleGizmoConfig::Init();
}

void BattleCommands::DisplayMapDebugInfo(battlefield::VisBattleMap& map) {
  // Keeps the map to one panel. A second would open the same ImGui window "Map" and add its rows
  // to it again.
  if (!map.Get<MapDebugInfo>()) map.GetObject().Add<MapDebugInfo>();
  map.Get<MapDebugInfo>()->SetEnabled(true);
}

void BattleCommands::HideMapDebugInfo(battlefield::VisBattleMap& map) {
  if (auto* panel = map.Get<MapDebugInfo>()) panel->SetEnabled(false);
}

}  // namespace tools
