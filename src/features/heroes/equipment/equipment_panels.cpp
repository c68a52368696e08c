/*
 * Fills the panels that show what a piece of equipment or the equipment master has gained. The
 * Show functions write a single icon, name or amount and are used by other screens too. Both
 * success panels turn old and new values into a list of changes with the functions of
 * features::equipment and hand it to WidgetAttributeChange::Fill(), which makes one row per change
 * and takes its colours and arrow from the Look.
 */
#include "features/heroes/equipment/equipment_panels.h"

#include "data/localisation.h"
#include "data/tables/Equipment.h"
#include "data/tables/EquipmentMaster.h"
#include "ui/items/icons.h"

namespace features {

using engine::Colour;
using state::EquipmentData;
namespace UIHelper = ui::UIHelper;

COMPONENT(features::WidgetAttributeChange, engine::Component)
COMPONENT(features::WidgetEquipmentEvolveOrUpgradeSuccess, engine::Component)
COMPONENT(features::WidgetEquipmentMasterPowerUp, engine::Component)

void ShowPiece(const EquipmentData& piece, engine::Sprite& icon, engine::Sprite& frame) {
  icon.name = data::EquipmentCsvData::UISpriteIcon(piece.Id);
  frame.name = UIHelper::GetItemColorSprite(piece.Evolve);
}

void ShowPieceName(const EquipmentData& piece, engine::Label& name) {
  name.text = UIHelper::GetEquipmentNameWithSuffixNum(piece);
  name.colour = UIHelper::GetRarityColor(piece);
}

void ShowAmount(engine::Label& label, int amount, bool isEnough) {
  label.text = std::to_string(amount);
  label.colour = *Colour::Parse(isEnough ? "#F3F1DD" : "#E96344");
}

void WidgetAttributeChange::Fill(engine::List& list, const equipment::AttributeChanges& changes, Look look) {
  const bool isUpgrade = look == Look::Upgrade;
  list.Fill<WidgetAttributeChange>(changes, [&](WidgetAttributeChange& row, const equipment::AttributeChange& change) {
    const std::string_view name = state::NameOf(change.type);
    row.spriteIcon->name = UIHelper::GetAttributeIcon(name);
    row.labelName->text = UIHelper::GetAttributeName(name);
    // A new attribute has no old value to compare with, so its value goes into the first column
    // and the second is hidden. One that starts at 40 shows 40 beside the mark for new, not 0 and
    // 40.
    row.labelBefore->text = std::to_string(change.isNew ? change.after : change.before);
    row.labelAfter->text = std::to_string(change.after);
    row.labelAfter->colour = *Colour::Parse(isUpgrade ? "#1DE35C" : "#F8871F");
    row.spriteArrow->name = isUpgrade ? "ui_KnightageLVUP_Arrow_Green" : "ui_KnightageLVUP_Arrow";
    // Final hides the second value and the arrow as well, which leaves the value before as the
    // only number.
    const bool compares = !change.isNew && look != Look::Final;
    row.labelAfter->Show(compares);
    row.spriteArrow->Show(compares);
    row.newAttribute->SetActive(change.isNew);
  });
}

void WidgetEquipmentEvolveOrUpgradeSuccess::Init(Kind kind, const EquipmentData& data,
                                                 const EquipmentData::Attributes& oldAttr, int oldLevel) {
  using Look = WidgetAttributeChange::Look;
  ShowPiece(data, *spriteIcon, *spriteIconColor);
  ShowPieceName(data, *equipmentName);
  levelChange->SetActive(kind == Kind::Upgrade);
  labelOldLevel->text = std::to_string(oldLevel);
  labelNewLevel->text = std::to_string(data.Level);
  // `data` must already hold the raised values, and `oldAttr` those from before the step.
  // Attributes that stayed the same get no row.
  WidgetAttributeChange::Fill(*attributes, equipment::OnlyGains(equipment::Compare(oldAttr, data.GetAttributes())),
                              kind == Kind::Upgrade ? Look::Upgrade : Look::Evolve);
}

void WidgetEquipmentMasterPowerUp::InitForMasterPowerUp(int oldMasterPowerLevel, int masterPowerLevel,
                                                        int masterPowerId) {
  // The id serves twice: for the name here and for the row of bonuses below, where it is taken as
  // the hero type.
  equipmentName->text = data::Loc::Str(data::EquipmentMasterCsvData::NameKey(masterPowerId), masterPowerLevel);
  labelLevel->text = std::to_string(masterPowerLevel);
  labelLevel->colour = UIHelper::GetMasterPowerColor();
  // These changes do not pass through OnlyGains(), so all five bonuses get a row even if one has
  // not moved. Both levels must be at least 1.
  WidgetAttributeChange::Fill(*attributes,
                              equipment::MasterBonuses(masterPowerId, oldMasterPowerLevel, masterPowerLevel),
                              WidgetAttributeChange::Look::Evolve);
}

}  // namespace features
