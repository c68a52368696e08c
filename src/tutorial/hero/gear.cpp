// The tutorials of the equipment page and of the skill tree. Each first reveals its button on the HUD.
#include "app/services/analytics.h"
#include "data/tables/EquipmentUpgrade.h"
#include "data/tables/Item.h"
#include "features/heroes/equipment/view_success_result.h"
#include "features/heroes/equipment/widget_hero_equipment.h"
#include "proto/heroes.sproto.h"
#include "tutorial/hero/tutorial_hero.h"

namespace tutorial {

using app::AnalyticsMgr;
using app::AnalyticsMissionType;
using features::equipment::Pieces;
using namespace data::ERId;

namespace wire = state::wire;

static std::shared_ptr<wire::Item> PriceItem(int id, int count) {
  return proto::Make<wire::Item>({.id = id, .count = count});
}

// Upgrades and evolves on the client: the page's delegates build the responses here, and the
// requests gather in mKept for one report at the end.
class TutorialHeroEquipment : public TutorialHero {
  Routine<> Walk() override {
    AnalyticsMgr::MissionBegin(AnalyticsMissionType::Equiprank);
    hero = FirstHero();
    // Checked before the button is revealed, because the walk cannot go on without an upgrade to
    // make.
    Need(hero->HasUpgradableEquipments(), "gold and room for an upgrade");
    co_await RevealButton(Hud().buttonEquipment);
    overlay->ShowDialog(TUTORIAL_DIALOG_EQUIPMENT_UPGRADE_1);
    co_await Tap(*Hud().buttonEquipment, {120, 120}, ArrowDir::Down);
    Hud().OnTapEquipmentWithHero(hero);
    screen = co_await Opened<features::ViewHeroInfo>();
    mPage = screen->equipment;
    co_await UpgradeAll();
    co_await EvolveAll();
    co_await Say(TUTORIAL_DIALOG_EQUIPMENT_EVOLVE_2);
    co_await CloseView(screen);
    // When nothing was evolved, equipmentEvolve is unset and the report carries the upgrade alone.
    co_await Report(mKept);
    AnalyticsMgr::MissionCompleted(AnalyticsMissionType::Equiprank);
    Hud().Run(Hud().ShowHandDelay());
  }

  Routine<> UpgradeAll() {
    overlay->ShowArrow(*mPage->buttonUpgradeAll, ArrowDir::Down);
    co_await Say(TUTORIAL_DIALOG_EQUIPMENT_UPGRADE_4);
    overlay->HideArrow();
    co_await Tap(*mPage->buttonUpgradeAll, {180, 40});
    // The delegate is in place only for the next call, so the page has to use it before
    // OnTapUpgradeAll returns. It is bound to this script and must not stay behind on the page.
    mPage->UpgradeDelegate = std::bind_front(&TutorialHeroEquipment::DoUpgrade, this);
    mPage->OnTapUpgradeAll();
    mPage->UpgradeDelegate = {};
    co_await DismissResult();
  }

  // Pieces and levels run in parallel, and levels holds the steps to gain, not the level to reach.
  // A piece at level 3 with 2 steps reaches 5 and pays the costs of levels 3 and 4.
  void DoUpgrade(const wire::EquipmentUpgrade::request& request, const Pieces& pieces, const std::vector<int>& levels) {
    wire::EquipmentUpgrade::response response;
    int gold = 0;
    for (size_t i = 0; i < pieces.size(); ++i) {
      const int reached = pieces[i]->Level + levels[i];
      for (int level = pieces[i]->Level; level < reached; ++level)
        gold += data::EquipmentUpgradeCsvData::EquipmentUpgradeCost(level);
      response.equipmentLevels.Set().push_back(reached);
    }
    // The gold of the whole request goes into a single entry.
    response.consumeItems.Set().push_back(PriceItem(ITEM_GOLD, gold));
    mKept.equipmentUpgrade = proto::Make(request);
    NoteLocalChange();
    mPage->OnUpgradeComplete(response);
  }

  // The page has the button only for a piece that can be refined. Else the player is shown its place.
  Routine<> EvolveAll() {
    // Read before the guide speaks; without the button the arrow still points at its place, but no
    // tap is asked for.
    const bool offered = mPage->buttonEvovleAll->GetObject().Active();
    overlay->ShowDialog(TUTORIAL_DIALOG_EQUIPMENT_EVOLVE_1);
    co_await overlay->LineStarts(1);
    overlay->ShowArrow(*mPage->buttonEvovleAll, ArrowDir::Down);
    co_await overlay->DialogCloses();
    overlay->HideArrow();
    if (!offered) co_return;
    co_await Tap(*mPage->buttonEvovleAll, {180, 40});
    mPage->EvolveDelegate = std::bind_front(&TutorialHeroEquipment::DoEvolve, this);
    mPage->OnTapEvolveAll();
    mPage->EvolveDelegate = {};
    // DoEvolve keeps no request when it gets no pieces, and then there is no result screen to
    // dismiss.
    if (mKept.equipmentEvolve) co_await DismissResult();
  }

  void DoEvolve(const wire::EquipmentEvolve::request& request, const Pieces& pieces) {
    if (pieces.empty()) return;  // he lacks the stones or the gold
    wire::EquipmentEvolve::response response;
    // Each piece rises by one stage and adds two price entries, gold and then material: three
    // pieces give three levels and six entries.
    for (const auto& piece : pieces) {
      // The call of value() needs a price to exist, so only pieces that can still evolve may come
      // here.
      const auto price = state::EquipmentHelper::GetEvolveInfo(*piece).value();
      response.evolveLevels.Set().push_back(piece->Evolve + 1);
      response.consumeItems.Set().push_back(PriceItem(ITEM_GOLD, price.gold));
      response.consumeItems.Set().push_back(PriceItem(price.material.Id, price.material.Count));
    }
    mKept.equipmentEvolve = proto::Make(request);
    mPage->OnEvolveComplete(response);
  }

  Routine<> DismissResult() {
    const auto result = co_await Opened<features::ViewEquipmentEvolveOrUpgradeSuccessResult>();
    co_await engine::Seconds(1);
    co_await Dismiss(result);
  }

  engine::Ref<features::WidgetHeroEquipment> mPage;
  // Filled by DoUpgrade and DoEvolve. It has to last until the report, since the server learns of
  // both steps from it.
  Completion::request mKept;
};
TUTORIAL(TutorialHeroEquipment, TUTORIAL_LEARN_EQUIPMENT_UP)

class TutorialUnlockSkillTree : public TutorialScript {
  Routine<> Walk() override {
    co_await RevealButton(Hud().buttonCharacterSkillTree);
    // Not awaited here, so the words stay up while the player looks for the button. Their closing
    // is awaited only after the skill page has been asked for, and before the next dialogue.
    overlay->ShowDialog(TUTORIAL_DIALOG_SOLDIERS_TECHNOLOGV_1);
    co_await Tap(*Hud().buttonCharacterSkillTree, {120, 120}, ArrowDir::Down);
    Hud().OnTapCharacterSkill();
    co_await overlay->DialogCloses();
    co_await Say(TUTORIAL_DIALOG_SOLDIERS_TECHNOLOGV_2);
    co_await Report();
  }
};
TUTORIAL(TutorialUnlockSkillTree, TUTORIAL_UNLOCK_SKILLTREE)

}  // namespace tutorial
