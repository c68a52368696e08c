/*
 * Reads the player's state and turns it into what the home base displays: HUD buttons, hint marks,
 * tips over buildings and whatever pops up on entry. The Check methods mostly work from the
 * current state on each call, so they can be repeated when it changes. CheckPopups is different,
 * since it uses up the record of the last battle. TryOpenFirstPurchaseTip reads the same record,
 * so it has to run before CheckPopups clears it.
 */
#include "app/services/analytics.h"
#include "battle/setup/start_by_home_data.h"
#include "core/save_store.h"
#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Feature.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Tutorial.h"
#include "data/tables/VIP.h"
#include "features/battle/enter_battle.h"
#include "features/home/home_manager.h"
#include "features/home/hud/home_hud.h"
#include "features/home/rules/due_tutorial.h"
#include "features/home/screens.h"
#include "features/profile/set_name.h"
#include "state/game_data.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "state/quests/activity_info.h"
#include "state/quests/quest_data.h"
#include "state/shops/explore_treasure.h"
#include "state/shops/shop_data.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

namespace {

// One true source is enough. The hero-love entry is a comparison: a rewardable value of 3 with 5
// hearts lights the mark, equal values do not.
bool IsEventWaiting() {
  return GameData::HasFreeEnergyAvailable() || GameData::IsLoginRewardAvailable() || GameData::CanLoveHero() ||
         GameData::IsLoginSevenRewardAvailable() || GameData::HasLevelupReward() ||
         GameData::GetLoveHeroRewardable() < GameData::GetLoveHeroHeart() || GameData::HasFirstPurchaseReward() ||
         GameData::HasFirst50RechargeReward() || GameData::ActivityInfo.CheckHasReward() ||
         GameData::ActivityInfo.hasRewardSynServer;
}

bool AnyHeroCan(bool (state::HeroData::*can)() const) { return std::ranges::any_of(GameData::GetHeroes(), can); }
bool IsTravelShopAlwaysOpen() { return data::VIPCsvData::TravelOpen(GameData::Player.VIP) != 0; }
Building* BuildingOf(Building::Type type) { return HomeManager::Instance().GetBuilding(type); }
core::VellSaveObject& GameSave() { return core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE); }
// The account id is part of the key, so accounts that share a device keep separate dates.
std::string FirstPurchaseKey() { return "FirstPurchaseTip" + GameData::Player.AccountId; }

void ReportUnlockedFeatures() {
  using enum app::AnalyticsMissionType;
  const std::pair<bool, app::AnalyticsMissionType> features[] = {
      {GameData::IsTroopsChallengeUnlocked(), TroopsStoneUnlockTotal},
      {GameData::IsAttackOnBattleSoulUnlocked(), TroopsBattleSoulUnlockTotal},
      {GameData::IsAttackOnGoldUnlocked(), TroopsGoldUnlockTotal},
      {GameData::IsArenaUnlocked(), ArenaUnlockTotal},
      {GameData::IsCorpsChallengeUnlocked(), CorpsUnlockTotal},
      {GameData::IsCrusadeChallengeUnlocked(), CrusadeUnlockTotal},
      {GameData::IsDailyQuestUnlocked(), DailyQuestUnlockTotal},
      {GameData::IsPassLevel(data::FeatureCsvData::IdParam(FEATURE_UNLOCK_RANDOM_QUEST)), RandomMissionUnlockTotal},
      {GameData::IsUnlockGuildTeam(), GuildTeamUnlockTotal},
      {GameData::IsUnlockGuildArena(), GuildArenaUnlockTotal}};
  // Nothing here remembers what was sent: each call reports every unlocked feature again.
  for (const auto& [unlocked, mission] : features)
    if (unlocked) app::AnalyticsMgr::MissionDone(mission);
}

}  // namespace

void HomeHUD::CheckAvailableButtons() {
  // Both tests must pass, so an unlocked feature keeps its button hidden until its tutorial counts
  // as introduced.
  buttonEquipment->Show(GameData::IsEquipmentUnlocked() && Introduced(TUTORIAL_LEARN_EQUIPMENT_UP));
  buttonCharacterSkillTree->Show(GameData::IsSkillTreeUnlocked() && Introduced(TUTORIAL_UNLOCK_SKILLTREE));
  buttonDailyQuest->Show(GameData::IsDailyQuestUnlocked() && Introduced(TUTORIAL_UNLOCK_DAILY_QUEST));
  // Runs after the Show calls because it reads which buttons are active. Only those take a slot,
  // so hidden ones leave no gap: with a padding of 100, three visible buttons stand at x = 0, -100
  // and -200.
  int slot = 0;
  for (engine::Button* button : ButtonsByOrder())
    if (button->GetObject().ActiveSelf()) button->GetObject().SetPosition({-buttonPadding * float(slot++), 0, 0});
}

void HomeHUD::CheckHints() {
  using state::HeroData;
  const bool questDone = GameData::HasCompletedMainQuests(), targetDone = GameData::HasGetRewardFromSevenTarget();
  eventHint->SetActive(IsEventWaiting());
  hasCompletedMainQuestHint->SetActive(questDone);
  hasNewMainQuestHint->SetActive(!questDone && GameData::HasAcceptableMainQuests());
  dailyQuestHint->SetActive(GameData::IsDailyQuestUnlocked() && GameData::HasCompletedDailyQuests());
  bagHint->SetActive(GameData::HasPackageItems());
  vipPackageHint->SetActive(!GameData::GetVipRedHints());
  // A reward that is ready keeps the button in place even after the seven-day limit has expired.
  buttonSevenTargetReward->Show(targetDone || !GameData::IsSevenLimitExpire());
  sevenTargetRewardHint->SetActive(targetDone);
  equipmentHint->SetActive(GameData::IsEquipmentUnlocked() && (AnyHeroCan(&HeroData::HasUpgradableEquipments) ||
                                                               AnyHeroCan(&HeroData::HasEvolvableEquipments)));
  heroHint->SetActive(AnyHeroCan(&HeroData::CanEvolve) || AnyHeroCan(&HeroData::CanBreak));
  characterSkillTreeHint->SetActive(GameData::HasCharacterSkillTreeQuests());
  UpdateMainQuestTips();
  widgetNewFeaturePreview->UpdateInfo();
}

void HomeHUD::CheckTopRightButtons() {
  buttonFirstPurchasePackage->Show(!GameData::HadMonthCardGiftPackage() || !GameData::HadFirstPurchaseGiftPackage());
  buttonSparTreasure->Show(!GameData::ReceivedFirst50RechargeReward());
}

// The order matters: a tutorial keeps the map shut, and the way back from a battle is taken only once.
void HomeHUD::CheckPopups(bool isNoTutorial) {
  // With isNoTutorial set, only the start of a new tutorial is skipped; the unlocked features are
  // still reported.
  if (!HasTutorial()) {
    if (!isNoTutorial) TryShowTutorial();
    ReportUnlockedFeatures();
  }
  // Reads mTutorialWaits, which TryShowTutorial sets, and may open the map. The hand is updated
  // after it because an open map hides the hand.
  TryShowMap();
  ShowHandOnBattleMap();
  // Cleared last, since TryShowMap reads both values to choose the screen and to detect a failed
  // battle.
  battle::startByHomeData.LevelId = 0;
  endBattleData.BattleErrorCode = 0;
}

void HomeHUD::CheckBuildPoint() {
  CheckHasNewMail();
  GameData::ExploreTreasureData.CheckHasFreeTicket();
  CheckGuildHint();
  for (Building* building : HomeManager::Instance().GetAllBuildings()) building->UpdateBuildName();
  CheckTraveShop();
}

void HomeHUD::CheckHasNewMail() {
  if (Building* mailbox = BuildingOf(Building::Type::MailBox))
    mailbox->SetEventState(MailPort::instance->HasUnreadMail());
}

// During a tutorial the inn is left exactly as it is. Otherwise the old tip goes first, so a call
// with false just clears it.
void HomeHUD::ShowExploreHint(bool visible) {
  Building* inn = BuildingOf(Building::Type::ExploreTreasure);
  if (!inn || HasTutorial()) return;
  inn->HideTip();
  if (visible) inn->ShowTip(Building::EventRedPointPos::INDEX_FOUR);
}

// Stops at the first sign that fits: a text when the team stands ready and has not fought, then a
// plain mark for a missing sign-in or a team battle still open, then the arena. With the team
// battle fought and today's sign-in done, only the arena count decides.
void HomeHUD::CheckGuildHint() {
  Building* keep = BuildingOf(Building::Type::Guild);
  if (!keep) return;
  keep->HideTip();
  if (GameData::IsGuildUnlocked() && GameData::HasGuild()) {
    const bool fought = state::GuildTeamData::IsStartBattleCurrent();
    const bool signedIn = GameSave().GetString("Vell_Save_Guild_Sign_Flag") == core::TimeClock::CurrentDateString();
    if (GameData::GetGuildCurrentTeamData().IsEstablishedSynchronize && !fought)
      return keep->ShowTip(Loc::Str(LOC_GUILD_BUILDING_TEAM_READY));
    if (!signedIn || (!fought && GameData::IsUnlockGuildTeam())) return keep->SetEventState(true);
  }
  // Also reached without a guild. It writes false as well as true, so it removes a mark that no
  // longer applies.
  keep->SetEventState(GameData::IsUnlockGuildArena() && GameData::GuildData.GuildArenaBattleCount > 0);
}

void HomeHUD::CheckTraveShop() {
  Building* shop = BuildingOf(Building::Type::Shop);
  if (!shop || IsTravelShopAlwaysOpen()) return;
  shop->HideTip();
  if (GameData::ShopData.HasTravelShopBeforeVipSix()) shop->ShowTip(Loc::Str(LOC_BUILDING_TRIP_SHOP_COME));
}

void HomeHUD::TryCheckTravelShop() {
  if (IsTravelShopAlwaysOpen()) return;
  // The flag is cleared in the same step that reads it, so the tutorial comes once for each time
  // the flag is set.
  if (std::exchange(GameData::ShopData.HasShowTravelShopFromBattle, false))
    ShowTutorial("TutorialRepeatabilityTravelShopTip");
  CheckTraveShop();
}

void HomeHUD::UpdateMainQuestTips() {
  if (!widgetMapMainQuestTips) return;
  // Keeps overwriting, so the last main quest of the list wins: from main A, side B, main C it
  // shows C. The claimed callback runs this method again, which moves the widget on or hides it.
  std::shared_ptr<state::QuestData> last;
  for (const auto& quest : GameData::GetMainQuests())
    if (quest->IsMainQuest()) last = quest;
  widgetMapMainQuestTips->Show(last != nullptr);
  if (last) widgetMapMainQuestTips->SetInfo(last, {this, &HomeHUD::UpdateMainQuestTips});
}

void HomeHUD::TryShowLoginRewards() {
  if (GameData::IsLoginRewardAvailable() && GameData::IsPassLevel(LEVEL_210)) Screens::Open(screen::Events{});
}

void HomeHUD::OpenChangeName() { ShowAfter(&ViewManager::Show<ViewSetName>()); }

void HomeHUD::TryOpenFirstPurchaseTip() {
  if (HasTutorial() || !GameData::HasFirstPurchaseReward()) return;
  // A tutorial, or the screen that a battle returns to, is about to open over it. The next entry tries again.
  if (battle::startByHomeData.LevelId != 0 || !DueTutorial(comesFromTower).empty()) return;
  if (GameSave().GetString(FirstPurchaseKey()) != core::TimeClock::CurrentDateString()) OpenFirstPurchaseTip();
}

void HomeHUD::OpenFirstPurchaseTip() {
  // The date is saved before the tip opens, so quitting while it is on display does not bring it
  // back the same day.
  GameSave().SetString(FirstPurchaseKey(), core::TimeClock::CurrentDateString());
  core::VellSave::Save(core::VellSave::GAME_SAVE);
  ShowAfter(Screens::Open(screen::FirstPurchaseTip{}));
}

}  // namespace features
