#include "engine/draw/renderer.h"

#include <SDL.h>
#include <SDL_image.h>

#include "engine/device/app.h"
#include "engine/device/window.h"
#include "engine/draw/atlas_store.h"
#include "engine/draw/light.h"
#include "engine/draw/lines.h"
#include "engine/draw/mesh.h"
#include "engine/draw/panels.h"
#include "engine/draw/shaders.h"
#include "engine/scene/engine.h"

namespace engine {

namespace {

// The lists that each camera's picture is collected in. Never destroyed, so that its memory stays from frame to frame.
struct FrameScratch {
  FigureBatch figures;
  Canvas flat, above;
  std::vector<const Mesh*> meshes;
  std::vector<Camera*> cameras;
};

// Where pictures are drawn that are kept: smooth edges need a buffer with several samples a pixel.
struct TargetBuffer {
  unsigned samples = 0, colour = 0, depth = 0, result = 0;
  int width = 0, height = 0;
  int idleFrames = 0;  // since a camera last drew there

  void Free() {
    for (unsigned* frame : {&samples, &result}) glDeleteFramebuffers(1, frame);
    for (unsigned* store : {&colour, &depth}) glDeleteRenderbuffers(1, store);
    *this = {};
  }
};

}  // namespace

static FrameScratch& Scratch() {
  static FrameScratch& scratch = *new FrameScratch;
  return scratch;
}
static TargetBuffer buffer;
static GLsync lastFrame = nullptr;  // signalled once the last frame is drawn
static const Callback<> drawFrame = [] {
  if (Renderer::everyFrame) Renderer::DrawFrame();
};

void Renderer::Start() {
  gl::ready = true;
  ++gl::context;
  Shaders::Build();
  // All colours are meant for the screen as they are. A window whose driver brightens them would look bleached.
  constexpr GLenum FramebufferSrgb = 0x8DB9;
  if (SDL_GL_ExtensionSupported("GL_EXT_sRGB_write_control")) glDisable(FramebufferSrgb);
  Engine::draw.Add(drawFrame);
}

void Renderer::Stop() {
  if (!gl::ready) return;
  Engine::draw.Remove(drawFrame);
  Panels::Stop();
  Shaders::Free();
  FigureBatch::Free();
  gl::FreeQuadIndices();
  Atlas::FreeTexture();
  Scratch().flat.Clear();
  Scratch().above.Clear();
  buffer.Free();
  glDeleteSync(std::exchange(lastFrame, nullptr));
  gl::ready = false;
}

float Renderer::PixelsPerUnit() { return Atlas::PixelsPerUnit(); }
void Renderer::SetPixelsPerUnit(float pixels) {
  if (pixels != Atlas::PixelsPerUnit()) Atlas::Reset(pixels);
}

Vec2 Renderer::Size() { return glm::round(Window::Size() * Window::PixelRatio()); }

static void BindTarget(Vec2 size) {
  buffer.idleFrames = 0;
  const int width = std::max(int(size.x), buffer.width), height = std::max(int(size.y), buffer.height);
  if (!buffer.samples) {
    for (unsigned* frame : {&buffer.samples, &buffer.result}) glGenFramebuffers(1, frame);
    for (unsigned* store : {&buffer.colour, &buffer.depth}) glGenRenderbuffers(1, store);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, buffer.samples);
  if (width == buffer.width && height == buffer.height) return;
  buffer.width = width;
  buffer.height = height;
  for (const auto& [store, format, place] :
       {std::tuple(buffer.colour, GL_RGBA8, GL_COLOR_ATTACHMENT0),
        std::tuple(buffer.depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT)}) {
    glBindRenderbuffer(GL_RENDERBUFFER, store);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, 4, GLenum(format), width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GLenum(place), GL_RENDERBUFFER, store);
  }
}

// Only the smoothed picture is needed afterwards. Graphics cards that draw in tiles never write the rest to memory.
static void KeepTarget(Texture& target) {
  const GLint width = GLint(target.Size().x), height = GLint(target.Size().y);
  constexpr GLenum depth = GL_DEPTH_STENCIL_ATTACHMENT, colour = GL_COLOR_ATTACHMENT0;
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, buffer.result);
  glFramebufferTextureLayer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, target.Id(), 0, 0);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, buffer.samples);
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &depth);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &colour);
}

static void ClearPicture(const Camera& camera) {
  glDepthMask(GL_TRUE);
  if (camera.clear) {
    const Colour& c = *camera.clear;
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
  }
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (camera.clear ? GL_COLOR_BUFFER_BIT : 0));
}

// The sun stands at the upper left, however the camera is turned about the vertical.
static Vec3 TowardsSun(Vec3 forward) {
  const Vec3 ahead =
      std::abs(forward.x) + std::abs(forward.z) > 1e-4f ? glm::normalize(Vec3(forward.x, 0, forward.z)) : Vec3(0, 0, 1);
  const Vec3 sun = Light::Current().towardsSun;
  return glm::normalize(glm::cross(Vec3(0, 1, 0), ahead) * sun.x + Vec3(0, sun.y, 0) + ahead * sun.z);
}

static void DrawCamera(const Camera& camera, Vec2 size) {
  glViewport(0, 0, GLsizei(size.x), GLsizei(size.y));
  FrameScratch& scratch = Scratch();
  const Object& object = camera.GetObject();
  const Vec3 eye = object.WorldPosition(), forward = object.WorldRotation() * Vec3(0, 0, 1);
  SceneView view{.camera = camera,
                 .eye = eye,
                 .forward = forward,
                 .towardsSun = TowardsSun(forward),
                 .halfView = camera.HalfView(),
                 .pixelsPerUnit = size.y / (2 * camera.HalfView().y),
                 .figures = scratch.figures,
                 .flat = scratch.flat,
                 .above = scratch.above,
                 .meshes = scratch.meshes};
  scratch.figures.Clear();
  scratch.flat.Clear();
  scratch.above.Clear();
  scratch.meshes.clear();
  for (Visible* visible : Visible::All())
    if (camera.Draws(visible->GetObject().layer)) visible->Draw(view);
  if (camera.drawsInterface) {
    scratch.above.SetGrid(Vec2(eye), view.pixelsPerUnit);
    Renderer::drawInterface.Raise(scratch.above);
  } else {
    Lines::Draw(view);
  }

  // Without perspective all lines of sight are parallel, as if the eye were far away.
  Shaders::SetView({.viewProjection = camera.Projection() * camera.View(),
                    .eye = camera.perspective ? eye : eye - forward * 1000.0f,
                    .forward = forward,
                    .towardsSun = view.towardsSun,
                    .haze = camera.perspective});
  ClearPicture(camera);
  for (const Mesh* mesh : scratch.meshes) mesh->DrawNow(true);
  scratch.figures.Draw();
  glEnable(GL_POLYGON_OFFSET_FILL);  // what lies on the ground wins over the ground
  glPolygonOffset(-1, -4);
  scratch.flat.Draw(true);
  glDisable(GL_POLYGON_OFFSET_FILL);
  scratch.above.Draw(false);
  scratch.above.SetGrid({0, 0}, 0);
}

// Waits until the frame before this one is drawn. Without a window nothing else holds back a program that makes frames
// faster than a busy machine draws them by software, and the driver keeps all that are left in memory.
static void WaitForLastFrame() {
  constexpr GLuint64 Longest = 10'000'000'000;  // nanoseconds
  const GLsync before = std::exchange(lastFrame, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
  if (before) glClientWaitSync(before, GL_SYNC_FLUSH_COMMANDS_BIT, Longest);
  glDeleteSync(before);
}

// Draws what the screen shows, into `picture` if there is one.
static void DrawScreen(Texture* picture) {
  gl::drawCalls = gl::triangles = 0;
  Atlas::Tidy();
  glBindVertexArray(0);
  glActiveTexture(GL_TEXTURE0);
  std::vector<Camera*>& cameras = Scratch().cameras;
  cameras.clear();
  for (Camera* camera : Camera::All())
    if (camera->Running()) cameras.push_back(camera);
  std::ranges::sort(cameras, {},
                    [](const Camera* camera) { return std::tuple(!camera->target, camera->order, camera); });
  const auto firstOfScreen = std::ranges::find(cameras, nullptr, &Camera::target);

  GLint window;
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &window);
  for (const Camera* camera : std::span(cameras.begin(), firstOfScreen)) {
    BindTarget(camera->target->Size());
    DrawCamera(*camera, camera->target->Size());
    KeepTarget(*camera->target);
  }
  if (picture)
    BindTarget(picture->Size());
  else
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(window));
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  for (const Camera* camera : std::span(firstOfScreen, cameras.end())) DrawCamera(*camera, Renderer::Size());
  Panels::Draw();
  if (picture) KeepTarget(*picture);
  glBindFramebuffer(GL_FRAMEBUFFER, GLuint(window));

  // It has the size of the widest picture and four samples a pixel: up to 400 MB on a large screen.
  constexpr int IdleFrames = 60;
  if (buffer.samples && ++buffer.idleFrames > IdleFrames) buffer.Free();
  Renderer::drawCalls = gl::drawCalls;
  Renderer::triangles = gl::triangles;
  WaitForLastFrame();
}

void Renderer::DrawFrame() {
  if (!gl::ready) return;
  DrawScreen(nullptr);
  if (App::realTime) glFlush();  // the graphics card draws while App::Run() waits to hand the frame over
}

std::vector<uint8_t> Renderer::Pixels() {
  const Vec2 size = Size();
  if (!gl::ready) return std::vector<uint8_t>(size_t(size.x) * size_t(size.y) * 4);
  // Read from the window itself, edges would have steps where it is drawn by software.
  const std::shared_ptr<Texture> picture = Texture::Target(int(size.x), int(size.y));
  DrawScreen(picture.get());
  std::vector<uint8_t> pixels = PixelsOf(*picture);
  // Whatever lies behind the window is no part of the picture.
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  return pixels;
}

std::vector<uint8_t> Renderer::PixelsOf(Texture& target) {
  const int width = int(target.Size().x), height = int(target.Size().y);
  const ptrdiff_t row = ptrdiff_t(width) * 4;
  std::vector<uint8_t> pixels(size_t(row * height));
  GLint before;
  glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
  unsigned reader;
  glGenFramebuffers(1, &reader);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
  glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, target.Id(), 0, 0);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(before));
  glDeleteFramebuffers(1, &reader);
  for (int y = 0; y < height / 2; ++y)
    std::swap_ranges(pixels.begin() + y * row, pixels.begin() + (y + 1) * row, pixels.begin() + (height - 1 - y) * row);
  return pixels;
}

bool Renderer::Screenshot(const std::string& file) {
  std::vector<uint8_t> pixels = Pixels();
  const Vec2 size = Size();
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), int(size.x), int(size.y), 32,
                                                            int(size.x) * 4, SDL_PIXELFORMAT_RGBA32);
  const bool written = surface && IMG_SavePNG(surface, file.c_str()) == 0;
  SDL_FreeSurface(surface);
  return written;
}

}  // namespace engine
