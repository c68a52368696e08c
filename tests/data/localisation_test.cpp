/*
 * Checks how a language is chosen at start and how texts are looked up and filled in. The fixture
 * writes one small table for each of three languages, whose texts name their language and key, so
 * a result such as "EN 28 1 1" shows which table, key and values were used. The tests store a
 * choice, call Init to load the table and then read through Loc. A choice shows only after the
 * next Init, so that order matters.
 */
#include "data/localisation.h"

#include "data/binary_form.h"
#include "data/tables/Localization.h"
#include "tests/core/data_folder.h"

namespace data {
namespace {

using engine::Settings;

// The texts of these tests say their own language and key, and the values that they are called with.
class Localisation : public core::DataFolder {
 protected:
  Localisation() {
    engine::Resources::Roots() = {mFolder};
    for (const char* language : {"CN", "CNT", "EN"}) {
      // The 6 matches the six ids written below, so change both together.
      TableSaver out(LocalizationInfo, 6);
      for (int id : {ERId::LOC_TIME_JUST_NOW, ERId::LOC_TIME_DAY_HOUR_AGO, ERId::LOC_TIME_HOUR_MIN_AGO,
                     ERId::LOC_TIME_MIN_SEC_AGO, ERId::LOC_TIME_MIN_AGO, ERId::LOC_TIME_SEC_AGO}) {
        // Rests on the order of the ids: 26 to 28 lie below LOC_TIME_MIN_AGO (29) and take two
        // values, 29 and 30 take one.
        const char* placeholders = id == ERId::LOC_TIME_JUST_NOW ? ""
                                   : id < ERId::LOC_TIME_MIN_AGO ? " {0} {1}"
                                                                 : " {0}";
        // The placeholders go in as an argument, so fmt copies their braces unchanged: "EN 28 {0}
        // {1}".
        LocalizationRecord record{id, id, fmt::format("{} {}{}", language, id, placeholders)};
        out.Write(id, &record);
      }
      out.Save(mFolder / fmt::format("LocalizationBin/Localization_{}.bytes", language));
    }
  }
  // The hook is static, so a device made up by one test would otherwise reach the next.
  ~Localisation() override { LocalizationMgr::deviceLanguage = LocalizationMgr::ReadEnvironment; }
};

// A stored name counts only in its exact spelling: "en" falls back to the device, which then
// decides between CNT and CN alone. Init also writes its choice back to the settings.
TEST_F(Localisation, TheFirstStartFollowsTheDevice) {
  const struct {
    const char *stored, *device, *chosen;
  } cases[] = {
      {"", "zh_TW.UTF-8", "CNT"},
      {"", "zh-Hant-HK", "CNT"},
      {"", "zh_CN.UTF-8", "CN"},
      {"", "en_GB.UTF-8", "CN"},
      {"", "", "CN"},
      {"EN", "zh_TW", "EN"},
      {"en", "zh_TW", "CNT"},
      {"None", "C", "CN"},
  };
  for (auto [stored, device, chosen] : cases) {
    Settings::Set("SETTING_LANG", stored);
    LocalizationMgr::deviceLanguage = [device] { return device; };
    LocalizationMgr::Init();
    EXPECT_EQ(Settings::Text("SETTING_LANG"), chosen) << stored << " on " << device;
    EXPECT_EQ(Loc::Str(ERId::LOC_TIME_JUST_NOW), chosen + std::string(" 20"));
  }
}

TEST_F(Localisation, AChoiceIsStoredAndShowsAtTheNextStart) {
  LocalizationMgr::SetSetting(Language::CN);
  LocalizationMgr::Init();
  LocalizationMgr::SetSetting(Language::EN);
  EXPECT_EQ(LocalizationMgr::CurrentLanguage(), Language::EN);
  EXPECT_EQ(LocalizationMgr::LanguageNameDic[Language::EN], "English");
  EXPECT_EQ(Loc::Str(ERId::LOC_TIME_JUST_NOW), "CN 20");
  Settings::Reload();
  LocalizationMgr::Init();
  EXPECT_EQ(Loc::Str(ERId::LOC_TIME_JUST_NOW), "EN 20");

  // Without tables Init throws, and the texts loaded before stay in use.
  std::filesystem::remove_all(mFolder / "LocalizationBin");
  LocalizationMgr::SetSetting(Language::CNT);
  EXPECT_ANY_THROW(LocalizationMgr::Init());
  ExpectError("Can not load file");
  EXPECT_EQ(Loc::Str(ERId::LOC_TIME_JUST_NOW), "EN 20");
}

TEST_F(Localisation, TextsTakeWhatTheyAreCalledWith) {
  LocalizationMgr::SetSetting(Language::EN);
  LocalizationMgr::Init();
  EXPECT_EQ(Loc::Str(0), "");
  EXPECT_EQ(Loc::Str(0, 5), "");
  // Without values the placeholder stays, and surplus values are ignored, but too few values
  // throw.
  EXPECT_EQ(Loc::Str(ERId::LOC_TIME_SEC_AGO), "EN 30 {0}");
  EXPECT_EQ(Loc::Str(ERId::LOC_TIME_SEC_AGO, "a", 2), "EN 30 a");
  EXPECT_THROW(Loc::Str(ERId::LOC_TIME_MIN_SEC_AGO, 1), std::runtime_error);
  EXPECT_THROW(Loc::Str(99999), std::runtime_error);
}

TEST_F(Localisation, TellsHowLongAgo) {
  LocalizationMgr::SetSetting(Language::EN);
  LocalizationMgr::Init();
  const struct {
    int seconds;
    const char *ago, *chat;
  } cases[] = {
      {90061, "EN 26 1 1", "EN 26 1 1"}, {86400, "EN 26 1 0", "EN 26 1 0"}, {3661, "EN 27 1 1", "EN 27 1 1"},
      {61, "EN 28 1 1", "EN 29 1"},      {59, "EN 30 59", "EN 20"},         {0, "EN 30 0", "EN 20"},
      {-30, "EN 30 -30", "EN 20"},       {-90, "EN 28 -1 -30", "EN 29 -1"},
  };
  for (auto [seconds, ago, chat] : cases) {
    EXPECT_EQ(Loc::GetTimeAgoString(seconds), ago);
    EXPECT_EQ(Loc::GetChatTimeAgoString(seconds), chat);
  }
}

TEST_F(Localisation, FractionsShowSevenDigits) {
  LocalizationMgr::SetSetting(Language::EN);
  LocalizationMgr::Init();
  // The double sum is 0.30000000000000004, which seven digits round to 0.3.
  EXPECT_EQ(Loc::Str(ERId::LOC_TIME_MIN_SEC_AGO, 0.53f * 100, 0.1 + 0.2), "EN 28 53 0.3");
}

TEST_F(Localisation, AnotherLanguageStandsInForADamagedOne) {
  ExpectError("Localization_EN");
  LocalizationMgr::SetSetting(Language::CNT);
  LocalizationMgr::Init();
  std::filesystem::resize_file(mFolder / "LocalizationBin/Localization_EN.bytes", 30);
  LocalizationMgr::SetSetting(Language::EN);
  LocalizationMgr::Init();
  // CN stands in, not the CNT that was loaded before.
  EXPECT_EQ(LocalizationMgr::CurrentLanguage(), Language::CN);
  EXPECT_EQ(Loc::Str(ERId::LOC_TIME_JUST_NOW), "CN 20");
  EXPECT_EQ(Settings::Text("SETTING_LANG"), "EN") << "the choice holds again once the file is mended";
}

}  // namespace
}  // namespace data
