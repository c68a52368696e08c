#include "features/profile/set_name.h"

#include "core/forbid_words.h"
#include "data/tables/NameBase_CN.h"
#include "net/errors.h"
#include "tests/app/app_test.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using namespace data::ERId;
using data::Loc;
using state::GameData;
using ui::ViewManager;

SAMPLE(ViewSetName, Proposal) {}

// A newcomer is asked for his name when he comes home.
struct SetNameTest : app::AppTest {
  void Propose(const std::string& name) {
    GoHome();
    ASSERT_TRUE(See("ViewSetName"));
    Step();
    Type("inputName", name);
  }
};

TEST_F(SetNameTest, AnAcceptedNameClosesTheView) {
  Propose("Anna");
  Tap("buttonConfirm");
  EXPECT_TRUE(Until([] { return !ViewManager::GetView<ViewSetName>(); }));
  EXPECT_EQ(GameData::Player.Name, "Anna");
}

TEST_F(SetNameTest, TheNameIsKeptWhenTheViewGoesBeforeTheAnswer) {
  Propose("Anna");
  Pass(0.5f);
  ViewManager::GetView<ViewSetName>()->buttonConfirm->Click();
  ViewManager::GetView<ViewSetName>()->GetObject().DestroyNow();
  EXPECT_TRUE(Until([] { return GameData::Player.Name == "Anna"; }));
}

TEST_F(SetNameTest, AnErrorIsShownAndTheViewStays) {
  Propose("Anna");
  server->game.faults.error = net::SERVER_ERROR;
  Tap("buttonConfirm");
  EXPECT_THAT(CloseBox(), testing::HasSubstr("As asked for."));
  EXPECT_FALSE(GameData::HaveSetName());
  EXPECT_TRUE(See("ViewSetName"));
}

TEST_F(SetNameTest, TheNextKeyTakesTheReproachAway) {
  Propose("Tom Reed");
  Tap("buttonConfirm");
  ViewSetName& view = *ViewManager::GetView<ViewSetName>();
  EXPECT_EQ(view.labelFeelback->text, Loc::Str(LOC_NAME_LIMIT_ILLEGAL));
  Type("inputName", "Tom");
  EXPECT_EQ(view.labelFeelback->text, "");
}

TEST_F(SetNameTest, SaysWhatIsWrongWithAName) {
  data::CsvManager::Init();
  core::ForbidWordsManager::Init();
  EXPECT_EQ(ViewSetName::Fault(""), LOC_NAME_LIMIT_EMPTY);
  EXPECT_EQ(ViewSetName::Fault("Tom Reed"), LOC_NAME_LIMIT_ILLEGAL);
  for (const char* name : {"Zoë_小林", "Łukasz", "Γιώργος", "Дмитрий", "Anna\U0001F600", "KINGMAX"})
    EXPECT_EQ(ViewSetName::Fault(name), 0) << name;
  const data::NameBase_CNRecord& rules = data::NameBase_CNCsvData::At(SURNAME_NAME_CN);
  const auto faultAt = [](int length) {  // in UTF-16 units
    std::string name;
    for (int i = 0; i < length; ++i) name += "潮";
    return ViewSetName::Fault(name);
  };
  EXPECT_EQ(faultAt(rules.LOWEST_LENGTH - 1), LOC_NAME_LIMIT_LOWEST);
  EXPECT_EQ(faultAt(rules.LOWEST_LENGTH), 0);
  EXPECT_EQ(faultAt(rules.MAX_LENGTH), 0);
  EXPECT_EQ(faultAt(rules.MAX_LENGTH + 1), LOC_NAME_LIMIT_EXCEED);
}

}  // namespace
}  // namespace features
