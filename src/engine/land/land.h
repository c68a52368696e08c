// The shape of a landscape, as a model maker would build it: layers of board, one upon the other, cut out along hills,
// pits and rivers, with roads painted on top. Described in resources/Lands/<name>.json:
//
//   { "use": "Battlefield",               start from another land: what is named here replaces its own
//     "area": [-60, -20, 60, 90],           left, near, right, far: drawn finely; around it the land goes on coarsely
//     "reach": 200, "cell": 2,              how far beyond; size of the grid that outlines are cut on
//     "step": 1.2,                          height of a layer. The top of layer 0 is the height 0
//     "wobble": 3, "seed": 7,               how far outlines stray
//     "view": -13,                          degrees to the right of z that it is mostly seen along: the sun stands at
//                                           the viewer's upper left
//     "layers": [                           the lowest first; the last one also for all above it
//       { "top": ["#7FA85E", "#8FB56A"],    patches of both
//         "edge": "#A9C77F", "side": "#B08D62" } ],
//     "hills": [ { "at": [10, 40], "size": [20, 12], "turn": 30, "top": 3, "slope": 4, "square": 2 } ],
//     "pits": [ { "at": [10, 40], "size": [5, 4], "floor": 0, "slope": 1 } ],
//     "water": { "colours": ["#3E8FA8", "#7CC3C4"], "edge": "#D9F0E4",
//       "ways": [ { "points": [[-80, 10], [0, 20], [90, 5]], "width": 14, "bank": 3 } ],
//       "ripples": [-60, -30, 60, 30] },    where light plays on it; the whole area by itself
//     "roads": [ { "name": "mill", "points": [[0, 0], [10, 20]], "width": 2.4, "colour": "#D9BE8E" },
//                { "points": [[0, 0], [9, 1]], "width": 4, "taper": 0.5, "colour": "#D9BE8E" } ],
//     "props": [                            single models, and rows of them: fences, walls
//       { "model": "Scenery/Barrel", "at": [3, 4], "turn": 20, "scale": 1.2, "lift": 0 },
//       { "model": "Scenery/Fence", "along": [[0, 0], [8, 0], [8, 6]], "gap": 2 } ],
//     "scatter": [                          what grows by itself, see Scatter below
//       { "models": ["Scenery/Pine", "Scenery/Tree"], "gap": 5, "share": 0.4, "layers": [1, 3] } ] }
//
// `slope` is the width of a layer's tread, `bank` the same beside a river; 0 layers of a hill lie where it begins.
// "square": 2 is an ellipse, 6 nearly a box. Later roads lie above earlier ones. A road's `taper` is the share of its
// length over which it narrows towards each end: 0.5 makes a leaf of it, and without one its ends are round.
#pragma once
#include <algorithm>
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/maths.h"

namespace engine {

struct Land {
  static constexpr float Far = 1e6f;

  struct Layer {
    std::array<Colour, 2> top;
    Colour edge, side;
  };
  struct Hill {
    Vec2 at{0}, size{10};
    float turn = 0, level = 1, slope = 3, square = 2;
    bool pit = false;
    Vec2 along{1, 0};  // its own x, by `turn`
    float corner = 1;  // 2 ^ (1 / square): how much nearer to the middle its outline passes on a diagonal
  };
  struct Way {
    std::string name;
    std::vector<Vec2> points;  // a smooth line, in short pieces
    float width = 2, bank = 2;
    float wobble = 0;  // of a road: its edge strays by so much, which makes ponds and meadows of short, wide ones
    float taper = 0;   // of a road
    Colour colour;
    static constexpr size_t Stretch = 8;  // pieces
    Rect bounds;
    std::vector<Rect> stretches;  // the bounds of each, so that a search passes over those far away

    float HalfWidth(float piece) const;  // so many pieces from its beginning
    float Narrowest() const { return taper > 0 ? 0 : width; }
  };
  struct Prop {
    std::string model;
    std::vector<Vec2> places;                      // one, or the corners of a row
    float gap = 2, turn = 0, scale = 1, lift = 0;  // models of a row lie along it with their x
  };
  struct Scatter {
    std::vector<std::string> models;
    float gap = 5;    // between neighbours, about
    float share = 1;  // the part of the places that is taken, in clumps
    Vec2 scale{0.8f, 1.2f};
    Vec2 layers{0, 99};        // lowest and highest that it grows on
    Vec2 shore{0, 1e6f};       // nearest and farthest from water
    float road = 1;            // nearest to the edge of a road
    float edge = 0.8f;         // nearest to the edge of a layer
    std::optional<Rect> area;  // none: the land's own
    int seed = 1;
  };

  Rect area{-50, -50, 50, 50};
  float reach = 150, cell = 2, step = 1.2f, wobble = 2;
  float view = 0;  // degrees
  int seed = 1;
  std::vector<Layer> layers;
  std::vector<Hill> hills;
  std::array<Colour, 2> water;  // deep, shallow
  Colour shore;                 // where it meets the land
  Rect ripples;
  std::vector<Way> rivers, roads;
  std::vector<Prop> props;
  std::vector<Scatter> scatter;

  // The layer at a point, and how far into it: 2.9 is on layer 2, near the foot of the next. Below 0: water, -1 in the
  // middle of it.
  float LevelAt(Vec2 point) const;
  float HeightAt(Vec2 point) const;  // world units
  // Distances to the edge of the nearest road, of one road or of the nearest water; negative on it. They return at most
  // `enough`, and are faster when that is small.
  float FromRoad(Vec2 point, float enough = Far) const;
  float FromRoad(const Way& road, Vec2 point, float enough = Far) const;
  float FromWater(Vec2 point, float enough = Far) const;
  const Way* FindRoad(std::string_view name) const;
  const Layer& LayerOf(int level) const { return layers[size_t(std::clamp(level, 0, int(layers.size()) - 1))]; }

  // Throws when it is missing or damaged; the message names the file.
  static std::shared_ptr<const Land> Load(std::string_view name);
  static std::shared_ptr<const Land> Parse(std::string_view name, std::string_view json);
};

// Without SSE 4.1 std::floor is a call into the library.
inline int Floor(float value) { return int(value) - (value < float(int(value))); }

// Random numbers from 0 to 1 that depend only on the place and the seed. Noise changes smoothly over one unit.
float Noise(Vec2 at, int seed);
float Chance(int x, int y, int seed);

}  // namespace engine
