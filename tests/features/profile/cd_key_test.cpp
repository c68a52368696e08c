#include "features/profile/cd_key.h"

#include "data/tables/Item.h"
#include "features/mail/mail_mgr.h"
#include "features/profile/system_settings.h"
#include "features/rewards/view_rewards.h"
#include "net/errors.h"
#include "proto/quests.sproto.h"
#include "state/game_data.h"
#include "tests/state/scripted_server.h"
#include "tests/ui/every_view.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/ports/ports.h"

namespace features {
namespace {

using state::GameData;
using state::wire::RedeemCode;
using ui::ViewManager;

SAMPLE(ViewCDKey, Empty) {}
SAMPLE(ViewCDKey, Warning) {
  view.afterStart.Add(&view, [&view] { view.buttonConfirm->Click(); });
}

struct CDKeyTest : ui::UiTest {
  CDKeyTest() {
    GameData::Init();
    GameData::Player.Level = 9;
    state::Ports::screen = std::make_unique<ui::StateScreen>();
  }
  // Opens the view as a player does, and sends a code.
  ViewCDKey& Redeem(const std::string& code) {
    ViewManager::CloseAll();
    ViewManager::Show<ViewSystemSettings>();
    Wait(0.3f);
    Tap("buttonCDKey");
    Wait(0.6f);
    const engine::Ref<ViewCDKey> view = ViewManager::GetView<ViewCDKey>();
    view->inputCDKey->SetText(code);
    Tap("buttonConfirm");
    server.Play();
    return *view;
  }
  void Refuse(int64_t code) {
    server.Answer<RedeemCode>({.error = proto::Make(state::wire::Error{.code = code, .msg = "No."})});
  }

  state::ScriptedServer server;
};

TEST_F(CDKeyTest, AGoodCodeGivesItsRewards) {
  RedeemCode::response gift;
  gift.reward.Set().push_back(proto::Make(state::wire::Reward{.id = data::ERId::ITEM_CRYSTAL, .count = 300}));
  server.Answer<RedeemCode>(gift);
  server.Answer<state::wire::Synchronize>({.hasNewMail = true});
  const int gems = GameData::Player.Gem;
  EXPECT_TRUE(Redeem("GOOSE").IsClosing());
  EXPECT_EQ(GameData::Player.Gem, gems + 300);
  EXPECT_TRUE(MailMgr::Instance().HasUnreadMail()) << "the letter that came with it";
  const auto* rewards = ViewManager::GetView<ViewRewards>();
  ASSERT_TRUE(rewards);
  EXPECT_EQ(rewards->GetObject().GetBelow<ui::WidgetItemInfo>()->labelNum->text, "300");
}

TEST_F(CDKeyTest, AnEmptyCodeIsNotSent) {
  EXPECT_TRUE(Redeem("").tipWarnning->Active());
  EXPECT_THAT(server.calls, testing::IsEmpty());
}

TEST_F(CDKeyTest, ABadCodeShowsTheWarningAndOtherErrorsTheBox) {
  for (const int64_t code : {122, 123, 124, 125}) {
    Refuse(code);
    const ViewCDKey& view = Redeem("  ");
    EXPECT_TRUE(view.tipWarnning->Active() && !view.tipNormal->Active() && !view.IsClosing()) << code;
    EXPECT_FALSE(ui::SystemMsgBox::IsExist()) << code;
  }
  EXPECT_EQ(server.calls.size(), 4u);
  Refuse(net::SERVER_ERROR);
  EXPECT_TRUE(Redeem("GOOSE").tipNormal->Active());
  EXPECT_TRUE(ui::SystemMsgBox::IsExist());
}

}  // namespace
}  // namespace features
