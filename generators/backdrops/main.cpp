// backdrops RESOURCES OUT PLACES: paints the backgrounds of the story's dialogues into OUT/DialogueBG/. Each row of
// PLACES shows the landmark of one page of the world map as somebody on the road sees it, under a sky of its own.
// The camera stands Distance away, looks down by Pitch and to the right by Angle degrees, at Height above the landmark.
#include <SDL_image.h>

#include <cstdio>

#include "data/csv/csv_reader.h"
#include "data/csv/parse.h"
#include "engine/base/files.h"
#include "engine/base/resources.h"
#include "engine/device/window.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/land/sky.h"
#include "engine/scene/engine.h"
#include "engine/scene/templates.h"

namespace {

using namespace engine;
namespace fs = std::filesystem;

constexpr int Width = 1600, Height = 900, JpegQuality = 90;
constexpr int SecondsOfSmoke = 6;  // chimneys need them to raise their plumes

struct Place {
  const data::CsvReader& sheet;
  int row;

  const std::string& Text(std::string_view column) const {
    const std::vector<std::string>& header = sheet.ReadLine(0);
    return sheet.ReadCell(row, int(std::ranges::find(header, column) - header.begin()));
  }
  float Number(std::string_view column) const { return data::ParseFloat(Text(column)); }
};

// The sky comes first: the land is painted in its light.
std::string SceneOf(const Place& place) {
  return fmt::format(
      R"({{ "children": [
        {{ "name": "sky", "components": [{{ "type": "Sky", "top": "{}", "middle": "{}", "horizon": "{}", "haze": "{}",
           "sunlight": "{}", "skylight": "{}", "cloud": "{}", "glow": "{}", "seed": {}, "sunAt": [{}, 3], "ridges": 4,
           "ridgeHeight": 2.4, "clouds": 44, "cloudsFrom": 3, "cloudsUpTo": 9, "hazeFrom": 50, "hazeFull": 240 }}] }},
        {{ "name": "page", "use": "@Map/Scenery/StoryMap{}" }} ] }})",
      place.Text("SkyTop"), place.Text("SkyMiddle"), place.Text("Horizon"), place.Text("Haze"), place.Text("Sunlight"),
      place.Text("Skylight"), place.Text("Cloud"), place.Text("Glow"), place.row, place.Number("Angle") - 16,
      place.Text("Page"));
}

void Stage(const Place& place) {
  Templates::Forget();
  Templates::read = [&](std::string_view path) {
    return path == "Backdrop" ? SceneOf(place) : Templates::ReadResource(path);
  };
  Object& scene = Templates::Make("Backdrop");
  Templates::read = Templates::ReadResource;

  Camera& camera = *scene.GetBelow<Camera>();
  camera.GetObject().tag = "MainCamera";
  camera.fieldOfView = 36;
  camera.nearPlane = 4;
  camera.farPlane = 1000;
  const Vec3 aim = scene.Find("landmark")->WorldPosition() + Vec3(0, place.Number("Height"), 0);
  camera.Orbit(aim, place.Number("Distance"), place.Number("Pitch"), place.Number("Angle"));
  for (int step = 0; step < SecondsOfSmoke * 4; ++step) Engine::Step(0.25f);
}

// By way of memory, as IMG_SaveJPG returns success on a full disk.
void Save(const fs::path& file) {
  std::vector<uint8_t> pixels = Renderer::Pixels();
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> picture(
      SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), Width, Height, 32, Width * 4, SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  std::string bytes(pixels.size(), '\0');
  SDL_RWops* const memory = SDL_RWFromMem(bytes.data(), int(bytes.size()));
  const bool isMade = picture && IMG_SaveJPG_RW(picture.get(), memory, 0, JpegQuality) == 0;
  bytes.resize(size_t(SDL_RWtell(memory)));
  SDL_RWclose(memory);
  if (!isMade || !Files::WriteWhole(file, bytes)) throw std::runtime_error(file.string() + " cannot be written");
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 4) throw std::runtime_error("usage: backdrops RESOURCES OUT PLACES");
  const fs::path out = arguments[2];
  Resources::Roots() = {arguments[1], out};
  data::CsvReader sheet;
  sheet.ReadFromString(Files::Read(arguments[3]).value());
  fs::create_directories(out / "DialogueBG");

  if (!Window::Open({.width = Width, .height = Height, .headless = true}))
    throw std::runtime_error("there is no OpenGL");
  Renderer::Start();
  Renderer::everyFrame = false;
  for (int row = 1; row < sheet.Height(); ++row) {
    const Place place{sheet, row};
    Stage(place);
    Save(out / "DialogueBG" / (place.Text("Name") + ".jpg"));
    Engine::Reset();
  }
  Renderer::Stop();
  Window::Close();
} catch (const std::exception& error) {
  std::fprintf(stderr, "backdrops: %s\n", error.what());
  return 1;
}
