// What the drawing code needs of OpenGL ES 3 beyond its plain calls. Only files of this folder include it.
#pragma once
#include <GLES3/gl3.h>

#include <string_view>

#include "engine/base/maths.h"

namespace engine::gl {

// Whether there is a GL context to draw with: from Renderer::Start to Renderer::Stop. `context` counts the starts, so
// that objects made for an earlier context are known to be gone.
inline bool ready = false;
inline int context = 0;

// A shader program. `prefix` holds #defines. Throws with the compiler's words when it does not build.
class Program {
 public:
  Program(std::string_view name, std::string_view prefix, std::string_view vertex, std::string_view fragment);
  ~Program();
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;

  void Use() const { glUseProgram(mId); }
  GLint Find(const char* uniform) const { return glGetUniformLocation(mId, uniform); }

 private:
  GLuint mId;
};

// A buffer that is written anew each frame.
class Stream {
 public:
  explicit Stream(GLenum target) : mTarget(target) {}
  ~Stream();
  // Leaves the buffer bound.
  void Write(const void* bytes, size_t size);
  void Bind() const { glBindBuffer(mTarget, mId); }

 private:
  GLenum mTarget;
  GLuint mId = 0;
  int mContext = 0;
};

// Binds indices 0 1 2 0 2 3, 4 5 6 4 6 7 ... for at least so many quads (as unsigned int).
void BindQuadIndices(int quads);
void FreeQuadIndices();

// All pictures and colours have premultiplied alpha, so one blend function both covers and adds light.
struct State {
  bool depthTest = false, depthWrite = false, blend = false;
  GLenum cull = 0;  // GL_BACK, GL_FRONT or none
};
void SetState(const State& state);

struct Attribute {
  int index, components;
  GLenum type;
  bool normalised;
  size_t offset;
};
// Points these attributes, and no others, into the bound GL_ARRAY_BUFFER.
void Point(std::initializer_list<Attribute> attributes, size_t stride);
// Adds attributes that advance once for each instance.
void PointInstances(std::initializer_list<Attribute> attributes, size_t stride);

// Counts what is drawn, for Renderer::LastFrame.
inline int drawCalls = 0, triangles = 0;
inline void Count(int count) {
  ++drawCalls;
  triangles += count;
}

}  // namespace engine::gl
