/*
 * Three panels that drive one service each: the local store, the dialogue player and the change of
 * scenes. They are drawn anew in each frame and call their service straight from the press of a
 * button. Store values and the dialogue id are kept as typed text and turned into numbers by
 * parsing, so unreadable input never reaches the service.
 */
#include "tools/harness/harnesses.h"

#include <imgui.h>

#include "core/save_store.h"
#include "data/csv_manager.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/scenes.h"
#include "tools/playground/panel_rows.h"
#include "tutorial/dialogue/dialog_system.h"

namespace tools {

using core::VellSave;
using engine::Log;

COMPONENT(tools::VellSaveTest, engine::Component)
COMPONENT(tools::DialogTest, engine::Component)
COMPONENT(tools::LoadingTest, engine::Component)

template <class T>
static void StoreNumber(const std::string& key, const std::string& text, void (*set)(std::string_view, T)) {
  // T follows from the setter that is passed, so SetInt makes this parse an int. A text such as
  // "abc" is logged and leaves the store as it was.
  if (const std::optional<T> number = engine::ParseNumber<T>(text))
    set(key, *number);
  else
    Log::Warning("\"{}\" is no number of that kind", text);
}

std::vector<VellSaveTest::Column> VellSaveTest::Columns() {
  // The lambdas capture nothing, which lets them be plain function pointers; what they need comes
  // in with the column.
  return {{"Int", "intKey", "1", [](const Column& c) { StoreNumber(c.key, c.value, VellSave::SetInt); },
           [](const Column& c) { return std::to_string(VellSave::GetInt(c.key)); }},
          {"Float", "floatKey", "3.14", [](const Column& c) { StoreNumber(c.key, c.value, VellSave::SetFloat); },
           [](const Column& c) { return fmt::to_string(VellSave::GetFloat(c.key)); }},
          {"String", "stringKey", "hello", [](const Column& c) { VellSave::SetString(c.key, c.value); },
           [](const Column& c) { return VellSave::GetString(c.key); }}};
}

void VellSaveTest::Draw() {
  const float scale = Scale();
  BeginCorner("Local store");
  TextField("Account", mLoginPlayerName, 200 * scale);
  ImGui::TextWrapped("%s", VellSave::NamespacePath().c_str());
  // A typed name takes effect only here, not while it is being edited.
  if (ImGui::Button("Login")) VellSave::Init(mLoginPlayerName);
  ImGui::Separator();
  for (Column& column : mColumns) {
    // The first group begins a new line and the others are placed beside it.
    if (&column != &mColumns.front()) ImGui::SameLine(0, 16 * scale);
    ImGui::BeginGroup();
    // The labels serve as ImGui ids too, so each column needs a kind of its own.
    TextField((column.kind + " Key").c_str(), column.key, 76 * scale);
    TextField((column.kind + " Value").c_str(), column.value, 76 * scale);
    if (ImGui::Button(("Set " + column.kind).c_str())) column.set(column);
    // Replaces what was typed with what the store returns for the key.
    if (ImGui::Button(("Get " + column.kind).c_str())) column.value = column.get(column);
    ImGui::EndGroup();
  }
  ImGui::End();
}

void DialogTest::Started() {
  data::CsvManager::Init();
  // The field starts from dialogId, which may have been set from outside before this runs.
  mDialogIdStr = std::to_string(dialogId);
}

void DialogTest::LoadDialog() const {
  using tutorial::DialogSystem;
  // Ends a dialogue that is still running, so a second press starts over.
  DialogSystem::Stop();
  DialogSystem::PlayOffline(dialogId, {}, false);
}

void DialogTest::Draw() {
  const float scale = Scale();
  BeginCorner("Dialogue");
  if (ImGui::Button("Load Dialog")) LoadDialog();
  TextField("Dialog Id", mDialogIdStr, 100 * scale);
  // While the field is empty or holds no number, the last valid id stays in force. The button
  // above is handled first, so a press plays the id read in an earlier frame.
  dialogId = engine::ParseNumber<int>(mDialogIdStr).value_or(dialogId);
  ImGui::End();
}

// The routine keeps only the pointer while it waits, so `when` has to outlive it; the callers pass
// literals.
static engine::Routine<> WaitOneSecond(const char* when) {
  Log::Info("Start Run {} Loading Action", when);
  co_await engine::Seconds(1);
  Log::Info("End Run {} Loading Action", when);
}

const app::LoadingWorker TestGameLoadingWorker{.RunBeforeLoadingAction = [] { return WaitOneSecond("Before"); },
                                               .RunAfterLoadingAction = [] { return WaitOneSecond("After"); }};

void LoadingTest::Draw() {
  using app::GameLoadingManager;
  // With no panel during a change of scene, a second one cannot be started from here.
  if (GameLoadingManager::IsLoading()) return;
  BeginCorner("Scene change");
  if (ImGui::Button("Start Loading")) {
    data::CsvManager::Init();
    GameLoadingManager::StartLoading("home", engine::Scenes::Current(), TestGameLoadingWorker);
  }
  ImGui::End();
}

}  // namespace tools
