// Gives each projectile a view for its flight. It sits on the map's child "Projectile". When a record's pool is used
// up, its next projectile is invisible.
#pragma once
#include <unordered_map>

#include "battle/presentation.h"
#include "battlefield/effects/record_pools.h"
#include "battlefield/flow/battle_part.h"
#include "battlefield/projectiles/vis_projectile.h"
#include "data/tables/Projectiles.h"
#include "engine/scene/singleton.h"

namespace battlefield {

struct ProjectileSource {
  using Table = data::ProjectilesCsvData;
  static core::PoolSource<VisProjectile> Of(int rid);
};

class VisProjectilePool : public engine::SceneSingleton<VisProjectilePool>, public BattlePart {
 public:
  void On(const battle::cue::Projectile& cue);
  VisProjectile* ViewOf(const battle::BaseProjectile* projectile) const;
  int ViewCount() const { return static_cast<int>(mViews.size()); }
  void Clear();  // takes all views back, without reading their projectiles

  void OnStartSkillTime() override;
  void OnEndSkillTime() override;
  void OnPause(bool paused) override;
  void OnDeinitBattle() override { Clear(); }
  void OnDeinitMap() override { mPools.Deinit(); }

 private:
  void Return(VisProjectile& view);

  RecordPools<VisProjectile, ProjectileSource> mPools;
  std::unordered_map<const battle::BaseProjectile*, engine::Ref<VisProjectile>> mViews;
};

}  // namespace battlefield
