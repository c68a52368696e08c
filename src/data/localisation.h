// Every text that players see, by its id, in the language they chose:
//
//   Loc::Str(ERId::LOC_TIME_SEC_AGO, 12)    "12 seconds ago"
#pragma once
#include <fmt/format.h>

#include <array>
#include <boost/describe/enum.hpp>
#include <functional>
#include <string>
#include <string_view>

namespace data {

struct Language {
  enum Type { CN, CNT, EN, None = 255 };  // simplified and traditional Chinese, English; none chosen yet
  BOOST_DESCRIBE_NESTED_ENUM(Type, CN, CNT, EN, None)
};

struct Loc {
  // The text as it is written, braces included; empty for id 0. Throws std::runtime_error for an id without a text.
  static std::string Str(int id);
  // Replaces {0}, {1} and so on; throws fmt::format_error when the text asks for more values than there are. A float
  // shows 7 significant digits and a double 15. Placeholders have no format: the caller pads or rounds a value itself.
  template <class... A>
    requires(sizeof...(A) > 0)
  static std::string Str(int id, const A&... args) {
    return fmt::format(fmt::runtime(Str(id)), Printable(args)...);
  }

  static std::string GetTimeAgoString(int seconds);      // "3 hours 5 minutes ago"
  static std::string GetChatTimeAgoString(int seconds);  // the same, in whole minutes

 private:
  static const auto& Printable(const auto& value) { return value; }
  static std::string Printable(float value) { return fmt::format("{:.7G}", value); }
  static std::string Printable(double value) { return fmt::format("{:.15G}", value); }
};

// The player's choice of language. It is stored at once, and the texts follow with the next Init().
struct LocalizationMgr {
  // Takes the stored language, or at the first start the device's if that is Chinese, and loads its texts unless they
  // are loaded. When the file of texts is damaged, it logs an error and uses another language; it throws when all files
  // are damaged.
  static void Init();
  static bool IsSubstitute();  // the current language stands in for a damaged one
  static Language::Type CurrentLanguage() { return mLanguage; }
  static void SetSetting(Language::Type language);

  static constexpr std::array<std::string_view, 3> LanguageNameDic = {"简体中文", "繁體中文", "English"};

  // The device's language and country, like "zh_TW". Phones put their own function here.
  static std::string ReadEnvironment();
  static inline std::function<std::string()> deviceLanguage = ReadEnvironment;

 private:
  static inline Language::Type mLanguage = Language::CN;
  static inline Language::Type mLoaded = Language::None;
};

}  // namespace data
