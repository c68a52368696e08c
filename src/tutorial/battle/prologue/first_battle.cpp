// The first thing that a new player sees: four overwhelming heroes against a harmless crowd, and three lessons in
// casting. However it ends, the battle against the Regent follows in the same scene.
#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/run/skill_time.h"
#include "battle/states/buff_sources.h"
#include "battle/units/hero.h"
#include "battlefield/flow/battle_manager.h"
#include "core/time_clock.h"
#include "data/tables/BGM.h"
#include "data/tables/Skill.h"
#include "data/tables/Tutorial.h"
#include "data/tables/TutorialText.h"
#include "features/worldmap/map/view_chapter.h"
#include "tutorial/battle/prologue/cast_lessons.h"
#include "tutorial/battle/prologue/seven_lamps.h"
#include "tutorial/script/completion.h"
#include "ui/camera/camera_handler.h"
#include "ui/sound/bgm_manager.h"
#include "ui/view_manager.h"
#include "ui/widgets/screen_fade.h"

namespace tutorial {
namespace {

using namespace data::ERId;
using battle::BattleData;
using battle::BattleObjectManager;
using battlefield::BattleManager;

engine::Routine<> FadeFieldToBlack() {
  ui::ScreenFadeInOut& fade = ui::ScreenFadeInOut::Current();
  fade.fadeSpeed = 5;  // about a second
  co_await engine::Await<>([&](engine::Callback<> black) { fade.FadeBackDo(black); });
}

engine::Routine<> GoOnToSecondBattle() {
  co_await FadeFieldToBlack();
  co_await ReportTutorial({.tutorialId = TUTORIAL_LEARN_CASTING_HERO_SKILL});
  BattleManager& manager = BattleManager::Instance();
  manager.StartDeinit();
  ui::ScreenFadeInOut::Current().FadeClearDo({});
  manager.initData = battlefield::BattleTutorialHelper::CreateBattleInitData(TUTORIAL_PROLOGUE_BOSS_BATTLE_DIALOG);
  manager.StartInit();
}

class BattleTutorialFirstBattle : public GuidedBattle {
  // The field takes no taps during a skill time, so a lesson that stopped the battle in one could never be answered.
  static Condition WithSkillPoints(int points) {
    return [points] {
      return BattleData::BattleState == battle::EBattleState::Battle && !battle::SkillTime::IsRunning() &&
             BattleData::GetTeamData(battle::Side::Player).SkillPoint >= points;
    };
  }

  void OnInit() override {
    using Again = BattleActionWaitPlayerCastSkillAgain;
    const int second = core::TimeClock::Framerate;
    BattleManager::Instance().DisablePlayerCastSkill = true;
    AddAction<BattleActionWaitPlayerCastSkillPhase1>(prologue::HeroA, 5, *mGuide, WithSkillPoints(8));
    AddAction<Again>(Again::Plan{prologue::HeroB, TUTORIAL_DIALOG_3, 5 * second, 2, second}, *mGuide,
                     WithSkillPoints(2));
    AddAction<Again>(Again::Plan{prologue::HeroC, TUTORIAL_DIALOG_4, 7 * second, 2, 2 * second}, *mGuide,
                     WithSkillPoints(2));
  }

  // The card closes behind a fade, or the empty field would be seen between it and the dialogue.
  engine::Routine<> Prelude() override {
    const engine::Ref<features::ViewChapter> card = &ui::ViewManager::Show<features::ViewChapter>();
    card->SetInfo(0);
    co_await engine::Seconds(card->duration - 0.3f);
    co_await FadeFieldToBlack();
    co_await engine::Until([&] { return !card; });
    ui::ScreenFadeInOut::Current().FadeClearDo({});
  }

  void OnStartInitBattle() override { ui::BGMManager::Instance().Play(BGM_TUTORIAL_TALK); }
  void OnAfterLoadWave() override { prologue::PlaceHeroes(); }

  void OnStartBattleInner() override {
    BattleManager::Instance().DisablePlayerCastSkill = true;
    BattleData::GetTeamData(battle::Side::Player).SkillPoint = 4;
    prologue::HideBattleControls();
    prologue::StrengthenHeroes(&battle::EmptyBuffSource);
    for (battle::Unit* unit : BattleObjectManager::FindUnit(battle::ETeamSide::All)) {
      if (unit->Side == battle::Side::Player && dynamic_cast<battle::Hero*>(unit))
        unit->SkillPointCost = UnpayableSkillCost;
      else
        unit->BaseDamage = 0;
    }
    for (const auto& [rid, skill] : {std::pair{prologue::HeroA, SKILL_THUNDER_STRIKE_TUTORIAL},
                                     {prologue::HeroB, SKILL_RAIN_OF_ARROWS_TUTORIAL},
                                     {prologue::HeroC, SKILL_FIRE_METEOR_TUTORIAL}})
      if (battle::Hero* hero = LivingPlayerHero(rid)) hero->SkillType = skill;
  }

  // The player cannot move the camera, and the fight is far from the middle of the map.
  void OnBattleStart() override {
    SetFieldInput(ui::EInputOperatorHandlerKind::None);
    ui::CameraHandler::Current->StopMoves();
    ui::CameraHandler::Current->Glide({.target = engine::Vec3(55, 0, 47), .distance = 130}, 1.6f,
                                      engine::Ease::InOutSine);
  }

  // Only the heroes do harm: without them the battle would never end.
  void OnUpdate() override {
    if (BattleData::BattleState != battle::EBattleState::Battle) return;
    if (std::ranges::all_of(BattleObjectManager::FindHero(battle::Side::Player), &battle::Hero::IsDead))
      battle::BattleRun::EndBattle(battle::EBattleOutcome::Lost);
  }

  void EndBattle(bool) override { BattleManager::Instance().Run(GoOnToSecondBattle()); }
};

[[maybe_unused]] const bool firstBattleKnown =
    ProvideBattleTutorial<BattleTutorialFirstBattle>({TUTORIAL_LEARN_CASTING_HERO_SKILL});

}  // namespace
}  // namespace tutorial
