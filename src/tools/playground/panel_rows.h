// Rows that the tools' panels share. Each is a Dear ImGui control, and returns true when it has changed its value.
#pragma once
#include <imgui.h>

#include <boost/describe/enum_from_string.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <functional>
#include <span>
#include <string>

#include "battle/core/kinds.h"
#include "battle/setup/files/settings.h"
#include "core/shapes.h"

namespace tools {

inline const ImVec4 ErrorInk{1, 0.48f, 0.42f, 1};

float ShareOfRow(int count);  // the width of each of so many buttons that fill a row

// A button that is lit while `isOn`. True when it is pressed.
bool MarkedButton(const char* label, bool isOn, float width = 0);

// Buttons side by side that fill the row. The n-th stands for the value `first` + n, and the current one is lit.
bool ChoiceRow(int& value, std::initializer_list<const char*> labels, int first = 0);
template <class Enum>
  requires std::is_enum_v<Enum>
bool ChoiceRow(Enum& value, std::initializer_list<const char*> labels, Enum first = {}) {
  int number = static_cast<int>(value);
  const bool changed = ChoiceRow(number, labels, static_cast<int>(first));
  value = static_cast<Enum>(number);
  return changed;
}

// Shows a value of a settings file: a number as a slider, a switch as a tick box, a colour beside the switch before it.
// For other types it only shows the name.
bool SettingRow(const battle::Settings::Setting& setting);
void GizmoRows();  // what is drawn over a battle
bool FormationRow(battle::EFormationType& formation);
bool NumberField(const char* label, int& value, int min, int max);
// `width` is in pixels, 0 for the window's usual one. `flags` are those of ImGui::InputText.
bool TextField(const char* label, std::string& text, float width = 0, ImGuiInputTextFlags flags = 0);
bool NameList(const char* label, std::string& name, std::span<const char* const> names);  // drops down

// The same for the values of a described enumeration.
template <class Enum>
bool EnumList(const char* label, Enum& value) {
  std::vector<const char*> names;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<Enum>>([&](auto one) { names.push_back(one.name); });
  std::string name = boost::describe::enum_to_string(value, "");
  return NameList(label, name, names) && boost::describe::enum_from_string(name.c_str(), value);
}

// A field for a record's id, with a list of the table's records beside it. Any number can be typed.
bool RecordField(const char* label, int& rid, std::span<const int> ids, const std::function<std::string(int)>& nameOf);
template <class Table>
bool RecordField(const char* label, int& rid, const std::function<std::string(int)>& nameOf) {
  std::vector<int> ids;
  for (const auto& [id, record] : Table::Data) ids.push_back(id);
  return RecordField(label, rid, ids, nameOf);
}
bool HeroField(const char* label, int& rid);
bool TroopField(const char* label, int& rid);

void Heading(const char* text);          // a rule with a title, above a group of rows
void Hint(const char* text);             // a line at the top of the screen, outside the window
ImVec2 OnPanels(core::FVector2 mapPos);  // where a map point lies in the panels' coordinates

// Marks on the map, over the figures and under the windows.
void MarkPolygon(std::span<const core::FVector2> corners, ImColor colour);
void MarkBox(const core::Box2D& box, ImColor colour);
void MarkCircle(core::FVector2 centre, float radius, ImColor colour);
// A text on a dark plate. `pivot` is the point of the text that lies at `place`, in shares of its size.
void DrawPlate(ImVec2 place, ImVec2 pivot, const std::string& text, ImU32 ink = IM_COL32_WHITE);
void Banner(const char* text, float height);  // a box in the middle of the screen, at that share of its height

}  // namespace tools
