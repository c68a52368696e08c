/*
 * Shows where a hero's equipment master stands and what the next level asks for. The lowest evolve
 * level among the pieces drives the page: each piece is measured against it, and the level after
 * it is named as the goal. The bonuses compare the present master level with the next. At the top
 * level there is no next one, so the page shows the present values alone.
 */
#include "features/heroes/equipment/view_equipment_master.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_hero_screens.h"
#include "features/heroes/equipment/equipment_panels.h"
#include "ui/items/icons.h"

namespace features {

using data::Loc;
using state::EquipmentData;
using namespace data::ERId;

COMPONENT(features::WidgetHeroEquipmentMaster, engine::Component)
VIEW(features::ViewEquipmentMaster, ui::View, "View/Equipment/ViewEquipmentMaster")

void WidgetHeroEquipmentMaster::SetInfo(const EquipmentData& data, int lowestEvolve) {
  ShowPiece(data, *spriteItem, *spriteItemColor);
  ShowPieceName(data, *labelName);
  labelLevel->text = std::to_string(data.Level);
  spriteCheckBox->Show(lowestEvolve < data.Evolve);
}

void ViewEquipmentMaster::SetInfo(const HeroPtr& hero) {
  using enum EquipmentData::Type;
  // The hero must have at least one piece here, and all four for the lines below, which
  // dereference each of them.
  const int lowest = std::ranges::min(hero->GetAllEquipments(), {}, &EquipmentData::Evolve)->Evolve;
  weapon->SetInfo(*hero->GetEquipment(Weapon), lowest);
  helmet->SetInfo(*hero->GetEquipment(Helmet), lowest);
  armor->SetInfo(*hero->GetEquipment(Armor), lowest);
  boots->SetInfo(*hero->GetEquipment(Boots), lowest);

  const int level = hero->Master;
  const bool isTop = level >= TopLevel;
  labelMasterLevel->text = std::to_string(level);
  labelMasterLevel->colour = ui::UIHelper::GetMasterPowerColor();
  labelMasterPower->text = Loc::Str(LOC_EQUIPMENT_MASTER_LV, level);
  labelMPBefore->text = labelMasterPower->text;
  labelMPAfter->text = Loc::Str(LOC_EQUIPMENT_MASTER_LV, level + 1);
  labelMPAfter->Show(!isTop);
  // Capped, so that pieces at the highest evolve level do not ask for the name of a level beyond
  // it.
  const std::string grade =
      ui::UIHelper::GetEquipmentEvolveColorNameWithSuffixNum(std::min(lowest + 1, EquipmentData::GetMaxEvolveLevel()));
  labelDesc->text = isTop ? Loc::Str(LOC_GEAR_FINEST)
                          : Loc::Str(LOC_EQUIPMENT_MASTER_UPGRADE_TIPS, GetColorStr(lowest + 1) + grade + "[-]");
  // At the top both levels are the same, which keeps the lookup from reaching for level 11.
  // Look::Final then hides the second column.
  WidgetAttributeChange::Fill(*values, equipment::MasterBonuses(int(hero->Type), level, isTop ? level : level + 1),
                              isTop ? WidgetAttributeChange::Look::Final : WidgetAttributeChange::Look::Upgrade);
}

// Opens a colour that the caller has to close with [-]. Levels 1 and 2 share one colour, 3 to 5
// the next and 6 to 10 the last; anything else is white.
std::string ViewEquipmentMaster::GetColorStr(int nextEvolve) {
  if (nextEvolve < 1 || nextEvolve > 10) return "[ffffff]";
  if (nextEvolve <= 2) return "[35e952]";
  return nextEvolve <= 5 ? "[3ea3f9]" : "[bc51f3]";
}

}  // namespace features
