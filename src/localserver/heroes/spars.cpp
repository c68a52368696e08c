// Spars: stones that are drawn from a row of boxes, set into heroes, raised and broken down. Their prices come from the
// client's own SparData.
#include "data/tables/Buy.h"
#include "data/tables/SparDraw.h"
#include "data/tables/VIP.h"
#include "localserver/heroes/heroes.h"
#include "state/heroes/spar_data.h"

namespace localserver {

namespace {

constexpr int64_t UnlockedBox = 3;  // from 0; a key skips the boxes before it
constexpr size_t DrawsRemembered = 50;

// The result is a snapshot: raising the stone afterwards doesn't change the prices it gives.
state::SparData Rules(const Spar& spar) { return {spar.id, int(spar.type), int(spar.exp), int(spar.level)}; }

// Stones don't know their wearer, so every hero's slots are searched.
bool IsWorn(const Player& player, int64_t spar) {
  return std::ranges::any_of(player.heroes, [spar](const auto& hero) { return !!Find(hero->spars, spar); });
}

Spar& LooseSpar(const Player& player, int64_t id) {
  Allow(!IsWorn(player, id), "A hero wears this stone.");
  return SparOf(player, id);
}

// A slot takes its own colour and the two that are mixed with it.
bool FitsSlot(const Spar& spar, int64_t slot) {
  using enum state::HeroSparType;
  using Colours = std::array<state::HeroSparType, 3>;
  // The first and last slots take the same colours. An orange stone fits three of the four slots,
  // a plain blue one only the third, and a type that isn't named here fits none.
  static constexpr std::array<Colours, 4> Slots = {
      {{RED, PURPLE, ORANGE}, {YELLOW, GREEN, ORANGE}, {BLUE, GREEN, PURPLE}, {RED, PURPLE, ORANGE}}};
  return std::ranges::count(Nth(Slots, slot), Rules(spar).SparType()) > 0;
}

// The hero only notes the stone's id and slot; the stone itself stays in the player's list. That
// is why whatever removes a stone from the list has to ask for a loose one first, or a hero would
// keep an id that leads nowhere.
void PutIn(Caller& me, int64_t heroId, int64_t sparId, int64_t slot) {
  Hero& hero = HeroOf(me.player, heroId);
  Allow(FitsSlot(LooseSpar(me.player, sparId), slot), "This stone doesn't fit there.");
  Allow(std::ranges::none_of(hero.spars, [slot](const auto& worn) { return worn->slot == slot; }),
        "This slot is taken.");
  hero.spars.push_back(Make<SparSlot>({.id = sparId, .slot = slot}));
}

// Stone and slot must both match what the hero wears. The stone's rules are handed back because
// callers work out the removal price from them.
state::SparData TakeOut(Caller& me, int64_t heroId, int64_t sparId, int64_t slot) {
  Hero& hero = HeroOf(me.player, heroId);
  Allow(Need(hero.spars, sparId, "This hero doesn't wear that stone.").slot == slot, "The stone is in another slot.");
  Remove(hero.spars, sparId);
  return Rules(SparOf(me.player, sparId));
}

void UnloadSpar(Caller& me, In<SparUnload> request, Out<SparUnload>) {
  me.Pay({{ITEM_CRYSTAL, TakeOut(me, request.heroId, request.sparId, request.slot).SparRemovePrice()}});
}

// Making room for a stone that is at least as good is free.
void ReplaceSpar(Caller& me, In<SparReplace> request, Out<SparReplace>) {
  // The new stone is checked before the old one leaves its slot. Naming one worn stone as both is
  // refused here, since it isn't loose.
  const state::SparData in = Rules(LooseSpar(me.player, request.replaceSparId));
  const state::SparData out = TakeOut(me, request.heroId, request.bereplacedSparId, request.slot);
  // The old stone has to be out by now, as PutIn refuses a slot that is taken.
  PutIn(me, request.heroId, request.replaceSparId, request.slot);
  // Rarity counts first and level only breaks ties: rarity 3 at level 1 replaces rarity 2 at level
  // 9 for free, while level 4 for level 5 of the same rarity costs the removal price of the old
  // stone.
  if (std::pair(in.SparRarity(), in.Level) < std::pair(out.SparRarity(), out.Level))
    me.Pay({{ITEM_CRYSTAL, out.SparRemovePrice()}});
}

// High levels also use up stones of the finest colourless kind.
void UpgradeSpar(Caller& me, In<SparUpgrade> request, Out<SparUpgrade> response) {
  Spar& spar = SparOf(me.player, request.sparId);
  Allow(!IsFullyGrown(spar), "This stone is as fine as can be.");
  // Taken before the level goes up, so both the granules and the number of stones used up are
  // those of the old level.
  const state::SparData rules = Rules(spar);
  me.Pay({{ITEM_GRANILE, rules.UpGradePrice()}});
  spar.level += 1;
  response.spar = Make(spar);
  Records<Spar>& bag = me.player.sparInfo->spars;
  for (int i = 0; i < rules.UpgradeSpecialItemPrice(); ++i) {
    // A stone's type is compared with an item id here. The search starts afresh on each pass,
    // because the erase below ends the use of the iterator found before.
    const auto fed = std::ranges::find(bag, ITEM_SPAR_COLOR_4, [](const auto& stone) { return int(stone->type); });
    Allow(fed != bag.end(), LOC_REFUSED_TOO_LITTLE);
    response.consumeSparIds.push_back((*fed)->id);
    bag.erase(fed);
  }
}

void DecomposeSpars(Caller& me, In<SparDecompose> request, Out<SparDecompose>) {
  CheckIds(request.sparIds, 1, std::ssize(me.player.sparInfo->spars));
  int64_t granules = 0;
  for (const int64_t id : request.sparIds) {
    // The stone's worth is read before it goes. As it leaves the list at once, an id that came
    // twice would not be found the second time.
    granules += Rules(LooseSpar(me.player, id)).BreakDownGranuleNum();
    Remove(me.player.sparInfo->spars, id);
  }
  me.Give({{ITEM_GRANILE, granules}});
}

// The record is a copy of id and type, so it outlasts the stone when that is broken down.
void RememberDraw(SparInfo& boxes, const Spar& spar) {
  Append(boxes.sparDrawRewardRecords, Make<wire::SparDrawRecord>({.id = spar.id, .type = spar.type}), DrawsRemembered);
}

// Each opening leads on to the next box, to the same one, or back to the first.
void OpenSparBox(Caller& me, In<SparDrawOpen> request, Out<SparDrawOpen> response) {
  SparInfo& boxes = *me.player.sparInfo;
  // The client has to name the box that is open here, which turns away a request made for an
  // earlier state.
  Allow(request.currentBoxId == boxes.sparDrawBoxId, "This box is shut.");
  // Free draws go first. With an allowance of 2, the first two openings only raise this counter
  // and the third is bought.
  if (boxes.sparDrawTimeVipFree < VIPCsvData::SparDrawNum(int(me.player.vip)))
    boxes.sparDrawTimeVipFree += 1;
  else
    me.BuyAgain(BUY_SPAR_DRAW, boxes.sparDrawTimeUsingGold, INT32_MAX);

  // Boxes count from 0 but table rows from 1, so box 0 reads row 1. The place drawn from the
  // weights picks both the item and its number.
  const auto& box = Row<SparDrawCsvData>(boxes.sparDrawBoxId + 1);
  const size_t drawn = DrawByWeight(me.world, box.Probability);
  me.GiveBought({{box.Item.at(drawn), box.ItemNum.at(drawn)}});
  response.rewardSpars = me.given.at(0)->spars;
  RememberDraw(boxes, *response.rewardSpars.at(0));

  const int change = RiseStayOrFall(me.world, box.UpgradeProb.ToDouble(), box.InvariantProb.ToDouble());
  // A fall leads to box 0 from anywhere, and a rise from the last box wraps round to it too: with
  // six boxes, (5 + 1) % 6 = 0.
  const int64_t next = change < 0 ? 0 : (boxes.sparDrawBoxId + change) % std::ssize(SparDrawCsvData::Data);
  response.nextBoxId = boxes.sparDrawBoxId = next;
  response.sparDrawTimeVipFree = +boxes.sparDrawTimeVipFree;
  response.sparDrawTimeUsingGold = +boxes.sparDrawTimeUsingGold;
  Count(me.player, "SparTreasureNum");
}

void UnlockSparBox(Caller& me, In<SparDrawUnlock> request, Out<SparDrawUnlock> response) {
  SparInfo& boxes = *me.player.sparInfo;
  Allow(boxes.sparDrawBoxId < UnlockedBox, "This box is open already.");
  // The price is always that of a first purchase, so it doesn't climb with repeated unlocking.
  me.Pay({request.havingKey ? Amount{ITEM_SPAR_KEY, 1} : FindPurchase(BUY_SPAR_DRAW_SPECIAL, 1).price});
  const auto& box = Row<SparDrawCsvData>(UnlockedBox + 1);
  me.GiveBought({{box.PresentItem, box.PresentItemNum}});
  // The present may hold several stones, and each gets its own record.
  for (const auto& reward : me.given)
    for (const auto& spar : reward->spars) RememberDraw(boxes, *spar);
  response.boxId = boxes.sparDrawBoxId = UnlockedBox;
}

const Answers SparAnswers = {On<SparEmbed>(EmbedSpar),          On<SparUnload>(UnloadSpar),
                             On<SparReplace>(ReplaceSpar),      On<SparUpgrade>(UpgradeSpar),
                             On<SparDecompose>(DecomposeSpars), On<SparDrawOpen>(OpenSparBox),
                             On<SparDrawUnlock>(UnlockSparBox)};

}  // namespace

// Finds worn stones as well as loose ones. The list hangs on a pointer, so the stone can be
// changed through the result even though the player is const.
Spar& SparOf(const Player& player, int64_t id) {
  return Need(player.sparInfo->spars, id, "You don't have this stone.");
}

bool IsFullyGrown(const Spar& spar) { return Rules(spar).IsFullLevel(); }

void EmbedSpar(Caller& me, In<SparEmbed> request, Out<SparEmbed> response) {
  // A refusal throws out of PutIn, so the response says ok only when the stone is in its slot.
  PutIn(me, request.heroId, request.sparId, request.slot);
  response.ok = true;
}

}  // namespace localserver
