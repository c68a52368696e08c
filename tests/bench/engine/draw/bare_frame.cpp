/*
 * Puts its own versions of four OpenGL functions in front of the library's and passes calls on
 * unless leaveOut is set. While a BareFrame is being constructed, each indexed draw call also
 * reaches Keep, which reads the current OpenGL state and copies the buffers in use. Draw later
 * restores that state call by call and repeats the drawing without the engine. The static members
 * leaveOut and recording steer all this, so one thread should draw, and the OpenGL context must
 * outlive the BareFrame.
 */
#include "bare_frame.h"

#include <dlfcn.h>

// RTLD_NEXT searches the libraries after this program and so finds the library's function. A plain
// lookup by name could return the replacement below, which would then call itself forever. The
// first argument only supplies the function's type.
template <class F>
static F* Real(F*, const char* name) {
  return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name));
}

struct Recorder {
  static void Draw(GLsizei count, GLenum type, const void* start, GLsizei instances) {
    static auto* plain = Real(&glDrawElements, "glDrawElements");
    static auto* instanced = Real(&glDrawElementsInstanced, "glDrawElementsInstanced");
    // This test comes before recording, so a BareFrame made while leaveOut is set would keep no
    // calls.
    if (BareFrame::leaveOut) return;
    if (BareFrame::recording) BareFrame::recording->Keep(count, type, start, instances);
    // Zero instances marks a call that came through glDrawElements. The primitive mode isn't
    // handed on, so callers must draw triangles.
    instances ? instanced(GL_TRIANGLES, count, type, start, instances) : plain(GL_TRIANGLES, count, type, start);
  }
};

// These functions replace those of the graphics library: the linker prefers the program's own definitions.
extern "C" void glDrawElements(GLenum, GLsizei count, GLenum type, const void* start) {
  Recorder::Draw(count, type, start, 0);
}
extern "C" void glDrawElementsInstanced(GLenum, GLsizei count, GLenum type, const void* start, GLsizei instances) {
  Recorder::Draw(count, type, start, instances);
}

// A software rasteriser clears and copies pictures on the caller's thread, so these two calls count as its work too.
extern "C" void glClear(GLbitfield buffers) {
  static auto* real = Real(&glClear, "glClear");
  if (!BareFrame::leaveOut) real(buffers);
}
extern "C" void glBlitFramebuffer(GLint x0, GLint y0, GLint x1, GLint y1, GLint toX0, GLint toY0, GLint toX1,
                                  GLint toY1, GLbitfield buffers, GLenum filter) {
  static auto* real = Real(&glBlitFramebuffer, "glBlitFramebuffer");
  if (!BareFrame::leaveOut) real(x0, y0, x1, y1, toX0, toY0, toX1, toY1, buffers, filter);
}

// The calls are still drawn while they are kept. `draw` must make them before it returns, as
// recording ends there.
BareFrame::BareFrame(const std::function<void()>& draw) {
  recording = this;
  draw();
  recording = nullptr;
}

BareFrame::~BareFrame() { glDeleteBuffers(GLsizei(mBuffers.size()), mBuffers.data()); }

static GLint Get(GLenum what) {
  GLint value = 0;
  glGetIntegerv(what, &value);
  return value;
}

GLuint BareFrame::Copy(GLenum target, GLint buffer) {
  // Attributes often share one interleaved buffer, which then needs a single copy per draw call.
  for (const auto& [from, to] : mCopies)
    if (from == buffer) return to;
  GLuint copy;
  GLint size;
  glGenBuffers(1, &copy);
  // The two copy targets exist for such transfers. Binding here leaves the array and element
  // bindings alone, which the engine's coming draw call still depends on.
  glBindBuffer(GL_COPY_READ_BUFFER, GLuint(buffer));
  glGetBufferParameteriv(GL_COPY_READ_BUFFER, GL_BUFFER_SIZE, &size);
  glBindBuffer(GL_COPY_WRITE_BUFFER, copy);
  glBufferData(GL_COPY_WRITE_BUFFER, size, nullptr, GL_STATIC_DRAW);
  glCopyBufferSubData(GL_COPY_READ_BUFFER, GL_COPY_WRITE_BUFFER, 0, 0, size);
  mCopies.emplace_back(buffer, copy);
  mBuffers.push_back(copy);
  return target ? copy : 0;
}

void BareFrame::Keep(GLsizei count, GLenum type, const void* start, GLsizei instances) {
  // Copies are shared within one draw call only, because the engine may refill the same buffer
  // before its next one.
  mCopies.clear();
  Call call{.program = Get(GL_CURRENT_PROGRAM),
            .texture = Get(GL_TEXTURE_BINDING_2D_ARRAY),
            .indices = Copy(GL_ELEMENT_ARRAY_BUFFER, Get(GL_ELEMENT_ARRAY_BUFFER_BINDING)),
            .count = count,
            .instances = instances,
            .indexType = type,
            .start = start,
            .depthTest = bool(glIsEnabled(GL_DEPTH_TEST)),
            .blend = bool(glIsEnabled(GL_BLEND)),
            .cull = bool(glIsEnabled(GL_CULL_FACE)),
            .stencil = bool(glIsEnabled(GL_STENCIL_TEST)),
            .depthWrite = Get(GL_DEPTH_WRITEMASK),
            .cullFace = Get(GL_CULL_FACE_MODE)};
  // Draw switches off the same indices 0 to 8, so the two limits must change together.
  for (GLint i = 0; i < 9; ++i) {
    const auto get = [&](GLenum what) {
      GLint value;
      glGetVertexAttribiv(GLuint(i), what, &value);
      return value;
    };
    if (!get(GL_VERTEX_ATTRIB_ARRAY_ENABLED)) continue;
    Attribute one{i,
                  get(GL_VERTEX_ATTRIB_ARRAY_SIZE),
                  get(GL_VERTEX_ATTRIB_ARRAY_TYPE),
                  get(GL_VERTEX_ATTRIB_ARRAY_NORMALIZED),
                  get(GL_VERTEX_ATTRIB_ARRAY_STRIDE),
                  get(GL_VERTEX_ATTRIB_ARRAY_DIVISOR),
                  Copy(GL_ARRAY_BUFFER, get(GL_VERTEX_ATTRIB_ARRAY_BUFFER_BINDING)),
                  nullptr};
    // With a buffer bound, this pointer is a byte offset. It stays valid because Copy duplicates
    // the whole buffer; the same goes for `start` and the index buffer.
    glGetVertexAttribPointerv(GLuint(i), GL_VERTEX_ATTRIB_ARRAY_POINTER, &one.offset);
    call.attributes.push_back(one);
  }
  GLint uniforms;
  glGetProgramiv(GLuint(call.program), GL_ACTIVE_UNIFORMS, &uniforms);
  for (GLint i = 0; i < uniforms; ++i) {
    char name[64];
    GLint size;
    Uniform one{};
    glGetActiveUniform(GLuint(call.program), GLuint(i), sizeof name, nullptr, &size, &one.type, name);
    one.place = glGetUniformLocation(GLuint(call.program), name);
    // A sampler holds a texture unit, which stays stored in the program. The texture itself is
    // kept in the call.
    if (one.type == GL_SAMPLER_2D_ARRAY) continue;
    glGetUniformfv(GLuint(call.program), one.place, one.values);
    call.uniforms.push_back(one);
  }
  mCalls.push_back(std::move(call));
}

void BareFrame::Draw() const {
  // glClear obeys the depth mask. If the last call of an earlier replay had turned depth writes
  // off, the depth buffer would otherwise keep its old contents.
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
  const auto set = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
  for (const Call& call : mCalls) {
    // Comes before the uniforms, since glUniform calls write to the program in use.
    glUseProgram(GLuint(call.program));
    for (const Uniform& one : call.uniforms) {
      switch (one.type) {
        case GL_FLOAT:
          glUniform1fv(one.place, 1, one.values);
          break;
        case GL_FLOAT_VEC2:
          glUniform2fv(one.place, 1, one.values);
          break;
        case GL_FLOAT_VEC3:
          glUniform3fv(one.place, 1, one.values);
          break;
        case GL_FLOAT_VEC4:
          glUniform4fv(one.place, 1, one.values);
          break;
        case GL_FLOAT_MAT4:
          glUniformMatrix4fv(one.place, 1, false, one.values);
          break;
      }
    }
    set(GL_DEPTH_TEST, call.depthTest), set(GL_BLEND, call.blend), set(GL_CULL_FACE, call.cull);
    set(GL_STENCIL_TEST, call.stencil);
    glDepthMask(GLboolean(call.depthWrite));
    glCullFace(GLenum(call.cullFace));
    glBindTexture(GL_TEXTURE_2D_ARRAY, GLuint(call.texture));
    // An attribute left enabled by the previous call would still be read from that call's buffer.
    for (GLuint i = 0; i < 9; ++i) glDisableVertexAttribArray(i);
    for (const Attribute& one : call.attributes) {
      // glVertexAttribPointer takes the buffer that is bound at that moment, so the binding has to
      // come first.
      glBindBuffer(GL_ARRAY_BUFFER, one.buffer);
      glEnableVertexAttribArray(GLuint(one.index));
      glVertexAttribPointer(GLuint(one.index), one.size, GLenum(one.type), GLboolean(one.normalised), one.stride,
                            one.offset);
      glVertexAttribDivisor(GLuint(one.index), GLuint(one.divisor));
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, call.indices);
    // Goes through Recorder to pick the plain or instanced function again; leaveOut therefore
    // applies to replays too.
    Recorder::Draw(call.count, call.indexType, call.start, call.instances);
  }
}
