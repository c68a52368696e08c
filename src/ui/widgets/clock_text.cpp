/*
 * Words the age of a server time, measured on the client's clock.
 */
#include "ui/widgets/clock_text.h"

#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"

namespace ui {

std::string SinceText(std::int64_t serverTime) {
  const auto passed = core::TimeClock::Now() - core::TimeUtility::ClampToClientTime(serverTime);
  const std::int64_t seconds = std::chrono::floor<std::chrono::seconds>(passed).count();
  // A time still ahead gives negative seconds and reads as now too.
  if (seconds < 60) return data::Loc::Str(data::ERId::LOC_TXT_NOW);
  return data::Loc::GetTimeAgoString(int(std::min<std::int64_t>(seconds, INT32_MAX)));
}

}  // namespace ui
