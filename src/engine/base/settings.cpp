/*
 * Keeps the settings as one JSON object in memory, loaded from the file at first access through
 * Values(). Put() and Remove() only mark the store as changed; Flush() writes it as a whole. When
 * the file is out of reach, or is damaged and cannot be kept aside, values still work in memory
 * but are not written over it.
 */
#include "engine/base/settings.h"

#include <nlohmann/json.hpp>

#include "engine/base/files.h"
#include "engine/base/log.h"

namespace engine {

using Json = nlohmann::json;

namespace {

struct Store {
  Json values = Json::object();
  bool loaded = false, changed = false;
  bool isUnread = false;  // nobody knows what the file holds, so nothing may take its place
};
Store store;

std::filesystem::path File() { return Files::DataDir() / "settings.json"; }

void Load() {
  // `loaded` is set first, so a failed load is not tried again at each access.
  store = {.loaded = true};
  std::error_code error;
  const std::optional<std::string> text = Files::Read(File(), error);
  if (Files::IsMissing(error)) return;
  const bool isOutOfReach = Files::IsOutOfReach(error);
  if (isOutOfReach) Log::Error("{} cannot be read: {}", File().string(), error.message());
  // With exceptions turned off, a broken or empty text gives a discarded value, which is no
  // object.
  Json json = Json::parse(text.value_or(""), nullptr, false);
  if (json.is_object()) {
    store.values = std::move(json);
  } else if (isOutOfReach || !Files::KeepAside(File())) {
    store.isUnread = true;
    // As after a failed write: the title tells the player that nothing is kept.
    Files::writeError = std::make_error_code(std::errc::io_error);
  }
}

Json& Values() {
  if (!store.loaded) Load();
  return store.values;
}

void Put(std::string_view key, Json value) {
  Json& slot = Values()[std::string(key)];
  // A new key starts as null, which differs from any text or number, so it counts as a change.
  store.changed |= slot != value;
  slot = std::move(value);
}

}  // namespace

std::string Settings::Text(std::string_view key, std::string_view otherwise) {
  const auto value = Values().find(key);
  return std::string(value != Values().end() && value->is_string() ? value->get_ref<const std::string&>() : otherwise);
}

int64_t Settings::Number(std::string_view key, int64_t otherwise) {
  const auto value = Values().find(key);
  return value != Values().end() && value->is_number_integer() ? value->get<int64_t>() : otherwise;
}

bool Settings::Has(std::string_view key) { return Values().contains(key); }
void Settings::Set(std::string_view key, std::string_view text) { Put(key, text); }
void Settings::Set(std::string_view key, int64_t number) { Put(key, number); }
void Settings::Remove(std::string_view key) { store.changed |= Values().erase(std::string(key)) > 0; }

bool Settings::Flush() {
  if (!store.changed) return true;
  if (store.isUnread) return false;
  // Bytes that are no UTF-8 are replaced; by default dump() would throw on them.
  const std::string text = store.values.dump(2, ' ', false, Json::error_handler_t::replace) + "\n";
  store.changed = !Files::WriteWhole(File(), text);
  return !store.changed;
}

// Changes not yet flushed are lost too.
void Settings::Reload() { store = {}; }

}  // namespace engine
