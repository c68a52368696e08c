// The field before the fight: both sides' troops stand on their slots, and the player brings in and takes off his own.
// It keeps three things in step: the groups, the cells of the preparation grid and the slots of the map data.
#pragma once
#include <array>
#include <vector>

#include "battle/core/signal.h"
#include "battle/setup/battle_troop.h"
#include "state/heroes/lineup.h"

namespace battle {

class UnitGroup;

class BattlePreparation {
 public:
  using Lineup = std::vector<state::FightHeroData>;

  // Raised when the player changes his line-up, not for the troops that are there from the start.
  static inline Signal<UnitGroup&> OnGroupAdded, OnGroupRemoved;

  // Puts the troops of both sides on their slots, where they stand idle.
  static void LoadBattleWaveTroops();
  // Like LoadBattleWaveTroops(), but the troops walk up to their slots and the state becomes Preparation.
  static void Start();

  // Adds a troop at one of the player's slots, which must be free. Its members run onto the field.
  static UnitGroup& AddStartBattleGroup(const BattleTroopData& troop, int slotId);
  // Frees the slot of that hero at once. His group runs off and is destroyed a second later.
  static void RemoveStartBattleGroup(int heroType);

  // The three line-ups, numbered from 1, that defend the player in the guild arena. They are copies until he saves.
  static const Lineup& GuildArenaDefenderLineup(int number) { return mDefenders.at(number - 1); }
  static int CurrentGuildArenaDefenderLineup() { return mCurrentDefenders; }
  static void UpdateCurrentGuildArenaDefenderLineup();     // copies the field's line-up into it; call it after a move
  static void ChangeGuildArenaDefenderLineup(int number);  // puts it on the field

  // Called by BattleRun.
  static void Step();
  static void End();  // removes the groups that are still running off
  static void Clear();

 private:
  struct Leaving {
    UnitGroup* group;
    int stepsLeft;
  };

  static inline std::vector<Leaving> mLeaving;
  static inline std::array<Lineup, 3> mDefenders;
  static inline int mCurrentDefenders = 1;
};

}  // namespace battle
