#include "features/heroes/equipment/widget_hero_equipment.h"

#include "data/localisation.h"
#include "data/tables/EquipmentUpgrade.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "data/tables/texts_hero_screens.h"
#include "features/guides/view_goto_get.h"
#include "features/heroes/equipment/equipment_panels.h"
#include "features/heroes/equipment/view_success_result.h"
#include "features/heroes/info/view_hero_info.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "state/heroes/fight_power.h"
#include "ui/items/icons.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using data::EquipmentUpgradeCsvData;
using data::Loc;
using equipment::Pieces;
using state::EquipmentData;
using state::EquipmentHelper;
using state::FightPowerHelper;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetHeroEquipmentInfo, engine::Component)
COMPONENT(features::WidgetHeroEquipment, features::WidgetHeroSubInfo)

namespace {

std::vector<int64_t> IdsOfPieces(const Pieces& pieces) {
  std::vector<int64_t> ids;
  for (const auto& piece : pieces) ids.push_back(piece->Id);
  return ids;
}

}  // namespace

void WidgetHeroEquipmentInfo::SetInfo(const EquipmentData& data) {
  ShowPiece(data, *spriteIcon, *spriteColor);
  labelLevel->text = fmt::format("{}/{}", data.Level, data.GetNextEvolveRequireLevel());
  const bool canUpgrade = EquipmentHelper::CanUpgrade(data);
  spriteType->name = canUpgrade ? "ui_UpgradeArrow_s_light" : "hud_RedPoint";
  spriteType->Show(canUpgrade || EquipmentHelper::CanEvolve(data));
}

// --- What the page shows ---

std::array<std::pair<WidgetHeroEquipmentInfo*, EquipmentData::Type>, 4> WidgetHeroEquipment::Tiles() const {
  return {{{helmet.Get(), Type::Helmet},
           {armor.Get(), Type::Armor},
           {weapon.Get(), Type::Weapon},
           {boots.Get(), Type::Boots}}};
}

void WidgetHeroEquipment::SetInfo(ViewHeroInfo* view, HeroPtr heroData) {
  WidgetHeroSubInfo::SetInfo(view, std::move(heroData));
  buttonUpgrade->click.Set(this, &WidgetHeroEquipment::OnTapUpgrade);
  buttonUpgradeAll->click.Set(this, &WidgetHeroEquipment::OnTapUpgradeAll);
  buttonEvovle->click.Set(this, &WidgetHeroEquipment::OnTapEvolve);
  buttonEvovleAll->click.Set(this, &WidgetHeroEquipment::OnTapEvolveAll);
  buttonHillStone->click.Set(this, &WidgetHeroEquipment::OnTapHillStone);
  for (const auto& [tile, type] : Tiles()) {
    if (type == mEquipmentType) tile->toggle->SetOn(true);
    tile->toggle->changed.Set(this, [this, type](bool on) {
      if (on && std::exchange(mEquipmentType, type) != type) UpdateInfo();
    });
  }
  UpdateInfo();
}

void WidgetHeroEquipment::UpdateInfo() {
  const EquipmentData& piece = *Selected();
  labelMasterLevel->text = std::to_string(mHeroData->Master);
  labelMasterLevel->colour = ui::UIHelper::GetMasterPowerColor();
  ShowPieceName(piece, *labelName);
  labelLevel->text = Loc::Str(LOC_GEAR_LEVEL_OF, piece.Level, piece.GetNextEvolveRequireLevel());

  const bool evolves = piece.Level >= piece.GetNextEvolveRequireLevel() && EquipmentHelper::GetEvolveInfo(piece);
  upgradeView->SetActive(!evolves);
  evolveView->SetActive(evolves);
  if (evolves)
    ShowEvolve(piece);
  else
    ShowUpgrade(piece);
  for (const auto& [tile, type] : Tiles()) tile->SetInfo(*mHeroData->GetEquipment(type));
}

void WidgetHeroEquipment::ShowUpgrade(const EquipmentData& piece) {
  const bool isFull = piece.Level >= equipment::FullLevel;
  nextLevel->SetActive(!isFull);
  fullLevel->SetActive(isFull);
  barLevel->SetPart(piece.Level, piece.GetNextEvolveRequireLevel());
  buttonUpgrade->SetEnabled(!isFull);
  buttonUpgradeAll->SetEnabled(!isFull);
  if (isFull) {
    labelUpdate->text = labelUpdateAll->text = Loc::Str(LOC_PAN_HERO_INFORMATION_FULL_LV);
    for (const auto& price : {labelUpgradePrice, labelUpgradeAllPrice}) ShowAmount(*price, 0, true);
    return;
  }
  const auto next = EquipmentData::GetAttributes(piece.Id, piece.Level + 1, piece.Evolve);
  WidgetAttributeChange::Fill(*attrsInfo, equipment::Compare(piece.GetAttributes(), next),
                              WidgetAttributeChange::Look::Upgrade);

  // The whole way to the cap, although a tap goes only as far as the gold lasts; at the cap, the next level.
  int price = EquipmentHelper::GetUpgradeInfo(piece, false).gold, priceOfAll = 0;
  for (const auto& each : mHeroData->GetAllEquipments())
    priceOfAll += EquipmentHelper::GetUpgradeInfo(*each, false).gold;
  if (price == 0) price = EquipmentUpgradeCsvData::EquipmentUpgradeCost(piece.Level);
  if (priceOfAll == 0) priceOfAll = price;
  ShowAmount(*labelUpgradePrice, price, GameData::Player.Gold >= price);
  ShowAmount(*labelUpgradeAllPrice, priceOfAll, GameData::Player.Gold >= priceOfAll);
  labelUpdate->text = Loc::Str(LOC_PAN_HERO_INFORMATION_ONE_BUTTON_UPGRADE);
  labelUpdateAll->text = Loc::Str(LOC_PAN_HERO_INFORMATION_ALL_UPGRADE);
}

void WidgetHeroEquipment::ShowEvolve(const EquipmentData& piece) {
  const auto next = EquipmentData::GetAttributes(piece.Id, piece.Level, piece.Evolve + 1);
  WidgetAttributeChange::Fill(*attrsInfo2, equipment::Compare(piece.GetAttributes(), next),
                              WidgetAttributeChange::Look::Evolve);

  const auto [gold, material] = EquipmentHelper::GetEvolveInfo(piece).value();
  const int held = GameData::ItemCount(material.Id);
  evolveConsumeItem->name = data::ItemCsvData::UISpriteIcon(material.Id);
  labelEvolveItemName->text = Loc::Str(data::ItemCsvData::NameKey(material.Id));
  ShowAmount(*labelEvolveItemOwn, held, held >= material.Count);
  ShowAmount(*labelEvolveItem, material.Count, held >= material.Count);
  ShowAmount(*labelEvolveGold, gold, GameData::Player.Gold >= gold);

  const equipment::EvolvePrice all = equipment::PriceOfEvolving(mHeroData->GetAllEquipments());
  ShowAmount(*labelEvolveGoldAll, all.gold, GameData::Player.Gold >= all.gold);
  ShowAmount(*labelEvolveItemAll, all.stones, GameData::ItemCount(ITEM_HILL_STONE) >= all.stones);
  const bool canEvolve = EquipmentHelper::CanEvolve(piece);
  buttonEvovle->SetEnabled(canEvolve);
  buttonEvovleAll->SetEnabled(canEvolve);
}

// --- Steps ---

// What the result screen compares with.
struct WidgetHeroEquipment::Before {
  Before(HeroPtr owner, Pieces targets) : hero(std::move(owner)), pieces(std::move(targets)), master(hero->Master) {
    for (const auto& piece : pieces) {
      attributes.push_back(piece->GetAttributes());
      levels.push_back(piece->Level);
    }
  }

  HeroPtr hero;
  Pieces pieces;
  std::vector<EquipmentData::Attributes> attributes;
  std::vector<int> levels;
  int master;
  int power = FightPowerHelper::CalculateTotalFightPower();
};

void WidgetHeroEquipment::OnTapUpgrade() { Run(DoUpgrade({Selected()})); }
void WidgetHeroEquipment::OnTapUpgradeAll() { Run(DoUpgrade(equipment::SelectedFirst(*mHeroData, Selected()))); }
void WidgetHeroEquipment::OnTapEvolve() { Run(DoEvolve({Selected()})); }
void WidgetHeroEquipment::OnTapEvolveAll() {
  Run(DoEvolve(equipment::PlanEvolve(equipment::SelectedFirst(*mHeroData, Selected()))));
}
void WidgetHeroEquipment::OnTapHillStone() { ViewManager::Show<ViewGotoGetHillStone>().SetInfo(); }

engine::Routine<> WidgetHeroEquipment::DoUpgrade(Pieces pieces) {
  const equipment::UpgradePlan plan = equipment::PlanUpgrade(pieces, GameData::Player.Gold);
  if (plan.pieces.empty()) {
    ViewManager::ShowMsgBox(Loc::Str(plan.belowCap ? LOC_NO_ENOUGH_GOLD : LOC_EQUIPMENT_LEVEL_LIMIT), {});
    co_return;
  }
  const Upgrade::request request{.heroId = mHeroData->Id,
                                 .equipmentIds = IdsOfPieces(plan.pieces),
                                 .upgradeLevels = std::vector<int64_t>(plan.levels.begin(), plan.levels.end())};
  if (const auto delegate = UpgradeDelegate) {  // a copy, since it clears itself
    mTargetEquips = plan.pieces;
    co_return delegate(request, plan.pieces, plan.levels);
  }
  const Before before(mHeroData, plan.pieces);
  const auto answer = co_await state::Ask<Upgrade>(request, before.pieces, before.hero);
  if (answer) ShowUpgraded(before);
}

engine::Routine<> WidgetHeroEquipment::DoEvolve(Pieces pieces) {
  const Evolve::request request{.heroId = mHeroData->Id, .equipmentIds = IdsOfPieces(pieces)};
  if (const auto delegate = EvolveDelegate) {
    mTargetEquips = pieces;
    co_return delegate(request, pieces);
  }
  const Before before(mHeroData, pieces);
  const auto answer = co_await state::Ask<Evolve>(request, before.pieces, before.hero);
  if (answer) ShowEvolved(before);
}

void WidgetHeroEquipment::OnUpgradeComplete(const Upgrade::response& res) {
  const Before before(mHeroData, mTargetEquips);
  GameData::Update(res, before.pieces, *before.hero);
  ShowUpgraded(before);
}

void WidgetHeroEquipment::OnEvolveComplete(const Evolve::response& res) {
  const Before before(mHeroData, mTargetEquips);
  GameData::Update(res, before.pieces, *before.hero);
  ShowEvolved(before);
}

void WidgetHeroEquipment::ShowStepUp() {
  ui::SFXManager::Instance().Play(SFX_EQUIPMENT_BREAK);
  ContextView()->UpdateInfo();
}

void WidgetHeroEquipment::ShowUpgraded(const Before& before) {
  ShowStepUp();
  auto& result = ViewManager::Show<ViewEquipmentEvolveOrUpgradeSuccessResult>();
  result.SetEquipmentUpgradeSuccess(before.pieces, before.attributes, before.levels);
  result.afterCloseTween.Add(this, [this, power = before.power] { ShowFightPower(power); });
}

void WidgetHeroEquipment::ShowEvolved(const Before& before) {
  ShowStepUp();
  const state::HeroData& hero = *before.hero;
  auto& result = ViewManager::Show<ViewEquipmentEvolveOrUpgradeSuccessResult>();
  result.SetEquipmentEvolveSuccess(before.pieces, before.attributes, before.levels, hero.Master, before.master,
                                   int(hero.Type));
  result.afterClose.Add(this, [this, power = before.power, masterUp = hero.Master > before.master] {
    Run(WaitShowFightPower(power, masterUp));
  });
}

// After the master's page the result screen has faded already; otherwise it only begins to.
engine::Routine<> WidgetHeroEquipment::WaitShowFightPower(int oldTotalFightPower, bool masterUp) {
  co_await engine::Seconds(masterUp ? 0.01f : 0.5f);
  ShowFightPower(oldTotalFightPower);
}

void WidgetHeroEquipment::ShowFightPower(int oldTotalFightPower) {
  ContextView()->Celebrate();
  ShowPowerSince(oldTotalFightPower);
}

}  // namespace features
