/*
 * Runs the bubble over a figure, whose parts (name, remark, present, received item) open with
 * tween group 100 and, where they close, use 200 and are hidden when that has played. Remark and
 * present exclude each other: showing one hides the other. The bubbles are children of one HUD
 * object and find each other through it, which lets names give way, presents climb over remarks
 * and speakers keep their distance.
 */
#include "features/home/actors/player_chat.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/home/buildings/scene_marker.h"
#include "features/home/hud/home_hud.h"

namespace features {

COMPONENT(features::WidgetHomePlayerChat, engine::Component)

static void OpenBubblePart(engine::PlayTween& part) {
  // A part may be opened again while it still closes. The handler left by HideWhenPlayed would
  // then hide it at the end of the opening.
  part.finished.Clear();
  part.Show(true);
  part.Play(100);
}

static void HideWhenPlayed(engine::PlayTween& part) {
  part.finished.Set(&part, [&part] { part.Show(false); });
}

WidgetHomePlayerChat& WidgetHomePlayerChat::Over(engine::Object& figure, float height) {
  auto& bubble =
      engine::Templates::Make<WidgetHomePlayerChat>("View/Home/PlayerChat", HomeHUD::Instance().sceneHUDRoot.Get());
  SceneMarker& marker = bubble.GetObject().Add<SceneMarker>();
  marker.target = &figure;
  marker.offset = {0, height, 0};
  // Entered in the shared list of remarks, which LateUpdate consults through WayOverRemarks to
  // lift presents.
  if (auto* all = bubble.GetObject().Parent()->Get<SceneMarkers>())
    all->remarks.push_back(bubble.chat->Get<engine::Widget>());
  return bubble;
}

void WidgetHomePlayerChat::Started() { Every(0, 0.25f, {this, &WidgetHomePlayerChat::FadeName}); }

void WidgetHomePlayerChat::FadeName() {
  if (namePlate->Running()) FadeTo(*nameLine, NameIsInTheWay() ? 0 : 1, 0.2f);
}

// Of two names that meet, the one that came earlier stays.
bool WidgetHomePlayerChat::NameIsInTheWay() const {
  engine::Object* hud = GetObject().Parent();
  const auto* all = hud->Get<SceneMarkers>();
  if (!all) return false;
  // Measured in the space of the HUD, so that it can be compared with the places of the other
  // children.
  const engine::Rect own = engine::BoundsBelow(nameLine->GetObject(), hud);
  const auto touches = [&](engine::Object& other) {
    return std::ranges::any_of(all->SeenPlaces(other), [&](const engine::Rect& place) {
      const engine::Rect shared = Overlap(own, place);
      // Rectangles that merely share an edge do not count as touching.
      return shared.Width() > 0 && shared.Height() > 0;
    });
  };
  bool isLater = false;
  for (const auto& other : hud->Children()) {
    if (other.get() == &GetObject()) {
      isLater = true;
      continue;
    }
    // The order of the children decides. Of two bubbles A and B whose names meet, A comes first
    // and tests only B's remark and present, so its name stays; B tests the whole of A and fades.
    const auto* visitor = isLater ? other->Get<WidgetHomePlayerChat>() : nullptr;
    if (visitor ? touches(visitor->chat->GetObject()) || touches(visitor->reward->GetObject()) : touches(*other))
      return true;
  }
  return false;
}

void WidgetHomePlayerChat::SetInfo(int level, const std::string& heroName) {
  labelName->text = data::Loc::Str(data::ERId::LOC_HOME_SHOW_HERO_NAME, level, engine::Text::Escape(heroName));
  OpenBubblePart(*namePlate);
}

void WidgetHomePlayerChat::ShowReward(engine::Callback<> tapped) {
  chat->Show(false);
  buttonReward->click.Set(tapped);
  OpenBubblePart(*reward);
}

void WidgetHomePlayerChat::CloseReward() {
  reward->Play(200);
  HideWhenPlayed(*reward);
}

void WidgetHomePlayerChat::LateUpdate() {
  constexpr float Speed = 300, Side = 12;  // units a second; it rises before it touches the remark
  const auto* all = GetObject().Parent()->Get<SceneMarkers>();
  if (!all || !reward->Running()) return;
  engine::Object& present = buttonReward->GetObject();
  const float scale = GetObject().Scale().y, lift = present.Position().y, step = Speed * engine::Time::delta;
  engine::Rect place = engine::BoundsBelow(present, GetObject().Parent());
  // The present's current lift is taken out again, so the place tested is where it would rest
  // unlifted. Otherwise the answer would change with each step it rises.
  place = {place.left - Side, place.bottom - lift * scale, place.right + Side, place.top - lift * scale};
  const float way = all->WayOverRemarks(place) / scale;
  // Moves at most one step a frame, up or down: with a frame of 0.02 s the step is 6, so a present
  // at 0 that must reach 50 goes to 6 first.
  present.SetPosition({0, std::clamp(way, lift - step, lift + step), 0});
}

engine::Rect WidgetHomePlayerChat::RoomForRemark(engine::Vec3 way) const {
  constexpr float Side = 140, Above = 150, Below = 20;  // a remark reaches 112 to each side and some 110 upwards
  const engine::Vec2 at = Get<SceneMarker>()->PlaceAfter(way);
  return {at.x - Side, at.y - Below, at.x + Side, at.y + Above};
}

bool WidgetHomePlayerChat::IsRemarkNearby() const {
  // The size of a remark, and the steps that one of the two may walk meanwhile.
  constexpr float Side = 290, Above = 130;
  // The own bubble is not left out; its distance is 0, so a running remark of his own counts as
  // nearby. Another one 280 to the side and 100 higher counts too, one 300 to the side does not.
  for (const auto& one : GetObject().Parent()->Children()) {
    const auto* other = one->Get<WidgetHomePlayerChat>();
    if (!other || !other->chat->Running()) continue;
    const engine::Vec3 way = glm::abs(one->Position() - GetObject().Position());
    if (way.x < Side && way.y < Above) return true;
  }
  return false;
}

bool WidgetHomePlayerChat::HasRoomForRemark(engine::Vec3 way) const {
  const auto* all = GetObject().Parent()->Get<SceneMarkers>();
  // Tests the two ends of the way, not the stretch between them. Without SceneMarkers the answer
  // is no.
  return all && !IsRemarkNearby() && all->IsFree(RoomForRemark(engine::Vec3(0))) && all->IsFree(RoomForRemark(way));
}

void WidgetHomePlayerChat::ShowChat(const std::string& text, float seconds) {
  reward->Show(false);
  labelChat->text = text;
  // The timer of an earlier remark would close the new one too soon.
  mRemark.Stop();
  mRemark = Run(KeepChat(seconds));
}

engine::Routine<> WidgetHomePlayerChat::KeepChat(float seconds) {
  OpenBubblePart(*chat);
  co_await engine::RealSeconds(seconds);
  chat->Play(200);
  HideWhenPlayed(*chat);
}

void WidgetHomePlayerChat::PlayRewardByTween(int itemId, int itemCount) {
  itemInfo->SetItemInfo(itemId, itemCount);
  OpenBubblePart(*getReward);
  // Must follow the opening, which clears the handler. Here it is the opening group itself whose
  // end hides the part, so the item shows briefly and needs no closing call.
  HideWhenPlayed(*getReward);
}

}  // namespace features
