#pragma once
#include <boost/describe/enum.hpp>
#include <vector>

namespace state {

// The player's progress on a level of the map. Ids are chapter x 100 + number; of elite levels, 10000 more.
class LevelData {
 public:
  enum class EType {
    None,
    Story,
    Troops,
    Corps,
    Crusade,
    Arena,
    ArenaDefender,
    GuildTower,
    GuildArenaDefender,
    GuildArena
  };
  BOOST_DESCRIBE_NESTED_ENUM(EType, None, Story, Troops, Corps, Crusade, Arena, ArenaDefender, GuildTower,
                             GuildArenaDefender, GuildArena)

  int Id = 0;
  int Star = 0;      // 0 to 3; 0: not won yet
  int Entry = 0;     // used today
  int BuyDaily = 0;  // entries bought today

  int EnergyCost() const;
  int MaxEntry() const;  // a day
  EType LevelType() const;
  bool CanRush() const;  // won with enough stars for a rush
};

// An enemy group. Of hero, troop kind and tower, those that it lacks are 0.
struct EnemyData {
  bool IsLeader = false;
  int Id = 0;  // of the hero
  int Level = 0;
  int Star = 0;
  int Break = 0;
  int Character = 0;
  int Tower = 0;
  int Count = 0;
};

struct LevelEnemyData {
  std::vector<EnemyData> enemies;
  int fight_power = 0;
};

}  // namespace state
