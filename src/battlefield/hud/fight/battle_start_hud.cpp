/*
 * Runs the interface of the fight. Init() clears what the last fight left, connects the buttons
 * and sets mIsInit; from then on Update() copies skill points and their progress from the battle
 * data, until Deinit() stops it. Pictures for the banners load in LateUpdate(), one after another.
 * The choice of automatic battle is kept in the game's save, and each Init() applies it to the
 * manager again.
 */
#include "battlefield/hud/fight/battle_start_hud.h"

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/rules/battle_config.h"
#include "battle/units/hero.h"
#include "battlefield/bars/troop_health_bar.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/results/view_battle_pause.h"
#include "core/save_store.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "engine/device/app.h"
#include "engine/run/places.h"
#include "engine/widgets/interface.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

COMPONENT(battlefield::BattleStartHud, engine::Component)

namespace battlefield {
namespace {

using battle::BattleData;
using battle::BattleRun;

constexpr std::string_view AutoBattleKey = "AutoBattle";  // each login clears it

core::VellSaveObject& GameSave() { return core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE); }

}  // namespace

void BattleStartHud::Created() {
  engine::App::focused.Add(this, [this](bool gained) {
    // A player who returns before the pause could open clears the flag, and no pause follows.
    mPlayerHasLeft = !gained;
    WaitForPlayer();
  });
}

// A fight that needs its player opens its pause when he turns to another window. While he could not pause it himself,
// as before it begins or below a lesson, it waits for the moment when he could.
void BattleStartHud::WaitForPlayer() {
  const BattleManager& manager = BattleManager::Instance();
  if (!mPlayerHasLeft || manager.IsAutomaticBattle() || manager.replay) return;
  // The flag stays set here, and Update() asks again in every frame until the button can be
  // touched.
  if (!engine::Places::Touchable(ButtonPause->GetObject())) return;
  // Cleared before the click, so that one absence opens one pause.
  mPlayerHasLeft = false;
  ButtonPause->Click();
}

void BattleStartHud::Init() {
  Deinit();
  ChangeSpeed->click.Set(this, &BattleStartHud::OnChangeSpeedTap);
  ShowSpeed();
  ButtonPause->SetEnabled(true);
  ButtonPause->click.Set([] {
    if (!ui::ViewManager::GetView<ViewBattlePause>()) ui::ViewManager::Show<ViewBattlePause>();
  });
  InitAutoBattle();

  for (const battle::Hero* hero : battle::BattleObjectManager::FindHero(battle::Side::Player))
    if (hero->SkillType > 0) mCutinsToLoad.push_back(WidgetSkillCutin::PictureOf(hero->RID));
  troopHealthBar->InitStartBattle();
  const int level = battle::startByHomeData.LevelId;
  ShowCastSkillTips = level >= data::ERId::LEVEL_101 && level <= data::ERId::LEVEL_103;
  // Update() returns at once while this is false. Calling it here fills the skill points before
  // the opening animation plays.
  mIsInit = true;
  Update();
  Get<engine::PlayTween>()->Play();
}

void BattleStartHud::Deinit() {
  mIsInit = false;
  for (engine::Button* button : {ChangeSpeed.Get(), ButtonPause.Get(), ButtonAutoBattleDisable.Get()})
    button->click.Clear();
  ButtonAutoBattle->changed.Clear();
  firstBloodText->Hide();
  heroKillText->Hide();
  castSkillTips->Show(false);
  skillPointList->Reset();
  // mCutins keeps its entries, but those of destroyed banners read as null and count as free rows.
  cutinRoot->DestroyChildrenNow();
  mCutinsToLoad.clear();
  // These pointers hold the preloaded pictures for the length of the fight; clearing them gives up
  // this hold.
  mCutinPictures.clear();
}

// One picture a frame: each takes about 8 ms, and all at once made the fight begin with a stutter.
void BattleStartHud::LateUpdate() {
  // The number of pictures loaded is also the index of the next one, so both lists keep the same
  // order.
  if (mCutinPictures.size() < mCutinsToLoad.size())
    mCutinPictures.push_back(engine::Texture::Preload(mCutinsToLoad[mCutinPictures.size()]));
}

void BattleStartHud::InitAutoBattle() {
  const bool forced = battle::startByHomeData.LevelType() == battle::ELevelType::Arena;
  const bool locked = !forced && state::GameData::IsLoaded() && !state::GameData::UnlockAutobattle();
  // At most one of forced, locked and free is true. In a replay outside the arena with automatic
  // battle unlocked, none is, and the corner stays empty.
  const bool free = !forced && !locked && !BattleManager::Instance().replay;
  ButtonAutoBattle->Show(free);
  ButtonAutoBattleDisable->Show(locked);
  AutoBattleHint->SetActive(locked);
  autoBattleForced->SetActive(forced);
  ButtonAutoBattleDisable->click.Set(
      [] { ui::ViewManager::RedMessage(data::Loc::Str(data::ERId::LOC_AUTO_BATTLE_UNLOCK)); });
  if (!free) return;

  // The start has switched it off, whatever the toggle shows from the round before.
  const bool on = GameSave().GetInt(AutoBattleKey) == 1;
  ButtonAutoBattle->SetOn(on);
  // Called directly, since setting a toggle to what it already shows need not report a change. The
  // listener is connected only afterwards, so the choice is not handled twice.
  OnAutoBattleTap(on);
  ButtonAutoBattle->changed.Set(this, &BattleStartHud::OnAutoBattleTap);
}

void BattleStartHud::OnAutoBattleTap(bool on) {
  GameSave().SetInt(AutoBattleKey, on);
  BattleManager& manager = BattleManager::Instance();
  // The manager is told only of a real change.
  if (on != manager.IsAutomaticBattle()) manager.SetAutomaticBattle(on);
}

void BattleStartHud::OnChangeSpeedTap() {
  // 3 - 1 = 2 and 3 - 2 = 1, so the tap swaps the two speeds. Any other speed is left alone, and
  // shows as x2.
  if (BattleRun::speedX == 1 || BattleRun::speedX == 2) BattleRun::speedX = 3 - BattleRun::speedX;
  ShowSpeed();
}

void BattleStartHud::ShowSpeed() { ChangeSpeedImage->name = BattleRun::speedX == 1 ? "ui_x1" : "ui_x2"; }

void BattleStartHud::PlayHeroSillCutin(const battle::Unit& hero) {
  const bool isRed = data::HeroesCsvData::SkillCutinStyle(hero.RID) == "Red";
  auto& cutin = (isRed ? redCutin : blueCutin).Make<WidgetSkillCutin>(cutinRoot.Get());
  cutin.Init(hero.RID, hero.SkillType);
  // The lowest free row is used again: with rows 0 and 2 taken, the new banner stands in row 1.
  // With none free, the index is the size of the list and a row is added.
  const auto row = std::ranges::find_if(mCutins, [](const auto& shown) { return !shown; });
  // The row number must be taken before emplace_back(), which can invalidate the iterator.
  cutin.StandInRow(int(row - mCutins.begin()));
  if (row == mCutins.end())
    mCutins.emplace_back(&cutin);
  else
    *row = &cutin;
}

engine::Rect BattleStartHud::FreeField() const {
  engine::InterfaceRoot& root = *engine::Interface::Root();
  engine::Rect free = root.SafeArea();
  // Both edges are measured relative to the interface root, so they fit the safe area that
  // supplies left and right.
  free.top = engine::BoundsBelow(troopHealthBar->GetObject(), &root.GetObject()).bottom;
  free.bottom = engine::BoundsBelow(skillPointList->GetObject(), &root.GetObject()).top;
  return free;
}

void BattleStartHud::Update() {
  if (!mIsInit) return;
  WaitForPlayer();
  const battle::TeamData& team = BattleData::GetTeamData(battle::Side::Player);
  skillPointList->UpdateSkillPoint(team.SkillPoint);
  const int period = BattleData::SkillPointPeriod(battle::Side::Player);
  // With no period or a full store of points the bar is empty. The test also keeps a period of 0
  // away from the division in TimelineFill().
  const bool gains = period > 0 && team.SkillPoint < battle::BattleConfig::MaxSkillPointCount;
  manaTimeline->share = gains ? TimelineFill(team.SkillTimeFrameCount, period) : 0;
  if (ShowCastSkillTips) UpdateCastSkillTips(team.SkillPoint);
}

void BattleStartHud::UpdateCastSkillTips(int skillPoints) {
  constexpr int Threshold = 5;  // at exactly so many, the tip stays as it is
  // Init() would restart the animation and forget the speaker, so it runs only while the tip is
  // hidden. A tip shown at 6 points stays at 5 and goes at 4.
  if (skillPoints > Threshold && !castSkillTips->GetObject().ActiveSelf()) castSkillTips->Init();
  if (skillPoints < Threshold) castSkillTips->Show(false);
}

}  // namespace battlefield
