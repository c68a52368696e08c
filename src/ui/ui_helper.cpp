#include "ui/ui_helper.h"

#include <cmath>

#include "core/time_clock.h"

namespace ui {

using core::Decimal;
using engine::Object;

void UIHelper::PlayTweens(engine::PlayTween& playTween, int tweenGroup, bool forward) {
  playTween.Play(tweenGroup, forward);
}
void UIHelper::PlayTweens(Object& target, bool includeChildren, int tweenGroup, bool forward) {
  engine::PlayTweens(target, tweenGroup, includeChildren, forward);
}
void UIHelper::StopTweens(Object& target, bool includeChildren, int tweenGroup) {
  engine::StopTweens(target, tweenGroup, includeChildren);
}

void UIHelper::SetLayerRecursively(Object& object, int layer) {
  object.layer = layer;
  for (const auto& child : object.Children()) SetLayerRecursively(*child, layer);
}

// One decimal, halves away from zero, of the value as seven digits write it: 0.25 is 0.3, though 0.15f is below 0.15.
std::string UIHelper::GetFloatString(float x) {
  const Decimal written = Decimal::FromFloat(x);
  const Decimal half = written < 0 ? Decimal(-5) : Decimal(5);
  const std::int64_t tenths = ((written * 100 + half) / 10).ToInt64();
  const std::string sign = tenths < 0 ? "-" : "";
  const std::int64_t size = std::abs(tenths);
  return size % 10 == 0 ? fmt::format("{}{}", sign, size / 10) : fmt::format("{}{}.{}", sign, size / 10, size % 10);
}
std::string UIHelper::GetFloatString(Decimal x) { return GetFloatString(x.ToFloat()); }

std::string UIHelper::GetAttributeNumber(Decimal v) {
  return v < 1 ? GetFloatString(v * 100) + "%" : GetFloatString(v);
}

// Two decimals, halves to even: exact here, because the divisors are powers of two.
std::string UIHelper::GetSizeString(int bytes) {
  const auto in = [&](int shift) { return std::nearbyint(float(bytes) / float(1 << shift) * 100.0) / 100; };
  if (bytes >= 1 << 20) return fmt::format("{:.2f}M", in(20));
  if (bytes >= 1 << 10) return fmt::format("{:.2f}K", in(10));
  return fmt::format("{}B", bytes);
}

std::string UIHelper::GetDateString(std::int64_t unixTime, std::string_view delimiter) {
  const std::chrono::year_month_day date(
      std::chrono::floor<std::chrono::days>(core::TimeUtility::ToClientTime(unixTime)));
  return fmt::format("{}{}{}{}{}", int(date.year()), delimiter, unsigned(date.month()), delimiter,
                     unsigned(date.day()));
}
std::string UIHelper::GetTimeString(std::int64_t unixTime, std::string_view delimiter) {
  const auto time = core::TimeUtility::ToClientTime(unixTime);
  const std::chrono::hh_mm_ss clock(time - std::chrono::floor<std::chrono::days>(time));
  return fmt::format("{}{}{}", clock.hours().count(), delimiter, clock.minutes().count());
}

engine::Vec3 UIHelper::ConvertWorldPositionToUICameraWorldPosition(const engine::Camera& camera,
                                                                   engine::Vec3 worldPosition) {
  const engine::Camera* interface = engine::Camera::Interface();
  return interface ? interface->ScreenToWorld(camera.WorldToScreen(worldPosition)) : worldPosition;
}

}  // namespace ui
