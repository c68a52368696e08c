/*
 * Counts a press into a number of hero levels, then buys them with a single request. Finger events
 * set the pressed state, Update() counts while it lasts, and the release or a click leads to
 * DoUpgrade(), which checks again, asks and celebrates. Counted levels exist only in mUpgradeLevel
 * and on the labels; the hero's own data stays as it is until an answer arrives. EndHold() is the
 * common way back, redrawing the real hero.
 */
#include "features/heroes/ability/widget_hero_upgrade.h"

#include "data/localisation.h"
#include "data/tables/Exp.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "engine/widgets/input_lock.h"
#include "features/heroes/info/view_hero_info.h"
#include "state/ask.h"
#include "state/heroes/fight_power.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::FightPowerHelper;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetHeroUpgrade, features::WidgetHeroInfo)

// Seconds that a hold takes for its next level.
static float UpgradeInterval(int counted) {
  // Indexed by the levels counted so far: the first takes 0.5 s, the second 0.4 s, and from the
  // fifth on 0.1 s each, so five levels take about 1.5 s.
  constexpr float Intervals[] = {0.5f, 0.4f, 0.3f, 0.2f, 0.1f};
  return Intervals[std::min(counted, 4)];
}

// Experience the hero already has counts towards the price. With 100 valour, 20 experience and
// steps of 50 and 60, two levels leave 10. A negative result means that the valour falls short.
static std::int64_t SoulLeftAfter(const state::HeroData& hero, int levels) {
  std::int64_t soul = std::int64_t{GameData::Player.BattleSoul} + hero.Exp;
  for (int i = 0; i < levels; ++i) soul -= hero.NextLevelExp(hero.Level + i);
  return soul;
}

// The cap is tested first, so it is the reason given when valour is lacking too. Reaching the cap
// exactly is allowed.
UpgradeCheck CheckUpgrade(const state::HeroData& hero, int levels) {
  if (hero.Level + levels > GameData::Player.GetMaxHeroLevel()) return UpgradeCheck::AboveCap;
  return SoulLeftAfter(hero, levels) < 0 ? UpgradeCheck::TooLittleSoul : UpgradeCheck::Possible;
}

// A single level takes a click: a finger that slides off buys none.
void WidgetHeroUpgrade::Started() {
  auto& listener = *buttonUpgrade->Get<engine::Listener>();
  listener.press.Set(this, [this](Finger finger) {
    // A release before a level was counted only arms the click that follows. Other finger events
    // clear the flag, so a click after a longer hold buys no extra level.
    mMayTap = finger == Finger::Up && mIsUpgradePressed && mUpgradeLevel == 0;
    if (mMayTap) return EndHold();
    OnFinger(finger);
  });
  listener.click.Set(this, [this] {
    if (std::exchange(mMayTap, false)) Run(DoUpgrade(1));
  });
}

void WidgetHeroUpgrade::SetInfo(HeroPtr hero) {
  if (hero != mHeroData) tweenUpgrade->Show(false);
  mHeroData = std::move(hero);
  // Must follow the assignment, because it redraws from mHeroData.
  EndHold();
}

// Another finger may have opened another page.
void WidgetHeroUpgrade::Hidden() {
  if (!std::exchange(mIsUpgradePressed, false)) return;
  mBar.Kill();
  onBattleSoulChange({});
}

// RollLevel() has written counted values over the labels, hence the redraw. mUpgradeLevel keeps
// its count until the next press.
void WidgetHeroUpgrade::EndHold() {
  mIsUpgradePressed = false;
  mBar.Kill();
  onBattleSoulChange({});
  UpdateInfo();
}

void WidgetHeroUpgrade::UpdateInfo() {
  WidgetHeroInfo::UpdateInfo();
  // Measured by the table's last row, not by the player's present cap: a hero held back by that
  // cap keeps his button, and DoUpgrade() explains the refusal.
  const bool isFull = mHeroData->Level >= data::ExpCsvData::Data.back().MaxHeroLv;
  levelCost->SetActive(!isFull);
  buttonUpgrade->Show(!isFull);
  levelFull->SetActive(isFull);
  if (isFull) sliderExp->SetValue(1);
  labelNextExp->text = std::to_string(mHeroData->NextLevelExp() - mHeroData->Exp);
  labelNextExp->colour =
      CanUpgrade(1) == UpgradeCheck::TooLittleSoul ? engine::Colour{1, 0.6f, 0.52f, 1} : labelLevel->colour;
}

void WidgetHeroUpgrade::OnFinger(Finger finger) {
  if (finger == Finger::CutOff) return EndHold();
  OnPressUpgrade(finger == Finger::Down);
}

void WidgetHeroUpgrade::OnPressUpgrade(bool isDown) {
  // A release that comes after EndHold() finds wasDown false and buys nothing.
  const bool wasDown = std::exchange(mIsUpgradePressed, isDown);
  if (isDown) {
    mPressTime = 0;
    mUpgradeLevel = 0;
  } else if (wasDown) {
    mBar.Kill();
    // Callers that bypass the listener in Started() may release with no level counted; that buys
    // one.
    Run(DoUpgrade(std::max(mUpgradeLevel, 1)));
  }
}

void WidgetHeroUpgrade::Update() {
  if (!mIsUpgradePressed) return;
  mPressTime += engine::Time::delta;
  // The next level is checked before it is counted, so the count stops at what cap and valour
  // allow.
  if (mPressTime > UpgradeInterval(mUpgradeLevel) && CanUpgrade(mUpgradeLevel + 1) == UpgradeCheck::Possible)
    RollLevel();
}

void WidgetHeroUpgrade::RollLevel() {
  mPressTime = 0;
  const int level = mHeroData->Level + ++mUpgradeLevel;
  labelLevel->text = std::to_string(level);
  labelNextExp->text = std::to_string(mHeroData->NextLevelExp(level));
  onBattleSoulChange(SoulLeftAfter(*mHeroData, mUpgradeLevel));
  ScaleTo(labelLevel->GetObject(), 1, 0.1f).From(engine::Vec3(1.4f));
  // Nine tenths of the next interval, 0.36 s after the first level, so the bar is full before the
  // next level restarts it.
  FillBar(0.9f * UpgradeInterval(mUpgradeLevel));
}

void WidgetHeroUpgrade::FillBar(float seconds) {
  mBar.Kill();
  mBar = TweenTo(sliderExp.Get(), &engine::ProgressBar::Value, &engine::ProgressBar::SetValue, 1, seconds)
             .OnDone({this, [this] { sliderExp->SetValue(levelFull->ActiveSelf() ? 1 : 0); }});
}

engine::Routine<> WidgetHeroUpgrade::DoUpgrade(int levels) {
  const UpgradeCheck check = CanUpgrade(levels);
  if (check == UpgradeCheck::AboveCap) ViewManager::RedMessage(Loc::Str(LOC_INSUFFCIENT_HERO_MAX));
  if (check == UpgradeCheck::TooLittleSoul) ViewManager::ShowMsgBox(Loc::Str(LOC_INSUFFCIENT_BATTLE_SOUL), {});
  if (check != UpgradeCheck::Possible) co_return EndHold();

  if (mUpgradeLevel == 0) FillBar(0.2f);  // a tap; the server answers meanwhile
  const Call::request request{.heroId = mHeroData->Id, .upgradeLevel = levels};
  if (UpgradeDelegate) co_return UpgradeDelegate(request);
  // The page may show another hero by the time the answer comes, so the one paid for is kept here.
  // The old power has to be taken before the request as well.
  const HeroPtr hero = mHeroData;
  const int oldPower = FightPowerHelper::CalculateTotalFightPower();
  if (!co_await state::Ask<Call>(request, hero)) co_return EndHold();
  co_await Celebrate(hero, oldPower);
}

void WidgetHeroUpgrade::OnUpgradeComplete(const Call::response& response) {
  const int oldPower = FightPowerHelper::CalculateTotalFightPower();
  GameData::Update(response, *mHeroData);
  Run(Celebrate(mHeroData, oldPower));
}

engine::Routine<> WidgetHeroUpgrade::Celebrate(HeroPtr hero, int oldPower) {
  onUpgradeSuccess.Raise();
  ShowPowerSince(oldPower);
  if (hero != mHeroData) co_return;  // the player has gone on to another one
  {
    // Input stays locked while the bar of a tap runs out. After a hold the bar has already been
    // killed, so there is nothing to wait for.
    const engine::InputLock lock;
    co_await engine::Until([this] { return !mBar.Playing(); });
  }
  ui::SFXManager::Instance().Play(SFX_HERO_LEVELUP);
  tweenUpgrade->Play();
  if (auto* view = GetObject().GetAbove<ViewHeroInfo>()) view->Celebrate();
}

}  // namespace features
