// What the tutorials of the hero screen share: the way there and back.
//
// Their paid actions are deferred. The script lends the page a delegate, which takes the request in the server's place
// and gives the answer that the server would; the kept requests then travel with the report.
#pragma once
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/roster/view_hero_list.h"
#include "tutorial/script/tutorial_script.h"

namespace tutorial {

class TutorialHero : public TutorialScript {
 protected:
  using Page = features::screen::HeroInfo::Page;

  static std::shared_ptr<state::HeroData> FirstHero();  // whom all but one of them are about; he must be there

  // From the HUD through the roster to the screen of `hero`. The first dialogue is shown at the HUD's button, the
  // second, unless 0, at his card.
  Routine<> OpenHero(int introDialog, int pointDialog = 0, Page page = Page::Ability);
  Routine<> CloseHeroAndRoster();

  std::shared_ptr<state::HeroData> hero;
  engine::Ref<features::ViewHeroList> roster;
  engine::Ref<features::ViewHeroInfo> screen;
};

}  // namespace tutorial
