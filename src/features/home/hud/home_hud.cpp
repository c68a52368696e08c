/*
 * Runs the counters and buttons of the home scene from entry to exit. Created() wires the taps and
 * keeps everything hidden until one of the two Enter() methods brings in the panel. Both lead to
 * Show(), which redraws from the stored data first and looks again for tutorials and build points
 * after the synchronisation. Hide() and RefreshHomehud() switch the base off and on, except that
 * an open map keeps it off. Update() does what must wait for views to go: a due tutorial, and the
 * panel's way back from the map.
 */
#include "features/home/hud/home_hud.h"

#include "app/game_mgr.h"
#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/BGM.h"
#include "data/tables/Buy.h"
#include "data/tables/Localization.h"
#include "data/tables/VIP.h"
#include "engine/draw/camera.h"
#include "engine/draw/text.h"
#include "engine/scene/type.h"
#include "features/home/home_manager.h"
#include "features/home/screens.h"
#include "features/profile/system_settings.h"
#include "proto/shops.sproto.h"
#include "state/arena/arena_top_rank.h"
#include "state/ask.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"
#include "ui/boxes/message_box.h"
#include "ui/input/player_input_handler.h"
#include "ui/items/icons.h"
#include "ui/ports/home_port.h"
#include "ui/sound/bgm_manager.h"
#include "ui/view_manager.h"
#include "ui/widgets/screen_fade.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::HomeHUD, engine::Component)

namespace {
// Lets code that knows only ui::HomePort reach the HUD. It holds no pointer and asks for
// HomeHUD::Instance() on each call, so it must not stay installed after the HUD has gone;
// Destroyed() sees to that.
class HudAsHomePort : public ui::HomePort {
  bool IsHome() override { return true; }
  void UpdateInfoLevelUp() override { HomeHUD::Instance().UpdateInfoLevelUp(); }
  void FadeInOut(std::function<void()> black, std::function<void()> finished) override {
    HomeHUD::Instance().ScreenFadeInOut(engine::Unowned(black), engine::Unowned(finished));
  }
  void Show() override { HomeHUD::Instance().Show(); }
};
}  // namespace

void HomeHUD::Created() {
  ui::HomePort::instance = std::make_unique<HudAsHomePort>();
  sceneHUDRoot->SetActive(false);
  tweenHUD->Show(false);
  // Member pointers keep the table flat: a new button needs one row here, and the loop below binds
  // it to this object.
  const std::pair<engine::Button*, void (HomeHUD::*)()> taps[] = {
      {buttonEnergyPlus.Get(), &HomeHUD::OnTapEnergyPlus},
      {buttonGoldPlus.Get(), &HomeHUD::OnTapGoldPlus},
      {buttonGemPlus.Get(), &HomeHUD::OnTapGemPlus},
      {buttonPlayer.Get(), &HomeHUD::OnTapPlayer},
      {buttonEvent.Get(), &HomeHUD::OnTapEvent},
      {buttonMall.Get(), &HomeHUD::OnTapMall},
      {buttonSevenTargetReward.Get(), &HomeHUD::OnTapSevenTargetReward},
      {buttonVipPackage.Get(), &HomeHUD::OnTapVipPackage},
      {buttonFirstPurchasePackage.Get(), &HomeHUD::OnTapFirstPurchasePackage},
      {buttonSparTreasure.Get(), &HomeHUD::OnTapSparTreasure},
      {buttonMainQuest.Get(), &HomeHUD::OnTapMainQuest},
      {buttonDailyQuest.Get(), &HomeHUD::OnTapDailyQuest},
      {buttonBag.Get(), &HomeHUD::OnTapBag},
      {buttonEquipment.Get(), &HomeHUD::OnTapEquipment},
      {buttonHero.Get(), &HomeHUD::OnTapHero},
      {buttonCharacterSkillTree.Get(), &HomeHUD::OnTapCharacterSkill},
      {buttonChat.Get(), &HomeHUD::OnTapChat}};
  for (const auto& [button, handler] : taps) button->click.Set(this, handler);
  buttonSettings->click.Set([] { ViewManager::Show<ViewSystemSettings>(); });
  app::GameMgr::synchronized.Add(this, [this](const auto&) { CheckHasNewMail(); });  // the mailbox heard it first
  // Not in Started(): the entry may show the HUD before that, and ask the server for mails newer than the stored ones.
  if (GameData::IsLoaded()) MailPort::instance->Init();
}

void HomeHUD::Started() {
  if (!GameData::IsLoaded()) return;
  state::ArenaTopRankMgr::GetData();
  Every(1, 1, {this, &HomeHUD::UpdatePlayerLabels});
}

void HomeHUD::Update() {
  buyGoldHint->SetActive(GameData::IsLoaded() && GameData::GetBuyGold() == 0);
  // Asked on each frame, since nothing reports that the base has become free. It has to stand
  // before the early return below, which is taken on nearly every frame.
  if (mTutorialWaits && !IsBaseCovered()) {
    TryShowTutorial();
    ShowHandOnBattleMap();
  }
  // The panel lies among the views only as long as the world map stands.
  engine::Object& panel = tweenHUD->GetObject();
  // mMap stays set until the map is destroyed, not just until it begins to close, so the panel
  // keeps its place above the map through the closing animation.
  if (mMap || panel.Parent() == &GetObject()) return;
  constexpr int AboveBubbles = 2;  // the depth that its template gives it
  panel.SetParent(&GetObject());
  panel.Get<engine::Widget>()->depth = AboveBubbles;
}

void HomeHUD::Destroyed() {
  // The port is replaced only if it is still the one from Created(). Another that has been
  // installed meanwhile stays.
  if (dynamic_cast<HudAsHomePort*>(ui::HomePort::instance.get()))
    ui::HomePort::instance = std::make_unique<ui::HomePort>();
}

void HomeHUD::Enter() {
  CheckAvailableButtons();
  tweenHUD->Show(true);
  StartPromotions();
  Show();
  ui::BGMManager::Instance().Play(BGM_HOME);
}

// Counters, hints and corner buttons are set before the delay, so the panel slides in with its
// final content. Touch input and name tags come later, with Show() at the end of the slide.
void HomeHUD::Enter(float delay) {
  CheckAvailableButtons();
  After(delay, {this, &HomeHUD::AnimateIn});
  UpdateInfo();
  CheckHints();
  CheckTopRightButtons();
  ui::BGMManager::Instance().Play(BGM_HOME);
}

void HomeHUD::AnimateIn() {
  StartPromotions();
  tweenHUD->Show(true);
  // Once, because the tween may be played again, and a listener that stayed would then call Show()
  // each time.
  tweenHUD->finished.Once(this, &HomeHUD::Show);
  tweenHUD->Play(100);
}

void HomeHUD::StartPromotions() { PromotionPort::instance->EnterHomeHud({this, &HomeHUD::TryOpenFirstPurchaseTip}); }

void HomeHUD::Show() {
  RefreshHomehud(false);
  // The second look at tutorials and build points is for what the synchronisation may have
  // changed; RefreshHomehud() has worked with the stored data only.
  app::GameMgr::Instance().Synchronize({this, [this] {
                                          TryShowTutorial();
                                          CheckBuildPoint();
                                        }});
}

void HomeHUD::RefreshHomehud(bool isNoTutorial) {
  // A view opened from the map can close while the map still stands. The base beneath must then
  // stay without touches and name tags, though the counters, which lie above the map, are
  // refreshed all the same.
  if (!mMapOpened) {
    ui::PlayerInputHandler::Instance().isActive = true;
    sceneHUDRoot->SetActive(true);
    // Null until the first Hide(), which is where the camera is remembered.
    if (mMainCamera) mMainCamera->SetEnabled(true);
  }
  UpdateInfo();
  CheckHints();
  CheckPopups(isNoTutorial);
  CheckBuildPoint();
  CheckTopRightButtons();
  if (Building* inn = HomeManager::Instance().GetBuilding(Building::Type::ExploreTreasure)) inn->UpdateExporeTreasure();
}

void HomeHUD::Hide() {
  if (!mMainCamera) mMainCamera = engine::Camera::Main();
  ui::PlayerInputHandler::Instance().isActive = false;
  sceneHUDRoot->SetActive(false);
}

void HomeHUD::UpdatePlayerLabels() {
  if (!GameData::IsLoaded()) return;
  labelName->text = engine::Text::Escape(GameData::Player.Name);
  labelLevel->text = std::to_string(GameData::Player.Level);
  labelVipLevel->text = fmt::format("VIP {}", GameData::Player.VIP);
  labelPowestFive->text = std::to_string(state::FightPowerHelper::CalculateTotalFightPower());
  UpdateEnergy();
}

void HomeHUD::UpdateInfo() {
  UpdatePlayerHeadFrame();
  UpdatePlayerLabels();
}

void HomeHUD::UpdateInfoLevelUp() {
  UpdateInfo();
  ShowHandOnBattleMap();
}

void HomeHUD::UpdatePlayerHeadFrame() {
  spriteHeadIcon->name = ui::UIHelper::GetPlayerHead(GameData::GetPlayerHead());
  spriteFrame->name = ui::UIHelper::GetPlayerFrame(GameData::GetPlayerFrame());
}

void HomeHUD::UpdateEnergy() {
  if (!GameData::IsLoaded()) return;
  const state::PlayerData& player = GameData::Player;
  labelEnergy->text = fmt::format("{}/{}", player.Energy(), player.FullEnergy());
  sliderEnergy->SetPart(double(player.Energy()), double(player.FullEnergy()));
}

// This order is the layout: RevealButton() walks it from x = 0 to the left, and only active
// buttons take up a place.
std::vector<engine::Button*> HomeHUD::ButtonsByOrder() const {
  return {buttonHero.Get(), buttonEquipment.Get(),  buttonCharacterSkillTree.Get(),
          buttonBag.Get(),  buttonDailyQuest.Get(), buttonMainQuest.Get()};
}

void HomeHUD::ShowButton(engine::Button& button, Callback onComplete) { Run(RevealButton(&button, onComplete)); }

// Closes the row around the new button, then lets it grow, and reports at the end. The button is
// shown before the loop so that it counts as active and gets a place of its own, and starts at
// scale 0 so that it stays unseen until the others have moved.
engine::Routine<> HomeHUD::RevealButton(engine::Ref<engine::Button> button, Callback onComplete) {
  button->Show(true);
  button->GetObject().SetScale(0);
  engine::Tween move;
  float x = 0;
  bool behind = false;
  // With a padding of 92 and Hero, Equipment and DailyQuest active, revealing Equipment leaves
  // Hero at 0, puts Equipment at -92 and slides DailyQuest to -184. Inactive buttons behind it are
  // moved too, but do not advance x, so SkillTree and Bag also end at -184. Buttons before the new
  // one are not touched.
  for (engine::Button* other : ButtonsByOrder()) {
    if (behind) move = MoveXTo(other->GetObject(), x, 1);
    if (other == button.Get()) {
      other->GetObject().SetPosition({x, 0, 0});
      behind = true;
    }
    if (other->GetObject().ActiveSelf()) x -= buttonPadding;
  }
  // Holds only the tween started last. All of them take one second, so waiting for that one covers
  // the others.
  co_await move;
  co_await ScaleTo(button->GetObject(), 1, 0.5f);
  onComplete();
}

void HomeHUD::ScreenFadeInOut(Callback onScreenBlack, Callback onFinished) {
  ui::ScreenFadeInOut::Current().FadeInOutDo(12, onScreenBlack, onFinished);
}

void HomeHUD::OnTapEnergyPlus() {
  const int bought = GameData::GetBuyEnergy(), most = data::VIPCsvData::Energy(GameData::Player.VIP);
  // Deals are looked up by the number of the purchase: after two purchases today's box offers deal
  // 3.
  const auto deal = state::DataHelper::FindBuyInfoBuyData(BUY_ENERGY, bought + 1);
  auto* box = &ViewManager::Show<ui::MessageBoxGem>();
  // Copies the deal and the counts, so the player pays the price the box has shown. The limit is
  // checked only on the tap, which lets him see the offer and his VIP limit even when his
  // purchases are used up.
  const auto yes = [=, this] {
    box->Close();
    if (bought >= most) return ViewManager::RedMessage(Loc::Str(LOC_BUY_TIMES_USEOUT_MSG));
    Run(BuyEnergy(deal.Price, deal.Count));
  };
  box->SetInfo(deal.Price, deal.Count, deal.ConsumeItemId, deal.GetItemId,
               Loc::Str(LOC_VIP_BUY_NUM, bought, GameData::Player.VIP, most), {this, yes}, {});
}

engine::Routine<> HomeHUD::BuyEnergy(int price, int count) {
  // Checked here first, so that a player short of gems is led to the recharge shop without asking
  // the server.
  if (GameData::Player.Gem < price) {
    ViewManager::ShowMsgBox(Loc::Str(LOC_DRAW_POPUP_NEED_MORE_CRYSTAL), {this, &HomeHUD::OnTapGemPlus})
        .SetOkText(Loc::Str(LOC_BUTTON_TEXT_PURCHASE));
    co_return;
  }
  // On a refusal nothing more happens: no purchase is logged and no success is announced.
  if (!co_await state::Ask<state::wire::BuyEnergy>({})) co_return;
  app::AnalyticsMgr::ItemPurchase(app::GemDealEventType::Consume_BuyEnergy, 1, price);
  UpdateInfo();
  ViewManager::GreenMessage(Loc::Str(LOC_BUY_ENERGY_SUCCESS_MSG, count));
}

// Neither shop goes through HideOnOpenView(), so the base is not hidden. ShowAfter() still brings
// a full refresh on closing, and takes the null of a screen that has not opened.
void HomeHUD::OnTapGoldPlus() { ShowAfter(Screens::Open(screen::BuyGold{})); }
void HomeHUD::OnTapGemPlus() { ShowAfter(Screens::Open(screen::RechargeShop{})); }
void HomeHUD::OnTapPlayer() { Screens::Open(screen::PlayerInformation{}); }

}  // namespace features
