// The battle against the Regent, which nobody wins: after his skill a cut-scene tells the rest, and the way leads home.
#include "app/loading/scene_loading.h"
#include "app/services/analytics.h"
#include "battle/bosses/boss.h"
#include "battle/bosses/kinds/astaroth.h"
#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battlefield/cutscenes/cutscene.h"
#include "battlefield/figures/vis_unit.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/tutorial/simple_actions.h"
#include "data/tables/BGM.h"
#include "data/tables/BossType.h"
#include "data/tables/Cutscene.h"
#include "data/tables/Tutorial.h"
#include "tutorial/battle/guided_battle.h"
#include "tutorial/battle/prologue/seven_lamps.h"
#include "tutorial/script/completion.h"
#include "ui/camera/camera_handler.h"
#include "ui/sound/bgm_manager.h"
#include "ui/widgets/screen_fade.h"

namespace tutorial {
namespace {

using namespace data::ERId;
using battlefield::BattleManager;

// Matches by boss type and leaves out the dead, so the result is empty once he has fallen. Callers
// look him up anew instead of keeping a pointer.
std::vector<battle::Boss*> LivingRegents() {
  std::vector<battle::Boss*> regents;
  for (battle::Unit* unit : battle::BattleObjectManager::FindUnit(battle::Side::Ai)) {
    auto* boss = dynamic_cast<battle::Boss*>(unit);
    if (boss && boss->BossType == BOSS_TYPE_ASTAROTH && !boss->IsDead()) regents.push_back(boss);
  }
  return regents;
}

// Looks at the action of the moment, so it has to be polled while he acts. Another kind of action,
// or none, makes the cast null, and with no living Regent the answer is false.
bool HasRegentCast() {
  return std::ranges::any_of(LivingRegents(), [](const battle::Boss* boss) {
    const auto* attack = dynamic_cast<const battle::AstarothAttackAction*>(boss->CurAction);
    return attack && attack->IsCastSkill();
  });
}

// Runs with the server's answer to the final report. The update comes first, because the account
// id below is read from the same GameData.
void ApplyPrologueEnd(const Completion::response& response, const Completion::request&) {
  state::GameData::Update(response, TUTORIAL_PROLOGUE_BOSS_BATTLE);
  app::AnalyticsMgr::MissionCompleted(app::AnalyticsMissionType::PrologueBattle2);
  app::AnalyticsMgr::SetAccountLevel(state::GameData::Player.AccountId, 1);
}

// The order matters: input goes first, the zoom runs under the fade, and the field is hidden only
// when the screen is black. GoHome comes last, after the tutorial has been reported.
engine::Routine<> ClosePrologue() {
  constexpr float ZoomSeconds = 2, ZoomDistance = 100, FadeSpeed = 1.5f;
  SetFieldInput(ui::EInputOperatorHandlerKind::None);
  // When the battle ended with his death the list is empty, and the fade follows without animation
  // or zoom.
  for (const battle::Boss* boss : LivingRegents()) {
    if (auto* view = battlefield::VisUnit::Of(boss)) view->PlayAnimation("Angry");
    ui::CameraHandler::Current->StartZoomIn(ZoomSeconds, ZoomDistance, boss->MapPos());
  }
  ui::ScreenFadeInOut& fade = ui::ScreenFadeInOut::Current();
  co_await engine::Await<>([&](engine::Callback<> black) { fade.FadeInDo(FadeSpeed, black, {}); });

  ui::BGMManager::Instance().Stop();
  BattleManager::Instance().YieldToCutscene();
  battlefield::ShowField(false);
  // Without a cut-scene the routine goes straight on to the report, so a failed load does not hold
  // the player here.
  if (engine::Sequencer* cutscene = battlefield::LoadCutscene(CUTSCENE_ASTAROTH_FINAL_ATTACK)) {
    co_await engine::Await<>([&](engine::Callback<> ended) { battlefield::PlayCutscene(*cutscene, ended); });
    cutscene->Show(false);
  }

  fade.HackBlack();
  co_await ReportTutorial({.tutorialId = TUTORIAL_PROLOGUE_BOSS_BATTLE}, ApplyPrologueEnd);
  BattleManager::GoHome();
}

// A step that never finishes: the scene is left before.
class BattleActionPreparationPhase5 : public battlefield::BattleAction {
 public:
  explicit BattleActionPreparationPhase5(int waitTickToStart)
      : BattleAction([] { return true; }), mToReveal(waitTickToStart) {}

  // Both the countdown and EndBattle come here, in either order. mClosing holds the routine that
  // was started, so a second call does not begin the ending again.
  void Reveal() {
    if (!mClosing) mClosing = BattleManager::Instance().Run(ClosePrologue());
  }
  void Update() override {
    if (mToReveal.Tick()) Reveal();
  }
  bool IsFinish() const override { return false; }

 private:
  Countdown mToReveal;
  engine::RoutineRef mClosing;
};

class BattleTutorialSecondBattle : public battlefield::BattleTutorial {
  void OnInit() override {
    // The condition also acts: the check that first sees the skill takes the input away, so no tap
    // gets in between the cast and the ending.
    AddAction<battlefield::BattleActionGeneric>(50, [] {
      if (!HasRegentCast()) return false;
      SetFieldInput(ui::EInputOperatorHandlerKind::None);
      return true;
    });
    mLastStep = &AddAction<BattleActionPreparationPhase5>(1);
  }

  // After a new login the battle is set up while the loading picture still covers it. The story begins once that has
  // gone, and from black.
  engine::Routine<> Prelude() override {
    if (!app::GameLoadingManager::IsLoading()) co_return;
    ui::ScreenFadeInOut::Current().HackBlack();
    co_await engine::Until([] { return !app::GameLoadingManager::IsLoading(); });
    // Nothing waits for this fade, so the prelude is over while the picture is still clearing.
    ui::ScreenFadeInOut::Current().FadeOutDo({}, {});
  }

  void OnStartInitBattle() override { ui::BGMManager::Instance().Play(BGM_TUTORIAL_TALK); }
  void OnAfterLoadWave() override { prologue::PlaceHeroes(); }
  void OnStartPlayCutScene() override { ui::BGMManager::Instance().Play(BGM_ASTAROTH_ON_STAGE, -1, 3); }

  void OnStartBattleInner() override {
    prologue::HideBattleControls();
    prologue::StrengthenHeroes(nullptr);
    battle::BattleData::GetTeamData(battle::Side::Player).SkillPoint = 0;
    // Only boss groups get this action, and each gets one of its own, made for that group.
    for (battle::UnitGroup* group : battle::BattleGroupManager::FindUnitGroup(battle::ETeamSide::All))
      if (group->IsBossGroup) group->ChangeAction(battle::Make<battle::AstarothBattleAction>(*group));
    BattleManager& manager = BattleManager::Instance();
    // The class serves two ids, and only a battle begun under the dialogue's id reports that one.
    // The report runs beside the battle, which does not wait for the answer.
    if (manager.initData.TutorialId == TUTORIAL_PROLOGUE_BOSS_BATTLE_DIALOG)
      manager.Run(ReportTutorial({.tutorialId = TUTORIAL_PROLOGUE_BOSS_BATTLE_DIALOG}));
  }

  // From low down, or the Regent's face would be above the picture.
  void OnBattleStart() override {
    ui::CameraHandler& camera = *ui::CameraHandler::Current;
    camera.StopMoves();
    camera.useDynamicY = false;
    camera.Glide({.target = engine::Vec3(33, 0, 37), .distance = 230, .pitch = 20}, 1, engine::Ease::OutSine);
    SetFieldInput(ui::EInputOperatorHandlerKind::TutorialBattle);
  }

  // When he or the heroes fall before his skill, the story is the same.
  void EndBattle(bool) override { mLastStep->Reveal(); }

  // Set in OnInit. Through it EndBattle starts the ending without waiting for the countdown.
  engine::Ref<BattleActionPreparationPhase5> mLastStep;
};

[[maybe_unused]] const bool secondBattleKnown = ProvideBattleTutorial<BattleTutorialSecondBattle>(
    {TUTORIAL_PROLOGUE_BOSS_BATTLE_DIALOG, TUTORIAL_PROLOGUE_BOSS_BATTLE});

}  // namespace
}  // namespace tutorial
