/*
 * Fills the variables registered by SETTING lines from a resource file. Each registration stores a
 * pointer to its variable with the default and the bounds; Read() later goes through that list and
 * writes through the pointers, with the ReadSetting() overload that fits the variable's type.
 * Read() without arguments looks for the resource first and does nothing if there is none.
 */
#include "battle/setup/files/settings.h"

#include <algorithm>

namespace battle {
namespace {

void ReadSetting(const JsonReader& json, const Settings::Value<bool>& setting) {
  if (json.Tree().type != core::JSONObject::Type::Bool) json.Fail("must be true or false");
  *setting.now = json.Flag();
}
// The bounds are kept as float, which holds every whole number exactly only up to 16,777,216;
// larger bounds may be rounded.
void ReadSetting(const JsonReader& json, const Settings::Value<int>& setting) {
  *setting.now = json.Int({int(setting.bounds.min), int(setting.bounds.max)});
}
void ReadSetting(const JsonReader& json, const Settings::Value<float>& setting) {
  *setting.now = json.Float(setting.bounds);
}
void ReadSetting(const JsonReader& json, const Settings::Value<FInt>& setting) {
  *setting.now = FInt(json.Float(setting.bounds));
}
void ReadSetting(const JsonReader& json, const Settings::Value<std::string>& setting) { *setting.now = json.Text(); }
void ReadSetting(const JsonReader& json, const Settings::Value<engine::Vec2>& setting) {
  *setting.now = {json["x"].Float(), json["y"].Float()};
}
void ReadSetting(const JsonReader& json, const Settings::Value<engine::Vec3>& setting) {
  *setting.now = {json["x"].Float(), json["y"].Float(), json["z"].Float()};
}
void ReadSetting(const JsonReader& json, const Settings::Value<engine::Colour>& setting) {
  const std::optional<engine::Colour> colour = engine::Colour::Parse(json.Text());
  if (!colour) json.Fail(R"(must be a colour such as "#2D95EE")");
  *setting.now = *colour;
}

}  // namespace

Settings::Settings(const char* resource) : mResource(resource) {}
Settings::~Settings() = default;

// SETTING calls this from the initialiser of `value` itself, so only its address may be taken
// here. The result then initialises it.
template <class T>
T Settings::AddValue(const char* name, T& value, const T& standard, Bounds<float> bounds) {
  mList.push_back({name, Value<T>{&value, standard, bounds}});
  return standard;
}
// A new kind of setting needs a line here, a place in the variant and a ReadSetting().
template bool Settings::AddValue(const char*, bool&, const bool&, Bounds<float>);
template int Settings::AddValue(const char*, int&, const int&, Bounds<float>);
template float Settings::AddValue(const char*, float&, const float&, Bounds<float>);
template FInt Settings::AddValue(const char*, FInt&, const FInt&, Bounds<float>);
template std::string Settings::AddValue(const char*, std::string&, const std::string&, Bounds<float>);
template engine::Vec2 Settings::AddValue(const char*, engine::Vec2&, const engine::Vec2&, Bounds<float>);
template engine::Vec3 Settings::AddValue(const char*, engine::Vec3&, const engine::Vec3&, Bounds<float>);
template engine::Colour Settings::AddValue(const char*, engine::Colour&, const engine::Colour&, Bounds<float>);

void Settings::Read() const {
  if (const std::optional<BattleFile> file = BattleFile::Find(mResource)) Read(*file);
}

void Settings::Read(const BattleFile& file) const {
  const JsonReader json(file);
  // Unknown keys are refused before any variable is touched.
  for (const std::string& key : json.Tree().keys)
    if (std::ranges::count(mList, key, &Setting::name) == 0) json[key].Fail("there is no such setting");
  for (const Setting& setting : mList) {
    // The default goes in first, so a setting that an earlier file changed and this one leaves out
    // returns to it.
    const auto take = [&](const auto& value) {
      *value.now = value.standard;
      if (json.Has(setting.name)) ReadSetting(json[setting.name], value);
    };
    std::visit(take, setting.value);
  }
}

}  // namespace battle
