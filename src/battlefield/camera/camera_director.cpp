#include "battlefield/camera/camera_director.h"

#include "battle/bosses/boss.h"
#include "battle/core/battle_object_manager.h"
#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/units/unit.h"
#include "battlefield/figures/vis_object.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "battlefield/stage.h"
#include "data/tables/Skill.h"
#include "engine/base/clock.h"
#include "engine/scene/templates.h"
#include "ui/camera/camera_clouds.h"

namespace battlefield {

using battle::BattleConfig;
using engine::Ease;
using engine::Vec3;

COMPONENT(battlefield::CameraDirector, engine::Component)

// A spring that never overshoots: wherever the goal goes, the picture doesn't jump.
template <class Value>
static void Swing(Value& value, Value& speed, const Value& goal, float seconds) {
  constexpr float Stiffness = 4;  // 1 / s
  const float fade = std::exp(-Stiffness * seconds);
  const Value off = value - goal, push = (speed + off * Stiffness) * seconds;
  speed = (speed - push * Stiffness) * fade;
  value = goal + (off + push) * fade;
}

void CameraDirector::Created() { mCamera = Get<BattleCameraHandler>(); }

void CameraDirector::OnInitMap() {
  const Vec3 centre(battle::MapHelper::MapWidth() / 2, 0, battle::MapHelper::MapHeight() / 2);
  mCamera->IsDisable = false;
  mCamera->Init(centre, BattleConfig::DefaultCameraDistance, 41, -128);
}

void CameraDirector::OnInitBattle() {
  mCamera->useDynamicY = false;
  SetRestricted(true);
}

void CameraDirector::OnBattlePreparationStart() {
  mCamera->Init();
  mCamera->SetDistance(BattleConfig::BattlePreparationStartCameraDistance);
  mCamera->Apply();

  auto& clouds = engine::Templates::Make<ui::CameraCloudManager>("BattleMap/CameraCloud");
  clouds.UpdatePositionByCamera();
  mClouds = &clouds.GetObject();

  mDive = mCamera
              ->Glide({.target = mCamera->PreparationTarget(),
                       .distance = BattleConfig::DefaultCameraDistance,
                       .pitch = mCamera->InitPitch},
                      BattleManager::PreparationFlightSeconds, Ease::OutQuart)
              .Delay(BattleManager::PreparationFlightDelay)
              .OnDone({this, &CameraDirector::RemoveClouds});
}

void CameraDirector::EndDive() {
  mDive.Kill();
  RemoveClouds();
}

void CameraDirector::OnStartPlayCutScene() {
  StopMoves();
  mCamera->OnStartPlayCutSceneCallback();
}

void CameraDirector::OnEndPlayCutScene() { mCamera->OnEndPlayCutSceneCallback(); }

void CameraDirector::OnStartBattle() {
  constexpr float Opening = 135;  // the camera rises from there; in a replay it comes down
  StopMoves();
  mCamera->Init();
  mCamera->useDynamicY = true;
  Run(FollowFight(battle::BattleRun::IsReplay() ? BattleConfig::DefaultCameraDistance : Opening));
}

engine::Routine<> CameraDirector::FollowFight(float fromDistance) {
  co_await engine::Frames(1);  // the interface has its places then, and the screen is still dark
  const std::vector<BattleCameraHandler::Wish> wishes = WishesForFight();
  mGoal = mCamera->RestThatShows(std::span(wishes).last(2), {mCamera->TargetPosition, fromDistance}, fromDistance);
  mShown = mGoal;
  mSpeed = {};
  mToNextLook = 0;
  mFollows = true;
  ShowRest();
}

std::vector<BattleCameraHandler::Wish> CameraDirector::WishesForFight() const {
  constexpr float HeroBar = 7, BossBar = 8;  // world units above the figure, with the warning of a boss
  constexpr float Usual = 180;               // the farthest that the camera goes for what is only good to see
  constexpr float RoomAbove = 30;            // interface units: riders who gallop up the screen are ahead of the camera
  const engine::Rect free = BattleGUIManager::Instance().battleHud->FreeField();
  const auto wish = [&](float margin, float above, float farthest) {
    const engine::Rect part{free.left + margin, free.bottom + margin, free.right - margin, free.top - margin - above};
    return BattleCameraHandler::Wish{{}, part, farthest};
  };
  const float farthest = mCamera->Limits().FarthestAtRest();
  // Everybody who fights; the player's army and a boss, with and without room above; the bars of those whom he must see
  // and tap, if need be without their feet. None wants more than the one before, so they do not contradict each other
  // while all of them fit.
  std::vector wishes{wish(60, RoomAbove, Usual), wish(25, RoomAbove, Usual), wish(25, 0, farthest),
                     wish(25, 0, farthest)};
  wishes.front().play = 0.4f;
  for (const battle::Unit* unit : battle::BattleObjectManager::FindUnit(battle::ETeamSide::All)) {
    const VisObject* view = VisObject::Of(unit);
    if (!view || unit->IsDead()) continue;  // a dead soldier may fly at the camera
    const bool isOwn = unit->Side == battle::Side::Player;
    const bool isBoss = dynamic_cast<const battle::Boss*>(unit) != nullptr;
    const bool isWanted[] = {true, isOwn || isBoss, isOwn || isBoss, isBoss || (isOwn && unit->IsHero())};
    const float bar = isBoss ? BossBar : unit->IsHero() ? HeroBar : 0;
    Vec3 feet = view->WorldPosition();
    feet.y = 0;  // a boss who leaps comes down again sooner than the camera could follow
    const Vec3 top = feet + Vec3(0, view->Height() + bar, 0);
    for (size_t i = 0; i < wishes.size(); ++i) {
      if (!isWanted[i]) continue;
      wishes[i].places.push_back(top);
      if (i + 1 < wishes.size()) wishes[i].places.push_back(feet);
    }
  }
  return wishes;
}

void CameraDirector::ShowRest() {
  mCamera->TargetPosition = mShown.target;
  mCamera->SetDistance(mShown.distance);
  mCamera->UpdateRestrictionArea();  // or the player's first drag would pull the camera back
}

void CameraDirector::Update() {
  constexpr float SecondsBetweenLooks = 0.2f, Nearest = 130;
  if (!mFollows || mBefore) return;
  mFollows = mCamera->TargetPosition == mShown.target && mCamera->Distance() == mShown.distance;
  if (!mFollows) return;
  const float seconds = engine::Time::delta * Stage::Instance().Pace();
  mToNextLook -= seconds;
  if (mToNextLook <= 0) {
    mToNextLook = SecondsBetweenLooks;
    mGoal = mCamera->RestThatShows(WishesForFight(), mGoal, Nearest);
  }
  Swing(mShown.target, mSpeed.target, mGoal.target, seconds);
  Swing(mShown.distance, mSpeed.distance, mGoal.distance, seconds);
  ShowRest();
}

void CameraDirector::OnPlayerCastSkill(battle::Unit& hero) {
  mZoomCentre = battle::MapHelper::MapToWorld(hero.MapPos());
  // This skill falls on the ground ahead of its caster.
  if (hero.SkillType == data::ERId::SKILL_THUNDER_STRIKE_TUTORIAL) mZoomCentre -= Vec3(20, 0, 20);
}

// In an automatic battle the next cast may come while the camera is still on its way back. It returns to where it was
// before the first of them, or each such cast would leave it nearer.
void CameraDirector::OnStartSkillTime() {
  constexpr float UsualSpeed = 20;  // world units a second: a badge that was at the edge comes back without a jerk
  if (!mBefore) mBefore = WithBadges({mCamera->TargetPosition, mCamera->Distance()});
  const float share = BattleConfig::SkillTimeZoomInPercentage;
  SetRestricted(false);
  const auto lean = WithBadges({engine::Lerp(mBefore->target, mZoomCentre, share), mBefore->distance * (1 - share)});
  const float way = glm::distance(mCamera->TargetPosition, lean.target);
  ZoomTo(lean, std::max(BattleManager::SkillZoomSeconds, way / UsualSpeed));
}

// The fight stands still meanwhile, and so would a badge that the lean pushes behind the interface.
BattleCameraHandler::Rest CameraDirector::WithBadges(const BattleCameraHandler::Rest& rest) const {
  if (!mFollows) return rest;
  const std::vector<BattleCameraHandler::Wish> wishes = WishesForFight();
  return mCamera->RestThatShows(std::span(wishes).last(1), rest,
                                std::min(rest.distance, mCamera->Limits().FarthestAtRest()));
}

void CameraDirector::OnEndSkillTime() {
  if (!mBefore) return;
  const auto back = [this] {
    mBefore.reset();
    SetRestricted(true);
    mShown = {mCamera->TargetPosition, mCamera->Distance()};
    mSpeed = {};
  };
  ZoomTo(*mBefore, BattleManager::SkillZoomSeconds);
  mZoom.OnDone({this, back});
}

void CameraDirector::ZoomTo(const BattleCameraHandler::Rest& rest, float seconds) {
  mZoom.Kill();
  mZoom = mCamera->Glide({.target = rest.target, .distance = rest.distance}, seconds, Ease::OutQuad);
}

void CameraDirector::SetRestricted(bool restricted) {
  mCamera->useRestrictionDistance = restricted;
  mCamera->SetUseRestrictionArea(restricted);
}

void CameraDirector::StopMoves() {
  mCamera->StopMoves();
  StopRoutines();
  mFollows = false;
  mCamera->IsDisable = false;
  mBefore.reset();
  RemoveClouds();
}

void CameraDirector::RemoveClouds() {
  if (mClouds) mClouds->Destroy();
}

}  // namespace battlefield
