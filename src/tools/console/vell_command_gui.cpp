/*
 * Shows the command console and joins the keyboard, VellCommand and a capped list of output lines.
 * While the panel is open the renderer calls Draw, which lays out the target, the output, the
 * completions and the edited line. They share `input`: the text field, Tab, the history and a
 * click on a completion write it, and Submit empties and runs it. Log entries reach the output
 * only while a command runs.
 */
#include "tools/console/vell_command_gui.h"

#include <imgui.h>

#include "engine/base/reach.h"
#include "engine/draw/renderer.h"
#include "tools/console/command.h"
#include "tools/console/vell_command.h"
#include "tools/playground/panel_rows.h"

namespace tools {

using Kind = VellCommandGUI::Line::Kind;

void VellCommandGUI::Created() {
  VellCommand::Init();
  // Only opens the panel. The same key closes it in Draw, so that one press is not answered twice.
  engine::Input::keyPressed.Add(this, [this](engine::Key key) {
    if (key == BackQuote && !mIsOpen) Toggle();
  });
  // A warning that a command logs is shown as a failure, yet Submit still returns true: only an
  // exception makes it false.
  engine::Log::written.Add(this, [this](const engine::LogEntry& entry) {
    if (mIsRunning) Print(entry.level >= engine::LogLevel::Warning ? Kind::Failure : Kind::Printed, entry.text);
  });
}

void VellCommandGUI::Destroyed() { VellCommand::Deinit(); }

void VellCommandGUI::SetOpen(bool open) {
  // Setting the state that it already has does nothing, so Draw is never registered twice.
  if (std::exchange(mIsOpen, open) == open) return;
  mWantsFocus = mHasJustOpened = open;
  if (open)
    engine::Renderer::drawPanels.Add({this, &VellCommandGUI::Draw});
  else
    engine::Renderer::drawPanels.Remove({this, &VellCommandGUI::Draw});
}

void VellCommandGUI::Toggle() {
  SetOpen(!mIsOpen);
  OnReceiveBackQuotaEvent.Raise();
}

bool VellCommandGUI::Submit() {
  // The line is taken out of `input` before it runs, so the field is empty afterwards even if the
  // command throws.
  const std::string line = std::exchange(input, {});
  mHistoryIndex = -1;
  Print(Kind::Entered, "> " + line);
  engine::Reach::NoteShortcut("console");
  bool ran = true;
  mIsRunning = true;
  try {
    VellCommand::Execute(line);
  } catch (const std::exception& error) {
    Print(Kind::Failure, error.what());
    ran = false;
  }
  mIsRunning = false;
  OnReceiveEnterEvent.Raise();
  return ran;
}

void VellCommandGUI::Complete() {
  // Prefix() gives back the typed text as long as the line is still what Tab made of it, so
  // repeated Tabs walk through the matches. With the names play_a and play_b, "pl" becomes play_a,
  // then play_b, then play_a again. Without a match the line stays.
  mTypedPrefix = Prefix();
  input = VellCommand::GetAutoCompletionCommand(mTypedPrefix, input).value_or(input);
  mCompleted = input;
}

void VellCommandGUI::Recall(int back) {
  if (mHistoryIndex < 0) mInputCopy = input;
  // With three stored lines the index runs from -1 to 2, and further steps stay at the ends. Back
  // at -1 the copy made on leaving it returns; edits to a recalled line are not kept.
  mHistoryIndex = std::clamp(mHistoryIndex + back, -1, VellCommand::HistoryNum() - 1);
  input = mHistoryIndex < 0 ? mInputCopy : VellCommand::GetHistory(mHistoryIndex);
  OnReceiveDownAndUpEvent.Raise(input);
}

void VellCommandGUI::Escape() {
  SetOpen(false);
  input.clear();
  mHistoryIndex = -1;
  OnReceiveEscapeEvent.Raise();
}

bool VellCommandGUI::SetTarget(const std::string& path) {
  // An empty path skips the search and clears the target. A failed search returns before
  // SetCallee, so the former target stays.
  engine::Object* object = path.empty() ? nullptr : engine::Scenes::Find(path);
  if (!object && !path.empty()) {
    Print(Kind::Failure, fmt::format("Can not find object \"{}\"", path));
    return false;
  }
  mTargetPath = path;
  VellCommand::SetCallee(object);
  return true;
}

std::string VellCommandGUI::LastAnswer() const {
  std::string answer;
  // Each entered line empties the answer gathered so far, which leaves only what follows the last
  // one.
  for (const Line& line : mOutput) answer = line.kind == Kind::Entered ? "" : std::move(answer) + line.text + '\n';
  return answer;
}

void VellCommandGUI::Print(Kind kind, std::string text) {
  mOutput.push_back({kind, std::move(text)});
  if (mOutput.size() > MaxOutputLines) mOutput.pop_front();
  mHasNewOutput = true;
}

void VellCommandGUI::Draw() {
  const ImVec2 screen = ImGui::GetIO().DisplaySize, size{screen.x, screen.y * 0.45f};
  ImGui::SetNextWindowPos({0, (screen.y - size.y) * verticalPos}, ImGuiCond_Appearing);
  ImGui::SetNextWindowSize(size, ImGuiCond_Appearing);
  bool stays = true;
  // The close button clears `stays`; that is acted on after End, together with the back-quote key.
  ImGui::Begin("Console", &stays, ImGuiWindowFlags_NoCollapse);
  // While a field has the keys the game does not see them, so they are read here. The one that opened it is not. ImGui
  // knows a key by its scancode too, which is what engine::Key holds.
  const bool hearsKeys = !std::exchange(mHasJustOpened, false);
  DrawTarget();
  DrawOutput();
  DrawCompletions();
  DrawInput();
  if (hearsKeys && ImGui::IsKeyPressed(ImGuiKey(engine::Key::Escape), false)) Escape();
  // Keeps the place to which the panel was dragged for its next opening, as a share of the free
  // height: on a screen 1000 high the panel takes 450, so a top edge at 275 gives 0.5.
  verticalPos = std::clamp(ImGui::GetWindowPos().y / (screen.y - size.y), 0.0f, 1.0f);
  ImGui::End();
  if (!stays || (hearsKeys && ImGui::IsKeyPressed(ImGuiKey(BackQuote), false))) Toggle();
}

void VellCommandGUI::DrawTarget() {
  if (TextField("Target", mTargetPath, 260, ImGuiInputTextFlags_EnterReturnsTrue)) SetTarget(mTargetPath);
  ImGui::SameLine();
  const engine::Object* target = VellCommand::Callee();
  ImGui::TextDisabled("%s", target ? target->Path().c_str() : "none: enter the name or path of an object");
  ImGui::Separator();
}

// Leaves room for the line, and for the commands that begin with it.
void VellCommandGUI::DrawOutput() {
  constexpr ImVec4 (*ColourOf)(Kind) = [](Kind kind) {
    return kind == Kind::Failure ? ErrorInk : kind == Kind::Entered ? ImVec4(1, 0.85f, 0.4f, 1) : ImVec4(1, 1, 1, 1);
  };
  // A negative height leaves that much free at the bottom. DrawCompletions must therefore show the
  // same list as is counted here.
  const float list = float(Completions().size()) * ImGui::GetTextLineHeightWithSpacing();
  ImGui::BeginChild("output", {0, -ImGui::GetFrameHeightWithSpacing() - list});
  if (mOutput.empty()) ImGui::TextDisabled("\"help\" lists the commands. Tab completes, Up and Down recall.");
  for (const Line& line : mOutput) {
    ImGui::PushStyleColor(ImGuiCol_Text, ColourOf(line.kind));
    ImGui::TextWrapped("%s", line.text.c_str());
    ImGui::PopStyleColor();
  }
  // Scrolls to the end only after new output, so that older lines can be read in between.
  if (std::exchange(mHasNewOutput, false)) ImGui::SetScrollHereY(1);
  ImGui::EndChild();
}

// A window of the list that holds the name on the line.
std::vector<const VellCommandObject*> VellCommandGUI::Completions() const {
  const std::vector<std::string> words = VellCommand::ParseArguments(Prefix());
  if (words.empty()) return {};
  std::vector<const VellCommandObject*> found = VellCommand::GetAutoCompletionCommandObjects(words[0]);
  // Once arguments follow, the name is complete, and only commands spelt exactly so remain. The
  // stable sort below keeps those of equal name in their listed order.
  if (words.size() > 1) std::erase_if(found, [&](const auto* entry) { return entry->Name != words[0]; });
  std::ranges::stable_sort(found, {}, [](const auto* entry) { return engine::LowerCase(entry->Name); });
  const auto shown = std::ranges::find(found, input, &VellCommandObject::Name);
  // Moves the window just far enough to make the completed name its last row: at index 10 with 8
  // rows, the first 3 entries go and the name lands at index 7.
  if (shown != found.end() && shown - found.begin() >= popupListMaxDisplayItemNum)
    found.erase(found.begin(), shown - (popupListMaxDisplayItemNum - 1));
  found.resize(std::min<size_t>(found.size(), popupListMaxDisplayItemNum));
  return found;
}

void VellCommandGUI::DrawCompletions() {
  ImGui::PushStyleColor(ImGuiCol_Text, ImVec4(0.55f, 0.8f, 1, 1));
  for (const VellCommandObject* entry : Completions()) {
    // The entry's address is the ID, because commands may share a name.
    ImGui::PushID(entry);
    if (ImGui::Selectable(entry->ToString().c_str(), entry->Name == input)) {
      input = entry->Name + ' ';
      mWantsFocus = true;
    }
    ImGui::PopID();
  }
  ImGui::PopStyleColor();
}

void VellCommandGUI::DrawInput() {
  constexpr int Flags = ImGuiInputTextFlags_EnterReturnsTrue | ImGuiInputTextFlags_CallbackCompletion |
                        ImGuiInputTextFlags_CallbackHistory | ImGuiInputTextFlags_CallbackCharFilter |
                        ImGuiInputTextFlags_CallbackAlways;
  char buffer[512]{};
  // Copies at most 511 characters and adds no terminator; the zeroed array provides it.
  input.copy(buffer, sizeof buffer - 1);
  // The wish stays set until OnEdit runs, which happens only once the field is active.
  if (mWantsFocus) ImGui::SetKeyboardFocusHere();
  ImGui::SetNextItemWidth(-1);
  const auto onEdit = [](ImGuiInputTextCallbackData* field) {
    return static_cast<VellCommandGUI*>(field->UserData)->OnEdit(*field);
  };
  if (!ImGui::InputText("##line", buffer, sizeof buffer, Flags, onEdit, this)) return;
  input = buffer;
  Submit();
  ImGui::SetKeyboardFocusHere(-1);  // Enter has ended the editing
}

// The field keeps a text of its own while it has the focus; `input` follows it, and leads it after a key.
int VellCommandGUI::OnEdit(ImGuiInputTextCallbackData& field) {
  // Drops the back-quote character, so the key that closes the panel does not also type. `Buf` is
  // not filled in for this event, hence the early return.
  if (field.EventFlag == ImGuiInputTextFlags_CallbackCharFilter) return field.EventChar == '`';
  const bool gotFocus = std::exchange(mWantsFocus, false);
  input = field.Buf;
  if (field.EventFlag == ImGuiInputTextFlags_CallbackCompletion) Complete();
  if (field.EventFlag == ImGuiInputTextFlags_CallbackHistory) Recall(field.EventKey == ImGuiKey_UpArrow ? 1 : -1);
  if (input != field.Buf) {
    field.DeleteChars(0, field.BufTextLen);
    field.InsertChars(0, input.c_str());
  }
  // A field that is focused by code starts with all its text selected, and the next character
  // would replace a name just picked from the list.
  if (gotFocus) {
    field.ClearSelection();
    field.CursorPos = field.BufTextLen;
  }
  return 0;
}

}  // namespace tools
