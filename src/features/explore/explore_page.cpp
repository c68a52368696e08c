/*
 * Gives the pages of the inn their common behaviour: opening, closing, running one action at a
 * time and checking whether a dig is allowed. Appear and Close both stop the page's routines
 * before they start their own, so opening and closing do not compete. Tweens run through
 * PlayLocked, which keeps input locked until they end.
 */
#include "features/explore/explore_page.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "engine/widgets/input_lock.h"
#include "features/explore/explore_rules.h"
#include "state/shops/explore_treasure.h"
#include "ui/boxes/message_box.h"
#include "ui/ports/hero_port.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::ExplorePage, engine::Component)
COMPONENT(features::ExploreChest, engine::Component)

void ExplorePage::Appear() {
  // A Disappear still running would otherwise hide the page again after it was shown.
  StopRoutines();
  Show(true);
  Run(explore::PlayLocked(widgetPlayTween, openGroup));
}

void ExplorePage::Close() {
  StopRoutines();
  Run(Disappear());
}

engine::Routine<> ExplorePage::Disappear() {
  co_await explore::PlayLocked(widgetPlayTween, closeGroup);
  Show(false);
}

void ExplorePage::RunAlone(engine::AnyRoutine action) {
  // A tap during a running action is dropped, not queued.
  if (!mAction.Running()) mAction = Run(std::move(action));
}

bool ExplorePage::MayDig() {
  // The ticket comes first, so a player who lacks one and has also reached the daily limit hears
  // only of the ticket.
  if (GameData::ItemCount(ITEM_TREASURE_TICKET) < 1) {
    ViewManager::RedMessage(Loc::Str(LOC_TREASURE_TICKET_USEOUT));
    return false;
  }
  if (GameData::ExploreTreasureData.DailyExplore < explore::MAX_DAILY_EXPLORE) return true;
  Tell(Loc::Str(LOC_TREASURE_TIMES_LIMIT, explore::MAX_DAILY_EXPLORE));
  return false;
}

void ExplorePage::Tell(const std::string& text) { ViewManager::ShowMsgBox(text, {}).HideButtonClose(); }

void ExploreChest::SetOpen(bool isOpen) {
  shut->SetActive(!isOpen);
  open->SetActive(isOpen);
}

engine::Routine<> explore::PlayLocked(engine::Ref<engine::PlayTween> player, int group) {
  const engine::InputLock lock;
  player->Play(group);
  // The player may be destroyed during the wait. Its empty reference then ends the routine, and
  // the lock goes with it.
  co_await engine::Until([&] { return !player || !player->Playing(); });
}

engine::Routine<> explore::PresentHero(int hero, int pennants) {
  co_await engine::Await<>(
      [&](engine::Callback<> closed) { ui::HeroPort::instance->ShowNewHero(hero, pennants, std::move(closed)); });
}

void explore::HideWhileOpen(engine::Object* effect, ui::View* view) {
  if (!effect || !view) return;
  effect->SetActive(false);
  // The callback keeps a Ref instead of the raw pointer because the effect may be gone by the time
  // the view closes.
  view->afterClose.Add(engine::Unowned([kept = engine::Ref(effect)] {
    if (kept) kept->SetActive(true);
  }));
}

}  // namespace features
