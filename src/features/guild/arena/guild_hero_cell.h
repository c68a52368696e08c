// One hero in the lists of the guild's screens. It only draws and reports taps; its owner orders the list.
//
// Widget/GuildArena/HeroSlot (88 x 88) is the portrait alone, on a socket that stays visible when `ALL` is hidden.
// Widget/GuildArena/HeroCell (112 x 148) adds the fight power and the marks of a list to choose from.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "state/heroes/player_hero_data.h"
#include "state/wire.h"

namespace features {

class WidgetGuildChooseHero : public engine::Component {
 public:
  // Runs on a tap. The owner decides whether the hero is selected, and must call UpdateSelectState(), also if he
  // refuses.
  using ClickCallback = engine::Callback<WidgetGuildChooseHero&, bool /*selected*/, int /*heroId*/>;

  bool FIELD(showDetailView, false);  // a tap on a list's cell opens the hero's sheet instead of choosing him
  PART(engine::Object, ALL);          // everything but the empty socket
  PART(engine::Sprite, spriteHeroIcon, spriteHeroIconColor, spriteRank, spriteStar);
  OPTIONAL_PART(engine::Label, labelLevel, labelCharacterName, labelBattlePower);
  OPTIONAL_PART(engine::Label, labelIsOn, labelIsOff, labelLevelLimitTip);
  OPTIONAL_PART(engine::Sprite, spriteCheck, spriteCheckBG, spriteTroop);
  OPTIONAL_PART(engine::Button, buttonClick);
  OPTIONAL_PART(engine::Object, have, noHave, choosed);

  int HeroId() const { return mHeroId; }  // 0: the socket is empty

  // A hero whom the tables don't know leaves the socket empty.
  void SetInfo(int heroId, int heroLv, int heroBrk, int heroEvl);
  void SetInfo(int heroId, int heroLv, int heroBrk, int heroEvl, int battlePower);
  void SetInfo(int64_t playerId, const state::wire::GuildTeamPlayerHero& hero);  // a tap opens his sheet
  void SetInfo(int64_t playerId, const state::PlayerHeroData& data, ClickCallback eventClick = {});
  void SetEmpty();

  void EnableViewDetail(int64_t playerId);
  void UpdateSelectState(const state::PlayerHeroData& data);
  void ShowChosen(bool chosen);

  void OnTapClick();
  engine::Routine<> TryShowDetailView();

 private:
  int64_t mPlayerId = 0;
  int mHeroId = 0;
  bool mSelected = false, mHasHero = false, mHasCanSelect = false;
  ClickCallback mClickCallback;
};

}  // namespace features
