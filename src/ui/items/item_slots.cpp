/*
 * Fills item, equipment, spar and hero slots from the data tables and the player's state, and
 * answers taps on them. In WidgetItemInfo each setter starts from Forget, directly or through
 * another setter, and then writes what it shows. The ids it stores afterwards decide what OnClick
 * opens, so a setter that stores none leaves the slot without a reaction. The item tooltip looks
 * up its own texts and the count held from the item id alone. WidgetSelectRewardItem keeps an id
 * and a callback until its toggle is switched on.
 */
#include "ui/items/item_slots.h"

#include "data/localisation.h"
#include "data/tables/Equipment.h"
#include "data/tables/EquipmentEvolve.h"
#include "data/tables/Feature.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "state/heroes/character_data.h"
#include "ui/items/icons.h"
#include "ui/ports/hero_port.h"
#include "ui/view_manager.h"

namespace ui {

using data::HeroesCsvData;
using data::ItemCsvData;
using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(ui::WidgetItemInfo, engine::Touchable)
VIEW(ui::WidgetItemTooltip, ui::Tooltip, "UI/ItemTooltip")
COMPONENT(ui::WidgetPackageExchangeItem, engine::Component)
COMPONENT(ui::WidgetGetItem, engine::Component)
COMPONENT(ui::WidgetSelectRewardItem, engine::Component)

// These skip a part that the slot's template leaves out.
template <class T>
static void ShowPart(const engine::Ref<T>& part, bool shown) {
  if (part) part->Show(shown);
}
// Also shows the part, which undoes the hiding done by Forget.
static void ShowPart(const engine::Ref<engine::Sprite>& part, const std::string& sprite) {
  if (part) part->name = sprite;
  ShowPart(part, true);
}
static void ShowPart(const engine::Ref<engine::Label>& part, const std::string& text) {
  if (part) part->text = text;
  ShowPart(part, true);
}

static std::string ItemColour(int id) { return UIHelper::GetItemColorSprite(ItemCsvData::Rarity(id)); }

// Keeps the template's own frame before a setter overwrites it. Forget writes this name back, so
// it must not run earlier, when the name is still empty.
void WidgetItemInfo::Created() {
  if (spriteColor) mPlainColour = spriteColor->name;
}

// Hidden parts reappear as soon as a setter gives them a value. The name label is emptied instead
// of hidden, and with all ids at 0 OnClick returns at once.
void WidgetItemInfo::Forget() {
  if (spriteColor) spriteColor->name = mPlainColour;
  mItemId = mHeroId = mHeroLevel = mHeroCharacter = 0;
  ShowPart(labelNum, false);
  ShowPart(spriteType, false);
  ShowPart(spriteHeroStar, false);
  ShowPart(spriteHeroRank, false);
  if (labelUnitName) labelUnitName->text.clear();
}

void WidgetItemInfo::ShowRank(int hero) { ShowPart(spriteHeroRank, UIHelper::GetHeroRankSmallIconLeft(hero)); }

// The id is stored after Forget, which would reset it to 0.
void WidgetItemInfo::SetItemInfo(int id) {
  Forget();
  mItemId = id;
  GetObject().SetActive(true);
  ShowPart(spriteIcon, ItemCsvData::UISpriteIcon(id));
  ShowPart(spriteColor, ItemColour(id));

  constexpr std::pair<std::string_view, const char*> Marks[] = {
      {"Quest", "ui_EventItem_mark"}, {"HeroEmblem", "icon_Emblem_s"}, {"Head", "icon_Head_Mark_s"}};
  const std::string& category = ItemCsvData::Category(id);
  const auto mark = std::ranges::find(Marks, category, [](const auto& one) { return one.first; });
  // The std::string is needed: a bare const char* would rather convert to bool and choose the
  // overload that shows the part without setting its sprite.
  if (mark != std::end(Marks)) ShowPart(spriteType, std::string(mark->second));
  if (category == "HeroEmblem") ShowRank(state::DataHelper::GetEmblemHero(id));
  ShowPart(labelUnitName, Loc::Str(ItemCsvData::NameKey(id)));
}
void WidgetItemInfo::SetItemInfo(int id, int num) { SetItemInfo(id, std::to_string(num)); }
// Equal bounds collapse into one number: 3 and 3 give "3", while 2 and 5 give "2 - 5".
void WidgetItemInfo::SetItemInfo(int id, int minNum, int maxNum) {
  SetItemInfo(id, minNum == maxNum ? std::to_string(minNum) : fmt::format("{} - {}", minNum, maxNum));
}
void WidgetItemInfo::SetItemInfo(int id, const std::string& quantity) {
  SetItemInfo(id);
  ShowPart(labelNum, quantity);
}

// Takes the frame from the rarity of the evolve level and stores no id, so a tap does nothing.
void WidgetItemInfo::SetEquipmentInfo(int id, int evolve) {
  Forget();
  GetObject().SetActive(true);
  ShowPart(spriteIcon, data::EquipmentCsvData::UISpriteIcon(id));
  ShowPart(spriteColor, UIHelper::GetItemColorSprite(data::EquipmentEvolveCsvData::Rarity(evolve)));
}

// Stores no id either. At level 0 the number label stays visible but empty.
void WidgetItemInfo::SetSparInfo(int itemId, int level) {
  Forget();
  ShowPart(spriteIcon, ItemCsvData::UISpriteIcon(itemId));
  ShowPart(spriteColor, ItemColour(itemId));
  ShowPart(labelNum, level == 0 ? "" : std::to_string(level));
  ShowPart(labelUnitName, Loc::Str(ItemCsvData::NameKey(itemId)));
}

void WidgetItemInfo::SetHeroInfo(int id) {
  Forget();
  ShowPart(spriteIcon, UIHelper::GetHeroIcon(id));
  ShowPart(labelUnitName, Loc::Str(HeroesCsvData::NameKey(id)));
  ShowRank(id);
}

// The short overload runs first because its Forget clears the three hero fields set below. Storing
// mHeroId is what makes the slot react to a tap.
void WidgetItemInfo::SetHeroInfo(int id, int level, int evolveLevel, int breakLevel, int character) {
  SetHeroInfo(id);
  mHeroId = id;
  mHeroLevel = level;
  mHeroCharacter = character;
  GetObject().SetActive(true);
  // In a slot with a frame part the player's head replaces the portrait, and breakLevel has no
  // effect.
  if (spriteFrame) {
    ShowPart(spriteIcon, UIHelper::GetPlayerHead(GameData::GetPlayerHead()));
    spriteFrame->name = UIHelper::GetPlayerFrame(GameData::GetPlayerFrame());
  } else {
    ShowPart(spriteColor, UIHelper::GetHeroBreakColorSprite(breakLevel));
  }
  // The type mark is usually a square, so it takes the row of stars only in a slot that has no other place for it.
  if (evolveLevel != 0)
    ShowPart(spriteHeroStar ? spriteHeroStar : spriteType, UIHelper::GetHeroSmallStars(evolveLevel));
  ShowPart(labelNum, std::to_string(level));
}
// Replaces the row of stars that evolveLevel may have set. Here star must be 1 to 8: 0 is not
// skipped but throws, even in a slot without that part, since the sprite name is built before the
// call.
void WidgetItemInfo::SetHeroInfo(int id, int level, int evolveLevel, int breakLevel, int character, int star) {
  SetHeroInfo(id, level, evolveLevel, breakLevel, character);
  ShowPart(spriteHeroStar, UIHelper::GetHeroSmallStars(star));
}
// A hero without a character passes 0. Star is given twice, so a slot without spriteHeroStar still
// shows it on spriteType through the shorter overload.
void WidgetItemInfo::SetHeroInfo(const state::HeroData& data) {
  SetHeroInfo(data.Id, data.Level, data.Star, data.Break, data.Character ? data.Character->Id : 0, data.Star);
}
void WidgetItemInfo::SetHeroInfoWithHeadFrame(int id, int level, int evolveLevel, int breakLevel, int character,
                                              int head, int frame) {
  // This call may put in the player's own head and frame, so the given ones have to be written
  // after it.
  SetHeroInfo(id, level, evolveLevel, breakLevel, character);
  ShowPart(spriteIcon, UIHelper::GetPlayerHead(head));
  ShowPart(spriteFrame, UIHelper::GetPlayerFrame(frame));
}

// At most one of the two ids is set, because Forget clears both and no setter stores more than
// one.
void WidgetItemInfo::OnClick(const engine::Press&) {
  if (mItemId > 0)
    ViewManager::ShowTooltip<WidgetItemTooltip>(GetObject(), offsetTips).SetInfo(mItemId);
  else if (mHeroId < 1)
    return;
  else if (heroShowType == HeroShowType::Large)
    HeroPort::instance->ShowInfo(mHeroId);
  else
    HeroPort::instance->ShowToolTip(GetObject(), mHeroId, mHeroLevel, mHeroCharacter);
}

static bool IsSparMaterial(int item) {
  constexpr int Materials[] = {ITEM_STONE_APOCALYPSE, ITEM_STONE_BLESSING, ITEM_NORMAL_REFINED_STONE,
                               ITEM_HIGH_REFINED_STONE, ITEM_GRANILE};
  return ItemCsvData::Category(item) == "Spar" || std::ranges::find(Materials, item) != std::end(Materials);
}

// How many the player has, wherever the number is kept. Nothing for renown, which only counts towards his next level,
// and for coins and points of the Guild Ring, which are known on its own screens.
static std::optional<int> Held(int item) {
  // An empty result differs from 0: the tooltip hides its count line for the former and shows "0"
  // for the latter.
  switch (item) {
    case ITEM_KNIGHTS_EXP:
    case ITEM_CLUB_ARENA_COIN:
    case ITEM_CLUB_ARENA_POINT:
    case ITEM_CLUB_PERSONAL_ARENA_POINT:
      return {};
    case ITEM_ENERGY:
      return int(GameData::Player.Energy());
    case ITEM_VIP_EXP:
      return GameData::GetTotalPurchasedGem();
    default:
      break;
  }
  if (ItemCsvData::Category(item) != "Spar") return GameData::ItemCount(item);
  // Spars have no stored count, so the entries with this item id are counted: three such entries
  // give 3.
  return int(
      std::ranges::count_if(GameData::SparDatas(), [=](const auto& spar) { return spar.second->ItemId == item; }));
}

void WidgetItemTooltip::SetInfo(int itemId) {
  const std::optional<int> held = Held(itemId);
  countLine->SetActive(held.has_value());
  labelCount->text = std::to_string(held.value_or(0));
  labelName->text = Loc::Str(ItemCsvData::NameKey(itemId));
  labelName->colour = UIHelper::GetRarityColor(ItemCsvData::Rarity(itemId));
  labelType->text = Loc::Str(ItemCsvData::CategoryDes(itemId));
  labelDesc->text = Loc::Str(ItemCsvData::DesKey(itemId));
  // The note is appended, so it must come after the description has been assigned. It appears only
  // while the slot upgrade is locked.
  if (IsSparMaterial(itemId) && !GameData::IsSparSlotUpUnlock())
    labelDesc->text += "\n" + Loc::Str(LOC_SPAR_TIPS_UNLOCK, data::FeatureCsvData::Param(FEATURE_UNLOCK_SPAR_1));
}

void WidgetPackageExchangeItem::SetInfo(int id, int num) {
  spriteIcon->name = ItemCsvData::UISpriteIcon(id);
  spriteIconColor->name = ItemColour(id);
  labelName->text = Loc::Str(ItemCsvData::NameKey(id));
  labelNum->text = std::to_string(num);
}

// Must run before the toggle can be switched on, since OnTapItem passes the stored id to the
// stored callback.
void WidgetSelectRewardItem::SetInfo(const state::ItemData& item, engine::Callback<int> onSelect) {
  mItem = item.Id;
  mOnSelect = std::move(onSelect);
  spriteIcon->name = ItemCsvData::UISpriteIcon(item.Id);
  spriteColor->name = ItemColour(item.Id);
  labelItemNum->text = std::to_string(item.Count);
  labelItemName->text = Loc::Str(ItemCsvData::NameKey(item.Id));
  labelItemDes->text = Loc::Str(ItemCsvData::DesKey(item.Id));
  ShowPart(spriteTopRight, false);
  const bool isPennant = ItemCsvData::Category(item.Id) == "HeroEmblem";
  // The hero is looked up only for an emblem. Other items hide the rank, so a refilled row does
  // not keep an old one.
  if (isPennant) spriteRank->name = UIHelper::GetHeroRankSmallIconLeft(state::DataHelper::GetEmblemHero(item.Id));
  ShowPart(spriteRank, isPennant);
}

void WidgetSelectRewardItem::Started() {
  ShowPart(spriteHighlight, false);
  // Takes over the toggle's present state, since the handler set next hears only of later changes.
  ShowPart(spriteRight, button->On());
  button->changed.Set(this, &WidgetSelectRewardItem::OnTapItem);
}

void WidgetSelectRewardItem::Reset() {
  ShowPart(spriteHighlight, false);
  button->SetOn(false);
}

// Switching off updates the marks without calling onSelect, which Reset relies on.
void WidgetSelectRewardItem::OnTapItem(bool chosen) {
  ShowPart(spriteHighlight, false);
  ShowPart(spriteRight, chosen);
  if (chosen) mOnSelect(mItem);
}

}  // namespace ui
