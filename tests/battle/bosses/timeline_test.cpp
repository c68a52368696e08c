// What happens in which step of each skill of a boss, and of his swings.
#include <fmt/ranges.h>

#include <regex>

#include "battle/actions/action_events.h"
#include "battle/bosses/kinds/astaroth.h"
#include "battle/bosses/kinds/desert_wolf.h"
#include "battle/bosses/kinds/dragon.h"
#include "battle/bosses/kinds/ice_bear.h"
#include "battle/bosses/kinds/minotaur.h"
#include "battle/bosses/normal_attack.h"
#include "battle/states/abnormal_state.h"
#include "tests/battle/bosses/boss_field.h"
#include "tests/battle/hit_points.h"

namespace battle {
namespace {

using namespace data::ERId;

// Notes what its child action shows, strikes and reports, each with the step: "26 sound 66, 26 punch, 26 hit". The
// child is entered in step 0.
class Chronicle final : public UnitAction, public Presentation {
 public:
  // Takes the place of the boss's action and becomes the current presentation before any child is
  // entered, so that cues from step 0 are noted as well.
  explicit Chronicle(BossField& field) : UnitAction(field.boss), mField(field) {
    field.boss.ChangeAction(this);
    // Only hits on the field's own hero are noted, and only those from the boss's group that do
    // not count as coming from a skill source. Blows on other units leave no trace in the text.
    field.hero.OnHitEvent.Add(this, [this](IDamageSource& source, int) {
      if (source.GetGroup() == mUnit.Group && !source.IsFromSkillSource()) Note("hit");
    });
    current = this;
  }
  // Cues sent after this point must not reach a destroyed object.
  ~Chronicle() override { current = nullptr; }

  std::string Text() const { return fmt::to_string(fmt::join(mNotes, ", ")); }
  bool isDone = false;

 private:
  void Note(const std::string& what, int stepsAgo = 0) {
    // What happens after the child is done, such as the boss going back to idle, stays out of the
    // text.
    if (!isDone) mNotes.push_back(fmt::format("{} {}", mField.Steps() - stepsAgo, what));
  }
  // An event reaches its parent one step after the action has sent it.
  void HandleActionEvent(ActionEvent& event) override {
    if (event.Is<UEAttackAnimationEnd>()) Note("swung", 1);
    if (event.Is<UEAttackTargetDestroy>()) Note("destroyed", 1);
    if (event.Is<UEAttackTargetLost>()) Note("lost", 1);
    // Setting the flag ends the loop in TimelineOf. It is set after the note, which would
    // otherwise be dropped.
    if (!event.Is<UEActionComplete>()) return;
    Note("done", 1);
    isDone = true;
  }
  void On(const cue::Clip& clip) override {
    if (clip.object == &mUnit) Note((clip.queued ? "then " : "") + std::string(clip.name));
  }
  void On(const cue::PauseClip& pause) override {
    if (pause.object == &mUnit) Note(pause.paused ? "pause" : "go on");
  }
  void On(const cue::Effect& effect) override {
    // Effects that follow something or are attached to another object are left out. Those attached
    // to the boss or to nothing are kept.
    if (!effect.follow && (!effect.attachTo || effect.attachTo == &mUnit)) Note(fmt::format("effect {}", effect.rid));
  }
  void On(const cue::Sound& sound) override {
    if (sound.rid != 0) Note(fmt::format("sound {}", sound.rid));
  }
  void On(const cue::Camera&) override { Note("punch"); }
  void On(const cue::Text& text) override { Note(fmt::format("text {}", text.rid)); }
  void On(const cue::CastStrip& strip) override {
    // A strip is noted only when it is completely filled, which keeps its gradual growth out of
    // the text.
    if (strip.share == 1) Note(fmt::format("caption {} full", strip.caption));
  }
  void On(const cue::EndCastStrip&) override { Note("strip gone"); }
  void On(const cue::Projectile& shot) override {
    if (shot.moment == cue::Flight::Launch) Note("throw");
  }

  BossField& mField;
  // Kept in order of arrival, so the text also fixes the order of things within one step, such as
  // sound before punch before hit.
  std::vector<std::string> mNotes;
};

using SkillMaker = UnitAction* (*)(BossField&, UnitAction*);
template <class Skill>
UnitAction* Unaimed(BossField& field, UnitAction* parent) {
  return Make<Skill>(field.boss, parent);
}
template <class Skill>
UnitAction* AtHerosPlace(BossField& field, UnitAction* parent) {
  // The place is read when the skill is made, so the skill gets a position and not the hero.
  return Make<Skill>(field.boss, field.hero.MapPos(), parent);
}
UnitAction* SnowBallAtFarHero(BossField& field, UnitAction* parent) {
  // The ball is meant for a second hero, whose hits are not noted, so this timeline has a throw
  // but no hit.
  return Make<IceBearSkillSnowBallAction>(field.boss, field.AddToughHero({150, 48}), parent);
}
UnitAction* ChargeAtHero(BossField& field, UnitAction* parent) {
  field.hero.SetMapPos({96, 48});
  field.hero.ActiveAbnormalStateType = EUnitAbnormalStateKind::None;
  return Make<DesertWolfSkillChargeAction>(field.boss, *field.hero.Group, parent);
}
UnitAction* WeakForTenSeconds(BossField& field, UnitAction* parent) {
  return Make<DragonWeakAction>(field.boss, 10, parent);
}
UnitAction* FirstStrikeOfAstaroth(BossField& field, UnitAction* parent) {
  // Of the two damage frames only 12 shows up in the expected timeline. The interval of 3 seconds
  // gives its length, 75 steps of 0.04.
  field.boss.AttackAnimationDamageFrame = {12, 14};
  field.boss.BaseAttackSpeed = 3;
  return Make<AstarothAttackNormalAttackAction>(field.boss, 0, parent);
}

// Holds the boss for exactly one step.
void Jolt(BossField& field) { field.boss.AddAbnormalState(Make<SBUnitStateStun>(field.boss, 0)); }

// Each call builds a fresh field, so no skill sees the leftovers of another. With the default of
// -1 the step count never matches and no stun is given.
std::string TimelineOf(int bossRid, SkillMaker make, int joltAfter = -1) {
  BossField field(bossRid);
  field.hero.ActiveAbnormalStateType = EUnitAbnormalStateKind::None;  // the hero's stun would show an effect of its own
  Chronicle& chronicle = *Make<Chronicle>(field);
  chronicle.ChangeAction(make(field, &chronicle));
  // A skill that never completes stops at 300 steps, and its text then lacks the closing "done"
  // that the tables expect.
  while (!chronicle.isDone && field.Steps() < 300) {
    // The stun is added between two steps: with joltAfter at 5, five steps are over and the sixth
    // is the one lost.
    if (field.Steps() == joltAfter) Jolt(field);
    field.Step();
  }
  return chronicle.Text();
}

// The number before "done" is the step in which the skill reported its end, and its parent can
// react one step later. In the dragon's breath the hits come every 5 steps from 25 to 65, which
// makes nine.
TEST(BossTimeline, OfEverySkill) {
  const struct {
    int boss;
    SkillMaker skill;
    const char* timeline;
  } cases[] = {
      {BOSS_DRAGON, AtHerosPlace<DragonJumpAttackAction>,
       "0 StartJump, 28 EndJump, 30 sound 66, 30 punch, 30 hit, 32 effect 10007, 55 done"},
      {BOSS_DRAGON, Unaimed<DragonTailKickAction>,
       "0 Skill, 10 effect 10022, 10 effect 10023, 10 punch, 10 hit, 39 done"},
      {BOSS_DRAGON, Unaimed<DragonSkillAttackAction>,
       "0 Roar, 20 sound 67, 22 effect 10024, 25 hit, 30 hit, 35 hit, 40 hit, 45 hit, 50 hit, 55 hit, 60 hit, 65 hit, "
       "67 done"},
      // 250 steps are a little less than 10 seconds.
      {BOSS_DRAGON, WeakForTenSeconds, "0 StartWeak, 0 then Weak, 0 effect 10115, 0 text 7, 251 EndWeak, 251 done"},
      {BOSS_ASTAROTH, FirstStrikeOfAstaroth, "0 Attack1, 12 punch, 12 effect 10055, 12 hit, 75 done"},
      {BOSS_ASTAROTH, Unaimed<AstarothAttackSkillAttackAction>,
       "0 Skill, 2 pause, 2 effect 10004, 17 go on, 30 punch, 30 effect 10055, 54 punch, 54 effect 10055, 93 punch, "
       "93 effect 10056, 107 punch, 107 effect 10056, 129 done"},
      {BOSS_ICE_BEAR, AtHerosPlace<IceBearSkillJumpAction>,
       "0 Jump, 23 effect 10129, 26 sound 66, 26 punch, 26 hit, 62 done"},
      {BOSS_ICE_BEAR, Unaimed<IceBearSkillShakeAction>,
       "0 SkillEarthQuake, 24 punch, 24 effect 10135, 24 hit, 53 done"},
      {BOSS_ICE_BEAR, Unaimed<IceBearSkillRoarAction>,
       "0 Idle, 0 effect 10141, 55 SkillRoar, 75 effect 10132, 75 text 8, 75 caption 10100 full, 76 strip gone, "
       "103 done"},
      {BOSS_ICE_BEAR, SnowBallAtFarHero, "0 SkillIceBallAttack, 16 throw, 44 done"},
      {BOSS_ICE_BEAR_SON, AtHerosPlace<IceBearSkillJumpAction>,
       "0 Jump, 23 effect 10136, 26 sound 66, 26 punch, 26 hit, 62 done"},
      {BOSS_ICE_BEAR_SON, Unaimed<IceBearSkillShakeAction>,
       "0 SkillEarthQuake, 24 punch, 24 effect 10140, 24 hit, 53 done"},
      {BOSS_ICE_BEAR_SON, Unaimed<IceBearSkillCureAction>,
       "0 Idle, 0 effect 10139, 57 SkillHealing, 75 effect 10133, 75 caption 10101 full, 76 strip gone, 105 done"},
      {BOSS_DESERT_WOLF, ChargeAtHero, "0 Dash, 0 effect 10148, 15 AttackFollowDash, 45 hit, 65 done"},
      {BOSS_DESERT_WOLF, Unaimed<DesertWolfSkillSandStormAction>, "0 SkillSandStorm, 33 effect 10151, 33 hit, 60 done"},
      {BOSS_DESERT_WOLF, Unaimed<DesertWolfSkillSandShadowStrikeAction>,
       "0 Idle, 0 effect 10146, 10 SkillSandAttack, 36 effect 10147, 36 hit, 36 caption 10102 full, "
       "37 strip gone, 105 done"},
      {BOSS_MINOTAUR, AtHerosPlace<MinotaurSkillJumpAction>,
       "0 Jump, 26 sound 66, 26 punch, 26 hit, 26 effect 10154, 60 done"},
      {BOSS_MINOTAUR, Unaimed<MinotaurSkillPrairieFireAction>,
       "0 Idle, 0 effect 10155, 1 SkillBlaze, 41 effect 10156, 41 hit, 41 caption 10103 full, 42 strip gone, "
       "76 done"},
      {BOSS_MINOTAUR, Unaimed<MinotaurSkillMagicFireAction>, "0 SkillMagicFire, 27 effect 10157, 61 done"},
  };
  for (const auto& [boss, skill, timeline] : cases) EXPECT_EQ(TimelineOf(boss, skill), timeline);
}

// The jolt takes step 6, at whose end the boss recovers.
TEST(BossTimeline, AStunBreaksEverySkillButTheChargeAndTheDragons) {
  const struct {
    int boss;
    SkillMaker skill;
    // The leading space belongs to the check: without it, "6 done" would also accept an end at
    // step 16 or 66.
    const char* ending;
    bool strikes;
  } cases[] = {
      {BOSS_ICE_BEAR, AtHerosPlace<IceBearSkillJumpAction>, " 6 done", false},
      {BOSS_ICE_BEAR, Unaimed<IceBearSkillRoarAction>, " 6 done", false},
      {BOSS_ICE_BEAR, Unaimed<IceBearSkillShakeAction>, " 7 done", false},
      {BOSS_ICE_BEAR, SnowBallAtFarHero, " 7 done", false},
      {BOSS_ICE_BEAR_SON, Unaimed<IceBearSkillCureAction>, " 6 done", false},
      {BOSS_DESERT_WOLF, Unaimed<DesertWolfSkillSandShadowStrikeAction>, " 6 done", false},
      {BOSS_DESERT_WOLF, Unaimed<DesertWolfSkillSandStormAction>, " 7 done", false},
      {BOSS_DESERT_WOLF, ChargeAtHero, " 46 hit, 66 done", true},
      {BOSS_MINOTAUR, AtHerosPlace<MinotaurSkillJumpAction>, " 6 done", false},
      {BOSS_MINOTAUR, Unaimed<MinotaurSkillPrairieFireAction>, " 6 done", false},
      {BOSS_MINOTAUR, Unaimed<MinotaurSkillMagicFireAction>, " 7 done", false},
      {BOSS_DRAGON, Unaimed<DragonTailKickAction>, " 10 hit, 39 done", true},
  };
  for (const auto& [boss, skill, ending, strikes] : cases) {
    const std::string timeline = TimelineOf(boss, skill, 5);
    EXPECT_THAT(timeline, testing::EndsWith(ending));
    EXPECT_EQ(timeline.find("hit") != std::string::npos, strikes) << timeline;
  }
  // The strip goes at step 5 and not 6, so adding the stun removes it at once, before the next
  // step runs.
  EXPECT_THAT(TimelineOf(BOSS_ICE_BEAR, Unaimed<IceBearSkillRoarAction>, 5), testing::HasSubstr("5 strip gone"));
  // This stun takes step 24, the very one in which the shake would strike. The end follows one
  // step later, as it does for the early stun.
  EXPECT_THAT(TimelineOf(BOSS_ICE_BEAR, Unaimed<IceBearSkillShakeAction>, 23), testing::EndsWith("Idle, 25 done"));
}

// An interval of 1 second is 25 steps, too short for 30 frames, so the animation is squeezed: 15 *
// 25 / 30 is 12.5, and the hit comes at 12. In 50 steps 20 frames fit unchanged, with the hit at
// 10 and Idle from 20 until the next swing. With hit frame 0 neither a hit nor Idle is expected.
TEST(BossTimeline, OfSwings) {
  const struct {
    FInt interval;
    int hitFrame, frames;
    void (*afterFiveSteps)(BossField&);
    const char* timeline;
  } cases[] = {
      {1, 15, 30, nullptr, "1 Attack1, 12 hit, 25 swung, 26 Attack1, 37 hit, 50 swung, 51 Attack1"},
      {2, 10, 20, nullptr, "1 Attack1, 10 hit, 20 Idle, 50 swung, 51 Attack1"},
      {2, 0, 40, nullptr, "1 Attack1, 50 swung, 51 Attack1"},
      // The target moves away, or the next hit kills it. The swing under way still hits. One more swing follows unless
      // the parent action reacts, and then none.
      {1, 15, 30, [](BossField& field) { field.hero.SetMapPos({120, 48}); },
       "1 Attack1, 12 hit, 25 swung, 25 lost, 26 Attack1, 37 hit, 50 swung, 50 lost"},
      {1, 15, 30, [](BossField& field) { SetHitPoints(field.hero, 1); },
       "1 Attack1, 12 hit, 25 swung, 25 destroyed, 26 Attack1, 50 swung, 50 destroyed"},
  };
  for (const auto& [interval, hitFrame, frames, afterFiveSteps, timeline] : cases) {
    BossField field(BOSS_DRAGON);
    field.boss.BaseAttackSpeed = interval;
    field.boss.AttackAnimationDamageFrame = {hitFrame};
    field.boss.TotalAttackAnimationFrame = {frames};
    Chronicle& chronicle = *Make<Chronicle>(field);
    // Chronicle notes a lost or destroyed target but does not react to it, which is why one more
    // swing follows in the last two cases.
    chronicle.ChangeAction(Make<BossNormalAttackAction>(field.boss, field.hero, &chronicle));
    field.Step(5);
    if (afterFiveSteps) afterFiveSteps(field);
    // Together with the first five this makes 55 steps, enough for two whole swings of 25 steps
    // and the start of a third at 51.
    field.Step(50);
    EXPECT_EQ(
        std::regex_replace(chronicle.Text(), std::regex(R"(\d+ (sound|effect) \d+, |, \d+ (sound|effect) \d+$)"), ""),
        timeline);
  }
}

}  // namespace
}  // namespace battle
