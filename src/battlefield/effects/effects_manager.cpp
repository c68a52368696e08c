/*
 * Carries out the battle's effect cues with pooled effects and keeps a register of those that are
 * active. Create() gives each effect a rising number; cue ids lead to that number through mCued,
 * and the number leads to the effect through mActiveEffects. Remove() undoes both entries and
 * returns the effect to its pool. The rising numbers also tell which effects existed before a
 * skill began, and that decides which of them stay held when a pause ends.
 */
#include "battlefield/effects/effects_manager.h"

#include "battle/map/map_helper.h"
#include "battlefield/effects/vis_hero_soul.h"
#include "battlefield/figures/vis_object.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "battlefield/stage.h"
#include "engine/base/log.h"
#include "engine/draw/atlas_store.h"
#include "engine/draw/camera.h"

COMPONENT(battlefield::EffectsManager, engine::Component)

namespace battlefield {

using battle::MapHelper;
using data::ERId::EFFECT_CAST_SKILL_RING;

core::PoolSource<BaseEffect> EffectSource::Of(int rid) {
  return {.prefab = engine::Template("Effects/" + std::string(Table::Prefab(rid))),
          .name = std::string(Table::Name(rid)),
          .root = "Effects",
          .prepare = [rid](BaseEffect& effect) { effect.tid = rid; }};
}

static void TurnEffect(BaseEffect& effect, core::FVector2 direction) {
  // A zero direction means that the effect keeps its present rotation.
  if (direction == core::FVector2()) return;
  effect.GetObject().SetWorldRotation(engine::FromEuler(MapHelper::MapDirectionToWorldEulerAngle(direction)));
}

void EffectsManager::Created() { Stage::Instance().viewLeaving.Add(this, &EffectsManager::OnViewLeaving); }

// Drawing a sprite into the atlas takes milliseconds, which a first cast cannot spare.
void EffectsManager::OnInitMap() {
  for (const std::string& name : engine::Sprites::Names())
    if (name.starts_with("fx_")) ImageOf(*engine::Sprites::Find(name));
}

BaseEffect* EffectsManager::Create(int recordId) {
  // Gives null for a record id of 0 or less and when the pool has nothing to give; callers must
  // expect it.
  BaseEffect* const effect = recordId > 0 ? mPool.Gain(recordId) : nullptr;
  if (!effect) return nullptr;
  effect->id = ++mCurrentUsedId;
  effect->GetObject().name = data::EffectsCsvData::Name(recordId);
  mActiveEffects[effect->id] = effect;
  return effect;
}

BaseEffect* EffectsManager::Play(const battle::cue::Effect& cue) {
  BaseEffect* const effect = Create(cue.rid);
  if (!effect) return nullptr;
  effect->GetObject().SetWorldPosition(MapHelper::MapToWorld(cue.mapPos, cue.height));
  const engine::Camera* const camera = cue.awayFromCamera ? engine::Camera::Main() : nullptr;
  // Points from the camera to the effect on the map. Without a main camera the cue's own direction
  // is used.
  TurnEffect(*effect, camera ? cue.mapPos - MapHelper::WorldToMap(camera->GetObject().WorldPosition()) : cue.direction);
  effect->Play(cue.delay);
  if (cue.liveTime > 0) effect->SetLiveTime(cue.liveTime);
  if (VisObject* const view = VisObject::Of(cue.attachTo)) effect->AttachTarget(*view, cue.attachPoint);
  if (VisObject* const view = VisObject::Of(cue.follow)) effect->FollowTarget(*view);
  effect->cueId = cue.id;
  // Stores the number instead of a pointer, so a lookup of an effect that has been removed gives
  // null.
  if (cue.id != battle::EffectId::None) mCued[cue.id] = effect->id;
  return effect;
}

// These effects get no entry in mCued, so move and stop cues do not find them.
BaseEffect* EffectsManager::Play(int recordId, engine::Object& attachTarget, float delay) {
  BaseEffect* const effect = Create(recordId);
  if (!effect) return nullptr;
  effect->AttachTarget(attachTarget);
  effect->Play(delay);
  return effect;
}

void EffectsManager::Move(const battle::cue::MoveEffect& cue) {
  BaseEffect* const effect = Effect(cue.id);
  if (!effect) return;
  effect->MoveTo(MapHelper::MapToWorld(cue.mapPos, cue.height));
  TurnEffect(*effect, cue.direction);
}

void EffectsManager::Stop(const battle::cue::StopEffect& cue) {
  BaseEffect* const effect = Effect(cue.id);
  if (!effect) return;
  if (cue.immediately) return effect->StopImmediate();
  // Both ties are released before the stop, so the effect fades without its unit.
  effect->UnfollowTarget();
  effect->DetachTarget();
  effect->Stop();
}

void EffectsManager::SendSoul(const battle::cue::HeroSoul& cue) {
  const BattleGUIManager* const gui = BattleGUIManager::Find();
  // Without the hud or an empty slot there is nowhere to fly to, and the cue is dropped.
  if (!gui || !gui->battleHud) return;
  WidgetSkillPointSlot* const slot = gui->battleHud->skillPointList->GetEmptySkillPointSlot(0);
  if (!slot) return;
  VisHeroSoul& soul = engine::Templates::Make<VisHeroSoul>("InGameHud/VisHeroSoul", &GetObject());
  // The last argument alternates between 0 and 1, as mSouls keeps its entries until Reset().
  soul.Init(MapHelper::MapToWorld(cue.mapPos), cue.seconds, *slot, static_cast<int>(mSouls.size() % 2));
  mSouls.push_back(&soul.GetObject());
}

BaseEffect* EffectsManager::Effect(int id) const {
  const auto found = mActiveEffects.find(id);
  return found == mActiveEffects.end() ? nullptr : found->second.Get();
}

BaseEffect* EffectsManager::Effect(battle::EffectId id) const {
  const auto found = mCued.find(id);
  return found == mCued.end() ? nullptr : Effect(found->second);
}

// The entries go first, so the effect can no longer be found once the pool has it.
void EffectsManager::Remove(BaseEffect& effect) {
  mActiveEffects.erase(effect.id);
  mCued.erase(effect.cueId);
  effect.DetachTarget();
  mPool.Return(effect.tid, effect);
}

// `act` may stop the effect. An error with one effect leaves the others their turn.
void EffectsManager::ForEach(const std::function<void(BaseEffect&)>& act) {
  for (auto next = mActiveEffects.begin(); next != mActiveEffects.end();) {
    // The iterator moves on before `act` runs, and the pair is a copy, so `act` may remove its own
    // effect. It must not remove the one that follows.
    const auto [id, effect] = *next++;
    try {
      if (effect) act(*effect);
    } catch (const std::exception& error) {
      engine::Log::Error("Effect Id: {} {}", id, error.what());
    }
  }
}

void EffectsManager::OnViewLeaving(VisObject& view) {
  ForEach([&](BaseEffect& effect) {
    // An effect inside the view's object ends with it, while one that merely follows the view is
    // told that its target is gone.
    if (effect.GetObject().IsBelow(&view.GetObject()))
      effect.StopImmediate();
    else if (effect.FollowedView() == &view)
      effect.LoseTarget();
  });
}

void EffectsManager::PauseAll() {
  // The ring of a skill being cast gets false here and keeps running.
  ForEach([](BaseEffect& effect) { effect.Pause(effect.tid != EFFECT_CAST_SKILL_RING); });
}

void EffectsManager::UnPauseAll() {
  ForEach([&](BaseEffect& effect) {
    // During a skill, effects up to mLastHeldId stay held even when a general pause ends. If the
    // last number was 12 at its start, only those from 13 on resume.
    if (effect.id > mLastHeldId) effect.Pause(false);
  });
}

void EffectsManager::OnPause(bool paused) {
  if (paused)
    PauseAll();
  else
    UnPauseAll();
}

void EffectsManager::OnStartSkillTime() {
  // Must be set before the skill creates its own effects, or these would count as held too.
  mLastHeldId = mCurrentUsedId;
  PauseAll();
  ForEach([](BaseEffect& effect) {
    if (effect.IsPause()) effect.Painter().tint = Stage::Instance().darkColor;
  });
}

void EffectsManager::OnEndSkillTime() {
  // Cleared first, or UnPauseAll() would skip the held effects. Numbers start at 1, so 0 holds
  // none.
  mLastHeldId = 0;
  UnPauseAll();
  ForEach([](BaseEffect& effect) { effect.Painter().tint = {}; });
}

void EffectsManager::ClearAll() {
  ForEach(&BaseEffect::StopImmediate);
  // Also drops entries that an error in ForEach() left behind.
  mActiveEffects.clear();
  mCued.clear();
}

void EffectsManager::Reset() {
  // The register must be empty before the numbers start again, or new effects would share numbers
  // with old ones.
  ClearAll();
  // The list is emptied before the souls are destroyed; those that are already gone are skipped.
  for (const engine::Ref<engine::Object>& soul : std::exchange(mSouls, {}))
    if (soul) soul->DestroyNow();
  mCurrentUsedId = 0;
  mLastHeldId = 0;
}

void EffectsManager::OnDeinitMap() {
  // Active effects are stopped before their pool is taken down.
  Reset();
  mPool.Deinit();
}

}  // namespace battlefield
