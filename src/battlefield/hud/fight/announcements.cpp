#include "battlefield/hud/fight/announcements.h"

#include <algorithm>

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/run/battle_run.h"
#include "battle/units/hero.h"
#include "battlefield/bars/health_bar.h"
#include "battlefield/figures/vis_object.h"
#include "battlefield/hud/over_head.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Skill.h"
#include "engine/base/log.h"
#include "engine/widgets/interface.h"

COMPONENT(battlefield::WidgetEffectText, engine::Component)
COMPONENT(battlefield::WidgetBattleStartWind, engine::Component)
COMPONENT(battlefield::WidgetSkillCutin, engine::Component)
COMPONENT(battlefield::WidgetBattleChatBox, engine::Component)

namespace battlefield {

void WidgetEffectText::Play() {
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
  GetObject().Destroy(1.5f);
  const std::string picture = PictureOf(heroRid);
  if (!spriteHeroFace->SetPath(picture)) engine::Log::Error("Can not load hero cut in at Resources/{}", picture);
  labelHeroName->text = data::Loc::Str(data::HeroesCsvData::NameKey(heroRid));
  labelSkillName->text = data::Loc::Str(data::SkillCsvData::NameKey(skillRid));
  skillIcon->name = data::SkillCsvData::IconResName(skillRid);
  Get<engine::PlayTween>()->Play();
}

void WidgetSkillCutin::StandInRow(int row) {
  constexpr float First = 118, Step = 92, Scale = 0.65f;  // interface units
  if (row == 0) return;
  GetObject().SetPosition({0, First + Step * float(row - 1), 0});
  GetObject().SetScale(Scale);
  Get<engine::Panel>()->depth = -row;  // its hero stands behind the lower band, which would otherwise lose its words
  below->SetActive(false);
}

void WidgetBattleChatBox::Init() {
  Show(true);
  Get<engine::PlayTween>()->Play();
  mSpeaker = nullptr;
}

void WidgetBattleChatBox::LateUpdate() {
  constexpr engine::Vec2 Margin{170, 90};  // half the bubble's width, and its height with the tail
  constexpr float Rays = 1.6f;             // of a shining badge, to its own radius
  const auto& heroes = battle::BattleObjectManager::FindHero(battle::Side::Player);
  const auto speaker =
      std::ranges::find_if(heroes, [](const battle::Hero* hero) { return battle::BattleRun::CanCastSkill(*hero); });
  const bool isFight = battle::BattleData::BattleState == battle::EBattleState::Battle;
  mSpeaker = isFight && speaker != heroes.end() ? *speaker : nullptr;
  bubble->alpha = mSpeaker ? 1 : 0;
  const VisObject* view = VisObject::Of(mSpeaker);
  const engine::Camera* camera = engine::Camera::Main();
  const auto* bar = view ? dynamic_cast<const HeroHealthBar*>(view->GetHealthBar()) : nullptr;
  if (!bar || !camera) return;
  const engine::Vec3 up = camera->GetObject().WorldRotation() * engine::Vec3(0, 1, 0);
  const float radius = HeroHealthBar::BadgeRadius * Rays * bar->ScaleAt(*camera);
  PlaceOver(GetObject(), bar->medal->WorldPosition() + up * radius, Margin);
}

battle::Hero* WidgetBattleChatBox::SpeakerAt(engine::Vec2 screenPos) const {
  if (!mSpeaker || !GetObject().Active()) return nullptr;
  const engine::Rect place = engine::Interface::ScreenPlace(bubble->GetObject());
  return place.Contains(screenPos) ? mSpeaker : nullptr;
}

}  // namespace battlefield
