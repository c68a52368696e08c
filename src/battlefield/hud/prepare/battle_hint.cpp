/*
 * Shows a speech bubble beside one of the player's groups during preparation and keeps it off the
 * other things on the screen. Init() picks a text and a speaker; LateUpdate() then decides in each
 * frame whether the bubble shows, and Settle() places it. The bubble is remembered as mWay, the
 * offset from the speaker to its middle, so it follows the speaker without a new search.
 * FindRoom() searches again only when that offset no longer serves, and PointAt() then turns the
 * tail to the speaker. Places are compared as rectangles in interface units.
 */
#include "battlefield/hud/prepare/battle_hint.h"

#include <algorithm>

#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/setup/map_data.h"
#include "battle/units/hero.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/over_head.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "battlefield/tutorial/battle_tutorial.h"
#include "data/localisation.h"
#include "data/tables/BattleHint.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/widgets/interface.h"

COMPONENT(battlefield::WidgetBattleHint, engine::Component)

namespace battlefield {

using engine::Interface;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

constexpr float ShownSeconds = 8;

namespace {

// Returns the group of the first of these heroes who is on the field, or else the first group that has a hero.
const battle::UnitGroup* FindSpeaker(const std::vector<int>& preferred) {
  std::vector<battle::UnitGroup*> groups = battle::BattleGroupManager::FindUnitGroup(battle::Side::Player);
  std::erase_if(groups, [](const battle::UnitGroup* group) { return !group->Hero; });
  // The outer loop runs over the preferred heroes, so their order decides and not the order of the
  // groups on the field.
  for (const int hero : preferred)
    for (const battle::UnitGroup* group : groups)
      if (group->Hero->RID == hero) return group;
  return groups.empty() ? nullptr : groups.front();
}

Rect Around(Vec2 middle, Vec2 size) {
  return {middle.x - size.x / 2, middle.y - size.y / 2, middle.x + size.x / 2, middle.y + size.y / 2};
}

float SharedArea(const Rect& a, const Rect& b) {
  const Rect shared = engine::Overlap(a, b);
  // Rectangles that lie apart can overlap by a negative width and height. Without the bounds, two
  // negatives would multiply to a positive area.
  return std::max(shared.Width(), 0.0f) * std::max(shared.Height(), 0.0f);
}

// Returns what a group on that part of the map covers on the interface, with its flag at the far corner.
Rect PlaceOfGroup(const engine::Camera& camera, Vec2 low, Vec2 high) {
  constexpr float FigureHeight = 6, FlagHeight = 10, FlagWidth = 5;  // world units
  const engine::Quat view = camera.GetObject().WorldRotation();
  const Vec3 pole(low.x, 0, low.y);
  // The flag stands upright facing the camera, so two opposite corners give its extent. With the
  // eight corners of the box around the figures there are ten points, so `bounds` is set by the
  // end.
  std::vector<Vec3> places{pole + view * Vec3(-FlagWidth / 2, FlagHeight, 0), pole + view * Vec3(FlagWidth / 2, 0, 0)};
  for (const float height : {0.0f, FigureHeight})
    for (const float x : {low.x, high.x})
      for (const float z : {low.y, high.y}) places.emplace_back(x, height, z);
  std::optional<Rect> bounds;
  for (const Vec3 place : places) {
    const Vec2 seen = OnInterface(camera, place);
    const Rect point{seen.x, seen.y, seen.x, seen.y};
    bounds = bounds ? bounds->Joined(point) : point;
  }
  return *bounds;
}

// What the bubble must keep clear of: the player's groups and the controls. The enemy it covers only for want of room.
struct Taken {
  std::vector<Rect> own, enemies;

  // Rectangles that merely touch share no area and do not count as covered.
  bool Covers(const Rect& bubble) const {
    return std::ranges::any_of(own, [&](const Rect& place) { return SharedArea(place, bubble) > 0; });
  }
  float Crowd(const Rect& bubble) const {
    float area = 0;
    for (const Rect& place : enemies) area += SharedArea(place, bubble);
    return area;
  }
};

Rect PlaceOfCell(const engine::Camera& camera, const BattlePrepareManager::Cell& cell) {
  constexpr float HalfCell = 6.5f;  // map units, without the rim
  // Each cell counts as a square of 13 by 13 map units, however large the group on it is.
  const Vec2 middle = core::FVector2::ToVector2(cell.range.CenterPosition());
  return PlaceOfGroup(camera, middle - HalfCell, middle + HalfCell);
}

Taken FindTaken(const engine::Camera& camera) {
  Taken taken;
  // The speaker's own cell is among these, so a place found by FindRoom() does not cover the
  // speaker either.
  for (const auto& cell : battle::BattleRun::Data().battlePrepareGrid.Cells)
    if (cell.group) taken.own.push_back(PlaceOfCell(camera, cell));
  for (battle::BattleGroup* group : battle::BattleGroupManager::Find(battle::Side::Ai)) {
    const battle::PrepareGroup ground(*group);
    taken.enemies.push_back(PlaceOfGroup(camera, core::FVector2::ToVector2(ground.BoundingBottomLeft()),
                                         core::FVector2::ToVector2(ground.BoundingTopRight())));
  }
  engine::Object& controls = BattleGUIManager::Instance().battlePrepareHud->controls->GetObject();
  // Hidden controls take no room. The others are measured against the interface's root.
  for (const auto& control : controls.Children())
    if (control->Active()) taken.own.push_back(engine::BoundsBelow(*control, &Interface::Root()->GetObject()));
  return taken;
}

// The distance to the nearest point of the rectangle, 0 for a point inside it.
float Away(Vec2 point, const Rect& rect) {
  return glm::distance(point, glm::clamp(point, Vec2(rect.left, rect.bottom), Vec2(rect.right, rect.top)));
}

// Returns the middle of the free place that is nearest to the speaker.
std::optional<Vec2> FindRoom(const Taken& taken, Vec2 speaker, Vec2 size) {
  constexpr float Margin = 8, Step = 12;  // interface units
  constexpr float UnitsPerCrowdedArea = 0.02f;
  const Rect screen = Interface::Root()->SafeArea();
  std::optional<Vec2> best;
  float least = INFINITY;
  // Tries the middles of all bubbles that fit inside the margins, in steps of 12. A bubble too
  // large for the screen leaves the loops without a pass, and the result is none.
  for (float x = screen.left + Margin + size.x / 2; x <= screen.right - Margin - size.x / 2; x += Step)
    for (float y = screen.bottom + Margin + size.y / 2; y <= screen.top - Margin - size.y / 2; y += Step) {
      const Rect bubble = Around({x, y}, size);
      // Covering enemies costs distance: a place 40 units away that hides 1000 square units of
      // them costs 40 + 20 = 60 and beats a clear one 70 away.
      const float cost = Away(speaker, bubble) + UnitsPerCrowdedArea * taken.Crowd(bubble);
      // The cheap comparison stands first and spares most of the tests against the taken places.
      // On equal cost the earlier place stays.
      if (cost >= least || taken.Covers(bubble)) continue;
      least = cost;
      best = Vec2(x, y);
    }
  return best;
}

}  // namespace

void WidgetBattleHint::Init(int hintId) {
  const std::vector<int>& texts = data::BattleHintCsvData::ContentArray(hintId);
  labelContent->text = data::Loc::Str(texts.at(engine::Random::Int(0, int(texts.size()))));
  mGroup = FindSpeaker(data::BattleHintCsvData::HeroToSpeechArray(hintId));
  // Settles visibility and place at once, without waiting for the next frame.
  LateUpdate();
}

void WidgetBattleHint::LateUpdate() {
  // The dead group is dropped before anything reads it. No other speaker is chosen, so the bubble
  // stays hidden.
  if (mGroup && mGroup->IsDead()) mGroup = nullptr;
  const auto& lesson = BattleManager::Instance().tutorial;
  const bool waits = lesson && lesson->IsSpeaking();
  // The time stands still while a lesson speaks, so the hint still gets its full eight seconds.
  if (!waits) mSeconds += engine::Time::delta;
  background->SetActive(mGroup && !waits && mSeconds < ShownSeconds);
  const engine::Camera* camera = engine::Camera::Main();
  if (background->Active() && camera) Settle(*camera);
}

// The bubble moves with its speaker, and elsewhere when something else comes to stand there.
void WidgetBattleHint::Settle(const engine::Camera& camera) {
  const auto& cells = battle::BattleRun::Data().battlePrepareGrid.Cells;
  const auto cell = std::ranges::find(cells, mGroup, &BattlePrepareManager::Cell::group);
  // While the speaker stands on no cell, the bubble stays where it was.
  if (cell == cells.end()) return;
  const Vec2 speaker = PlaceOfCell(camera, *cell).Centre();
  const Vec2 size = paper->Size();
  const Taken taken = FindTaken(camera);
  const Rect screen = Interface::Root()->SafeArea();
  const Rect now = Around(speaker + mWay, size);
  // The overlap equals the bubble only if all of it lies on the screen.
  const bool isOnScreen = now == engine::Overlap(now, screen);
  // Enemies alone do not make the bubble move, since Covers() ignores them; they count only once a
  // new place is sought.
  if (size != mSize || !isOnScreen || taken.Covers(now)) {
    mSize = size;
    // With the speaker at (100, 50) and room at (180, 120), the offset becomes (80, 70). If there
    // is no room, the old offset stays.
    mWay = FindRoom(taken, speaker, size).value_or(speaker + mWay) - speaker;
  }
  GetObject().SetPosition({Interface::ToObject(*GetObject().Parent(), speaker + mWay), 0});
  // The negative offset is the speaker as seen from the bubble's middle. PointAt() also needs
  // mSize, which is up to date by now.
  PointAt(-mWay);
}

// Sets the tail on the edge that is nearest to the speaker.
void WidgetBattleHint::PointAt(Vec2 speaker) {
  constexpr float Corner = 30, Out = 4, MostTurn = 40;  // interface units, and degrees from the edge's own direction
  const Vec2 half = mSize / 2.0f;
  const bool isBeside = std::abs(speaker.y) < half.y;
  // Keeps the tail 30 units from the corners. For a bubble narrower than 60 the bound is 0, as a
  // negative one would turn the clamp's limits round.
  const Vec2 inner = glm::max(half - Corner, Vec2(0));
  const Vec2 side = isBeside ? Vec2(std::copysign(1.0f, speaker.x), 0) : Vec2(0, std::copysign(1.0f, speaker.y));
  // The speaker's position is kept along the edge, zeroed across it, and then pushed out by half
  // the size plus 4. With half sizes (100, 40) and a speaker at (150, 10), the root is (104, 10).
  const Vec2 root = glm::clamp(speaker, -inner, inner) * Vec2(!isBeside, isBeside) + side * (half + Out);
  const auto angle = [](Vec2 way) { return glm::degrees(std::atan2(way.x, -way.y)); };  // 0 points down
  // The difference is wrapped to at most half a turn before it is limited. On the upper edge, -170
  // - 180 = -350 becomes 10; without the wrap it would be cut to -40 and turn the tail the wrong
  // way.
  const float turn = std::clamp(std::remainder(angle(speaker - root) - angle(side), 360.0f), -MostTurn, MostTurn);
  tail->SetPosition({root, 0});
  tail->SetRotation(engine::FromEuler({0, 0, angle(side) + turn}));
}

}  // namespace battlefield
