// The tutorials of the spar page: the first spars, the lower slots, and the emblem between them.
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/heroes/emblem/emblem_upgrade.h"
#include "features/heroes/emblem/view_refining_result.h"
#include "features/heroes/spar/spar_detail.h"
#include "features/heroes/spar/widget_hero_spar.h"
#include "proto/heroes.sproto.h"
#include "tutorial/hero/tutorial_hero.h"

namespace tutorial {

using state::GameData;
using namespace data::ERId;

namespace wire = state::wire;

class TutorialUnlockHeroSpar : public TutorialHero {
  static constexpr int DragItemId = 1, UpgradeItemId = 2, Slot = 1;
  static constexpr Vec2 Box{200, 80};

  Routine<> Walk() override {
    hero = FirstHero();
    const auto bag = GameData::SparDatasBackpack();
    Need(bag.contains(DragItemId) && bag.contains(UpgradeItemId), "the first two spars in the backpack");
    Need(hero->GetSparIdBySlot(Slot) == 0, "an empty first slot");
    Need(features::spar::Fits(bag.at(DragItemId)->SparType(), features::spar::SlotType(Slot)), "a spar that fits");
    Need(bag.at(UpgradeItemId)->Level == 1, "a spar of the first level");
    co_await OpenHero(TUTORIAL_DIALOG_SPAR_UNLOCK_1);
    co_await Tap(*screen->buttonSpar, Box, ArrowDir::LeftDown);
    mPage = screen->spar;
    Pin(DragItemId, UpgradeItemId);
    screen->buttonSpar->Check();
    screen->TutorialTapSpar({});
    co_await Say(TUTORIAL_DIALOG_SPAR_UNLOCK_2);
    co_await SetSpar();
    co_await Say(TUTORIAL_DIALOG_SPAR_UNLOCK_3);
    co_await RaiseSpar();
    co_await Say(TUTORIAL_DIALOG_SPAR_UNLOCK_4);
    const wire::SparEmbed::request embed{.heroId = hero->Id, .sparId = DragItemId, .slot = Slot};
    const wire::SparUpgrade::request upgrade{.sparId = UpgradeItemId};
    co_await Report({.sparEmbedReq = proto::Make(embed), .sparUpgradeReq = proto::Make(upgrade)});
    if (screen) screen->UpdateInfo();
  }

  void Pin(int first, int second) {
    mPage->widgetSparBackPack->TopSparId = first;
    mPage->widgetSparBackPack->SecondSparId = second;
  }

  // The player carries the overlay's box, and the spar follows it. Dropped elsewhere, it goes back for another try.
  Routine<> SetSpar() {
    const engine::Ref<features::WidgetSparItem> item = &mPage->widgetSparBackPack->GetTopItem();
    const engine::Ref<engine::Object> slot = &mPage->GetRefiningSlot(Slot).GetObject();
    const Spot from = *item, to = *slot;
    const auto showHint = [this, from, to] { overlay->ShowHandDrag(from, to, 1.5f); };
    const auto start = [this, item] {
      mCarried = item->Get<engine::Widget>();
      item->EventClone();
      item->EventDragDropStart();
      overlay->HideHandDrag();
    };
    const auto release = [this, item, slot, showHint](engine::Object* surface) {
      mCarried = {};
      if (!item->EventDragDropRelease(surface == overlay->targetDragDrop.Get() ? slot.Get() : nullptr)) showHint();
    };
    Pin(UpgradeItemId, 0);  // takes effect when the drop redraws the backpack
    overlay->ShowFixPad(data::Loc::Str(LOC_DIALOG_SPAR));
    showHint();
    overlay->RegisterDragDropItem(from, {100, 100}, to, {100, 100}, {}, {this, start},
                                  {item.Get(), &features::WidgetSparItem::EventDragDropEnd}, {this, release});
    while (hero->GetSparIdBySlot(Slot) == 0) {
      Need(bool(item), "the spar page");
      if (mCarried) mCarried->shift = overlay->tutorialCatcher->Get<engine::Widget>()->shift;
      co_await engine::Frames(1);
    }
    NoteLocalChange();
    overlay->HideFixPad();
    overlay->UnRegisterDragDropItem();
  }

  Routine<> RaiseSpar() {
    const engine::Ref<features::WidgetSparItem> item = &mPage->widgetSparBackPack->GetTopItem();
    co_await Tap(*item, Box, ArrowDir::LeftDown);
    Pin(0, 0);
    item->TutorialClick();
    co_await Rest();
    co_await Tap(*mPage->widgetSparDetail->buttonUpdate, Box, ArrowDir::LeftDown);
    mPage->widgetSparDetail->TutorialUpgrade();
  }

  engine::Ref<features::WidgetHeroSpar> mPage;
  engine::Ref<engine::Widget> mCarried;
};
TUTORIAL(TutorialUnlockHeroSpar, TUTORIAL_UNLOCK_HERO_SPAR)

class TutorialUnlockHeroSparSlot : public TutorialScript {
  Routine<> Walk() override {
    co_await Say(TUTORIAL_DIALOG_SPAR_OPEN_1);
    co_await Report();
    End();
    Hud().Run(Hud().DelayShowTutorial());
  }
};
TUTORIAL(TutorialUnlockHeroSparSlot, TUTORIAL_UNLOCK_HERO_SPAR_SLOT)

class TutorialUnlockHeroEmblem : public TutorialHero {
  Routine<> Walk() override {
    constexpr Vec2 Box{200, 80};
    hero = FirstHero();
    Need(hero->BadgeLevel == 0, "an emblem that has not been refined");
    co_await OpenHero(TUTORIAL_DIALOG_EMBLEM_1, 0, Page::Spar);
    const engine::Ref<features::WidgetHeroSpar> page = screen->spar;
    co_await Tap(*page->buttonEmblemRefining, Box, ArrowDir::LeftDown);
    page->OnTapEmblemRefining();
    page->widgetSparEmblemUpgrade->buttonGotoShop->Show(false);  // this refining costs no stones
    page->widgetSparEmblemUpgrade->buttonRefining->Show(true);
    co_await Say(TUTORIAL_DIALOG_EMBLEM_2);
    co_await Tap(*page->widgetSparEmblemUpgrade->buttonRefining, Box, ArrowDir::LeftDown);
    NoteLocalChange();
    page->widgetSparEmblemUpgrade->TutorialRefining();
    co_await Opened<features::ViewEmblemRefiningResult>();
    co_await Say(TUTORIAL_DIALOG_EMBLEM_3);
    const wire::BadgeUpgrade::request refine{
        .heroId = hero->Id, .currentBadgeLevel = 0, .isUsingApocalypse = false, .isUsingBlessing = false};
    co_await Report({.badgeUpgradeReq = proto::Make(refine)});
  }
};
TUTORIAL(TutorialUnlockHeroEmblem, TUTORIAL_UNLOCK_HERO_EMBLEM)

}  // namespace tutorial
