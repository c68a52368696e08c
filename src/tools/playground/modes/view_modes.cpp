// Modes in which a click tries one thing of the battle screen.
#include "battle/groups/battle_group_helper.h"
#include "battle/setup/battle_database.h"
#include "battlefield/preparation/markers/battle_group_indicator.h"
#include "battlefield/texts/battle_text_manager.h"
#include "data/tables/BattleText.h"
#include "data/tables/Characters.h"
#include "engine/scene/templates.h"
#include "tools/playground/ai_test_mode.h"
#include "tools/playground/panel_rows.h"
#include "tools/playground/picking.h"
#include "ui/camera/camera_handler.h"

namespace tools {

class AiTestBattleTextMode : public AiTestMode {
 public:
  int FIELD(battleTextType, data::ERId::BATTLE_TXT_NORMAL_DAMAGE);
  float FIELD(startDelay, 0);  // seconds

  const char* Help() const override { return "Click: show the text there"; }

  void OnClick(int) override {
    battlefield::BattleTextManager::Instance().Create(
        {.rid = battleTextType, .first = {.number = 100}, .mapPos = PointerOnMap(), .delay = startDelay});
  }

  void DrawGUI() override {
    RecordField<data::BattleTextCsvData>("Text", battleTextType, data::BattleTextCsvData::PrefabName);
    ImGui::SliderFloat("Start delay", &startDelay, 0, 2, "%.2f s", ImGuiSliderFlags_AlwaysClamp);
    ImGui::TextDisabled("Texts alive: %d", battlefield::BattleTextManager::Instance().Count());
  }
};

class AiTestCameraShakingMode : public AiTestMode {
 public:
  float FIELD(lastTime, 0.5f);  // seconds

  const char* Help() const override { return "Click: shake the camera"; }

  void OnClick(int) override { ui::CameraHandler::Current->PunchRotationAndPosition(lastTime, mRotation, mPosition); }

  void DrawGUI() override {
    ImGui::SliderFloat("Last time", &lastTime, 0.05f, 3, "%.2f s", ImGuiSliderFlags_AlwaysClamp);
    DrawTremor("Rotation", mRotation);
    DrawTremor("Position", mPosition);
  }

 private:
  static void DrawTremor(const char* name, ui::Tremor& tremor) {
    Heading(name);
    ImGui::PushID(name);
    ImGui::SliderFloat("Strength", &tremor.strength, 0, 20, "%.1f");
    ImGui::SliderInt("Vibrato", &tremor.vibrato, 1, 100, "%d", ImGuiSliderFlags_AlwaysClamp);
    ImGui::SliderFloat("Randomness", &tremor.randomness, 0, 180, "%.0f");
    EnumList("Ease", tremor.ease);
    ImGui::PopID();
  }

  ui::Tremor mRotation{.strength = 4, .vibrato = 40, .randomness = 45};
  ui::Tremor mPosition = mRotation;
};

// One troop with the indicator that it has during the preparation.
class AiTestGroupPrepareMode : public AiTestMode {
 public:
  engine::Template FIELD(prefabGroupBox);

  const char* Help() const override { return "Click: bounce the army type's icon"; }

  void OnInit() override {
    using namespace battle;
    constexpr int Leader = 100;
    constexpr FVector2 Place{50, 50};
    const BattleTroopParam troop = BattleDatabase::GetTroopParamByCsvHeroAndCharadterInfo(
        Leader, data::ERId::CHARA_SWORDMAN, 40, EFormationType::Square);
    BattleGroup& group = *BattleGroupHelper::CreateGroup(Place, {-1, 0}, troop, ETeamSide::Team1);
    mSelectedBox = &prefabGroupBox.Make<battlefield::BattleGroupIndicator>();
    mSelectedBox->Init(group);
    LookAt(Place, 40);
  }

  // The indicator reads its group in every frame, so it must go first.
  void OnRestart() override {
    if (mSelectedBox) mSelectedBox->GetObject().DestroyNow();
    mSelectedBox = nullptr;
  }
  void OnDeinit() override { OnRestart(); }

  void OnClick(int) override { mSelectedBox->ShowArmyTypeSprite(); }

 private:
  engine::Ref<battlefield::BattleGroupIndicator> mSelectedBox;
};

COMPONENT(tools::AiTestBattleTextMode, tools::AiTestMode)
COMPONENT(tools::AiTestCameraShakingMode, tools::AiTestMode)
COMPONENT(tools::AiTestGroupPrepareMode, tools::AiTestMode)

}  // namespace tools
