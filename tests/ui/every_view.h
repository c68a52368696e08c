// Opens every registered view (VIEW) of the rooms that the test program is made of, unfilled, in each language:
//
//   TEST_F(PictureTest, EveryViewIsComplete) { CheckEveryView(); }
//
// Fails on a field that doesn't bind, an unknown sprite, a text that is missing or stands in the template itself, and
// on a view whose player has nothing to play.
#pragma once
#include <regex>

#include "engine/scene/templates.h"
#include "engine/widgets/images.h"
#include "engine/widgets/play_tween.h"
#include "ui/roots.h"
#include "ui/view.h"

namespace ui {

inline void CheckEveryView() {
  using namespace engine;
  for (const ViewTemplates::Entry& entry : ViewTemplates::All()) {
    SCOPED_TRACE(entry.className + ", " + entry.path);
    const std::vector<std::string> faults = Templates::Check(entry.path);
    EXPECT_THAT(faults, testing::IsEmpty());
    if (!faults.empty()) continue;

    for (data::Language::Type language : {data::Language::CN, data::Language::EN}) {
      ChangeLanguage(language);
      Object& object = Templates::Make(entry.path, &Roots::Scene());
      for (const Sprite* sprite : object.AllBelow<Sprite>(true))
        EXPECT_TRUE(sprite->name.empty() || Sprites::Has(sprite->name))
            << sprite->GetObject().Path() << ": there is no sprite " << sprite->name;
      for (const Label* label : object.AllBelow<Label>(true)) {
        if (!label->Key().empty())
          EXPECT_TRUE(!label->text.empty() && label->text != label->Key())
              << label->GetObject().Path() << ": there is no text for " << label->Key();
        else
          EXPECT_FALSE(std::regex_search(label->text, std::regex("[A-Za-z]{3}|[\x80-\xFF]{3}")))
              << label->GetObject().Path() << ": \"" << label->text << "\" is no key and stays in one language";
      }
      if (View* view = object.Get<View>(); view && view->playTween)
        for (int group : {view->showAnim, view->hideAnim}) {
          view->playTween->group = group;
          EXPECT_FALSE(view->playTween->Find().empty()) << "it has no tweens of group " << group;
        }
      object.DestroyNow();
    }
  }
}

}  // namespace ui
