/*
 * Tells the outcome of one refining attempt in steps. SetInfo() writes all texts that depend on
 * the outcome except the title, and starts Reveal(), which runs the bar, then shows the mark for
 * success or failure, then the result panel. KEEP counts as a failure here, in colour and mark;
 * the result panel's own words tell it apart from a loss.
 */
#include "features/heroes/emblem/view_refining_result.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/widgets/input_lock.h"

namespace features {

using data::Loc;
using namespace data::ERId;

VIEW(features::ViewEmblemRefiningResult, ui::View, "View/Emblem/ViewEmblemRefiningResult")

void ViewEmblemRefiningResult::SetInfo(int badgeId, int oldLevel, int currentLevel, emblem::RefiningResult result,
                                       engine::Callback<> callback) {
  const bool isSuccess = result == emblem::RefiningResult::SUCCESS;
  const char* colour = isSuccess ? "[26eefe]" : "[eb4a38]";
  afterClose.Add(std::move(callback));
  // The emblem starts at the old level. Reveal() changes it once the bar has ended, so that it
  // does not give the outcome away.
  emblemShow->SetLevel(oldLevel);
  labelOldLevel->text = std::to_string(oldLevel);
  labelCurrentLevel->text = fmt::format("{}{}[-]", colour, currentLevel);
  // Wraps the text that the label already holds, so the unit's wording stays with the template.
  labelCurrentLevelUnit->text = fmt::format("{}{}[-]", colour, labelCurrentLevelUnit->text);
  emblemRefiningResult->SetInfo(badgeId, result, oldLevel, currentLevel);
  Run(Reveal(isSuccess, currentLevel));
}

engine::Routine<> ViewEmblemRefiningResult::Reveal(bool isSuccess, int currentLevel) {
  constexpr int MarkIn = 300, MarkOut = 400, OutcomeIn = 500;  // tween groups
  const engine::InputLock lock;
  labelTitle->text = Loc::Str(LOC_PAN_EMBLEM_UPGRADE_RESULT_LOADING);
  labelNext->Show(false);
  co_await emblemRefiningProcess->Play(isSuccess);

  labelTitle->text = Loc::Str(isSuccess ? LOC_PAN_EMBLEM_UPGRADE_RESULT_SUCCESS : LOC_PAN_EMBLEM_UPGRADE_RESULT_FAIL);
  emblemShow->SetLevel(currentLevel);
  success->SetActive(isSuccess);
  fail->SetActive(!isSuccess);
  tweenUpgradeResultShow->Show(true);
  tweenUpgradeResultShow->Play(MarkIn);
  // Both groups play on the same tween, so the first has to finish before the next is started.
  co_await Next(tweenUpgradeResultShow->finished);
  co_await engine::Seconds(0.4f);
  tweenUpgradeResultShow->Play(MarkOut);
  co_await Next(tweenUpgradeResultShow->finished);

  tweenResult->Show(true);
  tweenResult->Play(OutcomeIn);
  co_await Next(tweenResult->finished);
  labelNext->Show(true);
}

}  // namespace features
