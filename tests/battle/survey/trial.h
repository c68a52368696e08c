// One whole battle on one of the game's maps, automatic on both sides, watched for whatever can go wrong. The tests
// fight a sample of these, `./check battles` fights all.
#pragma once
#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "battle/run/battle_run.h"
#include "battle/setup/start_by_home_data.h"
#include "proto/guild_team.sproto.h"
#include "proto/player.sproto.h"
#include "tests/battle/survey/lineups.h"

namespace battle {

struct Trial {
  int level = 0;  // row of MapLevel
  int seed = 1;
  // Empty: the seed picks as many as the level allows. Those named here cast as soon as they can, each once, before
  // the computer takes over. Either way they are raised until they have `powerShare` of the recommended power.
  std::vector<int> heroes;
  // The computer casts from the start, even if heroes are named. The seed then says in which order they were chosen,
  // because "Auto" places them one after another.
  bool isAutomatic = false;
  std::vector<int> cells;  // of the preparation's grid, one for each of `heroes`; empty: "Auto" places them
  float powerShare = 1;
  Raised raised = Raised::AsPlayer;
  int heroLevel = 0;     // if set, they are raised to this level instead
  float enemyShare = 1;  // multiplies the hit points and the damage of the map's enemies
  // A duel: these heroes take the place of the map's enemy, and their power is the recommended one.
  std::vector<int> enemyHeroes;
  bool replays = true;
  bool isNewcomer = false;  // the heroes that the story has given by then fight, as the tutorials have left them
  std::shared_ptr<QuillornSprotoType::Player> player;  // fights with the heroes named, as he has raised them
  // On the guild tower's map: five heroes of this tour's level, whom the seed picks, meet its enemies under its dice.
  std::shared_ptr<QuillornSprotoType::GuildBattleInfo> tour;
};

struct TrialResult {
  EBattleOutcome outcome = EBattleOutcome::None;
  int steps = 0;
  std::uint64_t lastHash = 0;
  std::vector<int> heroes;      // the player's
  std::set<int> skills, units;  // rows of all that were cast, and of all who fought
  // Empty when it ended, logged no error, had no idler and replayed from its JSON form with the same hashes.
  std::string fault;
};

TrialResult Fight(const Trial& trial);

// Fights the battle that `start` names with the heroes and the line-up of GameData, led by the computer, and changes
// nothing there. "Auto" places them, or chance. Returns whether the player wins.
bool FightForPlayer(const StartByHomeData& start, int seed, bool placedByChance);

// The rows of MapLevel whose map has enemies of its own.
std::vector<int> LevelsWithEnemies();

// Battles that must end with this very hash, in every build and on every machine.
struct GoldenBattle {
  Trial trial;
  std::uint64_t lastHash;
};
const std::vector<GoldenBattle>& GoldenBattles();

}  // namespace battle
