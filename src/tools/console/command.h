// A command of the developer console, made from a function: its parameter types say how the typed words are read.
//
//   Command("TestAsin", "TestAsin", &FInt::TestAsin)                              static: runs without a target
//   Command("play_sfx", "Play", &SFXManager::Play).Defaults({"0"}).On("__SFXManager")
//   Command("Next", "Play", +[](Dialogs& dialogs) { ... })                        a component first: the target
#pragma once
#include <functional>
#include <optional>
#include <span>
#include <tuple>

#include "tools/console/command_values.h"

namespace tools {

struct VellCommandObject {
  using Result = std::optional<std::string>;  // as text; none: the operation returns nothing

  std::string Name;
  std::string Method;  // the operation's name, for messages
  std::string Help;
  std::string GameObjFullName;  // of the object whose component runs it; empty: the console's current target
  std::string Type;             // the class of that component; empty for a static operation

  std::vector<std::string> parameters;  // the names of their types
  std::vector<std::string> defaults;    // of the last parameters, as they would be typed
  bool (*runsOn)(const engine::Component&) = nullptr;
  std::function<Result(const VellCommandObject&, std::span<const std::string>, engine::Component*)> invoke;

  VellCommandObject& Says(std::string help);
  VellCommandObject& On(std::string path);
  VellCommandObject& Defaults(std::vector<std::string> texts);

  bool IsStatic() const { return !runsOn; }
  // All arguments are read before the operation runs. With `printResult` its result goes to the log.
  void Call(std::span<const std::string> paramStr, engine::Component* callee, bool printResult) const;
  const std::string& Argument(std::span<const std::string> typed, size_t index) const;  // or its default
  std::string ParametersInfoString() const;
  std::string ToString() const;  // its line in a listing
};

namespace command_detail {

template <class... P>
auto ReadAll([[maybe_unused]] const VellCommandObject& entry, [[maybe_unused]] std::span<const std::string> typed) {
  [[maybe_unused]] size_t next = 0;
  // Braces read from the left, so the first wrong argument is the one that is reported.
  return std::tuple<std::decay_t<P>...>{ReadValue<std::decay_t<P>>(entry.Argument(typed, next++))...};
}

template <class F, class Values>
VellCommandObject::Result Apply(F operation, Values values) {
  if constexpr (std::is_void_v<decltype(std::apply(operation, values))>) {
    std::apply(operation, values);
    return {};
  } else {
    return PrintValue(std::apply(operation, values));
  }
}

// `Target` is void for a static operation.
template <class Target, class... P, class F>
VellCommandObject Make(std::string name, std::string method, F operation) {
  VellCommandObject made{.Name = std::move(name), .Method = std::move(method)};
  made.parameters = {ValueName<std::decay_t<P>>()...};
  if constexpr (!std::is_void_v<Target>) {
    made.Type = engine::ClassName(typeid(Target));
    made.runsOn = [](const engine::Component& one) { return dynamic_cast<const Target*>(&one) != nullptr; };
  }
  made.invoke = [operation](const VellCommandObject& entry, std::span<const std::string> typed,
                            [[maybe_unused]] engine::Component* callee) {
    auto values = ReadAll<P...>(entry, typed);
    if constexpr (std::is_void_v<Target>) {
      return Apply(operation, std::move(values));
    } else {
      if (!callee) throw VellCommandException(fmt::format("Missing component \"{}\" to execute command", entry.Type));
      return Apply(operation, std::tuple_cat(std::tie(static_cast<Target&>(*callee)), std::move(values)));
    }
  };
  return made;
}

}  // namespace command_detail

template <class R, class... P>
VellCommandObject Command(std::string name, std::string method, R (*operation)(P...)) {
  return command_detail::Make<void, P...>(std::move(name), std::move(method), operation);
}
template <class R, std::derived_from<engine::Component> C, class... P>
VellCommandObject Command(std::string name, std::string method, R (*operation)(C&, P...)) {
  return command_detail::Make<C, P...>(std::move(name), std::move(method), operation);
}
template <class R, class C, class... P>
VellCommandObject Command(std::string name, std::string method, R (C::*operation)(P...)) {
  return command_detail::Make<C, P...>(std::move(name), std::move(method), operation);
}
template <class R, class C, class... P>
VellCommandObject Command(std::string name, std::string method, R (C::*operation)(P...) const) {
  return command_detail::Make<C, P...>(std::move(name), std::move(method), operation);
}

}  // namespace tools
