#include "tools/playground/panel_rows.h"

#include "battle/map/map_helper.h"
#include "battle/rules/battle_gizmo_config.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "tools/playground/picking.h"

namespace tools {

float ShareOfRow(int count) {
  const float gap = ImGui::GetStyle().ItemSpacing.x;
  return std::floor((ImGui::GetContentRegionAvail().x + gap) / float(count) - gap);
}

bool MarkedButton(const char* label, bool isOn, float width) {
  if (!isOn) return ImGui::Button(label, {width, 0});
  const ImVec4 lit = ImGui::GetStyleColorVec4(ImGuiCol_CheckMark);
  ImGui::PushStyleColor(ImGuiCol_Button, lit);
  ImGui::PushStyleColor(ImGuiCol_ButtonHovered, lit);
  ImGui::PushStyleColor(ImGuiCol_Text, {0, 0, 0, 1});
  const bool pressed = ImGui::Button(label, {width, 0});
  ImGui::PopStyleColor(3);
  return pressed;
}

bool ChoiceRow(int& value, std::initializer_list<const char*> labels, int first) {
  const float width = ShareOfRow(int(labels.size()));
  const int before = value;
  int choice = first;
  for (const char* label : labels) {
    if (choice != first) ImGui::SameLine();
    if (MarkedButton(label, choice == before, width)) value = choice;
    ++choice;
  }
  return value != before;
}

bool SettingRow(const battle::Settings::Setting& setting) {
  const auto edit = [label = setting.name.c_str()]<class T>(const battle::Settings::Value<T>& value) {
    if constexpr (std::is_same_v<T, bool>) {
      return ImGui::Checkbox(label, value.now);
    } else if constexpr (std::is_same_v<T, core::FInt>) {
      float number = value.now->ToFloat();
      ImGui::SetNextItemWidth(60);  // the names are long
      if (!ImGui::SliderFloat(label, &number, value.bounds.min, value.bounds.max, "%.2f", ImGuiSliderFlags_AlwaysClamp))
        return false;
      *value.now = core::FInt(number);
      return true;
    } else if constexpr (std::is_same_v<T, engine::Colour>) {
      ImGui::SameLine(230);
      return ImGui::ColorEdit4(label, &value.now->r, ImGuiColorEditFlags_NoInputs | ImGuiColorEditFlags_NoLabel);
    } else {
      ImGui::TextDisabled("%s", label);
      return false;
    }
  };
  return std::visit(edit, setting.value);
}

void GizmoRows() {
  if (!ImGui::CollapsingHeader("Drawings")) return;
  for (const auto& setting : battle::BattleGizmoConfig::All.List()) SettingRow(setting);
}

bool FormationRow(battle::EFormationType& formation) {
  return ChoiceRow(formation, {"Cone", "Rhombus", "Round", "Square", "Wings"}, battle::EFormationType::Cone);
}

bool NumberField(const char* label, int& value, int min, int max) {
  const int before = value;
  if (ImGui::InputInt(label, &value, 0)) value = std::clamp(value, min, max);
  return value != before;
}

bool TextField(const char* label, std::string& text, float width, ImGuiInputTextFlags flags) {
  constexpr size_t Room = 256;  // for what is typed in one frame
  std::string buffer = text;
  buffer.resize(text.size() + Room);
  if (width != 0) ImGui::SetNextItemWidth(width);
  if (!ImGui::InputText(label, buffer.data(), buffer.size(), flags)) return false;
  text = buffer.c_str();
  return true;
}

bool NameList(const char* label, std::string& name, std::span<const char* const> names) {
  if (!ImGui::BeginCombo(label, name.c_str(), ImGuiComboFlags_HeightLarge)) return false;
  const std::string before = name;
  for (const char* entry : names) {
    if (ImGui::Selectable(entry, entry == before)) name = entry;
    if (entry == before) ImGui::SetItemDefaultFocus();
  }
  ImGui::EndCombo();
  return name != before;
}

// The list stands first and the number next to the label, so that a script's `fill` finds the number.
bool RecordField(const char* label, int& rid, std::span<const int> ids, const std::function<std::string(int)>& nameOf) {
  constexpr float NumberWidth = 48;
  const float gap = ImGui::GetStyle().ItemInnerSpacing.x;
  const int before = rid;
  const bool exists = std::ranges::find(ids, rid) != ids.end();
  ImGui::PushID(label);
  ImGui::SetNextItemWidth(ImGui::CalcItemWidth() - NumberWidth - gap);
  if (ImGui::BeginCombo("##list", exists ? nameOf(rid).c_str() : "(none)", ImGuiComboFlags_HeightLarge)) {
    for (const int id : ids) {
      if (ImGui::Selectable(fmt::format("{:>3} {}", id, nameOf(id)).c_str(), id == before)) rid = id;
      if (id == before) ImGui::SetItemDefaultFocus();
    }
    ImGui::EndCombo();
  }
  ImGui::PopID();
  ImGui::SameLine(0, gap);
  ImGui::SetNextItemWidth(NumberWidth);
  ImGui::InputInt(label, &rid, 0);
  return rid != before;
}

bool HeroField(const char* label, int& rid) {
  return RecordField<data::HeroesCsvData>(label, rid, data::HeroesCsvData::Name);
}

bool TroopField(const char* label, int& rid) {
  return RecordField<data::CharactersCsvData>(label, rid, data::CharactersCsvData::Name);
}

void Heading(const char* text) {
  ImGui::Spacing();
  ImGui::TextDisabled("%s", text);
  const ImVec2 end = ImGui::GetItemRectMax();
  const float y = std::floor(end.y - ImGui::GetFontSize() / 2);
  const float right = ImGui::GetWindowPos().x + ImGui::GetWindowContentRegionMax().x;
  ImGui::GetWindowDrawList()->AddLine({end.x + 6, y}, {right, y}, ImGui::GetColorU32(ImGuiCol_Separator));
}

void DrawPlate(ImVec2 place, ImVec2 pivot, const std::string& text, ImU32 ink) {
  constexpr float Margin = 4;
  constexpr ImU32 PlateInk = IM_COL32(16, 20, 28, 210);
  const ImVec2 size = ImGui::CalcTextSize(text.c_str());
  const ImVec2 corner = {std::floor(place.x - size.x * pivot.x), std::floor(place.y - size.y * pivot.y)};
  ImDrawList& picture = *ImGui::GetBackgroundDrawList();
  picture.AddRectFilled({corner.x - Margin, corner.y - Margin / 2},
                        {corner.x + size.x + Margin, corner.y + size.y + Margin / 2}, PlateInk, Margin);
  picture.AddText(corner, ink, text.c_str());
}

void Hint(const char* text) { DrawPlate({ImGui::GetIO().DisplaySize.x * 0.55f, 14}, {0.5f, 0}, text); }

void Banner(const char* text, float height) {
  const ImVec2 screen = ImGui::GetIO().DisplaySize;
  DrawPlate({screen.x / 2, screen.y * (1 - height)}, {0.5f, 0}, text);
}

ImVec2 OnPanels(core::FVector2 mapPos) {
  const engine::Vec2 point = MapToScreen(mapPos);
  return {point.x, ImGui::GetIO().DisplaySize.y - point.y};
}

void MarkPolygon(std::span<const core::FVector2> corners, ImColor colour) {
  std::vector<ImVec2> points;
  for (const core::FVector2 corner : corners) {
    if (MapToScreen(corner) == BehindTheCamera) return;
    points.push_back(OnPanels(corner));
  }
  ImDrawList& layer = *ImGui::GetBackgroundDrawList();
  const ImColor wash(colour.Value.x, colour.Value.y, colour.Value.z, 0.2f);
  layer.AddConvexPolyFilled(points.data(), int(points.size()), wash);
  layer.AddPolyline(points.data(), int(points.size()), colour, ImDrawFlags_Closed, 2);
}

void MarkBox(const core::Box2D& box, ImColor colour) {
  MarkPolygon(std::array{box.D1(), box.D2(), box.D3(), box.D4()}, colour);
}

void MarkCircle(core::FVector2 centre, float radius, ImColor colour) {
  constexpr int Corners = 40;
  std::vector<core::FVector2> rim;
  for (int i = 0; i < Corners; ++i) {
    const float angle = glm::radians(360.0f * float(i) / Corners);
    rim.push_back(centre + core::FVector2(core::FInt(std::cos(angle) * radius), core::FInt(std::sin(angle) * radius)));
  }
  MarkPolygon(rim, colour);
}

}  // namespace tools
