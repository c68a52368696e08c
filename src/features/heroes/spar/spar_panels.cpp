/*
 * Fills and opens the panels for the rules, the suit bonuses and the quick break-down. Each puts
 * its content in place and then calls OpenOverView(), which sets the tweens and opens it. The
 * quick break-down keeps the lists and the callback that it is given: its toggles choose among
 * those lists, and the breaking itself is left to the callback.
 */
#include "features/heroes/spar/spar_panels.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/SparSuit.h"
#include "state/data_helper.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using namespace data::ERId;

COMPONENT(features::WidgetSparRules, ui::WidgetPlayTween)
COMPONENT(features::WidgetSparSuitUnit, engine::Component)
COMPONENT(features::WidgetSparSuit, ui::WidgetPlayTween)
COMPONENT(features::WidgetSparQuickChoice, engine::Component)
COMPONENT(features::WidgetHeroSparBreakDownQuick, ui::WidgetPlayTween)

void OpenOverView(ui::WidgetPlayTween& panel) {
  panel.startAni = 101;
  panel.closeAni = 201;
  // The parameter has the base type, so this calls WidgetPlayTween's own SetInfo() and not the
  // overload of the panel that led here. The tween numbers are set first, ready for the opening.
  panel.SetInfo({});
}

void WidgetSparRules::SetInfo() { OpenOverView(*this); }

void WidgetSparSuitUnit::SetInfo(bool isMark, const data::SparSuitRecord& suitRecord) {
  normal->SetActive(!isMark);
  mark->SetActive(isMark);
  // Text and colour go by this converted rarity, but the sprite by the raw RequireRarity; do not
  // swap them.
  const int rarity = state::DataHelper::SparRarity(suitRecord.RequireRarity);
  labelQuality->text = Loc::Str(LOC_ITEM_COLOR, ui::UIHelper::GetSparQualityStr(rarity));
  labelQuality->colour = ui::UIHelper::GetSparColor(rarity);
  spriteQuality->name = ui::UIHelper::GetSparColorSprite(suitRecord.RequireRarity);
  labelCount->text = std::to_string(suitRecord.RequireNum);
  labelHP->text = fmt::format("+{}", suitRecord.Hitpoints);
  labelATK->text = fmt::format("+{}", suitRecord.Damage);
  labelDEF->text = fmt::format("+{}", suitRecord.Armor);
  labelINT->text = fmt::format("+{}", suitRecord.Magic);
  labelRES->text = fmt::format("+{}", suitRecord.MagicDef);
}

void WidgetSparSuit::SetInfo(const SparList& worn) {
  const std::vector<int> marked = spar::MarkedSuits(worn);
  sparSuitUnits->Fill<WidgetSparSuitUnit>(data::SparSuitCsvData::Data, [&](WidgetSparSuitUnit& unit, const auto& row) {
    // Marks are row ids, which are the keys of the table.
    unit.SetInfo(std::ranges::count(marked, row.first) > 0, row.second);
  });
  OpenOverView(*this);
}

void WidgetHeroSparBreakDownQuick::SetInfo(spar::QuickLists lists, engine::Callback<SparList> breakDown) {
  // In the order of QuickLists: COLOR and green spars start chosen, blue ones do not.
  constexpr std::array ChosenAtFirst{true, true, false};
  mLists = std::move(lists);
  mBreakDown = std::move(breakDown);
  for (size_t i = 0; i < mLists.size(); ++i) {
    WidgetSparQuickChoice& choice = *choices.at(i);
    choice.labelNum->text = Loc::Str(LOC_OWN_TICKET_TIMES, mLists[i].size());
    choice.toggle->SetOn(ChosenAtFirst[i]);
    choice.toggle->changed.Set(this, [this](bool) { UpdateInfo(); });
  }
  buttonBreakDown->click.Set(this, &WidgetHeroSparBreakDownQuick::OnTapBreakDown);
  // Shows the sum for the first choice without relying on a change event from the toggles.
  UpdateInfo();
  OpenOverView(*this);
}

SparList WidgetHeroSparBreakDownQuick::Chosen() const {
  SparList chosen;
  for (size_t i = 0; i < mLists.size(); ++i)
    if (choices.at(i)->toggle->On()) chosen.insert(chosen.end(), mLists[i].begin(), mLists[i].end());
  return chosen;
}

// Adds up afresh from the toggles at each change, so there is no running total to keep in step.
void WidgetHeroSparBreakDownQuick::UpdateInfo() { labelGranileNum->text = std::to_string(spar::Granules(Chosen())); }

void WidgetHeroSparBreakDownQuick::OnTapBreakDown() {
  const SparList chosen = Chosen();
  // Also reached when the ticked kinds hold no spars. The panel stays open and the callback is not
  // run.
  if (chosen.empty()) return ui::ViewManager::RedMessage(Loc::Str(LOC_SPAR_QUICK_EXPLAIN_NOTHING));
  mBreakDown(chosen);
  Close();
}

}  // namespace features
