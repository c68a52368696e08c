#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "state/guild/guild_battle_data.h"
#include "state/levels/battle_loss.h"
#include "state/wire.h"

namespace state {

// The teams that members of the guild form to climb the tower: the player's own, its climb, and the others. Screens
// read it when they draw; what they need from the server, they fetch through the functions below.
class GuildTeamData {
 public:
  GuildTeamData();

  bool IsValid = false;                              // the player may take part
  bool IsEstablishedSynchronize = false;             // his team can climb the tower, as of the last sync
  bool IsLoading = false;                            // about to change: pushes about the team mean nothing now
  std::shared_ptr<wire::Board> Board;                // never null
  std::shared_ptr<wire::GuildTeamInfo> MyselfInfo;   // never null
  std::vector<BattleLossTroopData> PlayerTroopData;  // the heroes of all members, by fight id, with their losses
  std::vector<FightHeroData> FightHeroes;            // the last line-up; `Id` is a fight id
  GuildTeamBattleData Battle;
  std::vector<std::int64_t> RobotsIdByTutorial;  // in the player's team

  static int MaxTour();
  bool HasMyTeam() const { return MyTeam() != nullptr; }
  std::int64_t TeamID() const;  // 0: none
  bool Established() const;
  bool TutorialNextDayStatus() const;
  int RealPlayerNum() const;  // in the player's team, without himself
  bool HasRealPlayer() const { return RealPlayerNum() > 0; }
  bool HasMirrorPlayer() const;                                    // a robot plays in the team
  proto::Records<wire::GuildTeamPlayerHero> MyTeamHeroes() const;  // empty without a team
  int MyBestTeamHeroId() const;                                    // the figure on the tower
  // The player's own team first. The one that he has just left is missing, although the server still listed it.
  std::vector<std::shared_ptr<wire::GuildTeam>> GuildTeamList() const;
  // Returns the grade of luck, 0 to 3, for a total of the dice; -1 for a total that the table lacks.
  static int CalcDiceType(int dicNum);

  void Update(const wire::GetGuildTeamsInfo::response& res);
  void UpdateBattleInfo(std::shared_ptr<wire::GuildBattleInfo> battle);
  void UpdateAfterBattle(const wire::GuildTeamEndBattle::request& req);
  void LeaveGuildTeam();
  void UpdateBoardList(std::string boardText);
  void UpdateRobotsByTutorialData(const proto::Records<wire::GuildTeamPlayer>& robots) { mRobotsByTutorial = robots; }
  void AddRobots();  // fills the player's team with two of them, for the tutorial

  // Whether the player has fought on the tower today; remembered on the device.
  static bool IsStartBattleCurrent();
  static void SaveBattleCurretnRecord();

  // These fetch the teams into GameData's model, and return whether it has them now. The server's refusal is not told.
  // `isAsync`: in the background, else with input locked.
  static engine::Routine<bool> GetGuildTeamInfoFromSever(bool isAsync);
  static engine::Routine<bool> CheckLoadData(bool isAsync);  // fetches only what was never fetched
  static engine::Routine<bool> CheckData();                  // fetches only what has changed; false: nothing has
  // Leaves all screens of the guild teams, because these have a break.
  static void ForceQuitGuildTeam(engine::Callback<> callback = {});

 private:
  wire::GuildTeam* MyTeam() const;
  void AddHeroData(const wire::GuildTeamPlayer& player);
  void UpdatePlayerLostInfo(const proto::Records<wire::GuildBattleTroopLossInfo>& losses);

  bool mIsLoadData = false;
  std::int64_t mTeamIdLast = 0;  // the player's team as of the last fetch
  proto::Records<wire::GuildTeam> mGuildTeamList;
  proto::Records<wire::GuildTeamPlayer> mRobotsByTutorial;
};

}  // namespace state
