/*
 * Plays an endless mock battle with models only. Begin() builds both armies, and Update() marches
 * each fighter to its front, lets it attack through Fight(), and calls Cheer() once a side has
 * nobody left. Damage does not come from Fight() itself but from the "Hit" mark in the attack
 * clip, which leads through Loose() to Strike(). Fighters refer to each other by their index in
 * mFighters, so entries of the dead stay until the next Begin().
 */
#include "tools/skirmish.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/text_mesh.h"
#include "engine/scene/tween.h"

namespace tools {

using namespace engine;

COMPONENT(tools::Skirmish, Component)

constexpr float Pace = 4.5f;  // units a second

void Skirmish::Started() { Begin(); }

void Skirmish::Begin() {
  // Fighters, arrows, numbers and sparks are all made as children of this object, so this clears
  // whatever is left of the last round.
  for (const auto& child : GetObject().Children()) child->Destroy();
  mFighters.clear();
  mOver = 0;
  for (const Rank& rank : player) AddRank(rank, -1);
  for (const Rank& rank : enemy) AddRank(rank, 1);
}

void Skirmish::AddRank(const Rank& rank, int side) {
  for (int i = 0; i < rank.count; ++i) {
    Object& object = Object::Make(rank.model, &GetObject());
    // Centres the rank on the middle line: 6 fighters with a gap of 2 stand at -5, -3, -1, 1, 3
    // and 5, each shifted by up to 0.2.
    const float across = (float(i) - float(rank.count - 1) / 2) * rank.gap + Random::Float(-0.2f, 0.2f);
    object.SetPosition({float(side) * (march + rank.behind), 0, across});
    object.SetRotation(LookAlong({float(-side), 0, 0}));
    Model& model = object.Add<Model>();
    model.SetModel(rank.model);
    model.SetPalette(side < 0 ? "player" : "enemy");
    model.SetClip("Run");
    // The callback keeps the index, not a pointer, because push_back() may move the fighters in
    // memory.
    const size_t number = mFighters.size();
    model.marked.Add(this, [this, number](const std::string& mark) {
      if (mark == "Hit") Loose(number);
    });
    // A rank 3 units behind stops at 4.5 from the middle instead of 1.5, so the ranks keep their
    // depth when they halt.
    mFighters.push_back({&object, &model, side, 1.5f + rank.behind, rank.life});
  }
}

void Skirmish::Update() {
  if (mOver > 0) {
    if (Time::now > mOver) Begin();
    return;
  }
  std::array<int, 2> left{};
  for (Fighter& fighter : mFighters) {
    if (fighter.life <= 0) continue;
    // Index 0 counts the player's living fighters and index 1 the enemy's.
    ++left[fighter.side > 0];
    const Vec3 at = fighter.object->Position();
    if (std::abs(at.x) > fighter.front) {
      fighter.object->SetPosition({at.x - float(fighter.side) * Pace * Time::delta, at.y, at.z});
      // Set anew in each frame of the march, so the first blow falls up to 0.8 seconds after
      // arrival and the rank does not strike as one.
      fighter.next = Time::now + Random::Float(0, 0.8f);
    } else if (Time::now > fighter.next) {
      Fight(fighter);
    } else if (fighter.model->IsPlaying("Run")) {
      fighter.model->CrossFade("Idle");
    }
  }
  // A side without any ranks also counts as beaten, so the other one cheers in the first frame.
  if (std::min(left[0], left[1]) == 0) Cheer();
}

// Turns to the nearest enemy and strikes out.
void Skirmish::Fight(Fighter& fighter) {
  const Vec3 at = fighter.object->Position();
  float nearest = INFINITY;
  for (size_t i = 0; i < mFighters.size(); ++i) {
    const Fighter& other = mFighters[i];
    if (other.side == fighter.side || other.life <= 0) continue;
    if (const float apart = glm::distance(at, other.object->Position()); apart < nearest) {
      nearest = apart;
      fighter.target = i;
    }
  }
  if (nearest == INFINITY) return;
  fighter.object->SetRotation(LookAlong(mFighters[fighter.target].object->Position() - at));
  // The second attack comes in about three of ten blows, and only for models that have its clip.
  fighter.model->CrossFade(Random::Share() < 0.3f && fighter.model->HasClip("Attack2") ? "Attack2" : "Attack1", 0.08f);
  fighter.model->Queue("Idle");
  fighter.next = Time::now + Random::Float(1.6f, 3.2f);
}

// Whoever stands too far away shoots.
void Skirmish::Loose(size_t by) {
  const Vec3 from = mFighters[by].object->Position() + Vec3(0, 1.2f, 0),
             way = mFighters[mFighters[by].target].object->Position() + Vec3(0, 1, 0) - from;
  const float apart = glm::length(way);
  // Two front ranks stand 3 units apart and strike directly. A rank 3 units behind has 6 to the
  // enemy's front and shoots, if there is an arrow model.
  if (apart < 4.5f || arrow.empty()) return Strike(by);
  Object& object = Object::Make("arrow", &GetObject());
  object.Add<Model>().SetModel(arrow);
  std::vector<Vec3> path;
  // Adds an arch that is highest halfway and zero at the end: over 12 units the middle point is
  // raised by 12 * 0.25 * 0.9 = 2.7.
  for (const float share : {0.25f, 0.5f, 0.75f, 1.0f})
    path.push_back(from + way * share + Vec3(0, apart * share * (1 - share) * 0.9f, 0));
  object.SetPosition(from);
  FollowPath(object, path, apart / 24, true).OnDone({this, [this, by, &object] {
                                                       object.Destroy();
                                                       Strike(by);
                                                     }});
}

void Skirmish::ShowNumber(Vec3 at, bool hard) {
  Object& number = Object::Make("number", &GetObject());
  number.SetPosition(at + Vec3(Random::Float(-0.5f, 0.5f), 0.2f, 0));
  if (const Camera* camera = Camera::Main()) number.SetWorldRotation(camera->GetObject().WorldRotation());
  TextMesh& text = number.Add<TextMesh>();
  // The number is only for show and has nothing to do with the life that Strike() takes.
  text.text = std::to_string(Random::Int(60, 190) * (hard ? 3 : 1));
  text.size = hard ? 1.2f : 0.62f;
  text.colour = hard ? Colour{1, 0.86f, 0.35f, 1} : Colour{1, 0.97f, 0.9f, 1};
  text.outline = {0.28f, 0.1f, 0.06f, 1};
  text.sortingOrder = 1;
  MoveYTo(number, number.Position().y + 1.4f, 0.7f).Eased(Ease::OutCubic);
  ScaleTo(number, 1, 0.18f).From(Vec3(0.3f)).Eased(Ease::OutBack);
  number.Destroy(0.75f);
}

void Skirmish::Strike(size_t by) {
  Fighter& victim = mFighters[mFighters[by].target];
  // The victim may have fallen to someone else while the blow or arrow was on its way, and nobody
  // is hurt once the cheering has begun.
  if (victim.life <= 0 || mOver > 0) return;
  const bool hard = Random::Share() < 0.15f;
  victim.life -= hard ? 2 : 1;
  const Vec3 head = victim.object->Position() + Vec3(0, victim.model->Height(), 0);
  ShowNumber(head, hard);
  if (blow) {
    Object& sparks = blow.Make(&GetObject());
    sparks.SetPosition(head * Vec3(1, 0.6f, 1));
    sparks.Destroy(1.5f);
  }
  if (victim.life > 0) {
    // A victim in the middle of an attack plays no "Blow", which would cut off the clip whose mark
    // delivers its own hit.
    if (!victim.model->IsPlaying("Attack1") && !victim.model->IsPlaying("Attack2")) {
      victim.model->CrossFade("Blow", 0.03f);
      victim.model->Queue("Idle");
    }
    return;
  }
  victim.model->CrossFade("Dead", 0.05f);
  Colour seen = victim.model->material.GetColour();
  // The fade starts after 1.1 seconds and lasts 0.5, so it is over at 1.6, just before the object
  // goes at 1.7.
  CountTo(victim.model.Get(), 1.0f, 0, 0.5f, [model = victim.model.Get(), seen](float alpha) {
    model->material.SetColour(seen.WithAlpha(alpha));
  }).Delay(1.1f);
  victim.object->Destroy(1.7f);
}

void Skirmish::Cheer() {
  // A value above 0 also stops Strike() and the marching until Update() begins the next round.
  mOver = Time::now + 3.5;
  for (Fighter& fighter : mFighters)
    if (fighter.life > 0) fighter.model->CrossFade("Cheer");
}

}  // namespace tools
