// The developer console without its panel: the commands by name, the lines that were entered, and completion.
//
//   play_effect -p 10005 3,4     "-p" directly after the name prints the result
//   PlayFadeIn -a                "-a" runs it on every active component that can; "-ap" and "-pa" do both
//
// Without "-a" a command of a component runs on the object that it names itself, or else on the current target.
#pragma once
#include <deque>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/object.h"

namespace tools {

struct VellCommandObject;

// The game's commands, in the order in which they are listed and tried (commands.cpp).
std::vector<VellCommandObject> AllCommands();

struct VellCommand {
  static constexpr int MaxHistoryNum = 100;

  static void Init();                       // registers all commands and reads the history file
  static void Deinit();                     // writes that file
  static void RegisterAllCommandObjects();  // in place of those before
  static void RegisterAllCommandObjects(std::vector<VellCommandObject> module);  // in addition to them
  static bool ConstainsCommand(std::string_view commandName);

  // Runs a line. Commands with the same name are tried in order, until one does not throw a VellCommandException; if
  // all do, the last exception is thrown on. Other exceptions are thrown on at once.
  static void Execute(const std::string& command);
  static std::vector<std::string> ParseArguments(std::string_view commandLine);
  static void OutputAllCommnd(const std::string& command);  // logs the entries whose names begin so

  static engine::Object* Callee() { return mCallee.Get(); }  // the current target; null: none, or it is gone
  static void SetCallee(engine::Object* callee);
  static inline engine::Event<engine::Object*> OnChangeCallee;

  static void AddHistory(std::string command);
  static int HistoryNum() { return static_cast<int>(mHistory.size()); }
  static std::string GetHistory(int i);             // 0 is the newest; empty when there is no such line
  static void CleanHistory() { mHistory.clear(); }  // the file stays as it is
  static std::filesystem::path HistoryFile();
  static void ReadHistoryFile();
  static void SaveHistoryFile();

  // Names are run as they are spelt, but completed in any letter case.
  static std::vector<const VellCommandObject*> GetAutoCompletionCommandObjects(std::string_view commandName);
  static std::vector<std::string> GetAutoCompletionCommands(std::string_view command);  // as lines of a listing
  // Of the names that begin with `command`, in alphabetical order, the one after `fullCommand`, or else the first.
  static std::optional<std::string> GetAutoCompletionCommand(std::string_view command, std::string_view fullCommand);

 private:
  static inline engine::Ref<engine::Object> mCallee;
  static inline std::deque<std::string> mHistory;  // the oldest first
};

}  // namespace tools
