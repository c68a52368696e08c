// Celebrates an upgrade or evolve of equipment, a hero's promotion, or a new stage of a skill tree. After Show(), call
// one of its four Set...() at once. After 1.5 s a tap leads to the second page, if there is one, or closes the view.
//
// If a second page was shown, the view closes without its closing tween, so `afterCloseTween` is not raised. After an
// evolve or a promotion, wait for `afterClose` instead.
#pragma once
#include "engine/widgets/layout.h"
#include "features/heroes/results/break_panels.h"
#include "ui/view.h"

namespace features {

class ViewEquipmentEvolveOrUpgradeSuccessResult : public ui::View {
 public:
  enum class Kind { Evolve, Upgrade, Break, Skill, Master, SkillTree };
  using Pieces = state::HeroData::Equipments;
  using OldAttributes = std::vector<state::EquipmentData::Attributes>;

  PART(engine::Object, firstPage, secondPage, secondSlot, hint);
  PART(engine::Grid, slots);
  PART(engine::Label, oneTitle, twoTitle);
  PART(engine::Sprite, oneRect, oneArrow, twoRect, twoArrow);
  PART(engine::Button, cacheButton);  // the whole screen
  engine::Template FIELD(equipmentPanel), FIELD(masterPanel), FIELD(breakPanel), FIELD(skillPanel);
  engine::Template FIELD(passivePanel), FIELD(troopPanel);
  engine::Template FIELD(slot);  // holds one panel of the first page, and brings it in

  // `data` has the pieces after the step; the other lists have the old values in the same order.
  void SetEquipmentUpgradeSuccess(const Pieces& data, const OldAttributes& oldAttrs, const std::vector<int>& oldLevels);
  void SetEquipmentEvolveSuccess(const Pieces& data, const OldAttributes& oldAttrs, const std::vector<int>& oldLevels,
                                 int master, int oldMaster, int heroType);
  // A promotion; `passiveSkillId` is 0 when it has unlocked none.
  void SetInfo(const state::HeroData& newHeroData, const AttributeValues& oldHeroData,
               const state::CharacterData& newCharaData, const AttributeValues& oldCharaData, int passiveSkillId);
  void SetUnitEvolveInfo(int character1, const AttributeValues& gains1, int character2, const AttributeValues& gains2);

  Kind GetKind() const { return mKind; }

  // For tutorials: what the two taps do after a promotion with a new passive skill.
  void SetPassiveSkill();
  void PlayPassiveSkillFadeOutTween();

  void OnClose() override { mStep.Stop(); }

 private:
  using Step = void (ViewEquipmentEvolveOrUpgradeSuccessResult::*)();

  void OpenFirstPage(Kind kind, Step onTap);
  void AddPieces(Kind kind, const Pieces& data, const OldAttributes& oldAttrs, const std::vector<int>& oldLevels);
  template <class Panel>
  Panel& Add(const engine::Template& panel);
  void ShowTitle(Kind kind, engine::Label& title, engine::Sprite& rect, engine::Sprite& arrow);
  void SetMasterPower();
  void FadeOutSecondPage();
  void Begin(engine::Routine<> step);
  engine::Routine<> WaitForTap(Step onTap);
  engine::Routine<> TurnPage(Kind kind);
  engine::Routine<> Leave();

  Kind mKind = Kind::Evolve;
  int mPassiveSkillId = 0, mMasterPowerId = 0, mMasterPowerLevel = 0, mOldMasterPowerLevel = 0;
  engine::RoutineRef mStep;  // only one runs, so a tutorial's call replaces a tap
};

}  // namespace features
