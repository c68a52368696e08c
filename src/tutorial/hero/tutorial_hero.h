// What the tutorials of the hero screen share: the way there and back.
//
// What the player pays for in them is not sent to the server at once. The script sets a delegate on the page, which
// gets the request and makes the server's answer itself; the requests are sent with the tutorial's report.
#pragma once
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/roster/view_hero_list.h"
#include "tutorial/script/tutorial_script.h"

namespace tutorial {

class TutorialHero : public TutorialScript {
 protected:
  using Page = features::screen::HeroInfo::Page;

  static std::shared_ptr<state::HeroData> FirstHero();  // the hero of all these tutorials but one; throws if missing

  // From the HUD through the roster to the screen of `hero`. The first dialogue is shown at the HUD's button, the
  // second, unless 0, at his card.
  Routine<> OpenHero(int introDialog, int pointDialog = 0, Page page = Page::Ability);
  Routine<> CloseHeroAndRoster();

  std::shared_ptr<state::HeroData> hero;
  engine::Ref<features::ViewHeroList> roster;
  engine::Ref<features::ViewHeroInfo> screen;
};

}  // namespace tutorial
