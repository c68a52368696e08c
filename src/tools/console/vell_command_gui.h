// The panel of the command console. The back-quote key opens and closes it, Tab completes a name, Up and Down walk
// through the history, and Escape drops the line and closes the panel.
#pragma once
#include <deque>
#include <string>

#include "engine/base/log.h"
#include "engine/device/input.h"
#include "engine/scene/singleton.h"

struct ImGuiInputTextCallbackData;

namespace tools {

struct VellCommandObject;

class VellCommandGUI : public engine::Singleton<VellCommandGUI> {
 public:
  struct Line {
    enum class Kind { Entered, Printed, Failure } kind;
    std::string text;
  };
  static constexpr engine::Key BackQuote{53};
  static constexpr size_t MaxOutputLines = 500;
  static constexpr int popupListMaxDisplayItemNum = 8;

  std::string input;      // the line that is being edited
  float verticalPos = 0;  // 0: at the top of the screen, 1: at its bottom

  engine::Event<const std::string&> OnReceiveDownAndUpEvent;  // with the line that is shown then
  engine::Event<> OnReceiveEnterEvent, OnReceiveEscapeEvent, OnReceiveBackQuotaEvent;

  bool IsOpen() const { return mIsOpen; }
  void SetOpen(bool open);

  // What the keys do.
  bool Submit();  // false: the line was refused or has failed, and the output says why
  void Complete();
  void Recall(int back);  // 1: one line older, -1: one newer; after the newest comes what was being typed
  void Escape();
  void Toggle();

  bool SetTarget(const std::string& path);  // false, and no change, when there is no such object; empty: none
  const std::deque<Line>& Output() const { return mOutput; }
  std::string LastAnswer() const;  // all that was printed since the last line was entered

  void Created() override;
  void Destroyed() override;

 private:
  void Print(Line::Kind kind, std::string text);
  void Draw();
  void DrawTarget();
  void DrawOutput();
  void DrawInput();
  void DrawCompletions();
  std::vector<const VellCommandObject*> Completions() const;
  int OnEdit(ImGuiInputTextCallbackData& field);
  const std::string& Prefix() const { return input == mCompleted ? mTypedPrefix : input; }

  std::deque<Line> mOutput;
  std::string mInputCopy;                // what was typed before the walk through the history
  std::string mTypedPrefix, mCompleted;  // what Tab has completed, and to what
  std::string mTargetPath;
  int mHistoryIndex = -1;  // -1: no stored line is shown
  bool mIsOpen = false, mHasJustOpened = false, mIsRunning = false;
  bool mWantsFocus = false, mHasNewOutput = false;
};

}  // namespace tools
