// The map editor's rows in the playground's window, its create windows, and the window of the selected group.
#include <imgui.h>

#include <algorithm>

#include "battle/groups/battle_group.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Towers.h"
#include "tools/map_editor/ai_test_map_editor_mode.h"
#include "tools/map_editor/troop_facts.h"
#include "tools/playground/panel_rows.h"

namespace tools {
namespace {

constexpr float NumberWidth = 50;
constexpr ImGuiWindowFlags FixedWindow =
    ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoCollapse;

struct LabelledText {
  const char* label;
  std::string& text;
};

// Fills the window's width, `columns` fields to a row.
void FieldGrid(std::initializer_list<LabelledText> fields, int columns = 2, float width = NumberWidth) {
  const float left = ImGui::GetCursorPosX();
  const float step = ImGui::GetContentRegionAvail().x / float(columns);
  for (int place = 0; const LabelledText& field : fields) {
    if (const int column = place++ % columns) ImGui::SameLine(left + step * float(column));
    TextField(field.label, field.text, width);
  }
}

bool TintedButton(const char* label, ImVec4 tint, ImVec2 size) {
  ImGui::PushStyleColor(ImGuiCol_Button, tint);
  ImGui::PushStyleColor(ImGuiCol_ButtonHovered, {tint.x * 1.25f, tint.y * 1.25f, tint.z * 1.25f, 1});
  const bool isPressed = ImGui::Button(label, size);
  ImGui::PopStyleColor(2);
  return isPressed;
}

bool GreenButton(const char* label, ImVec2 size) { return TintedButton(label, {0.16f, 0.52f, 0.26f, 1}, size); }
bool RedButton(const char* label, ImVec2 size) { return TintedButton(label, {0.62f, 0.2f, 0.18f, 1}, size); }

// Draws a row for each record of a table. A click writes its key name, or else its id, into the field.
template <class Table>
void RecordRows(std::string& field, bool byKeyName) {
  for (const auto& [rid, keyName] : Table::RecordIdValue) {
    const std::string text = byKeyName ? std::string(keyName) : std::to_string(rid);
    if (ImGui::Selectable(fmt::format("{}##{}", Table::Name(rid), rid).c_str(), text == field)) field = text;
    ImGui::SameLine(140);
    ImGui::TextDisabled("%s", text.c_str());
  }
}

// A text field with the rows of a table behind an arrow.
template <class Table>
void RecordChoice(const char* label, std::string& field, bool byKeyName, float width) {
  ImGui::PushID(label);
  if (ImGui::BeginCombo("##records", "", ImGuiComboFlags_NoPreview | ImGuiComboFlags_HeightLarge)) {
    RecordRows<Table>(field, byKeyName);
    ImGui::EndCombo();
  }
  ImGui::PopID();
  ImGui::SameLine(0, 2);
  TextField(label, field, width);
}

void DrawCreateFields(CreateForm& form, CreateWnd window) {
  constexpr float Wide = 170;
  if (window == CreateWnd::Tower) {
    TextField("RID", form.towerIdStr, Wide);
    return FieldGrid({{"Level", form.towerLevelStr}, {"Star", form.towerStarStr}}, 1);
  }
  if (window == CreateWnd::Character) {
    return FieldGrid({{"RID", form.characterTypeStr},
                      {"Housing Space", form.characterHousingSpaceStr},
                      {"Level", form.characterLevelStr},
                      {"Star", form.characterStarStr},
                      {"Break", form.characterBreakStr}},
                     1);
  }
  TextField("RID", form.heroIdStr, Wide);
  FieldGrid({{"Level", form.heroLevelStr},
             {"Star", form.heroStarStr},
             {"Break", form.heroBreakStr},
             {"Equipment Level", form.heroEquipmentLevelStr},
             {"Equipment Evolve", form.heroEquipmentEvolveStr}},
            1);
  if (window != CreateWnd::Troop) return;
  ImGui::Checkbox("Override Housing Space", &form.isOverrideCharacterHousingSpace);
  ImGui::SameLine(200);
  TextField("##housing", form.characterHousingSpaceStr, NumberWidth);
  ImGui::Checkbox("Override Unit Type", &form.isOverrideCharacterType);
  ImGui::SameLine(200);
  RecordChoice<data::CharactersCsvData>("##kind", form.characterTypeStr, false, NumberWidth);
}

void DrawCreateChoices(CreateForm& form, CreateWnd window) {
  if (window == CreateWnd::Tower)
    RecordRows<data::TowersCsvData>(form.towerIdStr, true);
  else if (window == CreateWnd::Character)
    RecordRows<data::CharactersCsvData>(form.characterTypeStr, false);
  else
    RecordRows<data::HeroesCsvData>(form.heroIdStr, true);
}

void DrawTowerFields(ModifyForm& form) {
  FieldGrid({{"Level", form.modTowerLevelStr}, {"Star", form.modTowerStarStr}});
  Heading("Factors");
  FieldGrid({{"Scale", form.modTowerScaleStr},
             {"HP", form.modTowerHPFactorStr},
             {"Damage", form.modTowerDamageFactorStr},
             {"Armor", form.modTowerArmorFactorStr},
             {"Magic Def", form.modTowerMagicDefFactorStr}});
}

void DrawHeroFields(ModifyForm& form) {
  FieldGrid({{"Level", form.modLevelStr},
             {"Star", form.modHeroStarStr},
             {"Break", form.modHeroBreakStr},
             {"Cast Weight", form.modCastSkillWeightStr},
             {"Equip Level", form.modEquipLevelStr},
             {"Evolve", form.modEquipEvolveStr},
             {"Aura", form.modHeroAuraEffectStr}});
  Heading("Hero's factors");
  FieldGrid({{"Scale", form.modHeroScaleStr},
             {"HP", form.modHeroHPFactorStr},
             {"Damage", form.modHeroDamageFactorStr},
             {"Armor", form.modHeroArmorFactorStr},
             {"Magic", form.modHeroMagicDamageFactorStr},
             {"Magic Def", form.modHeroMagicDefFactorStr}});
}

void DrawUnitFields(ModifyForm& form, bool hasHero) {
  RecordChoice<data::HeroesCsvData>("Leader", form.modHeroTypeStr, true, 170);
  if (hasHero) DrawHeroFields(form);
  ImGui::PushID("soldiers");
  Heading("Soldiers");
  RecordChoice<data::CharactersCsvData>("Kind", form.modUnitTypeStr, false, NumberWidth);
  if (hasHero) {
    TextField("Count", form.modUnitNumStr, NumberWidth);
  } else {
    FieldGrid({{"Count", form.modUnitNumStr},
               {"Level", form.modLevelStr},
               {"Star", form.modUnitStarStr},
               {"Break", form.modUnitBreakStr}});
  }
  Heading("Soldiers' factors");
  FieldGrid({{"Scale", form.modUnitScaleStr},
             {"HP", form.modUnitHPFactorStr},
             {"Damage", form.modUnitDamageFactorStr},
             {"Armor", form.modUnitArmorFactorStr},
             {"Magic Def", form.modUnitMagicDefFactorStr}});
  ImGui::PopID();
}

}  // namespace

void AiTestMapEditorMode::DrawGUI() {
  DrawOverlay();
  const core::FVector2 position = mSelected ? mSelected->MapPos() : core::FVector2{9999, 9999};
  ImGui::TextDisabled("Selected Position %s", position.ToString().c_str());
  DrawFileRows();
  DrawMapRows();
  DrawTroopRows();
  if (CreateWndMode != CreateWnd::None)
    DrawCreateWindow();
  else if (const Troop* const troop = Selected())
    DrawModifyWindow(*troop);
  DrawMessage();
}

void AiTestMapEditorMode::DrawFileRows() {
  Heading("File");
  if (ImGui::BeginCombo("##maps", "", ImGuiComboFlags_NoPreview | ImGuiComboFlags_HeightLarge)) {
    if (ImGui::IsWindowAppearing()) mMapNames = MapNames();
    for (const std::string& name : mMapNames)
      if (ImGui::Selectable(name.c_str(), name == mapName)) Open(name);
    ImGui::EndCombo();
  }
  ImGui::SameLine(0, 2);
  TextField("Name", mapName, 96);
  ImGui::SameLine();
  ImGui::Checkbox("To resources", &savesToResources);
  if (ImGui::IsItemHovered()) ImGui::SetTooltip("Maps are saved in\n%s", SaveFolder().c_str());

  const ImVec2 size = {ShareOfRow(3), 0};
  if (ImGui::Button("New", size)) NewMap();
  ImGui::SameLine();
  if (ImGui::Button("Open", size)) Open(mapName);
  ImGui::SameLine();
  if (GreenButton("Save", size)) Save();
}

void AiTestMapEditorMode::DrawMapRows() {
  constexpr float Short = 32;
  Heading("Map");
  TextField("Width", InputMapX, Short);
  ImGui::SameLine();
  TextField("Height", InputMapY, Short);
  ImGui::SameLine();
  if (ImGui::Button("Resize", {-1, 0})) Resize();
  TextField("Fight Power", InputFightPower, 70);
  ImGui::SameLine();
  if (ImGui::Button("Calculate", {-1, 0})) InputFightPower = std::to_string(CalculateFightPower());
  TextField("Max Heroes", heroNumStr, Short);
  ImGui::SameLine();
  ImGui::Checkbox("Boss battle", &isBossBattle);
  ImGui::Checkbox("Edit the player's cells", &modifyGrid);
  Heading("Skill trees");
  FieldGrid({{"Infantry", infantrySkillTreeStr}, {"Knight", knightSkillTreeStr}, {"Archer", archerSkillTreeStr}}, 3,
            24);
}

void AiTestMapEditorMode::DrawTroopRows() {
  Heading("Enemies");
  ChoiceRow(CreateWndMode, {"+Hero", "+Chara", "+Tower", "+Troop"}, CreateWnd::Hero);
  const ImVec2 size = {ShareOfRow(3), 0};
  ImGui::BeginDisabled(!mSelected);
  if (ImGui::Button("Copy", size)) Copy();
  ImGui::EndDisabled();
  ImGui::SameLine();
  ImGui::BeginDisabled(!mCopied);
  if (ImGui::Button("Paste", size)) Paste();
  ImGui::EndDisabled();
  ImGui::SameLine();
  ImGui::BeginDisabled(!mSelected);
  if (ImGui::Button("Remove", size)) RemoveSelectedGroup();
  ImGui::EndDisabled();

  for (const auto& [record, group] : mTroops) {
    if (ImGui::Selectable(fmt::format("#{}: {}", group->Id, TitleOf(record)).c_str(), group == mSelected))
      Select(group);
    ImGui::SameLine(ImGui::GetContentRegionMax().x - ImGui::CalcTextSize("Lv 80").x);
    ImGui::TextDisabled("Lv %d", LevelOf(record));
  }
}

void AiTestMapEditorMode::DrawCreateWindow() {
  constexpr const char* Titles[] = {"", "Create Hero", "Create Character", "Create Tower", "Create Troop"};
  constexpr float ButtonHeight = 50;
  const ImVec2 screen = ImGui::GetIO().DisplaySize;
  const ImVec2 size = {600, 400};
  const float besideThePanel = ImGui::GetWindowPos().x + ImGui::GetWindowWidth() + 8;
  const float left = std::min(std::max((screen.x - size.x) / 2, besideThePanel), screen.x - size.x);
  ImGui::SetNextWindowPos({left, (screen.y - size.y) / 2});
  ImGui::SetNextWindowSize(size);
  ImGui::Begin(Titles[static_cast<int>(CreateWndMode)], nullptr, FixedWindow);
  const ImVec2 half = {ShareOfRow(2), -ButtonHeight - ImGui::GetStyle().ItemSpacing.y};
  ImGui::BeginChild("fields", half);
  DrawCreateFields(create, CreateWndMode);
  create.Prefill(CreateWndMode);
  if (CreateWndMode != CreateWnd::Tower) {
    Heading("Formation");
    FormationRow(FormationType);
  }
  ImGui::EndChild();
  ImGui::SameLine();
  ImGui::BeginChild("choices", half, true);
  DrawCreateChoices(create, CreateWndMode);
  ImGui::EndChild();

  if (GreenButton("Create", {half.x, ButtonHeight})) Create();
  ImGui::SameLine();
  if (RedButton("Close", {half.x, ButtonHeight})) CreateWndMode = CreateWnd::None;
  ImGui::End();
}

void AiTestMapEditorMode::DrawModifyWindow(const Troop& troop) {
  ImGui::SetNextWindowPos({ImGui::GetIO().DisplaySize.x - 8, 8}, ImGuiCond_Always, {1, 0});
  ImGui::SetNextWindowSize({290, 0});
  ImGui::Begin((TitleOf(troop.record) + "###modify").c_str(), nullptr,
               FixedWindow | ImGuiWindowFlags_NoFocusOnAppearing);
  ImGui::PushID(troop.group->Id);  // a field that is being typed in must not carry its text to the next group
  if (troop.record.TowerType > 0)
    DrawTowerFields(modify);
  else
    DrawUnitFields(modify, troop.record.HeroType > 0);
  ImGui::PopID();
  modify.Prefill(troop.record);
  ImGui::Spacing();
  if (GreenButton("Modify", {-1, 30})) ModifyGroup();
  ImGui::End();
}

// Shows the message at the foot of the screen, clear of every window.
void AiTestMapEditorMode::DrawMessage() const {
  if (mMessage.empty()) return;
  const ImVec2 screen = ImGui::GetIO().DisplaySize;
  ImGui::SetNextWindowPos({screen.x / 2, screen.y - 48}, ImGuiCond_Always, {0.5f, 1});
  ImGui::Begin("message", nullptr,
               ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoInputs | ImGuiWindowFlags_AlwaysAutoResize |
                   ImGuiWindowFlags_NoFocusOnAppearing);
  ImGui::TextColored(mIsComplaint ? ErrorInk : ImVec4(0.6f, 0.95f, 0.65f, 1), "%s", mMessage.c_str());
  ImGui::End();
}

}  // namespace tools
