// The equipment page of the hero screen: the hero's four pieces, and the next step of the selected one, which is an
// upgrade for gold or, at its evolve level, an evolve for gold and hill stones.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "features/heroes/equipment/equipment_plans.h"
#include "features/heroes/info/widget_hero_sub_info.h"
#include "state/wire.h"

namespace features {

// The tile of one piece.
class WidgetHeroEquipmentInfo : public engine::Component {
 public:
  PART(engine::Toggle, toggle);
  PART(engine::Sprite, spriteIcon, spriteColor);
  PART(engine::Sprite, spriteType);  // marks a piece that can take a step now
  PART(engine::Label, labelLevel);

  void SetInfo(const state::EquipmentData& data);
};

class WidgetHeroEquipment : public WidgetHeroSubInfo {
 public:
  using Upgrade = state::wire::EquipmentUpgrade;
  using Evolve = state::wire::EquipmentEvolve;

  PART(WidgetHeroEquipmentInfo, helmet, armor, weapon, boots);
  PART(engine::Label, labelName, labelLevel, labelMasterLevel);
  PART(engine::Object, upgradeView, evolveView);

  PART(engine::List, attrsInfo);
  PART(engine::Label, labelUpgradePrice, labelUpgradeAllPrice);
  PART(engine::Button, buttonUpgrade, buttonUpgradeAll);
  PART(engine::Label, labelUpdate, labelUpdateAll);
  PART(engine::ProgressBar, barLevel);
  PART(engine::Object, nextLevel, fullLevel);

  PART(engine::List, attrsInfo2);
  PART(engine::Label, labelEvolveGold, labelEvolveGoldAll, labelEvolveItem, labelEvolveItemAll);
  PART(engine::Label, labelEvolveItemName, labelEvolveItemOwn);
  PART(engine::Sprite, evolveConsumeItem);
  PART(engine::Button, buttonEvovle, buttonEvovleAll, buttonHillStone);

  // For tutorials: a delegate that is set gets the request instead of the server. The tutorial then passes its answer
  // to OnUpgradeComplete() or OnEvolveComplete().
  std::function<void(const Upgrade::request&, const equipment::Pieces&, const std::vector<int>&)> UpgradeDelegate;
  std::function<void(const Evolve::request&, const equipment::Pieces&)> EvolveDelegate;
  void OnUpgradeComplete(const Upgrade::response& res);
  void OnEvolveComplete(const Evolve::response& res);

  void SetInfo(ViewHeroInfo* view, HeroPtr heroData) override;
  void UpdateInfo() override;

  void OnTapUpgrade();
  void OnTapUpgradeAll();
  void OnTapEvolve();
  void OnTapEvolveAll();
  void OnTapHillStone();

 private:
  using Type = state::EquipmentData::Type;
  struct Before;

  std::array<std::pair<WidgetHeroEquipmentInfo*, Type>, 4> Tiles() const;
  equipment::Piece Selected() const { return mHeroData->GetEquipment(mEquipmentType); }
  void ShowUpgrade(const state::EquipmentData& piece);
  void ShowEvolve(const state::EquipmentData& piece);

  engine::Routine<> DoUpgrade(equipment::Pieces pieces);
  engine::Routine<> DoEvolve(equipment::Pieces pieces);
  void ShowUpgraded(const Before& before);
  void ShowEvolved(const Before& before);
  void ShowStepUp();
  engine::Routine<> WaitShowFightPower(int oldTotalFightPower, bool masterUp);
  void ShowFightPower(int oldTotalFightPower);

  Type mEquipmentType = Type::Helmet;  // stays when the hero changes
  equipment::Pieces mTargetEquips;     // the pieces of a request that a tutorial's delegate has got
};

}  // namespace features
