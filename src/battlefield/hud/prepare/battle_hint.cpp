#include "battlefield/hud/prepare/battle_hint.h"

#include <algorithm>

#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/rules/battle_config.h"
#include "battle/units/hero.h"
#include "battlefield/hud/over_head.h"
#include "data/localisation.h"
#include "data/tables/BattleHint.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/widgets/interface.h"
#include "ui/camera/camera_handler.h"

COMPONENT(battlefield::WidgetBattleHint, engine::Component)

namespace battlefield {

// In interface units: from the tail to the nearer end of the bubble, and from the bubble to the edge of the screen.
constexpr float TailInset = 34, Margin = 12;
// From the tail to the upper edge of the screen: the bubble stays below the button that leads back.
constexpr float RoomAbove = 196;
constexpr float ShownSeconds = 8;

// Returns the group of the first of these heroes who is on the field, or else the first group that has a hero.
static const battle::UnitGroup* FindSpeaker(const std::vector<int>& preferred) {
  std::vector<battle::UnitGroup*> groups = battle::BattleGroupManager::FindUnitGroup(battle::Side::Player);
  std::erase_if(groups, [](const battle::UnitGroup* group) { return !group->Hero; });
  for (const int hero : preferred)
    for (const battle::UnitGroup* group : groups)
      if (group->Hero->RID == hero) return group;
  return groups.empty() ? nullptr : groups.front();
}

void WidgetBattleHint::Init(int hintId) {
  const std::vector<int>& texts = data::BattleHintCsvData::ContentArray(hintId);
  labelContent->text = data::Loc::Str(texts.at(engine::Random::Int(0, int(texts.size()))));
  mGroup = FindSpeaker(data::BattleHintCsvData::HeroToSpeechArray(hintId));
  LateUpdate();
}

void WidgetBattleHint::LateUpdate() {
  if (mGroup && mGroup->IsDead()) mGroup = nullptr;
  mSeconds += engine::Time::delta;
  background->SetActive(mGroup && mSeconds < ShownSeconds);
  if (!background->Active() || !mGroup->Hero) return;

  // It shrinks as the camera draws back, but stays readable and leaves the field free. The template is drawn for the
  // usual distance.
  const auto& camera = ui::CameraHandler::Current;
  const float scale =
      camera ? std::clamp(battle::BattleConfig::DefaultCameraDistance / camera->Distance(), 0.85f, 1.15f) : 1;
  GetObject().SetScale(scale);
  PlaceOverHead(GetObject(), *mGroup->Hero, engine::Vec2(TailInset + Margin, RoomAbove) * scale);

  // The enemy stands at the upper right, so the bubble reaches to the left, as far as the screen lets it.
  const float room = (GetObject().Position().x - engine::Interface::Root()->SafeArea().left - Margin) / scale;
  engine::Object& sheet = paper->GetObject();
  sheet.SetPosition({std::max(TailInset, paper->Size().x - room), sheet.Position().y, 0});
}

}  // namespace battlefield
