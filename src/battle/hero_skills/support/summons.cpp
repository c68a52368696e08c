// Skills that call a new troop onto the field, just behind the group that the caster's troop is fighting.
#include <optional>

#include "battle/core/battle_helper.h"
#include "battle/core/battle_object_manager.h"
#include "battle/hero_skills/group_choice.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/map/map_helper.h"
#include "battle/setup/battle_database.h"
#include "battle/tactics/army_actions.h"
#include "core/random.h"
#include "data/tables/Characters.h"
#include "data/tables/Effects.h"
#include "data/tables/Sfx.h"
#include "data/tables/Skill.h"
#include "engine/base/log.h"

namespace battle {
namespace {

using namespace data::ERId;

// The new troop gets no LaterInit, so the level's rules on speed and attack do not reach its units.
class SummonSkill : public BaseSkill {
 protected:
  SummonSkill(int rid, Unit& caller, int effectRid) : BaseSkill(rid, caller), mEffectRid(effectRid) {}

  // The record of the caster's troop, without its hero and with other soldiers: `count` of the record `soldierRid`,
  // who have the values of `model` with hit points, damage and defences multiplied by `scale`.
  BattleTroopParam TroopOfCopies(BattleUnitParam model, int soldierRid, int count, FInt scale) const {
    model.RId = soldierRid;
    model.Damage *= scale;
    model.Armor *= scale;
    model.MagicDef *= scale;
    // A unit that starts without hit points could never die, and would hold up the battle.
    model.HitPoint = std::max((model.HitPoint * scale).ToInt(), 1);

    BattleTroopParam troop = TroopOf(Caller).Data();
    troop.DId = 0;  // or it would pass for the caster's troop when the losses are counted
    troop.DeadCharacterNum = 0;
    troop.HeroParam.reset();
    troop.HeroType = 0;
    troop.CharacterParam = std::move(model);
    troop.CharacterType = soldierRid;
    troop.CharacterNum = count;
    return troop;
  }

 private:
  virtual std::optional<BattleTroopParam> TroopToSummon() const = 0;  // none when there is nobody to copy
  virtual void StartFighting(UnitGroup& troop) = 0;

  void OnAction() final {
    if (Caller.IsDead()) return;
    const std::optional<BattleTroopParam> record = TroopToSummon();
    if (!record) return engine::Log::Warning("Skill {} of {} has nobody to copy and summons nothing", RID, Caller.Name);

    UnitGroup& troop =
        *BattleGroupManager::CreateGroup(StartPosition(), StartDirection(), *record, Caller.Side)->AsUnitGroup();
    troop.InitDamageAttackFactor();
    troop.InitDamageMadeFactor();
    for (BattleGroup* const enemy : BattleGroupManager::Find(troop.EnemySide)) {
      enemy->InitDamageAttackFactor(troop);
      enemy->InitDamageMadeFactor(troop);
    }
    for (int i = 0; i < record->CharacterNum; ++i) AddSoldier(troop);
    StartFighting(troop);
  }

  FVector2 StartPosition() const {
    UnitGroup& own = TroopOf(Caller);
    const BattleGroup* group = own.AttackTarget;
    if (!group) group = BattleHelper::FindNearestEnemyInDetectionRange(own);
    if (!group) group = &own;
    return group->MapPos() + group->Direction() * -10;
  }

  // Against the march of the skill's target side, which is the caster's own: they fall on the enemy's back.
  FVector2 StartDirection() const {
    if (TargetSide == ETeamSide::All) throw std::runtime_error("Can not handle");
    return {TargetSide == Side::Player ? 1 : -1, 0};
  }

  // Draws three times. Two soldiers may come to stand on one slot.
  void AddSoldier(UnitGroup& troop) const {
    const int slot = core::SyncRandom::Sync.Range(0, troop.Formation().SlotNum());
    const int x = core::SyncRandom::Sync.Range(100, 200);
    const int y = core::SyncRandom::Sync.Range(100, 200);
    const FVector2 position = MapHelper::ClampInMap(troop.CalcFormationMapPos(slot));
    Unit& soldier = *BattleObjectManager::CreateUnit(*troop.Data().CharacterParam, position, FVector2(x, y).Normalize(),
                                                     troop.Side);
    troop.AddMember(soldier);
    PlayEffect({.rid = mEffectRid, .mapPos = soldier.MapPos()});
  }

  const int mEffectRid;
};

// Mace knights with the values of their table.
class Reinforcement final : public SummonSkill {
 public:
  Reinforcement(int rid, Unit& caller) : SummonSkill(rid, caller, EFFECT_CALL_APPARITION) {}

 private:
  std::optional<BattleTroopParam> TroopToSummon() const override {
    return BattleDatabase::GetTroopParamByCsvCharacterInfo(CHARA_MACE_KNIGHT, mCount, EFormationType::Square);
  }
  void StartFighting(UnitGroup& troop) override {
    troop.ChangeAction(Make<UnitGroupBattleAction>(troop, nullptr, std::vector<FVector2>(), nullptr, false));
  }

  const int mCount = Config.Count("SummonNum", 0);
};

// Ghost riders with a share of the values of the caster's soldiers.
class CallTheApparition final : public SummonSkill {
 public:
  CallTheApparition(int rid, Unit& caller) : SummonSkill(rid, caller, EFFECT_CALL_APPARITION) {}

 private:
  std::optional<BattleTroopParam> TroopToSummon() const override {
    const std::optional<BattleUnitParam>& soldier = TroopOf(Caller).Data().CharacterParam;
    if (!soldier) return std::nullopt;
    return TroopOfCopies(*soldier, CHARA_GHOST_RIDER, mCount, mScale);
  }
  void StartFighting(UnitGroup& troop) override {
    troop.ChangeAction(Make<GhostRiderBattleAction>(troop, nullptr, std::vector<FVector2>(), nullptr, false));
    Show(cue::Sound{SFX_SKILL_CALL_THE_APPARITION});
  }

  const int mCount = Parameter1();
  const FInt mScale = FInt(Parameter2()) / 100;
};

// Two doubles of the caster with a share of his values, for a while.
class SoulSplit final : public SummonSkill {
 public:
  SoulSplit(int rid, Unit& caller) : SummonSkill(rid, caller, EFFECT_SOUL_SPLIT) {}

 private:
  std::optional<BattleTroopParam> TroopToSummon() const override {
    const std::optional<BattleHeroParam>& hero = TroopOf(Caller).Data().HeroParam;
    if (!hero) return std::nullopt;
    BattleUnitParam soul = *hero;  // a soul is a soldier: it leaves behind what only heroes have
    soul.MagicDamage *= mScale;
    soul.CriticalHit *= mScale;
    soul.CriticalDamage = (soul.CriticalDamage * mScale).ToInt();
    soul.ArmorPenetration *= mScale;
    soul.MagicPenetration *= mScale;
    return TroopOfCopies(std::move(soul), CHARA_WUYING_SOUL, 2, mScale);
  }
  void StartFighting(UnitGroup& troop) override {
    troop.ChangeAction(Make<SplitSoulBattleAction>(troop, nullptr, std::vector<FVector2>(), nullptr, mLifeTime, false));
  }

  const FInt mScale = FInt(Parameter1()) / 100;
  const FInt mLifeTime = Parameter2();  // seconds
};

}  // namespace

void AddSummons(SkillTable& table) {
  table.Add<Reinforcement>(SKILL_REINFORCEMENT);
  table.Add<CallTheApparition>(SKILL_CALL_THE_APPARITION);
  table.Add<SoulSplit>(SKILL_SOUL_SPLIT);
}

}  // namespace battle
