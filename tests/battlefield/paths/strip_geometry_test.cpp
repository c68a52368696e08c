/*
 * Checks the geometry of the paths a player draws: how fed points become curves, samples and way
 * points, how samples become a ribbon with an arrow head, and where a path is cut at the border.
 * It is plain arithmetic without a battle or a window, so the tests feed in points and compare
 * numbers.
 */
#include "battlefield/paths/strip_geometry.h"

#include <gtest/gtest.h>

#include "battlefield/paths/start_path.h"

namespace battlefield {
namespace {

using engine::Vec2;
using engine::Vec3;

// Takes the nearest of the segments between way points. The clamp keeps the closest place on the
// segment, so beyond an end the distance is to that end. Fewer than two way points make no segment
// and give infinity.
float DistanceFromLine(const DrawnLine& line, Vec2 point) {
  const std::vector<Vec2> points = line.EvenPoints();
  float nearest = INFINITY;
  for (size_t i = 1; i < points.size(); ++i) {
    const Vec2 way = points[i] - points[i - 1];
    const float share = std::clamp(glm::dot(point - points[i - 1], way) / glm::dot(way, way), 0.0f, 1.0f);
    nearest = std::min(nearest, glm::distance(point, points[i - 1] + way * share));
  }
  return nearest;
}

TEST(DrawnLine, TakesPointsAtItsSpacingUpToItsLongest) {
  DrawnLine line;
  line.maxLength = 20;
  // At 0.9 nothing is added, being less than one unit; 3.5 adds three units and leaves 0.5 unused.
  // 22 is taken whole because the line was still shorter than 20 before it, and 30 is refused
  // because it is now longer.
  const struct {
    Vec2 point;
    bool changes;
    float length;
  } feeds[] = {{{0, 0}, false, 0},    {{0.9f, 0}, false, 0}, {{3.5f, 0}, true, 3},
               {{3.9f, 0}, false, 3}, {{22, 0}, true, 22},   {{30, 0}, false, 22}};
  for (const auto& feed : feeds) {
    EXPECT_EQ(line.FeedPoint(feed.point), feed.changes) << feed.point.x;
    EXPECT_NEAR(line.TotalLength(), feed.length, 0.01) << feed.point.x;
  }
  line.Clear();
  EXPECT_FALSE(line.FeedPoint({50, 50}));
  EXPECT_EQ(line.TotalLength(), 0);
}

TEST(DrawnLine, FollowsAWindingFingerSmoothlyAndLeavesEarlierCurvesAlone) {
  const auto finger = [](int step) { return Vec2(float(step) * 1.5f, 12 * std::sin(float(step) * 0.15f)); };
  DrawnLine line;
  for (int step = 0; step <= 40; ++step) line.FeedPoint(finger(step));
  const std::vector<DrawnLine::Curve> half = line.Curves();
  for (int step = 41; step <= 80; ++step) line.FeedPoint(finger(step));

  const auto& curves = line.Curves();
  ASSERT_GT(half.size(), 2u);
  // The last curve of the first half is left out, since the next point may still reshape it.
  EXPECT_TRUE(std::equal(half.begin(), half.end() - 1, curves.begin()));
  EXPECT_EQ(line.Samples().size(), curves.size() * 10 + 1);
  for (int step = 0; step < 80; ++step) EXPECT_LT(DistanceFromLine(line, finger(step)), 0.4f) << step;
  for (size_t i = 1; i < curves.size(); ++i) {
    EXPECT_EQ(curves[i][0], curves[i - 1][3]);
    const Vec2 arriving = glm::normalize(curves[i - 1][3] - curves[i - 1][2]);
    EXPECT_GT(glm::dot(arriving, glm::normalize(curves[i][1] - curves[i][0])), 0.999f) << i;
  }
}

TEST(DrawnLine, StaysNearAFingerThatScribblesAndTurnsOnTheSpot) {
  DrawnLine line;
  uint32_t chance = 1;
  // A fixed seed and unsigned overflow make the same scribble on each run. The top four bits give
  // 0 to 15, so the points surround the middle 7.5; the corners are 10.6 away, and 13 allows a
  // small overshoot.
  const auto draw = [&] { return float((chance = chance * 1664525 + 1013904223) >> 28); };
  for (const Vec2 point : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 0), Vec2(10, 0), Vec2(0, 0)}) line.FeedPoint(point);
  for (int i = 0; i < 200; ++i) line.FeedPoint({draw(), draw()});
  for (const StripSample& sample : line.Samples()) {
    ASSERT_NEAR(glm::length(sample.normal), 1, 1e-3);
    ASSERT_LT(glm::distance(sample.point, Vec3(7.5f, 0, 7.5f)), 13);
  }
  for (const Vec2 point : line.EvenPoints()) ASSERT_LT(glm::distance(point, Vec2(7.5f)), 13);
}

TEST(DrawnLine, GivesAWayPointEveryTwoUnits) {
  for (const auto& [length, count] : {std::pair(1.5f, 1), {3.0f, 2}, {5.0f, 3}, {41.0f, 21}}) {
    DrawnLine line;
    line.FeedPoint({10, 10});
    line.FeedPoint({10, 10 + length});
    const std::vector<Vec2> points = line.EvenPoints();
    ASSERT_EQ(std::ssize(points), count) << length;
    // A length of 5 gives three points at 10, 12.5 and 15: they are spread evenly from end to end
    // rather than set exactly 2 apart.
    for (int i = 1; i < count; ++i) EXPECT_NEAR(points[i].y, 10 + length * float(i) / float(count - 1), 0.01);
  }
}

TEST(ArcLine, RisesOverItsChordAndStopsShortOfTheEnd) {
  ArcLine arc;
  arc.FeedPoint({0, 0});
  EXPECT_EQ(arc.TotalLength(), 0);
  arc.FeedPoint({20, 0});
  ASSERT_EQ(arc.Samples().size(), 31u);
  EXPECT_NEAR(arc.TotalLength(), 21.881, 0.002);
  EXPECT_LT(glm::distance(arc.Samples().back().point, Vec3(17.462f, 4.496f, 0)), 0.002f);
  EXPECT_LT(arc.EndDirection().y, 0);

  // The first point stays the start and later ones move the end. A chord of 7 still gives an arc,
  // one of 4 gives none.
  arc.FeedPoint({0, 7});
  EXPECT_GT(arc.TotalLength(), 2) << "a short arc still has a shape";
  arc.FeedPoint({4, 0});
  EXPECT_EQ(arc.TotalLength(), 0);
}

TEST(RibbonMesh, NarrowsAndFadesAlongItsLength) {
  const struct {
    float along, width, alpha;
  } cases[] = {{0, 4, 0}, {1, 3.3675f, 0.5f}, {2.5f, 3, 1}, {10, 2, 1}, {42.5f, 2, 0.5f}, {45, 2, 0}, {50, 2, 0}};
  std::vector<StripSample> samples;
  for (const auto& one : cases) samples.push_back({{one.along, 0, 0}, {0, 0, 1}, one.along});
  const StripMesh mesh = RibbonMesh(samples, {.start = 4, .end = 2});
  for (size_t i = 0; i < samples.size(); ++i) {
    SCOPED_TRACE(cases[i].along);
    EXPECT_NEAR(mesh.vertices[2 * i].z - mesh.vertices[2 * i + 1].z, cases[i].width, 1e-3);
    EXPECT_FLOAT_EQ(mesh.colours[2 * i + 1].a, cases[i].alpha);
    EXPECT_EQ(mesh.uvs[2 * i + 1], Vec2(1, cases[i].along * 0.15f));
  }
  EXPECT_EQ(mesh.triangles.size(), 36u);
}

TEST(ArrowHeadMesh, LiesBackwardsFromTheRibbonsEnd) {
  // The ribbon's end is 2 wide around (10, 0, 0). The head reaches 4 back to x = 6 and 2 out to z
  // = 3; the direction's length of 3 has no effect.
  const StripMesh head = ArrowHeadMesh({10, 0, 1}, {10, 0, -1}, {3, 0, 0}, 4, 2);
  EXPECT_EQ(head.vertices[3], Vec3(10, 0, 0));
  EXPECT_EQ(head.vertices[0], Vec3(6, 0, 3));
  EXPECT_EQ(head.vertices[5], Vec3(10, 0, -3));
}

TEST(ClipAtBorder, EndsAPathWhereItLeavesThePlayableArea) {
  const struct {
    const char* what;
    Vec2 from, to;
    std::optional<Vec2> end;
  } cases[] = {{"inside", {100, 50}, {120, 60}, {}},
               {"onto the border", {100, 50}, {193, 89}, {}},
               {"far beyond: the crossing", {100, 77}, {120, 97}, Vec2(112, 89)},
               {"beyond the low side", {17, 40}, {-3, 50}, Vec2(7, 45)},
               {"just beyond: clamped", {100, 88}, {102, 90}, Vec2(102, 89)},
               {"from the border outwards", {193, 50}, {199, 50}, Vec2(193, 50)},
               {"from outside", {196, 92}, {210, 99}, Vec2(193, 89)}};
  for (const auto& [what, from, to, end] : cases) {
    // The border lies 7 inside the 200 by 96 area, at 7 to 193 and 7 to 89. From (100, 77) to
    // (120, 97) the line meets y = 89 after 12 of 20 units, hence (112, 89). A path that ends
    // inside or on the border gives no value.
    const auto clipped = ClipAtBorder(core::FVector2::FromVector2(from), core::FVector2::FromVector2(to), 200, 96);
    ASSERT_EQ(clipped.has_value(), end.has_value()) << what;
    if (end) EXPECT_LT(glm::distance(core::FVector2::ToVector2(*clipped), *end), 0.02f) << what;
  }
}

}  // namespace
}  // namespace battlefield
