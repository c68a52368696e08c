/*
 * Keeps the projectiles in flight as plain pointers, in launch order, and steps them once per
 * update. Launch() numbers a projectile, lists it and shows it; GameUpdate() later takes it out
 * with a matching end cue. mLiveCount splits the list into those that an update has counted and
 * those launched since.
 */
#include "battle/projectiles/projectile_manager.h"

#include <algorithm>

#include "battle/core/guard_record.h"
#include "battle/presentation.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/state_walk.h"

namespace battle {

BaseProjectile& ProjectileManager::CreateProjectile(int rid, const ProjectileLaunch& launch) {
  if (ProjectileHelper::NeedsTarget(rid) && !launch.target)
    throw std::runtime_error(fmt::format("Projectile {} needs a target", rid));
  BaseProjectile& projectile = ProjectileHelper::CreateInstance(rid);
  Launch(projectile, launch);
  return projectile;
}

void ProjectileManager::Launch(BaseProjectile& projectile, const ProjectileLaunch& launch) {
  // The number is used up and the projectile listed after Init() has returned, so an Init() that
  // throws leaves the counter and the list as they were.
  projectile.Init(mCurrentUsedId + 1, launch);
  ++mCurrentUsedId;
  mProjectiles.push_back(&projectile);
  Show(cue::Projectile{&projectile, cue::Flight::Launch});
}

void ProjectileManager::GameUpdate() {
  // A blast may launch further projectiles, so the loop goes by index and stops before them.
  mLiveCount = mProjectiles.size();
  std::vector<const BaseProjectile*> broken;
  // Reading mLiveCount on each turn also lets a Clear() from within a step end the loop.
  for (std::size_t i = 0; i < mLiveCount; ++i) {
    BaseProjectile& projectile = *mProjectiles[i];
    if (!GuardRecord("projectile", projectile.RId, [&] { projectile.GameUpdate(); })) broken.push_back(&projectile);
  }

  const auto leaves = [&](const BaseProjectile* projectile) {
    if (!projectile->IsFinished() && std::ranges::find(broken, projectile) == broken.end()) return false;
    Show(cue::Projectile{projectile, cue::Flight::End});
    return true;
  };
  const auto liveEnd = mProjectiles.begin() + mLiveCount;
  const auto keptEnd = std::remove_if(mProjectiles.begin(), liveEnd, leaves);
  mLiveCount = keptEnd - mProjectiles.begin();
  // Those launched meanwhile move down behind the kept ones: with 5 stepped, 2 launched and 1
  // finished, mLiveCount becomes 4 and the list holds 6.
  mProjectiles.erase(keptEnd, liveEnd);
}

void ProjectileManager::Reset() {
  for (const BaseProjectile* const projectile : mProjectiles) Show(cue::Projectile{projectile, cue::Flight::End});
  Clear();
}

void ProjectileManager::Clear() {
  mProjectiles.clear();
  mLiveCount = 0;
  mCurrentUsedId = 0;
}

void ProjectileManager::Walk(StateWalk& walk) {
  for (const BaseProjectile* const projectile : mProjectiles)
    if (walk.LooksInto(projectile->Id)) projectile->Walk(walk);
}

}  // namespace battle
