#include "tools/console/screen_commands.h"

#include "battle/setup/battle_database.h"
#include "battlefield/hud/heroes/menu_battle_change_hero.h"
#include "core/time_clock.h"
#include "data/csv_manager.h"
#include "engine/base/log.h"
#include "features/challenges/corps/corps_widgets.h"
#include "features/heroes/equipment/view_success_result.h"
#include "features/heroes/results/view_hero_success.h"
#include "features/heroes/roster/view_hero_list.h"
#include "features/home/camera/home_camera_handler.h"
#include "features/profile/set_name.h"
#include "net/chat_manager.h"
#include "state/game_data.h"
#include "state/levels/crusade.h"
#include "tools/console/command_values.h"
#include "tutorial/dialogue/dialog_system.h"
#include "ui/view_manager.h"

namespace tools {
namespace {

using features::HeroListData;
using state::GameData;
using ui::ViewManager;
using SuccessView = features::ViewEquipmentEvolveOrUpgradeSuccessResult;

constexpr int MadeUpHeroId = 100;

void RequireLogin() {
  if (!GameData::IsLoaded()) throw VellCommandException("Nobody is logged in");
}

std::shared_ptr<state::HeroData> MadeUpHero(int id, int level, int star) {
  data::CsvManager::Init();
  return std::make_shared<state::HeroData>(
      state::HeroData::Init{.id = id, .level = level, .star = star, .breakLevel = 1});
}

battle::BattleTroopData MadeUpTroop() {
  data::CsvManager::Init();
  return {.Param = battle::BattleDatabase::GetTroopParamByCsvHeroAndCharadterInfo(MadeUpHeroId, 1, 20,
                                                                                  battle::EFormationType::Square)};
}

}  // namespace

void ScreenCommands::TestHome(float duration, float startDistance) {
  auto* camera = engine::Scenes::FindFirst<features::HomeCameraHandler>();
  if (!camera) throw VellCommandException("This is not the home base");
  camera->TestHome(duration, startDistance);
}

void ScreenCommands::TestView() {
  RequireLogin();
  ViewManager::Show<features::ViewSetName>();
}

void ScreenCommands::PlayTestDialog() {
  RequireLogin();
  const auto finished = [](const tutorial::Dialogs::Response*) {
    engine::Log::Info("Finished");
    tutorial::DialogSystem::Stop();
  };
  tutorial::DialogSystem::Play(1, finished, false);
}

void ScreenCommands::DebugSendReset() {
  RequireLogin();
  state::CursadeChallengeData::DebugSendReset();
}

void ScreenCommands::PushMessage(net::ChatManager& chat, const std::string& text) {
  const int64_t now = core::TimeUtility::ToServerTime(core::TimeClock::Now());
  chat.Receive(net::ChatServer::World, {.body = text, .t = now});
}

void ScreenCommands::TestEquipment(int count) {
  constexpr int Piece = 1, OldLevel = 1, NewLevel = 5, MostPieces = 4;
  if (count < 1 || count > MostPieces) throw VellCommandException("A hero wears 1 to 4 pieces");
  data::CsvManager::Init();
  const size_t size = size_t(count);
  const SuccessView::Pieces pieces(size, std::make_shared<state::EquipmentData>(Piece, NewLevel, 0));
  const SuccessView::OldAttributes before(size, state::EquipmentData::GetAttributes(Piece, OldLevel, 0));
  ViewManager::Show<SuccessView>().SetEquipmentUpgradeSuccess(pieces, before, std::vector(size, OldLevel));
}

void ScreenCommands::TestHero(int passiveSkillId) {
  const auto hero = MadeUpHero(MadeUpHeroId, 10, 1);
  ViewManager::Show<SuccessView>().SetInfo(*hero, features::ValuesOf(*hero), *hero->Character,
                                           features::ValuesOf(*hero->Character), passiveSkillId);
}

void ScreenCommands::TestEvolveComplete() {
  const auto before = MadeUpHero(MadeUpHeroId, 10, 1), after = MadeUpHero(MadeUpHeroId, 14, 2);
  ViewManager::Show<features::ViewHeroEvolveSuccess>().SetInfo(*after, *before);
}

void ScreenCommands::SetNormal(features::WidgetHeroCard& card) {
  const HeroListData shown = card.Data();
  card.SetInfo(shown.heroData ? shown : HeroListData(MadeUpHero(shown.id, 1, 1)));
}

void ScreenCommands::SetLocked(features::WidgetHeroCard& card) { card.SetInfo(HeroListData(card.Data().id, 0)); }

void ScreenCommands::SetSummonReady(features::WidgetHeroCard& card) {
  const int id = card.Data().id;
  card.SetInfo(HeroListData(id, HeroListData(id, 0).summonEmblemsCount));
}

void ScreenCommands::InitTest(features::WidgetCropsLevel& card, int position, int corpsBattleId) {
  RequireLogin();
  const auto& levels = GameData::GetCorpsBattleData().LevelsData;
  if (!levels.contains(corpsBattleId)) throw VellCommandException(fmt::format("There is no level {}", corpsBattleId));
  const auto level = std::make_shared<features::CorpsLevel>(*levels.at(corpsBattleId));
  level->IndexOrder = position;
  card.Init(level);
}

void ScreenCommands::TestMenu(battlefield::MenuBattleChangeHero& menu) {
  constexpr int Entries = 10;
  menu.libHeroes.clear();
  menu.widgetHeroList->row = menu.TemplateWidgetHeroInfo;
  menu.widgetHeroList->Fill<battlefield::WidgetBattleHeroList>(
      std::vector(Entries, MadeUpTroop()), [](auto& entry, const auto& troop) { entry.Init(troop, false); });
}

void ScreenCommands::TestTooltip(battlefield::MenuBattleHeroTooltip& tooltip) { tooltip.Init(MadeUpTroop().Param); }

void ScreenCommands::TestEntry(battlefield::WidgetBattleHeroList& entry, bool isChecked) {
  entry.Init(MadeUpTroop(), isChecked);
}

void ScreenCommands::PlayHeroIconTweenAnimation(battlefield::WidgetHeroOnBattle& slot, bool forward) {
  for (const auto& tween : {slot.heroIconTween, slot.removeButtonTween1, slot.removeButtonTween2}) tween->Play(forward);
}

}  // namespace tools
