/*
 * Builds the way to the guild from awaited steps, each checked before the next relies on it.
 */
#include "tutorial/guild/guild_walk.h"

namespace tutorial {

using engine::Routine;
using features::ViewGuild;

Routine<Spot> TutorialGuildWalk::FlyToGuild() {
  co_await LeaveMap();
  co_return co_await FlyTo(Building::Type::Guild);
}

Routine<> TutorialGuildWalk::TapGuild(Spot centre) {
  co_await TapBuilding(std::move(centre));
  const bool opened = co_await engine::Await<>([](engine::Callback<> done) { Hud().OpenGuild(done); });
  Need(opened, "the guild's screen");
}

Routine<engine::Ref<ViewGuild>> TutorialGuildWalk::ReachHall(int introDialogId) {
  if (OpenView<ViewGuild>()) {
    co_await Say(introDialogId);
  } else {
    const Spot centre = co_await FlyToGuild();
    co_await Introduce(introDialogId, 0.2f);
    co_await TapGuild(centre);
    // TapGuild is also content with the search for a guild, so the hall itself is checked here.
    Need(OpenView<ViewGuild>(), "a guild");
  }
  co_return co_await Opened<ViewGuild>();
}

}  // namespace tutorial
