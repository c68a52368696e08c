#include "tutorial/hero/tutorial_hero.h"

#include "data/tables/Heroes.h"

namespace tutorial {

std::shared_ptr<state::HeroData> TutorialHero::FirstHero() {
  auto first = state::GameData::Hero(data::ERId::HERO_BAREN);
  Need(first != nullptr, "the first hero");
  return first;
}

engine::Routine<> TutorialHero::OpenHero(int introDialog, int pointDialog, Page page) {
  overlay->ShowDialog(introDialog);
  co_await Tap(*Hud().buttonHero, {120, 120}, ArrowDir::Down);
  Hud().OnTapHero();
  Found(OpenView<features::ViewHeroList>(), "the roster").topHeroId = hero->Id;
  roster = co_await Opened<features::ViewHeroList>();

  if (pointDialog != 0) overlay->ShowDialog(pointDialog);
  co_await Tap(Found(roster->CardOf(hero->Id), "the hero's card"), {200, 200});
  roster->GotoPage = page;
  roster->OnTapHero(hero);
  roster->GotoPage = Page::Ability;
  screen = co_await Opened<features::ViewHeroInfo>();
}

engine::Routine<> TutorialHero::CloseHeroAndRoster() {
  co_await CloseView(screen);
  co_await CloseView(roster);
}

}  // namespace tutorial
