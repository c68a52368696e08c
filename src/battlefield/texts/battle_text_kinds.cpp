/*
 * Builds the tweens of each kind of text and fills in its words. In the scaling family,
 * StartTweenInner() makes one sequence and each class adds its tweens to it in Animate(), after
 * those of its base. A kinetic text builds its sequence from the motions in its template instead.
 * When the sequence ends the text removes itself, except for the running total, which waits for
 * Kill(). The kinds with arrows write their labels after the base Init() and so measure the text
 * again.
 */
#include "battlefield/texts/battle_text_kinds.h"

#include "battle/states/state_kinds.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_battle.h"
#include "engine/base/random.h"

COMPONENT(battlefield::BattleTextScale, battlefield::BattleText)
COMPONENT(battlefield::BattleTextTotalDamage, battlefield::BattleTextScale)
COMPONENT(battlefield::BattleTextColorMoveScale, battlefield::BattleTextTotalDamage)
COMPONENT(battlefield::BattleTextHeroNormalHit, battlefield::BattleTextTotalDamage)
COMPONENT(battlefield::BattleTextIncrementalTotalDamage, battlefield::BattleTextTotalDamage)
COMPONENT(battlefield::BattleTextKinetic, battlefield::BattleText)
COMPONENT(battlefield::BattleTextBuff, battlefield::BattleTextColorMoveScale)
COMPONENT(battlefield::BattleTextBuff2, battlefield::BattleTextBuff)
COMPONENT(battlefield::BattleTextKineticBuff, battlefield::BattleTextKinetic)
COMPONENT(battlefield::BattleTextKineticBuff2, battlefield::BattleTextKineticBuff)

namespace battlefield {

using engine::Ease;
using engine::Sequence;
using engine::Tween;

// Moves the text along one axis. Each axis has its own tween, so that they can run side by side.
static Tween DriftAlong(BattleText& text, int axis, float distance, float seconds) {
  const auto get = [axis](BattleText* moved) { return moved->position[axis]; };
  const auto set = [axis](BattleText* moved, float place) { moved->position[axis] = place; };
  // The distance counts from where the text is, so the random scatter given to its position is
  // kept.
  return TweenTo(&text, get, set, distance, seconds).Relative();
}

Tween BattleTextScale::StartTweenInner() {
  Sequence sequence(this);
  Animate(sequence);
  // The text goes when the last tween ends: with growth over at 0.5 s and a fade that ends at 1.2
  // s, it lives 1.2 s.
  return sequence.OnDone({this, &BattleTextScale::Remove});
}

void BattleTextScale::Animate(Sequence& sequence) {
  // Insert() takes a time from the start of the sequence, so the tweens of derived classes run
  // beside this one, not after it.
  sequence.Insert(scaleDelay, TweenTo(this, &BattleText::scale, toScale, scaleDuration).Eased(scaleCurve));
}

void BattleTextTotalDamage::OnStart() {
  BattleTextScale::OnStart();
  alpha = startAlpha;
}

void BattleTextTotalDamage::Animate(Sequence& sequence) {
  BattleTextScale::Animate(sequence);
  sequence.Insert(alphaDelay, TweenTo(this, &BattleText::alpha, toAlpha, alphaDuration).Eased(alphaCurve));
}

void BattleTextColorMoveScale::Animate(Sequence& sequence) {
  BattleTextTotalDamage::Animate(sequence);
  // A direction of -1 turns the whole drift round: (0, 2, 0) becomes (0, -2, 0).
  const engine::Vec3 drift = toLocalMove * mAnimationDirection;
  sequence.Insert(moveDelay, TweenTo(this, &BattleText::position, drift, moveDuration).Relative().Eased(moveCurve));
}

void BattleTextHeroNormalHit::OnStart() {
  BattleTextTotalDamage::OnStart();
  roll = startRotate;
}

void BattleTextHeroNormalHit::Animate(Sequence& sequence) {
  BattleTextTotalDamage::Animate(sequence);
  // The point's x and y become the drift along the world's x and z; the height has a tween of its
  // own because it follows another curve.
  const engine::Vec2 aside = engine::Random::InCircle() * xzDistance;
  const float tipped = engine::Random::Float(toRotateSmall, toRotateBig);
  sequence.Insert(moveDelay, DriftAlong(*this, 0, aside.x, moveDuration).Eased(xzMoveCurve));
  sequence.Insert(moveDelay, DriftAlong(*this, 1, toY, moveDuration).Eased(yMoveCurve));
  sequence.Insert(moveDelay, DriftAlong(*this, 2, aside.y, moveDuration).Eased(xzMoveCurve));
  sequence.Insert(rotateDelay, TweenTo(this, &BattleText::roll, tipped, rotateDuration).Eased(rotateCurve));
}

void BattleTextIncrementalTotalDamage::Init(const BattleTextData& data, float startDelay) {
  // Set before the base Init(), which may start the tween at once, and Count() reads this number.
  mDamage = data.first.number;
  BattleText::Init(data, startDelay);
}

Tween BattleTextIncrementalTotalDamage::StartTweenInner() {
  Sequence sequence(this);
  Animate(sequence);
  // From here on the growth no longer drives the scale, and AddDamage() may.
  After(scaleDelay + scaleDuration, {this, [this] { mFadeInTweenComplete = true; }});
  // The count takes less time than the growth: 0.2 s for a growth of 0.5 s.
  Count(scaleDuration / 2.5f, scaleDelay);
  return sequence;
}

void BattleTextIncrementalTotalDamage::Count(float seconds, float delay) {
  mNumTween.Kill();
  // It goes on from the number shown now, so a new target causes no jump. The old count is killed
  // first, or two tweens would write the same number.
  mNumTween = CountTo(this, mNum, mDamage, seconds, [this](int number) { ShowNumber(mNum = number); });
  mNumTween.Eased(Ease::Linear).Delay(delay);
}

void BattleTextIncrementalTotalDamage::AddDamage(int addDamage) {
  mDamage += addDamage;
  // During the growth a second tween would fight over the scale, so the pop waits. With toScale 1
  // the text jumps to 1.4 and settles back in 0.2 s.
  if (mFadeInTweenComplete) {
    mScaleTween.Kill();
    mScaleTween = TweenTo(this, &BattleText::scale, toScale, 0.2f).From(toScale * 1.4f).Eased(Ease::OutQuad);
  }
  // A hit during a count turns it towards the new total: at 300 of 500, a hit of 100 makes it run
  // from 300 to 600 in half a second.
  if (mNumTween.Playing())
    Count(0.5f, 0);
  else
    Count(scaleDuration / 2.5f, scaleDelay);
}

// The text shrinks and fades after the delay, and is removed when both are done. Until then the
// manager still finds it by its id, so damage can still be added.
void BattleTextIncrementalTotalDamage::Kill(float delay) {
  Sequence sequence(this);
  sequence.Insert(delay, TweenTo(this, &BattleText::scale, startScale, scaleDuration).Eased(Ease::OutQuad));
  sequence.Insert(delay, TweenTo(this, &BattleText::alpha, 0, alphaDuration).Eased(Ease::OutQuad));
  sequence.OnDone({this, &BattleTextIncrementalTotalDamage::Remove});
}

void BattleTextKinetic::Init(const BattleTextData& data, float startDelay) {
  // An unknown key leaves the label as the template has it. A template with a known key must have
  // a label. The words are set before the base Init() so that its measuring includes them.
  if (const data::Key* const key = data::LocalizationInfo.keys.Find(labelKey)) label->text = data::Loc::Str(key->id);
  BattleText::Init(data, startDelay);
}

Tween BattleTextKinetic::StartTweenInner() {
  // In the order of TextMotion::Of.
  static constexpr float BattleText::* Members[] = {&BattleText::scale, &BattleText::alpha, &BattleText::roll};
  Sequence sequence(this);
  for (const TextMotion& motion : motions) {
    // Rise is handled apart, as it moves one axis and is relative. This also keeps the index
    // within the three members.
    Tween tween = motion.of == TextMotion::Of::Rise
                      ? DriftAlong(*this, 1, motion.to, motion.seconds)
                      : TweenTo(this, Members[static_cast<size_t>(motion.of)], motion.to, motion.seconds);
    // Without `from`, the motion starts at the value the text has.
    if (motion.from) tween.From(*motion.from);
    sequence.Insert(motion.at, tween.Eased(motion.curve));
  }
  return sequence.OnDone({this, &BattleTextKinetic::Remove});
}

static int NameOfAttribute(int attribute) {
  using namespace data::ERId;
  using enum battle::EAttributeType;
  switch (static_cast<battle::EAttributeType>(attribute)) {
    case MoveSpeed:
      return LOC_BATTLE_TEXT_MOVE_SPEED;
    case Damage:
      return LOC_ATTRIBUTE_DAMAGE;
    case AttackSpeed:
      return LOC_BATTLE_TEXT_ATTACK_SPEED;
    case MadeDamage:
      return LOC_BATTLE_TEXT_DAMAGE_TAKEN;
    case Armor:
      return LOC_ATTRIBUTE_ARMOR;
    case MagicDef:
      return LOC_ATTRIBUTE_MAGICDEF;
    default:
      throw std::runtime_error("Can not handle parameter " + std::to_string(attribute));
  }
}

// The arrow is a child of its label.
static void ShowAttribute(const battle::cue::TextValue& value, engine::TextMesh& label, engine::Sprite2D& arrow) {
  arrow.Show(false);
  // Attribute 0 means there is nothing to name: the label keeps its words and the arrow stays
  // hidden.
  if (value.attribute == 0) return;
  label.text = data::Loc::Str(NameOfAttribute(value.attribute));
  arrow.Show(true);
  // Needs the new words, since the width depends on them. A label 80 wide at size 20 puts the
  // arrow 40 + 11 = 51 to the right of its middle.
  arrow.GetObject().SetPosition({label.Size().x / 2 + label.size * 0.55f, 0, 0});
  // A number of 0 leaves the arrow as it was.
  if (value.number != 0) arrow.mirrorY = value.number < 0;
}

void BattleTextBuff::Init(const BattleTextData& data, float startDelay) {
  // Must come before the base Init(), which may build the drift at once. The second attribute of a
  // derived kind has no say in the direction.
  if (data.first.number < 0) mAnimationDirection = -1;
  BattleText::Init(data, startDelay);
  ShowAttribute(data.first, *label, *arrow);
  Measure();
}

void BattleTextBuff2::Init(const BattleTextData& data, float startDelay) {
  BattleTextBuff::Init(data, startDelay);
  ShowAttribute(data.second, *label2, *arrow2);
  Measure();
}

void BattleTextKineticBuff::Init(const BattleTextData& data, float startDelay) {
  BattleTextKinetic::Init(data, startDelay);
  // The attribute's name replaces the words found by labelKey. The label is optional in the base,
  // but this kind needs one whenever it is given an attribute.
  ShowAttribute(data.first, *label, *arrow);
  Measure();
}

void BattleTextKineticBuff2::Init(const BattleTextData& data, float startDelay) {
  BattleTextKineticBuff::Init(data, startDelay);
  ShowAttribute(data.second, *label2, *arrow2);
  Measure();
}

}  // namespace battlefield
