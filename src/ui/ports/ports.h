// What the network client and the player's state ask of screens, as far as this room can answer. The rooms above derive
// from these, add the rest, and install them when the program starts:
//
//   net::Ports::screen = std::make_unique<AppScreen>();     // class AppScreen : public ui::NetScreen
#pragma once
#include "net/ports.h"
#include "state/screen_port.h"
#include "ui/boxes/workable.h"

namespace ui {

class NetScreen : public net::ScreenPort {
 public:
  void BeginWork() override;
  void EndWork() override;
  void ShowBox(const std::string& text, const std::string& button, std::function<void()> closed) override;
  void ForceRestart(const std::string& text) override;
  void RedMessage(const std::string& text) override;

 private:
  engine::Ref<Workable> mWorkable;
  Work mWork;
};

class StateScreen : public state::ScreenPort {
 public:
  void ShowServerError(const QuillornSprotoType::Error& error, std::function<void()> closed) override;
};

}  // namespace ui
