/*
 * Lays a player's own heroes over a catalogue of all playable ones and shows it beside his name,
 * level and power. Open asks the server and then picks one of two forms: the whole catalogue, or
 * just the heroes of a line-up with their power added up. The screen can also be reached through
 * Screens, with an answer that the caller already has. A short line-up stands as figures, a longer
 * one as icons.
 */
#include "features/profile/player_details.h"

#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "features/heroes/models/hero_presenter.h"
#include "features/home/screens.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using namespace data::ERId;

COMPONENT(features::WidgetLineUpMember, engine::Component)
VIEW(features::ViewPlayerDetailsInfo, ui::View, "View/Profile/ViewPlayerDetailsInfo")

[[maybe_unused]] static const bool detailsProvided =
    Screens::Provide<screen::PlayerDetails>([](const screen::PlayerDetails& asked) {
      auto& view = ui::ViewManager::Show<ViewPlayerDetailsInfo>();
      view.SetInfo(*asked.player, asked.id);
      return &view;
    });

// Each playable hero enters with starting values from the table, and the server's values then
// replace those of the owned ones.
std::vector<state::PlayerHeroData> HeroCatalogue(const HeroBases& owned) {
  std::vector<state::PlayerHeroData> heroes;
  for (const auto& [id, row] : data::HeroesCsvData::Data)
    if (row.IsForPlayer)
      heroes.push_back(
          {.Id = id, .Level = 1, .Break = 1, .Star = row.DefaultStar, .Name = Loc::Str(row.NameKey), .Rank = row.Rank});
  for (const auto& hero : owned) {
    // A null entry, or a hero who is not in the catalogue, ends up as end() and is skipped.
    const auto entry = hero ? std::ranges::find(heroes, +hero->id, &state::PlayerHeroData::Id) : heroes.end();
    if (entry == heroes.end()) continue;
    entry->Level = hero->lv;
    entry->Break = hero->brk;
    entry->Star = hero->evl;
    entry->BattlePower = hero->battlePower;
    entry->Has = true;
  }
  // Sorted only now, because the order may depend on the values just filled in.
  std::sort(heroes.begin(), heroes.end(),
            [](const auto& a, const auto& b) { return state::PlayerHeroListData{a} < state::PlayerHeroListData{b}; });
  return heroes;
}

void WidgetLineUpMember::SetInfo(const state::wire::HeroBase& hero, std::int64_t player) {
  icon->SetInfo(hero, player);
  figure->Present(hero.id);
  // The icon hides itself for a hero unknown to the tables. Its own state is read after its
  // SetInfo, so that the figure disappears along with it.
  Show(icon->GetObject().ActiveSelf());
}

engine::Routine<> ViewPlayerDetailsInfo::Open(std::int64_t playerId, std::optional<std::vector<int>> onBattle) {
  const auto answer = co_await state::Ask<state::wire::PlayerAllHeroesInfo>({.playerId = playerId});
  if (!answer) co_return;
  auto& view = ui::ViewManager::Show<ViewPlayerDetailsInfo>();
  // This tests whether a line-up was given, not whether it has heroes: an empty one still takes
  // the first branch.
  if (onBattle)
    view.SetInfo(*answer, *onBattle, playerId);
  else
    view.SetInfo(*answer, playerId);
}

void ViewPlayerDetailsInfo::SetInfo(const Response& data, std::int64_t playerId) {
  const auto heroes = HeroCatalogue(data.heroes);
  labelBattlePowerTitle->text = Loc::Str(LOC_PAN_HOME_PLAYER_INFO_TOTAL_BP);
  labelBattlePower->text = std::to_string(data.playerBattlePower);
  // Owned heroes out of all in the catalogue, such as 12/40.
  labelCurrentNum->text = fmt::format("{}/{}", data.heroes.size(), heroes.size());
  ShowPlayer(data);
  ShowIcons(heroes, playerId);
}

void ViewPlayerDetailsInfo::SetInfo(const Response& data, const std::vector<int>& onBattleHeroId,
                                    std::int64_t playerId) {
  auto heroes = HeroCatalogue(data.heroes);
  // The line-up keeps the catalogue's order, not that of the ids, and an id given twice still
  // yields one hero.
  std::erase_if(heroes, [&](const auto& hero) { return std::ranges::count(onBattleHeroId, hero.Id) == 0; });
  std::int64_t power = 0;
  // The power is that of the line-up alone: heroes with 300 and 200 show 500, whatever the
  // player's total is.
  for (const auto& hero : heroes) power += hero.BattlePower;
  labelTitleNormal->SetActive(false);
  labelTitleOnBattle->SetActive(true);
  getedHeroes->SetActive(false);
  labelBattlePowerTitle->text = Loc::Str(LOC_PAN_GUILD_BATTLE_MENBER_DETAIL_BATTLE_FIGHT_TITLE);
  labelBattlePower->text = std::to_string(power);
  ShowPlayer(data);
  // Five heroes still stand in a row, while six go to the icon grid, which is therefore hidden
  // only after this line.
  if (heroes.size() > WidgetLineUpMember::MostInARow) return ShowIcons(heroes, playerId);
  heroIconGrid->Show(false);
  lineUp->Fill<WidgetLineUpMember>(heroes, [&](WidgetLineUpMember& member, const state::PlayerHeroData& hero) {
    // The order matters: this call sets the figure and fills the icon as if the hero were owned,
    // and the next one corrects the icon.
    member.SetInfo({.id = hero.Id, .lv = hero.Level, .evl = hero.Star, .brk = hero.Break}, playerId);
    member.icon->SetInfo(hero, playerId);  // which also knows whether he is owned
  });
}

void ViewPlayerDetailsInfo::ShowIcons(const std::vector<state::PlayerHeroData>& heroes, std::int64_t playerId) {
  heroIconGrid->Fill<WidgetArenaHeroInfo>(heroes, [&](auto& icon, const auto& hero) { icon.SetInfo(hero, playerId); });
}

void ViewPlayerDetailsInfo::ShowPlayer(const Response& data) {
  head->SetInfo(data.playerHead, data.playerFrame);
  labelName->text = data.playerName;
  labelLevel->text = PlayerLevelText(data.playerLevel);
  labelVip->text = Loc::Str(LOC_VIP_LEVEL, +data.playerVipLevel);
}

}  // namespace features
