// The ready-made parts under resources/Prefab/Parts: whether all of them load, and what they look like.
#include <filesystem>

#include "engine/base/log.h"
#include "engine/device/window.h"
#include "engine/draw/model.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite2d.h"
#include "engine/scene/templates.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/text_input.h"
#include "fixture.h"

namespace engine {
namespace {

std::vector<std::string> Parts() {
  std::vector<std::string> parts;
  for (const auto& file : std::filesystem::directory_iterator("resources/Prefab/Parts"))
    if (file.path().extension() == ".json") parts.push_back("Parts/" + file.path().stem().string());
  // A folder is listed in no set order; sorting keeps failures in the same order from run to run.
  std::ranges::sort(parts);
  return parts;
}

TEST_F(WidgetTest, EveryPartLoadsWithAllItsSprites) {
  LogCapture log;
  // Guards against a folder that is nearly empty, with which the loop below would pass without
  // testing much.
  EXPECT_GT(Parts().size(), 20u);
  for (const std::string& part : Parts()) {
    EXPECT_EQ(Templates::Check(part), std::vector<std::string>()) << part;
    for (const Sprite* sprite : Templates::Make(part, root).AllBelow<Sprite>(true))
      EXPECT_TRUE(sprite->name.empty() || Sprites::Has(sprite->name)) << part << ": " << sprite->name;
    Step();
  }
  for (const LogEntry& entry : log.entries) ADD_FAILURE() << entry.text;
}

TEST_F(WidgetTest, ASlidersKnobIsGrippedAtEitherEdge) {
  Slider& slider = Templates::Make<Slider>("Parts/Slider", root);
  Step();
  for (const float end : {0.0f, 1.0f})
    for (const float edge : {-20.0f, 20.0f}) {
      slider.SetValue(end);
      // The presses land 20 to either side of the thumb's middle. The value must stay put until
      // the finger moves, then follow the finger's place and not keep the 20 as an offset.
      Press({slider.thumb->Position().x + edge, 0});
      EXPECT_EQ(slider.Value(), end) << "a press moves nothing yet";
      Move({0, 0});
      Release({0, 0});
      EXPECT_NEAR(slider.Value(), 0.5f, 1e-4f) << edge;
    }
}

class PictureTest : public WidgetTest {
 protected:
  PictureTest() {
    opened = Window::Open({.headless = true});
    if (opened) Renderer::Start();
  }
  ~PictureTest() override {
    // Objects go before the renderer they are drawn with, and the renderer before its window; the
    // base class resets once more afterwards.
    Engine::Reset();
    Renderer::Stop();
    if (opened) Window::Close();
  }
  // The colour at a point, in interface units from the middle.
  static uint32_t At(const std::vector<uint8_t>& pixels, Vec2 place) {
    const Vec2 size = Renderer::Size();
    // Rows run from the top and a pixel has 4 bytes, of which the first three become 0xRRGGBB. On
    // 1136 x 640, {0, 0} is row 320, column 568. The place has to lie within the picture.
    const size_t at = (size_t(size.y / 2 - place.y) * size_t(size.x) + size_t(size.x / 2 + place.x)) * 4;
    return uint32_t(pixels[at] << 16 | pixels[at + 1] << 8 | pixels[at + 2]);
  }
  Sprite& Paint(Vec2 at, Vec2 size, const char* colour, Object* parent = nullptr) {
    Sprite& sprite = Make("paint", at, size, parent).Add<Sprite>();
    sprite.name = "PartWhite";
    sprite.colour = *Colour::Parse(colour);
    return sprite;
  }
  bool opened;
};

TEST_F(PictureTest, FiguresAndWorldSpritesFadeShiftAndAreClippedWithTheirPanel) {
  ASSERT_TRUE(opened);
  Camera::Interface()->clear = Colour{0, 0, 0, 1};
  Object& window = Make("window", {0, 0}, {100, 100});
  Panel& panel = window.Add<Panel>();
  panel.clip = true;
  Make("figure", {50, 0}, {0, 0}, &window)
      .Add<Model>()
      .SetData(ModelData::Parse("block", R"({ "height": 40, "parts": [ { "size": [40, 40, 40] } ] })"));
  Sprite2D& sprite = Make("sprite", {-50, 0}, {0, 0}, &window).Add<Sprite2D>();
  sprite.name = "PartWhite";
  sprite.size = {40, 40};
  sprite.unitsPerWorld = 1;
  const auto seenAt = [&](std::initializer_list<float> places) {
    Step();
    const std::vector<uint8_t> pixels = Renderer::Pixels();
    std::string seen;
    for (const float x : places) seen += At(pixels, {x, 0}) != 0 ? '#' : '.';
    return seen;
  };
  // The figure covers 30 to 70 and the sprite -70 to -30, while the panel cuts at -50 and 50: so
  // 40 and -40 show, 60 and -60 do not. The shift of 40 below moves contents and cut together.
  EXPECT_EQ(seenAt({-60, -40, 0, 40, 60}), ".#.#.");
  panel.shift = {40, 0};
  EXPECT_EQ(seenAt({-20, 0, 40, 80, 100}), ".#.#.");
  panel.alpha = 0;
  EXPECT_EQ(seenAt({0, 80}), "..");
}

TEST_F(PictureTest, AFieldShowsTheEndOfALongText) {
  ASSERT_TRUE(opened);
  TextInput& field = Templates::Make<TextInput>("Parts/TextField", root);
  Step();
  const std::vector<uint8_t> empty = Renderer::Pixels();
  field.Focus();
  Type(std::string(80, 'W'));
  const std::vector<uint8_t> full = Renderer::Pixels();
  int changed = 0;
  // Compares 120 points along the middle line with the empty field; letters that had run out of
  // sight would leave them alike.
  for (float x = -60; x < 60; ++x) changed += At(empty, {x, 0}) != At(full, {x, 0});
  EXPECT_GT(changed, 30);
}

TEST_F(PictureTest, DepthAlphaClipAndGreyReachEverythingBelow) {
  ASSERT_TRUE(opened);
  Camera::Interface()->clear = Colour{0, 0, 0, 1};
  Object& window = Make("window", {0, 0}, {100, 100});
  Panel& panel = window.Add<Panel>();
  panel.clip = true;
  panel.depth = 1;
  // Red runs from -5 to 95 and is cut at 50, blue from -10 to 10 beneath it, green from 30 to 90
  // outside the panel. So -8 shows blue, 45 red above green, and 60 green.
  Paint({45, 0}, {100, 50}, "#FF0000", &window);
  Paint({0, 0}, {20, 20}, "#0000FF", &window).depth = -1;
  Paint({60, 0}, {60, 300}, "#00FF00");
  Step();
  std::vector<uint8_t> pixels = Renderer::Pixels();
  EXPECT_EQ(At(pixels, {45, 0}), 0xFF0000u) << "the panel lies above what comes later";
  EXPECT_EQ(At(pixels, {60, 0}), 0x00FF00u) << "cut off at its edge";
  EXPECT_EQ(At(pixels, {-8, 0}), 0x0000FFu);
  EXPECT_EQ(At(pixels, {0, 0}), 0xFF0000u) << "depths count inside it";
  panel.alpha = 0.5f;
  panel.shift = {0, 40};
  Step();
  pixels = Renderer::Pixels();
  // Half of red over black is about 0x80. An x of 20 keeps clear of the green, and the point at y
  // -20 is bare since the shift lifted the red to 15 and above.
  EXPECT_NEAR(At(pixels, {20, 40}) >> 16, 0x80, 2);
  EXPECT_EQ(At(pixels, {20, -20}), 0u);
  panel.alpha = 1;
  panel.grey = true;
  Step();
  const uint32_t grey = At(Renderer::Pixels(), {20, 40});
  // Pure red would have 0xFF and 0 here.
  EXPECT_EQ(grey >> 16, grey & 0xFF);
}

TEST_F(PictureTest, SeveralWidgetsOnOneObjectLieOnEachOther) {
  ASSERT_TRUE(opened);
  Camera::Interface()->clear = Colour{0, 0, 0, 1};
  Sprite& plate = Paint({0, 0}, {100, 100}, "#FF0000");
  Panel& window = plate.GetObject().Add<Panel>();
  window.clip = true;
  Paint({50, 0}, {60, 40}, "#0000FF", &plate.GetObject());
  Step();
  const std::vector<uint8_t> pixels = Renderer::Pixels();
  // The panel sits on the plate's own object: the plate lies under the child, and the child from
  // 20 to 80 is cut at 50.
  EXPECT_EQ(At(pixels, {0, 0}), 0xFF0000u);
  EXPECT_EQ(At(pixels, {40, 0}), 0x0000FFu);
  EXPECT_EQ(At(pixels, {60, 0}), 0u);
}

// The picture stays in the folder for temporary files, to be looked at.
TEST_F(PictureTest, ThePartsTogether) {
  ASSERT_TRUE(opened);
  Camera::Interface()->clear = Colour::Parse("#6F8FA8");
  Templates::Make("Gallery/Widgets", root);
  for (int i = 0; i < 30; ++i) Step();
  const std::vector<uint8_t> pixels = Renderer::Pixels();
  std::set<uint32_t> colours;
  // Samples one point in 4 each way; a flat or missing gallery would fall far short of 400
  // colours.
  for (float x = -560; x < 560; x += 4)
    for (float y = -310; y < 310; y += 4) colours.insert(At(pixels, {x, y}));
  EXPECT_GT(colours.size(), 400u);
  EXPECT_TRUE(Renderer::Screenshot(testing::TempDir() + "widgets.png"));
}

}  // namespace
}  // namespace engine
