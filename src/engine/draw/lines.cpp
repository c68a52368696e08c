/*
 * Keeps a list of timed lines in world space and turns them into thin quads facing the camera. Add
 * and AddLoop fill the list; Draw first drops what has expired, then hands the rest to the view as
 * one drawing.
 */
#include "engine/draw/lines.h"

#include "engine/base/clock.h"
#include "engine/draw/shape.h"
#include "engine/draw/visible.h"

namespace engine {

namespace {

struct Line {
  Vec3 from, to;
  uint32_t colour;
  double until;
  int64_t frame;  // in which it was added
};

}  // namespace

static std::vector<Line> lines;

void Lines::Add(Vec3 from, Vec3 to, Colour colour, float seconds) {
  lines.push_back({from, to, Pack(colour), Time::realNow + seconds, Time::frame});
}

void Lines::AddLoop(std::span<const Vec3> points, Colour colour, float seconds) {
  // The remainder joins the last point to the first: three points give 0-1, 1-2 and 2-0.
  for (size_t i = 0; i < points.size(); ++i) Add(points[i], points[(i + 1) % points.size()], colour, seconds);
}

void Lines::Clear() { lines.clear(); }

void Lines::Draw(SceneView& view) {
  // Both tests must hold, so a line with 0 seconds still shows in the frame that added it.
  std::erase_if(lines, [](const Line& line) { return line.until < Time::realNow && line.frame < Time::frame; });
  if (lines.empty()) return;
  static Drawing drawing;
  drawing.Clear();
  const std::span<Corner> corners = drawing.Add(int(lines.size()));
  for (size_t i = 0; i < lines.size(); ++i) {
    const Line& line = lines[i];
    const Vec3 across = glm::cross(line.to - line.from, view.forward);
    // A line without length, or one along the view, has no sideways direction; normalising zero
    // would give NaN.
    const Vec3 side = glm::dot(across, across) > 0 ? glm::normalize(across) : Vec3(0);
    const Vec3 a = side / view.PixelsAt(line.from), b = side / view.PixelsAt(line.to);  // two pixels wide
    const Vec3 at[] = {line.from - a, line.from + a, line.to + b, line.to - b};
    const std::span<Corner> four = corners.subspan(i * 4, 4);
    SetCorners(four, Atlas::White(), {});
    for (size_t j = 0; j < 4; ++j) {
      four[j].at = at[j];
      four[j].colour = line.colour;
    }
  }
  view.above.Add(drawing, Mat4(1), {INT64_MAX, {}});
}

}  // namespace engine
