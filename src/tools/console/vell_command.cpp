#include "tools/console/vell_command.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "tools/console/command.h"

namespace tools {
namespace {

using engine::Component;
using engine::LowerCase;

// All commands. Those of one name stand together, at the place of the first.
std::vector<VellCommandObject> sEntries;

struct CommandLine {
  std::vector<std::string> arguments;
  bool printResult = false, allObjects = false;
};

CommandLine ReadFlags(const std::vector<std::string>& pieces) {
  CommandLine line;
  auto next = pieces.begin() + 1;
  for (; next != pieces.end() && (*next == "-p" || *next == "-a" || *next == "-ap" || *next == "-pa"); ++next) {
    line.printResult |= *next != "-a";
    line.allObjects |= *next != "-p";
  }
  line.arguments.assign(next, pieces.end());
  return line;
}

void RunOnAll(const VellCommandObject& entry, const CommandLine& line) {
  std::vector<engine::Ref<Component>> targets;  // a call may destroy those after it
  for (Component* component : engine::Scenes::FindAll<Component>())
    if (entry.runsOn(*component)) targets.emplace_back(component);
  for (const auto& target : targets)
    if (target) entry.Call(line.arguments, target.Get(), line.printResult);
}

void RunEntry(const VellCommandObject& entry, const CommandLine& line) {
  if (entry.IsStatic()) return entry.Call(line.arguments, nullptr, line.printResult);
  if (line.allObjects) return RunOnAll(entry, line);
  const std::string& path = entry.GameObjFullName;
  const engine::Object* object = path.empty() ? VellCommand::Callee() : engine::Scenes::Find(path);
  if (!object) throw VellCommandException("Missing game object to execute command");
  const auto components = object->Components();
  const auto found = std::ranges::find_if(components, [&](const auto& one) { return entry.runsOn(*one); });
  entry.Call(line.arguments, found == components.end() ? nullptr : found->get(), line.printResult);
}

}  // namespace

void VellCommand::Init() {
  RegisterAllCommandObjects();
  if (!std::filesystem::exists(HistoryFile())) engine::Files::WriteWhole(HistoryFile(), "");
  ReadHistoryFile();
}

void VellCommand::Deinit() { SaveHistoryFile(); }

void VellCommand::RegisterAllCommandObjects() {
  sEntries.clear();
  RegisterAllCommandObjects(AllCommands());
}

void VellCommand::RegisterAllCommandObjects(std::vector<VellCommandObject> module) {
  for (VellCommandObject& entry : module) {
    const auto last = std::ranges::find(sEntries.rbegin(), sEntries.rend(), entry.Name, &VellCommandObject::Name);
    sEntries.insert(last == sEntries.rend() ? sEntries.end() : last.base(), std::move(entry));
  }
}

bool VellCommand::ConstainsCommand(std::string_view commandName) {
  return std::ranges::count(sEntries, commandName, &VellCommandObject::Name) > 0;
}

std::vector<std::string> VellCommand::ParseArguments(std::string_view commandLine) {
  return SplitOutsideQuotes(commandLine, engine::WhiteSpace);
}

void VellCommand::Execute(const std::string& command) {
  AddHistory(command);
  const std::vector<std::string> pieces = ParseArguments(command);
  if (pieces.empty()) return;
  const CommandLine line = ReadFlags(pieces);
  std::string failure = fmt::format("Can not find command \"{}\"", pieces[0]);
  for (const VellCommandObject& entry : sEntries) {
    if (entry.Name != pieces[0]) continue;
    try {
      return RunEntry(entry, line);
    } catch (const VellCommandException& error) {
      failure = error.what();
    }
  }
  throw VellCommandException(failure);
}

void VellCommand::OutputAllCommnd(const std::string& command) {
  for (const std::string& line : GetAutoCompletionCommands(command)) engine::Log::Info("{}", line);
}

void VellCommand::SetCallee(engine::Object* callee) {
  if (callee == Callee()) return;
  mCallee = callee;
  OnChangeCallee.Raise(callee);
}

void VellCommand::AddHistory(std::string command) {
  mHistory.push_back(std::move(command));
  if (HistoryNum() > MaxHistoryNum) mHistory.pop_front();
}

std::string VellCommand::GetHistory(int i) { return i >= 0 && i < HistoryNum() ? mHistory.rbegin()[i] : ""; }

std::filesystem::path VellCommand::HistoryFile() { return engine::Files::DataDir() / "cache" / "vellcommand.history"; }

void VellCommand::ReadHistoryFile() {
  const std::string text = engine::Files::Read(HistoryFile()).value_or("");
  std::vector<std::string_view> lines = engine::Split(text, "\n");
  if (lines.back().empty()) lines.pop_back();  // what follows the last line feed
  for (const std::string_view line : lines) AddHistory(std::string(line));
}

void VellCommand::SaveHistoryFile() {
  std::string text;
  for (const std::string& line : mHistory) text += line + '\n';
  engine::Files::WriteWhole(HistoryFile(), text);
}

std::vector<const VellCommandObject*> VellCommand::GetAutoCompletionCommandObjects(std::string_view commandName) {
  const std::string prefix = LowerCase(commandName);
  std::vector<const VellCommandObject*> found;
  for (const VellCommandObject& entry : sEntries)
    if (LowerCase(entry.Name).starts_with(prefix)) found.push_back(&entry);
  return found;
}

std::vector<std::string> VellCommand::GetAutoCompletionCommands(std::string_view command) {
  std::vector<std::string> lines;
  for (const VellCommandObject* entry : GetAutoCompletionCommandObjects(command)) lines.push_back(entry->ToString());
  return lines;
}

std::optional<std::string> VellCommand::GetAutoCompletionCommand(std::string_view command,
                                                                 std::string_view fullCommand) {
  std::vector<std::string> names;
  for (const VellCommandObject* entry : GetAutoCompletionCommandObjects(command))
    if (names.empty() || names.back() != entry->Name) names.push_back(entry->Name);
  if (names.empty()) return {};
  std::ranges::stable_sort(names, {}, LowerCase);
  const auto shown = std::ranges::find(names, fullCommand);
  return shown == names.end() || shown + 1 == names.end() ? names.front() : shown[1];
}

}  // namespace tools
