/*
 * Checks the texts that float over the battlefield: when they appear and end, how running totals
 * count, how large they are and how they make room for each other. Some are created directly,
 * others through ShowText and cues, where an id is all that links a later cue to its text. Time
 * passes only in Wait and Step, so the seconds between two checks matter.
 */
#include "battlefield/texts/battle_text_kinds.h"
#include "data/tables/BattleText.h"
#include "data/tables/texts_battle.h"
#include "engine/widgets/interface.h"
#include "tests/battlefield/effects/effects_test.h"
#include "tests/battlefield/screen.h"

namespace battlefield {
namespace {

using namespace data::ERId;
namespace cue = battle::cue;
using BattleTextTest = EffectsTest;

// Each buff line is a pair of a sign and one of these bits. The last one has no label, which the
// test of faults relies on.
constexpr int ArmorBit = 16, MadeDamageBit = 8, MagicBit = 64;

TEST_F(BattleTextTest, EachButTheRunningTotalEndsByItselfAfterItsDelay) {
  for (const data::Key& key : data::BattleTextCsvData::RecordIdValue) {
    // A Ref turns false once its text is gone, which a plain reference could not tell. The checks
    // fall at 0.4 s, before the delay of 0.5 s is over, at 0.6 s and at 3.1 s.
    const engine::Ref<BattleText> text = texts.Create({.rid = key.id, .first = {7}, .delay = 0.5f});
    Wait(0.4f);
    EXPECT_FALSE(text->Running()) << key.name;
    Wait(0.2f);
    EXPECT_TRUE(text->Running()) << key.name;
    Wait(2.5f);
    EXPECT_EQ(bool(text), key.id == BATTLE_TXT_SKILL_INCREASE_TOTAL_DAMAGE) << key.name;
  }
  EXPECT_EQ(texts.Count(), 1);
}

TEST_F(BattleTextTest, ARunningTotalCountsToTheSumPopsAndStaysUntilItIsKilled) {
  const battle::TextId id = battle::ShowText({.rid = BATTLE_TXT_SKILL_INCREASE_TOTAL_DAMAGE, .first = {100}});
  const engine::Ref<BattleText> total = stage->BattleText->GetBelow<BattleText>();
  battle::Show(cue::AddToText{id, 20});
  EXPECT_LT(total->scale, 1) << "no pop while it enters";
  Wait(1);
  EXPECT_EQ(total->text->text, "120");
  for (int hit = 0; hit < 5; ++hit) {
    battle::Show(cue::AddToText{id, 1000});
    // Each hit sets the size to 1.4 afresh instead of multiplying it, so five quick hits do not
    // make it grow further. The number itself lags behind the sum, 120 + 5 * 1000 = 5120.
    EXPECT_FLOAT_EQ(total->scale, 1.4f);
    Step();
  }
  EXPECT_LT(std::stoi(total->text->text), 5120);
  // The total stays whole for these 1.5 s: at 1.4 s it is opaque and shows the full sum, at 1.9 s
  // it is gone.
  battle::Show(cue::EndText{id, 1.5f});
  Wait(1.4f);
  EXPECT_EQ(total->text->text, "5120");
  EXPECT_EQ(total->alpha, 1);
  Wait(0.5f);
  EXPECT_FALSE(total);
  // A cue may come after its text has ended and must then do no harm.
  battle::Show(cue::AddToText{id, 1});
}

TEST_F(BattleTextTest, AWordGoesWithTheStateThatItTellsOf) {
  for (const float seconds : {0.2f, 1.0f}) {  // before it has come, and while it is seen
    const battle::TextId id = battle::ShowText({.rid = BATTLE_TXT_BOSS_WEAK, .delay = 0.5f});
    Wait(seconds);
    battle::Show(cue::EndText{id});
    EXPECT_EQ(texts.Count(), 0);
  }
}

TEST_F(BattleTextTest, ANumberIsAsLargeAsTheInterfaceOnEveryScreen) {
  engine::Object::Make("root").Add<engine::InterfaceRoot>();
  // The narrow screen is fitted by its width: 1024 units across 500 pixels make 900 * 1024 / 500 =
  // 1843.2 units of height, so a unit is about 0.49 pixels there and 1 on the first screen.
  for (const auto& [width, height, interfaceHeight] : {std::tuple(1024, 768, 768.f), {500, 900, 1843.2f}}) {
    const Screen screen(width, height);
    Step();
    const BattleText& text = *texts.Create({.rid = BATTLE_TXT_SKILL_TOTAL_DAMAGE, .first = {7}, .mapPos = {80, 48}});
    Wait(0.3f);
    const engine::Vec3 place = text.GetObject().WorldPosition();
    // One unit of the text along the camera's upward direction. Its height on the screen, divided
    // by the text's momentary scale, gives the pixels per unit.
    const engine::Vec3 up = camera->GetObject().WorldRotation() * engine::Vec3(0, text.GetObject().Scale().y, 0);
    const float points = camera->WorldToScreen(place + up).y - camera->WorldToScreen(place).y;
    EXPECT_NEAR(points / text.scale, float(height) / interfaceHeight, 0.01f);
  }
}

TEST_F(BattleTextTest, ABuffDriftsOnceTheWayOfItsFirstArrow) {
  for (const int sign : {1, -1}) {
    // The two lines point opposite ways, yet the text moves once, by the first sign. With sign -1
    // it sinks, and only the first arrow is mirrored.
    auto& buff = dynamic_cast<BattleTextBuff2&>(
        *texts.Create({.rid = BATTLE_TXT_BUFF_UP2, .first = {sign, ArmorBit}, .second = {-sign, MadeDamageBit}}));
    const float start = buff.position.y;
    Wait(1.5f);
    EXPECT_NEAR(buff.position.y - start, buff.toLocalMove.y * sign, 0.05f);
    EXPECT_EQ(buff.label->text + "/" + buff.label2->text,
              data::Loc::Str(LOC_ATTRIBUTE_ARMOR) + "/" + data::Loc::Str(LOC_BATTLE_TEXT_DAMAGE_TAKEN));
    EXPECT_EQ(buff.arrow->mirrorY, sign < 0);
    EXPECT_EQ(buff.arrow2->mirrorY, sign > 0);
  }
}

TEST_F(BattleTextTest, AFaultIsLoggedAndKeepsWhatCanBeShown) {
  field.reset();
  const engine::LogCapture log;
  EXPECT_FALSE(texts.Create({.rid = 55}));
  // The unknown bit spoils only its own line: the fault is logged, but the text appears and ends
  // as usual.
  EXPECT_TRUE(texts.Create({.rid = BATTLE_TXT_BUFF_UP2, .first = {1, ArmorBit}, .second = {1, MagicBit}}));
  EXPECT_TRUE(log.Contains("Can not handle parameter 64"));
  Wait(2);
  EXPECT_EQ(texts.Count(), 0);
}

TEST_F(BattleTextTest, AHeapOfNumbersSpreadsOutAndTheTotalKeepsItsPlace) {
  const BattleText& total = *texts.Create({.rid = BATTLE_TXT_SKILL_TOTAL_DAMAGE, .first = {9000}, .mapPos = {80, 48}});
  for (int i = 0; i < 40; ++i) texts.Create({.rid = BATTLE_TXT_NORMAL_DAMAGE, .first = {123}, .mapPos = {80, 48}});
  Wait(0.2f);
  EXPECT_EQ(total.lift, 0);
  EXPECT_GT(texts.Count(), 3);
  std::vector<engine::Rect> seen;
  for (const BattleText* text : stage->BattleText->AllBelow<BattleText>()) {
    engine::Rect bounds = text->Bounds(*camera);
    // Bounds leaves out the lift, so it is added here. The small margin keeps texts that merely
    // touch from counting as overlapping.
    bounds.bottom += text->lift + 0.01f;
    bounds.top += text->lift;
    for (const engine::Rect& other : seen) {
      const engine::Rect shared = Overlap(bounds, other);
      EXPECT_TRUE(shared.Width() <= 0 || shared.Height() <= 0);
    }
    seen.push_back(bounds);
  }
}

}  // namespace
}  // namespace battlefield
