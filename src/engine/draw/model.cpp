/*
 * Poses a jointed figure from its clips and hands its solids to a batch. Update moves the clip's
 * time, raises marks and starts queued clips. Places computes the bones only when asked and only
 * if something marked the pose stale; drawing, carried objects and PlaceOf share that result. mNow
 * and mBefore point into the clips of mData, so whatever replaces the data must reset them too.
 */
#include "engine/draw/model.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/shaders.h"
#include "engine/draw/shape.h"
#include "engine/scene/type.h"

namespace engine {

COMPONENT(Model, Visible, (SetModel, SetPalette, SetClip, speed, material), (Play))

Model::Model() { material.SetColour({Neutral, Neutral, Neutral, 1}); }

void Model::SetModel(const std::string& name) { SetData(name.empty() ? nullptr : ModelData::Load(name)); }

// Clips, queue, carried objects and the aimed bone belong to the old data and are dropped. Palette
// and own colours are names, so they stay and are applied to the new pieces.
void Model::SetData(std::shared_ptr<const ModelData> data) {
  mData = std::move(data);
  mNow = mBefore = {};
  mFade = 1;
  mQueue.clear();
  mCarried.clear();
  mAimedBone = -1;
  mPoseStale = true;
  MixColours();
}

void Model::SetPalette(const std::string& name) {
  mPalette = name;
  MixColours();
}

// `part` is compared with the colour name of a piece, so pieces that share the name change
// together. An own colour outranks the palette.
void Model::SetColour(const std::string& part, Colour colour) {
  mOwnColours[part] = colour;
  MixColours();
}

// Makes one colour for each piece, at the same index; AddTo relies on that.
void Model::MixColours() {
  mColours.clear();
  if (!mData) return;
  for (const ModelData::Piece& piece : mData->pieces) {
    const auto own = mOwnColours.find(piece.colour);
    mColours.push_back(own != mOwnColours.end() ? own->second : mData->ColourOf(piece.colour, mPalette));
  }
}

// Clips.

bool Model::Start(std::string_view clip, float fade) {
  // The decltype only gives both branches one type: without data it yields an empty iterator,
  // which the next line never looks at.
  const auto found = mData ? mData->clips.find(clip) : decltype(mData->clips.find(clip)){};
  if (!mData || found == mData->clips.end()) return false;
  mBefore = fade > 0 ? mNow : Playing();
  // mFade is the new clip's share, from 0 to 1. It starts at 0 only with a positive fade time and
  // an old clip, so Advance can divide by mFadeSeconds and use mBefore.
  mFade = fade > 0 && mBefore.clip ? 0 : 1;
  mFadeSeconds = fade;
  mNow = {&*found, speed < 0 ? found->second.length : 0};
  mPoseStale = true;
  return true;
}

bool Model::Play(std::string_view clip) {
  mQueue.clear();
  return Start(clip, 0);
}

bool Model::CrossFade(std::string_view clip, float seconds) {
  mQueue.clear();
  // A clip that is already running goes on untouched; one that has played to its end starts again.
  return IsPlaying(clip) || Start(clip, seconds);
}

bool Model::Queue(std::string_view clip) {
  if (!HasClip(clip)) return false;
  // With nothing running, no clip would reach its end and release the queue, so this one starts at
  // once.
  if (!IsPlaying() && mQueue.empty()) return Start(clip, Fade);
  mQueue.emplace_back(clip);
  return true;
}

void Model::SetClip(const std::string& clip) {
  if (!Play(clip)) throw std::runtime_error("no clip " + clip);
  // A random start keeps figures with the same clip out of step.
  SetClipTime(Random::Float(0, Length(clip)));
}

void Model::Stop() {
  mQueue.clear();
  mNow = mBefore = {};
  mFade = 1;
  mPoseStale = true;
}

void Model::Rewind() { SetClipTime(speed < 0 && mNow.clip ? mNow.clip->second.length : 0); }

void Model::SetClipTime(float seconds) {
  if (!mNow.clip) return;
  // A jump raises none of the marks it passes over.
  mNow.time = std::clamp(seconds, 0.0f, mNow.clip->second.length);
  mPoseStale = true;
}

bool Model::HasClip(std::string_view clip) const { return mData && mData->clips.contains(clip); }

bool Model::IsPlaying() const {
  if (!mNow.clip) return false;
  const ModelData::Clip& clip = mNow.clip->second;
  // A loop counts as playing until it is replaced or stopped; another clip does until it reaches
  // the end it runs towards.
  return clip.loop || (speed < 0 ? mNow.time > 0 : mNow.time < clip.length);
}
bool Model::IsPlaying(std::string_view clip) const { return IsPlaying() && mNow.clip->first == clip; }

const std::string& Model::Clip() const {
  // Static, so that the returned reference outlives the call.
  static const std::string none;
  return mNow.clip ? mNow.clip->first : none;
}

float Model::Length(std::string_view clip) const {
  const auto found = mData ? mData->clips.find(clip) : decltype(mData->clips.find(clip)){};
  return mData && found != mData->clips.end() ? found->second.length : 0;
}

float Model::Share() const { return mNow.clip ? mNow.time / mNow.clip->second.length : 0; }

void Model::Update() {
  // While time stands still the pose is not marked stale, so the bones are not computed again.
  if (mNow.clip && Time::delta * speed != 0) Advance(Time::delta * speed);
}

// The time of a clip some seconds later; loops begin again.
static float Moved(float time, float seconds, const ModelData::Clip& clip) {
  time += seconds;
  if (!clip.loop) return std::clamp(time, 0.0f, clip.length);
  // Floor also handles running backwards: with length 2, going from 0.5 by -1 gives -0.5, and then
  // 1.5.
  return time - std::floor(time / clip.length) * clip.length;
}

void Model::Advance(float seconds) {
  mPoseStale = true;
  if (mFade < 1) {
    // The fade follows the clip's speed, also backwards, hence the absolute value.
    mFade = std::min(1.0f, mFade + std::abs(seconds) / mFadeSeconds);
    mBefore.time = Moved(mBefore.time, seconds, mBefore.clip->second);
  }
  // A copy, because handlers of marks may start another clip; the comparisons below tell by it
  // whether that happened.
  const Playing before = mNow;
  const ModelData::Clip& clip = before.clip->second;
  // With a loop of length 2 at 1.8, a step of 0.5 reaches 2.3. Marks after 1.8 up to 2 are raised
  // first, then those from 0 to 0.3.
  const float reached = before.time + seconds;
  const bool round = reached >= clip.length || reached < 0;
  mNow.time = Moved(before.time, seconds, clip);
  // A pass of a loop begins at 0 when it runs forwards, at its length when it runs backwards.
  const float beforeStart = seconds > 0 ? -1 : clip.length + 1;
  // Set when a forward step lands exactly on the start, as 1.5 plus 0.5 does with length 2. Marks
  // at 0 are then left to the next step, which starts from before 0.
  mNow.fresh = clip.loop && round && seconds > 0 && mNow.time == 0;
  RaiseMarks(before.fresh ? beforeStart : before.time, std::clamp(reached, 0.f, clip.length));
  if (clip.loop && round && mNow.clip == before.clip && !mNow.fresh) RaiseMarks(beforeStart, mNow.time);
  // A mark may have started another clip.
  if (round && !mQueue.empty() && mNow.clip == before.clip) {
    // Copied, since erasing destroys the queue's own string. A loop also gives way here, at the
    // end of its pass.
    const std::string next = mQueue.front();
    mQueue.erase(mQueue.begin());
    Start(next, Fade);
  }
}

// Raises the marks that lie between two times of the clip, in the order in which they are passed. A mark at `from` has
// been raised already; one at `upTo` counts.
void Model::RaiseMarks(float from, float upTo) {
  const std::shared_ptr<const ModelData> data = mData;  // a handler may change it
  const auto* clip = mNow.clip;
  const auto& marks = clip->second.marks;
  const bool backwards = upTo < from;
  for (size_t i = 0; i < marks.size(); ++i) {
    const auto& [time, mark] = marks[backwards ? marks.size() - 1 - i : i];
    // From 0.2 to 0.5, marks at 0.3 and 0.5 are raised, but not one at 0.2. Backwards the limits
    // swap roles.
    if (backwards ? time >= from || time < upTo : time <= from || time > upTo) continue;
    marked.Raise(mark);
    GetObject().SendUp(mark);
    // After a change of model or clip, the remaining marks no longer belong to what is playing.
    if (mData != data || mNow.clip != clip) return;
  }
}

// Places.

static Pose Mixed(const Pose& a, const Pose& b, float share) {
  // The shorter way round.
  const Quat turn = glm::dot(a.turn, b.turn) < 0 ? -b.turn : b.turn;
  // The weighted sum of two turns is shorter than 1 and must be normalised: halfway between turns
  // 90 degrees apart it is about 0.92 long.
  return {Lerp(a.at, b.at, share), glm::normalize(a.turn * (1 - share) + turn * share), Lerp(a.scale, b.scale, share)};
}

// Adds a clip's movement at this time to the poses of the bones that it moves.
static void Apply(const ModelData::Clip& clip, float time, std::vector<Pose>& poses, float weight) {
  // The frames spread evenly from 0 to the clip's length. With 21 frames over 2 seconds, 0.55
  // gives 5.5: halfway between frames 5 and 6.
  const float frame = time / clip.length * float(clip.frames - 1);
  // At the very end this stays at the last frame but one with a share of 1, so the next frame is
  // never read past the end. A clip needs at least two frames.
  const int first = std::clamp(int(frame), 0, clip.frames - 2);
  const size_t count = clip.bones.size();
  const Pose* from = &clip.poses[size_t(first) * count];
  for (size_t i = 0; i < count; ++i) {
    const Pose pose = Mixed(from[i], from[i + count], frame - float(first));
    Pose& target = poses[size_t(clip.bones[i])];
    target = weight < 1 ? Mixed(target, pose, weight) : pose;
  }
}

// The places are in the object's space, so moving the object does not make them stale.
const std::vector<Mat4>& Model::Places() const {
  if (!mPoseStale || !mData) return mPlaces;
  mPoseStale = false;
  static std::vector<Pose> poses;
  poses.assign(mData->bones.size(), {});
  if (mFade < 1 && mBefore.clip) {
    Apply(mBefore.clip->second, mBefore.time, poses, 1);
    // What only the old clip moves goes back to rest.
    static std::vector<Pose> next;
    next.assign(poses.size(), {});
    Apply(mNow.clip->second, mNow.time, next, 1);
    for (size_t i = 0; i < poses.size(); ++i) poses[i] = Mixed(poses[i], next[i], mFade);
  } else if (mNow.clip) {
    Apply(mNow.clip->second, mNow.time, poses, 1);
  }
  // Applied after the clips are mixed, so that they can't overwrite it; child bones follow through
  // their parent.
  if (mAimedBone >= 0) poses[size_t(mAimedBone)].turn = mAim * poses[size_t(mAimedBone)].turn;
  mPlaces.resize(poses.size());
  for (size_t i = 0; i < poses.size(); ++i) {
    const ModelData::Bone& bone = mData->bones[i];
    const Mat4 own =
        Placed(bone.rest.at + poses[i].at, bone.rest.turn * poses[i].turn, bone.rest.scale * poses[i].scale);
    // Reads the parent's place from this same pass, so a parent must come before its children in
    // the list.
    mPlaces[i] = bone.parent < 0 ? bone.fixed * own : mPlaces[size_t(bone.parent)] * bone.fixed * own;
  }
  return mPlaces;
}

void Model::Aim(std::string_view part, Quat turn) {
  // One bone is aimed at a time: aiming another releases the first, and an unknown part ends the
  // aiming.
  mAimedBone = mData ? mData->FindBone(part) : -1;
  mAim = turn;
  mPoseStale = true;
}

Mat4 Model::PlaceOf(std::string_view part) const {
  const int bone = mData ? mData->FindBone(part) : -1;
  return bone < 0 ? GetObject().World() : GetObject().World() * Places()[size_t(bone)];
}

void Model::Attach(Object& object, const std::string& part) {
  // An object is carried once only, so attaching it again moves it to the new part. LateUpdate
  // then puts it in place at once.
  Detach(object);
  mCarried.push_back({&object, mData ? mData->FindBone(part) : -1});
  LateUpdate();
}

void Model::Detach(Object& object) {
  // Entries whose object has become null are cleared out on the way.
  std::erase_if(mCarried, [&](const Carried& carried) { return !carried.object || carried.object == &object; });
}

void Model::LateUpdate() {
  for (const Carried& carried : mCarried) {
    if (!carried.object) continue;
    const Mat4 place = carried.bone < 0 ? GetObject().World() : GetObject().World() * Places()[size_t(carried.bone)];
    carried.object->SetWorldPosition(Vec3(place[3]));
    // Without scale, because quat_cast needs a pure rotation. The carried object keeps its own
    // size.
    const glm::mat3 turn{glm::normalize(Vec3(place[0])), glm::normalize(Vec3(place[1])),
                         glm::normalize(Vec3(place[2]))};
    carried.object->SetWorldRotation(glm::quat_cast(turn));
  }
}

Vec3 Model::RandomPoint() const {
  if (!mData || mData->pieces.empty()) return GetObject().WorldPosition();
  const ModelData::Piece& piece = mData->pieces[size_t(Random::Int(0, int(mData->pieces.size())))];
  const Vec3 inside = Random::InSphere();
  // Pushes the point out to the piece's bounding box: (0.2, 0.4, -0.1) becomes (0.5, 1, -0.25)
  // times the half sizes, on the upper face. The small limit prevents a division by zero at the
  // centre.
  const Vec3 point =
      piece.look.halfSize * inside / std::max({std::abs(inside.x), std::abs(inside.y), std::abs(inside.z), 1e-3f});
  const Mat4 bone = piece.bone < 0 ? Mat4(1) : Places()[size_t(piece.bone)];
  return Vec3(GetObject().World() * bone * piece.place * Vec4(point, 1));
}

float Model::Height() const { return mData ? mData->height * glm::length(Vec3(GetObject().World()[1])) : 0; }

// Drawing.

// A soft round spot on the ground, 2 units across.
static const Drawing& Shadow() {
  static Drawing& drawing = *new Drawing;
  if (!drawing.Stale()) return drawing;
  static const AtlasSprite& spot =
      Sprites::Add("(shadow)", R"svg(<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64">
<defs><radialGradient id="g"><stop offset="0" stop-opacity="0.62"/><stop offset="0.45" stop-opacity="0.45"/>
<stop offset="0.8" stop-opacity="0.1"/><stop offset="1" stop-opacity="0"/></radialGradient></defs>
<circle cx="32" cy="32" r="32" fill="url(#g)"/></svg>)svg");
  drawing.Clear();
  drawing.Put(&spot, {-1, -1, 1, 1});
  // Lays the upright picture flat: its y becomes z.
  for (Corner& corner : drawing.Corners()) corner.at = {corner.at.x, 0, corner.at.y};
  return drawing;
}

// The middle of the figure as it stands or lies now, in the object's space.
Vec3 Model::Middle() const {
  const int toy = mData->FindBone("toy");
  return toy < 0 ? Vec3(0) : Vec3(Places()[size_t(toy)] * Vec4(0, mData->height * 0.35f, 0, 1));
}

// An interface camera gets a callback that draws the figure alone, without a shadow. Otherwise the
// solids join the view's shared batch and the shadow goes to the flat drawings.
void Model::Draw(SceneView& view) {
  const Colour tint = material.GetColour();
  if (!mData || tint.a <= 0) return;
  const Mat4& world = GetObject().World();
  const Vec3 foot = Vec3(world[3]);
  const float height = Height();
  if (!view.Sees(foot + Vec3(world[1]) * (mData->height / 2), height)) return;
  const float pixels = view.PixelsAt(foot) * height;
  if (view.camera.drawsInterface) {
    view.Add(*this, [this, pixels](const InterfacePlace& place) {
      static FigureBatch& alone = *new FigureBatch;
      alone.Clear();
      AddTo(alone, pixels, place);
      // glClear leaves depth alone while depth writing is off, so it is switched on first. The
      // clearing keeps earlier depths from hiding this figure.
      glDepthMask(GL_TRUE);
      glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
      alone.Draw();
    });
    return;
  }
  AddTo(view.figures, pixels, {});
  if (mData->shadow <= 0) return;
  const float radius = mData->shadow * glm::length(Vec3(world[0]));
  // Whoever falls takes his shadow along.
  Vec3 below = Vec3(world * Vec4(Middle(), 1));
  // The spot follows the body sideways but takes its height from the foot less `lift`.
  below.y = foot.y - lift;
  // Shifts the spot away from the sun: radius 2 and a sun towards (-0.5, 0.85, -0.45) give (0.35,
  // 0, 0.315).
  const Vec3 away = Vec3(-view.towardsSun.x, 0, -view.towardsSun.z) * (radius * 0.35f);
  view.flat.Add(Shadow(), Placed(below + away, Quat(1, 0, 0, 0), Vec3(radius * 1.25f)), {INT64_MIN, {1, 1, 1, tint.a}});
}

// Stores three rows of the product: a solid needs no more.
static void SetRows(SolidInstance& instance, const Mat4& a, const Mat4& b) {
  const Mat4 place = a * b;
  // glm indexes by column first, so row i gathers element i of each column.
  for (int i = 0; i < 3; ++i) instance.rows[i] = {place[0][i], place[1][i], place[2][i], place[3][i]};
}

void Model::AddTo(FigureBatch& figures, float pixelHeight, const InterfacePlace& place) const {
  const Colour colour = material.GetColour();
  // A material colour of Neutral, which the constructor sets, becomes 1 and leaves the pieces'
  // colours as they are.
  const Colour tint{colour.r / Neutral, colour.g / Neutral, colour.b / Neutral, colour.a * place.alpha};
  const float grey = place.grey ? 1 : material.Number("_Grey");
  const bool outlined = material.shader == "Toon/Outline_Pulse_Cheap_Alpha";
  uint32_t glow = 0, line = 0;
  float lineWidth = 0;
  if (outlined) {
    // Swings between 0 and 1, once in two seconds at speed 1. An unset speed reads as 0 and holds
    // it at 0.5.
    const float pulse = 0.5f + 0.5f * float(std::sin(Time::now * material.Number("_Pulse_Speed") * glm::pi<float>()));
    glow = Pack(
        material.GetColour("_Emission_Color").WithAlpha(std::max(material.Number("_Shinness_Factor"), 0.1f * pulse)));
    line = Pack(material.GetColour("_Outline_Color"));
    // At least two pixels, so that it is seen from afar.
    const float pixel = mData->height / std::max(pixelHeight, 1.0f);
    // A figure 2 units high on 100 pixels has 0.02 units to a pixel. A width of 0.1 gives 0.03, so
    // the minimum of 0.04 wins before the pulse scales it by 0.75 to 1.
    lineWidth = std::max(material.Number("_Outline_Width") * 0.3f, 2 * pixel) * (0.75f + 0.25f * pulse);
  }

  const std::vector<Mat4>& places = Places();
  static std::vector<Mat4> bones;
  bones.resize(places.size());
  Mat4 world = GetObject().World();
  // Shifts only what is drawn; the object and its carried things stay.
  world[3] += Vec4(place.shift, 0);
  for (size_t i = 0; i < bones.size(); ++i) bones[i] = world * places[i];
  using Pass = FigureBatch::Pass;
  // Fading outranks the outline here, yet an outlined figure still adds its outline solids below.
  const Pass pass = tint.a < 1 ? Pass::Fading : outlined ? Pass::Lined : Pass::Solid;
  const float pixels = pixelHeight / mData->height;  // in a unit of the figure
  for (size_t i = 0; i < mColours.size(); ++i) {
    const ModelData::Piece& piece = mData->pieces[i];
    SolidInstance instance = piece.look;
    const float thick = pixels * (instance.halfSize.x + instance.halfSize.z);
    // The sides of a box are flat: only its edges need corners.
    const bool fine = piece.solid == Solid::Box ? pixels * instance.radius > 4 : thick >= 44;
    // Chooses by size on screen: half sizes of 0.2 at 50 pixels a unit make 20, detail 1; at 120
    // they make 48, detail 2 unless it is a box.
    const int detail = thick < 12 ? 0 : fine ? 2 : 1;
    SetRows(instance, piece.bone < 0 ? world : bones[size_t(piece.bone)], piece.place);
    Colour mixed = mColours[i] * tint;
    if (grey > 0) {
      // The weights add up to 1, so white stays white and brightness is kept.
      const float light = mixed.r * 0.3f + mixed.g * 0.59f + mixed.b * 0.11f;
      mixed = Lerp(mixed, {light, light, light, mixed.a}, grey);
    }
    instance.colour = Pack(mixed);
    instance.glow = glow;
    figures.Add(piece.solid, detail, pass, instance);
    if (!outlined) continue;
    // The same solid goes in a second time, grown by the line's width and with the line's colour
    // as its glow.
    instance.grown = lineWidth;
    instance.glow = line;
    figures.Add(piece.solid, detail, Pass::Outline, instance);
  }
}

}  // namespace engine
