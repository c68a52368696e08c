#include "engine/land/land_mesh.h"

#include <ranges>

namespace engine {

namespace {

constexpr float WaterDepth = 0.55f;  // below the lowest layer, in steps
constexpr float EdgeShare = 0.1f;    // of a layer's tread that its edge takes
constexpr float ShoreFrom = -0.12f;  // the level where the line along the banks begins
constexpr Colour Shade{0.70f, 0.74f, 0.84f, 1};

struct LandCorner {
  Vec2 at{0};
  float level = 0;
  float shade = 0;  // layers up to this lie in the shadow of higher ones
  float road = 0;   // from its edge
};
LandCorner Between(const LandCorner& a, const LandCorner& b, float share) {
  return {Lerp(a.at, b.at, share), Lerp(a.level, b.level, share), Lerp(a.shade, b.shade, share),
          Lerp(a.road, b.road, share)};
}

struct Patch {
  std::array<LandCorner, 20> corners;
  int count = 0;
  void Add(const LandCorner& corner) {
    if (count < int(corners.size())) corners[size_t(count++)] = corner;
  }
  Vec2 Middle() const {
    Vec2 sum{0};
    for (int i = 0; i < count; ++i) sum += corners[size_t(i)].at;
    return sum / float(count);
  }
  std::pair<float, float> Range(float LandCorner::* value) const {
    float low = 1e9f, high = -1e9f;
    for (int i = 0; i < count; ++i) {
      low = std::min(low, corners[size_t(i)].*value);
      high = std::max(high, corners[size_t(i)].*value);
    }
    return {low, high};
  }
};

// The part of a patch where a value is below the limit, and the rest.
std::pair<Patch, Patch> Split(const Patch& patch, float LandCorner::* value, float limit) {
  std::pair<Patch, Patch> parts;
  const auto [low, high] = patch.Range(value);
  if (high < limit) return {patch, {}};
  if (low >= limit) return {{}, patch};
  for (int i = 0; i < patch.count; ++i) {
    const LandCorner &a = patch.corners[size_t(i)], &b = patch.corners[size_t((i + 1) % patch.count)];
    const bool below = a.*value < limit;
    (below ? parts.first : parts.second).Add(a);
    if (below == (b.*value < limit)) continue;
    const LandCorner cut = Between(a, b, (limit - a.*value) / (b.*value - a.*value));
    parts.first.Add(cut);
    parts.second.Add(cut);
  }
  return parts;
}

// The grid is fine everywhere, but only blocks of it that some line runs through are cut cell by cell.
class Cutter {
 public:
  Cutter(const Land& land, Vec3 towardsSun, Surface& surface) : mLand(land), mSun(towardsSun), mSurface(surface) {}

  void Cut() {
    MakeLines(mLand.area.left, mLand.area.right, mXs, mColumns);
    MakeLines(mLand.area.bottom, mLand.area.top, mZs, mRows);
    for (const float z : mZs)
      for (const float x : mXs) mCorners.push_back({{x, z}, mLand.LevelAt({x, z}), -9, mLand.FromRoad({x, z})});
    const auto mark = [&] {
      mBusy.assign(mRows.size() * mColumns.size(), false);
      EachBlock([&](int x, int z) { mBusy[size_t(z) * mColumns.size() + size_t(x)] = !Even(x, z); });
    };
    mark();
    EachBlock([&](int x, int z) {
      if (NearBusy(x, z)) AddShade(x, z);
    });
    mark();
    EachBlock([&](int x, int z) { IsBusy(x, z) ? CutCells(x, z) : CutWhole(x, z); });
  }

 private:
  static constexpr int BlockSize = 4;

  // Even ones over the area, wider and wider ones beyond; and where blocks begin.
  void MakeLines(float from, float upTo, std::vector<float>& lines, std::vector<int>& blocks) const {
    std::vector<float> beyond;
    for (float at = 0, gap = mLand.cell * BlockSize; at < mLand.reach; gap *= 1.35f) beyond.push_back(at += gap);
    const int cells = BlockSize * std::max(1, int(std::ceil((upTo - from) / mLand.cell / BlockSize)));
    for (size_t i = beyond.size(); i-- > 0;) {
      blocks.push_back(int(lines.size()));
      lines.push_back(from - beyond[i]);
    }
    for (int i = 0; i < cells; ++i) {
      if (i % BlockSize == 0) blocks.push_back(int(lines.size()));
      lines.push_back(Lerp(from, upTo, float(i) / float(cells)));
    }
    blocks.push_back(int(lines.size()));
    lines.push_back(upTo);
    for (const float gap : beyond) {
      blocks.push_back(int(lines.size()));
      lines.push_back(upTo + gap);
    }
  }

  template <class F>
  void EachBlock(F&& f) {
    for (int z = 0; z + 1 < int(mRows.size()); ++z)
      for (int x = 0; x + 1 < int(mColumns.size()); ++x) f(x, z);
  }
  LandCorner& At(int x, int z) { return mCorners[size_t(z) * mXs.size() + size_t(x)]; }
  template <class F>
  void EachCorner(int x, int z, F&& f) {
    for (int row = mRows[size_t(z)]; row <= mRows[size_t(z) + 1]; ++row)
      for (int column = mColumns[size_t(x)]; column <= mColumns[size_t(x) + 1]; ++column) f(At(column, row));
  }
  bool IsBusy(int x, int z) const {
    return x >= 0 && z >= 0 && x + 1 < int(mColumns.size()) && z + 1 < int(mRows.size()) &&
           mBusy[size_t(z) * mColumns.size() + size_t(x)];
  }
  bool NearBusy(int x, int z) const {
    for (int i = 0; i < 9; ++i)
      if (IsBusy(x + i % 3 - 1, z + i / 3 - 1)) return true;
    return false;
  }

  // One colour all over.
  bool Even(int x, int z) {
    const float layer = std::floor(At(mColumns[size_t(x)], mRows[size_t(z)]).level);
    bool even = true;
    EachCorner(x, z, [&](const LandCorner& corner) {
      const float into = corner.level - layer;
      even &=
          corner.road > 0 && corner.shade < layer && (layer < 0 ? into < 1 + ShoreFrom : into >= EdgeShare && into < 1);
    });
    return even;
  }

  void AddShade(int x, int z) {
    const Vec2 ahead = Vec2(mSun.x, mSun.z) * (mLand.step / mSun.y);  // what throws one layer's shadow here
    EachCorner(x, z, [&](LandCorner& corner) {
      if (corner.shade > -9) return;
      for (int i = 1; i <= 3; ++i)
        corner.shade = std::max(corner.shade, mLand.LevelAt(corner.at + ahead * float(i)) - float(i));
    });
  }

  void CutCells(int x, int z) {
    for (int row = mRows[size_t(z)]; row < mRows[size_t(z) + 1]; ++row)
      for (int column = mColumns[size_t(x)]; column < mColumns[size_t(x) + 1]; ++column) {
        const LandCorner &a = At(column, row), &b = At(column + 1, row), &c = At(column + 1, row + 1),
                         &d = At(column, row + 1);
        const bool turned = (column + row) % 2;
        Patch one, other;
        one.Add(a);
        one.Add(b);
        one.Add(turned ? c : d);
        other.Add(turned ? a : b);
        other.Add(c);
        other.Add(d);
        Layers(one);
        Layers(other);
      }
  }

  // From its middle to all corners around it that neighbours have, so that no gap opens between them.
  void CutWhole(int x, int z) {
    const int left = mColumns[size_t(x)], right = mColumns[size_t(x) + 1], near = mRows[size_t(z)],
              far = mRows[size_t(z) + 1];
    Patch patch;
    patch.Add(Between(At(left, near), At(right, far), 0.5f));
    const auto side = [&](int fromX, int fromZ, int upToX, int upToZ, bool all) {
      const int steps = std::max(std::abs(upToX - fromX), std::abs(upToZ - fromZ));
      for (int i = 0; i < steps; i += all ? 1 : steps)
        patch.Add(At(fromX + (upToX - fromX) * i / steps, fromZ + (upToZ - fromZ) * i / steps));
    };
    side(left, near, right, near, IsBusy(x, z - 1));
    side(right, near, right, far, IsBusy(x + 1, z));
    side(right, far, left, far, IsBusy(x, z + 1));
    side(left, far, left, near, IsBusy(x - 1, z));
    patch.Add(patch.corners[1]);
    Layer(patch, int(std::floor(patch.corners[1].level)));
  }

  void Layers(Patch patch) {
    const auto [low, high] = patch.Range(&LandCorner::level);
    for (int level = int(std::floor(low)); patch.count; ++level) {
      auto [here, above] = Split(patch, &LandCorner::level, float(level + 1));
      if (here.count) Layer(here, level);
      if (here.count && above.count) Side(above, level + 1);
      patch = above;
      if (float(level) > high) break;
    }
  }

  // The upright face below the line where a layer begins.
  void Side(const Patch& above, int level) {
    std::vector<Vec2> line;
    for (int i = 0; i < above.count; ++i)
      if (std::abs(above.corners[size_t(i)].level - float(level)) < 1e-4f) line.push_back(above.corners[size_t(i)].at);
    if (line.size() < 2) return;
    const bool steps = mLand.FromRoad(line[0]) < 0;
    const Colour side = steps ? RoadAt(line[0]) * Colour{0.86f, 0.84f, 0.84f, 1} : mLand.LayerOf(level).side,
                 foot = side * Colour{0.78f, 0.76f, 0.8f, 1};
    const float top = float(level) * mLand.step, bottom = top - mLand.step;
    const int first = mSurface.Add({line[0].x, top, line[0].y}, side);
    mSurface.Add({line[1].x, top, line[1].y}, side);
    mSurface.Add({line[1].x, bottom, line[1].y}, foot);
    mSurface.Add({line[0].x, bottom, line[0].y}, foot);
    const Vec2 middle = (line[0] + line[1]) / 2.0f - above.Middle();
    mSurface.AddQuad(first, first + 1, first + 2, first + 3, {middle.x, 0, middle.y});
  }

  void Layer(const Patch& patch, int level) {
    auto [lit, shaded] = Split(patch, &LandCorner::shade, float(level));
    for (const auto& [part, light] : {std::pair(lit, Colour()), std::pair(shaded, Shade)}) {
      if (!part.count) continue;
      if (level < 0) {
        Water(part, light);
        continue;
      }
      auto [road, ground] = Split(part, &LandCorner::road, 0);
      if (road.count) Roads(road, level, light);
      const Land::Layer& layer = mLand.LayerOf(level);
      auto [edge, inner] = Split(ground, &LandCorner::level, float(level) + EdgeShare);
      if (edge.count) Top(edge, level, layer.edge * light, layer.edge * light);
      if (inner.count) Top(inner, level, layer.top[0] * light, layer.top[1] * light);
    }
  }

  // The last road lies uppermost: each takes its part of what the later ones have left.
  void Roads(Patch patch, int level, Colour light) {
    std::vector<const Land::Way*> near;
    for (const Land::Way& road : mLand.roads | std::views::reverse)
      if (mLand.FromRoad(road, patch.Middle()) < 2 * mLand.cell) near.push_back(&road);
    const auto differs = [&](const Land::Way* road) { return road->colour != near.front()->colour; };
    if (std::ranges::none_of(near, differs)) near.clear();  // one colour needs no cut
    for (const Land::Way* road : near) {
      for (int i = 0; i < patch.count; ++i)
        patch.corners[size_t(i)].road = mLand.FromRoad(*road, patch.corners[size_t(i)].at);
      const auto [covered, rest] = Split(patch, &LandCorner::road, 0);
      if (covered.count) Top(covered, level, road->colour * light, road->colour * light);
      patch = rest;
      if (!patch.count) return;
    }
    const Colour paint = RoadAt(patch.Middle()) * light;
    Top(patch, level, paint, paint);
  }

  void Water(const Patch& patch, Colour light) {
    auto [open, shore] = Split(patch, &LandCorner::level, ShoreFrom);
    for (const Patch& part : {open, shore}) {
      const int begin = int(mSurface.vertices.size());
      for (int i = 0; i < part.count; ++i) {
        const LandCorner& corner = part.corners[size_t(i)];
        const float shallow = std::clamp((corner.level + 0.9f) / 0.75f, 0.0f, 1.0f);
        const Colour colour = &part == &shore ? mLand.shore : Lerp(mLand.water[0], mLand.water[1], shallow * shallow);
        mSurface.Add({corner.at.x, -WaterDepth * mLand.step, corner.at.y}, colour * light);
      }
      Fan(begin, part.count);
    }
  }

  void Top(const Patch& patch, int level, Colour one, Colour other) {
    const int first = int(mSurface.vertices.size());
    for (int i = 0; i < patch.count; ++i) {
      const Vec2 at = patch.corners[size_t(i)].at;
      const float share = std::clamp(Noise(at / 7.0f, mLand.seed + 2) * 2.4f - 0.7f, 0.0f, 1.0f);
      mSurface.Add({at.x, float(level) * mLand.step, at.y}, Lerp(one, other, share));
    }
    Fan(first, patch.count);
  }

  Colour RoadAt(Vec2 at) const {
    const Land::Way* nearest = nullptr;
    float distance = 1e9f;
    for (const Land::Way& road : mLand.roads)
      if (const float out = mLand.FromRoad(road, at); out < distance) {
        distance = out;
        nearest = &road;
      }
    return nearest ? nearest->colour : Colour();
  }

  void Fan(int first, int count) {
    for (int i = 2; i < count; ++i) mSurface.AddTriangle(first, first + i - 1, first + i, {0, 1, 0});
  }

  const Land& mLand;
  Vec3 mSun;
  Surface& mSurface;
  std::vector<float> mXs, mZs;
  std::vector<int> mColumns, mRows;  // lines where blocks begin, and the last one
  std::vector<LandCorner> mCorners;
  std::vector<bool> mBusy;  // blocks
};

}  // namespace

void CutLand(const Land& land, Vec3 towardsSun, Surface& into) { Cutter(land, towardsSun, into).Cut(); }

float SurfaceAt(const Land& land, Vec2 point) {
  const float level = std::floor(land.LevelAt(point));
  return (level < 0 ? -WaterDepth : level) * land.step;
}

}  // namespace engine
