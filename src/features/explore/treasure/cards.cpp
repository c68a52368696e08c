/*
 * Fills and animates the cards of a treasure and the banners for a lucky find. A card is set up by
 * SetInfo() as an item, a hero face down or nothing; Flip() later turns a hero over, changing its
 * parts while it is turned away. Cards can be filled again, so SetInfo() resets what Flip() and
 * the effects have changed. Banners show themselves, play one group of tweens and then stay or
 * vanish, depending on the price.
 */
#include "features/explore/treasure/cards.h"

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "engine/widgets/input_lock.h"
#include "ui/items/icons.h"
#include "ui/sound/sfx_manager.h"

namespace features {

using data::HeroesCsvData;
using data::Loc;
using namespace data::ERId;

COMPONENT(features::WidgetExploreHeroInfo, engine::Component)
COMPONENT(features::WidgetExploreTreasureUnit, engine::Component)
COMPONENT(features::WidgetExploreTreasureSuccess, engine::Component, (), (SetSpriteSuccess))

std::string explore::TroopNameOf(int hero) {
  // Goes from the hero to his character type and from there to the name, so heroes of one type
  // share it.
  return Loc::Str(data::CharactersCsvData::NameKey(HeroesCsvData::CharacterType(hero)));
}

// Serves both sides of the card: each part is tested first, and what a template lacks is skipped.
void WidgetExploreHeroInfo::SetInfo(int hero) {
  if (spriteHeroIcon) spriteHeroIcon->name = ui::UIHelper::GetHeroBustIcon(hero);
  if (spriteCharacterIcon) spriteCharacterIcon->name = ui::UIHelper::GetCharacterTypeSpriteIcon(hero);
  if (spriteStar) spriteStar->name = ui::UIHelper::GetHeroStars(HeroesCsvData::DefaultStar(hero));
  if (spriteHeroRank) spriteHeroRank->name = ui::UIHelper::GetHeroRankSmallIconLeft(hero);
  if (labelHeroName) labelHeroName->text = Loc::Str(HeroesCsvData::NameKey(hero));
  if (labelCharacterDes) labelCharacterDes->text = fmt::format("（{}）", explore::TroopNameOf(hero));
}

void WidgetExploreTreasureUnit::SetInfo(const explore::Piece& piece, int treasureLevel, bool isNet) {
  // An item takes precedence: a piece with both ids set counts as an item.
  const bool isItem = piece.item != 0, isHero = !isItem && piece.hero != 0;
  Show(isItem || isHero);
  // A Take tween still running from the card's previous use would otherwise go on moving the new
  // content.
  engine::StopTweens(GetObject(), Take);
  // Remembered for PlayParticleHeroCard(), which stays quiet for items and for treasures that are
  // merely entered again.
  mIsNewHero = isHero && isNet;
  spriteBg->name = isHero ? "ui_Card_Hero_Back" : "ui_Card_Others";
  spriteHeroFlash->Show(isHero);
  playTweenNewHero->Show(mIsNewHero);
  particleHeroCard->Show(false);
  widgetItemInfo->Show(isItem);
  widgetExploreHeroInfo->Show(isHero);
  widgetExploreNewHeroInfo->Show(false);
  labelName->Show(isItem);
  if (isHero) widgetExploreHeroInfo->SetInfo(piece.hero);
  if (isItem) {
    widgetItemInfo->SetItemInfo(piece.item, piece.count);
    labelName->text = Loc::Str(data::ItemCsvData::NameKey(piece.item));
  }
  // A hero gets an empty mark, which also clears the corner left by an earlier item.
  ShowCorner(isItem ? explore::MarkOf(piece.item, treasureLevel) : explore::CornerMark{});
}

void WidgetExploreTreasureUnit::ShowCorner(explore::CornerMark mark) {
  // Rare decides the colour even if the item is doubled as well. With both, the two words are
  // joined, rare first, and the corner widens from 96 to 140.
  spriteItemCorner->Show(mark.doubled || mark.rare);
  spriteItemCorner->name = mark.rare ? "ui_CuttingAngle_purple" : "ui_CuttingAngle_red";
  LabelCorner->text = mark.rare ? Loc::Str(LOC_KNIGHT_INN_RARE) : "";
  if (mark.doubled) LabelCorner->text += Loc::Str(LOC_KNIGHT_INN_DOUBLE);
  spriteItemCorner->SetWidth(mark.doubled && mark.rare ? 140 : 96);
  // White is set explicitly, since the card may have shown a doubled count before.
  widgetItemInfo->labelNum->colour = mark.doubled ? ui::UIHelper::GREEN_COLOR : ui::UIHelper::WHITE_COLOR;
}

void WidgetExploreTreasureUnit::PlayParticleHeroCard() {
  // Relies on SetInfo() having run for the present piece.
  if (!mIsNewHero) return;
  playTweenNewHero->Play();
  particleHeroCard->Show(true);
  particleHeroCard->Play();
}

engine::Routine<> WidgetExploreTreasureUnit::Flip(int hero) {
  const engine::InputLock lock;
  // The card turns in two halves. Everything up to the second one happens while it is turned away,
  // so the player does not see the parts being exchanged.
  co_await explore::PlayLocked(playTween01, TurnAway);
  ui::SFXManager::Instance().Play(SFX_CARD_HERO_APPEAR);
  spriteBg->name = "ui_Card_Hero_Front";
  spriteHeroFlash->Show(true);
  ShowCorner({});
  labelName->Show(false);
  widgetItemInfo->Show(false);
  widgetExploreHeroInfo->Show(false);
  widgetExploreNewHeroInfo->Show(true);
  widgetExploreNewHeroInfo->SetInfo(hero);
  co_await explore::PlayLocked(playTween01, TurnUp);
  particleQuestStar->Play();
  co_await engine::Seconds(0.6f);
  particleQuestStar->Stop();
  // Ends the glow that PlayParticleHeroCard() may have started while the hero was face down.
  particleHeroCard->Stop();
}

engine::Routine<> WidgetExploreTreasureSuccess::Play(int group, int price) {
  // Needed on each run, because a banner without a price was hidden at the end of its last one.
  Show(true);
  if (labelPrice) labelPrice->text = std::to_string(price);
  co_await explore::PlayLocked(fxPlayTweenSuccess, group);
  Show(price != 0);
}

void WidgetExploreTreasureSuccess::SetSpriteSuccess(int level) {
  // Templates without these sprites and levels outside 1 to 3 leave the banner as it is. Level 2
  // gives "TXT_Success2"; 1 and 2 share a colour, 3 has its own.
  if (!spriteBg || !spriteSuccess || level < 1 || level > 3) return;
  spriteSuccess->name = fmt::format("TXT_Success{}", level);
  spriteBg->colour = ui::UIHelper::ColorFromHex(level == 3 ? "#FF762CFF" : "#71FF3AFF");
}

}  // namespace features
