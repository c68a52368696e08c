/*
 * Follows each flight by its cues: Launch takes a view from the pool of the projectile's record,
 * Blast is passed on, and End gives the view back. In between, mViews ties the projectile to its
 * view. Skill time and pauses act on the views in that map.
 */
#include "battlefield/projectiles/vis_projectile_pool.h"

#include "battle/run/skill_time.h"
#include "battlefield/stage.h"

COMPONENT(battlefield::VisProjectilePool, engine::Component)

namespace battlefield {

core::PoolSource<VisProjectile> ProjectileSource::Of(int rid) {
  return {.prefab = engine::Template("Projectiles/" + std::string(Table::PrefabName(rid))),
          .name = std::string(Table::Name(rid)),
          .root = "Projectile"};
}

void VisProjectilePool::On(const battle::cue::Projectile& cue) {
  using battle::cue::Flight;
  VisProjectile* const view = cue.moment == Flight::Launch ? mPools.Gain(cue.projectile->RId) : ViewOf(cue.projectile);
  // After a launch with an empty pool there is no entry, so the later cues of that projectile end
  // here as well.
  if (!view) return;
  switch (cue.moment) {
    case Flight::Launch:
      mViews[cue.projectile] = view;
      return view->Init(*cue.projectile);
    case Flight::Blast:
      return view->Blast();
    case Flight::End:
      // Without this, ViewOf() would still give out a view that is back in the pool.
      mViews.erase(cue.projectile);
      return Return(*view);
  }
}

VisProjectile* VisProjectilePool::ViewOf(const battle::BaseProjectile* projectile) const {
  const auto found = mViews.find(projectile);
  return found == mViews.end() ? nullptr : found->second.Get();
}

void VisProjectilePool::Return(VisProjectile& view) {
  view.Deinit();
  mPools.Return(view.RId(), view);
}

void VisProjectilePool::Clear() {
  for (const auto& [projectile, view] : std::exchange(mViews, {}))
    if (view) Return(*view);
}

void VisProjectilePool::OnStartSkillTime() {
  for (const auto& [projectile, view] : mViews) {
    view->ChangeColor(Stage::Instance().darkColor);
    view->Pause(true);
  }
}

void VisProjectilePool::OnEndSkillTime() {
  for (const auto& [projectile, view] : mViews) {
    view->ResetColor();
    view->Pause(false);
  }
}

void VisProjectilePool::OnPause(bool paused) {
  // The end of a pause during skill time must not wake the views; OnEndSkillTime() does that.
  for (const auto& [projectile, view] : mViews) view->Pause(paused || battle::SkillTime::IsRunning());
}

}  // namespace battlefield
