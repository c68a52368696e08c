#include "core/utils.h"

#include <cmath>

namespace core {

FVector2 Utils::GetResistanceForce(FVector2 pos, FVector2 center, FInt maxDistance, FInt maxForce) {
  FVector2 offset = pos - center;
  FInt square = offset.SqrMagnitude();
  if (square >= maxDistance * maxDistance || square <= FInt::_0_0_0_0_1) return FVector2::Zero;
  return offset.Normalize(maxForce - offset.Magnitude() / maxDistance * maxForce);
}

engine::Colour Utils::HSVToRGB(float hue, float saturation, float value) {
  float sector = std::floor(hue * 6), part = hue * 6 - sector;
  float p = value * (1 - saturation), q = value * (1 - saturation * part), t = value * (1 - saturation * (1 - part));
  engine::Colour colours[] = {{value, t, p}, {q, value, p}, {p, value, t}, {p, q, value}, {t, p, value}, {value, p, q}};
  if (saturation == 0) return {value, value, value};
  if (!(sector >= -1 && sector <= 6)) return {0, 0, 0};
  engine::Colour colour = colours[(static_cast<int>(sector) + 6) % 6];
  auto clamp = [](float channel) { return std::clamp(channel, 0.0f, 1.0f); };
  return {clamp(colour.r), clamp(colour.g), clamp(colour.b)};
}

void Utils::TestBingo(int belowNum, int maxNum) {
  for (int i = 0; i < 100000; ++i) DiceBingo(belowNum, maxNum);
}

std::string Utils::BinaryToString(std::span<const std::uint8_t> data) {
  return fmt::format("[{}]", fmt::join(data, " "));
}

}  // namespace core
