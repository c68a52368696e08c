/*
 * Lets the player pick an heir for a hero's emblem level and carries the transfer out. SetInfo()
 * draws the giver, the price and the possible heirs, and picks the first of them; each toggle then
 * changes the choice through Choose(). A tap on the confirm button checks the rules, asks if a
 * level would be lost, sends the request and plays the effect before the view closes.
 * ApplyTransfer() brings the local heroes and items into line with the response.
 */
#include "features/heroes/emblem/view_emblem_inheritance.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/widgets/input_lock.h"
#include "features/heroes/equipment/equipment_panels.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/spar/spar_panels.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using state::wire::BadgeTransfer;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetSelectHeroIcon2, features::WidgetHeroInfo)
COMPONENT(features::WidgetEmblemBearer, engine::Component)
VIEW(features::ViewEmblemInheritance, ui::View, "View/Emblem/ViewEmblemInheritance")

static void ApplyTransfer(const BadgeTransfer::response& response, const HeroPtr& source, const HeroPtr& target) {
  // The heir has to be raised before the giver is reset, as the level is read from the giver. The
  // other way round both would end at 0.
  target->UpdateBadgeLevel(source->BadgeLevel, true);
  source->UpdateBadgeLevel(0, true);
  GameData::UpdateRemoveItems(response.consumeItems);
  for (const auto& item : response.consumeItems)
    if (item->id == ITEM_CRYSTAL)
      app::AnalyticsMgr::ItemPurchase(app::GemDealEventType::Consume_EmblemInheritance, 1, double(item->count));
}

void WidgetSelectHeroIcon2::UpdateInfo() {
  WidgetHeroInfo::UpdateInfo();
  labelBadgeLevel->text = std::to_string(mHeroData->BadgeLevel);
}

// Without a hero the level after is still written, so an empty heir's place shows "--" and the
// level on offer.
void WidgetEmblemBearer::SetInfo(const state::HeroData* hero, int levelAfter) {
  spriteHead->name = hero ? ui::UIHelper::GetHeroIcon(hero->Id) : "";
  spriteFrame->name = hero ? ui::UIHelper::GetHeroBreakColorSprite(hero->Break) : "";
  labelName->text = hero ? hero->Name() : "";
  labelBefore->text = hero ? std::to_string(hero->BadgeLevel) : "--";
  labelAfter->text = std::to_string(levelAfter);
}

void ViewEmblemInheritance::SetInfo(int heroId) {
  mSource = GameData::Hero(heroId);
  if (!mSource) throw std::runtime_error(fmt::format("the player has no hero {}", heroId));
  giver->SetInfo(mSource.get(), 0);
  emblemShow->SetLevel(mSource->BadgeLevel);
  ShowAmount(*labelPrice, emblem::GemsOfCrestTransfer, GameData::Player.Gem >= emblem::GemsOfCrestTransfer);

  const std::vector<HeroPtr> heirs = emblem::Heirs(*mSource);
  nobody->SetActive(heirs.empty());
  // The choice is made before the list is filled, because each row compares its hero with mTarget
  // to set its toggle.
  Choose(heirs.empty() ? nullptr : heirs.front());
  candidates->Fill<WidgetSelectHeroIcon2>(heirs, [&](WidgetSelectHeroIcon2& icon, const HeroPtr& hero) {
    icon.GetObject().name = fmt::format("heir_{}", hero->Id);
    icon.SetInfo(hero);
    icon.toggle->SetOn(hero == mTarget);
    icon.toggle->changed.Set(this, [this, hero](bool on) {
      // Picking another heir also switches the old toggle off, and that must not choose the old
      // hero again.
      if (!on) return;
      engine::Log::Debug("click hero:{}", hero->Id);
      Choose(hero);
    });
  });
}

void ViewEmblemInheritance::OnStart() {
  btnConfirm->click.Set(this, &ViewEmblemInheritance::OnTapInherit);
  btnHelp->click.Set(this, [this] { scriptRules->SetInfo(); });
}

void ViewEmblemInheritance::Choose(HeroPtr target) {
  mTarget = std::move(target);
  // The level replaces the heir's own and is not added to it: a giver at 5 and an heir at 2 show 5
  // as the level after.
  heir->SetInfo(mTarget.get(), mSource->BadgeLevel);
}

engine::Routine<> ViewEmblemInheritance::OnTapInherit() {
  // A copy, since a toggle can change mTarget while this routine waits. The question, the request
  // and the update then all speak of the same hero.
  const HeroPtr target = mTarget;
  if (const int fault = emblem::TransferFault(*mSource, target.get(), GameData::Player.Gem))
    co_return ViewManager::RedMessage(Loc::Str(fault));
  // An heir at level 0 loses nothing, so there is nothing to confirm.
  if (target->BadgeLevel > 0) {
    const std::string question =
        Loc::Str(LOC_PAN_HERO_SPAR_EMBLEM_INTERITANCE_SURE, target->BadgeLevel, mSource->BadgeLevel);
    if (!co_await ui::Confirm(question)) co_return;
  }
  const auto answer = co_await state::Ask<BadgeTransfer>(
      {.transferHeroId = mSource->Id, .beTransferedHeroId = target->Id}, &ApplyTransfer, mSource, target);
  if (!answer) co_return;

  // Lives until the routine ends, so input stays locked while the emblem flies to the heir and the
  // view closes.
  const engine::InputLock lock;
  scriptSuccessEffect->Show(true);
  scriptSuccessEffect->Play();
  const engine::Vec3 besideHisHead = heir->GetObject().Position() + engine::Vec3(72, 30, 0);
  // The move and the scaling are not awaited and run side by side with the effect. It is the end
  // of the effect that closes the view.
  engine::MoveTo(emblemShow->GetObject(), besideHisHead, 0.5f).Eased(engine::Ease::OutBack);
  engine::ScaleTo(emblemShow->GetObject(), 0.5f, 0.5f);
  co_await Next(scriptSuccessEffect->finished);
  Close();
}

}  // namespace features
