#include "battlefield/stage.h"

#include "battle/battle_memory.h"
#include "battle/bosses/boss.h"
#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/run/skill_time.h"
#include "battle/setup/start_by_home_data.h"
#include "battle/units/hero.h"
#include "battlefield/bars/health_bar.h"
#include "battlefield/bars/hero_marks.h"
#include "battlefield/camera/battle_camera_handler.h"
#include "battlefield/effects/effects_manager.h"
#include "battlefield/figures/loose_figures.h"
#include "battlefield/figures/vis_hero.h"
#include "battlefield/figures/vis_templates.h"
#include "battlefield/ground/vis_battle_map.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "battlefield/projectiles/vis_projectile_pool.h"
#include "battlefield/texts/battle_text_manager.h"
#include "engine/base/random.h"
#include "engine/draw/collider.h"
#include "engine/draw/lines.h"
#include "ui/sound/sfx_manager.h"

namespace battlefield {

COMPONENT(battlefield::Stage, engine::Component)

namespace {

namespace cue = battle::cue;
using battle::BattleObjectManager;
using battle::ETeamSide;

// Passes each cue to the part that shows it.
class Cues final : public battle::Presentation {
 public:
  explicit Cues(Stage& stage) : mStage(stage), mLoose(stage.GetObject().Add<LooseFigures>()) {}

  // Figures. They have their shadows all the time, so cue::Shadow has nothing to do.
  void On(const cue::Appear& cue) override { mStage.Appear(*cue.object); }
  void On(const cue::Vanish& cue) override { mStage.Vanish(cue.object); }
  void On(const cue::Clip& cue) override { Tell(cue, &VisObject::Play, cue); }
  void On(const cue::PauseClip& cue) override { Tell(cue, &VisObject::PauseAnimation, cue.paused); }
  void On(const cue::ClipSpeed& cue) override { Tell(cue, &VisObject::SetClipSpeed, cue.name, cue.factor); }
  void On(const cue::Colour& cue) override { Tell(cue, &VisObject::ChangeColor, ColourOf(cue.tint)); }
  void On(const cue::FadeSprite& cue) override { Tell(cue, &VisUnit::FadeSprite, cue.alpha, cue.seconds); }
  void On(const cue::FaceCamera& cue) override { Tell(cue, &VisUnit::FaceCamera); }
  void On(const cue::Scale& cue) override { Tell(cue, &VisUnit::Scale, cue.factor); }
  void On(const cue::BodyFalls& cue) override { Tell(cue, &VisUnit::Fall, cue.direction); }
  void On(const cue::BodyFades& cue) override { Tell(cue, &VisObject::FadeTo, cue.alpha, 0.f, 0.f); }
  void On(const cue::BodyFliesToCamera& cue) override { Tell(cue, &VisUnit::FlyToCamera); }
  void On(const cue::BodyDissolves& cue) override { Tell(cue, &VisUnit::Dissolve, cue.effectRid, cue.height); }
  void On(const cue::Model& cue) override { mLoose.Make(cue); }
  void On(const cue::MoveModel& cue) override { mLoose.Move(cue); }
  void On(const cue::RemoveModel& cue) override { mLoose.Remove(cue.id); }

  // The preparation.
  void On(const cue::GroupSelected& cue) override {
    if (BattlePrepareManager* preparation = BattlePrepareManager::Find()) preparation->On(cue);
  }

  // Effects, projectiles and texts.
  void On(const cue::Effect& cue) override { Hand(cue, &EffectsManager::Play); }
  void On(const cue::MoveEffect& cue) override { Hand(cue, &EffectsManager::Move); }
  void On(const cue::StopEffect& cue) override { Hand(cue, &EffectsManager::Stop); }
  void On(const cue::HeroSoul& cue) override { Hand(cue, &EffectsManager::SendSoul); }
  void On(const cue::Projectile& cue) override { Hand(cue, &VisProjectilePool::On); }
  void On(const cue::Text& cue) override { Hand(cue, &BattleTextManager::Create); }
  void On(const cue::DamageText& cue) override { Hand(cue, &BattleTextManager::CreateDamage); }
  void On(const cue::AddToText& cue) override { Hand(cue, &BattleTextManager::AddDamage); }
  void On(const cue::EndText& cue) override { Hand(cue, &BattleTextManager::Kill); }

  // Bars.
  void On(const cue::HealthBar& cue) override { Tell(cue, &VisObject::InitHealthBar); }
  void On(const cue::CastStrip& cue) override { Tell(cue, &VisBoss::ShowCast, cue.caption, cue.share); }
  void On(const cue::EndCastStrip& cue) override { Tell(cue, &VisBoss::HideCast); }

  // Sounds and aids.
  void On(const cue::Camera& cue) override {
    if (auto* camera = BattleCameraHandler::Find()) camera->On(cue);
  }
  void On(const cue::Sound& cue) override {
    ui::SFXManager::Instance().Play(cue.rid + engine::Random::Int(0, cue.variants), cue.delay);
  }
  void On(const cue::DebugLine& cue) override {
    const auto onGround = [](battle::FVector2 pos) { return engine::Vec3(pos.X.ToFloat(), 0, pos.Y.ToFloat()); };
    engine::Lines::Add(onGround(cue.start), onGround(cue.end), ColourOf(cue.tint), cue.seconds);
  }

 private:
  // Calls the method on the view of the cue's object, if it has one of that kind.
  template <class View, class... Parameters, class... Arguments>
  void Tell(const auto& cue, void (View::*method)(Parameters...), const Arguments&... arguments) {
    if (auto* view = dynamic_cast<View*>(mStage.ViewOf(cue.object))) (view->*method)(arguments...);
  }

  // Gives the cue to the scene's one component of that class, if it has one.
  template <class Cue, class Owner, class Result>
  static void Hand(const Cue& cue, Result (Owner::*method)(const Cue&)) {
    if (Owner* owner = Owner::Find()) (owner->*method)(cue);
  }

  Stage& mStage;
  LooseFigures& mLoose;
};

void ShowBarOf(const battle::BattleObject* object) {
  const VisObject* view = VisObject::Of(object);
  if (view && view->GetHealthBar() && !object->IsDead()) view->GetHealthBar()->Show(true);
}

bool IsBossUnit(const battle::Unit* unit) { return dynamic_cast<const battle::Boss*>(unit) != nullptr; }

// Calls `visit` with the view of each living hero of the player, and whether he can cast.
void EachOwnHero(auto visit) {
  for (const battle::Hero* hero : BattleObjectManager::FindHero(battle::Side::Player)) {
    VisHero3d* view = VisHero3d::Of(hero);
    if (view && !hero->IsDead()) visit(*view, battle::BattleRun::CanCastSkill(*hero));
  }
}

}  // namespace

// An object in the battle's memory. Its destructor tells the stage that the memory is being released.
struct Stage::ReleaseWatch {
  explicit ReleaseWatch(Stage* watcher) : stage(watcher) {}
  ~ReleaseWatch() {
    if (!stage) return;
    stage->mWatchesRelease = false;
    stage->Clear();
  }
  engine::Ref<Stage> stage;
};

Stage::Stage() = default;
Stage::~Stage() = default;

void Stage::Created() {
  mCues = std::make_unique<Cues>(*this);
  battle::Presentation::current = mCues.get();
}

void Stage::Destroyed() {
  if (battle::Presentation::current == mCues.get()) battle::Presentation::current = nullptr;
}

void Stage::Update() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  // The camera's right-hand axis stays level, even when the camera looks straight down.
  const engine::Vec3 right = camera->GetObject().WorldRotation() * engine::Vec3(1, 0, 0);
  mCameraRadian = std::atan2(right.x, -right.z);
}

VisBattleMap& Stage::Map() const { return *Get<VisBattleMap>(); }

float Stage::Pace() const {
  using battle::EBattleState;
  if (mIsPaused) return 0;
  const EBattleState state = battle::BattleData::BattleState;
  const bool isFight = state == EBattleState::Battle || state == EBattleState::StartEndBattle;
  return isFight ? static_cast<float>(battle::BattleRun::speedX) : 1;
}

// Views.

VisObject* Stage::ViewOf(const battle::BattleObject* object) const {
  const auto found = mViews.find(object);
  return found == mViews.end() ? nullptr : found->second.Get();
}

void Stage::Appear(battle::BattleObject& object) {
  if (!std::exchange(mWatchesRelease, true)) battle::Make<ReleaseWatch>(this);
  Vanish(&object);
  VisObject& view = engine::Templates::Make<VisObject>(TemplateOf(object), (object.IsTower() ? Towers : Units).Get());
  mViews[&object] = &view;
  view.Init(object);
  if (battle::SkillTime::IsRunning()) view.Hold(darkColor);
}

void Stage::Vanish(const battle::BattleObject* object, float linger) {
  const auto entry = mViews.extract(object);
  if (!entry || !entry.mapped()) return;
  VisObject& view = *entry.mapped();
  viewLeaving.Raise(view);
  if (linger > 0)
    view.GetObject().Destroy(linger);
  else
    view.GetObject().DestroyNow();
}

void Stage::Clear() {
  while (!mViews.empty()) Vanish(mViews.begin()->first);
  Units->DestroyChildrenNow();
  Towers->DestroyChildrenNow();
  Get<LooseFigures>()->Clear();
  Map().Reset();
  ShowFigures(true);
}

void Stage::ShowFigures(bool shown) const {
  Units->SetActive(shown);
  Towers->SetActive(shown);
}

void Stage::DisplayAllHeroAndBossHealthBar() const {
  for (const battle::Unit* unit : BattleObjectManager::FindUnit(ETeamSide::All))
    if (unit->IsHero() || IsBossUnit(unit)) ShowBarOf(unit);
}

void Stage::DisplayEnemyHeroHealthBar() const {
  for (const battle::Hero* hero : BattleObjectManager::FindHero(battle::Side::Ai)) {
    if (VisObject* view = ViewOf(hero)) view->InitHealthBar();
    ShowBarOf(hero);
  }
}

void Stage::HideVisBoss() const {
  for (const battle::Unit* unit : BattleObjectManager::FindUnit(battle::Side::Ai))
    if (VisObject* view = ViewOf(unit); view && IsBossUnit(unit)) view->Show(false);
}

// A badge or a speaking bubble stands for its hero, whoever is behind it. The capsule hugs a hero's body and the box is
// a generous one around it, so a touch on the body wins.
battle::Hero* Stage::GetClickHero(engine::Vec2 screenPos) {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return nullptr;
  const BattleGUIManager* gui = BattleGUIManager::Find();
  battle::Hero* marked = gui ? gui->battleHud->castSkillTips->SpeakerAt(screenPos) : nullptr;
  if (const HeroMarks* marks = HeroMarks::Find(); marks && !marked) marked = marks->HeroAt(screenPos);
  if (marked) return battle::BattleRun::CanCastSkill(*marked) ? marked : nullptr;
  battle::Hero* best = nullptr;
  std::pair<bool, float> bestRank;
  for (const engine::RayHit& hit : engine::CastAll(camera->RayThrough(screenPos))) {
    const auto* view = hit.collider->GetObject().GetAbove<VisHero3d>();
    if (!view) continue;
    battle::Hero& hero = view->Data();
    if (hero.Side != battle::Side::Player || hero.IsDead() || !battle::BattleRun::CanCastSkill(hero)) continue;
    const bool isBox = !dynamic_cast<const engine::CapsuleCollider*>(hit.collider);
    const std::pair rank{isBox, glm::distance(hit.collider->Centre(), hit.point)};
    if (best && rank >= bestRank) continue;
    best = &hero;
    bestRank = rank;
  }
  return best;
}

// The stages of a battle.

void Stage::OnInitMap() { Map().Init(battle::BattleRun::Map()); }
void Stage::OnDeinitMap() { Map().Deinit(); }

void Stage::OnInitBattle() {
  mIsPaused = false;
  Map().Reset();
}

// In a series of battles the enemy's heroes bring their wounds along.
void Stage::OnBattlePreparationStart() {
  const battle::StartByHomeData& start = battle::startByHomeData;
  if (start.CrusadeChallengeId > 0 || start.LevelType() == battle::ELevelType::GuildTower) DisplayEnemyHeroHealthBar();
}

void Stage::OnStartBattle() {
  Map().HideMapBroad();
  DisplayAllHeroAndBossHealthBar();
}

void Stage::OnStepped(int) {
  if (battle::BattleData::BattleState != battle::EBattleState::Battle) return;
  EachOwnHero([](VisHero3d& view, bool canCast) {
    if (canCast && !view.ShowsOutline()) view.HandleSkillPointFull();
    if (!canCast && view.ShowsOutline()) view.HideOutline();
  });
}

void Stage::OnEndBattle(battle::EBattleOutcome) {
  EachOwnHero([](VisHero3d& view, bool) { view.HideOutline(); });
}

void Stage::OnStartSkillTime() {
  EachOwnHero([](VisHero3d& view, bool) { view.HideOutline(); });
  for (const auto& [object, view] : mViews)
    if (view) view->Hold(darkColor);
  for (battle::Unit* caster : battle::SkillTime::Casters()) OnJoinSkillTime(*caster);
  Map().ChangeTineColor(darkColor);
}

void Stage::OnJoinSkillTime(battle::Unit& hero) {
  if (VisObject* view = ViewOf(&hero)) view->Release();
}

void Stage::OnEndSkillTime() {
  for (const auto& [object, view] : mViews)
    if (view) view->Release();
  Map().RestoreTineColor();
  if (battle::BattleData::BattleState != battle::EBattleState::Battle) return;
  EachOwnHero([](VisHero3d& view, bool canCast) {
    if (canCast) view.ShowOutline(false);
  });
}

}  // namespace battlefield
