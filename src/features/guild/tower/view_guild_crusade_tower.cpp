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
#include "features/guild/tower/tower_step.h"
#include "features/home/hud/home_hud.h"
#include "features/home/screens.h"
#include "features/rewards/view_reward_helper.h"
#include "features/shops/base/purchase.h"
#include "features/shops/base/shop_widgets.h"
#include "proto/guild_team.sproto.h"
#include "state/guild/guild_team_data.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/quiet_music.h"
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

constexpr int ShowStartGroup = 801, HideStartGroup = 901;

const bool towerProvided = [] {
  app::Landing::started.Add([] { GuildCrusadeTowerMgr::IsTutorial = HomeHUD::comesFromTower = false; });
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

// What the answers to the calls change in GameData.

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

// Leads to the next tour, of which only the number is known until it is fetched. The top never is.
void StepUp(wire::GuildBattleInfo& tour) {
  tour.tour += 1;
  tour.rewardBox = BoxOpened;
}

state::Asking<wire::GuildTeamOpenRewardBox> AskForPrize() {
  return guild::Ask<wire::GuildTeamOpenRewardBox>({}).Expect(net::GUILD_TEAM_NO_BOX);
}
// True also if an earlier call, whose answer was lost, has opened the box.
bool IsBoxOpen(const state::Answer<wire::GuildTeamOpenRewardBox>& prize) {
  return prize || prize.ErrorCode() == net::GUILD_TEAM_NO_BOX;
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
  HomeHUD::comesFromTower = false;
  buttonClickDice->click.Set(this, &ViewGuildCrusadeTower::OnTapDice);
  buttonBattleStart->click.Set(this, &ViewGuildCrusadeTower::OnTapBattelStart);
  buttonGotoFloorRush->click.Set(this, [this] { Begin(Rush()); });
  buttonTreasureBox->click.Set(this, [this] { Begin(OpenBox()); });
  buttonRules->click.Set(towerRules.Get(), &WidgetGuildTowerRules::Show);
  bonusCollection->SetActive(!GameData::GetGuildCurrentTeamData().HasMirrorPlayer());
  spriteRushShadow->Show(mTour.point == 0);
  HideFate();
  UpdateInfo();
  ShowButtonDice();
  const TowerStep next = NextStep(mTour);
  if (const HomeHUD* hud = HomeHUD::Find(); next == TowerStep::Fight && !(hud && hud->HasTutorial())) {
    SetBuff();
    ShowButtonStartBattle(true);
  }
  ui::HushMusicFor(*this);

  towerMgr.Show(mTour.tour);
  if (GuildCrusadeTowerMgr::IsTutorial) return;
  if (next == TowerStep::Box) return Begin(Celebrate());
  if (next == TowerStep::Climb) return Begin(Climb({}));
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

void ViewGuildCrusadeTower::OnStartTweenFinished() {
  if (!IsClosing()) ui::BGMManager::Instance().PlayOtherChannel(BGM_GUILD_CRUSADE, -1, -1, -1);
}

void ViewGuildCrusadeTower::OnClose() {
  mSequence.Stop();
  mMeeting.Stop();
  GuildCrusadeTowerMgr::IsTutorial = false;
  if (mTowerMgr) mTowerMgr->Hide();
  ui::BGMManager::Instance().StopOtherChannel();
}

void ViewGuildCrusadeTower::Begin(engine::Routine<> sequence) {
  if (!mSequence.Running() && !IsClosing() && !guild::IsBeingForcedOut()) mSequence = Run(std::move(sequence));
}

void ViewGuildCrusadeTower::InitModelAniNormalByTutorial(engine::Callback<> shown) { Begin(Climb(shown)); }

bool ViewGuildCrusadeTower::IsAtTop() const { return mTour.tour >= GuildTeamData::MaxTour(); }

// --- The way up and the roll ---

engine::Routine<> ViewGuildCrusadeTower::Climb(engine::Callback<> shown) {
  const engine::InputLock lock;
  if (!co_await FetchTour()) co_return;
  mMeeting = Run(MeetEnemy());
  const bool rolled = co_await RollFate(autoDiceTime, SFX_GUILD_CRUSADE_ROLL_BUFF);
  co_await mMeeting;
  ShowButtonDice();
  if (rolled) shown();
}

// After a rush the hero stands there at once.
engine::Routine<> ViewGuildCrusadeTower::Arrive() {
  const engine::InputLock lock;
  if (!co_await FetchTour()) co_return;
  mTowerMgr->Show(mTour.tour);
  mTowerMgr->LoadEnemyModel(mTour);
  co_await RollFate(autoDiceTime, SFX_GUILD_CRUSADE_ROLL_BUFF);
  ShowButtonDice();
}

// False: there is no next tour to climb to, and the player sees what he can do instead.
engine::Routine<bool> ViewGuildCrusadeTower::FetchTour() {
  if (guild::IsBeingForcedOut()) co_return false;
  buttonClickDice->Show(false);
  if (!IsAtTop()) {
    const bool byTutorial = std::exchange(GuildCrusadeTowerMgr::IsTutorial, false);
    const auto answer = co_await guild::Ask<wire::GetGuildTeamBattleInfo>({}, &TakeTour, byTutorial);
    if (!answer || !answer->info) {
      ForgetFate();
      co_return false;
    }
    mTour = *answer->info;
  }
  HideFate();
  UpdateInfo();
  const bool hasBox = NextStep(mTour) == TowerStep::Box;
  if (hasBox) co_await OfferBox();
  co_return !hasBox;
}

// Every tenth enemy keeps silent.
engine::Routine<> ViewGuildCrusadeTower::MeetEnemy() {
  constexpr float ChatSeconds = 2.5f;
  co_await mTowerMgr->PlayAniGo(mTour.tour);
  mTowerMgr->LoadEnemyModel(mTour);
  co_await mTowerMgr->PlayAniEnemyPosition();
  if (IsAtTop()) co_return mTowerMgr->Cheer();
  if (mTour.tour % 10 == 0) co_return;
  ShowEnemyChat();
  co_await engine::Seconds(ChatSeconds);
  HideEnemyChat();
}

void ViewGuildCrusadeTower::ShowEnemyChat() {
  const auto& dialogs = data::MonsterDialogCsvData::Data;
  if (dialogs.empty()) return;
  const int line = data::MonsterDialogCsvData::At(engine::Random::Int(0, int(dialogs.size()))).Dialog;
  chatBubble->Show(Loc::Str(line), InterfacePlaceOf(mTowerMgr->EnemyPosScreenPoint()), true);
}

// False: the tour has no fate, or the player has lost his guild meanwhile and does not see the result.
engine::Routine<bool> ViewGuildCrusadeTower::RollFate(DiceTime time, int sound) {
  if (mTour.point == 0) co_return false;
  const int kind = TowerFate::KindOf(mTour.point);
  spriteRushShadow->Show(false);
  buttonClickDice->Show(false);
  buttonGotoFloorRush->Show(false);
  fateReroll->Show(true);
  ui::SFXManager::Instance().Play(sound);
  co_await fateReroll->Roll(kind, time);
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
void ViewGuildCrusadeTower::OnTapDice() { Begin(mTour.point == 0 ? Climb({}) : Reroll()); }

engine::Routine<> ViewGuildCrusadeTower::Reroll() {
  if (!purchase::Affords({ITEM_CRYSTAL, CurrentRefreshBuffPrice()})) co_return;
  const auto answer = co_await guild::Ask<wire::GuildTeamBattleRefreshBuff>({}, &TakeReroll, int(mTour.tour));
  if (!answer) co_return;
  const engine::InputLock lock;
  TakeFate(mTour, *answer);
  ShowButtonStartBattle(false);
  co_await RollFate(clickDiceTime, SFX_GUILD_CRUSADE_ROLL_BUFF_SHORT);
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
  co_await Arrive();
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
  HomeHUD::comesFromTower = true;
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
  co_await (known && data::TeamTournamenCsvData::At(mTour.tour).DisplayBox ? OfferBox() : TakePrize());
}

engine::Routine<> ViewGuildCrusadeTower::OfferBox() {
  co_await mTowerMgr->DropBox();
  buttonTreasureBox->Show(true);
}

engine::Routine<> ViewGuildCrusadeTower::OpenBox() {
  ui::SFXManager::Instance().Play(SFX_GUILD_CRUSADE_TAP_BOX);
  const auto prize = co_await AskForPrize();
  if (!IsBoxOpen(prize)) co_return;
  buttonTreasureBox->Show(false);
  {
    const engine::InputLock lock;
    co_await mTowerMgr->OpenBox();
  }
  co_await GoOn(prize);
}

// For a tour without a box: asks for its reward. If that fails, a box is shown all the same, which the player taps to
// try again.
engine::Routine<> ViewGuildCrusadeTower::TakePrize() {
  if (guild::IsBeingForcedOut()) co_return;
  const auto prize = co_await AskForPrize();
  co_await (IsBoxOpen(prize) ? GoOn(prize) : OfferBox());
}

engine::Routine<> ViewGuildCrusadeTower::GoOn(state::Answer<wire::GuildTeamOpenRewardBox> prize) {
  if (guild::IsBeingForcedOut()) co_return;
  if (const auto kept = MyClimb().lastBattleInfo; kept && kept->tour == mTour.tour) StepUp(*kept);
  if (prize)
    co_await engine::Await<>(
        [&](engine::Callback<> seen) { ViewRewardHelper::ShowReward(prize.before, prize->rewards, {}, seen); });
  StepUp(mTour);
  co_await Climb({});
}

// --- What is shown of the fate ---

// Hides the fate, so that only the dice button is left.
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
  buttonClickDice->Show(!IsAtTop() && NextStep(mTour) != TowerStep::Box);
  price->SetActive(mTour.point != 0);
}

}  // namespace features
