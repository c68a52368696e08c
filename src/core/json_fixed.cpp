#include "core/json_fixed.h"

namespace core {

static JSONObject Members(std::initializer_list<std::pair<std::string_view, std::int32_t>> members) {
  JSONObject json(JSONObject::Type::Object);
  for (auto [name, value] : members) json.Add(name, value);
  return json;
}

JSONObject ToJson(FInt value) { return Members({{"h", value.High()}, {"l", value.Low()}}); }

JSONObject ToJson(FVector2 vector) {
  return Members({{"xh", vector.X.High()}, {"xl", vector.X.Low()}, {"yh", vector.Y.High()}, {"yl", vector.Y.Low()}});
}

template <>
FInt FromJson(const JSONObject& json) {
  return FInt::FromHalves(json["h"].i(), json["l"].i());
}

template <>
FVector2 FromJson(const JSONObject& json) {
  return {FInt::FromHalves(json["xh"].i(), json["xl"].i()), FInt::FromHalves(json["yh"].i(), json["yl"].i())};
}

}  // namespace core
