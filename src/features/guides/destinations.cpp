/*
 * Turns a Source into a way to its screen and into an icon. OpenFromHome goes through the home HUD
 * and covers every place, while OpenOnTop opens a few screens directly over the current ones and
 * returns the view. What `id` means depends on the place: a level, a drill mode, a corps level or
 * a page of the gem shop. A new place needs a decision in all three functions, since SignOf
 * quietly falls back to a map icon and OpenOnTop throws.
 */
#include "features/guides/destinations.h"

#include "features/home/hud/home_hud.h"
#include "features/home/rules/gates.h"
#include "features/home/screens.h"
#include "features/shops/premium/view_recharge_shop.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

namespace features {

// The gate is checked before anything opens. If no view comes up, the HUD is left as it is, for
// there would be no view to bring it back by closing.
static void OpenCorpsLevel(HomeHUD& hud, int id) {
  if (!Passes(Gate::Corps)) return;
  if (ui::View* view = Screens::Open(screen::Corps{.level = id})) hud.HideOnOpenView(*view, false);
}

void OpenFromHome(const Source& source) {
  using enum Source::Place;
  // Outside the home base there is no HUD, and the call ends here without an effect.
  HomeHUD* hud = HomeHUD::Find();
  if (!hud) return;
  switch (source.place) {
    case Level:
      return hud->GotoForLevel(source.id, {});
    case Chapter:
      // Leads to the furthest chapter the player has reached; the source's id plays no part.
      return hud->GotoForChapter(state::GameData::GetMaxMapId(), false, {});
    case Map:
      return hud->OnTapMap();
    case Drill:
      return hud->GotoTroopsMode(source.id);
    case Corps:
    case CorpsShop:
      // Places that share a screen differ only in this flag: the plain place opens the screen
      // itself, the other its shop. Crusade and the ordinary and travel shops work the same way.
      return hud->OpenCorps(source.place == CorpsShop);
    case CorpsLevel:
      return OpenCorpsLevel(*hud, source.id);
    case Crusade:
    case CrusadeShop:
      return hud->OpenCrusadeChallenge({.shop = source.place == CrusadeShop}, {});
    case ArenaShop:
      return hud->OpenArena(true);
    case Shop:
    case TravelShop:
      return hud->OpenShop(source.place == TravelShop);
    case Inn:
      return hud->OnTapExploreTreasure();
    case FirstPurchase:
      return hud->OnTapFirstPurchasePackage();
    case BuyGold:
      return hud->OnTapGoldPlus();
    case GemShop:
      return hud->OnTapGemPlus();
    case QuestBoard:
      return hud->OnTapMainQuest();
    case DailyQuest:
      return hud->OnTapDailyQuest();
    case Guild:
      return hud->OnTapGuild();
    case GuildArenaShop:
      return hud->EnterGuildArenaShop();
  }
}

// Only for Drill, Corps, BuyGold and GemShop. A caller must sort out the other places first,
// because they end in the exception below.
ui::View* OpenOnTop(const Source& source) {
  using enum Source::Place;
  switch (source.place) {
    // Two screens are opened in turn: the list of drills, and the chosen drill once the list's
    // start tween is over. The mode is copied into the callback because `source` is only a
    // reference and may be gone by then. If the list does not open, null is returned and nothing
    // is queued.
    case Drill: {
      ui::View* drills = Screens::Open(screen::TroopsChallenge{});
      if (drills)
        drills->afterStartTween.Add(drills, [mode = source.id] { Screens::Open(screen::TroopsDetail{mode}); });
      return drills;
    }
    case Corps:
      return Screens::Open(screen::Corps{});
    case BuyGold:
      return Screens::Open(screen::BuyGold{});
    case GemShop: {
      auto& shop = ui::ViewManager::Show<ViewRechargeShop>();
      // The id is the page to start on, as RuneSources sets it: 3 for normal runes and 2 for the
      // others.
      shop.SetStartPage(source.id);
      return &shop;
    }
    default:
      throw std::runtime_error("this source is opened from the home base only");
  }
}

std::string_view SignOf(const Source& source) {
  using enum Source::Place;
  // Level and Chapter have no entry on purpose of the fallback below, where the elite flag picks
  // the moon or the sun. The names are literals, so the returned view stays valid after the call.
  static constexpr std::pair<Source::Place, std::string_view> Signs[] = {{Drill, "ui_Hud_Start"},
                                                                         {Map, "ui_Box5_Gold"},
                                                                         {Corps, "Icon_Currency_GoldTrophy_M2"},
                                                                         {CorpsLevel, "Icon_Currency_GoldTrophy_M2"},
                                                                         {CorpsShop, "Icon_Currency_GoldTrophy_M2"},
                                                                         {Crusade, "Icon_Currency_Gold_Crusade_M2"},
                                                                         {CrusadeShop, "Icon_Currency_Gold_Crusade_M2"},
                                                                         {ArenaShop, "Icon_Currency_Gold_Arena_M2"},
                                                                         {Shop, "icon_TreasureExchange"},
                                                                         {TravelShop, "icon_Package_Orange"},
                                                                         {Inn, "icon_TreasureTicket"},
                                                                         {FirstPurchase, "icon_Package_Quest"},
                                                                         {BuyGold, "icon_GoldPackage2"},
                                                                         {GemShop, "icon_Crystal"},
                                                                         {QuestBoard, "ui_QuestEmblem"},
                                                                         {DailyQuest, "ui_EventItem_mark"},
                                                                         {Guild, "icon_GuildPoint"},
                                                                         {GuildArenaShop, "Icon_Currency_G_Battle_M2"}};
  for (const auto& [place, sprite] : Signs)
    if (place == source.place) return sprite;
  return source.line.IsLevelElite ? "MapMoon" : "MapSun";
}

}  // namespace features
