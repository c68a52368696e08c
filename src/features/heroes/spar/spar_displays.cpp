/*
 * Turns a spar and its table rows into what widgets show: an icon in a frame, or lines of text.
 * AttributesOf() supplies the attribute names and values, also to the detail panel and the slots.
 * The framed item takes its attribute icons straight from the table row and skips the optional
 * parts that its template lacks, while the text widget needs all its labels.
 */
#include "features/heroes/spar/spar_displays.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Spar.h"
#include "ui/items/icons.h"

namespace features {

using data::Loc;

COMPONENT(features::WidgetSparItemInfo, engine::Component)
COMPONENT(features::WidgetSparInfomation, engine::Component)

std::vector<SparAttribute> AttributesOf(const state::SparData& spar) {
  const data::SparRecord& row = data::SparCsvData::At(spar.SparId());
  std::vector<SparAttribute> all;
  // The list has no gaps: a spar with only the second attribute has it at index 0.
  if (spar.HasAttribute01())
    all.push_back(
        {spar.AttributeDes01(), row.AttributeIcon1, spar.AttributeValue01(), spar.AttributeNextLevelValue01()});
  if (spar.HasAttribute02())
    all.push_back(
        {spar.AttributeDes02(), row.AttributeIcon2, spar.AttributeValue02(), spar.AttributeNextLevelValue02()});
  return all;
}

static void ShowSparSign(engine::Sprite* sign, const std::string& name) {
  if (!sign) return;
  sign->name = name;
  // An empty name hides the sprite, so an item reused for a spar with fewer attributes does not
  // keep an old icon.
  sign->Show(!name.empty());
}

void WidgetSparItemInfo::SetInfo(const state::SparData& spar, bool isCircle) {
  const data::ItemRecord& item = data::ItemCsvData::At(spar.ItemId);
  const data::SparRecord& row = data::SparCsvData::At(spar.SparId());
  spriteIcon->name = item.UISpriteIcon;
  // Slots ask for the circle, the backpack and the detail panel for the other frame. Both go by
  // the item's own Rarity, not by SparRarity().
  spriteColor->name =
      isCircle ? ui::UIHelper::GetSparColorSprite(item.Rarity) : ui::UIHelper::GetItemColorSprite(item.Rarity);
  if (level) level->SetActive(spar.SparType() != HeroSparType::COLOR);
  if (labelLevel) labelLevel->text = std::to_string(spar.Level);
  if (labelNum) labelNum->text = "1";
  if (labelName) labelName->text = Loc::Str(item.NameKey);
  ShowSparSign(spriteProperty1.Get(), row.AttributeIcon1);
  ShowSparSign(spriteProperty2.Get(), row.AttributeIcon2);
}

void WidgetSparItemInfo::SetClickableInfo(SparPtr spar, engine::Callback<SparPtr> onClick) {
  SetInfo(*spar, false);
  // The handler shares ownership of the spar, so the spar lives at least as long as the handler.
  if (buttonClick) buttonClick->click.Set(this, [spar, onClick] { onClick(spar); });
}

void WidgetSparInfomation::SetInfo(const state::SparData& data) {
  sparQuality->text = Loc::Str(data::ERId::LOC_ITEM_COLOR, ui::UIHelper::GetSparQualityStr(data.SparRarity()));
  sparName->text = Loc::Str(data::ItemCsvData::NameKey(data.ItemId));
  sparName->colour = sparQuality->colour = ui::UIHelper::GetSparColor(data.SparRarity());
  sparLevel->text = std::to_string(data.Level);
  const std::vector<SparAttribute> attributes = AttributesOf(data);
  // Hides both labels of an attribute that the spar lacks, and returns before reading past the
  // end. With one attribute, index 1 is not below the size of 1, so the second pair is hidden.
  const auto show = [&attributes](size_t index, engine::Label& name, engine::Label& value) {
    name.Show(index < attributes.size());
    value.Show(index < attributes.size());
    if (index >= attributes.size()) return;
    name.text = attributes[index].name;
    value.text = fmt::format("+{}", attributes[index].value);
  };
  show(0, *sparAttribute1Name, *sparAttribute1Num);
  show(1, *sparAttribute2Name, *sparAttribute2Num);
}

}  // namespace features
