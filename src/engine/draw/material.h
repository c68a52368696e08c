// How a surface is drawn: a shader by name with its colours and numbers. It is a value: each component has a copy of
// its own, and changes it by assignment.
//
//   shader                              for                   values
//   "" (the wearer's plain one)         everything            _Color, _Grey (0 to 1)
//   "Mesh/Lit"                          meshes                flat faces in the scene's light
//   "Mesh/Painted"                      meshes                their colours hold the light already; the cheapest
//   "Mesh/Sky"                          meshes                the same, 1 to 100 units around the camera, and behind
//                                                             everything
//   "Sprite/Outline"                    sprites               _Outline_Color, _Outline_Width (pixels), _Pulse_Speed
//   "Sprite/Flat"                       sprites               one flat colour in the sprite's shape
//   "Toon/Outline_Pulse_Cheap_Alpha"    figures               _Outline_Width, _Outline_Color, _Emission_Color,
//                                                             _Normal_Color, _Pulse_Speed, _Shinness_Factor
//
// In templates: a colour ("#C9A45C"), or the name of a file below resources/Materials:
//   { "shader": "Mesh/Lit", "texture": "Ground/Road", "additive": true, "values": { "_Color": "#FFCC00", "_Grey": 1 } }
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/atlas.h"
#include "engine/scene/field.h"

namespace engine {

class Material {
 public:
  std::string shader;
  std::shared_ptr<Texture> texture;  // of meshes; null: plain
  Vec2 textureOffset{0}, textureScale{1};
  bool additive = false;

  // A value that was never set reads as white, or 0.
  Colour GetColour(std::string_view value = "_Color") const;
  void SetColour(Colour colour, std::string_view value = "_Color");
  float Number(std::string_view value) const;
  void SetNumber(std::string_view value, float number);

  bool IsPlain() const { return shader.empty() && !texture && !additive && mValues.empty(); }

  // From resources/Materials/<name>.json. Throws when it is missing or damaged.
  static Material Load(std::string_view name);

 private:
  struct Value {
    std::string name;
    Colour value;
  };
  const Value* Find(std::string_view name) const;
  std::vector<Value> mValues;
};

template <>
struct Loader<Material> : ValueLoader<Material> {
  void Read(const FieldSource& from);
};

}  // namespace engine
