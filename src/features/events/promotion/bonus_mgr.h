// Decides which promotion pictures the player sees: one for the login presents and one for the first purchase during
// his first week, then those that the server has named. They come once for each start of the game, from his second
// start on, or at his first visit to the events. Its counters and day marks are in the save object "Promote".
#pragma once
#include <string>

#include "engine/base/event.h"

namespace features {

struct BonusMgr {
  static constexpr int BONUS_MAX_DATE_LIMIT = 7;  // days on which the two fixed pictures show
  static constexpr const char *TEXTURE_INDEX_001 = "1000", *TEXTURE_INDEX_002 = "1001";

  static void Init();  // at each start of the game
  // `callback` runs when the last picture has gone, or at once when there is none.
  static void EnterHomeHud(engine::Callback<> callback);
  static void EnterActivity(engine::Callback<> callback);

  static bool IsAfterWeek();
  static bool GetSaveFlag(const std::string& name);  // true: that picture is not shown again today
  static void SetSaveFlag(const std::string& name);

 private:
  static void ShowLogin(engine::Callback<> callback);
  static void ShowViewRecharge(engine::Callback<> callback);
  static void ShowViewActivityAds(engine::Callback<> callback);

  static void ShowPicture(const std::string& name, engine::Callback<> next);
  static void ShowFixedPicture(const std::string& name, engine::Callback<> next);

  // Whether the next picture offers "not again today": until the player has ticked it once.
  static inline bool ShowNotShow = false;
  static inline bool mPicturesDue = false;  // from the start of the game until they are shown at home
  static inline size_t mActivityAdsIndex = 0;
};

}  // namespace features
