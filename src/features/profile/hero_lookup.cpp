/*
 * Asks the server for one hero of a player, builds him together with the spars from the answer,
 * and shows his sheet. A failed request or an answer without a hero opens nothing.
 */
#include "features/profile/hero_lookup.h"

#include "features/heroes/roster/view_hero_detail.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "state/each.h"
#include "state/heroes/opponent_builder.h"
#include "ui/view_manager.h"

namespace features {

engine::Routine<> ShowHeroOfPlayer(std::int64_t playerId, int heroId) {
  const auto answer = co_await state::Ask<state::wire::PlayerHeroDetailInfo>({.playerId = playerId, .heroId = heroId});
  if (!answer || !answer->hero) co_return;
  std::shared_ptr<state::HeroData> hero;
  state::SkipIfInvalid("heroes of a player",
                       [&] { hero = state::OpponentBuilder({}, answer->spars).Build(*answer->hero); });
  // `hero` is still null if the build was skipped.
  if (hero) ui::ViewManager::Show<ViewHeroDetailInfomation>().SetInfo(*hero, answer->heroBattlePower);
}

}  // namespace features
