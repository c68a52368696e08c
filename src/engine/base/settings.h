// Small values that outlive a run: texts and whole numbers by key. Kept in "settings.json" of the data folder,
// which is written on Flush(), when the program pauses and when it ends. A damaged file is kept aside and reported; one
// that may be readable later, such as another user's, stays as it is, and no Flush() succeeds in this run.
#pragma once
#include <string>
#include <string_view>

namespace engine {

struct Settings {
  // These return `otherwise` when the key is missing or has a value of the other type.
  static std::string Text(std::string_view key, std::string_view otherwise = {});
  static int64_t Number(std::string_view key, int64_t otherwise = 0);
  static bool Has(std::string_view key);

  static void Set(std::string_view key, std::string_view text);
  static void Set(std::string_view key, const char* text) { Set(key, std::string_view(text)); }
  static void Set(std::string_view key, int64_t number);
  static void Set(std::string_view key, int number) { Set(key, int64_t(number)); }
  static void Remove(std::string_view key);

  // Writes what changed. False: the file on disk is the old one, and the next Flush tries again.
  static bool Flush();
  // Forgets what is in memory; the file is read again at next use. For another data folder.
  static void Reload();
};

}  // namespace engine
