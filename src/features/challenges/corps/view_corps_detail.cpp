/*
 * Shows one corps level and starts its battle. SetInfo must run before the button can be used, as
 * it sets Data and the click handler. A tap then passes two gates, the local check in CorpsRefusal
 * and the request to the server, before the battle is entered.
 */
#include "features/challenges/corps/view_corps_detail.h"

#include "data/localisation.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "features/battle/ask_to_start.h"
#include "features/battle/enemy_leader.h"
#include "features/battle/enter_battle.h"
#include "features/challenges/corps/view_corps.h"
#include "proto/battles.sproto.h"
#include "state/levels/level_data.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

VIEW(features::ViewCorpsDetail, ui::View, "View/Challenges/ViewCorpsDetail", (), (OnTapStartBattle))

void ViewCorpsDetail::SetInfo(std::shared_ptr<CorpsLevel> level) {
  Data = std::move(level);
  const data::CorpsBattleRecord& row = data::CorpsBattleCsvData::At(Data->CorpBattleId);
  TitleName->text = Loc::Str(row.NameKey);
  // ChapterOrder counts from 0, so the third level of chapter 2 reads "2-3".
  titleNumber->text = fmt::format("{}-{}", Data->Chapter, Data->ChapterOrder + 1);
  titleBackground->colour = ColorLight->colour = ui::UIHelper::ColorFromHex("#" + row.UILightColor);
  ChallengeCount->text = std::to_string(GameData::GetCorpsBattleData().ChallengeCount);
  EnergyCostCount->text = fmt::format("-{}", state::CorpsBattleData::EnergyCost);
  ShowCorpsRules(LevelCondition, *Data);
  ShowPrizes(Rewards, CorpsPrizes(*Data));
  ShowEnemyLeader(Data->MapLevelId, *enemyLeader, *labelLeader, *pictureLeader);
  BtnStartBattle->click.Set(this, &ViewCorpsDetail::OnTapStartBattle);
}

engine::Routine<> ViewCorpsDetail::OnTapStartBattle() {
  const int id = Data->CorpBattleId;
  // Zero means that nothing stands in the way. Any other value is the id of a text, shown in place
  // of sending the request.
  if (const int refusal = CorpsRefusal(*Data, GameData::Player.Energy(), GameData::GetCorpsBattleData().ChallengeCount))
    co_return ui::ViewManager::RedMessage(Loc::Str(refusal));
  if (!co_await AskToStart<state::wire::CorpsChallengeStartBattle>({.level = id}, LOC_NO_ENOUGH_ENERGY_2)) co_return;
  // Set only once the start has been granted, so a refused attempt does not change the chapter
  // that ViewCorps opens at.
  ViewCorps::LastBattleCorps = id;
  EnterBattle({.LevelId = Data->MapLevelId, .CorpsBattleId = id});
}

}  // namespace features
