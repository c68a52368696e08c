#include "ui/ports/ports.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/scene/scenes.h"
#include "proto/shared.sproto.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

namespace ui {

static engine::Callback<> CallbackOf(std::function<void()> call) {
  return call ? engine::Callback<>(engine::Unowned(std::move(call))) : engine::Callback<>();
}

// The busy state has its own object, which is kept across scenes, because a call may outlast a scene.
void NetScreen::BeginWork() {
  if (!mWorkable) {
    mWorkable = &engine::Object::Make("NetWork").Add<Workable>();
    engine::Scenes::Keep(mWorkable->GetObject());
  }
  mWork = mWorkable->BeginWork();
}

// The routine that waits for the answer goes on only after the next frame's touches. Until then the screen is stale.
static engine::Routine<> LockUntilRoutinesGoOn() {
  const engine::InputLock lock;
  co_await engine::Frames(1);
}

void NetScreen::EndWork() {
  if (mWorkable) mWorkable->Run(LockUntilRoutinesGoOn());
  mWork.EndWork();
}

void NetScreen::ShowBox(const std::string& text, const std::string& button, std::function<void()> closed) {
  SystemMsgBox::Show(text, button, CallbackOf(std::move(closed)));
}
void NetScreen::ForceRestart(const std::string& text) {
  SystemMsgBox::Force(text, data::Loc::Str(data::ERId::LOC_RESTART_GAME), [] { net::Ports::screen->RestartGame(); });
}
void NetScreen::RedMessage(const std::string& text) { ViewManager::RedMessage(text); }

void StateScreen::ShowServerError(const QuillornSprotoType::Error& error, std::function<void()> closed) {
  SystemMsgBox::ShowServerError(error, CallbackOf(std::move(closed)));
}

}  // namespace ui
