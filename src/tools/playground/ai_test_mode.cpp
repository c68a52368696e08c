#include "tools/playground/ai_test_mode.h"

#include "tools/playground/ai_test_manager.h"

namespace tools {

COMPONENT(tools::AiTestMode, engine::Component)
COMPONENT(tools::AiTestModeTemplate, tools::AiTestMode)

bool AiTestMode::IsCurrent() const {
  const AiTestManager* manager = AiTestManager::Find();
  return manager && manager->IsInit && manager->mode.Get() == this;
}

}  // namespace tools
