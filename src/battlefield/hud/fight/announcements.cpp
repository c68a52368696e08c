#include "battlefield/hud/fight/announcements.h"

#include <algorithm>

#include "battle/core/battle_object_manager.h"
#include "battle/run/battle_run.h"
#include "battle/units/hero.h"
#include "battlefield/hud/over_head.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Skill.h"
#include "engine/base/log.h"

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

void WidgetBattleChatBox::Init() {
  Show(true);
  Get<engine::PlayTween>()->Play();
}

void WidgetBattleChatBox::LateUpdate() {
  const auto& heroes = battle::BattleObjectManager::FindHero(battle::Side::Player);
  const auto speaker =
      std::ranges::find_if(heroes, [](const battle::Hero* hero) { return battle::BattleRun::CanCastSkill(*hero); });
  bubble->alpha = speaker != heroes.end() ? 1 : 0;
  if (speaker != heroes.end()) PlaceOverHead(GetObject(), **speaker, {170, 190});
}

}  // namespace battlefield
