// The projectiles of the battle. They are stepped after units, groups and skills, so a shot makes its first move in the
// step in which it was fired; one fired from a blast waits for the next step.
#pragma once
#include <span>
#include <vector>

#include "battle/projectiles/base_projectile.h"

namespace battle {

struct ProjectileManager {
  static void Init() { Clear(); }
  static BaseProjectile& CreateProjectile(int rid, const ProjectileLaunch& launch);
  // Launches a projectile that was made with Make(). Classes without a record are launched in this way.
  static void Launch(BaseProjectile& projectile, const ProjectileLaunch& launch);
  // Steps all projectiles. An error in one ends only that one.
  static void GameUpdate();
  // Returns the projectiles without those that were launched since the last update began.
  static std::span<BaseProjectile* const> FindAll() { return {mProjectiles.data(), mLiveCount}; }

  static void Reset();  // removes all, with their views, without a blast
  static void Deinit() { Reset(); }
  static void Clear();  // forgets all without a cue to the views

  static void Walk(StateWalk& walk);

 private:
  static inline std::vector<BaseProjectile*> mProjectiles;  // as they were launched
  static inline std::size_t mLiveCount = 0;
  static inline int mCurrentUsedId = 0;
};

}  // namespace battle
