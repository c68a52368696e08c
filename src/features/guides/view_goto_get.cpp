/*
 * Fills the popups that show an item with its sources and takes the player to the one he taps. A
 * static opener or the caller picks a guide, its SetInfo() gathers the sources, and Fill() draws
 * them as rows whose taps reach the virtual Go(). From there a source opens in one of two ways:
 * over the screens below, through OpenOver(), or from home after some of them have closed, through
 * Leave() or a direct OpenFromHome(). The equipment guide also writes the shared trackedEquipment.
 */
#include "features/guides/view_goto_get.h"

#include "data/localisation.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "features/battle/enter_battle.h"
#include "features/guides/destinations.h"
#include "features/home/hud/home_hud.h"
#include "features/worldmap/map/view_map.h"
#include "state/levels/corps_battle.h"
#include "ui/items/goto_get.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::ViewGotoGet, ui::View)
VIEW(features::ViewGotoGetEmpty, features::ViewGotoGet, "View/Guides/ViewGotoGetEmpty")
VIEW(features::ViewGotoGetArmyEquipment, features::ViewGotoGet, "View/Guides/ViewGotoGetArmyEquipment")
VIEW(features::ViewGotoGetEmblem, features::ViewGotoGet, "View/Guides/ViewGotoGetEmblem")
VIEW(features::ViewGotoGetBattleSoul, features::ViewGotoGet, "View/Guides/ViewGotoGetBattleSoul")
VIEW(features::ViewGotoGetHillStone, features::ViewGotoGet, "View/Guides/ViewGotoGetHillStone")
VIEW(features::ViewGotoGetItemGold, features::ViewGotoGet, "View/Guides/ViewGotoGetItemGold")
VIEW(features::ViewGotoGetItemRune, features::ViewGotoGet, "View/Guides/ViewGotoGetItemRune")

namespace {

// Closes these screens. Returns true when one of them was open.
template <class... Screen>
bool CloseScreens() {
  bool closed = false;
  // The pack expands to one lookup for each screen type; a null result is a screen that isn't
  // open.
  for (ui::View* view : {Screens::Find<Screen>()...}) {
    if (!view) continue;
    view->Close();
    closed = true;
  }
  return closed;
}

void CloseHeroesAndBag() { CloseScreens<screen::HeroInfo, screen::HeroList, screen::Bag>(); }

}  // namespace

// The category is tested first, then the one item with a fixed guide; everything else falls
// through to the equipment guide. The 0 passed there means no required count, so a trip from that
// guide doesn't make the item the tracked one.
void ViewGotoGet::ShowFor(int itemId) {
  if (data::ItemCsvData::Category(itemId) == "HeroEmblem") return ViewGotoGetEmblem::Open(itemId);
  if (itemId == ITEM_HILL_STONE) return ViewManager::Show<ViewGotoGetHillStone>().SetInfo();
  ViewGotoGetArmyEquipment::Open(itemId, 0);
}

// Shared by the guides' SetInfo() methods. An empty `sources` swaps the list for `nowhere`, so
// exactly one of the two is shown.
void ViewGotoGet::Fill(int itemId, const std::vector<Source>& sources) {
  mID = itemId;
  const data::ItemRecord& item = data::ItemCsvData::At(itemId);
  spriteIcon->name = item.UISpriteIcon;
  spriteIconColor->name = ui::UIHelper::GetItemColorSprite(item.Rarity);
  labelName->text = Loc::Str(item.NameKey);
  labelDes->text = Loc::Str(item.DesKey);
  labelNum->text = Loc::Str(LOC_OWN_TICKET_TIMES, GameData::ItemCount(itemId));
  nowhere->SetActive(sources.empty());
  list->Show(!sources.empty());
  int number = 0;
  list->Fill<ui::WidgetGotoGet>(sources, [&](ui::WidgetGotoGet& row, const Source& source) {
    // A copy, because the source is const and the row needs its own way there added to the line.
    state::GotoData line = source.line;
    // The handler holds the source by value: it runs on a later tap, when the vector passed to
    // Fill() may be gone.
    line.EventGoto = {this, [this, source] { Go(source); }};
    // The number goes up here, before the object's name uses it, so the first row is number 1 and
    // is named "source1".
    row.SetInfo(++number, itemId, line);
    row.GetObject().name = fmt::format("source{}", number);
    engine::Sprite& sign = *row.GetObject().FindChild("sign")->Get<engine::Sprite>();
    sign.name = SignOf(source);
    sign.grey = !line.Unlock;
  });
}

void ViewGotoGet::Go(const Source& source) {
  if (ViewMap* map = ViewManager::GetView<ViewMap>()) map->Close();
  Leave(source);
}

void ViewGotoGet::Leave(const Source& source) {
  CloseHeroesAndBag();
  // Added before Close() so that it is in place when the fade ends. It copies the source because
  // it runs long after this call has returned, and the reference may not last that long.
  afterCloseTween.Add(this, [source] { OpenFromHome(source); });
  Close();
}

// Returns null when OpenOnTop() gives no view. The guide then stays open, as nothing has started
// that could close it.
ui::View* ViewGotoGet::OpenOver(const Source& source) {
  ui::View* view = OpenOnTop(source);
  if (view) view->afterStart.Add(this, &View::Close);
  return view;
}

void ViewGotoGetArmyEquipment::Open(int id, int requireCount) {
  if (HasCheckLevel(id))
    ViewManager::Show<ViewGotoGetArmyEquipment>().SetInfo(id, requireCount);
  else
    ViewManager::Show<ViewGotoGetEmpty>().SetInfo(id);
}

void ViewGotoGetArmyEquipment::SetInfo(int index, int requireCount) {
  mRequireCount = requireCount;
  // If this item is already tracked, its count follows the new request at once, without waiting
  // for a tap on a source. That includes a request of 0.
  if (index == trackedEquipment.EquipmentId) trackedEquipment.RequireCount = requireCount;
  Fill(index, EquipmentSources(index));
}

// Both refusals return before anything is closed or tracked, so the player keeps the guide and can
// pick another row.
void ViewGotoGetArmyEquipment::Go(const Source& source) {
  if (source.place == Source::Place::CorpsLevel) {
    state::CorpsBattleData& corps = GameData::GetCorpsBattleData();
    corps.UpdateState();  // a new player level may have opened a chapter
    const state::CorpsBattleData::Level& level = *corps.LevelsData.at(source.id);
    // The order within a chapter is counted from 0 but shown from 1: a ChapterOrder of 4 appears
    // as 5 in the message.
    if (!level.Unlocked)
      return ViewManager::RedMessage(Loc::Str(LOC_CORPS_CHALLENGE_UNLOCKED, level.Chapter, level.ChapterOrder + 1));
  }
  if (source.place == Source::Place::GuildArenaShop && !GameData::HasGuild())
    return ViewManager::RedMessage(Loc::Str(LOC_GOTO_NORMAL_RUNE_GUILD_ARENASHOP_LIMIT));
  // Has to come after the refusals, or a failed tap would replace the item tracked so far.
  if (mRequireCount != 0) trackedEquipment = {ID(), mRequireCount};
  Leave(source);
}

void ViewGotoGetEmblem::Open(int id) {
  if (HasCheckLevel(id))
    ViewManager::Show<ViewGotoGetEmblem>().SetInfo(id);
  else
    ViewManager::Show<ViewGotoGetEmpty>().SetInfo(id);
}

void ViewGotoGetEmblem::OpenForHero(int heroId) {
  // The item is found in two steps: the hero gives his evolve row, and that row's first cost is
  // the item to look up.
  Open(data::HeroEvolveCsvData::ItemCost1(data::HeroesCsvData::EvolveId(heroId)));
}

void ViewGotoGetEmblem::SetInfo(int index) { Fill(index, PennantSources(index)); }

void ViewGotoGetEmblem::Go(const Source& source) {
  HomeHUD* hud = HomeHUD::Find();
  // Only a level with the HUD present takes the special path below; everything else uses the base
  // class's route, which also closes the map.
  if (!hud || source.place != Source::Place::Level) return ViewGotoGet::Go(source);
  CloseHeroesAndBag();
  // The guide isn't closed here but handed over as a callback, so the HUD decides when it goes.
  hud->GotoForLevel(source.id, {this, &View::Close});
}

void ViewGotoGetBattleSoul::SetInfo() { Fill(ITEM_BATTLE_SOUL, BattleSoulSources()); }

void ViewGotoGetBattleSoul::Go(const Source& source) {
  if (source.place == Source::Place::Drill) {
    OpenOver(source);
    return;
  }
  // The inn opens this guide too. It hides the HUD, which the map needs and the other screens bring back.
  CloseScreens<screen::ExploreTreasure>();
  // A chapter doesn't wait for the guide's fade and leaves an open bag alone, unlike the base
  // route in the other branch.
  if (source.place == Source::Place::Chapter) {
    CloseScreens<screen::HeroInfo, screen::HeroList>();
    Close();
    OpenFromHome(source);
  } else {
    ViewGotoGet::Go(source);
  }
}

void ViewGotoGetHillStone::SetInfo() { Fill(ITEM_HILL_STONE, HillStoneSources()); }
void ViewGotoGetHillStone::GoToRandomMission() { Go({.place = Source::Place::QuestBoard}); }

// Opens the source right after the Close() calls instead of hanging it on afterCloseTween as
// Leave() does.
void ViewGotoGetHillStone::Go(const Source& source) {
  Close();
  CloseHeroesAndBag();
  OpenFromHome(source);
}

void ViewGotoGetItemGold::SetInfo(GoldEnter enterType) {
  mEnterType = enterType;
  Fill(ITEM_GOLD, GoldSources());
}

void ViewGotoGetItemGold::Go(const Source& source) {
  HomeHUD* hud = HomeHUD::Find();
  if (source.place != Source::Place::Crusade) {
    // The crusade is opened by the HUD, so it is the one gold source that can't take this path.
    OpenOver(source);
  } else if (mEnterType == GoldEnter::CRUSADE || !hud) {
    // With the crusade already below, closing the guide is enough to be there. Without a HUD there
    // is nothing to open it with, so the guide just closes as well.
    Close();
  } else {
    // The HUD comes back when the crusade closes; it must not while the hero screen still covers the base.
    HomeHUD::CrusadeCallbacks steps{.start = {this, &View::Close}};
    if (mEnterType == GoldEnter::HEROINFO) steps.closeTween = {hud, &HomeHUD::Hide};
    hud->OpenCrusadeChallenge({}, steps);
  }
}

void ViewGotoGetItemRune::SetInfo(bool isNormal) {
  Fill(isNormal ? ITEM_NORMAL_RUNE : ITEM_RUNE, RuneSources(isNormal));
}

void ViewGotoGetItemRune::Go(const Source& source) {
  if (source.place == Source::Place::DailyQuest || source.place == Source::Place::Guild) {
    Close();
    CloseScreens<screen::SkillTree>();
    OpenFromHome(source);
  } else if (ui::View* view = OpenOver(source)) {
    // The source takes the skill tree's place as the screen that hides the HUD.
    view->afterStart.Add(view, [view] {
      // The HUD is looked up when the view has started, not when the row was tapped.
      // CloseScreens() stands first in the condition so that the skill tree closes even if there
      // is no HUD; the HUD is hidden only if the tree was open.
      HomeHUD* hud = HomeHUD::Find();
      if (CloseScreens<screen::SkillTree>() && hud) hud->HideOnOpenView(*view, false);
    });
  }
}

}  // namespace features
