/*
 * Moves and draws many short-lived sprites that face the camera. In each step Update() moves the
 * living particles, removes the dead, and then, while mTime is not negative, lets Emit() add new
 * ones. Particles are kept in world space, or in the object's space when `carried`; Unit(), Emit()
 * and Draw() each make that choice and must agree on it. Playing, stopping and clearing go through
 * Each() to the whole subtree, while time, limit and particles belong to each emitter alone.
 */
#include "engine/draw/particles.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/model.h"
#include "engine/draw/shape.h"
#include "engine/scene/type.h"

namespace engine {

BOOST_DESCRIBE_ENUM(Particles::From, Point, Disc, Ball, Box, Model)

COMPONENT(Particles, Visible,
          (sprite, colours, size, grow, spin, stretched, additive, rate, burst, seconds, delay, life, limit,
           playsAtOnce, from, area, direction, spread, speed, drift, weight, drag, carried),
          (Play, Stop, Clear))

template <class F>
void Particles::Each(F&& f) {
  for (Particles* particles : GetObject().AllBelow<Particles>()) f(*particles);
}

void Particles::Play() {
  Each([](Particles& one) { one.StartAlone(); });
}
void Particles::Stop() {
  Each([](Particles& one) { one.mTime = -1; });
}
void Particles::Clear() {
  // Leaves mTime alone, so an emitter that is playing goes on with new ones.
  Each([](Particles& one) { one.mParticles.clear(); });
}

bool Particles::IsPlaying() const {
  bool playing = false;
  const_cast<Particles*>(this)->Each([&](Particles& one) { playing |= one.mTime >= 0 || !one.mParticles.empty(); });
  return playing;
}

void Particles::StartAlone() {
  // Living particles stay when it starts over, and still count towards `limit`.
  mTime = 0;
  mDue = 0;
  mBurst = false;
}

void Particles::Started() {
  // An effect that is already playing is not started over.
  if (playsAtOnce && mTime < 0) StartAlone();
}

// Carried particles count in object units, as Draw() applies the object's matrix later. For others
// it is the length of the object's y axis in the world.
float Particles::Unit() const { return carried ? 1 : glm::length(Vec3(GetObject().World()[1])); }

void Particles::Update() {
  const float step = Time::delta;
  if (step <= 0) return;
  const float unit = Unit();
  for (Particle& one : mParticles) {
    one.age += step;
    one.speed.y -= weight * unit * step;
    // Without the lower bound a long step would turn the speed round: drag 4 and step 0.5 give -1,
    // which becomes 0.
    one.speed *= std::max(0.0f, 1 - drag * step);
    one.at += (one.speed + drift * unit) * step;
    one.turn += one.spin * step;
  }
  // Comes before Emit(), so that the dead free their places under `limit` in the same step.
  std::erase_if(mParticles, [](const Particle& one) { return one.age >= one.life; });

  if (mTime < 0) return;
  mTime += step;
  if (mTime < delay) return;
  if (!std::exchange(mBurst, true)) Emit(burst);
  // The fraction is carried over: rate 20 at steps of 0.016 adds 0.32, so the fourth step reaches
  // 1.28, emits one and keeps 0.28. Whole particles refused by `limit` are not made up for.
  mDue += rate * step;
  Emit(int(mDue));
  mDue -= std::floor(mDue);
  if (seconds > 0 && mTime >= delay + seconds) mTime = -1;
}

static Vec3 Within(Particles::From from, Vec3 area) {
  switch (from) {
    case Particles::From::Disc: {
      const Vec2 at = Random::InCircle();
      return area * Vec3(at.x, 0, at.y);
    }
    case Particles::From::Ball:
      return area * Random::InSphere();
    case Particles::From::Box:
      return area * Vec3(Random::Float(-1, 1), Random::Float(-1, 1), Random::Float(-1, 1));
    default:
      return Vec3(0);
  }
}

void Particles::Emit(int count) {
  // Negative when `limit` was lowered below the number alive.
  count = std::min(count, limit - int(mParticles.size()));
  if (count <= 0) return;
  const Model* model = from != From::Model ? nullptr : source ? source.Get() : GetObject().GetAbove<Model>();
  const Mat4 world = carried ? Mat4(1) : GetObject().World();
  const Vec3 ahead = glm::dot(direction, direction) > 0 ? glm::normalize(direction) : Vec3(0, 1, 0);
  const auto pick = [](Vec2 range) { return Random::Float(range.x, range.y); };
  for (int i = 0; i < count; ++i) {
    // Around the direction: evenly over the cap of a ball.
    const float up = Random::Float(std::cos(glm::radians(std::clamp(spread, 0.0f, 180.0f))), 1),
                round = Random::Float(0, glm::two_pi<float>());
    // `up` is the cosine of the angle to the direction and this its sine. Spread 0 gives up 1 and
    // out 0, straight ahead; 180 lets `up` reach -1, straight back.
    const float out = std::sqrt(std::max(0.0f, 1 - up * up));
    const Vec3 way = LookAlong(ahead) * Vec3(out * std::cos(round), out * std::sin(round), up);
    // The 0 in the fourth place keeps the object's position out of the speed. The least life keeps
    // Draw() from dividing by zero.
    Particle one{.at = Vec3(world * Vec4(Within(from, area), 1)),
                 .speed = Vec3(world * Vec4(way, 0)) * pick(speed),
                 .life = std::max(pick(life), 0.01f),
                 .size = pick(size) * Unit(),
                 .turn = spin == Vec2(0) ? 0 : Random::Float(0, 360),
                 .spin = pick(spin)};
    if (model) one.at = model->RandomPoint();
    mParticles.push_back(one);
  }
}

static Colour At(const std::vector<Colour>& colours, float share) {
  if (colours.empty()) return {};
  // With three colours, share 0.75 gives place 1.5: halfway between the second and the third.
  const float place = share * float(colours.size() - 1);
  const size_t first = std::min(size_t(place), colours.size() - 1);
  return Lerp(colours[first], colours[std::min(first + 1, colours.size() - 1)], place - float(first));
}

void Particles::Draw(SceneView& view) {
  if (mParticles.empty()) return;
  const AtlasSprite* picture = Sprites::Find(sprite);
  if (!picture) return;
  const SpriteImage& image = ImageOf(*picture);
  const Mat4 world = carried ? GetObject().World() : Mat4(1);
  const float unit = glm::length(Vec3(world[1]));
  const Quat facing = view.camera.GetObject().WorldRotation();
  const Vec3 right = facing * Vec3(1, 0, 0), up = facing * Vec3(0, 1, 0);
  // The part of the sprite that is there, for a sprite of size 1.
  const float whole = std::max(picture->size.x, picture->size.y);
  // The longer side becomes 1 around the middle: a sprite of 40 by 20 spans -0.5 to 0.5 across and
  // -0.25 to 0.25 upwards.
  const Vec2 middle = picture->size / 2.0f;
  const Rect part{(image.part.left - middle.x) / whole, (image.part.bottom - middle.y) / whole,
                  (image.part.right - middle.x) / whole, (image.part.top - middle.y) / whole};

  mDrawing.Clear();
  const std::span<Corner> corners = mDrawing.Add(int(mParticles.size()));
  for (size_t i = 0; i < mParticles.size(); ++i) {
    const Particle& one = mParticles[i];
    const float share = one.age / one.life, scale = one.size * unit * Lerp(1.0f, grow, share),
                angle = glm::radians(one.turn);
    Vec3 x = right * std::cos(angle) + up * std::sin(angle), y = up * std::cos(angle) - right * std::sin(angle);
    if (const Vec3 way = one.speed + drift; stretched && glm::dot(way, way) > 1e-6f) {
      y = glm::normalize(Vec3(world * Vec4(way, 0)));
      // Flying straight along the view leaves no side to normalize, so the camera's right stands
      // in.
      const Vec3 side = glm::cross(y, view.forward);
      x = glm::dot(side, side) > 1e-6f ? glm::normalize(side) : right;
    }
    const Vec3 at = Vec3(world * Vec4(one.at, 1));
    const uint32_t colour = Pack(At(colours, share));
    const std::span<Corner> four = corners.subspan(i * 4, 4);
    SetCorners(four, image.place, part);
    for (Corner& corner : four) {
      corner.at = at + (x * corner.at.x + y * corner.at.y) * scale;
      corner.colour = colour;
      corner.additive = additive ? 255 : 0;
    }
  }
  // The corners are in world space already, hence no further matrix.
  view.Add(*this, mDrawing, Mat4(1), {});
}

}  // namespace engine
