// The yardstick of the renderer: a frame's draw calls alone, with everything they need ready in the graphics memory.
// It stands between the engine and OpenGL: calls can be let through, left out, or kept to be drawn again.
#pragma once
#include <GLES3/gl3.h>

#include <functional>
#include <vector>

struct BareFrame {
  // Draw calls are left out while this is set: what remains is the engine's own work.
  static inline bool leaveOut = false;

  // Keeps every draw call that `draw` makes, with copies of its buffers and uniforms.
  explicit BareFrame(const std::function<void()>& draw);
  ~BareFrame();
  void Draw() const;

 private:
  friend struct Recorder;
  struct Attribute {
    GLint index, size, type, normalised, stride, divisor;
    GLuint buffer;
    void* offset;
  };
  struct Uniform {
    GLint place;
    GLenum type;
    float values[16];
  };
  struct Call {
    GLint program, texture;
    GLuint indices;
    GLsizei count, instances;
    GLenum indexType;
    const void* start;
    bool depthTest, blend, cull, stencil;
    GLint depthWrite, cullFace;
    std::vector<Attribute> attributes;
    std::vector<Uniform> uniforms;
  };
  static inline BareFrame* recording = nullptr;
  void Keep(GLsizei count, GLenum type, const void* start, GLsizei instances);
  GLuint Copy(GLenum target, GLint buffer);

  std::vector<Call> mCalls;
  std::vector<std::pair<GLint, GLuint>> mCopies;  // of this call's buffers
  std::vector<GLuint> mBuffers;
};
