// The guild arena: the standing of the player and his guild, the other guilds, and the players of one of them.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "features/guild/arena/opponent_rows.h"
#include "state/wire.h"
#include "ui/view.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class ViewGuildArena : public ui::View {
 public:
  using Standing = state::wire::GetGuildArenaInfo::response;
  using Opponent = std::shared_ptr<state::wire::GuildArenaPlayerBase>;

  PART(engine::Sprite, spriteGuildHead);
  PART(engine::Label, labelGuildName, labelGuildPoint, labelMyPoint, labelGuildRank, labelMyCoin, labelBuff);
  PART(engine::Label, labelBattlePower, labelCooldown, labelBattleCount, labelEnemyGuildName);
  PART(engine::Button, buttonFormation, buttonShop, buttonLog, buttonBack, buttonHelp);
  PART(ui::WidgetPlayTween, scriptHelpPage);
  PART(engine::Object, guildsPanel, playersPanel, cooldown, newLogMark, noOpponents);
  PART(engine::List, gridGuilds, gridPlayers);

  // `res` is shared with the hall and the shop, and is kept up to date in place.
  void SetInfo(std::shared_ptr<state::wire::GuildInfo> guildInfo, int myRole, std::shared_ptr<Standing> res);
  void UpdateInfo() override;
  void OnStart() override;

  void OpenShop();
  void OpenFormation();
  // Starts a match, or shows why it cannot begin. True only if fight power alone has decided and ended the match; false
  // also when the battle's scene is being loaded. `revengeBattleId` is the id of an entry of the player's log.
  engine::Routine<bool> Challenge(Opponent opponent);
  engine::Routine<bool> Challenge(std::shared_ptr<state::wire::GuildArenaEnemyBase> enemy, int64_t revengeBattleId);

  // For the tutorial. Both return null while their list is empty.
  WidgetGuildArenaOpponentGuild* GetFirstArenaGuild() const;
  WidgetGuildArenaOpponentPlayer* GetFirstArenaGuildPlayer() const;
  void TapBattleGuild(WidgetGuildArenaOpponentGuild& row);

 private:
  int64_t CooldownSeconds() const;
  void UpdateCooldown();
  bool CheckCanBattle();
  engine::Routine<bool> StartMatch(int64_t playerId);
  engine::Routine<bool> PlayMatch();
  void TakeResult(const state::wire::GuildArenaEndBattle::response& result);

  void ShowGuilds();
  engine::Routine<> RefreshGuilds();
  engine::Routine<> OnTapSetGuildEnemy(int64_t guildId);
  engine::Routine<> DoBattleGuild();
  engine::Routine<> OnTapBattlePlayer(Opponent opponent);
  engine::Routine<> RefreshList();
  engine::Routine<> OnTapBack();
  engine::Routine<> OnTapLog();

  std::shared_ptr<Standing> mRes;
  std::shared_ptr<state::wire::GuildInfo> mGuildInfo;
  int mMyRole = 0;
  int64_t mCurrentOpponentGuildId = 0;
  std::string mCurrentOpponentGuildName;  // as its row shows it
  bool mRefreshGuilds = false;            // a match has changed the points since the guilds were fetched
};

}  // namespace features
