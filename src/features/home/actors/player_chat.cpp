#include "features/home/actors/player_chat.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/home/buildings/scene_marker.h"
#include "features/home/hud/home_hud.h"

namespace features {

COMPONENT(features::WidgetHomePlayerChat, engine::Component)

static void OpenBubblePart(engine::PlayTween& part) {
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
  return bubble;
}

void WidgetHomePlayerChat::Started() { Every(0, 0.25f, {this, &WidgetHomePlayerChat::GiveWay}); }

// Each part fades while it passes the tag of a building, or the bubble of somebody who came earlier.
void WidgetHomePlayerChat::GiveWay() {
  if (namePlate->Running()) FadeTo(*nameLine, CoversOthers(*nameLine) ? 0 : 1, 0.2f);
  if (reward->Running()) FadeTo(*rewardLine, CoversOthers(*rewardLine) ? 0 : 1, 0.2f);
  if (chat->Running() && !chat->Playing()) FadeTo(*chatLine, CoversOthers(*chatLine) ? 0 : 1, 0.2f);
}

bool WidgetHomePlayerChat::CoversOthers(engine::Widget& part) const {
  engine::Object* hud = GetObject().Parent();
  const engine::Rect own = engine::BoundsBelow(part.GetObject(), hud);
  const auto earlier = hud->Children().first(size_t(GetObject().ChildIndex()));
  return std::ranges::any_of(earlier, [&](const auto& other) {
    if (!other->Active()) return false;
    const engine::Rect shared = Overlap(own, engine::BoundsBelow(*other, hud));
    return shared.Width() > 0 && shared.Height() > 0;
  });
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

void WidgetHomePlayerChat::ShowChat(const std::string& text, float seconds) {
  reward->Show(false);
  labelChat->text = text;
  chatLine->alpha = 0;  // until it has its full size, and GiveWay() has found room for it
  mRemark.Stop();
  mRemark = Run(KeepChat(seconds));
}

engine::Routine<> WidgetHomePlayerChat::KeepChat(float seconds) {
  OpenBubblePart(*chat);
  co_await engine::Until([this] { return chatLine->alpha == 1; });
  co_await engine::RealSeconds(seconds);
  chat->Play(200);
  HideWhenPlayed(*chat);
}

void WidgetHomePlayerChat::PlayRewardByTween(int itemId, int itemCount) {
  itemInfo->SetItemInfo(itemId, itemCount);
  OpenBubblePart(*getReward);
  HideWhenPlayed(*getReward);
}

}  // namespace features
