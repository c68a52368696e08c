/*
 * Sets the gateway, the report folder and the language before the first scene runs.
 */
#include "app/start.h"

#include "app/landing/landing.h"
#include "app/services/reports.h"
#include "core/utils.h"
#include "engine/base/files.h"
#include "engine/device/services.h"
#include "ui/widgets/local.h"

namespace app {

using data::LocalizationMgr;
using Language = data::Language::Type;

static void FollowLanguage() { engine::Text::SetTraditional(LocalizationMgr::CurrentLanguage() == Language::CNT); }

void Start(const std::string& language, const std::string& gateway) {
  Landing::gatewayAddress = gateway;
  engine::Services::records = std::make_unique<RecordFolder>(engine::Files::DataDir() / "reports");
  LocalizationMgr::Init();
  if (!language.empty()) ui::ChangeLanguage(core::Utils::ParseEnum(language, Language::CN));
  ui::languageChanged.Add(FollowLanguage);
  // The listener is added after the language may have changed above, and without an argument no
  // change is made here at all, so the current language is applied once by hand.
  FollowLanguage();
}

}  // namespace app
