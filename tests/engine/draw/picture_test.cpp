/*
 * Builds small scenes and interface drawings, has them rendered into a window in memory, and
 * compares single pixels with expected colours. DrawTest opens that window and starts the renderer
 * before a test, then resets the scene and clears the callbacks after it. FlatCamera makes one
 * world unit one pixel with the origin in the middle, so places in a scene are also the places
 * given to At. Each reading renders anew and runs the registered callbacks, so a change to a
 * captured variable shows at the next reading. The tests of the Sprites suite do without the
 * window.
 */
#include <imgui.h>

#include "engine/base/log.h"
#include "engine/draw/atlas_store.h"
#include "engine/draw/lines.h"
#include "engine/draw/mesh.h"
#include "engine/draw/model.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite2d.h"
#include "engine/draw/text.h"
#include "engine/draw/text_mesh.h"
#include "tests/engine/draw/window.h"

namespace engine {
namespace {

// `more` is placed among the attributes of the opening tag, `inside` between the tags. Neither is
// escaped.
std::string Svg(int width, int height, std::string_view inside, std::string_view more = "") {
  return fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{}" height="{}" {}>{}</svg>)", width, height,
                     more, inside);
}
constexpr Colour Red{1, 0, 0, 1}, Blue{0, 0, 1, 1};

using PictureTest = DrawTest;

TEST_F(PictureTest, FillsSlicesTilesAndMirrorsSprites) {
  FlatCamera().drawsInterface = true;
  // Left half red, right half blue; borders of 10 units.
  const AtlasSprite* sprite = &Sprites::Add(
      "halves",
      Svg(40, 40, R"(<rect width="20" height="40" fill="#f00"/><rect x="20" width="20" height="40" fill="#00f"/>)",
          R"(data-border="10 10 10 10")"));
  struct Case {
    Look look;
    int x;  // where the colour is read, 30 above the middle of a sprite 100 wide and high
    const char* seen;
  };
  // The sprite spans -50 to 50 and is read at y = 30, which is 80 of its 100 units up. Tiles keep
  // their 40 units and start at the left: the first covers -50 to -10 and turns blue at -30, the
  // second is red from -10 to 10. A horizontal share of 0.3 ends at -20, so -25 is painted and -15
  // is not. A vertical share of 0.7 ends at y = 20, and 0.9 at 40. A radial quarter covers the
  // upper right, or the upper left when it runs from the end.
  const Case cases[] = {
      {{}, -40, "#FF0000"},
      {{}, 40, "#0000FF"},
      {{.mirrorX = true}, -40, "#0000FF"},
      {{.mode = Look::Mode::Tiled}, -20, "#0000FF"},
      {{.mode = Look::Mode::Tiled}, 0, "#FF0000"},
      {{.mode = Look::Mode::Sliced}, -45, "#FF0000"},
      {{.fill = Look::Fill::Horizontal, .share = 0.3f}, -25, "#FF0000"},
      {{.fill = Look::Fill::Horizontal, .share = 0.3f}, -15, "#000000"},
      {{.fill = Look::Fill::Horizontal, .share = 0.3f, .fromEnd = true}, -25, "#000000"},
      {{.fill = Look::Fill::Vertical, .share = 0.7f}, -25, "#000000"},
      {{.fill = Look::Fill::Vertical, .share = 0.9f}, -25, "#FF0000"},
      {{.fill = Look::Fill::Radial, .share = 0.25f}, 20, "#0000FF"},
      {{.fill = Look::Fill::Radial, .share = 0.25f}, -20, "#000000"},
      {{.fill = Look::Fill::Radial, .share = 0.25f, .fromEnd = true}, -20, "#FF0000"},
      {{.colour = {0.5f, 1, 1, 1}}, -40, "#800000"},
      {{.grey = 1}, -40, "#4C4C4C"},
  };
  const Case* now = nullptr;
  // One callback serves the whole table. It reads `now` while a frame is drawn, so `now` must
  // point at a case before the first reading.
  Renderer::drawInterface.Add(Unowned([&](Canvas& canvas) {
    Drawing drawing;
    drawing.Clear();
    drawing.Put(sprite, {-50, -50, 50, 50}, now->look);
    canvas.Add(drawing, Mat4(1));
  }));
  for (const Case& c : cases) {
    now = &c;
    EXPECT_EQ(At(c.x, 30), c.seen) << "case " << &c - cases;
  }
}

// Sky and walls are narrow drawings that a screen stretches over its whole width.
TEST(Sprites, FillTheirLastPixelsAtEveryScale) {
  const std::string filled = Svg(16, 9, R"(<rect width="16" height="9" fill="#f00"/>)");
  const std::string boxed = R"(<svg width="8" height="8" viewBox="0 0 32 32"><path d="M0 0H32V32H0"/></svg>)";
  for (const std::string& drawing : {filled, boxed})
    for (const float scale : {1.0f, 1.2f, 1.41f, 1.83f, 3.375f}) {
      const Bitmap picture = ReadPicture(drawing, scale);
      // An empty picture would pass the next check, since all_of holds for an empty range. The
      // highest byte of a pixel is its opacity.
      ASSERT_GT(picture.width, 0);
      EXPECT_TRUE(std::ranges::all_of(picture.All(), [](uint32_t pixel) { return pixel >> 24 == 255; })) << scale;
    }
}

TEST_F(PictureTest, DrawsInOrderWithinNestedClipsInFewCalls) {
  FlatCamera().drawsInterface = true;
  Renderer::drawInterface.Add([](Canvas& canvas) {
    Drawing red, blue;
    red.Clear();
    blue.Clear();
    red.Put({-50, -50, 50, 50}, {.colour = Red});
    blue.Put({-50, -50, 50, 50}, {.colour = Blue});
    canvas.Add(red, Mat4(1), {.order = 2});
    // The clips intersect: the outer one leaves y from -20 to 20, and the inner one, turned by 90
    // degrees, leaves x from -30 to 30. An area from y = 30 to 90 is therefore unseen, although
    // the inner clip alone reaches up to 40.
    canvas.PushClip(Mat4(1), {-100, -20, 100, 20});
    canvas.PushClip(Placed({0, 0, 0}, FromEuler({0, 0, 90}), Vec3(1)), {-40, -30, 40, 30});  // 60 wide, 80 high
    EXPECT_TRUE(canvas.Sees(Mat4(1), {0, 10, 5, 90}));
    EXPECT_FALSE(canvas.Sees(Mat4(1), {0, 30, 5, 90}));
    canvas.Add(blue, Placed({0, 0, 0}, FromEuler({0, 0, 45}), Vec3(1)), {.order = 3});
    canvas.PopClip();
    canvas.PopClip();
    canvas.Add(blue, Placed({100, 0, 0}, Quat(1, 0, 0, 0), Vec3(1)), {.order = 1});
  });
  // Turned by 45 degrees, the blue square reaches about 70 along the axes, so it would hide the
  // red at (33, 0) and (0, 23) if the clips did not cut it. (60, 0) lies in the blue square added
  // after both clips were popped.
  const std::pair<Vec2, const char*> cases[] = {{{0, 0}, "#0000FF"},  {{28, 18}, "#0000FF"}, {{33, 0}, "#FF0000"},
                                                {{0, 23}, "#FF0000"}, {{60, 0}, "#0000FF"},  {{0, 60}, "#000000"}};
  for (const auto& [at, seen] : cases) EXPECT_EQ(At(int(at.x), int(at.y)), seen) << at.x << ' ' << at.y;
  EXPECT_EQ(Renderer::drawCalls, 1);
}

TEST_F(PictureTest, ShowsEverythingThatStandsInTheWorld) {
  Camera& camera = FlatCamera("MainCamera");
  Sprites::Add("dot", Svg(20, 20, R"(<rect width="20" height="20" fill="#fff"/>)"));
  const auto make = [](const char* name, float x) -> Object& {
    Object& object = Object::Make(name);
    object.SetPosition({x, 0, 0});
    return object;
  };
  Sprite2D& sprite = make("sprite", -120).Add<Sprite2D>();
  sprite.name = "dot";
  sprite.unitsPerWorld = 1;
  sprite.colour = Red;
  Mesh& mesh = make("mesh", -80).Add<Mesh>();
  mesh.vertices = {{-10, -10, 0}, {10, -10, 0}, {0, 10, 0}};
  mesh.triangles = {0, 2, 1, 0, 1, 99};  // the second triangle names a corner that does not exist, and is left out
  mesh.material.SetColour(Blue);
  TextMesh& text = make("text", -40).Add<TextMesh>();
  text.text = "中";
  text.size = 30;
  text.colour = Red;
  text.outlineWidth = 0;
  Particles& particles = make("particles", 0).Add<Particles>();
  particles.sprite = "dot";
  particles.size = {20, 20};
  // With a burst of one, no rate and no speed, a single dot stays where its object stands, and the
  // reading at x = 0 hits it.
  particles.speed = {0, 0};
  particles.burst = 1;
  particles.rate = 0;
  particles.colours = {Blue};
  Model& model = make("model", 40).Add<Model>();
  model.SetData(ModelData::Parse(
      "ball", R"({ "parts": [ { "solid": "round", "size": [20, 20, 20], "round": 10, "colour": "#FFFFFF" } ] })"));
  Lines::Add({70, 0, 0}, {90, 0, 0}, Red, 5);
  Engine::Step(0.01f);

  const std::string seen = At(-120, 0) + At(-80, 0) + At(-40, 1) + At(0, 0) + At(80, 0);
  EXPECT_EQ(seen, "#FF0000#0000FF#FF0000#0000FF#FF0000");
  EXPECT_NE(At(40, 0), "#000000");
  // Layer 0, where these objects stand, is taken out of the camera's view. Lines belong to no
  // object, so they are removed separately.
  camera.layers = ~1u;
  Lines::Clear();
  for (int x = -120; x <= 80; x += 40) EXPECT_EQ(At(x, 0), "#000000");
}

TEST_F(PictureTest, HidesWhatStandsBehindUnlessItIsSorted) {
  FlatCamera("MainCamera");
  Sprites::Add("dot", Svg(20, 20, R"(<rect width="20" height="20" fill="#fff"/>)"));
  Mesh& wall = Object::Make("wall").Add<Mesh>();
  wall.vertices = {{-50, -50, 0}, {50, -50, 0}, {0, 50, 0}};
  wall.triangles = {0, 1, 2};
  wall.material.SetColour(Blue);
  Object& object = Object::Make("sprite");
  Sprite2D& sprite = object.Add<Sprite2D>();
  sprite.name = "dot";
  sprite.unitsPerWorld = 1;
  sprite.colour = Red;
  // A larger z is farther away. Depth decides while the sorting orders are equal; otherwise the
  // higher order lies in front, even of something nearer. The near plane of -100 keeps a negative
  // z in view.
  object.SetPosition({0, 0, 10});
  EXPECT_EQ(At(0, 0), "#0000FF");
  sprite.sortingOrder = 1;
  EXPECT_EQ(At(0, 0), "#FF0000");
  sprite.sortingOrder = 0;
  object.SetPosition({0, 0, -10});
  EXPECT_EQ(At(0, 0), "#FF0000");
  wall.sortingOrder = 5;
  EXPECT_EQ(At(0, 0), "#0000FF");
}

TEST_F(PictureTest, LeavesOutMeshesThatAreOutOfSight) {
  FlatCamera("MainCamera");
  Object& object = Object::Make("mesh");
  Mesh& mesh = object.Add<Mesh>();
  // The view ends at x = -160, so a triangle from -400 to -380 is not counted. Moving a corner to
  // 0 brings it into view, but `vertices` is a plain field, so Changed has to announce the edit.
  // Moving the object needs no such call.
  mesh.vertices = {{-400, -5, 0}, {-380, -5, 0}, {-380, 5, 0}};
  mesh.triangles = {0, 1, 2};
  Renderer::DrawFrame();
  EXPECT_EQ(Renderer::triangles, 0);
  mesh.vertices[1].x = 0;
  mesh.Changed();
  Renderer::DrawFrame();
  EXPECT_EQ(Renderer::triangles, 1);
  object.SetPosition({900, 0, 0});
  Renderer::DrawFrame();
  EXPECT_EQ(Renderer::triangles, 0);
}

TEST_F(PictureTest, ShowsWhatACameraSawUprightInAWidget) {
  Camera& seeing = FlatCamera("other");
  seeing.clear = Red;
  seeing.target = Texture::Target(64, 32);
  seeing.halfHeight = 16;
  seeing.layers = 1 << 7;
  Object& object = Object::Make("upper half");
  object.layer = 7;
  Mesh& mesh = object.Add<Mesh>();
  mesh.vertices = {{-40, 0, 0}, {40, 0, 0}, {40, 20, 0}, {-40, 20, 0}};
  mesh.triangles = {0, 1, 2, 0, 2, 3};
  mesh.material.SetColour(Blue);
  Camera& interface = FlatCamera();
  interface.drawsInterface = true;
  interface.layers = 0;
  Renderer::drawInterface.Add(Unowned([&](Canvas& canvas) {
    Drawing drawing;
    drawing.Clear();
    drawing.Put(seeing.target, {0, 0, 64, 32});
    // The lowest byte is red and the highest is opacity, so these pixels are white and red. The
    // first one is the top row.
    const std::shared_ptr<uint32_t[]> pixels(new uint32_t[]{0xFFFFFFFF, 0xFF0000FF});
    drawing.Put(Texture::FromPixels({1, 2, pixels}), {-60, 0, -20, 40});
    canvas.Add(drawing, Mat4(1));
  }));
  EXPECT_EQ(At(30, 24) + At(30, 8), "#0000FF#FF0000");
  EXPECT_EQ(At(-40, 38) + At(-40, 2), "#FFFFFF#FF0000");  // pictures stand upright too
}

TEST_F(PictureTest, KeepsItsPicturesWhenTheScaleOrTheWindowChanges) {
  FlatCamera().drawsInterface = true;
  const AtlasSprite* sprite =
      &Sprites::Add("round", Svg(600, 600, R"(<circle cx="300" cy="300" r="300" fill="#f00"/>)"));
  Text text;
  Drawing drawing;
  Renderer::drawInterface.Add(Unowned([&](Canvas& canvas) {
    // The drawing is kept between frames, while the text is set anew in each. After a change of
    // scale, a move to larger layers or a restart, the drawing must either still be right or
    // report that it is stale.
    if (drawing.Stale()) {
      drawing.Clear();
      drawing.Put(sprite, {-50, -50, 50, 50});
    }
    text.Set("中", {.size = 40, .colour = Blue});
    canvas.Add(drawing, Mat4(1), {.order = 1});
    canvas.Add(text.Letters(), Mat4(1), {.order = 2});
  }));
  for (const float scale : {1.0f, 4.0f, 2.0f}) {
    Renderer::SetPixelsPerUnit(scale);
    EXPECT_EQ(At(0, 40), "#FF0000") << scale;
    // More than the layers there are can hold: what stands there moves into larger ones.
    for (int i = 0; i < 3; ++i)
      ImageOf(Sprites::Add(fmt::format("big {}", i), Svg(1500, 1500, R"(<path d="M0 0H1500V1500"/>)")));
    EXPECT_EQ(At(0, 40), "#FF0000") << scale;
    EXPECT_EQ(At(0, 1), "#0000FF") << scale;
  }
  Renderer::Stop();
  Renderer::Start();
  EXPECT_EQ(At(0, 40) + At(0, 1), "#FF0000#0000FF");
}

TEST_F(PictureTest, HasSmoothEdges) {
  FlatCamera("MainCamera");
  Mesh& mesh = Object::Make("ends within a pixel").Add<Mesh>();
  mesh.vertices = {{-50, -50, 0}, {0.5f, -50, 0}, {0.5f, 50, 0}, {-50, 50, 0}};
  mesh.triangles = {0, 1, 2, 0, 2, 3};
  mesh.material.SetColour(Red);
  EXPECT_EQ(At(-1, 0) + At(1, 0), "#FF0000#000000");
  // The mesh ends at x = 0.5 and pixel 0 spans 0 to 1, so about half of its red remains. Comparing
  // strings works because the codes are equally long and digits sort before capital letters.
  const std::string edge = At(0, 0);
  EXPECT_TRUE(edge > "#400000" && edge < "#C00000") << edge;
}

TEST_F(PictureTest, IsBlackWhereNoCameraDraws) {
  Camera& camera = FlatCamera();
  camera.clear = Red;
  EXPECT_EQ(At(0, 0), "#FF0000");
  camera.GetObject().SetActive(false);
  EXPECT_EQ(At(0, 0), "#000000");
}

TEST_F(PictureTest, DrawsAFigureTheSameEachTime) {
  FlatCamera("MainCamera");
  Model& model = Object::Make("model").Add<Model>();
  model.SetModel("Swordman");
  model.GetObject().SetScale(40);
  const std::vector<uint8_t> first = Renderer::Pixels();
  EXPECT_EQ(first, Renderer::Pixels());
  // Two empty pictures would be equal as well. The background consists of 0 and 255, so other
  // values show that a shaded figure was drawn.
  EXPECT_GT(std::ranges::count_if(first, [](uint8_t part) { return part != 0 && part != 255; }), 1000);
}

TEST_F(PictureTest, PutsDeveloperPanelsAboveEverything) {
  FlatCamera("MainCamera").clear = Red;
  bool fails = false;
  Renderer::drawPanels.Add(Unowned([&] {
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize({Width, Height});
    ImGui::Begin("Panel");
    // The exception leaves between Begin and End, while the window is still open. `fails` is
    // captured by reference, which limits the failure to one step.
    if (fails) throw std::runtime_error("a panel's fault");
    ImGui::End();
  }));
  Engine::Step(0.02f);  // panels are laid out once a frame
  const std::string seen = At(100, -100);
  EXPECT_NE(seen, "#FF0000");
  LogCapture log;
  fails = true;
  Engine::Step(0.02f);  // the panel's window is closed in spite of the exception
  fails = false;
  Engine::Step(0.02f);
  EXPECT_EQ(At(100, -100), seen);
  EXPECT_TRUE(log.Contains("a panel's fault"));
}

TEST(Sprites, ReadTheirMeasuresAndReportFaults) {
  const AtlasSprite& sprite = Sprites::Add("measured", R"(<?xml version="1.0"?>
    <svg xmlns="http://www.w3.org/2000/svg" stroke-width="3" viewBox='0 0 64 32' data-border="1 2,3 4.5"></svg>)");
  EXPECT_EQ(sprite.size, Vec2(64, 32));
  EXPECT_EQ(sprite.border, Vec4(1, 2, 3, 4.5f));
  using namespace std::string_literals;
  // The suffix s keeps the zero bytes, the first of which would otherwise end the string.
  const AtlasSprite& painted = Sprites::Add("painted", "\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\1\x80\0\0\0\x60"s);
  EXPECT_EQ(painted.size, Vec2(192, 48));  // two pixels to a unit
  EXPECT_EQ(Sprites::Find(""), nullptr);
  // A missing name is logged at the first search and not again at the second.
  LogCapture log;
  EXPECT_EQ(Sprites::Find("nowhere"), nullptr);
  EXPECT_EQ(Sprites::Find("nowhere"), nullptr);
  EXPECT_EQ(log.entries.size(), 1u);
  Drawing drawing;
  drawing.Put(&Sprites::Add("damaged", "<svg width='10' height='10'><path"), {0, 0, 10, 10});
  EXPECT_TRUE(drawing.Empty());
  EXPECT_EQ(Texture::Load("no/such/picture"), nullptr);
  EXPECT_EQ(Texture::FromFile("no picture"), nullptr);
  EXPECT_EQ(Texture::FromFile("\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\1\x80"s), nullptr) << "cut short";
}

}  // namespace
}  // namespace engine
