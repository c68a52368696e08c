/*
 * Passes the answers of the login service, each a message name and a data string, to the callbacks
 * of OrvSdkInterface.
 */
#include "app/services/publisher_sdk.h"

#include "engine/base/log.h"
#include "engine/device/services.h"

namespace app {

using engine::Services;

static void Receive(const std::string& message, const std::string& data) {
  engine::Log::Info("Callback->{}", message);
  if (message == "OnInitSuc" || message == "OnInitFailed") OrvSdkInterface::OnInitSuc(data);
  if (message == "OnLoginSuc") OrvSdkInterface::OnLoginSuc(data);
  if (message == "OnLoginFailed") OrvSdkInterface::OnLoginFailed();
}

void OrvSdkInterface::Init() {
  const engine::Callback<const std::string&, const std::string&> receiver(Receive);
  Services::login->answered.Add(receiver);
  Services::login->Initialise();
}

void OrvSdkInterface::Login() {
  // When Guard returns false, the failure is reported from here, so the waiting side still gets an
  // answer.
  if (!engine::Guard("publisher login", [] { Services::login->Show(); })) OnLoginFailed();
}

}  // namespace app
