/*
 * Overwrites the built-in tuning values with those that a JSON resource gives. Each Init() opens
 * its resource as a SettingsFile and offers it one static after the other; Take() looks for the
 * key, and the type of the static picks the Read() that converts the value. What the resource does
 * not name stays as it is.
 */
#include "battle/rules/battle_config.h"

#include "battle/setup/files/json_reader.h"

namespace battle {
namespace {

// Overwrites the settings that a resource names.
class SettingsFile {
 public:
  // A resource that can't be found counts as an empty object, so every setting keeps its value.
  explicit SettingsFile(const std::string& name) : mJson(BattleFile::Find(name).value_or(BattleFile{name, "{}"})) {}

  template <class T>
  void Take(std::string_view key, T& setting) const {
    // An absent key does not bring back the default: a value from an earlier Init() stays.
    if (mJson.Has(key)) Read(mJson[key], setting);
  }

 private:
  // The overloads take references that are not const, so a setting must match one type exactly. A
  // setting of a new type needs its own overload.
  static void Read(const JsonReader& json, bool& value) { value = json.Flag(); }
  // These bounds go with each int setting alike, as 0 to 1000 do with each FInt below.
  static void Read(const JsonReader& json, int& value) { value = json.Int({1, 1000}); }
  static void Read(const JsonReader& json, float& value) { value = json.Float(); }
  static void Read(const JsonReader& json, FInt& value) { value = FInt(json.Float({0, 1000})); }
  static void Read(const JsonReader& json, std::string& value) { value = json.Text(); }
  static void Read(const JsonReader& json, engine::Vec2& value) { value = {json["x"].Float(), json["y"].Float()}; }
  static void Read(const JsonReader& json, engine::Colour& value) {
    const std::optional<engine::Colour> colour = engine::Colour::Parse(json.Text());
    // Fail() is relied on not to return, as the next line reads the colour without another check.
    if (!colour) json.Fail(R"(must be a colour such as "#2D95EE")");
    value = *colour;
  }

  JsonReader mJson;
};

}  // namespace

// A setting's key is its name.
#define TAKE(setting) file.Take(#setting, setting)

void BattleConfig::Init() {
  const SettingsFile file("-BattleConfig");
  TAKE(BattlePreparationGroupBackDistance);
  TAKE(BattleStartGroupBackDistance);
  TAKE(UpdateGroupUnitsCenterInterval);
  TAKE(MaxSkillPointCount);
  TAKE(PlayerSkillPointAddRate);
  TAKE(AiSkillPointAddRate);
  TAKE(SkillPointCollectionTime);
  TAKE(DisableSkillAI);
  TAKE(PrintSkillLog);
  TAKE(BossAttack1Radius);
  TAKE(BossAttack2Length);
  TAKE(BossAttack2Width);
  TAKE(BossDashTick);
  TAKE(BossDashDistance);
  TAKE(BossDashDamageRadius);
  TAKE(BossSandStormDamagePercentage);
  TAKE(MinotaurAttack2Radius);
  TAKE(MinotaurJumpDamageRadius);
  TAKE(MinotaurPrairieFireRadius);
  TAKE(MinotaurAttack2Theta);
  TAKE(Team1GroupFlagColor);
  TAKE(Team2GroupFlagColor);
  TAKE(Team1HeroHpBarColor);
  TAKE(Team1HeroHpBarSecondColor);
  TAKE(Team2HeroHpBarColor);
  TAKE(Team2HeroHpBarSecondColor);
  TAKE(Team1ArmyTypeIconSuffixName);
  TAKE(Team2ArmyTypeIconSuffixName);
  TAKE(SkillTimeZoomInPercentage);
  TAKE(MinBattleCameraDistance);
  TAKE(DefaultCameraDistance);
  TAKE(MaxBattleCameraDistance);
  TAKE(BattlePreparationStartCameraDistance);
  TAKE(BattleCameraSpringDistance);
  TAKE(BattleCameraStartPositionOffset);
  TAKE(HeroScale);
  TAKE(ShaderHeroSkillOutlineWidth);
  TAKE(ShaderHeroSkillFadeInTime);
  // The key is spelt from the variable, so this spelling is also the one in the resource. Renaming
  // a static renames its key.
  TAKE(ShaderHeroSKillOutlinePluseSpeed);
  TAKE(ShaderHeroSkillEmissionColor);
  TAKE(ShaderHeroSkillOutlineColor);
  TAKE(ShaderHeroSkillNormalColor);
}

void BoidConfig::Init() {
  const SettingsFile file("-BoidConfig");
  TAKE(MaxForce);
  TAKE(ColliderRadius);
  TAKE(MinRadiusIgnoreInnerForce);
  TAKE(MinInnerForce);
  TAKE(MaxInnerForce);
  TAKE(SeparationForceByMoveSpeedFactor);
  TAKE(MinBattlePlaceInnerForce);
  TAKE(MaxBattlePlaceInnerForce);
  TAKE(BattlePlaceInnerRadius);
  TAKE(BattlePlaceOutRadius);
  TAKE(RandomBattlePlaceDirectionPossibility);
}

void BattleGizmoConfig::Init() {
  const SettingsFile file("-BattleGizmoConfig");
  // A resource with nothing but "DrawUnitsGizmo" set to true switches the units on and leaves the
  // other two as they are.
  TAKE(DrawUnitsGizmo);
  TAKE(DrawUnitGroupsGizmo);
  TAKE(DrawBattlePlaceGizmo);
}

#undef TAKE

}  // namespace battle
