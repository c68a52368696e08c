#include "features/guild/tower/tower_fate.h"

#include "data/tables/Buy.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "proto/guild_team.sproto.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/jamming_rule.h"

namespace features {

using namespace data::ERId;

COMPONENT(features::WidgetGuildTowerFateStrip, engine::Component)

int TowerFate::KindOf(int point) {
  const int kind = state::GuildTeamData::CalcDiceType(point);
  return kind >= 0 && kind < Kinds ? kind : Kinds - 1;
}

const TowerFate& TowerFate::Of(int kind) {
  static constexpr std::array<TowerFate, Kinds> Fates = {{
      {"Icon_Fate_Sun", LOC_PAN_GUILD_TOWER_FATE_SHOT_1, LOC_PAN_GUILD_TOWER_FATE_1, "FX_God", SFX_GUILD_CRUSADE_BUFF},
      {"Icon_Fate_Star", LOC_PAN_GUILD_TOWER_FATE_SHOT_2, LOC_PAN_GUILD_TOWER_FATE_2, "FX_Lucky",
       SFX_GUILD_CRUSADE_BUFF},
      {"Icon_Fate_Moon", LOC_PAN_GUILD_TOWER_FATE_SHOT_3, LOC_PAN_GUILD_TOWER_FATE_3, "FX_Doom",
       SFX_GUILD_CRUSADE_DEBUFF},
      {"Icon_Fate_Diamond", LOC_PAN_GUILD_TOWER_FATE_SHOT_4, LOC_PAN_GUILD_TOWER_FATE_4, "FX_Disaster",
       SFX_GUILD_CRUSADE_DEBUFF},
  }};
  return Fates.at(kind);
}

std::vector<TowerBuffLine> TowerBuffLines(const state::wire::GuildBattleInfo& tour) {
  state::GuildTeamBattleData rules;
  rules.UpdateBuffs(tour.tour, tour.buff, tour.debuff);
  std::vector<TowerBuffLine> lines;
  for (const bool isBuff : {true, false})
    for (const core::JSONObject& rule : isBuff ? rules.BattleBuffs : rules.BattleDebuffs)
      engine::Guard("buff of a tour", [&] { lines.push_back({state::JammingRules::GetDescription(rule), isBuff}); });
  return lines;
}

int CurrentRefreshBuffPrice() {
  return state::DataHelper::FindBuyInfoBuyData(BUY_REFRESH_BUFF, state::GameData::GetGuildRefreshBuffTime()).Price;
}

float DiceTime::WayAt(float seconds) const {
  const float up = std::clamp(seconds, 0.0f, accelerate);
  const float level = std::clamp(seconds - accelerate, 0.0f, keep);
  const float down = std::clamp(seconds - accelerate - keep, 0.0f, deceleration);
  const auto ramp = [](float time, float whole) { return whole > 0 ? time * time / (2 * whole) : 0; };
  return ramp(up, accelerate) + level + down - ramp(down, deceleration);
}

engine::Routine<> WidgetGuildTowerFateStrip::Roll(int kind, DiceTime time) {
  const auto from = float(KindAtMark());
  const float way = time.WayAt(time.Seconds());
  const float to = std::ceil(way * maxSpeed / TowerFate::Kinds) * TowerFate::Kinds + float(kind);
  for (size_t i = 0; i < cells.size(); ++i) cells[i]->name = TowerFate::Of(int(i) % TowerFate::Kinds).icon;
  Place(from);
  const auto step = [=, this](float seconds) { Place(engine::Lerp(from, to, time.WayAt(seconds) / way)); };
  co_await engine::CountTo(this, 0.0f, time.Seconds(), time.Seconds(), step).Eased(engine::Ease::Linear);
}

int WidgetGuildTowerFateStrip::KindAtMark() const { return int(std::lround(mPosition)) % TowerFate::Kinds; }

// The cell at the mark is the largest.
void WidgetGuildTowerFateStrip::Place(float position) {
  mPosition = position;
  for (size_t i = 0; i < cells.size(); ++i) {
    const float aside = std::remainder(float(i) - position, float(cells.size()));
    const float near = std::max(0.0f, 1 - std::abs(aside));
    cells[i]->GetObject().SetPosition({aside * gap, 0, 0});
    cells[i]->GetObject().SetScale(engine::Lerp(0.72f, 1.0f, near));
    cells[i]->alpha = engine::Lerp(0.6f, 1.0f, near);
  }
}

}  // namespace features
