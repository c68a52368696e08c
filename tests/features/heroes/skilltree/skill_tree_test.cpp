// The skill tree's screen against the local server.
#include "data/tables/Characters.h"
#include "features/guides/view_goto_get.h"
#include "features/heroes/skilltree/view_skill_tree.h"
#include "tests/features/heroes/gear_test.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using skill_tree::Evolution;
using skill_tree::Tree;

SAMPLE(ViewCharacterSkillTree, WithoutTrees) { view.SetInfo(); }
// A full third stage against an empty fourth one. The gains are worked out for each of the tree's
// two troops from the same pair of trees.
SAMPLE(ViewEquipmentEvolveOrUpgradeSuccessResult, NewStage) {
  const auto before = Tree::CreateSkillTreeData(3, 3, 4), after = Tree::CreateSkillTreeData(3, 4, 0);
  const auto [first, second] = skill_tree::TroopsOf(3);
  view.SetUnitEvolveInfo(first, skill_tree::Gains(*before, *after, first), second,
                         skill_tree::Gains(*before, *after, second));
}

struct SkillTree : GearTest {
  ViewCharacterSkillTree& OpenTree() {
    Tap("buttonCharacterSkillTree");
    EXPECT_TRUE(Opens<ViewCharacterSkillTree>());
    Pass(0.5f);
    return *Shown<ViewCharacterSkillTree>();
  }
  // Lines count from 0 in the tests and in AttributeLevels but from 1 in the names of the objects,
  // so Train(0) taps line1.
  void Train(int line) { Tap(fmt::format("line{}/buttonUpdate", line + 1)); }
  static int Runes() { return GameData::ItemCount(ITEM_NORMAL_RUNE); }
};

// The level needed is read from the tree itself, so the test holds when the table changes. One
// line at 3 instead of 4 is enough to block the stage at that very level. The fourth stage is the
// last.
TEST_F(SkillTree, TheNextStageNeedsFullLinesAndALevel) {
  const auto tree = Tree::CreateSkillTreeData(1, 1, 4);
  const int level = Evolution::Of(*tree, 1).playerLevel;
  EXPECT_TRUE(Evolution::Of(*tree, level).isReady);
  EXPECT_FALSE(Evolution::Of(*tree, level - 1).isReady);
  tree->SetAttributeLevel(2, 3);
  EXPECT_FALSE(Evolution::Of(*tree, level).isReady);
  EXPECT_FALSE(Evolution::Of(*Tree::CreateSkillTreeData(1, 3, 4), 80).isFinal);
  EXPECT_TRUE(Evolution::Of(*Tree::CreateSkillTreeData(1, 4, 0), 80).isFinal);
}

TEST_F(SkillTree, AWholeStageCostsAndBringsWhatIsShown) {
  ViewCharacterSkillTree& view = OpenTree();
  view.tabs.at(2)->SetOn(true);
  const auto tree = GameData::FindSkillTree(3);
  // The lines are trained in turn and not one after the other, so the button for the next stage
  // must stay off until the final step has filled the last line.
  for (int step = 0; step < Tree::Lines * Tree::StepsPerStage; ++step) {
    EXPECT_FALSE(view.buttonEvolve->EnabledSelf());
    const int line = step % Tree::Lines;
    const int gold = GameData::Player.Gold - Number(view.lines[line]->labelCostGold);
    const int runes = Runes() - Number(view.lines[line]->labelCostSkillPoint);
    // A copy, because the answer changes the tree in place and the gains need both states.
    const Tree before = *tree;
    Train(line);
    // The levels change only with the answer, so the test waits for them before it counts the gold
    // and runes.
    ASSERT_TRUE(Until([&] { return tree->AttributeLevels != before.AttributeLevels; }));
    Pass(0.2f);
    // The plus turns the gold into a plain number, so that both pairs have the same type.
    EXPECT_EQ(std::pair(+GameData::Player.Gold, Runes()), std::pair(gold, runes));
    const char* name = std::array{"hp", "damage", "armor", "magicdef"}[line];
    EXPECT_EQ(Number(view.characterHead->widgetCharacterAdd[1]->labelValue),
              skill_tree::Gains(before, *tree, CHARA_CROSSBOWMAN).at(name));
  }

  // Both amounts are worked out before the refused call, so a refusal that cost runes would show
  // at the end.
  const int runes = Runes() - Number(view.labelEvolveNormalRuneNum);
  const int greatRunes = GameData::ItemCount(ITEM_RUNE) - Number(view.labelEvolveRuneNum);
  ExpectPowerShown();
  Refused([&] { Tap("buttonEvolve"); });
  // Held by reference, so the life read after the new stage is that of the same troops. They are
  // archers, while the steps above were checked on crossbowmen.
  const state::CharacterData& archers = *GameData::Hero(HERO_NICK)->Character;
  const int life = archers.HP;
  const Tree before = *tree;
  Tap("buttonEvolve");
  GoOn();
  EXPECT_EQ(archers.HP - life, skill_tree::Gains(before, *tree, CHARA_ARCHER).at("hp"));
  EXPECT_EQ(tree->Stage, 2);
  Pass(1);
  EXPECT_EQ(std::pair(Number(view.labelSkillPointNormal->amount), Number(view.labelSkillPoint->amount)),
            std::pair(runes, greatRunes));
  ExpectSameWithPowerAfterLogin();
}

TEST_F(SkillTree, ItSaysWhatIsMissing) {
  OpenTree();
  GameData::Player.Gold = 0;
  Train(0);
  EXPECT_TRUE(Says(LOC_DRAW_POPUP_NEED_MORE_GOLD));
  // Gold is still at zero, yet the message now speaks of the runes, so these are looked at first.
  GameData::UpdateItem(ITEM_NORMAL_RUNE, 0);
  Train(0);
  EXPECT_TRUE(Says(LOC_RUNE_STONE_NOT_ENOUGH));
  EXPECT_EQ(GameData::FindSkillTree(1)->AttributeLevels[0], 0);
  Tap("buttonAddSkillPointNormal");
  ASSERT_TRUE(Opens<ViewGotoGetItemRune>());
  EXPECT_EQ(Shown<ViewGotoGetItemRune>()->ID(), ITEM_NORMAL_RUNE);
}

TEST_F(SkillTree, CallsMayBeRefusedLostOrAnsweredLate) {
  OpenTree();
  Refused([&] { Train(1); });
  AnsweredAfter([&] { Train(1); }, [] { Shown<ViewCharacterSkillTree>()->Close(); });
  // Two taps but one level: the refused one left nothing behind, and the late answer counted
  // although the screen had closed.
  EXPECT_THAT(GameData::FindSkillTree(1)->AttributeLevels, testing::ElementsAre(0, 1, 0, 0));
  OpenTree();
  Lost([&] { Train(1); });
  ExpectSameWithPowerAfterLogin();
}

}  // namespace
}  // namespace features
