// Crossed swords in the interface that stand for two seconds over the enemy at which a drawn path has ended.
#pragma once
#include "core/fvector.h"
#include "engine/scene/type.h"
#include "engine/widgets/play_tween.h"

namespace battlefield {

class WidgetAttackMark : public engine::Component {
 public:
  PART(engine::PlayTween, playTween);

  static void Display(core::FVector2 mapPos);  // makes one below the object tagged "AttackMarks", if there is one
  void Init(core::FVector2 mapPos);

  void LateUpdate() override;

 private:
  core::FVector2 mMapPos;
};

}  // namespace battlefield
