#include "features/guild/arena/view_battle_log.h"

#include "features/guild/arena/log_rows.h"
#include "features/guild/arena/view_guild_arena.h"
#include "features/guild/main/guild_errors.h"
#include "proto/guild_arena.sproto.h"
#include "ui/items/icons.h"

VIEW(features::ViewGuildArenaBattleLog, ui::View, "View/GuildArena/ViewGuildArenaBattleLog")

namespace features {

using engine::Routine;
namespace wire = state::wire;

void ViewGuildArenaBattleLog::SetInfo(ViewGuildArena& arena, std::string guildName) {
  mViewGuildArena = &arena;
  mGuildName = std::move(guildName);
}

void ViewGuildArenaBattleLog::OnStartTweenFinished() {
  using Self = ViewGuildArenaBattleLog;
  mPlayerLogDragToLoad.emplace(*gridPlayerLog->view, engine::Callback<>(this, &Self::GetPlayerLogs));
  mGuildLogDragToLoad.emplace(*gridGuildLog->view, engine::Callback<>(this, &Self::GetGuildLogs));
  buttonPlayerLog->changed.Set(this, [this](bool on) {
    panelPlayerLog->SetActive(on);
    if (on && !mPlayerLogs.IsFetched()) Run(GetPlayerLogs());
  });
  buttonGuildLog->changed.Set(this, [this](bool on) {
    panelGuildLog->SetActive(on);
    if (on && !mGuildLogs.IsFetched()) Run(GetGuildLogs());
  });
  buttonMyEnemy->changed.Set(this, [this](bool on) {
    panelMyEnemy->SetActive(on);
    if (on && mMyEnemyDirty) Run(GetMyEnemy());
  });
  if (mViewGuildArena) Run(GetPlayerLogs());
}

void ViewGuildArenaBattleLog::ClearPlayerLog() {
  mPlayerLogs = {};
  gridPlayerLog->rows->DestroyChildrenNow();
}

void ViewGuildArenaBattleLog::ClearGuildLog() {
  mGuildLogs = {};
  gridGuildLog->rows->DestroyChildrenNow();
}

void ViewGuildArenaBattleLog::AllowPull(ui::DragToLoad& pull, const engine::List& list) const {
  constexpr int RowsInSight = 4;
  pull.SetDistance(rowHeight * float(std::ssize(list.rows->Children()) - RowsInSight));
}

Routine<> ViewGuildArenaBattleLog::GetPlayerLogs() {
  using Call = wire::GetGuildArenaPlayerLog;
  const auto answer = co_await guild::AskArena<Call>(mPlayerLogs.NextRequest<Call::request>());
  if (answer) {
    for (const Entry& entry : mPlayerLogs.Add(answer->logs)) {
      if (!entry->enemy) continue;
      auto& row = gridPlayerLog->row.Make<WidgetGuildArenaPlayerLog>(gridPlayerLog->rows.Get());
      row.GetObject().name = fmt::format("entry_{}", gridPlayerLog->rows->Children().size());
      row.SetInfo(entry);
      row.buttonSetEnemy->click.Set(this, [this, entry] { Run(SetEnemy(entry->enemy->id, true)); });
      row.buttonRevenge->click.Set(this, [this, entry] { Run(OnTapRevenge(entry)); });
    }
    if (!mPlayerLogs.Kept().empty()) guild_arena::SaveMaxPlayerLogId(mPlayerLogs.Kept().front()->id);
    noPlayerLog->SetActive(gridPlayerLog->rows->Children().empty());
  }
  AllowPull(*mPlayerLogDragToLoad, *gridPlayerLog);
}

Routine<> ViewGuildArenaBattleLog::GetGuildLogs() {
  using Call = wire::GetGuildArenaGuildLog;
  const auto answer = co_await guild::AskArena<Call>(mGuildLogs.NextRequest<Call::request>());
  if (answer) {
    for (const auto& entry : mGuildLogs.Add(answer->logs))
      if (entry->enemy.size() >= 2)
        gridGuildLog->row.Make<WidgetGuildArenaGuildLog>(gridGuildLog->rows.Get()).SetInfo(*entry, mGuildName);
    noGuildLog->SetActive(gridGuildLog->rows->Children().empty());
  }
  AllowPull(*mGuildLogDragToLoad, *gridGuildLog);
}

Routine<> ViewGuildArenaBattleLog::GetMyEnemy() {
  const auto answer = co_await guild::AskArena<wire::GetGuildArenaEnemyInfo>({});
  if (!answer) co_return;
  mMyEnemyDirty = false;
  const bool hasGuild = !answer->guildOpponentName.empty();
  objectEnemyGuild->SetActive(hasGuild);
  spriteEnemyGuildHead->name = ui::UIHelper::GetGuildIcon(answer->guildOpponentHead);
  labelEnemyGuildName->text = engine::Text::Escape(answer->guildOpponentName);
  labelEnemyGuildMembers->text = std::to_string(answer->guildOpponentCount);
  labelEnemyGuildPoint->text = std::to_string(answer->guildOpponentPoint);
  gridMyEnemy->Show(hasGuild);
  gridMyEnemyLong->Show(!hasGuild);
  mMyEnemyGrid = hasGuild ? gridMyEnemy.Get() : gridMyEnemyLong.Get();
  mMyEnemyGrid->Fill<WidgetGuildMyEnemy>(answer->players, [this](WidgetGuildMyEnemy& row, const auto& player) {
    row.Id = player->id;
    row.SetCaptain(*player);
    row.buttonUnSetEnemy->click.Set(this, [this, id = row.Id] { Run(SetEnemy(id, false)); });
  });
  CountEnemies();
}

void ViewGuildArenaBattleLog::CountEnemies() {
  const size_t count = mMyEnemyGrid->Rows<WidgetGuildMyEnemy>().size();
  labelEnemyCount->text = fmt::format("{}/{}", count, guild_arena::MaxEnemyNum);
  noEnemy->SetActive(count == 0);
}

Routine<> ViewGuildArenaBattleLog::SetEnemy(int64_t playerId, bool marked) {
  const auto answer =
      co_await guild::AskArena<wire::GuildArenaSetPlayerEnemy>({.playerId = playerId, .type = marked ? 1 : 0});
  if (!answer) co_return;
  for (const Entry& entry : mPlayerLogs.Kept())
    if (entry->enemy && entry->enemy->id == playerId) entry->enemy->enemyStatus = answer->enemyStatus;
  RedrawPlayerLog();
  if (marked) {
    mMyEnemyDirty = true;
    co_return;
  }
  for (WidgetGuildMyEnemy* row : mMyEnemyGrid->Rows<WidgetGuildMyEnemy>())
    if (row->Id == playerId) row->GetObject().Destroy();
  CountEnemies();
}

void ViewGuildArenaBattleLog::RedrawPlayerLog() {
  for (auto* row : gridPlayerLog->Rows<WidgetGuildArenaPlayerLog>()) row->SetInfo(row->log);
}

Routine<> ViewGuildArenaBattleLog::OnTapRevenge(Entry entry) {
  if (!mViewGuildArena) co_return;
  if (!co_await mViewGuildArena->Challenge(entry->enemy, entry->id)) co_return;
  mHasSettledRevenge = true;
  entry->revenged = 1;
  RedrawPlayerLog();
}

}  // namespace features
