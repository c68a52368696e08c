// Panels for trying one service by hand: ./play --scene save_test, dialog_test or loading_test.
#pragma once
#include <string>

#include "app/loading/scene_loading.h"
#include "engine/scene/type.h"
#include "tools/console/dev_panel.h"

namespace tools {

// Reads and writes the local store of any account.
class VellSaveTest : public DevPanel {
  struct Column {
    std::string kind, key, value;  // as in the labels and the fields
    void (*set)(const Column&);
    std::string (*get)(const Column&);
  };
  static std::vector<Column> Columns();
  void Draw() override;

  std::string mLoginPlayerName = "username";
  std::vector<Column> mColumns = Columns();
};

// Plays any story dialogue, without the server.
class DialogTest : public DevPanel {
 public:
  int FIELD(dialogId, 1);  // the last valid id in the field

  void LoadDialog() const;
  void Started() override;

 private:
  void Draw() override;
  std::string mDialogIdStr;
};

// Waits a second before the scene changes and a second after, and logs both.
extern const app::LoadingWorker TestGameLoadingWorker;

// Loads its own scene again with that worker.
class LoadingTest : public DevPanel {
  void Draw() override;
};

}  // namespace tools
