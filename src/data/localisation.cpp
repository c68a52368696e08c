/*
 * Chooses the language of the texts, loads them and puts them together for display. Init takes the
 * stored language, or derives one from the device and stores it, and falls back to another when
 * its texts fail to load. Loc looks ids up in whatever texts were loaded last, so Init has to
 * succeed first. mLanguage is the language chosen or in use, mLoaded the one whose texts are in
 * memory.
 */
#include "data/localisation.h"

#include <boost/describe/enum_from_string.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <cstdlib>

#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"

namespace data {

using engine::Settings;

namespace {

constexpr std::string_view SettingKey = "SETTING_LANG";

std::string NameOf(Language::Type language) { return boost::describe::enum_to_string(language, ""); }

Language::Type StoredLanguage() {
  Language::Type language = Language::None;
  // A name that is no enumerator leaves the variable at None, so the result needs no check.
  boost::describe::enum_from_string(Settings::Text(SettingKey).c_str(), language);
  return language;
}

bool IsTraditionalChinese(std::string_view language) {
  if (!language.starts_with("zh")) return false;
  constexpr std::string_view Marks[] = {"TW", "HK", "MO", "Hant"};
  // Marks may stand anywhere: "zh_TW.UTF-8" and "zh-Hant" match, "zh_CN" doesn't. Letter case
  // counts.
  return std::ranges::any_of(Marks, [&](std::string_view mark) { return language.find(mark) != language.npos; });
}

// A failed load leaves the earlier texts in place, so mLoaded stays true to what is in memory.
bool TryToLoad(Language::Type language) try {
  LocalizationCsvData::Deserialize("LocalizationBin/Localization_" + NameOf(language));
  return true;
} catch (const std::runtime_error& error) {
  engine::Log::Error("{}", error.what());
  return false;
}

// A number of seconds, split into days, hours, minutes and seconds.
struct Elapsed {
  // 93784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds.
  explicit Elapsed(int total)
      : days(total / 86400), hours(total % 86400 / 3600), minutes(total % 3600 / 60), seconds(total % 60) {}
  int days, hours, minutes, seconds;
};

}  // namespace

std::string Loc::Str(int id) { return id == 0 ? std::string() : LocalizationCsvData::text(id); }

std::string Loc::GetTimeAgoString(int seconds) {
  Elapsed ago(seconds);
  // Shows the largest unit that isn't zero and the one below it; the rest is dropped, not rounded.
  if (ago.days != 0) return Str(ERId::LOC_TIME_DAY_HOUR_AGO, ago.days, ago.hours);
  if (ago.hours != 0) return Str(ERId::LOC_TIME_HOUR_MIN_AGO, ago.hours, ago.minutes);
  if (ago.minutes != 0) return Str(ERId::LOC_TIME_MIN_SEC_AGO, ago.minutes, ago.seconds);
  return Str(ERId::LOC_TIME_SEC_AGO, ago.seconds);
}

std::string Loc::GetChatTimeAgoString(int seconds) {
  Elapsed ago(seconds);
  // From one hour on both forms agree. Below that 119 seconds count as 1 minute, and 59 as just
  // now.
  if (ago.days != 0 || ago.hours != 0) return GetTimeAgoString(seconds);
  return ago.minutes != 0 ? Str(ERId::LOC_TIME_MIN_AGO, ago.minutes) : Str(ERId::LOC_TIME_JUST_NOW);
}

void LocalizationMgr::Init() {
  mLanguage = StoredLanguage();
  if (mLanguage == Language::None) {
    // Also sets mLanguage, which the next line reads.
    SetSetting(IsTraditionalChinese(deviceLanguage()) ? Language::CNT : Language::CN);
  }
  const Language::Type chosen = mLanguage;
  if (mLoaded == chosen || TryToLoad(chosen)) {
    mLoaded = chosen;
    return;
  }
  for (Language::Type other : {Language::CN, Language::CNT, Language::EN}) {
    if (other == chosen || !TryToLoad(other)) continue;
    // The stored setting keeps the player's choice: IsSubstitute compares against it, and the next
    // Init tries that language again.
    mLoaded = mLanguage = other;
    return;
  }
  throw std::runtime_error("The texts of no language can be loaded");
}

bool LocalizationMgr::IsSubstitute() {
  const Language::Type chosen = StoredLanguage();
  return chosen != Language::None && chosen != mLanguage;
}

void LocalizationMgr::SetSetting(Language::Type language) {
  mLanguage = language;
  Settings::Set(SettingKey, NameOf(language));
  Settings::Flush();
}

std::string LocalizationMgr::ReadEnvironment() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    // The first variable that is set and not empty wins, in the order of precedence that POSIX
    // gives them.
    if (const char* value = std::getenv(name); value && *value) return value;
  }
  return {};
}

}  // namespace data
