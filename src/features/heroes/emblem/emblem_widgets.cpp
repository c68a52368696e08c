/*
 * Fills the parts that the emblem screens share: the emblem, the row for one level's effect, the
 * bar of a running refining and the words on its outcome. SpecialEffect() decides how a badge
 * record is told. If it gives a text, the row and the outcome show that text; if not, they speak
 * of attributes. The outcome finds its record through the hero's HeroBadge row, which lists one
 * record per level.
 */
#include "features/heroes/emblem/emblem_widgets.h"

#include "data/localisation.h"
#include "data/tables/Badge.h"
#include "data/tables/HeroBadge.h"
#include "data/tables/Localization.h"
#include "engine/base/random.h"
#include "ui/items/icons.h"

namespace features {

using data::BadgeRecord;
using data::Loc;
using emblem::RefiningResult;
using namespace data::ERId;

COMPONENT(features::WidgetEmblem, engine::Component)
COMPONENT(features::WidgetEmblemProperty, engine::Component)
COMPONENT(features::WidgetEmblemRefiningProcess, engine::Component)
COMPONENT(features::WidgetEmblemRefiningResult, engine::Component)

namespace {

// The text of a special effect. Empty for a record that only raises attributes.
std::string SpecialEffect(const BadgeRecord& record) {
  if (record.Type == "InitialMana") return Loc::Str(LOC_BADGE_INITIAL_MANA, record.Parameter1.ToFloat());
  return record.Type == "SparSuitMultiple" ? Loc::Str(LOC_BADGE_SPAR_SUIT_MULTIPLE) : "";
}

// The attributes in two lines. Troops have no magic.
std::string BadgeAttributes(const BadgeRecord& record, bool isHero) {
  const auto entry = [](int name, int value) { return fmt::format("{} [8FE08A]+{}[-]", Loc::Str(name), value); };
  // The gap after magic belongs to the magic entry, so a troop's second line starts straight with
  // magic defence.
  return fmt::format("{}  {}  {}\n{}{}", entry(LOC_ATTRIBUTE_HP, record.Hitpoints),
                     entry(LOC_ATTRIBUTE_DAMAGE, record.Damage), entry(LOC_ATTRIBUTE_ARMOR, record.Armor),
                     isHero ? entry(LOC_ATTRIBUTE_MAGIC, record.Magic) + "  " : "",
                     entry(LOC_ATTRIBUTE_MAGICDEF, record.MagicDef));
}

}  // namespace

void WidgetEmblem::SetLevel(int level) {
  spriteEmblemLevel->Show(level > 0);
  if (level > 0) spriteEmblemLevel->name = ui::UIHelper::GetRomanIndexIcon(level);
  // Above 0 the shine climbs in a straight line to 1 at the top level. If that were 10, level 5
  // would give 0.3 + 0.7 * 0.5 = 0.65.
  shine->alpha = level > 0 ? 0.3f + 0.7f * float(level) / float(emblem::MaxLevel()) : 0;
}

// SetInfo() labels each record that is not a HeroAttribute and has no special text as a troop
// attribute, so other types have to be sorted out here first.
bool WidgetEmblemProperty::CanShow(const BadgeRecord& record) {
  return record.Type == "HeroAttribute" || record.Type == "CharacterAttribute" || !SpecialEffect(record).empty();
}

void WidgetEmblemProperty::SetInfo(int index, const BadgeRecord& record) {
  const std::string special = SpecialEffect(record);
  const bool isHero = record.Type == "HeroAttribute";
  labelLevel->text = std::to_string(index);
  labelTip->Show(!special.empty());
  labelPropertyType->Show(special.empty());
  labelPropertyType->text = Loc::Str(isHero ? LOC_BADGE_HERO_ATTRIBUTE : LOC_BADGE_CHARACTER_ATTRIBUTE);
  labelValues->text = special.empty() ? BadgeAttributes(record, isHero) : special;
}

void WidgetEmblemProperty::SetCheckState(bool isActive) {
  activeProperty->SetActive(isActive);
  content->grey = !isActive;
  content->alpha = isActive ? 1 : 0.65f;
}

engine::Routine<> WidgetEmblemRefiningProcess::Play(bool isSuccess) {
  constexpr float Stops[] = {0.3f, 0.6f}, SecondsOfWhole = 1;
  const float end = isSuccess ? 1 : Stops[engine::Random::Int(0, 2)];
  const auto show = [this](float share) {
    labelPercent->text = fmt::format("({}%)", emblem::Percent(share));
    progressBar->SetValue(share);
  };
  Show(true);
  show(0);
  // The time grows with the share, so the bar moves at one speed whatever the outcome: 0.6 seconds
  // to 60 per cent, 1 second to the end.
  co_await engine::CountTo(this, 0.0f, end, end * SecondsOfWhole, show).Eased(engine::Ease::Linear).Delay(0.1f);
  Show(false);
}

void WidgetEmblemRefiningResult::SetInfo(int badgeId, RefiningResult result, int oldLevel, int currentLevel) {
  const std::vector<int>& entries = data::HeroBadgeCsvData::At(badgeId).AddBadgeAttribute;
  // The higher level names the record won or lost: 3 to 4 and 4 to 3 both read index 3, the record
  // of level 4. The 1 keeps an attempt that stays at level 0 on index 0.
  const BadgeRecord& entry = data::BadgeCsvData::At(entries.at(std::max({oldLevel, currentLevel, 1}) - 1));
  const bool rose = result == RefiningResult::SUCCESS, forTroops = entry.Type == "CharacterAttribute";
  const std::string special = SpecialEffect(entry);

  labelResultTitle->text =
      Loc::Str(rose && (forTroops || !special.empty()) ? LOC_PAN_EMBLEM_UPGRADE_RESULT_UNLOCK_SPECIAL
                                                       : LOC_PAN_EMBLEM_UPGRADE_RESULT_RESULT);
  spriteArrow->name = rose ? "ui_UpgradeArrow_s" : "ui_DownArrow_s";
  spriteArrow->Show(result != RefiningResult::KEEP && (special.empty() || !rose));
  // KEEP comes first because `rose` is false for it too, and the later branches would tell it as a
  // loss.
  if (result == RefiningResult::KEEP)
    labelFeatureValue->text = Loc::Str(LOC_PAN_EMBLEM_UPGRADE_RESULT_STILL);
  else if (!special.empty())
    labelFeatureValue->text = fmt::format("{}{}[-]", rose ? "[74f334]" : "[eb4a38]", special);
  else if (!rose)
    labelFeatureValue->text = Loc::Str(LOC_PAN_EMBLEM_UPGRADE_RESULT_DOWN);
  else
    labelFeatureValue->text =
        Loc::Str(forTroops ? LOC_PAN_EMBLEM_UPGRADE_RESULT_CHARACTER_UP : LOC_PAN_EMBLEM_UPGRADE_RESULT_UP);
}

}  // namespace features
