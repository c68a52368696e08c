// What every screen needs: tween groups, and how numbers, sizes and dates are written. Icons, frames
// and colours are in icons.h, of the same namespace.
#pragma once
#include <string>

#include "core/decimal.h"
#include "engine/draw/camera.h"
#include "engine/widgets/play_tween.h"

namespace ui::UIHelper {

void PlayTweens(engine::PlayTween& playTween, int tweenGroup, bool forward = true);
void PlayTweens(engine::Object& target, bool includeChildren, int tweenGroup, bool forward = true);
void StopTweens(engine::Object& target, bool includeChildren, int tweenGroup);  // back to their start
void SetLayerRecursively(engine::Object& object, int layer);

std::string GetFloatString(float x);  // 12.34: "12.3"; 12: "12"
std::string GetFloatString(core::Decimal x);
std::string GetAttributeNumber(core::Decimal v);  // below 1 as a share: 0.125 is "12.5%"
std::string GetSizeString(int bytes);             // "512B", "1.50K", "2.25M"
// Server time in seconds, in UTC, without leading zeros: "2016.3.5" and "18:7".
std::string GetDateString(std::int64_t unixTime, std::string_view delimiter = ".");
std::string GetTimeString(std::int64_t unixTime, std::string_view delimiter = ":");

// True if the text is empty, or has only spaces of any script, control characters and marks that draw nothing, such as
// U+200B.
bool IsBlank(std::string_view text);

// The position at which a widget covers `worldPosition`, as `camera` sees it.
engine::Vec3 ConvertWorldPositionToUICameraWorldPosition(const engine::Camera& camera, engine::Vec3 worldPosition);

}  // namespace ui::UIHelper
