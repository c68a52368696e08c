/*
 * Completes a console command, runs it and describes it for a listing. Says, On and Defaults
 * return the command itself, so they can be chained after Command(). Call hands the typed words to
 * the stored `invoke`, which fetches each one back through Argument before the operation runs.
 */
#include "tools/console/command.h"

#include <fmt/ranges.h>

#include "engine/base/log.h"

namespace tools {

VellCommandObject& VellCommandObject::Says(std::string help) {
  Help = std::move(help);
  return *this;
}

VellCommandObject& VellCommandObject::On(std::string path) {
  GameObjFullName = std::move(path);
  return *this;
}

VellCommandObject& VellCommandObject::Defaults(std::vector<std::string> texts) {
  defaults = std::move(texts);
  return *this;
}

void VellCommandObject::Call(std::span<const std::string> paramStr, engine::Component* callee, bool printResult) const {
  const Result result = invoke(*this, paramStr, callee);
  if (printResult) engine::Log::Info("{}", result.value_or("No return value"));
}

const std::string& VellCommandObject::Argument(std::span<const std::string> typed, size_t index) const {
  if (index < typed.size()) return typed[index];
  // Defaults belong to the last parameters: with three parameters and one default, index 2 takes
  // defaults[0], while a missing index 1 throws. More defaults than parameters would make this
  // unsigned subtraction wrap round.
  const size_t required = parameters.size() - defaults.size();
  if (index >= required) return defaults.at(index - required);
  throw VellCommandException(fmt::format("Missing argument '#{}' when call method {}", index, Method));
}

std::string VellCommandObject::ParametersInfoString() const { return fmt::format("{}", fmt::join(parameters, " ")); }

std::string VellCommandObject::ToString() const {
  return fmt::format("{:<10} {}   {}", Name, ParametersInfoString(), Help.empty() ? "" : '"' + Help + '"');
}

}  // namespace tools
