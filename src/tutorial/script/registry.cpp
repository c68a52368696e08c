#include "tutorial/script/registry.h"

#include <map>

#include "app/landing/landing.h"
#include "engine/scene/singleton.h"
#include "engine/scene/type.h"
#include "state/game_data.h"
#include "tutorial/overlay/tutorial.h"

namespace tutorial {
namespace {

std::multimap<std::string_view, int>& KnownScripts() {
  static std::multimap<std::string_view, int> ids;
  return ids;
}

struct PassedOverScripts : engine::Singleton<PassedOverScripts> {
  static std::pair<std::int64_t, std::string> Key(std::string_view className) {
    return {state::GameData::Player.Id, std::string(className)};
  }
  std::map<std::pair<std::int64_t, std::string>, Registry::Until> scripts;  // by player and class name
};

[[maybe_unused]] const bool loginsHeard = [] {
  app::Landing::started.Add([] {
    std::erase_if(PassedOverScripts::Instance().scripts,
                  [](const auto& script) { return script.second == Registry::Until::NextLogin; });
  });
  return true;
}();

}  // namespace

bool Registry::Add(std::string_view className, int id) {
  KnownScripts().emplace(className, id);
  return true;
}

int Registry::IdOf(std::string_view className) {
  const auto found = KnownScripts().find(className);
  return found != KnownScripts().end() ? found->second : 0;
}

bool Registry::Has(int id) {
  bool known = false;
  for (const auto& [className, itsId] : KnownScripts()) {
    if (itsId != id) continue;
    if (IsPassedOver(className)) return false;
    known = true;
  }
  return known;
}

engine::Object* Registry::Make(std::string_view className) {
  const engine::Type* type = KnownScripts().contains(className) ? engine::Type::Find(className) : nullptr;
  if (!type || IsPassedOver(className) || Tutorial::IsExist()) return nullptr;
  engine::Object& overlay = Tutorial::Make().GetObject();
  overlay.Add(*type);
  return &overlay;
}

void Registry::PassOver(std::string_view className, Until until) {
  PassedOverScripts::Instance().scripts[PassedOverScripts::Key(className)] = until;
}

bool Registry::IsPassedOver(std::string_view className) {
  return PassedOverScripts::IsExist() &&
         PassedOverScripts::Instance().scripts.contains(PassedOverScripts::Key(className));
}

}  // namespace tutorial
