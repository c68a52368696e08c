/*
 * Plays the short messages of a fight: large words, a gust of wind, the banners of casting heroes
 * and the bubble that asks for a tap. The first three run on a timer, and only the banner stops
 * its own while the battle is paused. The bubble has no timer: in each LateUpdate() it weighs
 * every place over every hero who can cast, and takes the one that hides the fewest badges.
 * SpeakerAt() relies on the hero chosen there.
 */
#include "battlefield/hud/fight/announcements.h"

#include <algorithm>
#include <cmath>

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/run/battle_run.h"
#include "battle/units/hero.h"
#include "battlefield/bars/health_bar.h"
#include "battlefield/figures/vis_object.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "battlefield/hud/over_head.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Skill.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/widgets/interface.h"

COMPONENT(battlefield::WidgetEffectText, engine::Component)
COMPONENT(battlefield::WidgetBattleStartWind, engine::Component)
COMPONENT(battlefield::WidgetSkillCutin, engine::Component)
COMPONENT(battlefield::WidgetBattleChatBox, engine::Component)

namespace battlefield {

void WidgetEffectText::Play() {
  // Drops the Hide() of an earlier Play(). Otherwise words played again after 2 seconds would
  // vanish 1 second later.
  CancelCalls();
  Show(true);
  Get<engine::PlayTween>()->Play();
  After(3, {this, &WidgetEffectText::Hide});
}

void WidgetEffectText::Hide() { Show(false); }

void WidgetBattleStartWind::Started() {
  Get<engine::PlayTween>()->Play();
  GetObject().Destroy(2);
}

std::string WidgetSkillCutin::PictureOf(int heroRid) {
  return "HeroCutIn/" + data::HeroesCsvData::UISpriteCutinName(heroRid);
}

void WidgetSkillCutin::Init(int heroRid, int skillRid) {
  const std::string picture = PictureOf(heroRid);
  // A missing picture is only logged; the banner still shows its names and icon.
  if (!spriteHeroFace->SetPath(picture)) engine::Log::Error("Can not load hero cut in at Resources/{}", picture);
  labelHeroName->text = data::Loc::Str(data::HeroesCsvData::NameKey(heroRid));
  labelSkillName->text = data::Loc::Str(data::SkillCsvData::NameKey(skillRid));
  skillIcon->name = data::SkillCsvData::IconResName(skillRid);
  Get<engine::PlayTween>()->Play();
}

void WidgetSkillCutin::StandInRow(int row) {
  constexpr float First = 118, Step = 92, Scale = 0.65f;  // interface units
  if (row == 0) return;
  // Row 0 keeps the place and size it was made with. Row 1 stands at 118, row 2 at 118 + 92 = 210.
  GetObject().SetPosition({0, First + Step * float(row - 1), 0});
  GetObject().SetScale(Scale);
  Get<engine::Panel>()->depth = -row;  // its hero stands behind the lower band, which would otherwise lose its words
  below->SetActive(false);
}

void WidgetSkillCutin::Update() {
  const BattleManager* manager = BattleManager::Find();
  // Without a manager the banner counts as not paused and runs out normally.
  Hold(manager && manager->IsPaused());
  if (!mIsHeld) mSecondsLeft -= engine::Time::delta;
  if (mSecondsLeft <= 0) GetObject().Destroy();
}

void WidgetSkillCutin::Hold(bool held) {
  if (std::exchange(mIsHeld, held) == held) return;
  // On release this resumes what was stopped. When a hold begins, the list is still empty and the
  // loop does nothing.
  for (const auto& tween : std::exchange(mHeldTweens, {})) tween->Resume(true);
  if (!held) return;
  for (engine::InterfaceTween* tween : GetObject().AllBelow<engine::InterfaceTween>()) {
    // Tweens that are not playing stay out of the list, or the release would set them going as
    // well.
    if (!tween->Playing()) continue;
    tween->Stop();
    mHeldTweens.emplace_back(tween);
  }
}

void WidgetBattleChatBox::Init() {
  Show(true);
  Get<engine::PlayTween>()->Play();
  // Forgetting the speaker makes the next choice free of any preference for the former hero.
  mSpeaker = nullptr;
}

namespace {

struct Badge {
  battle::Hero* hero;
  engine::Vec3 top;  // of its rays, in the world
  engine::Rect seen;
};

std::vector<Badge> FindBadges(const engine::Camera& camera) {
  constexpr float Rays = 1.6f;  // of a shining badge, to its own radius
  std::vector<Badge> badges;
  for (battle::Hero* hero : battle::BattleObjectManager::FindHero(battle::Side::Player)) {
    const VisObject* view = VisObject::Of(hero);
    const auto* bar = view && !hero->IsDead() ? dynamic_cast<const HeroHealthBar*>(view->GetHealthBar()) : nullptr;
    if (!bar) continue;
    const engine::Vec3 middle = bar->medal->WorldPosition();
    // Moving along the camera's own up direction makes the distance between both points, once
    // projected, the radius of the badge on the interface. A middle at height 50 and a top at 80
    // give a radius of 30.
    const engine::Vec3 up = camera.GetObject().WorldRotation() * engine::Vec3(0, 1, 0);
    const engine::Vec3 top = middle + up * (HeroHealthBar::BadgeRadius * Rays * bar->ScaleAt(camera));
    const engine::Vec2 seen = OnInterface(camera, middle);
    const float radius = OnInterface(camera, top).y - seen.y;
    badges.push_back({hero, top, {seen.x - radius, seen.y - radius, seen.x + radius, seen.y + radius}});
  }
  return badges;
}

// How many badges the words would hide there. A place that is partly beyond the screen counts as one more.
int CountHidden(const std::vector<Badge>& badges, const engine::Rect& words) {
  const auto isHidden = [&](const Badge& badge) {
    const engine::Rect shared = engine::Overlap(words, badge.seen);
    // Badges that merely touch the edge of the words are not hidden.
    return shared.Width() > 0 && shared.Height() > 0;
  };
  const bool leaves = engine::Overlap(words, engine::Interface::Root()->SafeArea()) != words;
  return int(std::ranges::count_if(badges, isHidden)) + leaves;
}

}  // namespace

// The words stand above a badge, and beside one that is so high that they would lie behind the bar of strength.
void WidgetBattleChatBox::LateUpdate() {
  constexpr float Height = 90;  // interface units, with the tail
  constexpr float Corner = 26;  // from the tail to the nearer end of the words, at least
  const engine::Camera* camera = engine::Camera::Main();
  const bool isFight = battle::BattleData::BattleState == battle::EBattleState::Battle;
  const std::vector<Badge> badges = camera && isFight ? FindBadges(*camera) : std::vector<Badge>();
  const float half = paper->Size().x / 2;
  // The highest foot at which words of full height still stay below the bars at the top.
  const float highestFoot = GetObject().GetAbove<BattleStartHud>()->FreeField().top - Height;
  engine::Vec3 place = paper->GetObject().Position();
  const float before = place.x;
  float tail = 0;  // from the middle of the badge
  const Badge* speaker = nullptr;
  // Read only once a speaker is set, so its first value does not matter.
  std::pair<int, bool> least;
  for (const Badge& badge : badges) {
    if (!battle::BattleRun::CanCastSkill(*badge.hero)) continue;
    // Half the badge and the corner: a badge 60 wide moves the tail by 30 + 26 = 56.
    const float aside = badge.seen.top > highestFoot ? badge.seen.Width() / 2 + Corner : 0;
    // The words are tried centred on the tail, then shifted right and left until the tail is 26
    // from their nearer end. With half = 150 the shifts are 0, 124 and -124.
    for (const float side : {0.0f, half - Corner, Corner - half}) {
      const float step = std::copysign(aside, side);
      const float middle = badge.seen.Centre().x + step + side, foot = std::min(badge.seen.top, highestFoot);
      const int hidden = CountHidden(badges, {middle - half, foot, middle + half, foot + Height});
      // Pairs compare the hidden badges first, so the bubble does move if that uncovers one: {0,
      // true} is less than {1, false}.
      const std::pair cost{hidden, badge.hero != mSpeaker || side != before};  // what stands stays, if it is as good
      if (speaker && cost >= least) continue;
      least = cost;
      speaker = &badge;
      place.x = side;
      tail = step;
    }
  }
  mSpeaker = speaker ? speaker->hero : nullptr;
  bubble->alpha = mSpeaker ? 1 : 0;
  if (!speaker) return;
  paper->GetObject().SetPosition(place);
  bubble->GetObject().SetPosition({tail, 0, 0});
  // The first value is the distance from the tail to the nearer end of the words, 150 - 124 = 26
  // when they are shifted.
  PlaceOver(GetObject(), speaker->top,
            {half - std::abs(place.x), engine::Interface::Root()->SafeArea().top - highestFoot});
}

battle::Hero* WidgetBattleChatBox::SpeakerAt(engine::Vec2 screenPos) const {
  // A hidden bubble may still remember its last speaker, so the object must be active too.
  if (!mSpeaker || !GetObject().Active()) return nullptr;
  const engine::Rect place = engine::Interface::ScreenPlace(bubble->GetObject());
  return place.Contains(screenPos) ? mSpeaker : nullptr;
}

}  // namespace battlefield
