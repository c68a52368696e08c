// A figure as its file describes it: resources/Models/<name>.json. Read once, shared by all figures of its kind.
//
//   { "use": ["Soldier", "Moves/Bow"],      start from other models, the later ones on top; parts of the same names are
//                                           changed, clips replaced
//     "height": 2, "shadow": 0.6,           for health bars; radius of the soft shadow, 0: none
//     "colours": { "cloth": "#3A5F9E" },    besides those of the palettes (resources/Models/Palettes.json)
//     "parts": [
//       { "name": "arm", "on": "body", "at": [0.3, 0.5, 0], "turn": [0, 0, 10], "scale": 1,
//         "solid": "box", "size": [0.2, 0.6, 0.2], "shift": [0, -0.25, 0], "round": 0.1, "top": 0.8, "bend": 0,
//         "colour": "cloth", "shine": 0.1, "parts": [ ... ] },
//       { "on": "arm", "use": "Kit/Lantern", "at": [0, -0.5, 0], "twin": true } ],
//     "clips": {
//       "Run": { "length": 0.4, "loop": true, "marks": { "0.2": "step" },
//                "arm.turn": [[0, 30, 0, 0], [0.2, -30, 0, 0, "OutBack"], [0.4, 30, 0, 0]] },
//       "Walk": { "use": "Run", "length": 0.8 } } }
//
// - Solids: "box"; "round" (cylinder, cone with "top": 0, disc, capsule and ball by "round"), "none". "round" is the
//   radius of the edges, at most half the smallest side; "bend" in degrees over the height, towards x. `shift` moves
//   the solid beside the point that the part turns about.
// - Angles in degrees about z, then x, then y. A figure looks along z, and stands on y = 0.
// - A part may start from a file of its own ("use"), which holds just that part, as those in Kit/ do. "twin" gives it a
//   mirror image on the other side of what it stands on; names in there end in "2".
// - Clips move named parts: "at" and "turn" add to the part's own, "scale" multiplies it. Each key is a time in
//   seconds, the value and, if wanted, the ease that leads to it (ease.h; InOutSine when none is given).
// - A clip may start from another one of this file, or from one of the models that are used ("use"): its tracks are
//   added or replaced.
// - "on": only below another model's part that this model takes over with "use".
#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/figures.h"

namespace engine {

struct Pose {
  Vec3 at{0};
  Quat turn{1, 0, 0, 0};
  Vec3 scale{1};
};

struct ModelData {
  // A figure in one of these folders of Models/ is named without its folder: "Archer" is Troops/Archer.json.
  static constexpr std::string_view FigureFolders[] = {"Heroes", "Troops", "Bosses", "Towers", "People"};

  // What moves: parts with a name. Parents come first.
  struct Bone {
    std::string name;
    int parent = -1;
    Mat4 fixed{1};  // between the parent and this part's own pose: unnamed parts in between
    Pose rest;
  };
  struct Piece {
    Solid solid = Solid::Box;
    int bone = -1;
    Mat4 place{1};  // in the bone's space
    SolidInstance look;
    std::string colour;
  };
  struct Clip {
    float length = 1;
    bool loop = false;
    std::vector<std::pair<float, std::string>> marks;  // in order of time
    int frames = 1;                                    // poses a clip, evenly spaced, the last one at its end
    std::vector<int> bones;                            // that it moves
    std::vector<Pose> poses;                           // frame by frame, in the order of `bones`
  };

  std::string name;
  float height = 2, shadow = 0;
  std::map<std::string, Colour> colours;
  std::vector<Bone> bones;
  std::vector<Piece> pieces;
  std::map<std::string, Clip, std::less<>> clips;

  int FindBone(std::string_view name) const;  // -1: none
  // The figure's own colour of this name, else the palette's, else the name read as "#RRGGBB".
  Colour ColourOf(const std::string& part, std::string_view palette) const;

  // Throws when it is missing or damaged; the message names the file and the part.
  static std::shared_ptr<const ModelData> Load(std::string_view name);
  static std::shared_ptr<const ModelData> Parse(std::string_view name, std::string_view json);
};

// The colours of one side: resources/Models/Palettes.json. Empty when there is none of that name.
const std::map<std::string, Colour>& Palette(std::string_view name);

}  // namespace engine
