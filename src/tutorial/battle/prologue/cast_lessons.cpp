/*
 * Teaches the player to cast a hero's skill by tapping him, and gives a hint when a skill is
 * ready. In BattleActionWaitPlayerCastSkill, Enter sets the skill's price and takes over the
 * field's taps, a countdown pauses the AI, a tap on the hero casts, and Exit restores the locks.
 * Its subclasses decide through OnStopGame and OnStep what is said and when mCanCastSkill lets the
 * tap count. The hint stands apart: it listens to casts until the battle ends.
 */
#include "tutorial/battle/prologue/cast_lessons.h"

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/units/hero.h"
#include "battlefield/bars/hero_marks.h"
#include "battlefield/figures/vis_unit.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "core/time_clock.h"
#include "data/tables/Heroes.h"
#include "data/tables/Skill.h"
#include "data/tables/TutorialText.h"
#include "engine/draw/camera.h"
#include "engine/draw/collider.h"

namespace tutorial {

using battle::BattleRun;
using battle::Hero;
using battlefield::BattleManager;
using engine::Vec2;

namespace {

// Replaces the battle's input handler: the camera stands still, and taps go to the lesson.
class LessonTaps : public ui::IInputOperatorHandler {
 public:
  explicit LessonTaps(engine::Callback<Vec2> onTap) : mOnTap(std::move(onTap)) {}
  void OnClick(int, Vec2 screenPos, int) override { mOnTap(screenPos); }

 private:
  engine::Callback<Vec2> mOnTap;
};

// As in every fight, a tap on his badge counts, and here one on the hero also if other figures cover him.
bool IsHeroUnder(Vec2 screenPos, const Hero& hero) {
  const auto* marks = battlefield::HeroMarks::Find();
  if (marks && marks->HeroAt(screenPos) == &hero) return true;
  const battlefield::VisUnit* view = battlefield::VisUnit::Of(&hero);
  // Looks at all colliders on the ray, not only the nearest, and climbs from each to its figure. A
  // hero without a figure can be hit by his badge alone.
  return std::ranges::any_of(engine::CastAll(engine::Camera::Main()->RayThrough(screenPos)), [&](const auto& hit) {
    return view && hit.collider->GetObject().template GetAbove<battlefield::VisUnit>() == view;
  });
}

}  // namespace

void BattleActionWaitPlayerCastSkill::Enter() {
  Hero* hero = LivingPlayerHero(mHeroRId);
  if (!hero) return Finish();
  // The table's price holds only during this step: Exit sets UnpayableSkillCost again.
  hero->SkillPointCost = data::SkillCsvData::Mana(data::HeroesCsvData::Skill(mHeroRId));
  ui::PlayerInputHandler::Instance().handler =
      std::make_shared<LessonTaps>(engine::Callback<Vec2>(this, &BattleActionWaitPlayerCastSkill::OnClickHandler));
  // A countdown of 0 must be handled here, because Update decrements before it compares and would
  // miss it. With 1, the first Update stops the game.
  if (mToStopGame == 0) StopGame(*hero);
}

void BattleActionWaitPlayerCastSkill::Update() {
  if (IsFinish()) return;
  const Hero* hero = LivingPlayerHero(mHeroRId);
  if (!hero || BattleRun::Outcome() != battle::EBattleOutcome::None) {
    // Without the hero, or once the battle is decided, no tap could end the lesson, so it clears
    // the guide and ends here.
    mGuide->Clear();
    return Finish();
  }
  OnStep(*hero);
  if (--mToStopGame == 0) StopGame(*hero);
}

void BattleActionWaitPlayerCastSkill::StopGame(const Hero& hero) {
  OnStopGame(hero);
  mGuide->Focus(mGuide->SpotOf(hero));
  BattleManager::Instance().PauseGameAi();
}

void BattleActionWaitPlayerCastSkill::OnClickHandler(Vec2 screenPos) {
  Hero* hero = LivingPlayerHero(mHeroRId);
  if (IsFinish() || !mCanCastSkill || !hero || !IsHeroUnder(screenPos, *hero)) return;
  // Finished before the cast, so that a further tap is refused by IsFinish() above.
  Finish();
  BattleRun::CastSkill(*hero);
  OnCastSkill();
}

void BattleActionWaitPlayerCastSkill::Exit() {
  mGuide->HideHand();
  mGuide->Unfocus();
  CatchAllTaps(false);
  SetFieldInput(ui::EInputOperatorHandlerKind::None);
  // This also runs if the AI was never paused, as when the hero falls before the countdown ends.
  BattleManager::Instance().UnPauseGameAi();
  if (Hero* hero = LivingPlayerHero(mHeroRId)) hero->SkillPointCost = UnpayableSkillCost;
}

std::vector<Vec2> BattleActionWaitPlayerCastSkill::WantedOnField() const {
  const Hero* hero = LivingPlayerHero(mHeroRId);
  if (IsFinish() || !mCanCastSkill || !hero || !mGuide->hand->Running()) return {};
  const engine::Vec3 chest{hero->MapPos().X.ToFloat(), 2.5f, hero->MapPos().Y.ToFloat()};
  return {Vec2(engine::Camera::Main()->WorldToScreen(chest))};
}

void BattleActionWaitPlayerCastSkillPhase1::OnStopGame(const Hero& hero) {
  using Self = BattleActionWaitPlayerCastSkillPhase1;
  CatchAllTaps(true);
  mGuide->ShowArrow(mGuide->SpotOf(hero), 0);
  mGuide->ShowDialog(data::ERId::TUTORIAL_DIALOG_1, {this, &Self::OnLineStart}, {}, {});
}

void BattleActionWaitPlayerCastSkillPhase1::OnLineStart(int index) {
  if (index == 1) PointAtSkillPoints();
  if (index == 2) AskForTap();
}

void BattleActionWaitPlayerCastSkillPhase1::PointAtSkillPoints() {
  const auto& hud = *battlefield::BattleGUIManager::Instance().battleHud;
  mGuide->ShowArrow(*hud.manaTimeline, 180);
  mGuide->Focus(*hud.manaTimeline);
}

void BattleActionWaitPlayerCastSkillPhase1::AskForTap() {
  const Hero* hero = LivingPlayerHero(mHeroRId);
  if (!hero) return;
  CatchAllTaps(false);
  mGuide->HideArrow();
  mGuide->ShowHand(mGuide->SpotOf(*hero));
  mGuide->Focus(mGuide->SpotOf(*hero));
  mCanCastSkill = true;
}

BattleActionWaitPlayerCastSkillAgain::BattleActionWaitPlayerCastSkillAgain(Plan plan, TutorialBattleGuide& guide,
                                                                           Condition isToStart)
    : BattleActionWaitPlayerCastSkill(plan.heroRId, plan.waitTickToStopGame, guide, std::move(isToStart)),
      mDialogId(plan.dialogId),
      mToCanCast(plan.canCastSkillTick),
      mToShowHand(plan.showHandTick) {}

void BattleActionWaitPlayerCastSkillAgain::OnStep(const Hero& hero) {
  if (mToCanCast.Tick()) mCanCastSkill = true;
  if (mToShowHand.Tick()) mGuide->ShowHand(mGuide->SpotOf(hero));
  mGuide->UpdateHandPosition(hero);
}

void BattleActionWaitPlayerCastSkillAgain::OnStopGame(const Hero&) {
  constexpr int ReadingSteps = 20;
  mGuide->ShowDialog(mDialogId);
  // Takes the cast back even if it was allowed already: allowed at step 10 and stopped at step 30,
  // it is allowed again 20 steps later, at step 50.
  mCanCastSkill = false;
  mToCanCast = ReadingSteps;
}

BattleActionPreparationCastSkillHint::~BattleActionPreparationCastSkillHint() {
  // The event outlives the step, so a listener left behind would call a destroyed object.
  BattleRun::OnPlayerCastSkill.Remove(this);
}

void BattleActionPreparationCastSkillHint::Enter() {
  BattleRun::OnPlayerCastSkill.Listen(this, [this](battle::Unit&) { OnPlayerCastSkillHandler(); });
}

void BattleActionPreparationCastSkillHint::OnPlayerCastSkillHandler() {
  // Only a cast while the hint is shown closes it, one second later. The count starts anew, so the
  // next hint cannot come before this one is gone.
  if (!std::exchange(mIsShowDialog, false)) return;
  mToHideDialog = core::TimeClock::Framerate;
  mTicksSinceLastCastSkill = 0;
}

void BattleActionPreparationCastSkillHint::Update() {
  constexpr int QuietSeconds = 6;
  if (mToHideDialog.Tick()) mGuide->NextDialog();
  // With 25 steps a second the count has to pass 150. From then on each step looks for a hero who
  // can cast, until one is found.
  if (++mTicksSinceLastCastSkill <= QuietSeconds * core::TimeClock::Framerate || mIsShowDialog) return;
  mIsShowDialog = std::ranges::any_of(battle::BattleObjectManager::FindHero(battle::Side::Player),
                                      [](const Hero* hero) { return BattleRun::CanCastSkill(*hero); });
  if (mIsShowDialog) mGuide->ShowDialog(data::ERId::TUTORIAL_DIALOG_12);
}

void BattleActionPreparationCastSkillHint::Exit() { mGuide->NextDialog(); }

// Finish() plays no part here: the step lasts until the battle has ended.
bool BattleActionPreparationCastSkillHint::IsFinish() const {
  return battle::BattleData::BattleState == battle::EBattleState::EndBattle;
}

}  // namespace tutorial
