#include "tutorial/script/registry.h"

#include <map>
#include <set>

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
  static std::set<std::string, std::less<>>& OfPlayer() { return Instance().byPlayer[state::GameData::Player.Id]; }
  std::map<std::int64_t, std::set<std::string, std::less<>>> byPlayer;
};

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

void Registry::PassOver(std::string_view className) { PassedOverScripts::OfPlayer().emplace(className); }

bool Registry::IsPassedOver(std::string_view className) {
  return PassedOverScripts::IsExist() && PassedOverScripts::OfPlayer().contains(className);
}

}  // namespace tutorial
