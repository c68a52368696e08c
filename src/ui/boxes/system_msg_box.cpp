#include "ui/boxes/system_msg_box.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "engine/base/log.h"
#include "engine/device/app.h"
#include "engine/scene/templates.h"
#include "engine/widgets/input_lock.h"
#include "net/errors.h"
#include "net/game_client.h"
#include "net/ports.h"
#include "proto/shared.sproto.h"
#include "ui/roots.h"
#include "ui/sound/sfx_manager.h"

namespace ui {

using data::Loc;
using namespace data::ERId;
using engine::Callback;
using engine::Object;

COMPONENT(ui::SystemMsgBox, engine::Component, (), (Close))

static engine::Ref<SystemMsgBox> sInstance;

bool SystemMsgBox::IsExist() { return bool(sInstance); }

void SystemMsgBox::Show(const std::string& content, const std::string& btnText, Callback<> onClose) {
  if (IsExist()) return;
  Open(Roots::Scene(), content, btnText, std::move(onClose));
}

void SystemMsgBox::Show(int content, int btnText, Callback<> onClose) {
  Show(Loc::Str(content), Loc::Str(btnText), std::move(onClose));
}

void SystemMsgBox::Force(const std::string& content, const std::string& btnText, Callback<> onClose) {
  if (IsExist()) sInstance->GetObject().DestroyNow();
  Open(Roots::Overlay(), content, btnText, std::move(onClose));
}

// A damaged installation may lack a part of the box itself. The player then reads the text in the system's own one, and
// the program ends: it would stand still without a word.
void SystemMsgBox::Open(Object& parent, const std::string& content, const std::string& btnText,
                        Callback<> onClose) try {
  SystemMsgBox& box = engine::Templates::Make<SystemMsgBox>("UI/SystemMsgBox", &parent);
  sInstance = &box;
  box.labelContent->text = content;
  box.labelOk->text = btnText;
  box.mOnClose = std::move(onClose);
  box.buttonOk->click.Set(&box, &SystemMsgBox::Close);
} catch (const std::runtime_error& damage) {
  engine::Log::Error("{}", damage.what());
  engine::App::Fail(content);
}

void SystemMsgBox::ShowServerError(const QuillornSprotoType::Error& error, Callback<> onOk) {
  if (error.code != net::Errors::PLAYER_KICKOFF) return Show(error.msg, "OK", std::move(onOk));
  net::GameClient::Instance().Disconnect();
  Force(Loc::Str(LOC_PLAYER_KICKOFF), Loc::Str(LOC_NETWORK_RECONNECT), [] { net::Ports::screen->RestartGame(); });
}

static engine::Until NoSystemBox() {
  return engine::Until([] { return !SystemMsgBox::IsExist(); });
}

engine::Routine<> SystemMsgBox::Tell(std::string content, int btnText) {
  co_await NoSystemBox();
  Show(content, Loc::Str(btnText));
  co_await NoSystemBox();
}

engine::Routine<> SystemMsgBox::TellServerError(QuillornSprotoType::Error error) {
  co_await NoSystemBox();
  ShowServerError(error);
  co_await NoSystemBox();
}

void SystemMsgBox::Started() {
  SFXManager::Instance().Play(SFX_SYSTEM_CAUTION, 0);
  Run(AwaitReader());
}

// The box comes unasked, maybe right below a finger that is about to tap something else.
engine::Routine<> SystemMsgBox::AwaitReader() {
  const engine::InputLock lock;
  co_await engine::RealSeconds(0.4f);
}

// The box counts as open while its callback runs, so a Show() inside the callback is dropped.
void SystemMsgBox::Close() {
  GetObject().Destroy();
  std::exchange(mOnClose, {})();
  if (sInstance == this) sInstance = nullptr;
}

}  // namespace ui
