#include "engine/land/land_mesh.h"

#include <ranges>

#include "engine/base/parallel.h"

namespace engine {

namespace {

constexpr float WaterDepth = 0.55f;  // below the lowest layer, in steps
constexpr float EdgeShare = 0.1f;    // of a layer's tread that its edge takes
constexpr float ShoreFrom = -0.12f;  // the level where the shallow water along the banks begins
constexpr Colour Shade{0.70f, 0.74f, 0.84f, 1};

struct LandCorner {
  Vec2 at;
  float level;
  float shade;  // layers up to this lie in the shadow of higher ones
  float road;   // from its edge
};
LandCorner Between(const LandCorner& a, const LandCorner& b, float share) {
  return {Lerp(a.at, b.at, share), Lerp(a.level, b.level, share), Lerp(a.shade, b.shade, share),
          Lerp(a.road, b.road, share)};
}

constexpr size_t MostCorners = 20;

// Most patches have three corners, so only those in use are filled and copied.
struct Patch {
  Patch() {}
  Patch(const Patch& other) { *this = other; }
  void operator=(const Patch& other) {
    count = other.count;
    for (size_t i = 0; i < size_t(count); ++i) corners[i] = other.corners[i];
  }

  std::array<LandCorner, MostCorners> corners;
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
  for (int i = 0; i < patch.count; ++i) {
    const LandCorner &a = patch.corners[size_t(i)], &b = patch.corners[size_t(i + 1 < patch.count ? i + 1 : 0)];
    const bool below = a.*value < limit;
    (below ? parts.first : parts.second).Add(a);
    if (below == (b.*value < limit)) continue;
    const LandCorner cut = Between(a, b, (limit - a.*value) / (b.*value - a.*value));
    parts.first.Add(cut);
    parts.second.Add(cut);
  }
  return parts;
}

// The corners that outlines are cut between. The grid is fine everywhere, but only blocks of it that some line runs
// through are cut cell by cell.
class Grid {
 public:
  Grid(const Land& land, Vec3 towardsSun) : mLand(land), mSun(towardsSun) {
    MakeLines(mLand.area.left, mLand.area.right, mXs, columns);
    MakeLines(mLand.area.bottom, mLand.area.top, mZs, rows);
    MeasureCorners();
    const auto mark = [&] {
      mBusy.assign(rows.size() * columns.size(), false);
      EachBlock([&](int x, int z) { mBusy[size_t(z) * columns.size() + size_t(x)] = !Even(x, z); });
    };
    mark();
    AddShade();
    mark();
  }

  std::vector<int> columns, rows;  // lines where blocks begin, and the last one

  const LandCorner& At(int x, int z) const { return mCorners[size_t(z) * mXs.size() + size_t(x)]; }
  bool IsBusy(int x, int z) const {
    return x >= 0 && z >= 0 && x + 1 < int(columns.size()) && z + 1 < int(rows.size()) &&
           mBusy[size_t(z) * columns.size() + size_t(x)];
  }

 private:
  static constexpr int BlockSize = 4;
  static constexpr int LongestShadow = 3;  // layers
  static constexpr float Lit = -9, Unknown = -8;

  // Makes the grid's lines along one axis: evenly spaced over the area, farther and farther apart beyond it. `blocks`
  // gets the indices of the lines at which blocks begin.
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

  // A corner's distance from the roads counts only where a road may reach one of its neighbours.
  void MeasureCorners() {
    const auto widerGap = [](const std::vector<float>& lines, size_t i) {
      return std::max(lines[i] - lines[i - (i > 0)], lines[i + (i + 1 < lines.size())] - lines[i]);
    };
    float wobble = 0;
    for (const Land::Way& road : mLand.roads) {
      wobble = std::max(wobble, road.wobble);
      mNarrowest = std::min(mNarrowest, road.Narrowest());
    }
    mCorners.resize(mZs.size() * mXs.size());
    InParallel(int(mZs.size()), [&](int z) {
      const size_t row = size_t(z);
      for (size_t column = 0; column < mXs.size(); ++column) {
        const Vec2 at{mXs[column], mZs[row]};
        const float enough = widerGap(mXs, column) + widerGap(mZs, row) + 2 * wobble;
        mCorners[row * mXs.size() + column] = {at, mLand.LevelAt(at), Lit, mLand.FromRoad(at, enough)};
      }
    });
  }

  template <class F>
  void EachBlock(F&& f) {
    for (int z = 0; z + 1 < int(rows.size()); ++z)
      for (int x = 0; x + 1 < int(columns.size()); ++x) f(x, z);
  }
  template <class F>
  void EachCorner(int x, int z, F&& f) {
    for (int row = rows[size_t(z)]; row <= rows[size_t(z) + 1]; ++row)
      for (int column = columns[size_t(x)]; column <= columns[size_t(x) + 1]; ++column)
        f(mCorners[size_t(row) * mXs.size() + size_t(column)]);
  }

  bool NearBusy(int x, int z) const {
    for (int i = 0; i < 9; ++i)
      if (IsBusy(x + i % 3 - 1, z + i / 3 - 1)) return true;
    return false;
  }

  // Whether a block has one colour all over. A narrow road may pass between corners that all lie beside it.
  bool Even(int x, int z) {
    const int column = columns[size_t(x)], row = rows[size_t(z)];
    const float layer = std::floor(At(column, row).level),
                unseen = std::max(glm::distance(At(column, row).at, At(column + 1, row + 1).at) - mNarrowest, 0.0f) / 2;
    bool even = true;
    EachCorner(x, z, [&](const LandCorner& corner) {
      const float into = corner.level - layer;
      even &= corner.road > unseen && corner.shade < layer &&
              (layer < 0 ? into < 1 + ShoreFrom : into >= EdgeShare && into < 1);
    });
    return even;
  }

  // Computes the shade of the corners in busy blocks and beside them: elsewhere no outline runs.
  void AddShade() {
    EachBlock([&](int x, int z) {
      if (NearBusy(x, z)) EachCorner(x, z, [](LandCorner& corner) { corner.shade = Unknown; });
    });
    InParallel(int(mZs.size()), [&](int row) {
      for (int column = 0; column < int(mXs.size()); ++column)
        if (LandCorner& corner = mCorners[size_t(row) * mXs.size() + size_t(column)]; corner.shade == Unknown)
          corner.shade = ShadeAt(column, row);
    });
  }

  float ShadeAt(int column, int row) const {
    const Vec2 ahead = Vec2(mSun.x, mSun.z) * (mLand.step / mSun.y);  // what throws one layer's shadow here
    const float highest = HighestTowards(column, row, ahead * float(LongestShadow));
    float shade = Lit;
    for (int i = 1; i <= LongestShadow && highest - float(i) > shade; ++i)
      shade = std::max(shade, mLand.LevelAt(At(column, row).at + ahead * float(i)) - float(i));
    return shade;
  }

  // A height above all levels on the way from a corner in this direction. The grid cannot tell how far a top rises
  // between its lines, so it adds half a layer.
  float HighestTowards(int column, int row, Vec2 way) const {
    constexpr float Unseen = 0.5f;  // layers
    if (!mLand.area.Contains(At(column, row).at)) return Land::Far;
    const auto lines = [&](int from, float length, size_t count) {
      const int upTo = from + int(std::copysign(std::abs(length) / mLand.cell + 1.25f, length));
      return std::pair(std::max(std::min(from, upTo), 0), std::min(std::max(from, upTo), int(count) - 1));
    };
    const auto [left, right] = lines(column, way.x, mXs.size());
    const auto [near, far] = lines(row, way.y, mZs.size());
    float highest = -1;
    for (int z = near; z <= far; ++z)
      for (int x = left; x <= right; ++x) highest = std::max(highest, At(x, z).level);
    return highest + Unseen;
  }

  const Land& mLand;
  const Vec3 mSun;
  std::vector<float> mXs, mZs;
  std::vector<LandCorner> mCorners;
  std::vector<bool> mBusy;       // blocks
  float mNarrowest = Land::Far;  // width of a road
};

// Cuts some rows of blocks.
class Cutter {
 public:
  Cutter(const Land& land, const Grid& grid, Surface::Faces& into) : mLand(land), mGrid(grid), mFaces(into) {}

  void Cut(int fromRow, int endRow) {
    for (int z = fromRow; z < endRow; ++z)
      for (int x = 0; x + 1 < int(mGrid.columns.size()); ++x) mGrid.IsBusy(x, z) ? CutCells(x, z) : CutWhole(x, z);
  }

 private:
  void CutCells(int x, int z) {
    FindRoads(mGrid.At(mGrid.columns[size_t(x)], mGrid.rows[size_t(z)]).at,
              mGrid.At(mGrid.columns[size_t(x) + 1], mGrid.rows[size_t(z) + 1]).at);
    for (int row = mGrid.rows[size_t(z)]; row < mGrid.rows[size_t(z) + 1]; ++row)
      for (int column = mGrid.columns[size_t(x)]; column < mGrid.columns[size_t(x) + 1]; ++column) {
        const LandCorner &a = mGrid.At(column, row), &b = mGrid.At(column + 1, row), &c = mGrid.At(column + 1, row + 1),
                         &d = mGrid.At(column, row + 1);
        const bool turned = (column + row) % 2;
        Triangle(a, b, turned ? c : d);
        Triangle(turned ? a : b, c, d);
      }
  }

  // Finds the roads that come near the block between these corners.
  void FindRoads(Vec2 from, Vec2 upTo) {
    mRoads.clear();
    for (const Land::Way& road : mLand.roads) {
      const float reach = glm::distance(from, upTo) / 2 + 2 * mLand.cell + road.wobble;
      if (mLand.FromRoad(road, (from + upTo) / 2.0f, reach) < reach) mRoads.push_back(&road);
    }
  }

  // Halves a triangle until no road falls between its corners. Whether an edge is halved depends on that edge alone, so
  // that both its neighbours do it and no gap opens. The longest goes first, or splinters would remain.
  void Triangle(const LandCorner& a, const LandCorner& b, const LandCorner& c, int halvings = 12) {
    const std::array corners{&a, &b, &c};
    float longest = 0;
    size_t first = 0;
    for (size_t i = 0; i < 3; ++i) {
      const LandCorner &from = *corners[i], &upTo = *corners[(i + 1) % 3];
      const float length = glm::distance(from.at, upTo.at);
      if (length <= longest || !HidesRoad(from, upTo, length)) continue;
      longest = length;
      first = i;
    }
    if (longest > 0 && halvings > 0) {
      const LandCorner &from = *corners[first], &upTo = *corners[(first + 1) % 3],
                       &opposite = *corners[(first + 2) % 3];
      LandCorner middle = Between(from, upTo, 0.5f);
      middle.road = mLand.FromRoad(middle.at, 4 * mLand.cell);
      Triangle(from, middle, opposite, halvings - 1);
      return Triangle(middle, upTo, opposite, halvings - 1);
    }
    Patch patch;
    for (const LandCorner* corner : corners) patch.Add(*corner);
    Layers(patch);
  }

  // Whether the edge of a road between two corners is not where their distances from it say: the road is narrower than
  // the grid, or winds.
  bool HidesRoad(const LandCorner& a, const LandCorner& b, float length) const {
    if (length < mLand.cell / 4 || std::min(a.road, b.road) > length / 2) return false;
    const Vec2 middle = (a.at + b.at) / 2.0f;
    return std::ranges::any_of(mRoads, [&](const Land::Way* near) {
      const Land::Way& road = *near;
      const float there = mLand.FromRoad(road, middle, length);
      if (std::abs(there) > length / 2) return false;
      const float one = mLand.FromRoad(road, a.at, 2 * length), other = mLand.FromRoad(road, b.at, 2 * length);
      const auto [low, high] = std::minmax({one, there, other});
      if (high < 0 || (low > 0 && std::min(one, other) + there + road.Narrowest() > length / 2)) return false;
      return std::abs((one + other) / 2 - there) > mLand.cell / 10;
    });
  }

  // Cuts a block into triangles from its middle to all corners around it that neighbours have, so that no gap opens
  // between them.
  void CutWhole(int x, int z) {
    const int left = mGrid.columns[size_t(x)], right = mGrid.columns[size_t(x) + 1], near = mGrid.rows[size_t(z)],
              far = mGrid.rows[size_t(z) + 1];
    Patch patch;
    patch.Add(Between(mGrid.At(left, near), mGrid.At(right, far), 0.5f));
    const auto side = [&](int fromX, int fromZ, int upToX, int upToZ, bool all) {
      const int steps = std::max(std::abs(upToX - fromX), std::abs(upToZ - fromZ));
      for (int i = 0; i < steps; i += all ? 1 : steps)
        patch.Add(mGrid.At(fromX + (upToX - fromX) * i / steps, fromZ + (upToZ - fromZ) * i / steps));
    };
    side(left, near, right, near, mGrid.IsBusy(x, z - 1));
    side(right, near, right, far, mGrid.IsBusy(x + 1, z));
    side(right, far, left, far, mGrid.IsBusy(x, z + 1));
    side(left, far, left, near, mGrid.IsBusy(x - 1, z));
    patch.Add(patch.corners[1]);
    Layer(patch, int(std::floor(patch.corners[1].level)));
  }

  void Layers(Patch patch) {
    const auto [low, high] = patch.Range(&LandCorner::level);
    for (int level = Floor(low); patch.count; ++level) {
      auto [here, above] = Split(patch, &LandCorner::level, float(level + 1));
      if (here.count) Layer(here, level);
      if (here.count && above.count) Side(above, level + 1);
      patch = above;
      if (float(level) > high) break;
    }
  }

  // Adds the upright face below the line where a layer begins.
  void Side(const Patch& above, int level) {
    std::array<Vec2, 2> line;
    size_t ends = 0;
    for (size_t i = 0; i < size_t(above.count) && ends < 2; ++i)
      if (std::abs(above.corners[i].level - float(level)) < 1e-4f) line[ends++] = above.corners[i].at;
    if (ends < 2 || line[0] == line[1]) return;
    const bool steps = mLand.FromRoad(line[0], 0) < 0;
    const Colour side = steps ? RoadAt(line[0]) * Colour{0.86f, 0.84f, 0.84f, 1} : mLand.LayerOf(level).side,
                 foot = side * Colour{0.78f, 0.76f, 0.8f, 1};
    const float top = float(level) * mLand.step, bottom = top - mLand.step;
    const Surface::Corner face[] = {{{line[0].x, top, line[0].y}, side},
                                    {{line[1].x, top, line[1].y}, side},
                                    {{line[1].x, bottom, line[1].y}, foot},
                                    {{line[0].x, bottom, line[0].y}, foot}};
    Vec2 out = glm::normalize(Vec2(line[1].y - line[0].y, line[0].x - line[1].x));
    if (glm::dot(out, line[0] - above.Middle()) < 0) out = -out;
    mFaces.AddFan(face, {out.x, 0, out.y});
  }

  void Layer(const Patch& patch, int level) {
    const auto [lit, shaded] = Split(patch, &LandCorner::shade, float(level));
    if (lit.count) level < 0 ? Water(lit, Colour()) : Ground(lit, level, Colour());
    if (shaded.count) level < 0 ? Water(shaded, Shade) : Ground(shaded, level, Shade);
  }

  void Ground(const Patch& patch, int level, Colour light) {
    const auto [road, ground] = Split(patch, &LandCorner::road, 0);
    if (road.count) Roads(road, level, light);
    const Land::Layer& layer = mLand.LayerOf(level);
    const auto [edge, inner] = Split(ground, &LandCorner::level, float(level) + EdgeShare);
    Plain(edge, level, layer.edge * light);
    Face(inner, float(level), [&](const LandCorner& corner) {
      const float share = std::clamp(Noise(corner.at / 7.0f, mLand.seed + 2) * 2.4f - 0.7f, 0.0f, 1.0f);
      return Lerp(layer.top[0], layer.top[1], share) * light;
    });
  }

  // Adds the roads that cross a patch. The last road lies uppermost: each takes its part of what the later ones have
  // left.
  void Roads(Patch patch, int level, Colour light) {
    const Vec2 middle = patch.Middle();
    float radius = 0;
    for (int i = 0; i < patch.count; ++i) radius = std::max(radius, glm::distance(patch.corners[size_t(i)].at, middle));
    const float close = 2 * mLand.cell;
    mNear.clear();
    for (const Land::Way* road : mRoads | std::views::reverse)
      if (mLand.FromRoad(*road, middle, close) < close) mNear.push_back(road);
    const auto differs = [&](const Land::Way* road) { return road->colour != mNear.front()->colour; };
    if (!mNear.empty() && std::ranges::none_of(mNear, differs))
      return Plain(patch, level, mNear.front()->colour * light);  // one colour needs no cut
    for (const Land::Way* road : mNear) {
      for (LandCorner& corner : std::span(patch.corners).first(size_t(patch.count)))
        corner.road = mLand.FromRoad(*road, corner.at, close + radius + 2 * road->wobble);
      const auto [covered, rest] = Split(patch, &LandCorner::road, 0);
      Plain(covered, level, road->colour * light);
      patch = rest;
      if (!patch.count) return;
    }
    Plain(patch, level, RoadAt(patch.Middle()) * light);
  }

  void Water(const Patch& patch, Colour light) {
    const auto [open, shore] = Split(patch, &LandCorner::level, ShoreFrom);
    Face(open, -WaterDepth, [&](const LandCorner& corner) {
      const float shallow = std::clamp((corner.level + 0.9f) / 0.75f, 0.0f, 1.0f);
      return Lerp(mLand.water[0], mLand.water[1], shallow * shallow) * light;
    });
    Face(shore, -WaterDepth, [&](const LandCorner&) { return mLand.shore * light; });
  }

  void Plain(const Patch& patch, int level, Colour colour) {
    Face(patch, float(level), [&](const LandCorner&) { return colour; });
  }

  // Adds a level face at this height, which is counted in steps.
  template <class F>
  void Face(const Patch& patch, float steps, F&& colourOf) {
    if (!patch.count) return;
    for (size_t i = 0; i < size_t(patch.count); ++i) {
      const LandCorner& corner = patch.corners[i];
      mFace[i] = {{corner.at.x, steps * mLand.step, corner.at.y}, colourOf(corner)};
    }
    mFaces.AddFan(std::span(mFace).first(size_t(patch.count)), {0, 1, 0});
  }

  Colour RoadAt(Vec2 at) const {
    const Land::Way* nearest = nullptr;
    float distance = Land::Far;
    for (const Land::Way& road : mLand.roads)
      if (const float out = mLand.FromRoad(road, at, distance); out < distance) {
        distance = out;
        nearest = &road;
      }
    return nearest ? nearest->colour : Colour();
  }

  const Land& mLand;
  const Grid& mGrid;
  Surface::Faces& mFaces;
  std::array<Surface::Corner, MostCorners> mFace;  // these two only keep their memory from patch to patch
  std::vector<const Land::Way*> mNear;
  std::vector<const Land::Way*> mRoads;  // near the block that is being cut
};

}  // namespace

void CutLand(const Land& land, Vec3 towardsSun, Surface& into) {
  const Grid grid(land, towardsSun);
  const int rows = int(grid.rows.size()) - 1, bands = std::min(rows, 8);
  std::vector<Surface::Faces> faces{size_t(bands), Surface::Faces(into)};
  InParallel(bands, [&](int i) { Cutter(land, grid, faces[size_t(i)]).Cut(rows * i / bands, rows * (i + 1) / bands); });
  for (Surface::Faces& band : faces) into.Add(std::move(band));
}

float SurfaceAt(const Land& land, Vec2 point) {
  const float level = std::floor(land.LevelAt(point));
  return (level < 0 ? -WaterDepth : level) * land.step;
}

}  // namespace engine
