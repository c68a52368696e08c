// The matches of the player and of his guild, and his enemies. A tab fetches its list when it is first shown; a pull
// beyond the end of a log fetches older entries.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "features/guild/arena/ring_rules.h"
#include "ui/scrolling/drag_to_load.h"
#include "ui/view.h"

namespace features {

class ViewGuildArena;

class ViewGuildArenaBattleLog : public ui::View {
 public:
  PART(engine::Toggle, buttonPlayerLog, buttonGuildLog, buttonMyEnemy);
  PART(engine::Object, panelPlayerLog, panelGuildLog, panelMyEnemy, objectEnemyGuild);
  PART(engine::Object, noPlayerLog, noGuildLog, noEnemy);
  PART(engine::List, gridPlayerLog, gridGuildLog);
  PART(engine::List, gridMyEnemy, gridMyEnemyLong);  // the second one replaces the first when there is no enemy guild
  PART(engine::Sprite, spriteEnemyGuildHead);
  PART(engine::Label, labelEnemyGuildName, labelEnemyGuildMembers, labelEnemyGuildPoint, labelEnemyCount);
  float FIELD(rowHeight, 112);  // with the gap

  void SetInfo(ViewGuildArena& arena, std::string guildName);
  bool HasSettledRevenge() const { return mHasSettledRevenge; }  // a revenge was won by fight power, without a fight

  engine::Routine<> GetPlayerLogs();  // the next page
  engine::Routine<> GetGuildLogs();
  // For the developer console: forget the fetched pages. The next change to that tab fetches the first again.
  void ClearPlayerLog();
  void ClearGuildLog();

  void OnStartTweenFinished() override;

 private:
  using Entry = std::shared_ptr<state::wire::GuildArenaPlayerLog>;

  void AllowPull(ui::DragToLoad& pull, const engine::List& list) const;
  engine::Routine<> GetMyEnemy();
  void CountEnemies();
  engine::Routine<> SetEnemy(int64_t playerId, bool marked);
  engine::Routine<> OnTapRevenge(Entry entry);
  void RedrawPlayerLog();

  engine::Ref<ViewGuildArena> mViewGuildArena;
  std::string mGuildName;
  guild_arena::LogPages<state::wire::GuildArenaPlayerLog> mPlayerLogs;
  guild_arena::LogPages<state::wire::GuildArenaGuildLog> mGuildLogs;
  std::optional<ui::DragToLoad> mPlayerLogDragToLoad, mGuildLogDragToLoad;
  engine::Ref<engine::List> mMyEnemyGrid;  // null until the enemies have been fetched
  bool mMyEnemyDirty = true, mHasSettledRevenge = false;
};

}  // namespace features
