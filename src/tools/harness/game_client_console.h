// Lists every call to the game server and every answer, and the last lines of the log. Shift+Q opens the first list and
// Shift+E the second; so do four fingers, or three, that rest on the screen for three seconds. Passwords are masked.
#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/scene/singleton.h"
#include "proto/record_type.h"

namespace tools {

class GameClientConsole : public engine::Singleton<GameClientConsole> {
 public:
  struct LogEntry {
    std::string title;    // "REQ [3:07:09.1234] PlayerLogin+request"
    std::string content;  // as JSON
  };
  static constexpr int ShownCharacters = 1200;

  engine::Vec2 wndSize{500, 300};  // of the list of messages, in pixels
  std::vector<LogEntry> Message;
  std::string text;  // of the message that is picked; empty: none
  bool autoScroll = true;
  bool isNetPackageVisiable = false, isHistoryLogVisiable = false;  // if both are true, the first is shown

  void AddMessage(std::string title, std::string content);
  void Pick(const LogEntry& entry) { text = text == entry.content ? "" : entry.content; }
  static std::filesystem::path ExportFile();
  void Export() const;  // all of `text`

  void Created() override;
  void Update() override;

 private:
  void Record(std::string_view direction, proto::RecordRef package);
  void ReadGestures();
  void Draw();
  void DrawMessages();
  void DrawDetail();
  void DrawHistory();

  float mTouchTime = 0;  // seconds for which the screen has been touched without a break
  bool mDraws = false, mScrollsToEnd = false;
};

}  // namespace tools
