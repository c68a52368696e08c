/*
 * Compiles shader programs and wraps the buffer, state and attribute calls that drawing repeats. A
 * Stream makes its buffer at the first Write, so it can be built before a context exists. The
 * index buffer for quads and the mask of enabled attributes are shared by their callers. To draw
 * from several buffers, bind one and call Point, then bind the next and call PointInstances.
 */
#include "engine/draw/gl.h"

namespace engine::gl {

// Joins three texts in a fixed order: the version line has to come first in a shader, and the
// #defines of `prefix` must precede the source that tests them.
static GLuint Compile(GLenum kind, std::string_view name, std::string_view prefix, std::string_view source) {
  const std::string_view parts[] = {
      "#version 300 es\nprecision highp float;\nprecision highp int;\n"
      "precision highp sampler2DArray;\n",
      prefix, source};
  const GLchar* texts[3];
  GLint lengths[3];
  for (int i = 0; i < 3; ++i) {
    texts[i] = parts[i].data();
    // Lengths are passed because a string_view need not end in a zero.
    lengths[i] = GLint(parts[i].size());
  }
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 3, texts, lengths);
  glCompileShader(shader);
  GLint fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (!fine) {
    char words[2048] = "";
    glGetShaderInfoLog(shader, sizeof words, nullptr, words);
    glDeleteShader(shader);
    throw std::runtime_error(fmt::format("shader {}: {}", name, words));
  }
  return shader;
}

Program::Program(std::string_view name, std::string_view prefix, std::string_view vertex, std::string_view fragment)
    : mId(glCreateProgram()) {
  for (const auto& [kind, source] : {std::pair(GL_VERTEX_SHADER, vertex), std::pair(GL_FRAGMENT_SHADER, fragment)}) {
    const GLuint shader = Compile(kind, name, prefix, source);
    glAttachShader(mId, shader);
    glDeleteShader(shader);  // goes with the program
  }
  glLinkProgram(mId);
  GLint fine = 0;
  glGetProgramiv(mId, GL_LINK_STATUS, &fine);
  if (!fine) {
    char words[2048] = "";
    glGetProgramInfoLog(mId, sizeof words, nullptr, words);
    throw std::runtime_error(fmt::format("shader {}: {}", name, words));
  }
}

Program::~Program() {
  if (ready) glDeleteProgram(mId);
}

Stream::~Stream() {
  // A buffer of an earlier context went with it, and its number may now belong to another buffer.
  if (mId && ready && mContext == context) glDeleteBuffers(1, &mId);
}

void Stream::Write(const void* bytes, size_t size) {
  if (!mId || mContext != context) {
    glGenBuffers(1, &mId);
    mContext = context;
  }
  Bind();
  // A fresh store each time: the driver need not wait for the last frame. It is no larger than needed, because some
  // drivers clear all of it, and a frame writes here dozens of times.
  glBufferData(mTarget, GLsizeiptr(size), bytes, GL_STREAM_DRAW);
}

static GLuint quadIndices = 0;
static int quadsIndexed = 0;

// Grows by doubling from 4096 and never shrinks: a request for 5000 quads goes from 0 to 4096 to
// 8192. The buffer is bound before the early return, since callers need it bound either way.
void BindQuadIndices(int quads) {
  if (!quadIndices) glGenBuffers(1, &quadIndices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, quadIndices);
  if (quads <= quadsIndexed) return;
  while (quadsIndexed < quads) quadsIndexed = std::max(quadsIndexed * 2, 4096);
  std::vector<uint32_t> indices;
  indices.reserve(size_t(quadsIndexed) * 6);
  for (uint32_t i = 0; i < uint32_t(quadsIndexed) * 4; i += 4)
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i + corner);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
}

void FreeQuadIndices() {
  if (quadIndices) glDeleteBuffers(1, &quadIndices);
  // Both go back to 0. With the old count kept, the next BindQuadIndices would return early with
  // an empty buffer bound.
  quadIndices = 0;
  quadsIndexed = 0;
}

void SetState(const State& state) {
  const auto set = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
  set(GL_DEPTH_TEST, state.depthTest);
  set(GL_BLEND, state.blend);
  set(GL_CULL_FACE, state.cull);
  // `cull` is both switch and face; 0 is no face that glCullFace accepts.
  if (state.cull) glCullFace(state.cull);
  glDepthMask(state.depthWrite);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// Bit i stands for attribute i, so indices stay below 32. Attributes 0 and 2 give 5.
static uint32_t enabled = 0;

static void Add(std::initializer_list<Attribute> attributes, size_t stride, bool perInstance) {
  for (const Attribute& a : attributes) {
    enabled |= 1u << a.index;
    glEnableVertexAttribArray(GLuint(a.index));
    glVertexAttribPointer(GLuint(a.index), a.components, a.type, a.normalised, GLsizei(stride),
                          reinterpret_cast<const void*>(a.offset));
    // Set to 0 as well as 1, so that an attribute once used for instances goes back to advancing
    // by vertex.
    glVertexAttribDivisor(GLuint(a.index), perInstance);
  }
}

void Point(std::initializer_list<Attribute> attributes, size_t stride) {
  for (int i = 0; enabled >> i; ++i)
    if (enabled >> i & 1) glDisableVertexAttribArray(GLuint(i));
  enabled = 0;
  Add(attributes, stride, false);
}

void PointInstances(std::initializer_list<Attribute> attributes, size_t stride) { Add(attributes, stride, true); }

}  // namespace engine::gl
