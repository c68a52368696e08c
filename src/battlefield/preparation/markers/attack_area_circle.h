// A soft ring on the ground that shows how far a group shoots. It is brightest towards -X, where the enemy stands.
#pragma once
#include "engine/draw/mesh.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace battlefield {

class RangedUnitsAttackAreaCircle : public engine::Component {
 public:
  float FIELD(cutoff, 30);  // degrees on either side of +X in which nothing is seen

  void BuildMesh(float radius);
  void Forward();                // grows and fades in
  void Reverse(bool animation);  // shrinks, fades out and hides the object

 private:
  void Init();

  engine::Tween mGrow, mFade;
};

}  // namespace battlefield
