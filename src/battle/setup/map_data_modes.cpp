// How each kind of battle fills the map.
#include <algorithm>
#include <stdexcept>

#include "battle/core/battle_helper.h"
#include "battle/setup/battle_database.h"
#include "battle/setup/battle_init_data.h"
#include "battle/setup/map_data.h"
#include "battle/setup/replay_data.h"
#include "data/tables/Feature.h"
#include "data/tables/GuildAthletic.h"
#include "state/arena/arena_data.h"
#include "state/game_data.h"
#include "state/guild/guild_arena_data.h"
#include "state/guild/guild_team_data.h"
#include "state/heroes/lineup.h"
#include "state/levels/crusade.h"

namespace battle {
namespace {

using state::GameData;

// The two sides look at each other along the x axis. The player faces this way in every mode but
// InitDefenders(), where he stands on the defending side and gets DefenderFacing.
constexpr FVector2 AttackerFacing = {-1, 0};
constexpr FVector2 DefenderFacing = {1, 0};
constexpr int FirstAttackerCell = 20;
constexpr int ArenaTutorial = 111;

BattleDatabase::Heroes OwnHeroes() { return GameData::GetHeroes(state::HeroData::HeroType::None); }

}  // namespace

// Begin() must run before the mode's own function, because it clears the map and builds the grid
// on which slots are made. The scripted battle returns before that line, since its overload calls
// Begin() itself.
void MapData::Init(const BattleInitData& input) {
  const auto map = BattleMapJsonData::Read(input.BattleMapFile);
  if (!input.UseServerPlayerData) {
    if (!input.PlayerDataFile) throw std::runtime_error(map.FileName + ": a scripted battle needs a player file");
    return Init(map, BattleMapPlayerJsonData::Read(*input.PlayerDataFile));
  }

  Begin(map);
  // Tested before the level type, so a chosen crusade wins even if LevelId still names a row of
  // another kind.
  if (startByHomeData.CrusadeChallengeId > 0) return InitCrusade();
  switch (startByHomeData.LevelType()) {
    case ELevelType::GuildTower:
      return InitGuildTower();
    case ELevelType::Arena:
      return InitArena(input.TutorialId);
    case ELevelType::GuildArena:
      return InitGuildArena();
    case ELevelType::ArenaDefender:
      return InitDefenders(map, GameData::GetArenaData().DefenderHeroes);
    case ELevelType::GuildArenaDefender:
      return InitDefenders(map, GameData::GetGuildArenaData().GetPlayerLineup(1));
    default:
      return InitLevel(map);
  }
}

// Both sides come from files: the enemies from the map, the player's troops from `player`. The
// database must hold the player's side before TakePlayerTroops() copies it.
void MapData::Init(const BattleMapJsonData& map, const BattleMapPlayerJsonData& player) {
  Begin(map);
  TakeEnemiesOfMap(map);
  BattleDatabase::InitByPlayerJsonData(player, Side::Player);
  TakePlayerTroops(AttackerFacing);
  Lineup fighters;
  // Position -1 names no cell, so these entries only say who is preferred. AutoAssiginSlot() then
  // chooses the cells, melee in front and ranged behind.
  for (const BattleMapPlayerHeroData& hero : player.fighting_heroes) fighters.push_back({.Id = hero.Id, .Pos = -1});
  PlaceAutomatically(fighters, true);
}

// Doesn't go through Begin(), so no grid is built and no slots are made. A caller can rely on the
// size and the boss flag alone.
void MapData::Init(const ReplayJsonData& replay) {
  Clear();
  Width = replay.MapWidth;
  Height = replay.MapHeight;
  BossBattle = replay.IsBossBattle;
}

// Story and elite levels, drills and corps trials.
void MapData::InitLevel(const BattleMapJsonData& map) {
  TakeEnemiesOfMap(map);
  BattleDatabase::InitByGameData(Side::Player);
  TakePlayerTroops(AttackerFacing);
  // A drill is tested before a corps trial, so AttackOnId decides if both ids are set. With
  // neither, the usual fighting heroes are taken.
  if (startByHomeData.AttackOnId > 0) {
    PlaceAutomatically(GameData::GetTroopsChallengeFightingHeroes(), true);
  } else if (startByHomeData.CorpsBattleId > 0) {
    // Under a rule on who may fight, the choice is the player's task.
    if (!BattleHelper::HasLimitedTroopJammingRule()) PlaceAutomatically(GameData::GetCorpsBattleFightingHeroes(), true);
  } else {
    PlaceAutomatically(GameData::FightHeroes, true);
  }
}

// The player sets up his own defence here, so his slots face the other way. The stored line-up is
// kept as it is: no other heroes are added to fill it up.
void MapData::InitDefenders(const BattleMapJsonData& map, const Lineup& lineup) {
  TakeEnemiesOfMap(map);
  BattleDatabase::InitByGameData(Side::Player);
  TakePlayerTroops(DefenderFacing);
  PlaceAsStored(lineup);
}

void MapData::InitArena(int tutorialId) {
  const state::ArenaData& arena = GameData::GetArenaData();
  if (!arena.Battle) throw std::runtime_error("No arena battle has been started");
  // Both sides go into the database first, each with its own winning streak, because the two Take
  // calls below copy the finished troops out of it.
  BattleDatabase::InitByArenaMode(arena.Battle->heroes, arena.Battle->opponentWinningStreak, Side::Ai);
  BattleDatabase::InitByArenaMode(OwnHeroes(), arena.Battle->playerWinningStreak, Side::Player);
  TakePlayerTroops(AttackerFacing);
  TakeEnemyLineup(arena.Battle->fightHeroes);

  // Three sources in order of preference: the line-up stored for the arena, the automatic choice
  // in the tutorial, and otherwise the usual heroes in a row.
  if (!arena.FightHeroes.empty()) return PlaceAsStored(arena.FightHeroes);
  if (tutorialId == ArenaTutorial) return PlaceAutomatically(GameData::FightHeroes, true);
  // A copy, so the cells given out here don't change GameData::FightHeroes. Three heroes get cells
  // 20, 21 and 22, whatever their positions were. One whose cell isn't free is given another by
  // PlaceAsStored().
  Lineup inARow = GameData::FightHeroes;
  for (int cell = FirstAttackerCell; state::FightHeroData & hero : inARow) hero.Pos = cell++;
  PlaceAsStored(inARow);
}

void MapData::InitGuildArena() {
  GameData::GetGuildArenaData().UpdateBattlePreviewResult();
  const int sparFactor =
      data::GuildAthleticCsvData::ConditionParam1FromArray(data::ERId::GUILD_ATHLETIC_SPAR_BADGE_PLUS, 0);
  BattleDatabase::Heroes copies = OwnHeroes();
  for (auto& hero : copies) {
    // The list holds pointers to the player's own heroes. Without the clone, the spar factor of
    // this mode would stick to them after the battle.
    hero = hero->Clone();
    hero->SetSparFactor(sparFactor);
  }
  BattleDatabase::InitGuildArenaBattleMode(copies, Side::Player);
  BattleDatabase::InitGuildArenaBattleMode(GameData::GetGuildArenaOpponentHeroesData(), Side::Ai);
  // The database is filled once for the whole match. Placing is left to the function that also
  // sets up each following battle.
  UpdateGuildArenaBattle();
}

// Needs InitGuildArena() to have run, since it reuses its map size, grid and database. Both teams
// are emptied first, or AddTroopInSlot() would throw on slots still taken from the battle before.
void MapData::UpdateGuildArenaBattle() {
  mTeam1 = {};
  mTeam2 = {};
  TakePlayerTroops(AttackerFacing);
  TakeEnemyLineup(GameData::GetGuildArenaData().GetNextBattleOpponentLineup());
  PlaceAsStored(GameData::GetGuildArenaData().GetNextBattlePlayerLineup());
}

void MapData::InitGuildTower() {
  const auto& enemies = GameData::GetGuildTowerBattleEnemyHeroes();
  BattleDatabase::InitGuildTowerBattleMode(enemies, Side::Ai);
  BattleDatabase::InitGuildTowerBattleMode(GameData::GetGuildTowerBattlePlayerHeroes(), Side::Player);
  TakePlayerTroops(AttackerFacing);
  TakeDefenders();
  for (const state::BattleLossGuildEnemyData& enemy : enemies) {
    // A dead enemy stays among the troops but gets no place. Either sign is enough: the loss data
    // says that all are dead, or the troop built from it counts as dead.
    const bool isDead = enemy.LossData.AllDead || GetTroopData(enemy.Id, Side::Ai).Param.IsTroopDead;
    if (!isDead) AddTroopInSlot(enemy.Id, enemy.position, Side::Ai);
  }
  PlaceAsStored(GameData::GetGuildCurrentTeamData().FightHeroes);
}

void MapData::InitCrusade() {
  if (!GameData::CursadeChallengeData.SelectedBattle()) throw std::runtime_error("No crusade battle has been chosen");
  BattleDatabase::InitByCrusadeChallengeMode(GameData::GetCursadeChallengeEnemyHeroes(), Side::Ai);
  BattleDatabase::InitByCrusadeChallengeMode(GameData::GetCursadeChallengePlayerHeroes(), Side::Player);
  TakePlayerTroops(AttackerFacing);
  TakeDefenders();
  const Lineup lineup = GameData::GetCursadeChallengeEnemyFightingHeroes();
  // Walks the troops and looks each one up in the line-up, so an entry without a troop is passed
  // over, and the first entry counts if an id comes twice.
  for (const auto& [id, troop] : mTeam2.troops) {
    const auto entry = std::ranges::find(lineup, id, &state::FightHeroData::Id);
    if (entry != lineup.end() && !troop.Param.IsTroopDead) AddTroopInSlot(id, entry->Pos, Side::Ai);
  }
  const int minHeroLevel = data::FeatureCsvData::Param(data::ERId::FEATURE_CRUSADE_HERO_LEVEL);
  // Without autofill only the heroes of the last crusade line-up are candidates, and the feature
  // table sets the lowest level allowed.
  PlaceAutomatically(GameData::CursadeChallengeData.FightHeroes, false, minHeroLevel);
}

// Every mode but the replay starts here. The grid needs the size set above it, and its open cells
// must be known before TakePlayerTroops() turns them into slots. A cell id outside the grid
// throws.
void MapData::Begin(const BattleMapJsonData& map) {
  Clear();
  Width = map.Width;
  Height = map.Height;
  BossBattle = map.IsBossBattle;
  EnemyFightPower = map.FightPower;
  UpdateMaxPlayerHeroNumberInBattle(map.MaxFightingHeroNum);
  SkillTrees = {{1, map.SkillTreeInfantry}, {2, map.SkillTreeKnight}, {3, map.SkillTreeArcher}};
  battlePrepareGrid = BattlePrepareGrid(Width, Height);
  for (const int cell : map.AvaliableGrid) battlePrepareGrid.Cells.at(cell).disabled = false;
}

// Copies what the database holds at this moment, so the side must have been filled there first. A
// troop whose id is already present is replaced.
void MapData::TakeTroops(ETeamSide side) {
  for (const BattleTroopData& troop : BattleDatabase::GetTroopData(side)) TeamOf(side).troops[troop.Id] = troop;
}

// Both sides take their positions from the same grid, at the centre of the cell. Whether the cell
// is disabled plays no part here; TakePlayerTroops() checks that itself.
void MapData::AddSlot(int cell, FVector2 direction, ETeamSide side) {
  TeamOf(side).slots[cell] = {battlePrepareGrid.Cells.at(cell).range.CenterPosition(), direction};
}

// Takes the player's troops, and makes a slot on each cell that he may use.
void MapData::TakePlayerTroops(FVector2 direction) {
  TakeTroops(Side::Player);
  for (const BattlePrepareGrid::Cell& cell : battlePrepareGrid.Cells) {
    if (!cell.disabled) AddSlot(cell.id, direction, Side::Player);
  }
}

// Takes all of the enemy's troops, and makes a slot on each of the defender's cells. Places nobody.
void MapData::TakeDefenders() {
  TakeTroops(Side::Ai);
  for (int cell = 0; cell < state::DefenderCells; ++cell) AddSlot(cell, DefenderFacing, Side::Ai);
  LetEnemyHeroesCastAlike();
}

void MapData::TakeEnemiesOfMap(const BattleMapJsonData& map) {
  BattleDatabase::InitByBattleMapJsonData(map, Side::Ai);
  TakeTroops(Side::Ai);
  EnemyHeroCastSkillWeight = map.EnemyHeroesCastSkillWeight;
  // Without waves the enemy's troops are known but nobody is placed.
  if (map.WavesData.empty()) return;
  // Only the first wave is placed. Its slot ids just count the entries, so three enemies get 0, 1
  // and 2. They aren't grid cells: position and direction come from the file.
  for (int slotId = 0; const BattleMapJsonEnemyData& enemy : map.WavesData.front().Enemies) {
    mTeam2.slots[slotId] = enemy.Slot;
    AddTroopInSlot(enemy.Id, slotId++, Side::Ai);
  }
}

// Takes only those of the other player's heroes who are in his line-up, and places them.
void MapData::TakeEnemyLineup(const Lineup& lineup) {
  for (const auto [id, cell] : lineup) {
    // Skips heroes whom the database doesn't know, and the second entry of an id that comes twice.
    // Two different heroes on one cell make AddTroopInSlot() throw.
    if (!BattleDatabase::ContainTroopDataById(id, Side::Ai) || mTeam2.troops.contains(id)) continue;
    mTeam2.troops[id] = BattleDatabase::GetTroopDataById(id, Side::Ai);
    AddSlot(cell, DefenderFacing, Side::Ai);
    AddTroopInSlot(id, cell, Side::Ai);
  }
  LetEnemyHeroesCastAlike();
}

void MapData::LetEnemyHeroesCastAlike() {
  // Cleared first, so that no weight is left from the enemies of the battle before. Troops without
  // a hero get no entry.
  EnemyHeroCastSkillWeight.clear();
  for (const auto& [id, troop] : mTeam2.troops) {
    if (troop.Param.HeroParam) EnemyHeroCastSkillWeight[id] = 1;
  }
}

// The server's line-up may be out of date. Who is gone or dead is left out, and who has no usable cell gets another.
void MapData::PlaceAsStored(const Lineup& lineup) {
  // Those without a usable cell wait until the whole line-up has been read. If A's cell is closed
  // and the later entry B has cell 21, B gets 21 before A is given a substitute, so A can't push B
  // out.
  std::vector<int> displaced;
  for (const auto [id, cell] : lineup) {
    if (!mTeam1.troops.contains(id) || mTeam1.troops.at(id).Param.IsTroopDead) continue;
    // An id that comes twice counts once, whether its first entry was placed or is still waiting.
    if (ContansTroopInSlot(id, Side::Player) || std::ranges::count(displaced, id) > 0) continue;
    if (IsFreeCell(cell)) {
      AddTroopInSlot(id, cell, Side::Player);
    } else {
      displaced.push_back(id);
    }
  }
  AutoAssiginSlot(displaced, {});
}

void MapData::PlaceAutomatically(const Lineup& last, bool autoFill, int minHeroLevel) {
  std::vector<int> ids;
  for (const state::FightHeroData& hero : last) ids.push_back(hero.Id);
  // `last` serves twice: its ids are the first choice of who fights, and its positions are the
  // cells to which the chosen return. Dead groups are taken into account.
  AutoAssiginSlot(AutoChooseFightingHero(ids, MaxBattleHero, autoFill, minHeroLevel, true), last);
}

}  // namespace battle
