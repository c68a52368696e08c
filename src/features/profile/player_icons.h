// How lists of players show a player and his heroes.
#pragma once
#include <span>

#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "state/game_data.h"
#include "state/heroes/player_hero_data.h"
#include "ui/items/item_slots.h"

namespace features {

using HeroBases = proto::Records<state::wire::HeroBase>;

std::string PlayerLevelText(std::int64_t level);  // "Lv.70"

// The hero who stands for a player: the highest break, then level, then stars, then the first. Null without heroes.
const state::wire::HeroBase* CalcPowerestHero(const HeroBases& heroes);

// Fills a Widget/Player/HeadSlot (92 x 92): the player's head in his frame, with the level and stars of that hero. If
// `head` or `frame` is 0, the first head and the first frame of the table are shown.
void ShowHeadWithHero(ui::WidgetItemInfo& slot, const HeroBases& heroes, int head, int frame);

// A player's head in his frame, and nothing else: Widget/Player/Head, 92 x 92. Unknown ids give plain ones.
class WidgetPlayerHead : public engine::Component {
 public:
  PART(engine::Sprite, spriteHead, spriteFrame);
  void SetInfo(int head, int frame);
};

// One hero with level, stars and break colour: Widget/Player/HeroIcon, 92 x 92. When his owner is known (an id above
// 0), a tap fetches the hero in full and opens his sheet. A hero whom the tables do not know hides the icon.
class WidgetArenaHeroInfo : public engine::Component {
 public:
  PART(engine::Label, labelLevel);
  PART(engine::Sprite, spriteHead, spriteColor, spriteStars, spriteRank);
  PART(engine::Button, buttonIcon);
  OPTIONAL_PART(engine::Object, mask);  // darkens a hero who is not owned

  void SetInfo(int level, int hero, int star, int breakLv);
  void SetInfo(const state::wire::HeroBase& data, std::int64_t player);
  void SetInfo(const state::HeroData& data, std::int64_t player);
  void SetInfo(const state::PlayerHeroData& data, std::int64_t player);

  engine::Routine<> TryShowDetailView();

 private:
  void SetOwner(std::int64_t player);

  std::int64_t playerId = 0;
  int heroId = 0;
};

// Fills icons from the first on, and hides those that are left.
void ShowHeroes(std::span<const engine::Ref<WidgetArenaHeroInfo>> icons, const HeroBases& heroes, std::int64_t player);

}  // namespace features
