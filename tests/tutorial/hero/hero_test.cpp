/*
 * Plays the tutorials that teach how to raise a hero, with Baren as the pupil in those that change
 * one. The Lesson constants name the script and the player file, patch that file where the player
 * needs other goods or levels, and check the hero afterwards; ScriptTest runs them all through the
 * robot. HeroTutorialTest takes copies of some lessons, changes their player and interferes by
 * hand: a drag that misses, gear that can't be refined yet, kit already worn, a refused report.
 */
#include "data/tables/Heroes.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/worldmap/map/view_map.h"
#include "proto/heroes.sproto.h"
#include "tests/tutorial/robot.h"
#include "tutorial/script/tutorial_script.h"
#include "ui/boxes/message_box.h"

namespace tutorial {
namespace {

using state::GameData;
using namespace data::ERId;

// Looks the hero up at each call, so a check after a new login reads the hero that is current
// then. The player must own him, because the pointer is followed without a test.
state::HeroData& Pupil() { return *GameData::Hero(HERO_BAREN); }

const Lesson Levels{.script = "TutorialHeroUpgrade", .player = "beginner", .check = [](RobotTest& t) {
                      EXPECT_GT(Pupil().Level, 1);
                      EXPECT_TRUE(t.Opens<features::ViewMap>());
                    }};
const Lesson Stars{.script = "TutorialHeroEvolve", .player = "mentor", .check = [](RobotTest& t) {
                     EXPECT_TRUE(t.Shown<ui::MessageBoxConsume>());
                   }};
const Lesson Promotion{.script = "TutorialHeroBreak", .player = "mentor", .check = [](RobotTest&) {
                         EXPECT_EQ(Pupil().Break, 1);
                         EXPECT_EQ(GameData::ItemCount(ITEM_CORPS_BREAK_INFANTRY_WHITE_1), 0);
                       }};
const Lesson Gear{
    .script = "TutorialHeroEquipment",
    .player = "mentor",
    .changes = R"({"heroes": {"HERO_BAREN": {"level": 20, "gear": 1}}, "items": {"ITEM_HILL_STONE": 50}})",
    .check = [](RobotTest&) {
      for (const auto& piece : Pupil().GetAllEquipments()) EXPECT_GT(piece->Evolve, 0);
    }};
const Lesson Spars{.script = "TutorialUnlockHeroSpar",
                   .player = "mentor",
                   .changes = R"({"items": {"ITEM_GRANILE": 1000}})",
                   .check = [](RobotTest& t) {
                     EXPECT_EQ(Pupil().GetSparIdBySlot(1), 1);
                     EXPECT_EQ(GameData::SparDatas().at(2)->Level, 2);
                     // A copy set back to level 1 tells what the step to level 2 has cost, without
                     // touching the player's own spar. If that price were 100, both the label and
                     // the purse would have to show 900.
                     state::SparData unraised = *GameData::SparDatas().at(2);
                     unraised.Level = 1;
                     const int left = 1000 - unraised.UpGradePrice();
                     EXPECT_EQ(t.Shown<features::ViewHeroInfo>()->labelSparDust->amount->text, std::to_string(left));
                     EXPECT_EQ(GameData::SparGranuleNum(), left);
                   }};
const Lesson Emblem{.script = "TutorialUnlockHeroEmblem", .player = "mentor", .check = [](RobotTest&) {
                      EXPECT_EQ(Pupil().BadgeLevel, 1);
                    }};

INSTANTIATE_TEST_SUITE_P(Heroes, ScriptTest,
                         testing::Values(Levels, Stars, Promotion, Gear, Spars, Emblem,
                                         Lesson{.script = "TutorialUnlockHeroSparSlot"},
                                         Lesson{.script = "TutorialUnlockSkillTree"}),
                         Lesson::Name);

class HeroTutorialTest : public RobotTest {};

TEST_F(HeroTutorialTest, ASparThatIsDroppedBesideItsSlotGoesBack) {
  ASSERT_NO_FATAL_FAILURE(Begin(Spars));
  // Falls back to an empty wish while the guide asks for nothing, so the stop condition can be
  // tested at any frame.
  const auto wish = [] { return Tutorial::Instance().Wanted().value_or(Tutorial::Wish{}); };
  Obey({}, [&] { return wish().kind == Tutorial::Wish::Drag; });
  // The spar is let go 200 units to the right of its slot. It must not be set, and the hand must
  // show the drag again, so that Obey can finish the lesson from there.
  Drag(wish().at, wish().to + engine::Vec2(200, 0));
  Pass(1);
  EXPECT_EQ(Pupil().GetSparIdBySlot(1), 0);
  EXPECT_TRUE(Tutorial::Instance().dragHand->Running());
  Obey();
  Spars.check(*this);
}

TEST_F(HeroTutorialTest, AHeroTooYoungForRefiningIsOnlyShownWhereItWillBe) {
  Lesson lesson = Gear;
  lesson.changes = R"({"heroes": {"HERO_BAREN": {"level": 3, "gear": 1}}})";
  ASSERT_NO_FATAL_FAILURE(Begin(lesson));
  Obey();
  for (const auto& piece : Pupil().GetAllEquipments())
    EXPECT_EQ(std::pair(piece->Level, piece->Evolve), std::pair(3, 0));
  EXPECT_TRUE(GameData::IsTutorialShowed(TUTORIAL_LEARN_EQUIPMENT_UP));
  ExpectGameGoesOn();
}

TEST_F(HeroTutorialTest, KitThatHeWearsAlreadyIsNotPaidForAgain) {
  Lesson lesson = Promotion;
  lesson.changes = R"({"items": {"ITEM_CORPS_BREAK_INFANTRY_WHITE_1": 3}})";
  ASSERT_NO_FATAL_FAILURE(Begin(lesson));
  const state::wire::HeroEquip::request one{.heroId = HERO_BAREN,
                                            .itemIds = std::vector<int64_t>{ITEM_CORPS_BREAK_INFANTRY_WHITE_1}};
  // Puts one of the three pieces on before the guide gets that far. The promotion must use the
  // worn piece and take no other, so two are left: 3 - 1 = 2.
  engine::Engine::Run(state::Ask<state::wire::HeroEquip>(one, GameData::Hero(HERO_BAREN)).Start());
  Obey();
  EXPECT_EQ(Pupil().Break, 1);
  EXPECT_EQ(GameData::ItemCount(ITEM_CORPS_BREAK_INFANTRY_WHITE_1), 2);
  ExpectGameGoesOn();
}

TEST_F(HeroTutorialTest, AfterARefusedReportTheClientRestartsWithTheTrueState) {
  ASSERT_NO_FATAL_FAILURE(Begin(Promotion));
  // Break turns 1 on the client before the server has agreed, which leaves room to refuse the
  // report afterwards.
  Obey({}, [] { return Pupil().Break == 1; });
  Pass(2);
  // Refuses calls 1, 2 and 3 from here on, so that repeating the report doesn't help.
  Obey({Mishap::Refusal, 1, 3});
  CloseBox();
  ASSERT_TRUE(Until([] { return engine::Scenes::Current() == "landing"; }));
  EnterAgain();
  // The login loads the server's state, in which the promotion never happened.
  EXPECT_EQ(Pupil().Break, 0);
  // Until has to run out here: the tutorial must not start again after the restart.
  EXPECT_FALSE(Until(Tutorial::IsExist));
}

}  // namespace
}  // namespace tutorial
