/*
 * Keeps the GLSL text of the sprite, mesh and figure programs, and picks and feeds the right
 * program before a draw. Build compiles each row of Sources and has to run before the first Use
 * call. SetView only stores the view and raises a counter; the values reach a program when Use
 * next selects it, at most once per view. UseFlat and UseMesh then add what belongs to one
 * material, while UseFigures adds nothing, as figures carry their own values in their attributes.
 */
#include "engine/draw/shaders.h"

#include <map>

#include "engine/base/clock.h"
#include "engine/draw/light.h"

namespace engine {

// Light and haze, the same for everything in the world.
static constexpr std::string_view Common = R"(
uniform mat4 uViewProjection;
uniform vec3 uEye, uForward, uTowardsSun;
uniform vec3 uSun, uSky, uGround;
uniform vec4 uHaze;       // colour, strength
uniform vec2 uHazeRange;  // from, full

float HazeAt(vec3 world) {
  float far = (dot(world - uEye, uForward) - uHazeRange.x) / (uHazeRange.y - uHazeRange.x);
  return clamp(far, 0.0, 1.0) * uHaze.a;
}
// A soft sun that reaches round the edge, cool light from above and a warm one from the ground.
vec3 LightOn(vec3 normal) {
  float sun = dot(normal, uTowardsSun) * 0.5 + 0.5;
  return uSun * sun * sun * 0.85 + mix(uGround, uSky, normal.y * 0.5 + 0.5) * 0.62;
}
)";

// The layer passes unscaled, but additive and grey arrive as 0 to 255 and are divided down to 0 to
// 1. Haze is worked out at the corners and interpolated, and skipped when its strength is 0.
static constexpr std::string_view FlatVertex = R"(
layout(location = 0) in vec3 aAt;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColour;
layout(location = 3) in vec4 aLook;  // layer, additive, grey
out vec3 vUv;
out vec4 vColour;
out vec3 vLook;  // additive, grey, haze
void main() {
  gl_Position = uViewProjection * vec4(aAt, 1.0);
  vUv = vec3(aUv, aLook.x);
  vColour = aColour;
  vLook = vec3(aLook.yz / 255.0, uHaze.a > 0.0 ? HazeAt(aAt) : 0.0);
}
)";

// Colours are premultiplied by alpha throughout, so haze is also scaled by alpha, or clear pixels
// would show it. Additive lowers only the alpha written: at 1 the colour stays and alpha is 0. The
// outline takes the highest alpha of eight samples, 45 degrees apart, and fills what the picture
// leaves open: own alpha 0.25 beside a solid pixel gives a line of 0.75. FLAT keeps only the
// picture's alpha.
static constexpr std::string_view FlatFragment = R"(
uniform sampler2DArray uTexture;
uniform vec4 uColour;
uniform float uGrey;
in vec3 vUv;
in vec4 vColour;
in vec3 vLook;
out vec4 oColour;
#ifdef OUTLINE
uniform vec4 uOutlineColour;
uniform float uOutlineWidth;
#endif
void main() {
  vec4 colour = texture(uTexture, vUv);
#ifdef OUTLINE
  vec2 texel = uOutlineWidth / vec2(textureSize(uTexture, 0).xy);
  float around = 0.0;
  for (int i = 0; i < 8; ++i) {
    float angle = float(i) * 0.7854;
    around = max(around, texture(uTexture, vec3(vUv.xy + texel * vec2(cos(angle), sin(angle)), vUv.z)).a);
  }
  float line = around * (1.0 - colour.a) * uOutlineColour.a;
  colour = colour * vec4(vColour.rgb, 1.0) + vec4(uOutlineColour.rgb, 1.0) * line;
  colour *= vColour.a;
#elif defined(FLAT)
  colour = vec4(vColour.rgb, 1.0) * colour.a * vColour.a;
#else
  colour *= vec4(vColour.rgb * vColour.a, vColour.a);
#endif
  colour *= vec4(uColour.rgb * uColour.a, uColour.a);
  colour.rgb = mix(colour.rgb, vec3(dot(colour.rgb, vec3(0.3, 0.59, 0.11))), max(vLook.y, uGrey));
  colour.rgb = mix(colour.rgb, uHaze.rgb * colour.a, vLook.z);
  oColour = vec4(colour.rgb, colour.a * (1.0 - vLook.x));
}
)";

// The sky is placed around the eye and ignores uWorld. Its depth follows the distance of each
// corner: length 100 gives 0.999998 and length 1 gives 0.9998, so nearer layers cover farther
// ones; beyond 101 it would pass the far plane. PAINTED does tint, grey and haze here at the
// corners, and multiplies by alpha last, which is why its haze is not scaled by alpha.
static constexpr std::string_view MeshVertex = R"(
layout(location = 0) in vec3 aAt;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColour;
uniform mat4 uWorld;
uniform vec4 uPart;  // offset and scale of the texture
uniform vec4 uColour;
uniform float uGrey;
out vec3 vWorld;
out vec2 vUv;
centroid out vec4 vColour;
void main() {
#ifdef SKY
  vWorld = aAt + uEye;
  gl_Position = uViewProjection * vec4(vWorld, 1.0);
  gl_Position.z = gl_Position.w * (1.0 - (101.0 - length(aAt)) * 2e-6);  // behind everything, in layers
#else
  vWorld = (uWorld * vec4(aAt, 1.0)).xyz;
  gl_Position = uViewProjection * vec4(vWorld, 1.0);
#endif
  vUv = aUv * uPart.zw + uPart.xy;
  vColour = aColour;
#ifdef PAINTED
  vColour *= uColour;
  vColour.rgb = mix(vColour.rgb, vec3(dot(vColour.rgb, vec3(0.3, 0.59, 0.11))), uGrey);
#ifndef SKY
  vColour.rgb = mix(vColour.rgb, uHaze.rgb, HazeAt(vWorld));
#endif
  vColour.rgb *= vColour.a;
#endif
}
)";

// The colour comes finished and premultiplied from the PAINTED branch of MeshVertex, so texture
// and additive have no effect here.
static constexpr std::string_view PaintedFragment = R"(
centroid in vec4 vColour;
out vec4 oColour;
void main() { oColour = vColour; }
)";

// LIT takes the normal from the screen derivatives of the world position, so meshes need no
// normals and each triangle is lit as a flat face. The normal is turned towards the eye, which
// lights both sides alike. Haze is worked out per pixel, so large triangles get it right between
// their corners.
static constexpr std::string_view MeshFragment = R"(
uniform sampler2DArray uTexture;
uniform vec4 uColour;
uniform float uGrey, uAdditive, uTextured;
in vec3 vWorld;
in vec2 vUv;
centroid in vec4 vColour;
out vec4 oColour;
void main() {
  vec4 tint = vColour * uColour;
  vec4 colour = uTextured > 0.0 ? texture(uTexture, vec3(vUv, 0.0)) : vec4(1.0);
  colour *= vec4(tint.rgb * tint.a, tint.a);
#ifdef LIT
  vec3 normal = normalize(cross(dFdx(vWorld), dFdy(vWorld)));
  if (dot(normal, uEye - vWorld) < 0.0) normal = -normal;
  colour.rgb *= LightOn(normal);
#endif
  colour.rgb = mix(colour.rgb, vec3(dot(colour.rgb, vec3(0.3, 0.59, 0.11))), uGrey);
  colour.rgb = mix(colour.rgb, uHaze.rgb * colour.a, HazeAt(vWorld));
  oColour = vec4(colour.rgb, colour.a * (1.0 - uAdditive));
}
)";

// Solids are given as corners of a core, pushed outwards by a radius: edges stay evenly round at every proportion.
static constexpr std::string_view FigureVertex = R"(
layout(location = 0) in vec3 aCore;    // -1 to 1
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec4 aRow0;    // from the solid to the world
layout(location = 3) in vec4 aRow1;
layout(location = 4) in vec4 aRow2;
layout(location = 5) in vec4 aSize;    // half its size, and the radius of its edges
layout(location = 6) in vec4 aForm;    // width at the top, bend in radians, grown by, shine
layout(location = 7) in vec4 aColour;
layout(location = 8) in vec4 aGlow;    // covers the colour by its alpha
centroid out vec4 vColour;
void main() {
  vec3 size = aSize.xyz + aForm.z;
  float radius = aSize.w + aForm.z;
  vec3 at = aCore * (size - radius) + aNormal * radius;
  vec3 normal = aNormal;
  float up = at.y / size.y;

  float width = mix(1.0, aForm.x, up * 0.5 + 0.5);
  at.xz *= width;
  normal.y += (1.0 - aForm.x) * (size.x + size.z) * 0.25 / size.y * length(normal.xz);

  if (aForm.y != 0.0) {
    float turn = 2.0 * size.y / aForm.y, angle = at.y / turn;
    float s = sin(angle), c = cos(angle);
    at = vec3(turn - (turn - at.x) * c, (turn - at.x) * s, at.z);
    normal = vec3(normal.x * c + normal.y * s, normal.y * c - normal.x * s, normal.z);
  }

  vec4 place = vec4(at, 1.0);
  vec3 world = vec3(dot(aRow0, place), dot(aRow1, place), dot(aRow2, place));
  gl_Position = uViewProjection * vec4(world, 1.0);
#ifdef OUTLINE
  vColour = aGlow;
#else
  normal = normalize(vec3(dot(aRow0.xyz, normal), dot(aRow1.xyz, normal), dot(aRow2.xyz, normal)));
  vec3 view = normalize(uEye - world);
  vec3 colour = aColour.rgb * LightOn(normal) * mix(0.84, 1.06, up * 0.5 + 0.5);
  float edge = 1.0 - max(dot(normal, view), 0.0);
  colour += uSky * edge * edge * edge * (normal.y * 0.5 + 0.5) * 0.3;
  float shine = max(dot(normal, normalize(view + uTowardsSun)), 0.0);
  colour += uSun * pow(shine, 20.0) * aForm.w;
  colour = mix(colour, aGlow.rgb, aGlow.a);
  vColour = vec4(mix(colour, uHaze.rgb, HazeAt(world)), aColour.a);
#endif
}
)";

// The 16 steps are spread over a 4 by 4 block of pixels. Alpha 0.5 gives 8, which exceeds step +
// 0.5 for steps 0 to 7, so half of the pixels stay; alpha 1 keeps all and alpha 0 none. What stays
// is written opaque.
static constexpr std::string_view FigureFragment = R"(
centroid in vec4 vColour;
out vec4 oColour;
void main() {
#ifdef FADING
  // Every pixel is there or not: figures that fade need no order.
  const mat4 steps = mat4(0.0, 12.0, 3.0, 15.0, 8.0, 4.0, 11.0, 7.0, 2.0, 14.0, 1.0, 13.0, 10.0, 6.0, 9.0, 5.0);
  ivec2 at = ivec2(gl_FragCoord.xy) & 3;
  if (vColour.a * 16.0 <= steps[at.x][at.y] + 0.5) discard;
#endif
  oColour = vec4(vColour.rgb, 1.0);
}
)";

namespace {

// One row per program. The prefix goes ahead of Common and has to reach both stages: LIT is read
// in a fragment shader, PAINTED in a vertex shader.
struct Source {
  std::string_view name, prefix, vertex, fragment;
};
// Variants must begin with the name of their plain row, because Use tells the kinds apart by that
// beginning.
constexpr Source Sources[] = {
    {"Sprite", "", FlatVertex, FlatFragment},
    {"Sprite/Outline", "#define OUTLINE\n", FlatVertex, FlatFragment},
    {"Sprite/Flat", "#define FLAT\n", FlatVertex, FlatFragment},
    {"Mesh", "", MeshVertex, MeshFragment},
    {"Mesh/Lit", "#define LIT\n", MeshVertex, MeshFragment},
    {"Mesh/Painted", "#define PAINTED\n", MeshVertex, PaintedFragment},
    {"Mesh/Sky", "#define PAINTED\n#define SKY\n", MeshVertex, PaintedFragment},
    {"Figure", "", FigureVertex, FigureFragment},
    {"Figure/Fading", "#define FADING\n", FigureVertex, FigureFragment},
    {"Figure/Outline", "#define OUTLINE\n", FigureVertex, FigureFragment},
};

// A built program, told of the view once per view.
struct Shader {
  gl::Program program;
  // No view has the number -1, so the first use always sends the values.
  int view = -1;
  // Below 0 where the program has no such uniform; OpenGL ignores values set there.
  GLint world, part, colour, grey, additive, textured, outlineColour, outlineWidth;

  explicit Shader(const Source& source)
      : program(source.name, std::string(source.prefix) + std::string(Common), source.vertex, source.fragment),
        world(program.Find("uWorld")),
        part(program.Find("uPart")),
        colour(program.Find("uColour")),
        grey(program.Find("uGrey")),
        additive(program.Find("uAdditive")),
        textured(program.Find("uTextured")),
        outlineColour(program.Find("uOutlineColour")),
        outlineWidth(program.Find("uOutlineWidth")) {}
};

}  // namespace

// The keys point into the literals of Sources, which live as long as the program runs.
static std::map<std::string_view, std::unique_ptr<Shader>> built;
static Shaders::View view;
static int viewNumber = 0;

// Needs a current OpenGL context. A second call replaces the programs, and the new ones get the
// view's values afresh at their next use.
void Shaders::Build() {
  for (const Source& source : Sources) built[source.name] = std::make_unique<Shader>(source);
}
void Shaders::Free() { built.clear(); }

// Makes no OpenGL call. The light is read along with the view at a program's first use, so it has
// to be settled before drawing begins.
void Shaders::SetView(const View& next) {
  view = next;
  ++viewNumber;
}

// Makes the program current and returns it with the view's values in place. UseFlat with
// "Mesh/Lit", for example, ends up with "Sprite", since the corners it draws would not fit a mesh
// program.
static Shader& Use(std::string_view name, std::string_view plain) {
  const Source* source = std::ranges::find(Sources, name, &Source::name);
  // An unknown shader, or one for another kind of component, is replaced by the plain one.
  if (source == std::end(Sources) || !name.starts_with(plain))
    source = std::ranges::find(Sources, plain, &Source::name);
  // Throws if Build has not run or Free came after it.
  const std::unique_ptr<Shader>& shader = built.at(source->name);
  // Has to come before the uniforms are set, as glUniform writes to the current program.
  shader->program.Use();
  // Uniform values stay with their program, so switching back to it within a view needs no
  // resending.
  if (shader->view == viewNumber) return *shader;
  shader->view = viewNumber;
  const gl::Program& program = shader->program;
  const Light& light = Light::Current();
  const auto vector = [&](const char* name, Vec3 value) { glUniform3f(program.Find(name), value.x, value.y, value.z); };
  const auto colour = [&](const char* name, const Colour& value) { vector(name, {value.r, value.g, value.b}); };
  glUniformMatrix4fv(program.Find("uViewProjection"), 1, false, &view.viewProjection[0][0]);
  vector("uEye", view.eye);
  vector("uForward", view.forward);
  vector("uTowardsSun", view.towardsSun);
  colour("uSun", light.sun);
  colour("uSky", light.sky);
  colour("uGround", light.ground);
  // Strength 0 turns haze off in every shader, because HazeAt multiplies by it.
  glUniform4f(program.Find("uHaze"), light.haze.r, light.haze.g, light.haze.b, view.haze ? light.haze.a : 0);
  glUniform2f(program.Find("uHazeRange"), light.hazeFrom, light.hazeFull);
  return *shader;
}

// Sends the colour without multiplying it by its alpha; the shaders do that.
static void SetColour(GLint uniform, const Colour& colour) {
  glUniform4f(uniform, colour.r, colour.g, colour.b, colour.a);
}

void Shaders::UseFlat(const Material* material) {
  static const Material plain;
  if (!material) material = &plain;
  const Shader& shader = Use(material->shader, "Sprite");
  SetColour(shader.colour, material->GetColour());
  glUniform1f(shader.grey, material->Number("_Grey"));
  // Only the OUTLINE variant has this uniform, so the other sprite programs are done here.
  if (shader.outlineWidth < 0) return;
  const float speed = material->Number("_Pulse_Speed");
  // Swings between 0.4 and 1: 0.7 - 0.3 and 0.7 + 0.3. Speed 0 or less keeps the line steady.
  const float pulse = speed > 0 ? 0.7f + 0.3f * float(std::sin(Time::now * speed * 3)) : 1;
  const Colour line = material->GetColour("_Outline_Color");
  SetColour(shader.outlineColour, line.WithAlpha(line.a * pulse));
  // In texels, at least 1, so that the samples reach a neighbouring pixel.
  glUniform1f(shader.outlineWidth, std::max(material->Number("_Outline_Width"), 1.0f));
}

// Sets every mesh uniform whichever variant is in use; those it lacks are ignored. The texture is
// not bound here.
void Shaders::UseMesh(const Material& material, const Mat4& world) {
  const Shader& shader = Use(material.shader, "Mesh");
  glUniformMatrix4fv(shader.world, 1, false, &world[0][0]);
  // Offset first, then scale, as uPart expects: offset 0.5 and scale 0.25 take a coordinate of 1
  // to 0.75.
  glUniform4f(shader.part, material.textureOffset.x, material.textureOffset.y, material.textureScale.x,
              material.textureScale.y);
  SetColour(shader.colour, material.GetColour());
  glUniform1f(shader.grey, material.Number("_Grey"));
  glUniform1f(shader.additive, material.additive);
  // Without a texture the shader starts from white, so the tint alone is seen.
  glUniform1f(shader.textured, material.texture != nullptr);
}

void Shaders::UseFigures(Figures kind) {
  // Indexed by Figures, so both must keep the same order.
  static constexpr std::string_view names[] = {"Figure", "Figure/Fading", "Figure/Outline"};
  Use(names[int(kind)], "Figure");
}

}  // namespace engine
