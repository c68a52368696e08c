/*
 * Works out where a player stands between two VIP levels and draws it as texts and a bar.
 */
#include "features/shops/premium/vip_progress.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/VIP.h"
#include "data/tables/texts_shops.h"
#include "state/game_data.h"

namespace features {

using data::Loc;
using namespace data::ERId;

COMPONENT(features::WidgetVipProgress, engine::Component)

int VipStanding::TopLevel() { return int(data::VIPCsvData::Data.size()) - 1; }

// The table starts with level 0, so 5 rows make 4 the top. Level 3 takes its goal from row 4;
// level 4 gets 0, which is what IsTop looks for.
VipStanding VipStanding::Of(int level, int points) {
  level = std::clamp(level, 0, TopLevel());
  return {level, points, level < TopLevel() ? data::VIPCsvData::Recharge(level + 1) : 0};
}

VipStanding VipStanding::OfPlayer() { return Of(state::GameData::Player.VIP, state::GameData::GetTotalPurchasedGem()); }

void WidgetVipProgress::SetInfo(const VipStanding& standing) {
  labelVipLevel->text = std::to_string(standing.level);
  // At the top there is no goal to divide by, so the bar is simply filled. Below it, 300 points of
  // 500 read 300/500, with 200 missing.
  if (standing.IsTop()) {
    labelNextLevel->text = Loc::Str(LOC_VIP_AT_TOP);
    labelProgress->text = "MAX";
    gemSlider->SetValue(1);
  } else {
    labelNextLevel->text = Loc::Str(LOC_VIP_NEXT_LEVEL_TIP, standing.Missing(), standing.level + 1);
    labelProgress->text = fmt::format("{}/{}", standing.points, standing.nextAt);
    gemSlider->SetPart(standing.points, standing.nextAt);
  }
}

}  // namespace features
