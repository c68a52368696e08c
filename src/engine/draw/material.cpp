/*
 * Keeps a material's named values in one short list and reads materials from JSON files or
 * template texts. Numbers and colours share the list, so a name has one entry whichever setter
 * wrote it last. The loader of templates goes through Load for whatever is not a colour.
 */
#include "engine/draw/material.h"

#include <nlohmann/json.hpp>

#include "engine/base/resources.h"

namespace engine {

// The pointer leads into mValues, so it holds only until a value is appended.
const Material::Value* Material::Find(std::string_view name) const {
  const auto found = std::ranges::find(mValues, name, &Value::name);
  return found == mValues.end() ? nullptr : &*found;
}

Colour Material::GetColour(std::string_view value) const {
  const Value* found = Find(value);
  return found ? found->value : Colour();
}

float Material::Number(std::string_view value) const {
  const Value* found = Find(value);
  return found ? found->value.r : 0;
}

void Material::SetColour(Colour colour, std::string_view value) {
  if (const Value* found = Find(value)) {
    const_cast<Value*>(found)->value = colour;
  } else {
    mValues.push_back({std::string(value), colour});
  }
}

// A number lives in the red part, where Number reads it: 0.5 is kept as {0.5, 0, 0, 0}.
void Material::SetNumber(std::string_view value, float number) { SetColour({number, 0, 0, 0}, value); }

Material Material::Load(std::string_view name) {
  const std::string path = "Materials/" + std::string(name);
  const std::optional<std::string> text = Resources::Text(path);
  if (!text) throw std::runtime_error("no material " + path);
  try {
    const auto json = nlohmann::json::parse(*text);
    Material material;
    material.shader = json.value("shader", "");
    material.additive = json.value("additive", false);
    if (json.contains("texture")) {
      const std::string texture = json["texture"];
      material.texture = Texture::Load(texture);
      if (!material.texture) throw std::runtime_error("no picture " + texture);
    }
    // Kept in a variable because items() refers to the object it runs over.
    const auto values = json.value("values", nlohmann::json::object());
    for (const auto& [value, content] : values.items()) {
      if (content.is_number()) {
        material.SetNumber(value, content);
      } else if (const auto colour = Colour::Parse(content.get<std::string>())) {
        material.SetColour(*colour, value);
      } else {
        throw std::runtime_error(value + " is neither a number nor a colour");
      }
    }
    return material;
  } catch (const std::exception& error) {
    // Puts the path before faults of syntax, type, picture or value alike.
    throw std::runtime_error(path + ": " + error.what());
  }
}

void Loader<Material>::Read(const FieldSource& from) {
  const std::string text = from.Text();
  // Colours are tried first and change only "_Color"; a file replaces the whole material, and only
  // once Load has succeeded.
  if (const auto colour = Colour::Parse(text)) return value.SetColour(*colour);
  try {
    value = Material::Load(text);
  } catch (const std::exception& error) {
    from.Fault(error.what());
  }
}

}  // namespace engine
