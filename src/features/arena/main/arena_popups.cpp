/*
 * Fills the arena's popups from server records, data tables and the player's own state. Each
 * SetInfo writes its labels and parts first and then calls the base class's SetInfo with an empty
 * argument. The purchase panel also keeps an offer and a callback for a later tap on its button,
 * and the bonus panel keeps a routine that counts down and closes it.
 */
#include "features/arena/main/arena_popups.h"

#include <ranges>

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/ArenaWinBuff.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "features/arena/main/arena_rules.h"
#include "features/profile/player_details.h"
#include "features/shops/base/purchase.h"
#include "proto/arena.sproto.h"
#include "state/arena/arena_data.h"
#include "state/arena/arena_pay.h"
#include "state/ask.h"
#include "ui/view_manager.h"
#include "ui/widgets/clock_text.h"

namespace features {

namespace wire = state::wire;
using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetArenaDetailTeam, ui::WidgetPlayTween)
COMPONENT(features::WidgetArenaPurchaseChallenge, ui::WidgetPlayTween)
COMPONENT(features::WidgetArenaDetailGain, ui::WidgetPlayTween)
COMPONENT(features::WidgetArenaRules, ui::WidgetPlayTween)

HeroBases Summaries(const std::vector<std::shared_ptr<state::HeroData>>& heroes) {
  // Empty entries are skipped, so the result can be shorter than the input and its positions need
  // not match.
  HeroBases summaries;
  for (const auto& hero : heroes)
    if (hero)
      summaries.push_back(
          proto::Make<wire::HeroBase>({.id = hero->Id, .lv = hero->Level, .evl = hero->Star, .brk = hero->Break}));
  return summaries;
}

void WidgetArenaDetailTeam::SetInfo(const wire::ArenaPlayer& player) {
  Open(player.name, player.level, player.heroes, player.id);
}

void WidgetArenaDetailTeam::SetInfo(bool isDefend, const wire::ArenaBattle& battle) {
  // Whoever defended wants to see the attacker, and the other way round.
  if (isDefend)
    Open(battle.attackerName, battle.attackerLevel, battle.attackerHeroes, battle.attackerId);
  else
    Open(battle.defenderName, battle.defenderLevel, battle.defenderHeroes, battle.defenderId);
}

void WidgetArenaDetailTeam::SetInfo(const std::vector<state::FightHeroData>& defenderHeroes) {
  std::vector<std::shared_ptr<state::HeroData>> heroes;
  for (const auto& defender : defenderHeroes) heroes.push_back(GameData::Hero(defender.Id));
  // The owner 0 marks the player's own line-up; Open then keeps the hint hidden.
  Open(GameData::Player.Name, GameData::Player.Level, Summaries(heroes), 0);
}

void WidgetArenaDetailTeam::Open(const std::string& name, std::int64_t level, const HeroBases& heroes,
                                 std::int64_t owner) {
  labelName->text = name;
  labelLevel->text = PlayerLevelText(level);
  // Heroes beyond MostInARow are left out. Each member also gets the owner's id along with its
  // hero.
  team->Fill<WidgetLineUpMember>(heroes | std::views::take(WidgetLineUpMember::MostInARow),
                                 [&](auto& member, const auto& hero) { member.SetInfo(*hero, owner); });
  hint->SetActive(owner > 0 && !heroes.empty());
  nobody->SetActive(heroes.empty());
  WidgetPlayTween::SetInfo({});
}

void WidgetArenaPurchaseChallenge::SetInfo(Callback onPurchaseSuccess) {
  mOnPurchaseSuccess = std::move(onPurchaseSuccess);
  // The offer is worked out once, on opening, so that a tap is checked against the same price and
  // allowance that the labels show.
  mOffer = arena_rules::OfferOfTickets(GameData::Player.VIP, GameData::GetArenaData().DailyBuyTicket);
  labelCount->text = Loc::Str(LOC_ARENA_PURCHASE_TICKTE_TEXT_UP, mOffer.count);
  labelPrice->text = std::to_string(mOffer.price);
  labelAllowance->text = Loc::Str(LOC_ARENA_PURCHASE_TICKTE_TEXT_DOWN_VIP, GameData::Player.VIP, mOffer.purchasesLeft);
  buttonBuy->click.Set(this, &WidgetArenaPurchaseChallenge::OnTapBuy);
  WidgetPlayTween::SetInfo({});
}

engine::Routine<> WidgetArenaPurchaseChallenge::OnTapBuy() {
  // The checks go from the ticket limit over the day's allowance to the price, and the first that
  // fails ends the tap before the server is asked.
  if (GameData::GetArenaTicketCount() >= arena_rules::TooManyTickets)
    co_return ui::ViewManager::RedMessage(Loc::Str(LOC_TOO_MANY_ARENA_TICKETS));
  if (mOffer.purchasesLeft <= 0) co_return ui::ViewManager::RedMessage(Loc::Str(LOC_BUY_TIMES_USEOUT_MSG));
  if (!purchase::Affords({ITEM_CRYSTAL, mOffer.price})) co_return;
  const auto answer = co_await state::Ask<wire::ArenaBuyTicket>({});
  // A failed request leaves the panel open and reports no purchase. After a success the callback
  // runs before the panel closes, so the opener can show the new number of tickets.
  if (!answer) co_return;
  app::AnalyticsMgr::ItemPurchase(app::GemDealEventType::Consume_BuyArenaTicket, 1, mOffer.price);
  mOnPurchaseSuccess();
  Close();
}

void WidgetArenaDetailGain::SetInfo(int winStreak, core::DateTime endTime) {
  // The table's rows count from 0: a streak of 3 reads row 2, so the streak must be at least 1.
  const auto& row = data::ArenaWinBuffCsvData::At(winStreak - 1);
  const std::array values = {row.HeroDamage,      row.HeroArmor,      row.HeroMagic,        row.HeroMagicDef,
                             row.CharacterDamage, row.CharacterArmor, row.CharacterMagicDef};
  // Labels and values are paired by position, and more than seven labels would make `at` throw. A
  // bonus below 1 hides the label's parent, and with it whatever else stands in that row.
  for (size_t i = 0; i < bonuses.size(); ++i) {
    bonuses[i]->text = fmt::format("{}%", values.at(i));
    bonuses[i]->GetObject().Parent()->SetActive(values.at(i) >= 1);
  }
  labelTitle->text = Loc::Str(LOC_WIN_BONUS, winStreak);
  WidgetPlayTween::SetInfo({});
  // The panel can be opened again while an earlier countdown still runs; without the stop, two
  // routines would write the same label.
  mCountDown.Stop();
  mCountDown = Run(CountDown(endTime));
}

engine::Routine<> WidgetArenaDetailGain::CountDown(core::DateTime endTime) {
  while (GetObject().ActiveSelf()) {
    // Rounded down to whole seconds: 1.9 seconds still show as 1, while 0.9 become 0 and close the
    // panel. An hour or more left closes it as well. Hiding the object ends the loop at its next
    // turn.
    const auto left = std::chrono::floor<std::chrono::seconds>(endTime - core::TimeClock::Now());
    if (left.count() < 1 || left >= std::chrono::hours(1)) {
      labelTime->text.clear();
      co_return Close();
    }
    labelTime->text = ui::MinutesText(left.count());
    co_await engine::Seconds(1);
  }
}

void WidgetArenaRules::SetInfo(int rank, int recordHighestRank, int arenaPoint) {
  labelCurrentRank->text = arena_rules::PlaceText(rank);
  // A record of 0 means that none is stored, so the current place stands in for it.
  labelRecordHighestRank->text = arena_rules::PlaceText(recordHighestRank != 0 ? recordHighestRank : rank);
  labelCurrentHonorPoints->text = std::to_string(arenaPoint);
  const auto reward = state::arena_pay::OfDay(rank);
  // Every reward needs a slot, or `at` throws. Slots beyond the rewards are left as they are.
  for (size_t i = 0; i < reward.size(); ++i) {
    itemsInfo.at(i)->SetItemInfo(reward[i].item, reward[i].count);
    itemsInfo[i]->Show(rank != 0);
  }
  noPay->SetActive(rank == 0);
  WidgetPlayTween::SetInfo({});
}

}  // namespace features
