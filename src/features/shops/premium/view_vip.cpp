/*
 * Shows the VIP levels one page at a time, hands out their gifts, and fills the popup for a new
 * level. ShowPage sets mLevel, and ShowGift, ShowClaim and the claim itself all work from it, so
 * it must be set before them. Turning a page changes the level between two animations, while the
 * old page is out of the way.
 */
#include "features/shops/premium/view_vip.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/VipReward.h"
#include "data/tables/texts_shops.h"
#include "engine/widgets/input_lock.h"
#include "features/home/screens.h"
#include "features/rewards/view_reward_helper.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetVipLiberty, engine::Component)
VIEW(features::ViewVip, ui::View, "View/Shop/ViewVip")
VIEW(features::ViewVipLevelUp, ui::View, "View/Shop/ViewVipLevelUp")

static const bool vipProvided =
    Screens::Provide<screen::Vip>([](const screen::Vip&) { return &ViewManager::Show<ViewVip>(); });

// The id of the text with this key, or 0 when there is none.
static int VipTextOf(const std::string& key) {
  const auto& ids = data::LocalizationCsvData::IdRecordValue;
  return ids.contains(key) ? ids.at(key) : 0;
}

std::vector<int> ViewVip::Privileges(int level) {
  std::vector<int> texts;
  // The keys count up from 1 until one is missing. For level 3 with two texts, 3_1 and 3_2 are
  // found and 3_3 ends the loop, so a gap in the numbering would hide whatever follows it.
  while (const int text = VipTextOf(fmt::format("LOC_VIP_PRIVILEGE_LEVEL_{}_{}", level, texts.size() + 1)))
    texts.push_back(text);
  return texts;
}

void ViewVip::OnStart() {
  buttonLeft->click.Set(this, [this] { return TurnPage(-1); });
  buttonRight->click.Set(this, [this] { return TurnPage(1); });
  buttonGetGift->click.Set(this, &ViewVip::OnTapGetGift);
  buttonRechar->click.Set(this, [this] {
    Screens::Open(screen::RechargeShop{});
    Close();
  });
  vipProgress->SetInfo(VipStanding::OfPlayer());
  ShowPage(GameData::Player.VIP);
}

void ViewVip::ShowPage(int level) {
  // A player at level 0 sees page 1, as there is no page for 0. The clamp needs a top level of at
  // least 1.
  mLevel = std::clamp(level, 1, VipStanding::TopLevel());
  buttonLeft->Show(mLevel > 1);
  buttonRight->Show(mLevel < VipStanding::TopLevel());
  const std::string name = Loc::Str(LOC_VIP_LEVEL, mLevel);
  labelVipLeftLevel->text = name + " · " + Loc::Str(LOC_PAN_VIP_PRIVILEGE);
  labelVipRightLevel->text = name + " · " + Loc::Str(LOC_PAN_VIP_GIFT);
  const int spark = VipTextOf(fmt::format("LOC_SPARK_VIP_{}", mLevel));
  labelVipSpark->text = Loc::Str(spark ? spark : LOC_SPARK_VIP_1);

  int number = 0;
  gridLeft->Fill<WidgetVipLiberty>(Privileges(mLevel), [&](WidgetVipLiberty& line, int text) {
    line.labelVipNum->text = std::to_string(++number);
    line.labelVipWord->text = Loc::Str(text);
  });
  ShowGift();
  ShowClaim();
}

void ViewVip::ShowGift() {
  const data::VipRewardRecord& gift = data::VipRewardCsvData::At(mLevel);
  for (size_t i = 0; i < vipGiftBag.size(); ++i) {
    // Slots beyond the gift's items are hidden, and items beyond the slots are not shown. Each
    // item needs its number, or at() throws; a short Shine merely means no shine.
    vipGiftBag[i].root->SetActive(i < gift.VipReward.size());
    if (i >= gift.VipReward.size()) continue;
    vipGiftBag[i].item->SetItemInfo(gift.VipReward[i], gift.VipRewardNum.at(i));
    vipGiftBag[i].shine->SetActive(i < gift.Shine.size() && gift.Shine[i] == 1);
  }
  constexpr int LevelOfHero = 8;  // its gift is shown as priceless
  vipLightSprite->SetActive(mLevel == LevelOfHero);
  vipEightValue->SetActive(mLevel != LevelOfHero);
  labelVipRewardValue->text = std::to_string(gift.VipEstimateValue);
}

// Exactly one of the three is visible. With VIP 4, page 5 shows the waiting text, while page 4
// shows either the button or the taken mark.
void ViewVip::ShowClaim() {
  const bool isReached = GameData::Player.VIP >= mLevel, isTaken = GameData::IsReceiveVIPPackage(mLevel);
  noVipLevelReceive->text = Loc::Str(LOC_VIP_GIFT_WAITS, mLevel);
  noVipLevelReceive->Show(!isReached);
  alreadReceive->SetActive(isReached && isTaken);
  buttonGetGift->Show(isReached && !isTaken);
}

engine::Routine<> ViewVip::TurnPage(int step) {
  // Held through both animations, so that a second tap can't start another turn halfway and change
  // mLevel twice.
  const engine::InputLock lock;
  const auto hasEnded = [this] { return !page->Playing(); };
  page->Play(step > 0 ? 501 : 601);
  co_await engine::Until(hasEnded);
  ShowPage(mLevel + step);
  page->Play(step > 0 ? 502 : 602);
  co_await engine::Until(hasEnded);
}

engine::Routine<> ViewVip::OnTapGetGift() {
  if (GameData::IsReceiveVIPPackage(mLevel)) co_return;
  const auto answer = co_await state::Ask<state::wire::ReceiveVIPPackage>({.vip = mLevel});
  if (!answer) co_return;
  // Reads mLevel afresh, so it suits the page that is shown now, even if the player turned it
  // during the wait.
  ShowClaim();
  ViewRewardHelper::ShowReward(answer.before, answer->rewards);
}

void ViewVipLevelUp::SetInfo(int vipnum) {
  const VipStanding standing = VipStanding::Of(vipnum, GameData::GetTotalPurchasedGem());
  labelVipNum->text = std::to_string(vipnum);
  labelTip->text = standing.IsTop() ? "" : Loc::Str(LOC_VIP_NEXT_LEVEL_TIP, standing.Missing(), vipnum + 1);
}

}  // namespace features
