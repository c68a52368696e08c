/*
 * Runs the skill tree screen: it shows the tree of the chosen tab and sends the player's steps and
 * evolutions to the server. mCurrentIKAID names the shown tree, and UpdateInfo redraws everything
 * from GameData by that id. The two tap routines check the costs, remember the fight power, wait
 * for the answer and only then play the results. The squads and the lines are widgets that the
 * view fills and animates.
 */
#include "features/heroes/skilltree/view_skill_tree.h"

#include "data/localisation.h"
#include "data/tables/ArmyType.h"
#include "data/tables/Characters.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "features/guides/view_goto_get.h"
#include "features/heroes/equipment/equipment_panels.h"
#include "features/heroes/equipment/view_success_result.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/home/screens.h"
#include "features/shops/base/purchase.h"
#include "proto/heroes.sproto.h"
#include "state/heroes/fight_power.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using skill_tree::Evolution;
using skill_tree::Tree;
using state::FightPowerHelper;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetTrainingSquad, engine::Component)
COMPONENT(features::WidgetSkillTreeLine, features::WidgetCharacterSkillUpdateProgress)
VIEW(features::ViewCharacterSkillTree, ui::View, "View/SkillTree/ViewCharacterSkillTree")

[[maybe_unused]] static const bool providesSkillTree =
    Screens::Provide<screen::SkillTree>([](const screen::SkillTree&) {
      auto& view = ViewManager::Show<ViewCharacterSkillTree>();
      view.SetInfo();
      return &view;
    });

void WidgetTrainingSquad::SetInfo(int troop, int stage) {
  // Models are loaded again only when the troop kind changes. A new stage of the same troop just
  // reveals another figure and leaves running animations alone.
  const bool isOther = std::exchange(mTroop, troop) != troop;
  for (int i = 0; i < std::ssize(figures); ++i) {
    // The figures stand back to front, so stage 1 shows the one at MaxStage - 1 and each further
    // stage adds the one before it. The parent is switched so that the shadow goes with the
    // soldier.
    figures[i]->GetObject().Parent()->SetActive(i >= Tree::MaxStage - stage);
    if (!isOther) continue;
    // Figures that are still hidden get their model too, since a later stage only switches them
    // on.
    figures[i]->SetModel(data::CharactersCsvData::PrefabName(troop));
    figures[i]->SetPalette("player");
    figures[i]->SetClip("Idle");
  }
}

engine::Routine<> WidgetTrainingSquad::Strike() {
  for (const auto& figure : figures) figure->CrossFade("Attack1");
  // All figures have the same troop's model, so the length of the last one's strike serves for
  // all.
  co_await engine::Seconds(figures.back()->Length("Attack1"));
  for (const auto& figure : figures) figure->CrossFade("Idle");
}

void WidgetSkillTreeLine::ShowPrice(const Tree& tree, int line) {
  const bool isFull = tree.AttributeLevels.at(line) >= Tree::StepsPerStage;
  price->SetActive(!isFull);
  // A full line has no next step, and PriceOfStep must not be asked for one.
  if (isFull) return;
  const auto [runes, gold] = skill_tree::PriceOfStep(tree, line);
  ShowAmount(*labelCostSkillPoint, runes, GameData::ItemCount(ITEM_NORMAL_RUNE) >= runes);
  ShowAmount(*labelCostGold, gold, GameData::Player.Gold >= gold);
}

// --- What the screen shows ---

void ViewCharacterSkillTree::SetInfo() {
  // Set before the tabs get their handlers, so the opening draws the screen through the single
  // UpdateInfo at the end.
  mCurrentIKAID = data::ArmyTypeCsvData::ArmyTypeSkillTree(ARMY_TYPE_INFANTRY);
  tabs.front()->SetOn(true);
  for (int army = 1; army <= std::ssize(tabs); ++army)
    tabs[army - 1]->changed.Set(this, [this, tree = data::ArmyTypeCsvData::ArmyTypeSkillTree(army)](bool on) {
      // The exchange returns the tree shown before, so choosing the same tab again does not
      // redraw.
      if (on && std::exchange(mCurrentIKAID, tree) != tree) UpdateInfo();
    });
  buttonEvolve->click.Set(this, &ViewCharacterSkillTree::OnTapEvolve);
  buttonAddSkillPoint->click.Set([] { ViewManager::Show<ViewGotoGetItemRune>().SetInfo(false); });
  buttonAddSkillPointNormal->click.Set([] { ViewManager::Show<ViewGotoGetItemRune>().SetInfo(true); });
  buttonDetailInfo->click.Set(this, &ViewCharacterSkillTree::OnTapCharacterInfo);
  characterSkillInfo->buttonClose->click.Set(characterSkillInfo.Get(), &WidgetCharacterInfo::Hide);
  UpdateInfo();
}

// The raw pointer does not keep the tree alive, so it is meant for use within one call. The
// routines that wait for an answer hold the result of FindSkillTree instead.
const Tree* ViewCharacterSkillTree::ShownTree() const { return GameData::FindSkillTree(mCurrentIKAID).get(); }

void ViewCharacterSkillTree::UpdateInfo() {
  constexpr std::array StageColours = {"#65b6ff", "#bff72a", "#fc684a"};
  const Tree* tree = ShownTree();
  treeRoot->SetActive(tree != nullptr);
  if (!tree) return;
  for (int line = 0; line < Tree::Lines; ++line) {
    lines.at(line)->SetInfo(tree->AttributeLevels.at(line), {this, [this, line] { Run(OnTapUpdate(line)); }});
    lines[line]->ShowPrice(*tree, line);
  }
  ShowEvolution(*tree);
  // Relies on the phase texts having consecutive ids: stage 1 takes the first, stage 3 the one two
  // further on.
  labelStage->text = Loc::Str(LOC_PAN_CHARACTER_STRENGTHEN_PHASE_1 + tree->Stage - 1);
  for (int i = 0; i < std::ssize(stages); ++i) {
    stages[i]->colour = *engine::Colour::Parse(StageColours.at(tree->ArmyType - 1));
    stages[i]->Show(i < tree->Stage);
  }
  characterHead->SetInfo(tree->ArmyType);
  const auto troops = skill_tree::TroopsOf(tree->ArmyType);
  for (size_t i = 0; i < troops.size(); ++i) squads.at(i)->SetInfo(troops[i], tree->Stage);
}

void ViewCharacterSkillTree::ShowEvolution(const Tree& tree) {
  const Evolution next = Evolution::Of(tree, GameData::Player.Level);
  evolveCosts->SetActive(!next.isFinal);
  labelEvolveMax->Show(next.isFinal);
  labelTip->text = Loc::Str(next.isFinal ? LOC_PAN_CHARACTER_STRENGTHEN_TIPS_3 : LOC_PAN_CHARACTER_STRENGTHEN_TIPS_2);
  // The button works as soon as lines and level suffice, even without the runes; a tap then
  // explains what is short. Its light also needs the runes.
  buttonEvolve->SetEnabled(next.isReady);
  buttonEvolveLight->SetActive(next.isReady && next.IsAffordable());
  ShowAmount(*labelEvolveRuneNum, next.runes, GameData::ItemCount(ITEM_RUNE) >= next.runes);
  ShowAmount(*labelEvolveNormalRuneNum, next.normalRunes, GameData::ItemCount(ITEM_NORMAL_RUNE) >= next.normalRunes);
  ShowAmount(*labelEvolveLevel, next.playerLevel, GameData::Player.Level >= next.playerLevel);
  // Replaces the plain number with a phrase, so it has to follow the ShowAmount call for the same
  // label.
  labelEvolveLevel->text = Loc::Str(LOC_OPEN_LEVEL_LIMIT, next.playerLevel);
}

void ViewCharacterSkillTree::OnTapCharacterInfo() {
  characterSkillInfo->SetInfo(mCurrentIKAID, *ShownTree());
  characterSkillInfo->Show();
}

// --- Steps ---

engine::Routine<> ViewCharacterSkillTree::OnTapUpdate(int line) {
  // Held across the wait below. The answer updates this same object, so later reads through it see
  // the new step.
  const auto tree = GameData::FindSkillTree(mCurrentIKAID);
  const skill_tree::StepPrice price = skill_tree::PriceOfStep(*tree, line);
  if (GameData::ItemCount(ITEM_NORMAL_RUNE) < price.normalRunes)
    co_return ViewManager::RedMessage(Loc::Str(LOC_RUNE_STONE_NOT_ENOUGH));
  if (!purchase::Affords({ITEM_GOLD, price.gold})) co_return;

  // Has to be read before the request, because the answer raises it.
  const int power = FightPowerHelper::CalculateTotalFightPower();
  const auto answer = co_await state::Ask<state::wire::SkillTreeUpgrade>(
      {.armyType = tree->ArmyType, .attributeType = line}, tree->ArmyType, line);
  if (!answer) co_return;
  ui::SFXManager::Instance().Play(SFX_UNIT_UPGRADE);
  // The lines must show their new state before PlayGain animates them.
  UpdateInfo();
  PlayGain(*tree, line);
  ShowPowerSince(power);
}

void ViewCharacterSkillTree::PlayGain(const Tree& tree, int line) {
  // One name for each line of the tree, in the order of the line numbers.
  constexpr std::array<int, Tree::Lines> Names = {LOC_HP, LOC_ATK_1, LOC_DEF, LOC_RES};
  lines.at(line)->PlayTweenAlpha(tree.AttributeLevels.at(line));
  const auto troops = skill_tree::TroopsOf(tree.ArmyType);
  for (size_t i = 0; i < troops.size(); ++i) {
    // Reads the step taken last, so PlayGain must run after the tree has been raised.
    const int gain = skill_tree::GainOfLastStep(tree, line, troops[i]);
    characterHead->widgetCharacterAdd.at(i)->PlayTween(Loc::Str(Names.at(line)), fmt::format("+{}", gain));
    Run(squads.at(i)->Strike());
  }
}

engine::Routine<> ViewCharacterSkillTree::OnTapEvolve() {
  const auto tree = GameData::FindSkillTree(mCurrentIKAID);
  const Evolution next = Evolution::Of(*tree, GameData::Player.Level);
  if (GameData::Player.Level < next.playerLevel)
    co_return ViewManager::RedMessage(Loc::Str(LOC_BREAK_LEVEL_LIMIT, next.playerLevel));
  if (!next.IsAffordable()) co_return ViewManager::RedMessage(Loc::Str(LOC_RUNE_STONE_NOT_ENOUGH));

  // A real copy, since the answer changes the tree in place. With a pointer, before and after
  // would be equal and each gain would be 0.
  const Tree before = *tree;
  const int power = FightPowerHelper::CalculateTotalFightPower();
  const auto answer = co_await state::Ask<state::wire::SkillTreeEvolve>({.armyType = tree->ArmyType}, tree->ArmyType);
  if (!answer) co_return;
  ui::SFXManager::Instance().Play(SFX_LITTLE_SUCCESS);
  const auto [first, second] = skill_tree::TroopsOf(tree->ArmyType);
  auto& result = ViewManager::Show<ViewEquipmentEvolveOrUpgradeSuccessResult>();
  result.SetUnitEvolveInfo(first, skill_tree::Gains(before, *tree, first), second,
                           skill_tree::Gains(before, *tree, second));
  // The power gain waits until the result view has finished closing, so the two do not overlap.
  result.afterCloseTween.Add(this, [power] { ShowPowerSince(power); });
}

}  // namespace features
