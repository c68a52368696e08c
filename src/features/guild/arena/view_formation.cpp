#include "features/guild/arena/view_formation.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/texts_guild.h"
#include "features/battle/enter_battle.h"
#include "features/guild/arena/guild_hero_cell.h"
#include "features/guild/arena/view_player_detail.h"
#include "features/guild/main/guild_errors.h"
#include "proto/guild_arena.sproto.h"
#include "state/guild/guild_arena_data.h"
#include "state/heroes/fight_power.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

VIEW(features::ViewGuildArenaFormation, ui::View, "View/GuildArena/ViewGuildArenaFormation")

namespace features {

using data::Loc;
using state::FightPowerHelper;
using state::GameData;
using namespace data::ERId;

void ViewGuildArenaFormation::SetInfo(const guild_arena::Troops& troops) {
  buttonDismiss->click.Set(this, &ViewGuildArenaFormation::OnTapDismiss);
  buttonPosition->click.Set(this, &ViewGuildArenaFormation::OnTapPosition);
  mFightHeroes = guild_arena::EditableTroops(troops);
  for (const auto& troop : mFightHeroes)
    std::erase_if(troop->heroes.Set(), [](const auto& hero) { return !GameData::Hero(hero->id); });
  for (size_t troop = 0; troop < formations.size(); ++troop) {
    const auto& cells = formations[troop]->widgetHeroes;
    for (size_t place = 0; place < cells.size(); ++place)
      cells[place]->buttonClick->click.Set(this, [this, troop, place] { RemoveHero(troop, place); });
  }
  InitMyHeroes();
  ShowTroops();
}

void ViewGuildArenaFormation::InitMyHeroes() {
  std::vector<state::BattlePowerHeroId> heroes;
  for (const auto& hero : GameData::GetHeroes())
    heroes.push_back({.Id = hero->Id, .BattlePower = FightPowerHelper::CalculateHeroFightPower(*hero)});
  std::stable_sort(heroes.begin(), heroes.end());
  gridMyHeroes->Fill<WidgetGuildChooseHero>(heroes, [this](WidgetGuildChooseHero& cell, const auto& entry) {
    const auto hero = GameData::Hero(entry.Id);
    cell.GetObject().name = fmt::format("hero_{}", entry.Id);
    cell.SetInfo(hero->Id, hero->Level, hero->Break, hero->Star, entry.BattlePower);
    cell.buttonClick->click.Set(this, [this, id = entry.Id] { AddToFormation(id); });
  });
}

void ViewGuildArenaFormation::ShowTroops() {
  engine::Object* freePlace = nullptr;
  for (size_t troop = 0; troop < formations.size(); ++troop) {
    FightPowerHelper::Heroes heroes;
    for (const auto& hero : mFightHeroes.at(troop)->heroes) heroes.push_back(GameData::Hero(hero->id));
    formations[troop]->labelPower->text = std::to_string(FightPowerHelper::CalculateTopFiveFightPower(heroes));
    const auto& cells = formations[troop]->widgetHeroes;
    for (size_t i = 0; i < cells.size(); ++i) {
      if (i < heroes.size()) {
        cells[i]->SetInfo(heroes[i]->Id, heroes[i]->Level, heroes[i]->Break, heroes[i]->Star);
        continue;
      }
      cells[i]->SetEmpty();
      if (!freePlace) freePlace = &cells[i]->GetObject();
    }
  }
  availableSlotMark->SetActive(freePlace != nullptr);
  if (freePlace) availableSlotMark->SetParent(freePlace, false);
  for (WidgetGuildChooseHero* cell : gridMyHeroes->Rows<WidgetGuildChooseHero>())
    cell->ShowChosen(IsHeroOn(cell->HeroId()));
}

bool ViewGuildArenaFormation::IsHeroOn(int heroId) const {
  for (const auto& troop : mFightHeroes)
    for (const auto& hero : troop->heroes)
      if (hero->id == heroId) return true;
  return false;
}

void ViewGuildArenaFormation::AddToFormation(int heroId) {
  const auto troop = std::ranges::find_if(
      mFightHeroes, [](const auto& one) { return one->heroes.size() < guild_arena::HeroesOfTroop; });
  if (troop == mFightHeroes.end() || IsHeroOn(heroId)) return;
  (*troop)->heroes.push_back(proto::Make<state::wire::GuildArenaHeroBase>({.id = heroId, .pos = -1}));
  mDirty = true;
  ShowTroops();
}

void ViewGuildArenaFormation::RemoveHero(size_t troop, size_t place) {
  auto& heroes = mFightHeroes.at(troop)->heroes.Set();
  if (place >= heroes.size()) return;
  heroes.erase(heroes.begin() + place);
  mDirty = true;
  ShowTroops();
}

bool ViewGuildArenaFormation::RefuseEmptyTroop() const {
  const bool isEmpty = std::ranges::any_of(mFightHeroes, [](const auto& troop) { return troop->heroes.empty(); });
  if (isEmpty) ui::ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_BATTLE_NO_EMPTY));
  return isEmpty;
}

engine::Routine<bool> ViewGuildArenaFormation::SaveFormation() {
  using Call = state::wire::GuildArenaSetTroop;
  if (!mDirty) co_return true;
  const auto store = [](const Call::response& response) {
    GameData::GetGuildArenaData().UpdatePlayerLineup(response.fightHeroes);
  };
  const auto answer = co_await guild::Ask<Call>({.fightHeroes = mFightHeroes}, store);
  if (answer)
    OnSetFormation.Raise(answer->fightHeroes);
  else
    ++mFailedSaves;
  co_return bool(answer);
}

engine::Routine<> ViewGuildArenaFormation::OnTapDismiss() {
  if (mDirty && RefuseEmptyTroop()) co_return;
  if (co_await SaveFormation()) co_return Close();
  if (mFailedSaves < 2) co_return;
  co_await engine::Until([] { return !ui::SystemMsgBox::IsExist(); });
  if (guild::IsBeingForcedOut()) co_return;
  if (co_await ui::Confirm(Loc::Str(LOC_GUILD_ARENA_LEAVE_UNSAVED))) Close();
}

engine::Routine<> ViewGuildArenaFormation::OnTapPosition() {
  if (RefuseEmptyTroop()) co_return;
  const bool saved = co_await SaveFormation();
  if (saved && !guild::IsBeingForcedOut()) EnterBattle({.LevelId = LEVEL_GUILD_ARENA_DEFENDER});
}

}  // namespace features
