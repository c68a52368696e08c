#include "features/guild/tower/view_guild_crusade_tower.h"

#include "app/landing/landing.h"
#include "data/localisation.h"
#include "data/tables/BGM.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/MonsterDialog.h"
#include "data/tables/Sfx.h"
#include "data/tables/TeamTournamen.h"
#include "engine/base/random.h"
#include "engine/widgets/input_lock.h"
#include "features/battle/enter_battle.h"
#include "features/guild/main/guild_errors.h"
#include "features/home/hud/home_hud.h"
#include "features/home/screens.h"
#include "features/rewards/view_reward_helper.h"
#include "features/shops/base/purchase.h"
#include "features/shops/base/shop_widgets.h"
#include "state/guild/guild_team_data.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using namespace data::ERId;
using data::Loc;
using state::GameData;
using state::GuildTeamData;
namespace wire = state::wire;

VIEW(features::ViewGuildCrusadeTower, ui::View, "View/GuildTower/ViewGuildCrusadeTower")

namespace {

constexpr int BoxWaits = 1, BoxOpened = -1;
constexpr int ShowStartGroup = 801, HideStartGroup = 901;

const bool towerProvided = [] {
  app::Landing::started.Add([] { GuildCrusadeTowerMgr::IsTutorial = HomeHUD::isGuildTowerTutorial = false; });
  return Screens::Provide<screen::GuildTower>([](const screen::GuildTower& asked) -> ui::View* {
    GuildCrusadeTowerMgr* scene = GuildCrusadeTowerMgr::Find();
    if (!scene) return nullptr;
    auto& view = ui::ViewManager::Show<ViewGuildCrusadeTower>();
    view.SetInfo(*scene, asked.tour ? *asked.tour : wire::GuildBattleInfo{.tour = 1});
    return &view;
  });
}();

wire::GuildTeamInfo& MyClimb() { return *GameData::GetGuildCurrentTeamData().MyselfInfo; }

engine::Vec3 InterfacePlaceOf(engine::Vec2 screenPoint) {
  return engine::Camera::Interface()->ScreenToWorld({screenPoint, 0});
}

// The state's halves of the calls.

void TakeTour(const wire::GetGuildTeamBattleInfo::response& response, bool byTutorial) {
  if (!response.info) return;
  if (byTutorial) {
    response.info->tour = 1;
    response.info->point = 7;
    response.info->buff.clear();
    response.info->debuff.clear();
    for (const int buff : {27, 1}) response.info->buff.push_back(proto::Make(wire::GuildBattleBuffInfo{.index = buff}));
  }
  GameData::GetGuildCurrentTeamData().UpdateBattleInfo(response.info);
}

void TakeFate(wire::GuildBattleInfo& tour, const wire::GuildTeamBattleRefreshBuff::response& response) {
  tour.point = response.point;
  tour.buff = response.buff;
  tour.debuff = response.debuff;
}

void TakeReroll(const wire::GuildTeamBattleRefreshBuff::response& response, int tour) {
  GameData::Update(response, tour);
  if (const auto kept = MyClimb().lastBattleInfo) TakeFate(*kept, response);
}

void TakeBox(const wire::GuildTeamOpenRewardBox::response& response, int opened) {
  if (const auto kept = MyClimb().lastBattleInfo; kept && kept->tour == opened) kept->rewardBox = BoxOpened;
  GameData::Update(response);
}

// The kept tour lies behind the player now: nobody may fight it until the new one has been fetched.
void TakeRush(const wire::GuildTeamBattleCleanOut::response& response) {
  GameData::Update(response);
  if (!response.rewards.Has()) return;
  MyClimb().canCleanOut = false;
  if (const auto kept = MyClimb().lastBattleInfo) kept->point = 0;
}

}  // namespace

void ViewGuildCrusadeTower::SetInfo(GuildCrusadeTowerMgr& towerMgr, const Tour& tour) {
  mTowerMgr = &towerMgr;
  mTour = tour;
  HomeHUD::isGuildTowerTutorial = false;
  buttonClickDice->click.Set(this, &ViewGuildCrusadeTower::OnTapDice);
  buttonBattleStart->click.Set(this, &ViewGuildCrusadeTower::OnTapBattelStart);
  buttonGotoFloorRush->click.Set(this, [this] { Begin(Rush()); });
  buttonTreasureBox->click.Set(this, [this] { Begin(GetReward(true)); });
  buttonRules->click.Set(towerRules.Get(), &WidgetGuildTowerRules::Show);
  bonusCollection->SetActive(!GameData::GetGuildCurrentTeamData().HasMirrorPlayer());
  spriteRushShadow->Show(mTour.point == 0);
  HideFate();
  UpdateInfo();
  ShowButtonDice();
  if (const HomeHUD* hud = HomeHUD::Find(); mTour.point != 0 && !(hud && hud->HasTutorial())) {
    SetBuff();
    ShowButtonStartBattle(true);
  }
  SwitchSound();

  towerMgr.Show(mTour.tour);
  if (GuildCrusadeTowerMgr::IsTutorial) return;
  if (mTour.point == 0 && mTour.rewardBox == BoxWaits) return Begin(Celebrate());
  if (mTour.point == 0 && mTour.rewardBox == 0 && !IsAtTop()) return Begin(EnterTour({}));
  towerMgr.LoadEnemyModel(mTour);
}

void ViewGuildCrusadeTower::UpdateInfo() {
  const wire::GuildTeamInfo& my = MyClimb();
  const int shownTour = std::min(int(mTour.tour), GuildTeamData::MaxTour() - 1);
  labelCurrentFloorIndex->text = Loc::Str(LOC_PAN_GUILD_TOWER_LEVEL, shownTour);
  floorPlate->SetActive(!(mIsBeforeDice && mTour.tour == 1 && mTour.point == 0));
  tourProgress->SetInfo(shownTour);
  summit->SetActive(IsAtTop());
  labelTodayMyselfStarNum->text = std::to_string(+my.stars);
  labelTodayMyTeamStarNum->text = std::to_string(my.team ? +my.team->stars : 0);
  labelYesterdayMyTeamStarNum->text = std::to_string(+my.lastTeamStars);
  labelTargetFloorIndex->text = Loc::Str(LOC_PAN_GUILD_TOWER_RUSH, +my.cleanOutTour);
  buttonGotoFloorRush->Show(my.canCleanOut);
  ShowPrice(*labelRefreshGemPrice, CurrentRefreshBuffPrice(), GameData::Player.Gem >= CurrentRefreshBuffPrice());
}

void ViewGuildCrusadeTower::LateUpdate() {
  if (!mTowerMgr || !buttonTreasureBox->GetObject().ActiveSelf()) return;
  engine::Object& button = buttonTreasureBox->GetObject();
  button.SetWorldPosition(InterfacePlaceOf(mTowerMgr->BoxScreenPoint()));
  button.SetPosition({engine::Vec2(button.Position()), 0});
}

// Only one of the two screens may keep the volume: when both close at once, the other would bring back silence.
void ViewGuildCrusadeTower::SwitchSound() {
  if (Screens::Find<screen::GuildTeam>()) return;
  mMusicVolume = ui::BGMManager::Instance().GoalVolume();
  ui::BGMManager::Instance().FadeOut();
}

void ViewGuildCrusadeTower::OnStartTweenFinished() {
  if (!IsClosing()) ui::BGMManager::Instance().PlayOtherChannel(BGM_GUILD_CRUSADE, -1, -1, -1);
}

void ViewGuildCrusadeTower::OnClose() {
  mSequence.Stop();
  mMeeting.Stop();
  GuildCrusadeTowerMgr::IsTutorial = false;
  if (HomeHUD* hud = HomeHUD::Find()) hud->LockTutorialState();
  if (mTowerMgr) mTowerMgr->Hide();
  ui::BGMManager::Instance().StopOtherChannel();
}

void ViewGuildCrusadeTower::OnCloseTweenFinished() {
  if (mMusicVolume) ui::BGMManager::Instance().FadeIn(*mMusicVolume);
}

void ViewGuildCrusadeTower::Begin(engine::Routine<> sequence) {
  if (!mSequence.Running() && !IsClosing() && !guild::IsBeingForcedOut()) mSequence = Run(std::move(sequence));
}

void ViewGuildCrusadeTower::InitModelAniNormalByTutorial(engine::Callback<> shown) { Begin(EnterTour(shown)); }

bool ViewGuildCrusadeTower::IsAtTop() const { return mTour.tour >= GuildTeamData::MaxTour(); }

// --- The way up and the roll ---

// Goes by what the server says: a tour may also come with a box that is still closed, or be the top without a fate.
engine::Routine<> ViewGuildCrusadeTower::EnterTour(engine::Callback<> shown, bool afterRush) {
  if (guild::IsBeingForcedOut()) co_return;
  const engine::InputLock lock;
  buttonClickDice->Show(false);
  if (!IsAtTop()) {
    const bool byTutorial = std::exchange(GuildCrusadeTowerMgr::IsTutorial, false);
    const auto answer = co_await guild::Ask<wire::GetGuildTeamBattleInfo>({}, &TakeTour, byTutorial);
    if (!answer || !answer->info) co_return ForgetFate();
    mTour = *answer->info;
  }
  HideFate();
  UpdateInfo();
  if (mTour.point == 0 && mTour.rewardBox == BoxWaits) co_return co_await OfferBox();
  if (afterRush) {  // the hero stands there at once
    mTowerMgr->Show(mTour.tour);
    mTowerMgr->LoadEnemyModel(mTour);
  } else {
    mMeeting = Run(MeetEnemy());
  }
  const bool rolled = mTour.point != 0 && co_await Dice(false);
  co_await mMeeting;
  ShowButtonDice();
  if (rolled) shown();
}

// Every tenth enemy keeps silent.
engine::Routine<> ViewGuildCrusadeTower::MeetEnemy() {
  constexpr float ChatSeconds = 2.5f;
  co_await mTowerMgr->PlayAniGo(mTour.tour);
  mTowerMgr->LoadEnemyModel(mTour);
  co_await mTowerMgr->PlayAniEnemyPosition();
  if (IsAtTop()) co_return mTowerMgr->Cheer();
  const auto& dialogs = data::MonsterDialogCsvData::Data;
  if (mTour.tour % 10 == 0 || dialogs.empty()) co_return;
  const int line = data::MonsterDialogCsvData::At(engine::Random::Int(0, int(dialogs.size()))).Dialog;
  chatBubble->Show(Loc::Str(line), InterfacePlaceOf(mTowerMgr->EnemyPosScreenPoint()), true);
  co_await engine::Seconds(ChatSeconds);
  chatBubble->Hide();
}

// False: the player has lost his guild meanwhile, and the result is not shown.
engine::Routine<bool> ViewGuildCrusadeTower::Dice(bool isClick) {
  const int kind = TowerFate::KindOf(mTour.point);
  spriteRushShadow->Show(false);
  buttonClickDice->Show(false);
  buttonGotoFloorRush->Show(false);
  fateReroll->Show(true);
  ui::SFXManager::Instance().Play(isClick ? SFX_GUILD_CRUSADE_ROLL_BUFF_SHORT : SFX_GUILD_CRUSADE_ROLL_BUFF);
  co_await fateReroll->Roll(kind, isClick ? clickDiceTime : autoDiceTime);
  co_await engine::Seconds(1);
  fateReroll->Show(false);
  mIsBeforeDice = false;
  if (guild::IsBeingForcedOut()) co_return false;

  UpdateInfo();
  ShowButtonDice();
  co_await engine::Await<>([&](engine::Callback<> played) { bonusEffects.at(kind)->Play(played); });
  SetBuff();
  ui::SFXManager::Instance().Play(TowerFate::Of(kind).sound);
  mTowerMgr->PlayFate(TowerFate::Of(kind).particle);
  ShowButtonStartBattle(true);
  co_return true;
}

// Without a fate there is nothing to pay for: the fetch of the tour has failed, and is tried again.
void ViewGuildCrusadeTower::OnTapDice() { Begin(mTour.point == 0 ? EnterTour({}) : Reroll()); }

engine::Routine<> ViewGuildCrusadeTower::Reroll() {
  if (!purchase::Affords({ITEM_CRYSTAL, CurrentRefreshBuffPrice()})) co_return;
  const auto answer = co_await guild::Ask<wire::GuildTeamBattleRefreshBuff>({}, &TakeReroll, int(mTour.tour));
  if (!answer) co_return;
  const engine::InputLock lock;
  TakeFate(mTour, *answer);
  ShowButtonStartBattle(false);
  co_await Dice(true);
}

engine::Routine<> ViewGuildCrusadeTower::Rush() {
  const auto answer =
      co_await guild::Ask<wire::GuildTeamBattleCleanOut>({}, [](const auto& swept) { TakeRush(swept); });
  if (!answer || !answer->rewards.Has()) co_return;
  ForgetFate();
  buttonClickDice->Show(false);
  rushResult->SetInfo(answer->rewards);
  co_await engine::Await<>([this](engine::Callback<> closed) { rushResult->OnClose = closed; });
  if (!co_await GuildTeamData::GetGuildTeamInfoFromSever(false)) co_return ShowButtonDice();
  co_await EnterTour({}, true);
}

// --- The battle and its box ---

void ViewGuildCrusadeTower::OnTapBattelStart() {
  const auto isDead = [](const state::BattleLossTroopData& troop) { return troop.LossData.AllDead; };
  if (std::ranges::all_of(GameData::GetGuildCurrentTeamData().PlayerTroopData, isDead))
    return ui::ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_TOWER_ALL_DIE));
  Begin(StartBattle());
}

engine::Routine<> ViewGuildCrusadeTower::StartBattle() {
  const int level = data::TeamTournamenCsvData::At(mTour.tour).Map;
  if (!co_await guild::Ask<wire::GuildTeamStartBattle>({})) co_return;
  HomeHUD::isGuildTowerTutorial = true;
  ui::BGMManager::Instance().StopOtherChannel();
  EnterBattle({.LevelId = level});
}

engine::Routine<> ViewGuildCrusadeTower::Celebrate() {
  {
    const engine::InputLock lock;
    mTowerMgr->Cheer();
    co_await engine::Seconds(1.3f);  // the screen is black for a second after a battle
  }
  const bool known = data::TeamTournamenCsvData::Data.contains(mTour.tour);
  co_await (known && data::TeamTournamenCsvData::At(mTour.tour).DisplayBox ? OfferBox() : GetReward(false));
}

engine::Routine<> ViewGuildCrusadeTower::OfferBox() {
  co_await mTowerMgr->DropBox();
  buttonTreasureBox->Show(true);
}

// After a failure a box stands there to be tapped, also on a tour that has none.
engine::Routine<> ViewGuildCrusadeTower::GetReward(bool fromBox) {
  if (guild::IsBeingForcedOut()) co_return;
  if (fromBox) ui::SFXManager::Instance().Play(SFX_GUILD_CRUSADE_TAP_BOX);
  const auto answer =
      co_await guild::Ask<wire::GuildTeamOpenRewardBox>({}, &TakeBox, int(mTour.tour)).Expect(net::GUILD_TEAM_NO_BOX);
  const bool wasOpen = answer.ErrorCode() == net::GUILD_TEAM_NO_BOX;  // by a call whose answer was lost
  if (!answer && !wasOpen) {
    if (!fromBox) co_await OfferBox();
    co_return;
  }
  buttonTreasureBox->Show(false);
  if (fromBox) {
    const engine::InputLock lock;
    co_await mTowerMgr->OpenBox();
  }
  if (guild::IsBeingForcedOut()) co_return;
  if (answer)
    co_await engine::Await<>(
        [&](engine::Callback<> seen) { ViewRewardHelper::ShowReward(answer.before, answer->rewards, {}, seen); });
  mTour.tour += 1;
  mTour.rewardBox = BoxOpened;
  co_await EnterTour({});
}

// --- What is shown of the fate ---

// Leaves the dice as the way on.
void ViewGuildCrusadeTower::ForgetFate() {
  mTour.point = 0;
  HideFate();
  UpdateInfo();
  ShowButtonDice();
}

void ViewGuildCrusadeTower::SetBuff() {
  const std::vector<TowerBuffLine> lines = TowerBuffLines(mTour);
  for (size_t i = 0; i < labelBuffs.size(); ++i) {
    labelBuffs[i]->GetObject().Parent()->SetActive(i < lines.size());
    if (i >= lines.size()) continue;
    labelBuffs[i]->text = lines[i].text;
    spriteArrowBuffs.at(i)->name = lines[i].isBuff ? "ui_UpgradeArrow_s" : "ui_DownArrow_s";
  }
  const TowerFate& fate = TowerFate::Of(TowerFate::KindOf(mTour.point));
  spriteBuffIcon->name = fate.icon;
  lablePointFlag->text = Loc::Str(fate.flagText);
  lablePointTitle->text = Loc::Str(fate.titleText);
  buffFateTitle->SetActive(true);
  engine::PlayTweens(*buffFateTitle, ShowStartGroup);
}

void ViewGuildCrusadeTower::HideFate() {
  buffFateTitle->SetActive(false);
  buttonBattleStart->Show(false);
  tourProgress->HideReward();
}

void ViewGuildCrusadeTower::ShowButtonStartBattle(bool shown) {
  buttonBattleStart->Show(true);
  playTweenButtonStartBattle->Play(shown ? ShowStartGroup : HideStartGroup);
  if (shown) return tourProgress->ShowReward();
  tourProgress->HideReward();
}

void ViewGuildCrusadeTower::ShowButtonDice() {
  buttonClickDice->Show(!IsAtTop() && (mTour.point != 0 || mTour.rewardBox != BoxWaits));
  price->SetActive(mTour.point != 0);
}

}  // namespace features
