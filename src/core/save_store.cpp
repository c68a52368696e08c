/*
 * Holds an account's key and text pairs in memory, grouped into named objects, and mirrors each
 * object as a JSON file in that account's folder. Init() picks the folder and reads its files;
 * after that, getters and setters touch only the map, and Save() writes an object whose text
 * differs from the disk. File names are hashes that can't be turned back, so each object carries
 * its name as an ordinary entry, and loading relies on that entry. The map, the folder and the
 * flags are static state that Init() sets anew.
 */
#include "core/save_store.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "core/utf16.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace core {

using engine::Files, engine::Log;
namespace fs = std::filesystem;

namespace {

// Everything but printable ASCII is escaped, in upper-case digits.
void AppendQuoted(std::string& out, std::string_view text) {
  // The two strings run in parallel: a character's position in the first gives its letter in the
  // second, so a line break, third in both, becomes a backslash and n.
  constexpr std::string_view Escaped = "\"\\\n\r\t\f\b", Letters = "\"\\nrtfb";
  out += '"';
  for (char16_t unit : ToUtf16(text)) {
    // The cast keeps just the low byte, so U+0122 would be found as a quotation mark; the test
    // against 0x80 stops that.
    if (std::size_t letter = Escaped.find(static_cast<char>(unit)); unit < 0x80 && letter != Escaped.npos) {
      out.append("\\") += Letters[letter];
    } else if (unit < 0x20 || unit > 0x7E) {
      fmt::format_to(std::back_inserter(out), "\\u{:04X}", static_cast<unsigned>(unit));
    } else {
      out += static_cast<char>(unit);
    }
  }
  out += '"';
}

// The name on the disk of an object's file or an account's folder.
std::string HashedName(std::string_view name) {
  return fmt::format("{:08x}{:08x}", Utf16Hash(name), Utf16HashBackwards(name));
}

fs::path RootFolder() { return Files::DataDir() / "LocalSave"; }

// A missing key gives the default, while a stored text that does not parse throws, so damaged data
// is not taken for an unset key.
template <class T>
T NumberAt(const VellSaveObject& object, std::string_view key, T defaultValue) {
  if (!object.HasKey(key)) return defaultValue;
  std::string text = object.GetString(key);
  if (std::optional<T> number = engine::ParseNumber<T>(text)) return *number;
  throw std::runtime_error(fmt::format("{} of save object {} is no such number: {}", key, object.Name(), text));
}

}  // namespace

VellSaveObject VellSaveObject::CreateNew(std::string_view name) {
  VellSaveObject object;
  object.SetString(NameKey, name);
  return object;
}

VellSaveObject::VellSaveObject(std::string_view json) {
  if (engine::Trim(json).empty()) return;
  // With exceptions turned off, a syntax error gives a discarded value, which is no object either,
  // so the next line catches both cases.
  nlohmann::json tree = nlohmann::json::parse(json, nullptr, false);
  if (!tree.is_object()) throw std::runtime_error("Not a JSON object");
  for (auto& [key, value] : tree.items()) {
    if (!value.is_string()) throw std::runtime_error(key + " is not a text");
    mValues.emplace(key, std::move(value.get_ref<std::string&>()));
  }
}

// The map is sorted, so equal contents give equal text, which Save() needs for its comparison.
// Numbers are quoted too: {"__#Name#__":"Mails","count":"3"}.
std::string VellSaveObject::Serialize() const {
  std::string json = "{";
  for (const auto& [key, value] : mValues) {
    if (json.size() > 1) json += ',';
    AppendQuoted(json, key);
    json += ':';
    AppendQuoted(json, value);
  }
  return json + '}';
}

std::string VellSaveObject::GetString(std::string_view key, std::string_view defaultValue) const {
  auto value = mValues.find(key);
  return value == mValues.end() ? std::string(defaultValue) : value->second;
}

std::int32_t VellSaveObject::GetInt(std::string_view key, std::int32_t defaultValue) const {
  return NumberAt(*this, key, defaultValue);
}

float VellSaveObject::GetFloat(std::string_view key, float defaultValue) const {
  return NumberAt(*this, key, defaultValue);
}

void VellSaveObject::SetString(std::string_view key, std::string_view value) {
  mValues.insert_or_assign(std::string(key), std::string(value));
}

void VellSaveObject::SetInt(std::string_view key, std::int32_t value) { SetString(key, std::to_string(value)); }
// Further digits are lost: 16777216 is stored as 1.677722E+07, which is 4 too many.
void VellSaveObject::SetFloat(std::string_view key, float value) { SetString(key, fmt::format("{:.7G}", value)); }

void VellSaveObject::DeleteKey(std::string_view key) {
  if (auto value = mValues.find(key); value != mValues.end()) mValues.erase(value);
}

void VellSaveObject::DeleteAll() {
  // The name entry must survive, because the next Init() files the object under it.
  std::erase_if(mValues, [](const auto& entry) { return entry.first != NameKey; });
}

void VellSaveObject::Test() {
  VellSaveObject object = CreateNew("Test");
  auto writeAndRead = [&] {
    object.SetFloat("float", 1.2f);
    object.SetInt("int", -12);
    object.SetString("string", "\"城\"\n");
    Log::Info("Get Float: {}", object.GetFloat("float"));
    Log::Info("Get int: {}", object.GetInt("int"));
    Log::Info("Get string: {}", object.GetString("string"));
  };
  writeAndRead();
  std::string json = object.Serialize();
  Log::Info("Serialize: {}", json);
  Log::Info("Deserialize");
  object = VellSaveObject(json);
  writeAndRead();
}

void VellSave::Init(std::string_view account) {
  // Saving comes before the folder changes, since Save() builds its paths from mNamespace.
  if (mHasAccount) SaveAll();
  mObjects.clear();
  mDefaultBroken = false;
  mNamespace = account.empty() ? std::string(DefaultNamespace) : HashedName(account);
  CreateNamespace(false);
  for (const std::string& name : Files::List(NamespacePath())) {
    if (fs::path file = NamespacePath() / name; !fs::is_directory(file)) Read(file);
  }
  mHasAccount = true;
}

// A broken file stays on the disk until an object of that name is saved.
void VellSave::Read(const fs::path& file) {
  // An exception and a second object of the same name both fall through to the flag and the log,
  // so one bad file does not stop the loading of the others.
  try {
    VellSaveObject object(Files::Read(file).value());
    auto [entry, added] = mObjects.try_emplace(object.Name(), object);
    if (added) return;
    mObjects.erase(entry);  // two files hold this object, and neither is known to be right
  } catch (const std::exception&) {
  }
  // A synchronised folder may hold a second copy, whose name begins alike.
  if (file.filename().string().starts_with(HashedName(DefaultSaveObjectName))) mDefaultBroken = true;
  Log::Error("Broken save object file: {}", file.string());
}

fs::path VellSave::NamespacePath() { return RootFolder() / mNamespace; }
bool VellSave::ContainsNamespace() { return fs::is_directory(NamespacePath()); }

// If the folder can't be made, its files can't be written either, and that is reported.
void VellSave::CreateNamespace(bool emptyIfExist) {
  std::error_code ignored;
  if (emptyIfExist) fs::remove_all(NamespacePath(), ignored);
  fs::create_directories(NamespacePath(), ignored);
}

// The map's nodes stay in place when others are added, so the reference holds until Init() clears
// the map. A new object has no file until it is saved.
VellSaveObject& VellSave::GetSaveObj(std::string_view name) {
  if (auto object = mObjects.find(name); object != mObjects.end()) return object->second;
  return mObjects.emplace(name, VellSaveObject::CreateNew(name)).first->second;
}

const VellSaveObject& VellSave::Default() {
  // A shared empty object lets the getters work without creating the default one, which SaveAll()
  // would then write to the disk.
  static const VellSaveObject none;
  auto object = mObjects.find(DefaultSaveObjectName);
  return object == mObjects.end() ? none : object->second;
}

void VellSave::Save(std::string_view name) {
  auto object = mObjects.find(name);
  if (object == mObjects.end()) return;
  const fs::path file = NamespacePath() / HashedName(name);
  const std::string text = object->second.Serialize();
  if (Files::Read(file) == text) return;  // each write waits for the disk, and SaveAll() would wait for them all
  // An unfinished file in the account's folder would be read as an object.
  Files::WriteWhole(file, text, RootFolder() / "unfinished");
}

void VellSave::SaveAll() {
  for (const auto& [name, object] : mObjects) Save(name);
}

void VellSave::ClearAllSave(std::string_view name) {
  if (name.empty()) {
    Log::Info("Delete all local save");
    for (auto& [key, object] : mObjects) object.DeleteAll();
  } else if (auto object = mObjects.find(name); object != mObjects.end()) {
    Log::Info("Delete local save {}", name);
    object->second.DeleteAll();
  } else {
    Log::Info("Can not find local save {}", name);
  }
  // Runs in all three cases, so it also writes unsaved changes of objects that were not cleared. A
  // cleared object keeps its file, which then holds just the name.
  SaveAll();
}

}  // namespace core
