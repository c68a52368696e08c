#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace core {

// A set of texts by key, which VellSave stores as one file. Numbers are kept as decimal texts.
class VellSaveObject {
 public:
  static VellSaveObject CreateNew(std::string_view name);
  // Throws std::runtime_error unless the text is a JSON object of texts. An empty text is an empty object.
  explicit VellSaveObject(std::string_view json = {});
  std::string Serialize() const;

  std::string GetString(std::string_view key, std::string_view defaultValue = {}) const;
  // These throw std::runtime_error when the stored text is no such number.
  std::int32_t GetInt(std::string_view key, std::int32_t defaultValue = 0) const;
  float GetFloat(std::string_view key, float defaultValue = 0) const;
  bool HasKey(std::string_view key) const { return mValues.contains(key); }

  void SetString(std::string_view key, std::string_view value);
  void SetInt(std::string_view key, std::int32_t value);
  void SetFloat(std::string_view key, float value);  // seven significant digits
  void DeleteKey(std::string_view key);
  void DeleteAll();

  std::string Name() const { return GetString(NameKey); }
  static void Test();  // for the developer console: logs what it wrote and read back

 private:
  static constexpr std::string_view NameKey = "__#Name#__";

  std::map<std::string, std::string, std::less<>> mValues;
};

// What the game remembers on this device for each account: objects by name, each in a file of its own. All of an
// account's objects are in memory; they reach the disk when somebody saves them, and when the program pauses or ends.
// A file is replaced whole, so it is never half written.
//
//   VellSave::GetSaveObj(VellSave::MAIL_SAVE).SetInt("count", 3);
//   VellSave::Save(VellSave::MAIL_SAVE);
struct VellSave {
  static constexpr std::string_view MAIL_SAVE = "Mails";
  static constexpr std::string_view QUEST_SAVE = "Quests";
  static constexpr std::string_view ARENA_SAVE = "Arena";
  static constexpr std::string_view GUILDARENA_SAVE = "GuildArena";
  static constexpr std::string_view PROMOTE_SAVE = "Promote";
  static constexpr std::string_view BATTLE_SAVE = "Battle";
  static constexpr std::string_view GAME_SAVE = "Game";
  static constexpr std::string_view RANK_SAVE = "Rank";
  static constexpr std::string_view PATROL_SAVE = "Patrol";
  static constexpr std::string_view DefaultSaveObjectName = "ofnireyalp";

  // Switches to an account: saves all objects of the previous account and loads those of the new one. References to
  // objects from before are then stale. Objects made before the first account are dropped.
  static void Init(std::string_view account);
  static std::filesystem::path NamespacePath();  // the account's folder
  // Whether Init() found the file of the default object and could not read it: its keys are lost, not unset.
  static bool WasDefaultBroken() { return mDefaultBroken; }
  static bool ContainsNamespace();
  static void CreateNamespace(bool emptyIfExist);

  static bool HasSaveObj(std::string_view name) { return mObjects.contains(name); }
  static VellSaveObject& GetSaveObj(std::string_view name);  // made when it is missing
  // A failed write is logged; the object stays and is written with the next save.
  static void Save(std::string_view name = DefaultSaveObjectName);
  static void SaveAll();
  // Empties one object, or all when the name is empty, and saves all.
  static void ClearAllSave(std::string_view name);

  // Shortcuts to the default object. Only the setters create it.
  static std::int32_t GetInt(std::string_view key, std::int32_t defaultValue = 0) {
    return Default().GetInt(key, defaultValue);
  }
  static float GetFloat(std::string_view key, float defaultValue = 0) { return Default().GetFloat(key, defaultValue); }
  static std::string GetString(std::string_view key, std::string_view defaultValue = {}) {
    return Default().GetString(key, defaultValue);
  }
  static bool HasKey(std::string_view key) { return Default().HasKey(key); }
  static void SetInt(std::string_view key, std::int32_t value) { GetSaveObj(DefaultSaveObjectName).SetInt(key, value); }
  static void SetFloat(std::string_view key, float value) { GetSaveObj(DefaultSaveObjectName).SetFloat(key, value); }
  static void SetString(std::string_view key, std::string_view value) {
    GetSaveObj(DefaultSaveObjectName).SetString(key, value);
  }
  static void DeleteKey(std::string_view key) {
    if (HasKey(key)) GetSaveObj(DefaultSaveObjectName).DeleteKey(key);
  }

 private:
  static const VellSaveObject& Default();  // an empty one when there is none
  static void Read(const std::filesystem::path& file);

  static constexpr std::string_view DefaultNamespace = "7de58d86-d166-44ee-8e11-1f83f6f92564";
  static inline std::string mNamespace{DefaultNamespace};
  static inline std::map<std::string, VellSaveObject, std::less<>> mObjects;
  static inline bool mHasAccount = false;
  static inline bool mDefaultBroken = false;
};

}  // namespace core
