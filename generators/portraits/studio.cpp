#include "studio.h"

#include "engine/device/window.h"
#include "engine/draw/light.h"
#include "engine/draw/renderer.h"
#include "engine/scene/engine.h"

using namespace engine;

static Camera& MakeCamera() {
  if (!Window::Open({.width = 16, .height = 16, .headless = true})) throw std::runtime_error("there is no OpenGL");
  Renderer::Start();
  Light::Current().sun = {1.08f, 1.02f, 0.9f};
  Object& object = Object::Make("camera");
  object.tag = "MainCamera";
  Camera& camera = object.Add<Camera>();
  camera.perspective = false;
  camera.clear = Colour{0, 0, 0, 0};
  camera.target = Texture::Target(Studio::Size, Studio::Size);
  return camera;
}

Studio::Studio() : mCamera(MakeCamera()), mModel(Object::Make("sitter").Add<Model>()) {}

Studio::~Studio() {
  Renderer::Stop();
  Engine::Reset();
  Window::Close();
}

void Studio::Seat(const std::string& name, const std::string& palette, Colour trim) {
  auto data = std::make_shared<ModelData>(*ModelData::Load(name));
  data->shadow = 0;
  mStature = data->height;
  data->height *= 3;  // widens the ball by which a figure counts as in view
  for (const char* onTheGround : {"plate", "shade"}) {
    const int bone = data->FindBone(onTheGround);
    if (bone >= 0) std::erase_if(data->pieces, [&](const ModelData::Piece& piece) { return piece.bone == bone; });
  }
  mModel.SetData(data);
  mModel.SetPalette(palette);
  mModel.SetColour("trim", trim);
}

Rect Studio::Seen(const ModelData::Piece& piece) const {
  const std::string& bone = piece.bone < 0 ? "" : mModel.Data()->bones[size_t(piece.bone)].name;
  const Mat4 place = mCamera.View() * mModel.PlaceOf(bone) * piece.place;
  Vec2 low(1e9f), high(-1e9f);
  for (int corner = 0; corner < 8; ++corner) {
    const Vec3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
    const Vec2 at = Vec2(place * Vec4(piece.look.halfSize * side, 1));
    low = glm::min(low, at);
    high = glm::max(high, at);
  }
  return {low.x, low.y, high.x, high.y};
}

const ModelData::Piece* Studio::PieceOf(const char* bone) const {
  const ModelData& data = *mModel.Data();
  const auto piece = std::ranges::find(data.pieces, data.FindBone(bone), &ModelData::Piece::bone);
  return piece == data.pieces.end() || piece->bone < 0 ? nullptr : &*piece;
}

Studio::Frame Studio::FrameFor(View view) const {
  Rect all{1e9f, 1e9f, -1e9f, -1e9f};
  for (const ModelData::Piece& piece : mModel.Data()->pieces) all = all.Joined(Seen(piece));
  const float whole = std::max(all.Width(), all.Height()) * 1.08f;
  const ModelData::Piece* head = PieceOf("head");
  if (view == View::Speaker) {
    constexpr float TallestPerson = 4, Side = 4.4f, SeenOfGiant = 0.88f;  // the screen's upper edge cuts off the rest
    // The dialogue's box hides where a person's body ends. A giant stands beside it, too, on his own feet.
    const bool giant = mStature > TallestPerson;
    const Rect stands = giant ? all : Seen(*PieceOf("body"));
    const float size = giant ? std::max(whole, all.Height() / SeenOfGiant) : Side;
    return {{stands.Centre().x, stands.bottom + size / 2}, size};
  }
  if (!head) return {all.Centre(), whole};
  const Rect face = Seen(*head);
  const float unit = std::max(face.Width(), face.Height());
  // The side of the picture at most, as a multiple of the face's size; the rest of the figure is cut off. A head comes
  // with what stands on it or is held over it, unless the face would get too small.
  const float above = (all.top - face.Centre().y) / unit;
  const float size = unit * (view == View::Head ? std::clamp(above + 1.3f, 2.7f, 3.6f) : 5.2f);
  if (size >= whole) return {all.Centre(), whole};
  const float aside = size / 2 - 0.8f * unit;  // the face stays inside
  const float x = std::clamp(all.Centre().x - face.Centre().x, -aside, aside) * (view == View::Whole ? 1 : 0.45f);
  const float foot = all.bottom + size / 2;
  if (view == View::Whole) return {{face.Centre().x + x, foot}, size};
  const float over = view == View::Head ? size / 2 - 1.08f * unit : 0.1f * size;  // the face's middle to the picture's
  const float y = std::min(face.Centre().y + over, all.top - 0.42f * size);
  return {{face.Centre().x + x, std::max(y, foot - 0.06f * size)}, size};
}

void Studio::Aim(View view) {
  const bool posed = view == View::Blow ? mModel.Play("Attack1") : mModel.Play("Pose") || mModel.Play("Idle");
  if (posed) mModel.SetClipTime(view == View::Blow ? 0.22f : 0);
  mModel.GetObject().SetRotation(FromEuler({0, 156, 0}));
  mCamera.Orbit({0, 0, 0}, 100, 8, 0);
  const Frame frame = FrameFor(view);
  mSize = frame.size;
  mCamera.halfHeight = frame.size / 2;
  Object& eye = mCamera.GetObject();
  eye.SetPosition(eye.Position() + eye.Rotation() * Vec3(frame.middle, 0));
}

Picture Studio::Paint(View view) {
  Aim(view);
  Renderer::DrawFrame();
  Picture picture(Size);
  picture.pixels = Renderer::PixelsOf(*mCamera.target);
  return picture;
}

std::pair<Vec2, Vec2> Studio::Face() const {
  const ModelData::Piece* piece = PieceOf("head");
  if (!piece) return {Vec2(0.5f), Vec2(1)};
  const Rect face = Seen(*piece);
  return {{0.5f + face.Centre().x / mSize, 0.5f - face.Centre().y / mSize},
          Vec2(face.Width(), face.Height()) * 0.6f / mSize};
}
