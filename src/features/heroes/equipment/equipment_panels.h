// What the equipment screens are put together from: rows of attributes, and the panels of the result screen.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "engine/widgets/list.h"
#include "features/heroes/equipment/equipment_plans.h"

namespace features {

// ShowPiece() sets a piece's icon, and the frame in the colour of its evolve level. ShowPieceName() uses the same
// colour.
void ShowPiece(const state::EquipmentData& piece, engine::Sprite& icon, engine::Sprite& frame);
void ShowPieceName(const state::EquipmentData& piece, engine::Label& name);
// Writes an amount, in red if the player does not have enough.
void ShowAmount(engine::Label& label, int amount, bool isEnough);

// An attribute before and after a step. The templates are Widget/Equipment/Row and NarrowRow.
class WidgetAttributeChange : public engine::Component {
 public:
  enum class Look { Upgrade, Evolve, Final };  // a green arrow, an orange one, or only the value before

  PART(engine::Label, labelName, labelBefore, labelAfter);
  PART(engine::Sprite, spriteIcon, spriteArrow);
  PART(engine::Object, newAttribute);

  static void Fill(engine::List& list, const equipment::AttributeChanges& changes, Look look);
};

// One piece that has been raised, with what it has gained.
class WidgetEquipmentEvolveOrUpgradeSuccess : public engine::Component {
 public:
  enum class Kind { Evolve, Upgrade };

  PART(engine::List, attributes);
  PART(engine::Sprite, spriteIconColor, spriteIcon);
  PART(engine::Label, equipmentName, labelOldLevel, labelNewLevel);
  PART(engine::Object, levelChange);

  void Init(Kind kind, const state::EquipmentData& data, const state::EquipmentData::Attributes& oldAttr, int oldLevel);
};

// A higher level of the equipment master.
class WidgetEquipmentMasterPowerUp : public engine::Component {
 public:
  PART(engine::List, attributes);
  PART(engine::Label, equipmentName, labelLevel);

  void InitForMasterPowerUp(int oldMasterPowerLevel, int masterPowerLevel, int masterPowerId);
};

}  // namespace features
