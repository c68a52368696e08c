/*
 * Answers how high a land is at a point and how far the point lies from roads and water, and reads
 * lands from JSON. No heights are stored: LevelAt works them out from hills, pits and rivers, with
 * noise that depends on place and seed alone, so equal questions get equal answers. Parse and Load
 * both go through ReadLand, which also prepares the bounds and directions that the measuring
 * relies on. Reading takes the known fields out of the JSON, and what is left over at the end is
 * an error.
 */
#include "engine/land/land.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "engine/base/resources.h"

namespace engine {

using Json = nlohmann::json;

// 24 random bits that follow from the place and the seed, for one place or for several at once.
template <class T>
static T Mixed(T x, T y, int seed) {
  T h = x * 0x8DA6B343u ^ y * 0xD8163841u ^ uint32_t(seed) * 0xCB1AB31Fu;
  h = (h ^ h >> 15) * 0x2C1B3C6Du;
  h = (h ^ h >> 12) * 0x297A2D39u;
  return (h ^ h >> 15) >> 8;
}

// A float holds 24 bits exactly, so the result stays below 1: at most 16777215 / 16777216.
float Chance(int x, int y, int seed) { return float(Mixed(uint32_t(x), uint32_t(y), seed)) / float(1 << 24); }

float Noise(Vec2 at, int seed) {
  using Four = uint32_t __attribute__((vector_size(16)));
  const int x = Floor(at.x), y = Floor(at.y);
  // The smoothed share has no slope at 0 and 1, so neighbouring squares meet without a crease;
  // 0.25 becomes 0.156.
  const Vec2 share = at - Vec2(x, y), smooth = share * share * (3.0f - 2.0f * share);
  // In the order (0, 0), (1, 0), (0, 1), (1, 1): row(0) is the lower side, row(2) the upper one.
  const Four corners = Mixed(Four{0, 1, 0, 1} + uint32_t(x), Four{0, 0, 1, 1} + uint32_t(y), seed);
  const auto row = [&](int i) { return Lerp(float(int(corners[i])), float(int(corners[i + 1])), smooth.x); };
  return Lerp(row(0), row(2), smooth.y) / float(1 << 24);
}

static float SquareDistance(const Rect& rect, Vec2 point) {
  const float x = std::max(std::max(rect.left - point.x, point.x - rect.right), 0.0f);
  const float y = std::max(std::max(rect.bottom - point.y, point.y - rect.top), 0.0f);
  return x * x + y * y;
}

// `piece` counts along the way, with a fraction. The ends are rounded like a quarter circle: with
// 20 pieces and a taper of 0.1 the last 2 narrow, and at piece 1 the share of 0.5 leaves 87% of
// the width. Without taper the first return comes before the division by 0.
float Land::Way::HalfWidth(float piece) const {
  const float pieces = float(points.size() - 1), towardsEnd = std::min(piece, pieces - piece);
  if (towardsEnd >= taper * pieces) return width / 2;
  const float share = towardsEnd / (taper * pieces);
  return width / 2 * std::sqrt(share * (2 - share));
}

// The distance from the edge of a way, and about `enough` at most. Far away the distance from its bounds will do.
static float FromEdge(const Land::Way& way, Vec2 point, float enough) {
  // From `reach` on, the middle line is so far away that even at full width the edge is not nearer
  // than `enough`.
  const float half = way.width / 2, reach = std::max(enough + half, 0.0f), outside = SquareDistance(way.bounds, point);
  float nearest = reach * reach, piece = 0;
  if (outside >= nearest) return enough;
  // The bounds are never farther away than the line inside them, so this can only be too small.
  if (outside > 40 * 40) return std::sqrt(outside) - half;
  for (size_t stretch = 0; stretch < way.stretches.size(); ++stretch) {
    if (SquareDistance(way.stretches[stretch], point) >= nearest) continue;
    const size_t first = stretch * way.Stretch, end = std::min(first + way.Stretch, way.points.size() - 1);
    for (size_t i = first; i < end; ++i) {
      const Vec2 from = way.points[i], along = way.points[i + 1] - from, offset = point - from;
      const float share = std::clamp(glm::dot(offset, along) / std::max(glm::dot(along, along), 1e-6f), 0.0f, 1.0f);
      const Vec2 apart = offset - along * share;
      if (const float square = glm::dot(apart, apart); square < nearest) {
        nearest = square;
        piece = float(i) + share;
      }
    }
  }
  return nearest < reach * reach ? std::sqrt(nearest) - way.HalfWidth(piece) : enough;
}

// How far inside its outline, in world units; below 0 outside. It is exact only between `low` and `high`: beyond them
// an estimate spares three powers.
static float Inside(const Land::Hill& hill, Vec2 point, float low, float high) {
  const Vec2 offset = point - hill.at, across{-hill.along.y, hill.along.x};
  // Shares of the half sizes, folded into one quarter. The result is measured by the smaller half
  // size: with 10 by 4, the point half way along the long axis lies 2 inside, though the outline
  // is 5 away.
  const Vec2 share = glm::abs(Vec2(glm::dot(offset, hill.along), glm::dot(offset, across))) / hill.size;
  const float narrow = std::min(hill.size.x, hill.size.y), larger = std::max(share.x, share.y);
  if (larger > 1 + hill.slope / narrow) return -hill.slope;  // too far to matter
  // The radius below lies between `larger` and `larger * corner`, so these two bound the result
  // without a power. In an ellipse the shares 0.6 and 0.6 have the radius 0.85, which is 0.6 times
  // its corner of 1.41.
  if (const float most = (1 - larger) * narrow; most < low) return most;
  if (const float least = (1 - larger * hill.corner) * narrow; least > high) return least;
  if (hill.square == 2) return (1 - glm::length(share)) * narrow;
  const float radius = std::pow(std::pow(share.x, hill.square) + std::pow(share.y, hill.square), 1 / hill.square);
  return (1 - radius) * narrow;
}

float Land::LevelAt(Vec2 point) const {
  // Hills and rivers are measured from the same strayed point, so they keep their places to each
  // other. With one seed for both axes the point would stray along a diagonal only.
  const Vec2 strayed = point + (Vec2(Noise(point / 9.0f, seed), Noise(point / 9.0f, seed + 1)) * 2.0f - 1.0f) * wobble;
  // The middle of layer 0: half a layer keeps flat ground clear of the steps at which HeightAt
  // rounds down.
  float level = 0.5f;
  for (const Hill& hill : hills) {
    const float flat = hill.level + 0.5f;  // its top or floor
    // A pit only lowers and a hill only raises; one that could not is passed over unmeasured. The
    // test also keeps the clamp's lower bound below its upper one.
    if (hill.pit && flat < level) {
      const float inside = Inside(hill, strayed, (hill.level + 1 - level) * hill.slope, 0.5f * hill.slope);
      level = std::clamp(hill.level + 1 - inside / hill.slope, flat, level);
    } else if (!hill.pit && flat > level) {
      // A hill with the top 2 and a slope of 3 has level 1 at its outline and 2.5 from 4.5 inside
      // on. On ground of 0.5 it begins 1.5 outside; these two distances are the limits handed
      // over.
      const float inside = Inside(hill, strayed, (level - 1) * hill.slope, (flat - 1) * hill.slope);
      level = std::clamp(1 + inside / hill.slope, level, flat);
    }
  }
  for (const Way& river : rivers) {
    // Farther out the bank would be higher than the ground and change nothing: at level 2.5 with a
    // bank of 2 the search ends at 5.02, where the bank has 2.51.
    const float out = FromEdge(river, strayed, (std::max(level, 0.0f) + 0.01f) * river.bank);
    // From the edge to the middle it sinks from 0 towards -1. Stopping at -0.999 keeps an inexact
    // -1 from being rounded down to -2.
    level = std::min(level, out > 0 ? out / river.bank : std::max(out / (river.width / 2), -0.999f));
  }
  return level;
}

float Land::HeightAt(Vec2 point) const { return std::floor(LevelAt(point)) * step; }

float Land::FromRoad(const Way& road, Vec2 point, float enough) const {
  // Noise may bring the edge nearer by `wobble`, so the search has to reach that much farther.
  // Beyond about two cells the noise is spared and the plain distance does.
  const float out = FromEdge(road, point, enough + road.wobble);
  const bool strays = road.wobble > 0 && out < std::min(enough, 2 * cell) + road.wobble;
  return std::min(strays ? out + (Noise(point / 6.0f, seed + 3) * 2 - 1) * road.wobble : out, enough);
}

float Land::FromRoad(Vec2 point, float enough) const {
  for (const Way& road : roads) enough = FromRoad(road, point, enough);
  return enough;
}

float Land::FromWater(Vec2 point, float enough) const {
  for (const Way& river : rivers) enough = FromEdge(river, point, enough);
  return enough;
}

const Land::Way* Land::FindRoad(std::string_view name) const {
  const auto found = std::ranges::find(roads, name, &Way::name);
  return found == roads.end() ? nullptr : &*found;
}

// Reading. Each field is taken out of the file's text, so that in the end only those are left that nobody knows.

static Json Take(Json& json, const char* name) {
  // A missing field throws here; the Read functions look first and leave the default.
  Json field = std::move(json.at(name));
  json.erase(name);
  return field;
}
static std::vector<float> Numbers(const Json& json, size_t count) {
  auto numbers = json.get<std::vector<float>>();
  if (numbers.size() != count) throw std::runtime_error(fmt::format("{} are not {} numbers", json.dump(), count));
  return numbers;
}
static Vec2 ReadPoint(const Json& json) {
  const std::vector<float> n = Numbers(json, 2);
  return {n[0], n[1]};
}
static void Read(Json& json, const char* name, Vec2& value) {
  if (json.contains(name)) value = ReadPoint(Take(json, name));
}
static void Read(Json& json, const char* name, Rect& value) {
  if (!json.contains(name)) return;
  const std::vector<float> n = Numbers(Take(json, name), 4);
  value = {n[0], n[1], n[2], n[3]};
}
template <class T>
static void Read(Json& json, const char* name, T& value) {
  if (json.contains(name)) value = Take(json, name).get<T>();
}
static Colour ReadColour(const Json& json) {
  const std::string text = json.get<std::string>();
  const auto colour = Colour::Parse(text);
  return colour ? *colour : throw std::runtime_error("\"" + text + "\" is no colour");
}

// A smooth line through all points, in pieces of about this length.
static std::vector<Vec2> Smooth(const std::vector<Vec2>& points, float length) {
  if (points.size() < 2) throw std::runtime_error("a way needs two points");
  std::vector<Vec2> line;
  // The first and the last point stand in for the neighbours they lack.
  const auto at = [&](int i) { return points[size_t(std::clamp(i, 0, int(points.size()) - 1))]; };
  for (int i = 0; i + 1 < int(points.size()); ++i) {
    const Vec2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
    const int pieces = std::clamp(int(glm::length(c - b) / length), 1, 40);
    for (int piece = 0; piece < pieces; ++piece) {
      const float t = float(piece) / float(pieces);
      line.push_back(0.5f * (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * t * t +
                             (3.0f * b - a - 3.0f * c + d) * t * t * t));
    }
  }
  line.push_back(points.back());
  return line;
}

static Rect BoundsOf(std::span<const Vec2> points) {
  Rect bounds{1e9f, 1e9f, -1e9f, -1e9f};
  for (const Vec2 p : points) bounds = bounds.Joined({p.x, p.y, p.x, p.y});
  return bounds;
}

static std::vector<Land::Way> ReadWays(Json& list, bool rivers) {
  std::vector<Land::Way> ways;
  for (Json& json : list) {
    Land::Way way;
    Read(json, "name", way.name);
    Read(json, "width", way.width);
    Read(json, "taper", way.taper);
    Read(json, rivers ? "bank" : "wobble", rivers ? way.bank : way.wobble);
    if (!rivers && json.contains("colour")) way.colour = ReadColour(Take(json, "colour"));
    std::vector<Vec2> points;
    for (const Json& point : Take(json, "points")) points.push_back(ReadPoint(point));
    way.points = Smooth(points, std::max(1.5f, way.width / 5));
    way.bounds = BoundsOf(way.points);
    // Each stretch includes the first point of the next one, so that the piece between them has
    // bounds too. FromEdge counts on stretch n starting at point n * Stretch.
    for (size_t i = 0; i + 1 < way.points.size(); i += way.Stretch)
      way.stretches.push_back(
          BoundsOf(std::span(way.points).subspan(i, std::min(way.Stretch + 1, way.points.size() - i))));
    ways.push_back(std::move(way));
  }
  return ways;
}

static void ReadHills(Json& list, bool pits, std::vector<Land::Hill>& hills) {
  for (Json& json : list) {
    Land::Hill hill{.pit = pits};
    Read(json, "at", hill.at);
    Read(json, "size", hill.size);
    Read(json, "turn", hill.turn);
    Read(json, pits ? "floor" : "top", hill.level);
    Read(json, "slope", hill.slope);
    Read(json, "square", hill.square);
    if (hill.slope < 0.1f || hill.square <= 0 || hill.size.x <= 0 || hill.size.y <= 0 || std::abs(hill.level) > 50)
      throw std::runtime_error("a hill needs a size, a slope from 0.1 and at most 50 layers");
    hill.along = {std::cos(glm::radians(hill.turn)), std::sin(glm::radians(hill.turn))};
    // How far the radius can exceed the larger share, which happens on the diagonal: 1.41 for an
    // ellipse, 1.19 when `square` is 4.
    hill.corner = std::exp2(1 / hill.square);
    hills.push_back(hill);
  }
}

static Land::Prop ReadProp(Json& json) {
  Land::Prop prop{.model = Take(json, "model")};
  Read(json, "gap", prop.gap);
  Read(json, "turn", prop.turn);
  Read(json, "scale", prop.scale);
  Read(json, "lift", prop.lift);
  if (json.contains("at")) prop.places.push_back(ReadPoint(Take(json, "at")));
  Json corners;
  Read(json, "along", corners);
  for (const Json& corner : corners) prop.places.push_back(ReadPoint(corner));
  if (prop.places.empty() || prop.gap < 0.1f)
    throw std::runtime_error("a prop needs a place, and a row a gap from 0.1");
  return prop;
}

static Land::Scatter ReadScatter(Json& json) {
  Land::Scatter rule;
  Read(json, "models", rule.models);
  Read(json, "gap", rule.gap);
  Read(json, "share", rule.share);
  Read(json, "scale", rule.scale);
  Read(json, "layers", rule.layers);
  Read(json, "shore", rule.shore);
  Read(json, "road", rule.road);
  Read(json, "edge", rule.edge);
  Read(json, "seed", rule.seed);
  if (json.contains("area")) Read(json, "area", rule.area.emplace());
  if (rule.models.empty() || rule.gap < 0.2f) throw std::runtime_error("scatter needs models and a gap from 0.2");
  return rule;
}

static void ReadLand(Json json, Land& land) {
  Read(json, "area", land.area);
  Read(json, "reach", land.reach);
  Read(json, "cell", land.cell);
  Read(json, "step", land.step);
  Read(json, "wobble", land.wobble);
  Read(json, "seed", land.seed);
  Read(json, "view", land.view);
  if (land.cell < 0.25f || land.area.Width() <= 0 || land.area.Height() <= 0 ||
      land.area.Width() * land.area.Height() > land.cell * land.cell * 250000)
    throw std::runtime_error("its area has no size, or too many cells");
  for (Json& layer : json.at("layers")) {
    const Json top = Take(layer, "top");
    land.layers.push_back({{ReadColour(top.at(0)), ReadColour(top.at(1))},
                           ReadColour(Take(layer, "edge")),
                           ReadColour(Take(layer, "side"))});
  }
  if (land.layers.empty()) throw std::runtime_error("it has no layers");
  ReadHills(json["hills"], false, land.hills);
  // Pits follow the hills in the list, so LevelAt cuts them into ground that is already raised.
  ReadHills(json["pits"], true, land.hills);
  if (json.contains("water")) {
    Json& water = json["water"];
    const Json colours = Take(water, "colours");
    land.water = {ReadColour(colours.at(0)), ReadColour(colours.at(1))};
    land.shore = ReadColour(Take(water, "edge"));
    land.rivers = ReadWays(water.at("ways"), true);
    land.ripples = land.area;
    Read(water, "ripples", land.ripples);
  }
  land.roads = ReadWays(json["roads"], false);
  for (Json& prop : json["props"]) land.props.push_back(ReadProp(prop));
  for (Json& rule : json["scatter"]) land.scatter.push_back(ReadScatter(rule));
  // Asking for missing lists above left null in their place, and flatten turns emptied objects and
  // lists into null as well. What still has a value is a field that nothing has read.
  const Json unread = json.flatten();
  for (const auto& [place, value] : unread.items())
    if (!value.is_null())
      throw std::runtime_error(fmt::format("there is no field {}; src/engine/land/land.h has all", place));
}

// Reads a land. If it names another one in "use", it takes that one's content and replaces what it has itself.
static Json ReadFile(const std::string& name, int depth) {
  const std::string path = "Lands/" + name;
  const std::optional<std::string> text = Resources::Text(path);
  if (!text) throw std::runtime_error("there is no " + path);
  if (depth > 8) throw std::runtime_error("it uses itself");
  const Json json = Json::parse(*text);
  if (!json.contains("use")) return json;
  Json whole = ReadFile(json["use"], depth + 1);
  // Objects are merged field by field, lists are replaced whole, and null removes a field. The
  // patch also brings its own "use", which has to go, or ReadLand would refuse it.
  whole.merge_patch(json);
  whole.erase("use");
  return whole;
}

// The JSON comes from a function so that errors in finding and parsing it get the land's name too.
static std::shared_ptr<const Land> Read(std::string_view name, const std::function<Json()>& json) {
  auto land = std::make_shared<Land>();
  try {
    ReadLand(json(), *land);
  } catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("land {}: {}", name, error.what()));
  }
  return land;
}

std::shared_ptr<const Land> Land::Parse(std::string_view name, std::string_view text) {
  // "use" is not followed here: a text that has it is refused for an unknown field.
  return Read(name, [&] { return Json::parse(text); });
}
std::shared_ptr<const Land> Land::Load(std::string_view name) {
  return Read(name, [&] { return ReadFile(std::string(name), 0); });
}

}  // namespace engine
