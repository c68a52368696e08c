// The one system message box, above everything: server errors, lost connections, forced restarts. state::Ask shows
// the errors of calls in it by itself.
#pragma once
#include "engine/widgets/buttons.h"
#include "state/wire.h"

namespace ui {

class SystemMsgBox : public engine::Component {
 public:
  static bool IsExist();

  // A text and one button; `onClose` runs when it is pressed. While a box is open, another one is dropped together with
  // its callback. It goes with its scene.
  static void Show(const std::string& content, const std::string& btnText, engine::Callback<> onClose = {});
  static void Show(int content, int btnText, engine::Callback<> onClose = {});  // ids of texts

  // For what must happen, as a restart: it is never dropped, replaces an open box, and stays while scenes change.
  static void Force(const std::string& content, const std::string& btnText, engine::Callback<> onClose);

  // Shows the server's error message. A player who was kicked off is disconnected, and the game restarts.
  static void ShowServerError(const QuillornSprotoType::Error& error, engine::Callback<> onOk = {});

  // For routines: they wait until no other box is open, show theirs, and end when it is closed.
  static engine::Routine<> Tell(std::string content, int btnText);
  static engine::Routine<> TellServerError(QuillornSprotoType::Error error);

  PART(engine::Label, labelContent, labelOk);
  PART(engine::Button, buttonOk);

  void Started() override;
  void Close();

 private:
  static void Open(engine::Object& parent, const std::string& content, const std::string& btnText,
                   engine::Callback<> onClose);
  engine::Routine<> AwaitReader();
  engine::Callback<> mOnClose;
};

}  // namespace ui
