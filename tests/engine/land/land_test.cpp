// The shape of landscapes, the faces they are cut into, and what moves in them.
#include <gmock/gmock.h>

#include <map>

#include "engine/base/log.h"
#include "engine/draw/model.h"
#include "engine/land/land_mesh.h"
#include "engine/land/landscape.h"
#include "engine/land/motion.h"
#include "engine/scene/engine.h"
#include "engine/scene/templates.h"

namespace engine {
namespace {

constexpr std::string_view Layers =
    R"("layers": [{ "top": ["#80A060", "#90B070"], "edge": "#D0D0A0", "side": "#B09070" }])";
// A hill's `top` and a pit's `floor` count layers of height `step`: 3 layers of 2 make the top 6
// high, and floor 1 lies at 2. The place 13 from the hill's middle is still on its first layer,
// the one 8 away on its third.
constexpr std::string_view Valley = R"(
  "area": [-40, -40, 40, 40], "reach": 60, "cell": 1, "step": 2, "wobble": 0,
  "hills": [{ "at": [20, 20], "size": [14, 14], "top": 3, "slope": 2 }],
  "pits": [{ "at": [20, 20], "size": [4, 4], "floor": 1, "slope": 0.5 }],
  "water": { "colours": ["#204060", "#4080A0"], "edge": "#FFFFFF",
             "ways": [{ "points": [[-100, -20], [100, -20]], "width": 10, "bank": 2 }] },
  "roads": [{ "name": "lane", "points": [[-30, 0], [0, 5], [30, 0]], "width": 3, "colour": "#E0C090" }])";

constexpr Vec3 Sun{-0.4f, 0.8f, -0.4f};

// Adds the layers and the outer braces, so `content` must be bare members of a JSON object,
// without braces or a comma at the end.
std::shared_ptr<const Land> Make(std::string_view content) {
  return Land::Parse("test", fmt::format("{{ {}, {} }}", Layers, content));
}

TEST(Land, HillsPitsAndRiversGiveItsHeights) {
  const auto land = Make(Valley);
  const struct {
    const char* what;
    Vec2 at;
    float height;
  } cases[] = {{"open ground", {-20, 20}, 0},    {"first layer of the hill", {20, 33}, 2},
               {"top of the hill", {20, 28}, 6}, {"floor of the pit", {20, 20}, 2},
               {"beyond the bank", {0, -10}, 0}, {"far away", {-90, 90}, 0}};
  for (const auto& c : cases) EXPECT_EQ(land->HeightAt(c.at), c.height) << c.what;
  EXPECT_LT(land->LevelAt({0, -20}), 0);
  EXPECT_LT(SurfaceAt(*land, {0, -20}), 0) << "water lies below the land";
  EXPECT_LT(land->FromRoad({0, 5}), 0);
  // The nearest place on the road's middle line is (0, 5), 10 away. Half the width of 3 is taken
  // off, which leaves 8.5; on the road itself the distance is negative.
  EXPECT_NEAR(land->FromRoad({0, 15}), 8.5, 0.1);
}

using Triangle = std::array<Vec3, 3>;

// Copies the corners out of the meshes before Engine::Reset, which clears the scene they belong
// to. Objects that a test made earlier do not outlast this call either.
std::vector<Triangle> TrianglesOf(const std::function<void(Surface&)>& fill) {
  Object& object = Object::Make("land");
  Surface surface(object, Sun, 36);
  fill(surface);
  surface.Finish();
  std::vector<Triangle> triangles;
  for (const Mesh* mesh : object.AllBelow<Mesh>())
    for (size_t i = 0; i < mesh->triangles.size(); ++i) {
      if (i % 3 == 0) triangles.emplace_back();
      triangles.back()[i % 3] = mesh->vertices.at(size_t(mesh->triangles[i]));
    }
  Engine::Reset();
  return triangles;
}

std::vector<Triangle> Cut(const Land& land) {
  return TrianglesOf([&](Surface& surface) { CutLand(land, Sun, surface); });
}

// To save time, searches for a distance skip whatever cannot be nearer than `enough`, or than the nearest thing so far.
TEST(Land, ShortCutsChangeNoDistance) {
  const auto land = Make(R"("roads": [
      { "points": [[-30, -20], [25, -18], [28, 0], [-25, 2], [-28, 22], [30, 25]], "width": 3 },
      { "points": [[-5, 10], [5, 12]], "width": 9, "wobble": 2, "taper": 0.5 }])");
  const Land::Way& winding = land->roads[0];
  for (float x = -35; x < 35; x += 1.7f)
    for (float y = -25; y < 30; y += 1.3f) {
      float nearestPoint = Land::Far;
      for (const Vec2 point : winding.points) nearestPoint = std::min(nearestPoint, glm::distance(point, {x, y}));
      // FromRoad measures from the road's edge, so half the width is added to get back to its
      // middle. The road runs through its points, hence its middle cannot be farther away than the
      // nearest of them.
      const float fromMiddle = land->FromRoad(winding, {x, y}) + winding.width / 2;
      ASSERT_LE(fromMiddle, nearestPoint + 1e-4f) << x << ' ' << y;
      // Each road is searched alone here, without a limit, as the measure for the joint search.
      // With a true distance of 4, a limit of 2.5 must give 2.5; with a distance of 1 it must give
      // 1.
      const float whole = std::min(land->FromRoad(winding, {x, y}), land->FromRoad(land->roads[1], {x, y}));
      for (const float enough : {0.0f, 2.5f, Land::Far})
        ASSERT_NEAR(land->FromRoad({x, y}, enough), std::min(whole, enough), 1e-4f) << x << ' ' << y;
    }
}

TEST(Carving, IsSharedBySizesThatLookAlikeAndStandsAsItIsTurned) {
  const auto model =
      ModelData::Parse("post", R"({ "parts": [{ "solid": "round", "size": [1, 2, 1], "at": [3, 1, 0] }] })");
  Carvings carvings;
  // The reference is used until the end of the test, so carvings made later for other sizes must
  // not move this one.
  const Carving& usual = carvings.Of(*model, 1);
  EXPECT_EQ(&carvings.Of(*model, 1.2f), &usual);
  EXPECT_LT(carvings.Of(*model, 0.4f).triangles.size(), usual.triangles.size());
  EXPECT_GT(carvings.Of(*model, 2.5f).triangles.size(), usual.triangles.size());

  // Scaled by 1.2, the part's middle lies 3.6 to the side of the foot and 1.2 above it, and the
  // turn decides on which side. The half sizes become 0.6, 1.2 and 0.6, so a corner is at most
  // about 1.47 from the middle, just within the 1.5 allowed below.
  const Vec3 foot{10, 4, 20}, middle = foot + FromEuler({0, 90, 0}) * Vec3(3, 1, 0) * 1.2f;
  const auto triangles = TrianglesOf([&](Surface& surface) { surface.Add({&usual, foot, 90, 1.2f, Colour()}); });
  EXPECT_EQ(triangles.size() * 3, usual.triangles.size());
  for (const Triangle& triangle : triangles)
    for (const Vec3 corner : triangle) ASSERT_LT(glm::distance(corner, middle), 1.5f);
}

// Seen from above, triangles cover all ground, and no place twice.
TEST(LandMesh, CoversAllGroundOnce) {
  const auto land = Make(Valley);
  double covered = 0, right = 0;
  Vec3 low{1e9f}, high{-1e9f};
  for (const auto& [a, b, c] : Cut(*land)) {
    low = glm::min(low, glm::min(a, glm::min(b, c)));
    high = glm::max(high, glm::max(a, glm::max(b, c)));
    const Vec3 middle = (a + b + c) / 3.0f;
    // The y part of the cross product is twice the area seen from above, so upright faces add
    // nothing. Holes bring the sum below the area of the enclosing rectangle, and overlaps bring
    // it above.
    const double size = std::abs(glm::cross(b - a, c - a).y) / 2;
    covered += size;
    if (std::abs(middle.y - SurfaceAt(*land, {middle.x, middle.z})) < 1e-3f) right += size;
  }
  const double all = double(high.x - low.x) * double(high.z - low.z);
  EXPECT_NEAR(covered / all, 1, 1e-4);
  EXPECT_GT(right / all, 0.98) << "its heights are those that things stand on";
}

// On level ground exactly two triangles must meet at every edge. Otherwise the sky shows through hair-thin gaps.
TEST(LandMesh, HasNoCracks) {
  const auto land = Make(R"("area": [-24, -24, 24, 24], "reach": 30, "cell": 1,
      "roads": [{ "points": [[-20, -10], [3, 4], [22, 8]], "width": 3, "colour": "#E0C090" },
                { "points": [[-18, 4], [0, 12], [17, 15]], "width": 0.6, "colour": "#C0A080" },
                { "points": [[-2, -14], [15, -12]], "width": 2, "taper": 0.5, "colour": "#C0A080" }])");
  const std::vector<Triangle> triangles = Cut(*land);
  using Point = std::pair<int, int>;
  // Corners are rounded to a 500th of a unit, so that tiny differences do not split an edge. The
  // ends of an edge are sorted, so triangles that run along it in opposite directions count for
  // the same entry.
  std::map<std::pair<Point, Point>, int> edges;
  int outer = 0;
  for (const Triangle& triangle : triangles)
    for (const Vec3 vertex : triangle) outer = std::max(outer, int(std::round(vertex.x * 500)));
  for (const Triangle& triangle : triangles)
    for (size_t i = 0; i < 3; ++i) {
      const auto point = [&](size_t corner) {
        const Vec3 at = triangle[corner % 3];
        return Point(int(std::round(at.x * 500)), int(std::round(at.z * 500)));
      };
      const auto [from, upTo] = std::minmax({point(i), point(i + 1)});
      if (from != upTo) ++edges[{from, upTo}];
    }
  int open = 0;
  for (const auto& [edge, faces] : edges) {
    const auto& [from, upTo] = edge;
    // `outer` is taken from the largest x and serves for all four sides, because the land is a
    // square around the origin. An edge along a side has one triangle, an inner edge two, so their
    // counts must be odd and even.
    const bool border = (std::abs(from.first) == outer && from.first == upTo.first) ||
                        (std::abs(from.second) == outer && from.second == upTo.second);
    open += faces % 2 != int(border);  // a triangle without area on an edge counts twice
  }
  EXPECT_EQ(open, 0) << "of " << edges.size();
}

// A road that falls between the corners of the grid would else be torn into shards.
TEST(LandMesh, KeepsNarrowRoadsWhole) {
  const auto land = Land::Parse("test", R"({ "area": [-24, -24, 24, 24], "reach": 30, "cell": 2, "wobble": 0,
      "layers": [{ "top": ["#40A040", "#40A040"], "edge": "#40A040", "side": "#40A040" }],
      "roads": [{ "points": [[-21, -9], [21, 12]], "width": 0.8, "colour": "#FF4040" }] })");
  // The meshes are read here directly, since TrianglesOf returns corners without colours.
  Object& object = Object::Make("land");
  Surface surface(object, Sun, 36);
  CutLand(*land, Sun, surface);
  surface.Finish();
  double painted = 0;
  for (const Mesh* mesh : object.AllBelow<Mesh>())
    for (size_t i = 0; i < mesh->triangles.size(); i += 3) {
      const auto at = [&](size_t corner) { return mesh->vertices.at(size_t(mesh->triangles[i + corner])); };
      const uint32_t colour = mesh->colours.at(size_t(mesh->triangles[i])).bytes;
      // Red is the lowest byte and green the next. The ground has more green than red and the road
      // more red than green, so this picks out the road's triangles.
      if ((colour & 0xFF) > (colour >> 8 & 0xFF)) painted += std::abs(glm::cross(at(1) - at(0), at(2) - at(0)).y) / 2;
    }
  Engine::Reset();
  // The road runs 42 along one axis and 21 along the other, about 46.96 in length, and 0.8 times
  // that is about 37.6.
  const double whole = 0.8 * std::hypot(42, 21);
  EXPECT_NEAR(painted / whole, 1, 0.06);
}

TEST(Land, NamesWhatIsWrong) {
  // The last text has no layers either, yet the number of cells must be what is reported, so that
  // check has to come before the one for layers.
  const struct {
    const char *json, *fault;
  } cases[] = {
      {"", "parse error"},
      {"{}", "layers"},
      {R"({ "layers": [] })", "no layers"},
      {R"({ "layers": [{ "top": ["red", "#FFFFFF"], "edge": "#FFFFFF", "side": "#FFFFFF" }] })",
       "\"red\" is no colour"},
      {R"({ "area": [0, 0, 9000, 9000], "cell": 1 })", "too many cells"},
  };
  for (const auto& c : cases) {
    std::string fault;
    try {
      Land::Parse("test", c.json);
    } catch (const std::exception& error) {
      // If nothing is thrown, `fault` stays empty and the check of its beginning fails.
      fault = error.what();
    }
    EXPECT_TRUE(fault.starts_with("land test: ")) << fault;
    EXPECT_THAT(fault, testing::HasSubstr(c.fault));
  }
}

TEST(Land, RefusesFieldsThatNobodyReads) {
  // The second road spells the field "color". Roads are counted from 0 in the message, hence
  // /roads/1.
  const auto read = [] {
    Make(
        R"("roads": [{ "points": [[0, 0], [9, 1]], "width": 2 }, { "points": [[0, 0], [9, 1]], "color": "#D9BE8E" }])");
  };
  EXPECT_THAT(read, testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("there is no field /roads/1/color")));
}

class WorldTest : public testing::Test {
 protected:
  ~WorldTest() override { Engine::Reset(); }
};

TEST_F(WorldTest, SwayComesBackToItsPlace) {
  Object& object = Object::Make("boat");
  object.SetPosition({3, 1, 2});
  Sway& sway = object.Add<Sway>();
  sway.by = {4, 0, 0};
  // The swing takes 2 seconds there and back on both sides. After 0.5, a quarter of that, the boat
  // is at its farthest, 3 + 4 = 7; after 1 it passes its starting place again.
  sway.seconds = Vec3(2);
  Engine::Step(0.25f);
  Engine::Step(0.25f);
  EXPECT_NEAR(object.Position().x, 7, 1e-3);
  Engine::Step(0.25f);
  Engine::Step(0.25f);
  EXPECT_NEAR(object.Position().x, 3, 1e-3);
}

}  // namespace
}  // namespace engine
