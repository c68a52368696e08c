/*
 * Fills the popup of one level and starts what the player picks there: a battle, a single rush or
 * the purchase of entries. SetInfo has to come first, because the tap handlers and UpdateInfo work
 * on the level id it stores. It draws what the tables fix for the level, then UpdateInfo draws
 * what depends on the player's state and can be repeated alone, as after a purchase or a rush.
 * Battles and rushes are checked against the level rules before a request is sent.
 */
#include "features/worldmap/level/view_level_detail.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Buy.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/VIP.h"
#include "features/battle/ask_to_start.h"
#include "features/battle/enemy_leader.h"
#include "features/battle/enter_battle.h"
#include "features/home/screens.h"
#include "features/worldmap/level/level_rules.h"
#include "features/worldmap/level/view_rush_reward.h"
#include "proto/battles.sproto.h"
#include "proto/shops.sproto.h"
#include "state/ask.h"
#include "state/data_helper.h"
#include "state/heroes/fight_power.h"
#include "ui/boxes/message_box.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using app::AnalyticsMgr;
using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

VIEW(features::ViewLevelDetail, ui::View, "View/WorldMap/ViewLevelDetail", (),
     (OnTapBattle, OnTapQuickBattle, OnTapAddEntry))

void ViewLevelDetail::SetInfo(int levelId) {
  mLevelId = levelId;
  const data::MapLevelRecord& row = data::MapLevelCsvData::At(levelId);
  titleStage->text = Loc::Str(row.NameKey);
  // The last two digits of the id number the level within its map, so an id that ends in 07 is
  // shown as 7.
  titleNumber->text = fmt::format("{}-{}", GameData::GetMapId(levelId), levelId % 100);
  titleElite->Show(row.EliteLevel);
  titleBackground->colour = ui::UIHelper::ColorFromHex(row.EliteLevel ? "#5857BF" : "#57B346");
  titleChallenge->colour = ui::UIHelper::ColorFromHex(row.EliteLevel ? "#8ED8FD" : "#CAFF7B");
  titleChallengeCount->colour = titleChallenge->colour;
  labelDesc->text = Loc::Str(row.DesKey);
  // The parent is switched here and the star itself in UpdateInfo, so the choice to show stars at
  // all and the number won do not overwrite each other.
  for (const auto& star : stars) star->Parent()->SetActive(row.IsSignificantBattle);
  buttonQuickBattle->SetEnabled(row.IsSignificantBattle);
  ShowDrops();
  ShowLeader();
  UpdateInfo();
}

void ViewLevelDetail::ShowDrops() {
  const std::vector<Drop> drops = GetDropItems(mLevelId, GameData::GetMainQuests());
  labelNoDrops->Show(drops.empty());
  // The slots are fixed in number. With 3 drops and 5 slots the last two are hidden; drops beyond
  // the slots are not shown, and those for quests go first, since they stand at the end.
  for (size_t i = 0; i < rewardList.size(); ++i) {
    rewardList[i]->Show(i < drops.size());
    if (i < drops.size()) rewardList[i]->SetItemInfo(drops[i].item);
  }
}

static std::string PoseOfUnit(int troopOrBoss) {
  // Troops and bosses share one id field, and presence in the boss table tells them apart. A boss
  // takes its pose from its type, a troop from its character with the suffix for foes.
  if (!data::BossCsvData::Data.contains(troopOrBoss))
    return data::CharactersCsvData::UISpritePose(troopOrBoss) + "_Foe";
  return data::BossTypeCsvData::UISpritePose(data::BossCsvData::BossType(troopOrBoss));
}

void ViewLevelDetail::ShowLeader() {
  if (ShowEnemyLeader(mLevelId, *enemyLeader, *labelLeader, *pictureLeader)) return;
  const auto* enemies = GameData::LevelEnemy(mLevelId);
  if (!enemies) return;
  // The member serves as the predicate, so this finds the first enemy whose Character is not 0.
  const auto troop = std::ranges::find_if(*enemies, &state::EnemyData::Character);
  if (troop != enemies->end()) spriteTroop->name = PoseOfUnit(troop->Character);
}

void ViewLevelDetail::ShowPowers() {
  const int own = state::FightPowerHelper::CalculateTopFiveFightPower(GameData::GetHeroes());
  const auto enemies = GameData::GetLevelEnemies().find(mLevelId);
  const int theirs = enemies == GameData::GetLevelEnemies().end() ? 0 : enemies->second.fight_power;
  labelPlayerPower->text = std::to_string(own);
  labelAiPower->text = std::to_string(theirs);
  // The lower bound of 1 avoids a division by zero when both powers are 0, which gives a share of
  // 0. With 300 against 100 the share is 0.75.
  spritePlayerPower->share = float(own) / std::max(1.0f, float(own) + float(theirs));
}

void ViewLevelDetail::UpdateInfo() {
  const auto level = GameData::Level(mLevelId);
  if (!level) return;
  const Supplies has = Supplies::OfPlayer();
  ShowPowers();
  for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(int(i) < level->Star);
  titleRushTicketCount->text = Loc::Str(LOC_OWN_TICKET_TIMES, has.tickets);
  titleChallengeCount->text = fmt::format("{}/{}", EntriesLeft(*level), level->MaxEntry());
  titleEnergyCost->text = fmt::format("-{}", level->EnergyCost());
  labelExp->text = fmt::format("+{}", level->EnergyCost());
  // The button is greyed here, not disabled: SweepRefusal has a text for each of these two
  // reasons, which a tap can then show.
  buttonQuickBattle->Get<engine::Widget>()->grey = !has.sweepsUnlocked || !level->CanRush();
  buttonAddEntry->Show(data::MapLevelCsvData::EliteLevel(mLevelId) && EntriesLeft(*level) == 0);
}

void ViewLevelDetail::OnStart() {
  buttonBattle->click.Set(this, &ViewLevelDetail::OnTapBattle);
  buttonQuickBattle->click.Set(this, &ViewLevelDetail::OnTapQuickBattle);
  buttonAddEntry->click.Set(this, &ViewLevelDetail::OnTapAddEntry);
}

engine::Routine<> ViewLevelDetail::OnTapBattle() {
  // The local copy keeps the request, the battle and the analytics on one level, even if SetInfo
  // changes mLevelId during the wait.
  const int level = mLevelId;
  if (TellRefusal(BattleRefusal(*GameData::Level(level), Supplies::OfPlayer()))) co_return;
  if (!co_await AskToStart<state::wire::LevelStartBattle>({.levelId = level}, LOC_NO_ENOUGH_ENERGY)) co_return;
  EnterBattle({.LevelId = level});
  // The entry is reported as begun and completed together, since the battle has been entered by
  // now. The result is only begun here.
  AnalyticsMgr::LevelEnterMissionBegin(level);
  AnalyticsMgr::LevelEnterMissionCompleted(level);
  AnalyticsMgr::LevelResultMissionBegin(level);
}

engine::Routine<> ViewLevelDetail::OnTapQuickBattle() {
  if (TellRefusal(SweepRefusal(*GameData::Level(mLevelId), Supplies::OfPlayer()))) co_return;
  const auto answer =
      co_await state::Ask<state::wire::RushLevel>(state::DataHelper::CreateRushLevelRequest(mLevelId, 1), mLevelId);
  if (answer) ViewManager::Show<ViewRushLevelReward>().SetInfo(mLevelId, *answer, answer.before);
}

void ViewLevelDetail::OnTapAddEntry() {
  const int bought = GameData::Level(mLevelId)->BuyDaily;
  const int vip = GameData::Player.VIP, allowed = data::VIPCsvData::EliteLevel(vip);
  // The offer is for the next purchase: after 2 bought today, the third is looked up.
  const auto offer = state::DataHelper::FindBuyInfoBuyData(BUY_ELITE_LEVEL, bought + 1);
  const engine::Ref<ui::MessageBoxGem> box = &ViewManager::Show<ui::MessageBoxGem>();

  const auto recharge = [box] {
    Screens::Open(screen::RechargeShop{});
    if (box) box->Close();
  };
  // The values are captured as they were when the box opened. The daily limit is tested before the
  // gems. With too few gems the lambda returns early and leaves this box open under the question,
  // and `recharge` closes it if the player agrees; the other two branches close it at the end.
  const auto buy = [=, this] {
    if (bought >= allowed)
      TellRefusal(LOC_BUY_TIMES_USEOUT_MSG);
    else if (GameData::Player.Gem < offer.Price)
      return ViewManager::ShowMsgBox(Loc::Str(LOC_DRAW_POPUP_NEED_MORE_CRYSTAL), {this, recharge})
          .SetOkText(Loc::Str(LOC_BUTTON_TEXT_PURCHASE));
    else
      Run(BuyEntries(offer.Price));
    box->Close();
  };
  box->SetTimesInfo(offer.Price, offer.ConsumeItemId, ui::MessageBoxGem::TIMES_CHALLENGE_ELITE,
                    Loc::Str(LOC_VIP_BUY_NUM, bought, vip, allowed), {this, buy}, {});
}

engine::Routine<> ViewLevelDetail::BuyEntries(int price) {
  const auto answer = co_await state::Ask<state::wire::BuyEliteLevel>({.levelId = mLevelId});
  if (!answer) co_return;
  AnalyticsMgr::ItemPurchase(app::GemDealEventType::Consume_BuyEliteResetChallengeTimes, 1, price);
  // Redraws the entries left, which also decide whether the button for buying more stays.
  UpdateInfo();
}

}  // namespace features
