#include "localserver/world/world.h"

#include <numeric>

#include "data/localisation.h"

namespace localserver {

Refused::Refused(Reason why, int64_t code)
    : runtime_error(why.words ? why.words : Loc::Str(why.text)), isTranslated(!why.words), code(code) {}

void CheckIds(Ids ids, int64_t least, int64_t most) {
  Within(std::ssize(ids), least, most, "That is too few or too many.");
  std::ranges::sort(ids);
  Allow(std::ranges::adjacent_find(ids) == ids.end(), "Something is named twice.");
}

void TakeOnce(Ids& taken, int64_t id) {
  Allow(!Has(taken, id), LOC_REFUSED_TAKEN);
  taken.push_back(id);
}

// The generator is SplitMix64, whose whole state is one number.
int64_t Roll(World& world, int64_t least, int64_t most) {
  uint64_t bits = uint64_t(+world.luck) + 0x9e3779b97f4a7c15;
  world.luck = int64_t(bits);
  bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
  bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
  bits ^= bits >> 31;
  return most <= least ? least : least + int64_t(bits % uint64_t(most - least + 1));
}

bool Happens(World& world, double chance) { return double(Roll(world, 0, 999'999)) < chance * 1e6; }

int RiseStayOrFall(World& world, double rise, double stay) {
  if (Happens(world, rise)) return 1;
  return Happens(world, stay / (1 - rise)) ? 0 : -1;
}

size_t DrawByWeight(World& world, const std::vector<int>& weights) {
  int64_t drawn = Roll(world, 0, std::accumulate(weights.begin(), weights.end(), 0) - 1);
  size_t place = 0;
  while (place + 1 < weights.size() && (drawn -= weights[place]) >= 0) ++place;
  return place;
}

}  // namespace localserver
