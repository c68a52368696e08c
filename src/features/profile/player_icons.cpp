/*
 * Fills the small pictures of players and heroes: a head in its frame, a hero's icon, and a slot
 * that joins the two. The SetInfo forms of WidgetArenaHeroInfo all go through the one that takes
 * plain numbers, which draws the hero without an owner; the others add the owner afterwards, and
 * that makes the icon react to a tap. The tap leads to ShowHeroOfPlayer, which asks for the hero
 * in full.
 */
#include "features/profile/player_icons.h"

#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "data/tables/PlayerInfo.h"
#include "features/profile/hero_lookup.h"
#include "proto/shared.sproto.h"
#include "state/each.h"
#include "ui/items/icons.h"

namespace features {

namespace wire = state::wire;
namespace UIHelper = ui::UIHelper;

COMPONENT(features::WidgetPlayerHead, engine::Component)
COMPONENT(features::WidgetArenaHeroInfo, engine::Component)

std::string PlayerLevelText(std::int64_t level) {
  return data::Loc::Str(data::ERId::LOC_GUILD_TEAM_PLAYER_LEVEL, level);
}

const wire::HeroBase* CalcPowerestHero(const HeroBases& heroes) {
  // Tuples compare from the left, so break counts before level and level before stars: break 3 at
  // level 10 beats break 2 at level 50.
  const auto standing = [](const wire::HeroBase& hero) { return std::tuple(+hero.brk, +hero.lv, +hero.evl); };
  const wire::HeroBase* best = nullptr;
  // Of equal heroes the first stays. An empty list gives null, and the result points into
  // `heroes`, so it must not outlive them.
  for (const auto& hero : heroes)
    if (hero && (!best || standing(*hero) > standing(*best))) best = hero.get();
  return best;
}

// More than five stars are wider than an icon, and shrink to its width.
static void FitStars(engine::Sprite& row, std::int64_t stars) {
  // Up to five stars the maximum is 5.6 and the scale stays 1; seven stars give 5.6 / 7 = 0.8.
  constexpr float StarsThatFit = 5.6f;
  row.GetObject().SetScale(StarsThatFit / std::max(StarsThatFit, float(stars)));
}

void ShowHeadWithHero(ui::WidgetItemInfo& slot, const HeroBases& heroes, int head, int frame) {
  // One missing value replaces both, so head and frame fall back as a pair.
  if (head == 0 || frame == 0) {
    head = data::ERId::PALYERINFO_1001;
    frame = data::ERId::PALYERINFO_2001;
  }
  // Comes first because, without a valid hero, only the head and the frame are set below.
  slot.Forget();
  if (const wire::HeroBase* hero = CalcPowerestHero(heroes))
    state::SkipIfInvalid("players' heroes", [&] {
      const int troops = data::HeroesCsvData::CharacterType(hero->id);
      slot.SetHeroInfoWithHeadFrame(hero->id, hero->lv, hero->evl, hero->brk, troops, head, frame);
      if (slot.spriteType) FitStars(*slot.spriteType, hero->evl);
    });
  // The head does not depend on the hero, who may be missing or unknown.
  slot.spriteIcon->name = UIHelper::GetPlayerHead(head);
  slot.spriteFrame->name = UIHelper::GetPlayerFrame(frame);
  slot.spriteIcon->Show(true);
  slot.spriteFrame->Show(true);
}

void WidgetPlayerHead::SetInfo(int head, int frame) {
  spriteHead->name = UIHelper::GetPlayerHead(head);
  spriteFrame->name = UIHelper::GetPlayerFrame(frame);
}

void WidgetArenaHeroInfo::SetInfo(int level, int hero, int star, int breakLv) {
  heroId = hero;
  // Needs heroId to be set already. With owner 0 the icon loses the tap handler of the hero it
  // showed before.
  SetOwner(0);
  // Hidden until all names are found: if a lookup fails for an unknown hero, Show(true) is not
  // reached and the icon stays hidden.
  Show(false);
  state::SkipIfInvalid("heroes of a player", [&] {
    spriteHead->name = UIHelper::GetHeroIcon(hero);
    spriteStars->name = UIHelper::GetHeroSmallStars(star);
    spriteColor->name = UIHelper::GetHeroBreakColorSprite(breakLv);
    spriteRank->name = UIHelper::GetHeroRankSmallIconLeft(hero);
    Show(true);
  });
  FitStars(*spriteStars, star);
  labelLevel->text = std::to_string(level);
  labelLevel->Show(true);
  if (mask) mask->SetActive(false);
}

void WidgetArenaHeroInfo::SetInfo(const wire::HeroBase& data, std::int64_t player) {
  SetInfo(data.lv, data.id, data.evl, data.brk);
  // Must follow the other SetInfo, which resets the owner to 0.
  SetOwner(player);
}

void WidgetArenaHeroInfo::SetInfo(const state::HeroData& data, std::int64_t player) {
  SetInfo(data.Level, data.Id, data.Star, data.Break);
  SetOwner(player);
}

void WidgetArenaHeroInfo::SetInfo(const state::PlayerHeroData& data, std::int64_t player) {
  SetInfo(data.Level, data.Id, data.Star, data.Break);
  // A hero who is not owned gets owner 0, hence no tap, and swaps his level for the mask. This
  // overrides what the call above has set.
  SetOwner(data.Has ? player : 0);
  labelLevel->Show(data.Has);
  if (mask) mask->SetActive(!data.Has);
}

void WidgetArenaHeroInfo::SetOwner(std::int64_t player) {
  playerId = player;
  if (playerId > 0 && heroId > 0)
    buttonIcon->click.Set(this, &WidgetArenaHeroInfo::TryShowDetailView);
  else
    buttonIcon->click.Clear();
}

// The ids are read at the tap and passed by value, so reusing the icon does not change a request
// that is under way.
engine::Routine<> WidgetArenaHeroInfo::TryShowDetailView() { return ShowHeroOfPlayer(playerId, heroId); }

// Icon i shows hero i. With three icons and two heroes the third icon is hidden, as is one whose
// hero is null; heroes beyond the last icon are left out.
void ShowHeroes(std::span<const engine::Ref<WidgetArenaHeroInfo>> icons, const HeroBases& heroes, std::int64_t player) {
  for (size_t i = 0; i < icons.size(); ++i) {
    if (i < heroes.size() && heroes[i])
      icons[i]->SetInfo(*heroes[i], player);
    else
      icons[i]->Show(false);
  }
}

}  // namespace features
