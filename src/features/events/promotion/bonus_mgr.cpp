/*
 * Runs the promotion pictures as a chain in which the closing of one picture starts the next, and
 * the caller's callback ends it. The home HUD and the events screen reach it through a port that
 * is installed when the landing starts. Both entries check their own conditions and then join the
 * same chain: two fixed pictures, then the names from the server. A picture that is skipped passes
 * control on at once, so the callback is reached without it. The static fields carry the progress
 * within one run of the game, the save object what must outlast it.
 */
#include "features/events/promotion/bonus_mgr.h"

#include "app/landing/landing.h"
#include "core/save_store.h"
#include "engine/base/log.h"
#include "features/events/event_rules.h"
#include "features/events/promotion/view_promote_ads.h"
#include "features/home/hud/home_hud.h"
#include "features/home/rules/due_tutorial.h"
#include "state/quests/activity_info.h"
#include "state/quests/offers.h"
#include "ui/view_manager.h"

namespace features {

using core::TimeClock, core::VellSave;
using engine::Callback, engine::Unowned;
using state::GameData;

namespace {

constexpr std::string_view BONUS_ENTER_GAME_TIMES = "BonusEnterGameTimes", BONUS_SHOW_TIMES = "BonusShowTimes",
                           BONUS_ENTER_ACTIVITY_TIMES = "BonusEnterActivityTimes", BONUS_INIT_DATE = "BonusInitDate";
// Followed by the picture's name. The value is the date on which it was put away, so a mark loses
// its effect by itself when the date changes.
constexpr const char* VELL_PROMOTE_SAVE_KEY = "Vell_Promote_Save_Key_";

core::VellSaveObject& PromoteSave() { return VellSave::GetSaveObj(VellSave::PROMOTE_SAVE); }

// Returns the count from before.
int CountUp(std::string_view key) {
  // Callers take 0 as the first time. The new count is saved at once, so it holds even if the game
  // ends right after.
  const int before = PromoteSave().GetInt(key);
  PromoteSave().SetInt(key, before + 1);
  VellSave::Save(VellSave::PROMOTE_SAVE);
  return before;
}

// A name from the server becomes part of a path.
bool IsPictureName(const std::string& name) {
  // The byte is unsigned because std::isalnum is undefined for negative values, and the limit of
  // 128 keeps the locale from admitting other letters. "promo_01" passes; "../x" fails on its dots
  // and slash.
  const auto plain = [](unsigned char c) { return (c < 128 && std::isalnum(c)) || c == '_' || c == '-'; };
  return !name.empty() && std::ranges::all_of(name, plain);
}

class Promotions : public PromotionPort {
  // What follows the pictures at home is the first-purchase tip, so a muted account goes without `done`.
  void EnterHomeHud(Callback<> done) override {
    if (!state::Offers::AreMuted(GameData::Player.AccountId)) BonusMgr::EnterHomeHud(done);
  }
  void EnterActivity(Callback<> done) override {
    // Here `done` does run for a muted account, unlike at home.
    if (state::Offers::AreMuted(GameData::Player.AccountId)) return done();
    BonusMgr::EnterActivity(done);
  }
};

// Initialising this constant is what registers the handler; its value does not matter.
const bool promotionsInstalled = [] {
  app::Landing::started.Add([] {
    PromotionPort::instance = std::make_unique<Promotions>();
    BonusMgr::Init();
  });
  return true;
}();

}  // namespace

void BonusMgr::Init() {
  mPicturesDue = true;
  ShowNotShow = false;
}

void BonusMgr::EnterHomeHud(Callback<> callback) {
  mActivityAdsIndex = 0;
  const HomeHUD* hud = HomeHUD::Find();
  // Returning here or below for a due tutorial leaves mPicturesDue set, so the next arrival at
  // home tries again.
  if (!mPicturesDue || !hud || hud->HasTutorial() || hud->HasDialog()) return callback();
  // A tutorial that is about to begin would take all taps, and point at things behind the pictures.
  if (!DueTutorial(HomeHUD::comesFromTower).empty()) return callback();
  mPicturesDue = false;
  ShowNotShow = true;
  if (!PromoteSave().HasKey(BONUS_INIT_DATE)) PromoteSave().SetString(BONUS_INIT_DATE, TimeClock::CurrentDateString());
  // The first start counted here ends without pictures, though mPicturesDue is already cleared;
  // they begin with the second, when the count from before is 1.
  if (CountUp(BONUS_ENTER_GAME_TIMES) == 0) return callback();
  ShowLogin(callback);
}

void BonusMgr::EnterActivity(Callback<> callback) {
  // The count stands first so that it goes up at each call. Pictures come at the first visit
  // alone, and just if the chain has never been started before.
  if (CountUp(BONUS_ENTER_ACTIVITY_TIMES) != 0 || PromoteSave().GetInt(BONUS_SHOW_TIMES) != 0) return callback();
  ShowLogin(callback);
}

void BonusMgr::ShowPicture(const std::string& name, Callback<> next) {
  auto& view = ui::ViewManager::Show<ViewPromoteAds>();
  view.SetInfo(name, ShowNotShow);
  // The name is copied, as this runs when the view closes. Clearing ShowNotShow means that later
  // pictures come without the box, and such pictures mark themselves when they close.
  view.keptAway.Add(Unowned([name] {
    SetSaveFlag(name);
    ShowNotShow = false;
  }));
  view.afterCloseTween.Add(next);
}

void BonusMgr::ShowFixedPicture(const std::string& name, Callback<> next) {
  if (IsAfterWeek() || GetSaveFlag(name)) return next();
  ShowPicture(name, next);
}

void BonusMgr::ShowLogin(Callback<> callback) {
  // Counts the start of the chain, even if no picture turns out to be due; EnterActivity relies on
  // it.
  CountUp(BONUS_SHOW_TIMES);
  ShowFixedPicture(TEXTURE_INDEX_001, Unowned([callback] { ShowViewRecharge(callback); }));
}

void BonusMgr::ShowViewRecharge(Callback<> callback) {
  // A player who has already bought gems goes straight on to the server's pictures.
  if (GameData::GetTotalPurchasedGem() > 0) return ShowViewActivityAds(callback);
  ShowFixedPicture(TEXTURE_INDEX_002, Unowned([callback] { ShowViewActivityAds(callback); }));
}

void BonusMgr::ShowViewActivityAds(Callback<> callback) {
  const std::vector<std::string>& names = GameData::ActivityInfo.PlayerLoginPictureInfo;
  for (; mActivityAdsIndex < names.size() && !IsPictureName(names[mActivityAdsIndex]); ++mActivityAdsIndex)
    engine::Log::Warning("Skipped a promotion picture whose name is not plain");
  // A name marked for today ends the chain here, without a look at the names after it.
  if (mActivityAdsIndex >= names.size() || GetSaveFlag(names[mActivityAdsIndex])) return callback();
  // The index moves on before the picture closes, so the call that follows starts at the next
  // name.
  ShowPicture(names[mActivityAdsIndex++], Unowned([callback] { ShowViewActivityAds(callback); }));
}

bool BonusMgr::IsAfterWeek() {
  const auto day = [](core::DateTime time) { return events::LocalDay(core::TimeUtility::ToServerTime(time)); };
  // Compares calendar days, not spans of 24 hours. With a target on day 100 the fixed pictures may
  // show through day 106, and from day 107 on this is true.
  return day(TimeClock::Now()) - day(GameData::GetSevenTargetTime()) >= BONUS_MAX_DATE_LIMIT;
}

bool BonusMgr::GetSaveFlag(const std::string& name) {
  return PromoteSave().GetString(VELL_PROMOTE_SAVE_KEY + name) == TimeClock::CurrentDateString();
}

void BonusMgr::SetSaveFlag(const std::string& name) {
  PromoteSave().SetString(VELL_PROMOTE_SAVE_KEY + name, TimeClock::CurrentDateString());
  VellSave::Save(VellSave::PROMOTE_SAVE);
}

}  // namespace features
