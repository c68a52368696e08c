#include "studio.h"

#include "engine/device/window.h"
#include "engine/draw/gl.h"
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
  data->height *= 3;  // widens the ball by which a figure counts as in view
  const int plate = data->FindBone("plate");
  if (plate >= 0) std::erase_if(data->pieces, [&](const ModelData::Piece& piece) { return piece.bone == plate; });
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

const ModelData::Piece* Studio::FacePiece() const {
  const ModelData& data = *mModel.Data();
  const auto face = std::ranges::find(data.pieces, data.FindBone("head"), &ModelData::Piece::bone);
  return face == data.pieces.end() || face->bone < 0 ? nullptr : &*face;
}

void Studio::Aim(View view) {
  const bool posed = view == View::Blow ? mModel.Play("Attack1") : mModel.Play("Pose") || mModel.Play("Idle");
  if (posed) mModel.SetClipTime(view == View::Blow ? 0.22f : 0);
  mModel.GetObject().SetRotation(FromEuler({0, 156, 0}));
  mCamera.Orbit({0, 0, 0}, 100, 8, 0);

  Rect all{1e9f, 1e9f, -1e9f, -1e9f};
  for (const ModelData::Piece& piece : mModel.Data()->pieces) all = all.Joined(Seen(piece));
  float size = std::max(all.Width(), all.Height()) * 1.08f;
  Vec2 middle = all.Centre();
  if (const ModelData::Piece* piece = FacePiece()) {
    const Rect face = Seen(*piece);
    const float unit = std::max(face.Width(), face.Height());
    // The side of the picture at most, as a multiple of the face's size; the rest of the figure is cut off.
    const float wanted = view == View::Head ? 2.7f : 5.2f;
    if (wanted * unit < size) {
      size = wanted * unit;
      const float aside = size / 2 - 0.8f * unit;  // the face stays inside
      middle.x =
          face.Centre().x + std::clamp(middle.x - face.Centre().x, -aside, aside) * (view == View::Whole ? 1 : 0.45f);
      const float foot = all.bottom + size / 2;
      middle.y = view == View::Whole
                     ? foot
                     : std::max(std::min(face.Centre().y + 0.1f * size, all.top - 0.42f * size), foot - 0.06f * size);
    }
  }
  mSize = size;
  mCamera.halfHeight = size / 2;
  Object& eye = mCamera.GetObject();
  eye.SetPosition(eye.Position() + eye.Rotation() * Vec3(middle, 0));
}

Picture Studio::Paint(View view) {
  Aim(view);
  Renderer::DrawFrame();
  unsigned reader;
  glGenFramebuffers(1, &reader);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
  glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, mCamera.target->Id(), 0, 0);
  Picture picture(Size);
  glReadPixels(0, 0, Size, Size, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  glDeleteFramebuffers(1, &reader);
  for (int y = 0; y < Size / 2; ++y)
    std::swap_ranges(picture.Pixel(0, y), picture.Pixel(0, y + 1), picture.Pixel(0, Size - 1 - y));
  return picture;
}

std::pair<Vec2, Vec2> Studio::Face() const {
  const ModelData::Piece* piece = FacePiece();
  if (!piece) return {Vec2(0.5f), Vec2(1)};
  const Rect face = Seen(*piece);
  return {{0.5f + face.Centre().x / mSize, 0.5f - face.Centre().y / mSize},
          Vec2(face.Width(), face.Height()) * 0.6f / mSize};
}
