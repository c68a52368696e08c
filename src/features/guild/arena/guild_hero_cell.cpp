/*
 * Draws one hero into a cell and turns taps into either a choice or a look at his sheet. The
 * SetInfo() overloads build on each other: the shortest draws the portrait, and the others add the
 * fight power, the tap's meaning and the marks of a list. mHeroId ties drawing and tapping
 * together, since 0 makes both tap handlers do nothing. A choice is reported through the callback,
 * and UpdateSelectState() then brings the cell in line with the owner's data.
 */
#include "features/guild/arena/guild_hero_cell.h"

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "features/profile/hero_lookup.h"
#include "proto/guild_team.sproto.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

COMPONENT(features::WidgetGuildChooseHero, engine::Component)

namespace features {

using data::Loc;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

void WidgetGuildChooseHero::SetEmpty() {
  mHeroId = 0;
  ALL->SetActive(false);
}

void WidgetGuildChooseHero::SetInfo(int heroId, int heroLv, int heroBrk, int heroEvl) {
  // The check comes before the lookups below, which all rely on the hero being in the tables.
  if (!data::HeroesCsvData::Data.contains(heroId)) return SetEmpty();
  mHeroId = heroId;
  ALL->SetActive(true);
  if (labelLevel) labelLevel->text = std::to_string(heroLv);
  if (labelCharacterName)
    labelCharacterName->text = Loc::Str(data::CharactersCsvData::NameKey(data::HeroesCsvData::CharacterType(heroId)));
  if (spriteTroop) spriteTroop->name = UIHelper::GetCharacterTypeSmallSpriteIcon(heroId);
  spriteHeroIcon->name = UIHelper::GetHeroIcon(heroId);
  // Out-of-range values are drawn as the nearest allowed one: a break of 12 as 9, and below, 0
  // stars as 1.
  spriteHeroIconColor->name = UIHelper::GetHeroBreakColorSprite(std::clamp(heroBrk, 0, 9));
  spriteRank->name = UIHelper::GetHeroRankSmallIconLeft(heroId);
  spriteStar->name = UIHelper::GetHeroSmallStars(std::clamp(heroEvl, 1, 8));
}

void WidgetGuildChooseHero::SetInfo(int heroId, int heroLv, int heroBrk, int heroEvl, int battlePower) {
  SetInfo(heroId, heroLv, heroBrk, heroEvl);
  if (labelBattlePower) labelBattlePower->text = Loc::Str(LOC_PAN_GUILD_TEAM_FIGHT_POWER_NUM, battlePower);
}

void WidgetGuildChooseHero::SetInfo(int64_t playerId, const state::wire::GuildTeamPlayerHero& hero) {
  SetInfo(hero.id, hero.lv, hero.brk, hero.evl);
  EnableViewDetail(playerId);
}

void WidgetGuildChooseHero::SetInfo(int64_t playerId, const state::PlayerHeroData& data, ClickCallback eventClick) {
  mPlayerId = playerId;
  mClickCallback = std::move(eventClick);
  // OnTapClick() has only the cell to go by, so what it needs from `data` is kept here.
  mHasHero = data.Has;
  mHasCanSelect = data.CanSelectLevelLimit;
  SetInfo(data.Id, data.Level, data.Break, data.Star, data.BattlePower);
  // The label's parent is switched, not the label, so that whatever surrounds the level goes with
  // it.
  if (labelLevel) labelLevel->GetObject().Parent()->SetActive(data.Has);
  if (have) have->SetActive(data.Has);
  if (noHave) noHave->SetActive(!data.Has);
  if (spriteCheckBG) spriteCheckBG->Show(data.Has && data.CanSelectLevelLimit);
  spriteHeroIcon->grey = !data.Has;
  spriteStar->Show(data.Has);
  UpdateSelectState(data);
  if (!buttonClick) return;
  // The sheet is only for a hero the player has. One he lacks gets OnTapClick() even with
  // showDetailView set, and that ignores the tap.
  if (showDetailView && data.Has)
    EnableViewDetail(playerId);
  else
    buttonClick->click.Set(this, &WidgetGuildChooseHero::OnTapClick);
}

void WidgetGuildChooseHero::ShowChosen(bool chosen) {
  if (labelIsOn) labelIsOn->Show(chosen);
  if (spriteCheck) spriteCheck->Show(chosen);
  if (choosed) choosed->SetActive(chosen);
}

void WidgetGuildChooseHero::UpdateSelectState(const state::PlayerHeroData& data) {
  mSelected = data.OnBattle;
  ShowChosen(data.OnBattle);
  // At most one of these two labels shows: neither for a hero on the team, else the first if his
  // level allows the choice and the second if not.
  if (labelIsOff) labelIsOff->Show(!data.OnBattle && data.CanSelectLevelLimit);
  if (labelLevelLimitTip) labelLevelLimitTip->Show(!data.OnBattle && !data.CanSelectLevelLimit);
}

void WidgetGuildChooseHero::EnableViewDetail(int64_t playerId) {
  mPlayerId = playerId;
  if (buttonClick) buttonClick->click.Set(this, &WidgetGuildChooseHero::TryShowDetailView);
}

void WidgetGuildChooseHero::OnTapClick() {
  if (!mHasHero || mHeroId == 0) return;
  if (!mHasCanSelect) return ui::ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_TEAM_HERO_LEVEL_UNDER));
  // Flipped before the owner has agreed. His call of UpdateSelectState() sets it to the true state
  // again; without that, the next tap would report the wrong direction.
  mSelected = !mSelected;
  mClickCallback(*this, mSelected, mHeroId);
}

engine::Routine<> WidgetGuildChooseHero::TryShowDetailView() {
  if (mHeroId != 0) co_await ShowHeroOfPlayer(mPlayerId, mHeroId);
}

}  // namespace features
