/*
 * Lets another player's hero walk a route through the base, with a sign over his head and perhaps
 * a reward to claim. Make builds him, and Walk takes him through one visit. A tap shows his player
 * or starts Claim, which leads on to Cheer and Thank. They share mWalk: Cheer pauses it while Walk
 * waits for its completion, and MaySpeak reads how much of it is left.
 */
#include "features/home/actors/patrol_hero.h"

#include "data/localisation.h"
#include "data/tables/HomePatrolHeroDialog.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "engine/base/random.h"
#include "engine/draw/collider.h"
#include "features/home/actors/guest_figure.h"
#include "features/home/actors/route_follower.h"
#include "features/home/hud/home_hud.h"
#include "proto/player.sproto.h"
#include "state/ask.h"
#include "ui/ports/guide_port.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using namespace data::ERId;

COMPONENT(features::PatrolHero, features::HomeTappable)

PatrolHero* PatrolHero::Make(Player player, bool isReward, engine::Object& parent) {
  engine::Object& root = engine::Object::Make("PatrolHero", &parent);
  engine::Model* figure = MakeGuestFigure(player->bestHero.get(), root);
  if (!figure) {
    // The root was made before the figure, so it has to go again when there is none.
    root.DestroyNow();
    return nullptr;
  }
  const float height = figure->Height();
  auto& box = root.Add<engine::BoxCollider>();
  box.centre = {0, height / 2, 0};
  box.size = {3, height, 3};  // wider than he is: he is small and moves
  root.Add<RouteFollower>();
  auto& hero = root.Add<PatrolHero>();
  hero.HasReward = isReward;
  hero.mPlayerData = std::move(player);
  hero.mActor = figure;
  hero.mChat = &WidgetHomePlayerChat::Over(root, height + 1);
  return &hero;
}

void PatrolHero::Destroyed() {
  if (mChat) mChat->GetObject().Destroy();
}

engine::Routine<> PatrolHero::Walk(engine::Ref<engine::Route> path) {
  constexpr float RestSeconds = 3;
  Show(true);
  mChat->Show(true);
  mChat->SetInfo(int(mPlayerData->level), std::string(mPlayerData->name));
  if (HasReward) mChat->ShowReward({this, &PatrolHero::OnTap});
  mActor->Play("Walk");
  ComeOut(GetObject());
  mWalk = Get<RouteFollower>()->Follow(*path);
  // Waits for completion and not for a set time, because Cheer may pause the walk.
  co_await engine::Until([this] { return mWalk.Completed(); });
  mChat->Show(false);
  co_await GoIn(GetObject());
  Show(false);
  co_await engine::Seconds(RestSeconds);
  // The visit does not end during a claim, whose answer still needs him and his sign.
  co_await engine::Until([this] { return !mClaim.Running(); });
}

static constexpr float RemarkSeconds = 7;

bool PatrolHero::MaySpeak() const {
  if (ui::GuidePort::instance->IsTutorialShowing()) return false;  // it may point at a sign
  if (HasReward || !IsWalking() || !mChat->HasRoomForRemark(Get<RouteFollower>()->WayIn(RemarkSeconds))) return false;
  // The remark must fit into the rest of the walk: at share 0.8 of 40 seconds 8 are left and he
  // may speak, at 0.85 only 6 and he stays silent.
  return (1 - mWalk.Share()) * mWalk.Seconds() > RemarkSeconds;
}

void PatrolHero::UpdateChat(bool isReward) {
  const auto& texts = data::HomePatrolHeroDialogCsvData::TextArray(isReward ? PATROL_HERO_REWARD : PATROL_HERO_NORMAL);
  mChat->ShowChat(data::Loc::Str(texts.at(size_t(engine::Random::Int(0, int(texts.size()))))), RemarkSeconds);
}

void PatrolHero::OnTap() {
  constexpr int ClaimsOfDay = 20;
  // One claim at a time: further taps are ignored until the answer has come and the cheer is over.
  if (mClaim.Running()) return;
  if (!HasReward)
    Run(ShowPlayer());
  else if (state::GameData::GetHomeClaimPromotePlayerRewardCount() >= ClaimsOfDay)
    ui::ViewManager::RedMessage(data::Loc::Str(LOC_HOME_SHOW_REWARD_LIMIT));
  else
    mClaim = Run(Claim());
}

engine::Routine<> PatrolHero::ShowPlayer() {
  const std::int64_t id = mPlayerData->id;
  if (const auto answer = co_await state::Ask<state::wire::PlayerAllHeroesInfo>({.playerId = id}))
    Screens::Open(screen::PlayerDetails{proto::Make(*answer), id});
}

engine::Routine<> PatrolHero::Claim() {
  const auto answer = co_await state::Ask<state::wire::HomeClaimPromotePlayerReward>({});
  if (!answer) co_return;
  // Cleared only after an answer, so that a failed claim can be repeated. MaySpeak also needs it
  // cleared before he can give thanks.
  HasReward = false;
  mChat->CloseReward();
  if (!answer->rewards.empty()) {
    const int item = int(answer->rewards[0]->id);
    if (item == ITEM_GRANILE) ui::SFXManager::Instance().Play(SFX_GET_CRYSTAL);
    if (data::ItemCsvData::Data.contains(item)) mChat->PlayRewardByTween(item, int(answer->rewards[0]->count));
  }
  // He may have reached the end of his route while the answer was on its way.
  if (IsWalking()) co_await Cheer();
}

engine::Routine<> PatrolHero::Cheer() {
  constexpr float Hops = 3;  // the clip is a single one
  mWalk.Pause();
  engine::Object& body = GetObject();
  const engine::Vec3 walkingRotation = engine::ToEuler(body.Rotation());
  if (const engine::Camera* camera = engine::Camera::Main()) {
    const engine::Vec3 way = camera->GetObject().WorldPosition() - body.WorldPosition();
    // The height is dropped, so he turns towards the camera but stays upright.
    body.SetWorldRotation(engine::LookAlong({way.x, 0, way.z}));
  }
  mActor->CrossFade("Cheer");
  co_await engine::Seconds(Hops * mActor->Length("Cheer"));
  mActor->CrossFade("Walk");
  // He turns back before the walk goes on, or he would set off facing the camera.
  co_await TurnTo(body, walkingRotation, 0.2f);
  mWalk.Play();
  // Thank runs on its own, so that the claim is over without waiting for a chance to speak.
  Run(Thank());
}

engine::Routine<> PatrolHero::Thank() {
  constexpr double Patience = 5;  // seconds; later nobody would know what he means
  const double latest = engine::Time::now + Patience;
  co_await engine::Until([this, latest] { return MaySpeak() || !IsWalking() || engine::Time::now > latest; });
  // The wait also ends when he stops walking or the time is up, so the question is asked again.
  if (MaySpeak()) UpdateChat(true);
}

}  // namespace features
