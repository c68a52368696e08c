// The places that give an item, in the order in which its guide lists them, each open or closed to the player as he is
// now.
#pragma once
#include <string>
#include <vector>

#include "state/quests/goto_data.h"

namespace features {

struct Source {
  enum class Place {
    Level,
    Chapter,  // the furthest one
    Map,
    Drill,
    Corps,
    CorpsLevel,
    CorpsShop,
    Crusade,
    CrusadeShop,
    ArenaShop,
    Shop,
    TravelShop,
    Inn,
    FirstPurchase,
    BuyGold,
    GemShop,
    QuestBoard,
    DailyQuest,
    Guild,
    GuildArenaShop
  };

  Place place = Place::Map;
  int id = 0;            // a row of MapLevel, CorpsBattle or PlayModeAttackOn, or a page of the gem shop
  state::GotoData line;  // its texts and its lock; the guide adds the way there
};

// True also when only small skirmishes drop the item, which the guide does not list.
bool HasEquipmentSources(int item);
std::vector<Source> EquipmentSources(int item);
std::vector<Source> PennantSources(int item);
std::vector<Source> BattleSoulSources();
std::vector<Source> HillStoneSources();
std::vector<Source> GoldSources();
std::vector<Source> RuneSources(bool isNormal);

std::string LevelTitle(int levelId);  // "Level 3-05"

}  // namespace features
