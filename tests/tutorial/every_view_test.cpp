// The screens of this room are no views, so they have no samples: each is filled here with its longest text, in two
// languages, and leaves a picture.
#include "tests/ui/every_view.h"
#include "data/tables/Dialog.h"
#include "data/tables/TutorialText.h"
#include "tutorial/dialogue/dialog_system.h"
#include "tutorial/overlay/battle_guide.h"
#include "ui/roots.h"

namespace tutorial {
namespace {

using ui::EveryView;

// Pairs compare by length first and by id second, so of two rows with 40 characters, ids 5 and 9,
// the result is 9. If no row has this pad type, the result is 0. The length is that of the current
// language, so the language must be set before the call.
int RowWithLongestFirstLine(std::string_view padType) {
  std::pair<size_t, int> longest;
  for (const auto& [id, row] : data::TutorialTextCsvData::Data)
    if (row.PadType == padType) longest = std::max(longest, {data::Loc::Str(row.Name[0]).size(), id});
  return longest.second;
}

Spot SpotAt(engine::Vec2 units) { return {ui::Roots::Scene(), units}; }

TEST_F(EveryView, OverlaysAndTheDialogueAreDrawn) {
  for (const auto& [language, suffix] : {std::pair(data::Language::CN, "_cn"), {data::Language::EN, "_en"}}) {
    ui::ChangeLanguage(language);
    Tutorial& home = Tutorial::Make();
    engine::Camera::Interface()->clear = engine::Colour::Parse("#6F8FA8");
    home.ShowDialog(RowWithLongestFirstLine("fixed"));
    home.ShowFixPad(home.dialog2->labelDialog->text);
    home.ShowHand(SpotAt({200, 60}));
    home.Focus(SpotAt({200, 60}));
    home.ShowArrow(SpotAt({-200, 20}), ArrowDir::Down);
    Save(std::string("Tutorial") + suffix);
    // The overlay ends before the battle guide is made, so neither appears in the other's picture.
    home.End();

    auto& battle = engine::Templates::Make<TutorialBattleGuide>("Tutorial/PAN_Tutorial_Battle", &ui::Roots::Popups());
    battle.ShowDialog(RowWithLongestFirstLine("float"));
    battle.ShowHand(SpotAt({500, -290}));
    // Only the Chinese picture has the chat pad moved to the right; the English one keeps the
    // usual place.
    if (language == data::Language::CN) battle.SetChatPadRight();
    Save(std::string("TutorialBattleGuide") + suffix);
    battle.End();

    const Dialogs* story = DialogSystem::PlayOffline(data::ERId::DIALOG_3, {}, true);
    ASSERT_TRUE(story);
    // The story gets at most 20 steps of 0.3 seconds, six seconds in all, to reach a point where
    // it waits for a tap.
    for (int frame = 0; frame < 20 && !story->WaitsForTap(); ++frame) Step(0.3f);
    Save(std::string("Dialogs") + suffix);
    DialogSystem::Stop();
  }
}

}  // namespace
}  // namespace tutorial
