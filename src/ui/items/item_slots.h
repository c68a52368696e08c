// Slots that show one thing with its frame and numbers, wherever the game lists things. What a template leaves out is
// skipped. Ids are those of the tables.
#pragma once
#include "engine/widgets/buttons.h"
#include "state/heroes/hero_data.h"
#include "state/shops/item_data.h"
#include "ui/boxes/tooltip.h"

namespace ui {

// An item, a piece of equipment, a spar or a hero. A tap opens its tooltip, or the hero's information popup.
// Each Set...() forgets what the slot showed before.
class WidgetItemInfo : public engine::Touchable {
 public:
  enum class HeroShowType { Little, Large };
  BOOST_DESCRIBE_NESTED_ENUM(HeroShowType, Little, Large)

  OPTIONAL_PART(engine::Sprite, spriteIcon);
  OPTIONAL_PART(engine::Sprite, spriteFrame);  // with one, hero slots show the player's own head and frame
  OPTIONAL_PART(engine::Label, labelNum, labelUnitName);
  OPTIONAL_PART(engine::Sprite, spriteColor, spriteType, spriteHeroStar, spriteHeroRank);
  OPTIONAL_PART(engine::Object, corner);  // a badge for the owner of the slot
  HeroShowType FIELD(heroShowType, HeroShowType::Little);
  std::optional<engine::Vec2> FIELD(offsetTips);  // of the item tooltip, instead of above or below

  void SetItemInfo(int id);
  void SetItemInfo(int id, int num);
  void SetItemInfo(int id, int minNum, int maxNum);
  void SetItemInfo(int id, const std::string& quantity);
  void SetEquipmentInfo(int id, int evolve);
  void SetSparInfo(int itemId, int level);  // level 0: no number

  void SetHeroInfo(int id);  // the portrait alone; a tap does nothing
  void SetHeroInfo(int id, int level, int evolveLevel, int breakLevel, int character);
  void SetHeroInfo(int id, int level, int evolveLevel, int breakLevel, int character, int star);
  void SetHeroInfo(const state::HeroData& data);
  void SetHeroInfoWithHeadFrame(int id, int level, int evolveLevel, int breakLevel, int character, int head, int frame);

  void Forget();  // leaves the icon and its frame, without numbers and marks; a tap does nothing

  void Created() override;
  void OnClick(const engine::Press&) override;

 private:
  void ShowRank(int hero);

  int mItemId = 0, mHeroId = 0, mHeroLevel = 0, mHeroCharacter = 0;
  std::string mPlainColour;  // the sprite that the template gives `spriteColor`
};

class WidgetItemTooltip : public Tooltip {
 public:
  PART(engine::Label, labelName, labelCount, labelType, labelDesc);
  PART(engine::Object, countLine);
  void SetInfo(int itemId);
};

// One line of an exchange of packages. Its template is UI/Items/PackageExchangeItem.
class WidgetPackageExchangeItem : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon, spriteIconColor);
  PART(engine::Label, labelName, labelNum);
  void SetInfo(int id, int num);
};

// A level where an item can be won: a row of ViewGetItem, which its owner fills. Its template is UI/Items/GetItem.
class WidgetGetItem : public engine::Component {
 public:
  PART(engine::Label, labelChapter, labelName);
  PART(engine::Button, button);
  PART(engine::Object, locked);  // shown while the level is closed
};

// One of several rewards to choose from. Its template is UI/Items/SelectRewardItem.
class WidgetSelectRewardItem : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon, spriteColor, spriteHighlight);
  PART(engine::Label, labelItemNum, labelItemName, labelItemDes);
  PART(engine::Sprite, spriteRank, spriteTopRight, spriteRight);  // the last one marks what is chosen
  PART(engine::Toggle, button);

  void SetInfo(const state::ItemData& item, engine::Callback<int> onSelect);
  void Reset();  // deselects it, without calling `onSelect`

  void Started() override;

 private:
  void OnTapItem(bool chosen);
  int mItem = 0;
  engine::Callback<int> mOnSelect;
};

}  // namespace ui
