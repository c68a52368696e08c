/*
 * Stateless helpers for widgets and texts: they start and stop tweens, set layers, write numbers,
 * sizes and dates, and carry a point from one camera to the interface's. The number texts all end
 * in GetFloatString(float), so its rounding decides how each of them looks.
 */
#include "ui/ui_helper.h"

#include <cmath>

#include "core/time_clock.h"
#include "engine/base/strings.h"

namespace ui {

using core::Decimal;
using engine::Object;

void UIHelper::PlayTweens(engine::PlayTween& playTween, int tweenGroup, bool forward) {
  playTween.Play(tweenGroup, forward);
}
void UIHelper::PlayTweens(Object& target, bool includeChildren, int tweenGroup, bool forward) {
  // The engine takes the group before the flag, the reverse of the order here. Since bool and int
  // convert silently, mixing them up would still compile.
  engine::PlayTweens(target, tweenGroup, includeChildren, forward);
}
void UIHelper::StopTweens(Object& target, bool includeChildren, int tweenGroup) {
  engine::StopTweens(target, tweenGroup, includeChildren);
}

void UIHelper::SetLayerRecursively(Object& object, int layer) {
  object.layer = layer;
  for (const auto& child : object.Children()) SetLayerRecursively(*child, layer);
}

// Rounds to one decimal, halves away from zero. It rounds to seven digits first, so that 0.15f (0.1499...) gives 0.2.
std::string UIHelper::GetFloatString(float x) {
  const Decimal written = Decimal::FromFloat(x);
  const Decimal half = written < 0 ? Decimal(-5) : Decimal(5);
  // 0.15 gives (15 + 5) / 10 = 2 tenths, and -1.25 gives (-125 - 5) / 10 = -13. The half has the
  // sign of the number, so both round away from zero.
  const std::int64_t tenths = ((written * 100 + half) / 10).ToInt64();
  // The sign is kept apart because -5 / 10 is 0 in whole numbers, and -0.5 would lose its minus. A
  // number that rounds to 0 tenths, such as -0.04, gets none.
  const std::string sign = tenths < 0 ? "-" : "";
  const std::int64_t size = std::abs(tenths);
  // Whole numbers show no decimal: 20 tenths give "2", 25 give "2.5".
  return size % 10 == 0 ? fmt::format("{}{}", sign, size / 10) : fmt::format("{}{}.{}", sign, size / 10, size % 10);
}
std::string UIHelper::GetFloatString(Decimal x) { return GetFloatString(x.ToFloat()); }

std::string UIHelper::GetAttributeNumber(Decimal v) {
  // 0.25 becomes "25%", while 1 and 1.5 stay "1" and "1.5". The choice is made before rounding, so
  // 0.9999 reads "100%".
  return v < 1 ? GetFloatString(v * 100) + "%" : GetFloatString(v);
}

// Two decimals, halves to even: exact here, because the divisors are powers of two.
std::string UIHelper::GetSizeString(int bytes) {
  const auto in = [&](int shift) { return std::nearbyint(float(bytes) / float(1 << shift) * 100.0) / 100; };
  if (bytes >= 1 << 20) return fmt::format("{:.2f}M", in(20));
  // 1536 bytes give "1.50K". The unit is chosen before rounding, so one byte less than a megabyte
  // reads "1024.00K".
  if (bytes >= 1 << 10) return fmt::format("{:.2f}K", in(10));
  return fmt::format("{}B", bytes);
}

std::string UIHelper::GetDateString(std::int64_t unixTime, std::string_view delimiter) {
  const std::chrono::year_month_day date(
      std::chrono::floor<std::chrono::days>(core::TimeUtility::ToClientTime(unixTime)));
  // Month and day are not padded: with "-" the fifth of March 2024 is "2024-3-5".
  return fmt::format("{}{}{}{}{}", int(date.year()), delimiter, unsigned(date.month()), delimiter,
                     unsigned(date.day()));
}
std::string UIHelper::GetTimeString(std::int64_t unixTime, std::string_view delimiter) {
  const auto time = core::TimeUtility::ToClientTime(unixTime);
  // Taking away the start of the day leaves the time since midnight. Rounding down keeps it
  // positive for times before 1970 as well.
  const std::chrono::hh_mm_ss clock(time - std::chrono::floor<std::chrono::days>(time));
  return fmt::format("{}{}{}", clock.hours().count(), delimiter, clock.minutes().count());
}

static bool IsInvisible(char32_t character) {
  // Unicode's White_Space, Control and Default_Ignorable_Code_Point, and the blank Braille cell.
  constexpr std::pair<char32_t, char32_t> Ranges[] = {
      {0x0, 0x20},      {0x7F, 0xA0},       {0xAD, 0xAD},       {0x34F, 0x34F},    {0x61C, 0x61C},   {0x115F, 0x1160},
      {0x1680, 0x1680}, {0x17B4, 0x17B5},   {0x180B, 0x180F},   {0x2000, 0x200F},  {0x2028, 0x202F}, {0x205F, 0x206F},
      {0x2800, 0x2800}, {0x3000, 0x3000},   {0x3164, 0x3164},   {0xFE00, 0xFE0F},  {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0},
      {0xFFF0, 0xFFFB}, {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF}};
  // Both ends belong to a range: the space, 0x20, is the last character of the first one.
  return std::ranges::any_of(Ranges,
                             [=](const auto& range) { return range.first <= character && character <= range.second; });
}

bool UIHelper::IsBlank(std::string_view text) {
  // TakeCharacter() removes the character it returns from the front of the view, which is what
  // ends the loop. An empty text is blank.
  while (!text.empty())
    if (!IsInvisible(engine::TakeCharacter(text))) return false;
  return true;
}

engine::Vec3 UIHelper::ConvertWorldPositionToUICameraWorldPosition(const engine::Camera& camera,
                                                                   engine::Vec3 worldPosition) {
  const engine::Camera* interface = engine::Camera::Interface();
  // The screen is what both cameras have in common, so the point goes through it. Without an
  // interface camera it comes back unchanged.
  return interface ? interface->ScreenToWorld(camera.WorldToScreen(worldPosition)) : worldPosition;
}

}  // namespace ui
