// Plays the records of the Effects table. It sits on the map's child "Effects", so no effect outlives the scene.
//
//   EffectsManager::Instance().Play({.rid = EFFECT_GROUP_DUST, .mapPos = centre});
//
// Store an effect by its running id, or by the id that the simulation gave it. Neither is used twice in a battle, so
// the id of an effect that has ended gives null, never another effect.
#pragma once
#include <map>
#include <unordered_map>
#include <vector>

#include "battle/presentation.h"
#include "battlefield/effects/base_effect.h"
#include "battlefield/effects/record_pools.h"
#include "battlefield/flow/battle_part.h"
#include "data/tables/Effects.h"
#include "engine/scene/singleton.h"

namespace battlefield {

struct EffectSource {
  using Table = data::EffectsCsvData;
  static core::PoolSource<BaseEffect> Of(int rid);
};
using EffectsPool = RecordPools<BaseEffect, EffectSource>;

class EffectsManager : public engine::SceneSingleton<EffectsManager>, public BattlePart {
 public:
  // Both return null for a record id below 1 and when the record's pool is used up.
  BaseEffect* Play(const battle::cue::Effect& cue);
  BaseEffect* Play(int recordId, engine::Object& attachTarget, float delay = 0);
  void Move(const battle::cue::MoveEffect& cue);
  void Stop(const battle::cue::StopEffect& cue);
  void SendSoul(const battle::cue::HeroSoul& cue);  // does nothing without a dark slot to fly to

  BaseEffect* Effect(int id) const;
  BaseEffect* Effect(battle::EffectId id) const;
  int ActiveCount() const { return static_cast<int>(mActiveEffects.size()); }

  // The flash of a cast plays on through every pause.
  void PauseAll();
  void UnPauseAll();                // except those that the skill time has paused
  void ClearAll();                  // stops all immediately
  void Reset();                     // like ClearAll(), but removes souls too and restarts the running ids
  void Remove(BaseEffect& effect);  // called by BaseEffect::StopImmediate()

  void Created() override;
  void OnInitMap() override;
  void OnStartPlayCutScene() override { ClearAll(); }
  void OnClearField() override { ClearAll(); }
  void OnStartSkillTime() override;
  void OnEndSkillTime() override;
  void OnPause(bool paused) override;
  void OnDeinitBattle() override { Reset(); }
  void OnDeinitMap() override;

 private:
  BaseEffect* Create(int recordId);
  void ForEach(const std::function<void(BaseEffect&)>& act);
  void OnViewLeaving(VisObject& view);

  EffectsPool mPool;
  std::map<int, engine::Ref<BaseEffect>> mActiveEffects;  // by running id
  std::unordered_map<battle::EffectId, int> mCued;        // running ids
  std::vector<engine::Ref<engine::Object>> mSouls;
  int mCurrentUsedId = 0;
  int mLastHeldId = 0;  // the skill time has paused the effects up to this id
};

}  // namespace battlefield
