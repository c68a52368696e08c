/*
 * Shows a random tip at intervals and moves it across the strip. ShowTip() gets the text from
 * FetchText(), starts the movement and plans Hide(); Update() derives the strip's alpha from where
 * the label is.
 */
#include "ui/widgets/run_horse_light.h"

#include <numeric>

#include "data/localisation.h"
#include "data/tables/RunHorseLight.h"
#include "data/tables/RunHorseLightData.h"
#include "engine/base/random.h"
#include "state/game_data.h"

namespace ui {

using data::Loc;
using engine::Random;

COMPONENT(ui::RunHorseLight, engine::Component)

void RunHorseLight::Started() {
  Hide();
  Every(std::min(period, 1.0f), period, {this, &RunHorseLight::ShowTip});
}

void RunHorseLight::ShowTip() {
  labelTip->text = FetchText(state::GameData::Player.Level);
  if (labelTip->text.empty()) return;
  // With a showTime longer than the period, the Hide() of the previous tip would still be due and
  // cut this one short.
  Cancel({this, &RunHorseLight::Hide});
  After(showTime, {this, &RunHorseLight::Hide});
  strip->Show(true);
  strip->alpha = 0;
  // The distance between middles at which text and strip just touch: a strip of 600 and a text of
  // 200 give 400, so the label runs from 400 to -400.
  const float way = (strip->GetObject().Size().x + labelTip->TextSize().x) / 2;
  MoveXTo(labelTip->GetObject(), -way, showTime).From(way).Eased(engine::Ease::Linear);
}

// The strip comes and goes with the first and last letters.
void RunHorseLight::Update() {
  constexpr float FadingWay = 60;  // interface units
  const float way = (strip->GetObject().Size().x + labelTip->TextSize().x) / 2;
  // With a way of 400, the alpha is 0 at position 400, 0.5 at 370, and 1 from 340 inwards.
  strip->alpha = std::clamp((way - std::abs(labelTip->GetObject().Position().x)) / FadingWay, 0.0f, 1.0f);
}

void RunHorseLight::Hide() { strip->Show(false); }

int RunHorseLight::ChooseOneInWeights(const std::vector<int>& weights) {
  // The upper bound is exclusive. Weights {2, 0, 3} draw 0 to 4: 0 and 1 give index 0; 2 becomes 0
  // after the first subtraction, fails against weight 0, and gives index 2.
  int draw = Random::Int(0, std::accumulate(weights.begin(), weights.end(), 0));
  for (size_t i = 0; i < weights.size(); ++i) {
    if (draw < weights[i]) return int(i);
    draw -= weights[i];
  }
  return -1;
}

template <class T>
static T AnyOf(const std::vector<T>& list) {
  return list.empty() ? T() : list[size_t(Random::Int(0, int(list.size())))];
}

std::string RunHorseLight::FetchText(int level) {
  const auto& rows = data::RunHorseLightCsvData::Data;
  const auto row =
      std::ranges::find_if(rows, [&](const auto& one) { return one.LevelMin <= level && level <= one.LevelMax; });
  if (row == rows.end() || data::RunHorseLightDataCsvData::Data.empty()) return {};
  const std::vector<int>* const tips[] = {&row->Tips1, &row->Tips2, &row->Tips3, &row->Tips4, &row->Tips5};
  // The weights stand in the order of `tips`, so the index drawn fits both.
  const int chosen =
      ChooseOneInWeights({row->Tips1weight, row->Tips2weight, row->Tips3weight, row->Tips4weight, row->Tips5weight});
  if (chosen < 0) return {};

  const data::RunHorseLightDataRecord& fillers = data::RunHorseLightDataCsvData::At(0);
  const std::string person = Loc::Str(AnyOf(fillers.Param0)), place = Loc::Str(AnyOf(fillers.Param1)),
                    manner = Loc::Str(AnyOf(fillers.Param2)), thing = Loc::Str(AnyOf(fillers.Param3));
  const int few = AnyOf(fillers.Param4), many = AnyOf(fillers.Param5);
  std::string text;
  // The fillers are drawn once, before the loop, so a person or place stays the same through all
  // parts of a tip.
  for (int part : *tips[chosen]) text += Loc::Str(part, person, place, manner, thing, few, many);
  return text;
}

}  // namespace ui
