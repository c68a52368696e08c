// How a value gets from its start to its end: a named ease, or a curve drawn by hand.
#pragma once
#include <boost/describe/enum.hpp>
#include <memory>
#include <vector>

namespace engine {

enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
  InExpo,
  OutExpo,
  InOutExpo
};
BOOST_DESCRIBE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
                    InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InBack, OutBack, InOutBack, InElastic,
                    OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce, InExpo, OutExpo, InOutExpo)

// Keys in order of time; a smooth line through them with the given slopes. Before the first and after the last
// key it stays level.
struct CurveKey {
  float time = 0, value = 0;
  float slopeIn = 0, slopeOut = 0;
};

class Easing {
 public:
  Easing(Ease ease = Ease::Linear) : mEase(ease) {}
  explicit Easing(std::vector<CurveKey> curve)
      : mCurve(std::make_shared<const std::vector<CurveKey>>(std::move(curve))) {}

  // 0 to 1 in, 0 to 1 out; back, elastic and curves may leave that range on the way.
  float At(float share) const;

 private:
  Ease mEase = Ease::Linear;
  std::shared_ptr<const std::vector<CurveKey>> mCurve;
};

}  // namespace engine
