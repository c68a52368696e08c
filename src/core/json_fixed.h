#pragma once

#include "core/fvector.h"
#include "core/json.h"

// Battle numbers in JSON. A raw value is 64 bits wide, more than a JSON number holds, so it is written as its signed
// high half and its signed low half. FromJson throws std::runtime_error when a member is missing or beyond 32 bits.
namespace core {

JSONObject ToJson(FInt value);       // {"h":…,"l":…}
JSONObject ToJson(FVector2 vector);  // {"xh":…,"xl":…,"yh":…,"yl":…}

template <class T>
T FromJson(const JSONObject& json);
template <>
FInt FromJson(const JSONObject& json);
template <>
FVector2 FromJson(const JSONObject& json);

}  // namespace core
