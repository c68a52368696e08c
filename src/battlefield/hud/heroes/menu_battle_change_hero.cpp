/*
 * Runs the change-hero menu, from the tap on a row to the change in the battle. Created() builds
 * the dock once, and Open() fills dock and list when the list is empty. A tap goes through
 * OnEntryTap() or TakeOff(), which change the battle first, then the dock place, and then call
 * ShowLineup() to bring the check marks and the count into line with the dock. Opening and closing
 * each start a camera move held in mCameraMove; Hide() ends that move and gives the camera its
 * limits back.
 */
#include "battlefield/hud/heroes/menu_battle_change_hero.h"

#include <algorithm>

#include "battle/map/battle_map.h"
#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/battle_run.h"
#include "battle/setup/map_data.h"
#include "battlefield/camera/battle_camera_handler.h"
#include "battlefield/camera/camera_director.h"
#include "battlefield/hud/heroes/lineup_rules.h"
#include "data/tables/Sfx.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

COMPONENT(battlefield::MenuBattleChangeHero, engine::Component)

namespace battlefield {

using battle::BattleConfig;
using battle::BattleRun;
using battle::BattleTroopData;

static constexpr float MenuCameraSeconds = 0.6f;

// The place at which the camera looks while the menu is open. It lies right of the player's slots and in front of them,
// so that they are seen in the corner that the menu leaves free.
static engine::Vec3 MenuCameraTarget(float angle) {
  // The mean of the start positions. Each one is divided by the count inside the loop, so an empty
  // list leaves the origin and divides by nothing.
  const std::vector<battle::BattleMapSlot> slots = BattleRun::Data().GetSlots(battle::Side::Player);
  engine::Vec3 middle(0);
  for (const battle::BattleMapSlot& slot : slots)
    middle += battle::MapHelper::MapToWorld(slot.StartPosition) / float(slots.size());
  // The offset is turned by the camera's own angle, so that right and front are meant as the
  // camera sees them.
  return middle + engine::FromEuler({0, angle, 0}) * engine::Vec3(30, 0, -9);
}

void MenuBattleChangeHero::Created() {
  // All places are made here and reused for every battle; Fill() only shows or hides them. The
  // listeners keep the slot and read its troop when touched, so they stay right as troops come and
  // go.
  for (int place = 0; place < DockSize; ++place) {
    auto* slot = &TemplateDockHeroInfo.Make<WidgetHeroOnBattle>(&DockGrid->GetObject());
    slot->GetObject().name = fmt::format("place_{}", place + 1);
    auto& listener = *slot->Get<engine::Listener>();
    listener.click.Set(this, [this, slot] { TakeOff(*slot); });
    listener.tooltip.Set(this, [this, slot](bool held) { ShowTooltip(held && slot->data ? &*slot->data : nullptr); });
    fightingHeroes.push_back(slot);
  }
  blockingTouchCollider->press.Set(this, [this](engine::Listener::Finger finger) {
    if (finger == engine::Listener::Finger::Down) Close();
  });
  blockingTouchCollider->Get<engine::Button>()->click.Set(this, &MenuBattleChangeHero::Close);  // the Escape key
  // The state is read when the slide ends, so a menu opened again during its way out stays
  // visible.
  Get<engine::PlayTween>()->finished.Set(this, [this] { Show(mIsOpen); });  // what has slid away takes no touches
}

void MenuBattleChangeHero::Open() {
  if (mIsOpen) return;
  Show(true);
  // Reopening keeps the rows as they are. Only an empty list is filled, so Deinit() must run
  // before the menu can show another battle's troops.
  if (libHeroes.empty()) Fill();
  SetOpen(true);
  BattleCameraHandler* camera = BattleCameraHandler::Find();
  if (!camera) return;
  if (auto* director = camera->Get<CameraDirector>()) director->EndDive();
  camera->SetUseRestrictionArea(false);
  camera->StartSway();
  const float distance = BattleConfig::MaxBattleCameraDistance * (1 - BattleConfig::BattleCameraSpringDistance);
  // The same angle serves the target and the move; a different one would shift the slots away from
  // the free corner.
  const float angle = camera->InitAngle + 12;
  mCameraMove = camera->Glide({.target = MenuCameraTarget(angle), .distance = distance, .angle = angle},
                              MenuCameraSeconds, engine::Ease::OutQuart);
}

void MenuBattleChangeHero::Close() {
  if (!mIsOpen) return;
  SetOpen(false);
  BattleCameraHandler* camera = BattleCameraHandler::Find();
  // Without a camera there is no move whose end could call Hide(), so it is called directly.
  if (!camera) return Hide();
  camera->EndSway();
  mCameraMove = camera
                    ->Glide({.target = camera->PreparationTarget(),
                             .distance = BattleConfig::DefaultCameraDistance,
                             .angle = camera->InitAngle},
                            MenuCameraSeconds, engine::Ease::OutQuart)
                    .OnDone({this, &MenuBattleChangeHero::Hide});
}

void MenuBattleChangeHero::SetOpen(bool open) {
  mIsOpen = open;
  mCameraMove.Kill();  // a move back that is still under way would hide the menu at its end
  ShowTooltip(nullptr);
  Get<engine::PlayTween>()->Play(open ? 100 : 200);
  openChanged.Raise(open);
}

void MenuBattleChangeHero::Hide() {
  if (BattleCameraHandler* camera = BattleCameraHandler::Find(); camera && mCameraMove) {
    // Close() has already ended the sway, so it is ended here only if the menu is still open. That
    // is why mIsOpen is cleared further down.
    if (mIsOpen) camera->EndSway();
    camera->SetUseRestrictionArea(true);
  }
  // The member is emptied before the move is killed, so that a second Hide() finds no move and
  // leaves the camera's limits alone.
  std::exchange(mCameraMove, {}).Kill();
  mIsOpen = false;
  Show(false);
}

void MenuBattleChangeHero::Deinit() {
  Hide();
  ShowTooltip(nullptr);
  for (const auto& slot : fightingHeroes) slot->Init({});
  // The list is emptied before its rows are destroyed, which also makes the next Open() fill it
  // again.
  for (const auto& entry : std::exchange(libHeroes, {})) entry->GetObject().DestroyNow();
}

void MenuBattleChangeHero::Fill() {
  // The dock cannot show more than its five places, even if the battle allows more heroes.
  mMaxHeroNum = std::min(BattleRun::Data().MaxBattleHero, DockSize);
  std::vector<BattleTroopData> fighting = BattleRun::Map().GetFightingHeroes();
  std::erase_if(fighting, [](const BattleTroopData& troop) { return !troop.Param.HeroParam; });
  for (int place = 0; place < DockSize; ++place) {
    const bool taken = place < std::ssize(fighting);
    fightingHeroes[place]->Init(taken ? std::optional(fighting[place]) : std::nullopt);
    // With a limit of 3 and two heroes fighting, three places show, the last one empty. A taken
    // place shows even beyond the limit.
    fightingHeroes[place]->Show(taken || place < mMaxHeroNum);
  }

  widgetHeroList->row = CarriesLosses() ? TemplateWidgetHeroInfo2 : TemplateWidgetHeroInfo;
  const auto fillEntry = [this](WidgetBattleHeroList& entry, const BattleTroopData& troop) {
    // The check mark is looked up in the dock, so the dock has to be filled before the list.
    entry.Init(troop, SlotOf(troop.Id) != nullptr);
    entry.GetObject().name = fmt::format("entry_{}", troop.Id);
    auto& listener = *entry.Get<engine::Listener>();
    listener.click.Set(this, [this, &entry] { OnEntryTap(entry.data); });
    listener.tooltip.Set(this, [this, &entry](bool held) { ShowTooltip(held ? &entry.data : nullptr); });
    libHeroes.push_back(&entry);
  };
  widgetHeroList->Fill<WidgetBattleHeroList>(InMenuOrder(BattleRun::Map().GetPlayerHeroes()), fillEntry);
  ShowLineup();
}

WidgetHeroOnBattle* MenuBattleChangeHero::SlotOf(int troopId) const {
  for (const auto& slot : fightingHeroes)
    if (slot->data && slot->data->Id == troopId) return slot.Get();
  return nullptr;
}

// Counts the taken places of the dock, not the groups on the map.
int MenuBattleChangeHero::GetFightingHeroNum() const {
  return int(std::ranges::count_if(fightingHeroes, [](const auto& slot) { return slot->data.has_value(); }));
}

void MenuBattleChangeHero::ShowLineup() {
  for (const auto& entry : libHeroes) entry->SetChecked(SlotOf(entry->data.Id) != nullptr);
  labelCount->text = fmt::format("{}/{}", GetFightingHeroNum(), mMaxHeroNum);
}

void MenuBattleChangeHero::OnEntryTap(const BattleTroopData& troop) {
  if (!mIsOpen) return;
  // A second tap on a chosen troop takes it off again. This comes before JoinRefusal(), which
  // would refuse the troop for having the same hero as itself.
  if (WidgetHeroOnBattle* slot = SlotOf(troop.Id)) return TakeOff(*slot);
  if (const auto refusal = JoinRefusal(troop, BattleRun::Map().GetFightingHeroes(), mMaxHeroNum)) {
    if (!refusal->empty()) ui::ViewManager::RedMessage(*refusal);
    return;
  }
  // Both a dock place and a map cell must be free before anything changes; otherwise battle and
  // dock would disagree.
  const auto slot = std::ranges::find_if(fightingHeroes, [](const auto& slot) { return !slot->data; });
  const int cell = BattleRun::Data().GetEmptySlotIndex(battle::Side::Player);
  if (slot == fightingHeroes.end() || cell < 0) return;
  battle::BattlePreparation::AddStartBattleGroup(troop, cell);
  (*slot)->UpdateWidget(troop);
  ShowLineup();
  ui::SFXManager::Instance().Play(data::ERId::SFX_BATTLE_PREPARE_IN_CORPS);
}

void MenuBattleChangeHero::TakeOff(WidgetHeroOnBattle& slot) {
  if (!mIsOpen || !slot.data) return;
  // The hero type is enough to name the group, because JoinRefusal() lets no second hero of a type
  // in. It must be read before UpdateWidget() empties the place.
  battle::BattlePreparation::RemoveStartBattleGroup(slot.data->Param.HeroType);
  slot.UpdateWidget({});
  ShowLineup();
}

void MenuBattleChangeHero::ShowTooltip(const BattleTroopData* troop) {
  // The old tooltip goes first, so there is at most one at a time.
  if (mHeroTooltip) mHeroTooltip->DestroyNow();
  if (!troop) return;
  auto& tooltip = TemplateHeroTooltip.Make<MenuBattleHeroTooltip>(&GetObject());
  mHeroTooltip = &tooltip.GetObject();
  tooltip.Init(troop->Param);
}

// The rows bend along an arc as they scroll.
void MenuBattleChangeHero::LateUpdate() {
  constexpr float ArcDepth = 55;  // interface units
  engine::Object& view = widgetHeroList->view->GetObject();
  const engine::Rect window = engine::BoxOf(view);
  // A view without height would make the division below fail.
  if (window.Height() <= 0) return;
  const engine::Mat4 toView = glm::inverse(view.World());
  for (const auto& entry : libHeroes) {
    const float height = (toView * engine::Vec4(entry->GetObject().WorldPosition(), 1)).y;
    // The share of the way down the window, held to 0 and 1 for rows scrolled outside. With the
    // top at 300 and a height of 600, a row at 0 gives 0.5; if the curve is 0.4 there, the row
    // moves 22 units to the left.
    const float down = std::clamp((window.top - height) / window.Height(), 0.0f, 1.0f);
    entry->Get<engine::Widget>()->shift.x = -ArcDepth * rightPanelOffsetCurve.At(down);
  }
}

}  // namespace battlefield
