// Plays the records of the Effects table. It sits on the map's child "Effects", so no effect outlives the scene.
//
//   EffectsManager::Instance().Play({.rid = EFFECT_GROUP_DUST, .mapPos = centre});
//
// An effect is kept by its running id, or by the id that the simulation gave it. Neither is given out twice in a
// battle, so looking up an effect that has ended gives null and never the next user of its object.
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
  // Both give null for a record id below 1 and when the record's pool is used up.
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
  void UnPauseAll();                // but for those that the skill time holds
  void ClearAll();                  // stops all at once
  void Reset();                     // the same; souls go too, and the running ids start again
  void Remove(BaseEffect& effect);  // for BaseEffect::StopImmediate()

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
  int mLastHeldId = 0;  // the skill time holds the effects up to this one
};

}  // namespace battlefield
