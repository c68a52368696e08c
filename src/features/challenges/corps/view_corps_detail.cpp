#include "features/challenges/corps/view_corps_detail.h"

#include "data/localisation.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "features/battle/ask_to_start.h"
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
  titleNumber->text = fmt::format("{}-{}", Data->Chapter, Data->ChapterOrder + 1);
  titleBackground->colour = ColorLight->colour = ui::UIHelper::ColorFromHex("#" + row.UILightColor);
  ChallengeCount->text = std::to_string(GameData::GetCorpsBattleData().ChallengeCount);
  EnergyCostCount->text = fmt::format("-{}", state::CorpsBattleData::EnergyCost);
  ShowCorpsRules(LevelCondition, *Data);
  ShowPrizes(Rewards, CorpsPrizes(*Data));
  ShowLeader();
  BtnStartBattle->click.Set(this, &ViewCorpsDetail::OnTapStartBattle);
}

void ViewCorpsDetail::ShowLeader() {
  enemyLeader->Show(false);
  const auto* enemies = GameData::LevelEnemy(Data->MapLevelId);
  if (!enemies) return;
  const auto leader = std::ranges::find_if(*enemies, &state::EnemyData::IsLeader);
  if (leader == enemies->end() || !data::HeroesCsvData::Data.contains(leader->Id)) return;
  enemyLeader->Show(true);
  enemyLeader->SetHeroInfo(leader->Id, leader->Level, leader->Star, leader->Break, leader->Character);
  labelLeader->text = Loc::Str(data::HeroesCsvData::NameKey(leader->Id));
  pictureLeader->SetPath("Portrait/" + data::HeroesCsvData::UISpritePoseName(leader->Id));
}

engine::Routine<> ViewCorpsDetail::OnTapStartBattle() {
  const int id = Data->CorpBattleId;
  if (const int refusal = CorpsRefusal(*Data, GameData::Player.Energy(), GameData::GetCorpsBattleData().ChallengeCount))
    co_return ui::ViewManager::RedMessage(Loc::Str(refusal));
  if (!co_await AskToStart<state::wire::CorpsChallengeStartBattle>({.level = id}, LOC_NO_ENOUGH_ENERGY_2)) co_return;
  ViewCorps::LastBattleCorps = id;
  EnterBattle({.LevelId = Data->MapLevelId, .CorpsBattleId = id});
}

}  // namespace features
