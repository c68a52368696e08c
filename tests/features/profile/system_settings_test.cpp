#include "features/profile/system_settings.h"

#include "tests/ui/every_view.h"

namespace features {
namespace {

using SettingsTest = ui::UiTest;

SAMPLE(ViewSystemSettings, AsStored) {}

TEST_F(SettingsTest, NoKeepsTheLanguage) {
  auto& view = ui::ViewManager::Show<ViewSystemSettings>();
  Wait(0.3f);
  Tap("cn");
  Wait(0.3f);
  Tap("buttonNo");
  Wait(0.3f);
  EXPECT_EQ(data::LocalizationMgr::CurrentLanguage(), data::Language::EN);
  EXPECT_TRUE(view.languages[data::Language::EN]->On());
}

}  // namespace
}  // namespace features
