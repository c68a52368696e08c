/*
 * Fills the panel for one spar and carries out its upgrade and its removal from a slot. SetInfo()
 * stores the page, the spar and the slot index, which the button handlers read later; UpdateInfo()
 * redraws from them and runs again when a level is gained. Both handlers send a request and change
 * the game data in the function they give to Ask(), then have the page show the change. The
 * tutorial's upgrade raises the level without a request.
 */
#include "features/heroes/spar/spar_detail.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/spar/spar_panels.h"
#include "features/heroes/spar/widget_hero_spar.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "state/heroes/fight_power.h"
#include "ui/boxes/message_box.h"
#include "ui/items/icons.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetSparDetailLine, engine::Component)
COMPONENT(features::WidgetSparDetail, ui::WidgetPlayTween)

static void ShowSparPrice(engine::Label& label, int price, std::int64_t held) {
  label.text = std::to_string(price);
  // Holding exactly the price is enough, as in the checks of OnTapUpdate().
  label.colour = held >= price ? ui::UIHelper::WHITE_COLOR : ui::UIHelper::RED_COLOR;
}

engine::Routine<bool> AgreesToRemovePrice(int gems, int text) {
  // A free removal needs no question.
  if (gems == 0) co_return true;
  const bool agreed = co_await engine::Await<>([&](engine::Callback<> yes) {
    ViewManager::Show<ui::MessageBoxConsume>().SetCustomInfo(ITEM_CRYSTAL, gems, Loc::Str(text), yes, {});
  });
  if (!agreed) co_return false;
  // Compared after the player has agreed, with the gems he holds by then.
  if (GameData::Player.Gem >= gems) co_return true;
  ViewManager::ShowMsgBox(Loc::Str(LOC_DRAW_POPUP_NEED_MORE_CRYSTAL), {});
  co_return false;
}

void WidgetSparDetail::SetInfo(WidgetHeroSpar& page, SparPtr spar, int slotIndex) {
  mPage = &page;
  mSpar = std::move(spar);
  mSlotIndex = slotIndex;
  buttonUpdate->click.Set(this, &WidgetSparDetail::OnTapUpdate);
  buttonRemove->click.Set(this, &WidgetSparDetail::OnTapUnload);
  UpdateInfo();
  OpenOverView(*this);
}

void WidgetSparDetail::UpdateInfo() {
  const data::ItemRecord& item = data::ItemCsvData::At(mSpar->ItemId);
  const bool isColor = mSpar->SparType() == HeroSparType::COLOR;
  widgetSparItemInfo->SetInfo(*mSpar, false);
  spriteGlow->colour = ui::UIHelper::GetSparColor(mSpar->SparRarity());
  labelSparName->text = Loc::Str(item.NameKey);
  labelSparDes->text = Loc::Str(item.DesKey);
  labelSparDes->Show(isColor);
  heading->SetActive(!isColor);
  card->SetSize({card->Size().x, isColor ? colorHeight : height});
  labelSparLevel->Show(!isColor);
  // One of levelFull and upgrade shows, or neither for the type COLOR.
  levelFull->SetActive(!isColor && mSpar->IsFullLevel());
  upgrade->SetActive(!isColor && !mSpar->IsFullLevel());
  // Only a spar that sits in a slot can be taken out.
  unload->SetActive(!isColor && mSlotIndex != 0);
  ShowAttributes();
  ShowPrices();
}

void WidgetSparDetail::ShowAttributes() {
  // At the full level nextValue is 0 and means nothing, so the arrow with the next level and the
  // `next` object are left out. A spar at level 3 that can rise shows levels 3 and 4.
  const bool rises = !mSpar->IsFullLevel();
  labelSparLevel->text = Loc::Str(LOC_LEVEL_UNLOCK, mSpar->Level);
  if (rises) labelSparLevel->text += "  →  " + Loc::Str(LOC_LEVEL_UNLOCK, mSpar->Level + 1);
  attributes->Fill<WidgetSparDetailLine>(AttributesOf(*mSpar), [rises](auto& line, const SparAttribute& attribute) {
    line.spriteIcon->name = attribute.icon;
    line.labelTitle->text = attribute.name;
    line.labelCurrentValue->text = std::to_string(attribute.value);
    line.labelNextValue->text = std::to_string(attribute.nextValue);
    line.next->SetActive(rises);
  });
}

void WidgetSparDetail::ShowPrices() {
  ShowSparPrice(*labelUpdateConsumePrice, mSpar->UpGradePrice(), GameData::SparGranuleNum());
  ShowSparPrice(*labelSpecialConsumePrice, mSpar->UpgradeSpecialItemPrice(), GameData::SparColorFourNum());
  ShowSparPrice(*labelRemoveConsumePrice, mSpar->SparRemovePrice(), GameData::Player.Gem);
  specialConsume->SetActive(mSpar->HasUpgradeSpecialItem());
}

void WidgetSparDetail::Celebrate() {
  levelUpTween->Play();
  ui::SFXManager::Instance().Play(SFX_HERO_LEVELUP);
  // The labels hold finished texts, so they must be made again after the level has changed.
  UpdateInfo();
}

engine::Routine<> WidgetSparDetail::OnTapUpdate() {
  using Call = state::wire::SparUpgrade;
  // Both shortages are caught before a request is sent. Dust is tested first, so its message is
  // the one shown if both are short.
  if (GameData::SparGranuleNum() < mSpar->UpGradePrice())
    co_return ViewManager::RedMessage(Loc::Str(LOC_SPAR_DUST_NOT_ENOUGH));
  if (GameData::SparColorFourNum() < mSpar->UpgradeSpecialItemPrice())
    co_return ViewManager::RedMessage(Loc::Str(LOC_SPAR_COLOR_4_NOT_ENOUGH));
  // Captures nothing and gets the wearer as an argument, so applying the response does not touch
  // this panel.
  const auto raise = [](const Call::response& response, const HeroPtr& wearer) {
    GameData::Update(response);
    if (wearer) wearer->UpdateAttributes();
  };
  // Must be read before the response is applied, which can change the total.
  const int oldPower = state::FightPowerHelper::CalculateTotalFightPower();
  // A spar of the backpack has no wearer, and raise() then updates no hero.
  const HeroPtr wearer = mSlotIndex != 0 ? mPage->Hero() : nullptr;
  const auto answer = co_await state::Ask<Call>({.sparId = mSpar->Id}, raise, wearer);
  // Without an answer nothing is celebrated and the panel stays as it was.
  if (!answer) co_return;
  Celebrate();
  mPage->ShowChange(true);
  ShowPowerSince(oldPower);
}

engine::Routine<> WidgetSparDetail::OnTapUnload() {
  using Call = state::wire::SparUnload;
  const HeroPtr hero = mPage->Hero();
  // Hero, spar and slot are fixed before the question, so the request names what the player was
  // asked about, even if the page shows another hero by the time he agrees.
  const Call::request request{.heroId = hero->Id, .sparId = mSpar->Id, .slot = mSlotIndex};
  const bool agreed = co_await AgreesToRemovePrice(mSpar->SparRemovePrice(), LOC_SPAR_DRAG_OFF);
  // A refusal closes the panel, whereas a missing answer further down leaves it open.
  if (!agreed) co_return Close();
  const auto takeOut = [](const Call::response& response, const HeroPtr& hero, int slot) {
    GameData::Update(response);
    hero->RemoveSparId(slot);
  };
  const auto answer = co_await state::Ask<Call>(request, takeOut, hero, int(request.slot));
  if (!answer) co_return;
  mPage->ShowChange(false);
  Close();
}

void WidgetSparDetail::TutorialUpgrade() {
  // Worked out before the level rises, while UpGradePrice() is still the price of this step. With
  // 30 dust and a price of 50 the result is -20, and the counter shows 0.
  const int dustLeft = GameData::SparGranuleNum() - mSpar->UpGradePrice();
  mPage->ContextView()->labelSparDust->Preview(std::max(dustLeft, 0));  // he pays no more than he has
  ++mSpar->Level;
  Celebrate();
  mPage->UpdateInfo();
}

}  // namespace features
