/*
 * Fills the troop panels of the skill tree's screen and the sheet of a hero's troop, and plays
 * their tweens. KindOf is the one place that turns an army type into its two troop kinds;
 * ShowKinds draws their poses and names, and its skill tree number leads ShowBonuses to the right
 * values. The tweens that move a text or a panel run as coroutines that lock input until they have
 * finished. The troop sheet stands apart and takes its data from the hero and the table of
 * characters.
 */
#include "features/heroes/troops/troop_panels.h"

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_hero_screens.h"
#include "engine/widgets/input_lock.h"
#include "features/heroes/results/attribute_rows.h"
#include "state/heroes/skill_tree_data.h"
#include "ui/items/icons.h"

namespace features {

using data::Loc;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

COMPONENT(features::WidgetCharacterAdd, engine::Component)
COMPONENT(features::WidgetCharacterHead, engine::Component)
COMPONENT(features::WidgetCharacterSkillUpdateProgress, engine::Component)
COMPONENT(features::WidgetCharacterInfo, engine::Component)
COMPONENT(features::WidgetHeroCharacter, features::WidgetHeroSubInfo)

namespace {

// The defaults describe no kind at all: no sprites, and skill tree 0, for which ShowBonuses writes
// zeros.
struct TroopKind {
  const char *head = "", *pose = "";
  int name = 0, skillTree = 0;
};

// Army types count from 1, `which` from 0: KindOf(2, 1) reads Kinds[1][1], the holy knight with
// skill tree 6. The tree numbers don't follow the rows, as riders have 5 and 6 but shooters 3 and
// 4, so they can't be worked out from the position. Anything out of range gives the empty kind
// instead of reading past the table.
TroopKind KindOf(int armyType, size_t which) {
  static constexpr TroopKind Kinds[3][2] = {
      {{"ui_Warrior_Head", "ui_UnitPose_Warrior_L", LOC_TXT_UNIT_SWORDMAN, 1},
       {"ui_HeavyWarrior__Head", "ui_UnitPose_HeavyWarrior_L", LOC_TXT_UNIT_HEAVY_WARRIOR, 2}},
      {{"ui_MaceKnight_Head", "ui_UnitPose_MaceKnight_L", LOC_TXT_UNIT_MACE_KNIGHT, 5},
       {"ui_HolyKnight_Head", "ui_UnitPose_HolyKnight_L", LOC_TXT_UNIT_HOLY_KNIGHT, 6}},
      {{"ui_Archer_Head", "ui_UnitPose_Archer_L", LOC_TXT_UNIT_ARCHER, 3},
       {"ui_Crossbowman_Head", "ui_UnitPose_Crossbowman_L", LOC_TXT_UNIT_CROSSBOWMAN, 4}}};
  return armyType >= 1 && armyType <= 3 && which < 2 ? Kinds[armyType - 1][which] : TroopKind{};
}

void ShowKinds(int armyType, const std::vector<engine::Ref<engine::Sprite>>& poses,
               const std::vector<engine::Ref<engine::Label>>& names) {
  // Each list is walked by its own length, so a panel without poses or without names simply leaves
  // that list empty.
  for (size_t i = 0; i < poses.size(); ++i) poses[i]->name = KindOf(armyType, i).pose;
  for (size_t i = 0; i < names.size(); ++i) names[i]->text = Loc::Str(KindOf(armyType, i).name);
}

void ShowBonuses(const state::SkillTreeData& tree, int kind, const std::vector<engine::Ref<engine::Label>>& labels) {
  using Tree = state::SkillTreeData;
  // The order is that of the labels: the third label of kind 6 shows GetAddArmorAttrbuteValue(6).
  // A new label needs an entry here too, because at() throws for a fifth one.
  constexpr std::array Bonuses = {&Tree::GetAddHPAttrbuteValue, &Tree::GetAddDamageAttrbuteValue,
                                  &Tree::GetAddArmorAttrbuteValue, &Tree::GetAddMagicAttrbuteValue};
  for (size_t i = 0; i < labels.size(); ++i) labels[i]->text = std::to_string(kind ? (tree.*Bonuses.at(i))(kind) : 0);
}

}  // namespace

void WidgetCharacterAdd::PlayTween(const std::string& name, const std::string& value, engine::Callback<> callback) {
  labelType->text = name;
  labelValue->text = value;
  Show(true);
  // The callback belongs to the tween: without one, the text is shown and the callback is not
  // called.
  if (playTween) Run(Rise(std::move(callback)));
}

engine::Routine<> WidgetCharacterAdd::Rise(engine::Callback<> callback) {
  // Lives until the routine ends, so the callback still runs under the lock.
  const engine::InputLock lock;
  playTween->Play(300);
  co_await Next(playTween->finished);
  Show(false);
  callback();
}

void WidgetCharacterHead::SetInfo(int armyType) {
  for (size_t i = 0; i < spriteHeroIcon.size(); ++i) spriteHeroIcon[i]->name = KindOf(armyType, i).head;
  ShowKinds(armyType, spriteCharacterIcon, labelCharacterName);
}

void WidgetCharacterSkillUpdateProgress::SetInfo(int level, engine::Callback<> onTapUpdate) {
  // Only exactly StepsPerStage counts as full, and then the label takes the button's place. At
  // level 3 the pips 0, 1 and 2 are shown.
  const bool isFull = level == state::SkillTreeData::StepsPerStage;
  buttonUpdate->Show(!isFull);
  labelLevelMax->Show(isFull);
  buttonUpdate->click.Set(std::move(onTapUpdate));
  for (int i = 0; i < std::ssize(spriteProgress); ++i) spriteProgress[i]->Show(i < level);
}

// Flashes the pip of the step just reached: level 3 is entry 2. Level 0 and levels without a flash
// are ignored.
void WidgetCharacterSkillUpdateProgress::PlayTweenAlpha(int level) {
  if (level < 1 || level > std::ssize(tweenAlphaProgress)) return;
  engine::TweenAlpha* flash = tweenAlphaProgress[level - 1].Get();
  flash->Show(true);
  // Set before Play, so that the end of the flash can't be missed and the flash is hidden again.
  flash->finished.Set(flash, [flash] { flash->Show(false); });
  flash->Play();
}

void WidgetCharacterInfo::SetInfo(int armyType, const state::SkillTreeData& data) {
  ShowKinds(armyType, spriteCharacterIcon, labelCharacterName);
  ShowBonuses(data, KindOf(armyType, 0).skillTree, labelAttributesUpPlus);
  ShowBonuses(data, KindOf(armyType, 1).skillTree, labelAttributesDownPlus);
}

// NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
void WidgetCharacterInfo::Show() {
  // The object has to be active before the slide starts on it; Slide(false) switches it off again
  // at its end.
  GetObject().SetActive(true);
  Run(Slide(true));
}

void WidgetCharacterInfo::Hide() { Run(Slide(false)); }

// Closing keeps the panel visible until its tween is over. Without a tween it appears and vanishes
// at once. The lock ends with the inner block, before the object is switched off.
engine::Routine<> WidgetCharacterInfo::Slide(bool isForward) {
  if (uiPlayerTween) {
    const engine::InputLock lock;
    uiPlayerTween->Play(isForward ? 100 : 200);
    co_await Next(uiPlayerTween->finished);
  }
  if (!isForward) GetObject().SetActive(false);
}

void WidgetHeroCharacter::SetInfo(ViewHeroInfo* view, HeroPtr heroData) {
  // Must come first: it stores the hero that mHeroData gives below.
  WidgetHeroSubInfo::SetInfo(view, std::move(heroData));
  const state::CharacterData& troop = *mHeroData->Character;
  const data::CharactersRecord& row = data::CharactersCsvData::At(troop.Id);
  spriteType->name = UIHelper::GetCharacterTypeIcon(troop.Id);
  spriteCharacter->name = row.UISpritePose;
  labelName->text = Loc::Str(row.NameKey);
  labelLevel->text = Loc::Str(LOC_HERO_SHEET_LEVEL, troop.Level);
  labelDesc->text = Loc::Str(row.DesKey);
  AttributeLines lines = TroopAttributes(troop);
  // The number of troops comes from the hero, while housing space and the type it is strong or
  // weak against come from the table row; they follow the troop's own attributes.
  lines.insert(lines.end(), {{Loc::Str(LOC_PAN_HERO_INFORMATION_NUM_COLONE), std::to_string(mHeroData->CharacterCount)},
                             {Loc::Str(LOC_PAN_HERO_INFORMATION_POPULATION_COLONE), std::to_string(row.HousingSpace)},
                             {Loc::Str(LOC_PAN_HERO_INFORMATION_AGAINST_TYPE_COLONE), Loc::Str(row.Conter)}});
  WidgetAttributeRow::Fill(*attributes, lines);
}

}  // namespace features
