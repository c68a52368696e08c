/*
 * Collects the traffic with the game server and the recent log lines, and draws one of the two
 * lists over the game. Created() subscribes to the client and the log, so both lists fill whether
 * or not a panel is open. Update() turns keys and touches into two flags and hooks Draw() to the
 * renderer only while one of them is set. The buttons in the panels clear the flags, and the next
 * Update() unhooks the drawing. Picking a message copies its content into `text`, which opens the
 * detail pane and is what Export() writes.
 */
#include "tools/harness/game_client_console.h"

#include <imgui.h>

#include "core/log.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/device/input.h"
#include "engine/draw/renderer.h"
#include "engine/widgets/text_input.h"
#include "net/game_client.h"
#include "proto/sproto.h"
#include "tools/console/dev_panel.h"

namespace tools {
namespace {

using engine::Input;
using engine::Key;
using engine::Time;

constexpr float MessageRowHeight = 30;

// "[3:07:09.1234] ", on a clock of twelve hours.
std::string WallClockStamp() {
  const int64_t utc = Time::DeviceTicks();
  const int64_t seconds = utc / Time::TicksPerSecond + Time::DeviceZone(utc);
  // Adding 11 before the remainder and 1 after it maps hour 0 to 12, 12 to 12 and 13 to 1, so no
  // hour is ever shown as 0.
  return fmt::format("[{}:{:02}:{:02}.{:04}] ", (seconds / 3600 + 11) % 12 + 1, seconds / 60 % 60, seconds % 60,
                     utc % Time::TicksPerSecond / 1000);
}

void KeepInLogHistory(const engine::LogEntry& entry) {
  auto& lines = core::Log::historyMessages;
  if (entry.level == engine::LogLevel::Debug) return;
  lines.push_back(core::Log::TimeStamp() + ' ' + entry.text);
  // Each call adds one line and drops at most one, so a list that has reached its limit stays
  // there.
  if (lines.size() > core::Log::maxHistoryMessages) lines.pop_front();
}

void BeginFixedWindow(const char* name, ImVec2 corner, ImVec2 size, ImGuiWindowFlags flags = 0) {
  // Position and size are set anew in each frame, so the windows follow a change of screen size.
  // The caller has to end the window with ImGui::End().
  ImGui::SetNextWindowPos(corner);
  ImGui::SetNextWindowSize(size);
  ImGui::Begin(name, nullptr,
               flags | ImGuiWindowFlags_NoTitleBar | ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoMove);
}

}  // namespace

void GameClientConsole::Created() {
  net::GameClient& client = net::GameClient::Instance();
  client.OnSendEvent.Add(this, [this](uint32_t, proto::RecordRef package) { Record("REQ ", package); });
  client.OnReceiveEvent.Add(this, [this](uint32_t, proto::RecordRef package) { Record("RES", package); });
  engine::Log::written.Add(this, [](const engine::LogEntry& entry) { KeepInLogHistory(entry); });
}

void GameClientConsole::Record(std::string_view direction, proto::RecordRef package) {
  // Cuts off what stands before the first dot: "a.PlayerLogin" gives "PlayerLogin". Without a dot,
  // npos + 1 wraps to 0 and the whole name stays.
  const std::string_view name = package.type.name.substr(package.type.name.find('.') + 1);
  AddMessage(fmt::format("{}{}{}", direction, WallClockStamp(), name), proto::ToJson(package));
}

void GameClientConsole::AddMessage(std::string title, std::string content) {
  Message.push_back({std::move(title), std::move(content)});
  // The wish to scroll is kept until DrawMessages() takes it, so messages that come while the
  // panel is hidden still count. Switching autoScroll off affects later messages only.
  mScrollsToEnd |= autoScroll;
}

std::filesystem::path GameClientConsole::ExportFile() { return engine::Files::DataDir() / "proto.json"; }

void GameClientConsole::Export() const {
  if (engine::Files::WriteWhole(ExportFile(), text)) engine::Log::Info("Write to {}", ExportFile().string());
}

void GameClientConsole::Update() {
  ReadGestures();
  const bool isOpen = isNetPackageVisiable || isHistoryLogVisiable;
  // Stores the new state and compares it with the old one, so Draw() is added or removed once per
  // change and not in each frame.
  if (std::exchange(mDraws, isOpen) == isOpen) return;
  if (isOpen)
    engine::Renderer::drawPanels.Add({this, &GameClientConsole::Draw});
  else
    engine::Renderer::drawPanels.Remove({this, &GameClientConsole::Draw});
}

void GameClientConsole::ReadGestures() {
  constexpr float RestSeconds = 3;
  const bool isShortcut = Input::Held(Key::Shift) && !engine::TextInput::Focused();  // else it is a capital letter
  const size_t fingers = Input::Touches().size();
  // The time starts with the first finger and falls back to 0 only when the last one lifts.
  // Fingers that join later do not start it anew.
  mTouchTime = fingers > 0 ? mTouchTime + Time::realDelta : 0;
  const size_t resting = mTouchTime > RestSeconds ? fingers : 0;
  if ((isShortcut && Input::WentDown(Key::Q)) || resting == 4)
    isNetPackageVisiable = true;
  else if ((isShortcut && Input::WentDown(Key::E)) || resting == 3)
    isHistoryLogVisiable = true;
}

void GameClientConsole::Draw() {
  // If both flags are set, the log appears once the messages are hidden. Hiding them leaves `text`
  // as it is, so the picked message is there again on reopening.
  if (isNetPackageVisiable) {
    DrawMessages();
    if (!text.empty()) DrawDetail();
  } else if (isHistoryLogVisiable) {
    DrawHistory();
  }
}

void GameClientConsole::DrawMessages() {
  constexpr float StripHeight = 36;
  // On a screen 720 high with a list of 300, the list begins at 420 and the strip with the
  // controls at 384.
  const float top = ImGui::GetIO().DisplaySize.y - wndSize.y;
  BeginFixedWindow("Network", {0, top - StripHeight}, {200, StripHeight});
  if (ImGui::Button("Hide")) isNetPackageVisiable = false;
  ImGui::SameLine();
  ImGui::Checkbox("Auto Scroll", &autoScroll);
  ImGui::End();

  BeginFixedWindow("Messages", {0, top}, {wndSize.x, wndSize.y}, ImGuiWindowFlags_AlwaysVerticalScrollbar);
  ImGui::PushStyleVar(ImGuiStyleVar_ButtonTextAlign, {0, 0.5f});
  // Only the rows in view are drawn, however long the list is. The clipper relies on rows of equal
  // height, which MessageRowHeight gives.
  ImGuiListClipper rows;
  rows.Begin(int(Message.size()));
  while (rows.Step()) {
    for (int i = rows.DisplayStart; i < rows.DisplayEnd; ++i) {
      const LogEntry& entry = Message[size_t(i)];
      // Titles can be equal, so the index tells the buttons apart.
      ImGui::PushID(i);
      ImGui::PushStyleColor(ImGuiCol_Text, i % 2 == 0 ? ImVec4(0, 1, 1, 1) : ImVec4(1, 1, 0, 1));
      if (ImGui::Button(entry.title.c_str(), {-1, MessageRowHeight})) Pick(entry);
      ImGui::PopStyleColor();
      ImGui::PopID();
    }
  }
  ImGui::PopStyleVar();
  // Stands after the last row, because it scrolls to the place where the next item would go. The
  // wish is cleared at once, so the user can scroll back up afterwards.
  if (std::exchange(mScrollsToEnd, false)) ImGui::SetScrollHereY(1);
  ImGui::End();
}

void GameClientConsole::DrawDetail() {
  const ImVec2 screen = ImGui::GetIO().DisplaySize;
  BeginFixedWindow("Message", {wndSize.x, screen.y - wndSize.y}, {screen.x - wndSize.x, wndSize.y});
  // Finds the byte at which the shown part ends by stepping from character to character, as the
  // precision of "%.*s" counts bytes.
  size_t end = 0;
  for (int i = 0; i < ShownCharacters; ++i) end = engine::NextCharacter(text, end);
  ImGui::BeginChild("text", {0, -ImGui::GetFrameHeightWithSpacing()});
  ImGui::TextWrapped("%.*s", int(end), text.c_str());
  ImGui::EndChild();
  if (ImGui::Button("Export")) Export();
  ImGui::End();
}

void GameClientConsole::DrawHistory() {
  const ImVec2 screen = ImGui::GetIO().DisplaySize;
  BeginFixedWindow("Log", {0, 0}, screen);
  ImGui::SetWindowFontScale(DevPanel::Scale());
  // Leaves a tenth of the screen below the lines, 108 pixels of 1080, which the Close button then
  // fills.
  ImGui::BeginChild("lines", {0, -screen.y * 0.1f}, false, ImGuiWindowFlags_AlwaysVerticalScrollbar);
  for (const std::string& line : core::Log::historyMessages) ImGui::TextWrapped("%s", line.c_str());
  ImGui::EndChild();
  if (ImGui::Button("Close", {-1, -1})) isHistoryLogVisiable = false;
  ImGui::End();
}

}  // namespace tools
