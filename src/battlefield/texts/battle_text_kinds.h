// How battle texts enter, move and fade. Their templates give the numbers; times are seconds.
#pragma once
#include "battlefield/texts/battle_text.h"
#include "engine/draw/sprite2d.h"

namespace battlefield {

// A text that grows.
class BattleTextScale : public BattleText {
 public:
  float FIELD(startScale), FIELD(toScale, 1.f), FIELD(scaleDelay), FIELD(scaleDuration, 0.5f);
  engine::Easing FIELD(scaleCurve);

 protected:
  void OnStart() override { scale = startScale; }
  engine::Tween StartTweenInner() override;
  virtual void Animate(engine::Sequence& sequence);
};

// A text that grows and fades: the total damage of a cast.
class BattleTextTotalDamage : public BattleTextScale {
 public:
  float FIELD(startAlpha, 1.f), FIELD(toAlpha), FIELD(alphaDelay), FIELD(alphaDuration);
  engine::Easing FIELD(alphaCurve);

 protected:
  void OnStart() override;
  void Animate(engine::Sequence& sequence) override;
};

// A text that grows, fades and drifts.
class BattleTextColorMoveScale : public BattleTextTotalDamage {
 public:
  engine::Vec3 FIELD(toLocalMove);
  float FIELD(moveDelay), FIELD(moveDuration);
  engine::Easing FIELD(moveCurve);

 protected:
  void Animate(engine::Sequence& sequence) override;
  float mAnimationDirection = 1;  // the sign of the drift
};

// A text that grows, fades, and hops to a random side, tipping over as it goes.
class BattleTextHeroNormalHit : public BattleTextTotalDamage {
 public:
  float FIELD(toY), FIELD(xzDistance), FIELD(moveDelay), FIELD(moveDuration);
  engine::Easing FIELD(yMoveCurve), FIELD(xzMoveCurve), FIELD(rotateCurve);
  float FIELD(startRotate), FIELD(toRotateSmall), FIELD(toRotateBig), FIELD(rotateDelay), FIELD(rotateDuration);

 protected:
  void OnStart() override;
  void Animate(engine::Sequence& sequence) override;
};

// The running total of a skill that hits many times. It counts up, and stays until it is killed.
class BattleTextIncrementalTotalDamage : public BattleTextTotalDamage {
 public:
  void Init(const BattleTextData& data, float startDelay) override;
  void AddDamage(int addDamage);
  void Kill(float delay);

 protected:
  engine::Tween StartTweenInner() override;

 private:
  void Count(float seconds, float delay);

  int mNum = 0;     // the number shown now
  int mDamage = 0;  // the number to count up to
  bool mFadeInTweenComplete = false;
  engine::Tween mNumTween, mScaleTween;
};

// One change of a kinetic text.
struct TextMotion {
  enum class Of { Scale, Alpha, Roll, Rise };  // a rise counts from where the text is, in world units
  Of of = Of::Scale;
  std::optional<float> from;
  float to = 0;
  float at = 0, seconds = 0;
  engine::Easing curve;
};
BOOST_DESCRIBE_ENUM(TextMotion::Of, Scale, Alpha, Roll, Rise)
RECORD(TextMotion, (of, from, to, at, seconds, curve))

// A text whose template describes its whole animation.
class BattleTextKinetic : public BattleText {
 public:
  std::vector<TextMotion> FIELD(motions);
  OPTIONAL_PART(engine::TextMesh, label);
  std::string FIELD(labelKey);  // of the text table

  void Init(const BattleTextData& data, float startDelay) override;

 protected:
  engine::Tween StartTweenInner() override;
};

// The four kinds below name attributes, each with an arrow that points up for a number above 0 and down for one below.
// Their Init() throws for an attribute without a name, after the text has started.

// The text drifts in the direction of its first arrow.
class BattleTextBuff : public BattleTextColorMoveScale {
 public:
  PART(engine::TextMesh, label);
  PART(engine::Sprite2D, arrow);
  void Init(const BattleTextData& data, float startDelay) override;
};

class BattleTextBuff2 : public BattleTextBuff {
 public:
  PART(engine::TextMesh, label2);
  PART(engine::Sprite2D, arrow2);
  void Init(const BattleTextData& data, float startDelay) override;
};

class BattleTextKineticBuff : public BattleTextKinetic {
 public:
  PART(engine::Sprite2D, arrow);
  void Init(const BattleTextData& data, float startDelay) override;
};

class BattleTextKineticBuff2 : public BattleTextKineticBuff {
 public:
  PART(engine::TextMesh, label2);
  PART(engine::Sprite2D, arrow2);
  void Init(const BattleTextData& data, float startDelay) override;
};

}  // namespace battlefield
