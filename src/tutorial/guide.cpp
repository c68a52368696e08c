// What the screens below get when they ask for a tutorial or a story dialogue.
#include "battlefield/flow/battle_manager.h"
#include "data/tables/Dialog.h"
#include "tutorial/dialogue/dialog_system.h"
#include "tutorial/script/tutorial_script.h"
#include "ui/ports/guide_port.h"

namespace tutorial {
namespace {

void TellOfHero(const Dialogs::Response& answer, const engine::Callback<int, int>& heroJoined) {
  for (const auto& reward : answer.rewards)
    if (reward->HasHero()) return heroJoined(int(reward->hero->id), int(reward->count));
}

class Guide : public ui::GuidePort {
 public:
  bool HasTutorial(int id) override { return Registry::Has(id); }
  engine::Object* MakeTutorial(std::string_view className) override { return Registry::Make(className); }
  bool IsTutorialShowing() override { return Tutorial::IsExist(); }
  void DropTutorial() override {
    Tutorial* overlay = Tutorial::Find();
    if (auto* script = overlay ? overlay->Get<TutorialScript>() : nullptr) script->Abort("a call has failed");
  }

  bool IsDialogShowing() override { return Dialogs::IsExist(); }
  bool HasDialog(int id) override { return data::DialogCsvData::Data.contains(id); }

  // Whoever waits is called back in any case: a dialogue that cannot play counts as finished.
  void PlayDialog(Dialog dialog, engine::Callback<> finished) override {
    if (Dialogs::IsExist() && Dialogs::Instance().IsFinish()) DialogSystem::Stop();
    const Dialogs::Finished ended = engine::Unowned([dialog, finished](const Dialogs::Response* answer) {
      if (answer) TellOfHero(*answer, dialog.heroJoined);
      finished();
    });
    const auto play = dialog.tellServer ? DialogSystem::Play : DialogSystem::PlayOffline;
    if (!play(dialog.id, ended, dialog.startBlack)) finished();
  }

  // A battle takes the dialogue away under a fade of its own.
  void StopDialog() override {
    if (battlefield::BattleManager::IsExist())
      DialogSystem::Stop();
    else
      DialogSystem::StopByFadeOut();
  }
};

[[maybe_unused]] const bool guideInstalled = (ui::GuidePort::instance = std::make_unique<Guide>()) != nullptr;

}  // namespace
}  // namespace tutorial
