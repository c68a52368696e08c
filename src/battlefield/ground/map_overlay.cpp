// The developers' overlay of VisBattleMap.
#include <imgui.h>

#include "battle/core/battle_data.h"
#include "battle/groups/battle_group.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/map/map_helper.h"
#include "battle/setup/battle_troop.h"
#include "battlefield/ground/vis_battle_map.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "engine/device/input.h"
#include "engine/draw/camera.h"
#include "engine/draw/lines.h"

namespace battlefield {
namespace {

using battle::MapHelper;

std::string PointerInfo(const engine::Camera& camera) {
  const engine::Vec2 screen = engine::Input::Pointer();
  // A pointer that misses the ground, for instance above the horizon, is shown as the origin.
  const engine::Vec3 world = camera.ScreenToGround(screen).value_or(engine::Vec3(0));
  const battle::CellCoord cell = MapHelper::MapToCellCoord(MapHelper::WorldToMap(world));
  // Measured from the middle of the map: on one of 100 by 60, the world point (70, 40) becomes
  // (20, 10).
  const engine::Vec2 centred =
      engine::Vec2(world.x, world.z) - engine::Vec2(MapHelper::MapWidth() / 2, MapHelper::MapHeight() / 2);
  // The numbered arguments let world x and z serve two lines. The last value comes from the map's
  // range test alone.
  return fmt::format(
      "S Pos: {0:.0f}, {1:.0f}\nW Pos: {2:.1f}, 0, {3:.1f}\nM Pos: {2:.1f}, {3:.1f}\nM2 Pos: {4:.1f}, {5:.1f}\n"
      "Coord Pos: {6}, {7}\nPassable: {8}",
      screen.x, screen.y, world.x, world.z, centred.x, centred.y, cell.X, cell.Y, !MapHelper::IsOutOfMapRange(cell));
}

std::string MemberLines(const battle::BattleObjectParam& member) {
  return fmt::format("Unit HP {}\nUnit Dmg {}\nUnit Arm {}\nUnit MagDef {}\n", member.HitPoint, member.Damage.ToInt(),
                     member.Armor.ToInt(), member.MagicDef.ToInt());
}

std::string HeroLines(const battle::BattleHeroParam& hero, int soldiers) {
  // Arguments are matched by position alone, so a new line needs its value at the same place in
  // the list.
  return fmt::format(
      "{} {}\nLevel {}\nNum {}\nBreak {}\nStar {}\nHero HP {}\nHero Dmg {}\nHero Arm {}\nHero Mag {}\nHero MagDef {}\n"
      "Hero Cmd {}\nHero Int {}\nHero Str {}\nCritHit {:.2f}\nCritDmg {}\nArmPen {}\nMagPen {}\n",
      hero.RId, data::Loc::Str(data::HeroesCsvData::At(hero.RId).NameKey), hero.Level, soldiers, hero.BreakCount,
      hero.Stars, hero.HitPoint, hero.Damage.ToInt(), hero.Armor.ToInt(), hero.MagicDamage.ToInt(),
      hero.MagicDef.ToInt(), hero.Command, hero.Intelligence, hero.Strength, hero.CriticalHit.ToFloat(),
      hero.CriticalDamage, hero.ArmorPenetration.ToInt(), hero.MagicPenetration.ToInt());
}

std::string GroupInfo(const battle::BattleTroopParam& troop) {
  // A tower is settled first and shows no number of soldiers; a hero's group comes next, and the
  // rest show the level of their members, or 0 without any.
  if (troop.TowerParam) return fmt::format("Level {}\n", troop.TowerParam->Level) + MemberLines(*troop.TowerParam);
  const std::string members = troop.CharacterParam ? MemberLines(*troop.CharacterParam) : "";
  if (troop.HeroParam) return HeroLines(*troop.HeroParam, troop.CharacterNum) + "\n" + members;
  const int level = troop.CharacterParam ? troop.CharacterParam->Level : 0;
  return fmt::format("Level {}\nNum {}\n", level, troop.CharacterNum) + members;
}

// Eight boxes to a row, each with a line to its group.
void DrawGroupInfo(int place, const battle::BattleGroup& group, const engine::Camera& camera) {
  // Place 0 has its corner at (100, 10) and place 11 at (550, 410): 11 % 8 is 3, 11 / 8 is 1.
  const engine::Vec2 corner(place % 8 * 150 + 100, place / 8 * 400 + 10);
  // The line ends behind the middle of the box's upper edge. ImGui counts y from the top and the
  // camera from the bottom: at a height of 1080, y 10 becomes 1070.
  const engine::Vec3 end = camera.ScreenToWorld({corner.x + 75, camera.PictureSize().y - corner.y, 100});
  engine::Lines::Add(MapHelper::MapToWorld(group.MapPos()), end, {1, 0, 0, 1}, 0.1f);
  ImGui::SetNextWindowPos({corner.x, corner.y});
  ImGui::SetNextWindowSize({150, 400});
  // ImGui tells windows apart by their name, hence the place in it.
  ImGui::Begin(fmt::format("group {}", place).c_str(), nullptr, ImGuiWindowFlags_NoDecoration);
  const ImVec4 colour = group.Side == battle::Side::Player ? ImVec4(0.4f, 1, 0.4f, 1) : ImVec4(1, 0.4f, 0.4f, 1);
  // The text goes through "%s", since a percent sign in a hero's name would otherwise be read as a
  // format.
  ImGui::TextColored(colour, "%s", GroupInfo(group.Data()).c_str());
  ImGui::End();
}

}  // namespace

void VisBattleMap::DrawDebugInfo() {
  using battle::BattleData;
  const engine::Camera* camera = engine::Camera::Main();
  // Before the map is set up there are no sizes to compute with, so nothing at all is drawn.
  if (!camera || !MapHelper::IsInit()) return;
  ImGui::TextUnformatted(PointerInfo(*camera).c_str());
  ImGui::Text("Team1 Skill Point: %d", BattleData::Team1Data.SkillPoint);
  ImGui::Text("Team2 Skill Point: %d", BattleData::Team2Data.SkillPoint);
  ImGui::Text("Ai Add Skill Point Rate: %.2f", BattleData::Team2SkillPointAddRate.ToFloat());
  ImGui::TextUnformatted(ruleDescription.c_str());
  BattleGUIManager* const gui = BattleGUIManager::Find();
  if (gui && BattleData::BattleState == battle::EBattleState::Preparation && ImGui::Button("Change Hero"))
    gui->After(0, {gui, &BattleGUIManager::OpenChangeHeroMenu});  // not while a frame is drawn
  ImGui::Checkbox("Show Group Debug Info", &mShowsGroups);
  if (!mShowsGroups) return;
  // Enemies begin in the first row and the player's groups at the head of the second: his third
  // one gets place 10.
  int nextOwn = 8, nextEnemy = 0;
  for (const battle::BattleGroup* group : battle::BattleGroupManager::Find(battle::ETeamSide::All))
    DrawGroupInfo(group->Side == battle::Side::Player ? nextOwn++ : nextEnemy++, *group, *camera);
}

}  // namespace battlefield
