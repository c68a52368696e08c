// Modes that try a shape on the map: the whirl of a blast, and the crossings of a drawn path.
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/map/blast.h"
#include "battle/map/map_helper.h"
#include "battle/states/blow_off.h"
#include "core/random.h"
#include "engine/device/input.h"
#include "tools/playground/ai_test_manager.h"
#include "tools/playground/panel_rows.h"
#include "tools/playground/picking.h"

namespace tools {

using namespace battle;

// Single units all over the map, and a circle under the pointer that whirls them up.
class AiTestBlastMode : public AiTestMode {
 public:
  int FIELD(unitsNum, 0);
  int FIELD(blastRadius, 5);  // map units

  const char* Help() const override { return "Hold Ctrl: whirl up all who stand in the circle"; }

  void OnInit() override {
    constexpr int Border = 10;
    for (int i = 0; i < unitsNum; ++i) {
      const FInt x = core::SyncRandom::Sync.Range(FInt(Border), FInt(MapHelper::MapWidth() - Border));
      const FInt y = core::SyncRandom::Sync.Range(FInt(Border), FInt(MapHelper::MapHeight() - Border));
      AiTestManager::Instance().CmdCreateUnit({x, y});
    }
  }

  void OnUpdate() override {
    if (engine::Input::Held(engine::Key::Control)) BlastUnit(CircleBlast(PointerOnMap(), blastRadius));
  }

  void DrawGUI() override {
    if (BattleGroupManager::GroupCount() == 0) Hint("Hold on left cmd key to make blast area available");
    NumberField("Units at start", unitsNum, 0, 2000);
    ImGui::SliderInt("Radius", &blastRadius, 1, 30, "%d", ImGuiSliderFlags_AlwaysClamp);
    const auto whirls = [](const Unit* unit) { return unit->ContainsAbnormalState(EUnitAbnormalStateKind::BlowHelix); };
    const auto count = std::ranges::count_if(BattleObjectManager::FindUnit(ETeamSide::All), whirls);
    ImGui::TextDisabled("%s", count > 0 ? fmt::format("Whirling: {}", count).c_str() : "Nobody whirls");
    const bool isOn = engine::Input::Held(engine::Key::Control);
    MarkCircle(PointerOnMap(), float(blastRadius), isOn ? ImColor(255, 70, 60) : ImColor(255, 255, 255));
  }

 private:
  static void BlastUnit(const BaseBlast& blast) {
    for (const ETeamSide side : {ETeamSide::Team1, ETeamSide::Team2}) {
      std::vector<Unit*> found;
      BattleObjectManager::FindAllUnit(blast.MapPos, 0, blast.BoundingRadius(), side, EUnitFlag::All,
                                       [&](Unit& unit) { found.push_back(&unit); });
      for (Unit* unit : found) {
        const FInt duration = core::SyncRandom::Sync.Range(FInt(2), FInt(3));
        if (blast.IsInside(unit->MapPos()) && !unit->ContainsAbnormalState(EUnitAbnormalStateKind::BlowHelix))
          unit->AddAbnormalState(Make<SBUnitStateBlowOffHelix>(*unit, blast.MapPos, duration));
      }
    }
  }
};

// Boxes, and the points at which a drag crosses their edges: the test that drawn paths use.
class AiTestDragPathMode : public AiTestMode {
 public:
  const char* Help() const override { return "Click: drop a box\nDrag quickly: mark the crossings"; }

  void OnRestart() override { mBoxes.clear(); }
  void OnClick(int) override { mBoxes.emplace_back(PointerOnMap(), 3, 6); }

  void OnPressDown(int) override {
    mPath = {PointerOnMap()};
    mCrossings.clear();
  }

  // A move of one map unit or less is not tested.
  void OnDrag(engine::Vec2) override {
    const FVector2 to = PointerOnMap();
    const FVector2 from = mPath.empty() ? to : mPath.back();
    mPath.push_back(to);
    if ((from - to).SqrMagnitude() <= 1) return;
    for (const core::Box2D& box : mBoxes) std::ranges::copy(box.Intersect(from, to), std::back_inserter(mCrossings));
  }

  void DrawGUI() override {
    ImGui::Text("Boxes: %zu   Crossings: %zu", mBoxes.size(), mCrossings.size());
    for (const core::Box2D& box : mBoxes) MarkBox(box, ImColor(242, 181, 68));
    ImDrawList& layer = *ImGui::GetBackgroundDrawList();
    for (const FVector2 point : mPath)
      if (MapToScreen(point) != BehindTheCamera) layer.PathLineTo(OnPanels(point));
    layer.PathStroke(IM_COL32_WHITE, 0, 2);
    for (const FVector2 point : mCrossings) layer.AddCircleFilled(OnPanels(point), 5, IM_COL32(255, 70, 60, 255));
  }

 private:
  std::vector<core::Box2D> mBoxes;
  std::vector<FVector2> mPath, mCrossings;  // since the last press
};

COMPONENT(tools::AiTestBlastMode, tools::AiTestMode)
COMPONENT(tools::AiTestDragPathMode, tools::AiTestMode)

}  // namespace tools
