#pragma once
#include <string_view>

#include "battle/presentation.h"
#include "battle/skills/base_skill.h"
#include "battle/states/state_kinds.h"

namespace battle {

// The base of the skills that leave modifiers or states on units. All last for the seconds of the setting
// `durationKey`.
class LastingSkill : public BaseSkill {
 public:
  LastingSkill(int rid, Unit& caller, std::string_view durationKey = "DurationSecond")
      : BaseSkill(rid, caller), mDuration(Config.Count(durationKey)) {}

 protected:
  void AddPercentage(Unit& unit, EAttributeType type, FInt share) const;  // 0.2 adds a fifth
  void AddConstant(Unit& unit, EAttributeType type, FInt amount) const;
  void AddState(Unit& unit, EUnitStateModiferType type, FInt param = 0);

  // The battle text that names one or two changed attributes.
  enum class Change { Buff, Debuff };
  struct ChangeText {
    cue::TextValue first;
    cue::TextValue second;
    FVector2 mapPos;
    FInt height = 10;
    float delay = 0.2f;
  };
  static void ShowChange(Change change, const ChangeText& text);
  static cue::TextValue Percent(EAttributeType type, int number) { return {number, static_cast<int>(type), true}; }
  static cue::TextValue Points(EAttributeType type, int number) { return {number, static_cast<int>(type), false}; }

  static FInt Share(int percent) { return FInt(percent) / 100; }

  const FInt mDuration;
};

}  // namespace battle
