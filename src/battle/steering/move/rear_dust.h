#pragma once
#include <vector>

#include "battle/presentation.h"

namespace battle {

class UnitGroup;

// The dust behind the last rank of a moving group. The action that moves the group owns it.
class RearDust {
 public:
  void Raise(UnitGroup& group);
  void RaiseIfHeavy(UnitGroup& group);  // only for the kinds of troops that the Characters table names
  void Stop();

 private:
  std::vector<EffectId> mEffects;
};

}  // namespace battle
