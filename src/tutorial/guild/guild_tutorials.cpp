// The tutorials of the guild's building and of the guild arena.
#include "features/guild/arena/view_guild_arena.h"
#include "tutorial/guild/guild_walk.h"

namespace tutorial {

using namespace data::ERId;
using features::ViewGuildArena;

class TutorialUnlockGuild : public TutorialGuildWalk {
  Routine<> Walk() override {
    HoldBase();
    co_await Say(TUTORIAL_DIALOG_GUILD_1);
    const Spot centre = co_await FlyToGuild();
    FadeNameIn(BuildingOf(Building::Type::Guild));
    co_await TapGuild(centre);
    co_await Say(TUTORIAL_DIALOG_GUILD_2);
    co_await Report();
  }
};
TUTORIAL(TutorialUnlockGuild, TUTORIAL_UNLOCK_GUILD)

// It begins wherever the player is: at home, in the hall or in the guild arena.
class TutorialUnlockGuildSports : public TutorialGuildWalk {
  Routine<> Walk() override {
    HoldBase();
    if (!OpenView<ViewGuildArena>()) {
      const auto hall = co_await ReachHall(TUTORIAL_DIALOG_GUILD_SPORTS_1);
      co_await Tap(*hall->buttonGuildArena->button, {160, 60}, ArrowDir::Left);
      const bool opened = co_await engine::Await<>([&](engine::Callback<> done) { hall->OpneGuildArena(done); });
      Need(opened, "the guild arena");
    }
    const auto arena = co_await Opened<ViewGuildArena>();
    co_await Say(TUTORIAL_DIALOG_GUILD_SPORTS_2);
    if (const engine::Ref first = arena->GetFirstArenaGuild()) {
      co_await Tap(*first->buttonBattle, {200, 64}, ArrowDir::Left);
      arena->TapBattleGuild(*first);
      co_await Explain(arena);
    }
    co_await Report();
  }

  Routine<> Explain(engine::Ref<ViewGuildArena> arena) {
    overlay->ShowDialog(TUTORIAL_DIALOG_GUILD_SPORTS_3);
    co_await overlay->LineStarts(1);
    overlay->ShowArrow(*arena->buttonShop, ArrowDir::Down);
    co_await overlay->LineStarts(2);
    overlay->HideArrow();
    co_await overlay->LineStarts(3);
    overlay->ShowArrow(*arena->buttonLog, ArrowDir::Down);
    co_await overlay->LineStarts(4);
    // It stands at the lower edge with its caption above, so the arrow comes from the side.
    const engine::Object& bonus = arena->labelBuff->GetObject();
    overlay->ShowArrow({bonus, {bonus.Size().x / 3, 0}}, ArrowDir::Left);
    co_await overlay->LineStarts(5);
    overlay->HideArrow();
    co_await overlay->DialogCloses();
  }
};
TUTORIAL(TutorialUnlockGuildSports, TUTORIAL_UNLOCK_GUILD_ARENA)

}  // namespace tutorial
