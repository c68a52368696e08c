#pragma once
#include <array>
#include <memory>
#include <vector>

#include "state/heroes/hero_data.h"
#include "state/wire.h"

namespace state {

// A match of the guild arena: three line-ups of the player against those of the same numbers of an opponent. Whoever
// wins two battles wins the match; a battle against a far weaker line-up is won without being fought.
//
// To attack: IsReadyToBattle(), send the call, GameData::Update(response), UpdateBattlePreviewResult(),
// SetOpponentPlayerInfo().
class GuildArenaData {
 public:
  struct OpponentTeamData {
    std::vector<std::shared_ptr<HeroData>> Heroes;
    std::shared_ptr<wire::GuildArenaPlayerBase> OpponentData;  // null: not set yet
    std::int64_t RevengeBattleId = 0;                          // entry of the battle log; 0: no revenge

    std::shared_ptr<HeroData> FindHero(int id) const;  // null: the opponent does not have him
  };

  struct BattlePreviewResultInfo {
    int Order;  // number of the battle and of both line-ups, from 1
    int PlayerFightPower, OpponentFightPower;
    bool IsSkipBattle;
    bool WaitingToBattle;
    bool IsWin = true;  // by the player; counts once the battle no longer waits
  };

  OpponentTeamData BattleOpponentData;
  // The rewards of the last match are in the bag already. The screen that shows them clears this list.
  proto::Records<wire::Reward> LastBattleRewards;

  void Clear() { *this = {}; }
  void UpdatePlayerLineup(const proto::Records<wire::GuildArenaTroopBase>& troops);
  void Update(const wire::GuildArenaStartBattle::response& res);
  void SetOpponentPlayerInfo(std::shared_ptr<wire::GuildArenaPlayerBase> player, std::int64_t revengeBattleId);
  void SetOpponentPlayerInfo(const wire::GuildArenaEnemyBase& enemy, std::int64_t revengeBattleId);

  // Line-ups 1 to 3, on cells of the defending side. Any other index gives an empty list.
  const std::vector<FightHeroData>& GetPlayerLineup(int index) const { return HeroesOf(mPlayer, index); }
  const std::vector<FightHeroData>& GetOpponentLineup(int index) const { return HeroesOf(mOpponent, index); }
  // True when each of the player's three line-ups has at least one hero. Without that, no match may begin.
  bool IsReadyToBattle() const;

  void UpdateBattlePreviewResult();
  const std::vector<BattlePreviewResultInfo>& GetBattlePreviewInfo() const { return mPreview; }
  BattlePreviewResultInfo* GetCurrentBattle();               // the next to be fought; null: none
  std::vector<FightHeroData> GetNextBattlePlayerLineup();    // on cells of the attacking side
  std::vector<FightHeroData> GetNextBattleOpponentLineup();  // on cells of the defending side
  int Score(bool win) const;                                 // battles won or lost so far, skipped ones included
  bool DoesAllBattleComplete() const { return Score(true) >= 2 || Score(false) >= 2; }
  bool DoesNotStartFirstBattle() const;
  bool ContainsAnySkipBattle() const;
  bool CanSkipBattle() const;  // the match is won without any fight

 private:
  struct LineupData {
    std::vector<FightHeroData> heroes;
    int fightPower = 0;
  };
  using Lineups = std::array<LineupData, 3>;
  static const std::vector<FightHeroData>& HeroesOf(const Lineups& lineups, int index);
  static Lineups ReadLineups(const proto::Records<wire::GuildArenaTroopBase>& troops);

  Lineups mPlayer, mOpponent;
  std::vector<BattlePreviewResultInfo> mPreview;
};

}  // namespace state
