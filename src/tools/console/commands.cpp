// The table of all console commands. To add one, add a line.
#include "app/loading/loading_views.h"
#include "battle/map/map_helper.h"
#include "battlefield/bars/double_color_health_bar.h"
#include "battlefield/bars/troop_health_bar.h"
#include "battlefield/figures/vis_unit_3d.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/ground/vis_battle_map.h"
#include "battlefield/hud/fight/skill_points.h"
#include "battlefield/hud/heroes/menu_battle_change_hero.h"
#include "battlefield/preparation/markers/battle_group_indicator.h"
#include "battlefield/preparation/markers/widget_group_flag.h"
#include "battlefield/preparation/vis_battle_prepare_grid.h"
#include "battlefield/stage.h"
#include "battlefield/texts/battle_text.h"
#include "core/save_store.h"
#include "core/utils.h"
#include "data/csv_manager.h"
#include "features/challenges/corps/corps_widgets.h"
#include "features/events/lovehero/vadida.h"
#include "features/guild/arena/view_battle_log.h"
#include "features/heroes/roster/view_hero_list.h"
#include "features/home/hud/home_hud.h"
#include "features/quests/board/quest_npc.h"
#include "features/quests/board/view_quest_board_detail.h"
#include "net/chat_manager.h"
#include "tools/console/battle_commands.h"
#include "tools/console/command.h"
#include "tools/console/data_commands.h"
#include "tools/console/screen_commands.h"
#include "tools/console/vell_command.h"
#include "tools/playground/ai_test_map.h"
#include "tutorial/dialogue/dialogs.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/sfx_manager.h"
#include "ui/sound/speech_line_manager.h"

namespace tools {
namespace {

using namespace battlefield;
using namespace features;
using battle::Matchup;
using core::VellSave;
using engine::InterfaceTween;
using std::string;
using tutorial::DialogActor;
using tutorial::Dialogs;

// The operations of the table that no class has under a name of its own.
namespace op {

void Nothing() {}
void NothingWith(float) {}

void PlayById(InterfaceTween& tween, const string& id) {
  for (const auto& component : tween.GetObject().Components())
    if (auto* one = dynamic_cast<InterfaceTween*>(component.get()); one && std::to_string(one->group) == id)
      one->Resume(true);
}
void Restart(InterfaceTween& tween) { tween.Play(); }

void BecomeDark(BattleManager&) { Stage::Instance().OnStartSkillTime(); }
void BecomeWhite(BattleManager&) { Stage::Instance().OnEndSkillTime(); }
void HideHint(BattleGroupIndicator& indicator) { indicator.resistanceRoot->HideHint(); }
template <class Marker>
void ShowHint(Marker& marker) {
  marker.resistanceRoot->ShowHint(Matchup::Counters);
}
void PlayAnimation(VisUnit3d& unit, const string& name) { unit.PlayAnimation(name); }
void AddSkillPoint(WidgetSkillPointList& list, int value) {
  list.UpdateSkillPoint(list.SkillPoint() + std::clamp(value, 0, list.SlotCount));
}
void RemoveSkillPoint(WidgetSkillPointList& list, int value) {
  list.UpdateSkillPoint(list.SkillPoint() - std::clamp(value, 0, list.SkillPoint()));
}

void FadeInOut(Dialogs& dialogs) { dialogs.Run(dialogs.FadeInOut()); }
void TestTutorial(HomeHUD& hud) { hud.ShowTutorial("TutorialUnlockGuildTeam"); }
void SetNpcInfo(WidgetQuestNPC& npc, int dialogId) { npc.SetInfo(dialogId); }
void PlaySpeech(int recordId, float delay) {
  auto& speech = ui::SpeechLineManager::Instance();  // there is none before the first dialogue
  speech.After(delay, {&speech, [&speech, recordId] { speech.Play(recordId); }});
}
void ClearAllSave(const string& name) { VellSave::ClearAllSave(name); }

}  // namespace op
}  // namespace

std::vector<VellCommandObject> AllCommands() {
  using Battle = BattleCommands;
  using Cell = VisBattlePrepareCellGrid;
  using Data = DataCommands;
  using Screen = ScreenCommands;
  const string map = "BattleMap", manager = "BattleScriptsObject";
  return {
      Command("PlayId", "PlayById", op::PlayById),
      Command("Restart", "Restart", op::Restart),
      Command("draw_sector", "DrawSector", Battle::DrawSector),
      Command("draw_line", "DrawLine", Battle::DrawLine),
      Command("draw_cell", "DrawCell", Battle::DrawCell),
      Command("TestAtan2", "TestATan2", core::FInt::TestATan2),
      Command("TestAsin", "TestAsin", core::FInt::TestAsin),
      Command("testBingo", "TestBingo", core::Utils::TestBingo),
      Command("display_map_grid", "DisplayMapGrid", &AiTestMap::DisplayMapGrid).Says("show map grid").On(map),
      Command("hide_map_grid", "HideMapGrid", &AiTestMap::HideMapGrid).Says("hide map grid").On(map),
      Command("display_debugh_map_info", "DisplayMapDebugInfo", &AiTestMap::DisplayMapDebugInfo)
          .Says("show debug map info")
          .On(map),
      Command("hide_debugh_map_info", "HideMapDebugInfo", &AiTestMap::HideMapDebugInfo)
          .Says("hide debug map info")
          .On(map),
      Command("Play", "Play", &ui::BGMManager::Play).Defaults({"-1", "-1", "-1"}),
      Command("Stop", "Stop", &ui::BGMManager::Stop).Defaults({"-1", "-1"}),
      Command("dark", "BecomeDark", op::BecomeDark).On(manager),
      Command("white", "BecomeWhite", op::BecomeWhite).On(manager),
      Command("StartPreWarmBattle", "StartPreWarmBattle", &BattleManager::StartPreWarmBattle)
          .Says("fight for two seconds at ten times the speed, then start anew")
          .On(manager),
      Command("UpdateConfigParameter", "UpdateConfigParameter", Battle::UpdateConfigParameter)
          .Says("read the battle's settings files again"),
      Command("HideRestrictionHint", "HideRestrictionHint2", op::HideHint),
      Command("sprite", "CreateResistantSprite", &op::ShowHint<BattleGroupIndicator>),
      Command("AutoRange", "GetAutoAssiginScoreForPlayer", Battle::GetAutoAssiginScoreForPlayer),
      Command("DrawGroup", "DrawCheckAutoAssinginBox", Battle::DrawCheckAutoAssinginBox),
      Command("PlayTween", "PlayTween", &BattleText::Play),
      Command("eulerAngle", "MapDirectionToWorldEulerAngle", battle::MapHelper::MapDirectionToWorldEulerAngle),
      Command("create_unit", "CreateUnitLater", Battle::CreateUnitLater).Says("create unit at map"),
      Command("create_unit", "CreateUnit", Battle::CreateUnit).Says("create unit at map"),
      Command("RemoveUnit", "RemoveUnits", DebugController::RemoveUnits),
      Command("RemoveHero", "RemoveHero", DebugController::RemoveHero),
      Command("play_effect", "Play", Battle::PlayEffect).Defaults({"0"}),
      Command("display_map_grid", "DisplayMapGrid", &VisBattleMap::DisplayMapGrid).Says("show map grid").On(map),
      Command("hide_map_grid", "HideMapGrid", &VisBattleMap::HideMapGrid).Says("hide map grid").On(map),
      Command("display_debugh_map_info", "DisplayMapDebugInfo", Battle::DisplayMapDebugInfo)
          .Says("show debug map info")
          .On(map),
      Command("hide_debugh_map_info", "HideMapDebugInfo", Battle::HideMapDebugInfo).Says("hide debug map info").On(map),
      Command("ChangeInactive", "ChangeToInactive", &Cell::ChangeToInactive),
      Command("ChangeActive", "ChangeToActive", &Cell::ChangeToActive),
      Command("ChangeClear", "ChangeToClear", &Cell::ChangeToClear),
      Command("Selected", "Selected", &Cell::Selected),
      Command("Unselected", "Unselected", &Cell::Unselected),
      Command("play", "PlayAnimation", op::PlayAnimation),
      Command("TestHome", "TestHome", Screen::TestHome),
      Command("help", "OutputAllCommnd", VellCommand::OutputAllCommnd).Defaults({""}).Says("list all the command"),
      Command("update_sprite", "UpdateSprite", &DialogActor::UpdateSprite),
      Command("set_actor", "SetActor", &DialogActor::SetActor),
      Command("set_focus", "SetFocus", &DialogActor::SetFocus).Defaults({"None", "0"}),
      Command("PlayTest", "PlayTest", Screen::PlayTestDialog),
      Command("ChangeSkin", "ChangeSkin", &tutorial::DialogText::ChangeSkin),
      Command("Next", "Play", &Dialogs::OnTouchCollider).On("Dialog"),
      Command("FadeInOut", "FadeInOutTest", op::FadeInOut),
      Command("Message", "PushMessage", Screen::PushMessage),
      Command("PlayHand", "Play", &VadidaEventHand::Play),
      Command("StopHand", "Stop", &VadidaEventHand::Stop),
      Command("ClearPlayerLog", "ClearPlayerLog", &ViewGuildArenaBattleLog::ClearPlayerLog),
      Command("ClearGuildLog", "ClearGuildLog", &ViewGuildArenaBattleLog::ClearGuildLog),
      Command("InitCsv", "InitCsv", data::CsvManager::Init),
      Command("TestEq", "Test", Screen::TestEquipment),
      Command("TestHe", "TestHero", Screen::TestHero),
      Command("TestEvolveComplete", "TestEvolveComplete", Screen::TestEvolveComplete),
      Command("SetNormal", "SetNormal", Screen::SetNormal),
      Command("SetLocked", "SetLocked", Screen::SetLocked),
      Command("SetSummon", "SetSummonReady", Screen::SetSummonReady),
      Command("View", "TestView", Screen::TestView),
      Command("TutorialTest", "TestTutorial", op::TestTutorial),
      Command("InitHealth", "Init", &DoubleColorHealthBar::SetValueImmediately),
      Command("sprite", "CreateResistantSprite", &op::ShowHint<WidgetGroupFlag>),
      Command("loadinghero", "DebugSet", &app::ViewLoadingHeroInfo::UpdateHeroInfo),
      Command("Test_Hero_Prepare", "Test", Screen::TestMenu),
      Command("Tooltip_Test_Init", "Test", Screen::TestTooltip),
      Command("Test_Hero_List", "Test", Screen::TestEntry),
      Command("PlayRemoveButton", "PlayHeroIconTweenAnimation", Screen::PlayHeroIconTweenAnimation),
      Command("PlayFadeIn", "PlayFadeIn", &WidgetBattleTroopHealthBar::PlayFadeIn).On("troopHealthBar"),
      Command("PlayShake", "PlayShakeLight", &WidgetBattleTroopHealthBar::PlayShakeLight),
      Command("AddSkillPoint", "AddSkillPoint", op::AddSkillPoint),
      Command("RemoveSkillPoint", "RemoveSkillPoint", op::RemoveSkillPoint),
      Command("UpdateSkillPoint", "UpdateSkillPoint", &WidgetSkillPointList::UpdateSkillPoint),
      Command("TestPoint", "ConvertToWorldPosition", &WidgetSkillPointSlot::ConvertToWorldPosition),
      Command("ActiveSkillPointSlot", "Active", &WidgetSkillPointSlot::Active),
      Command("InactiveSkillPointSlot", "Inactive", &WidgetSkillPointSlot::Inactive),
      Command("progressinit", "Init", &WidgetProgressInfo::Init),
      Command("npcInit", "SetInfo", op::SetNpcInfo),
      Command("npcClose", "Close", &WidgetQuestNPC::Close),
      Command("ItemTest", "InitTest", Screen::InitTest),
      Command("DebugSendReset", "DebugSendReset", Screen::DebugSendReset),
      Command("play_sfx", "Play", &ui::SFXManager::Play).Defaults({"0"}).Says("Play sound effects").On("__SFXManager"),
      Command("play_speech", "Play", op::PlaySpeech).Defaults({"0"}).Says("Play speech"),
      Command("fixedNum", "Create_FixNum", Data::Create_FixNum),
      Command("test_fix_sin", "TestSin", op::NothingWith),
      Command("test_fix_cos", "TestCos", op::NothingWith),
      Command("test_battle_unit_data", "TestBattleUnitDataSerialization", Data::TestBattleUnitDataSerialization),
      Command("run_asin", "CreateAsin", Data::CreateAsin),
      Command("RestartAll", "RestartAll", Data::RestartAll),
      Command("run_deasin", "CreateDeAsin", Data::CreateDeAsin),
      Command("run_sin", "TestSinCase", op::Nothing),
      Command("run_sin", "TestSinCase", op::Nothing),
      Command("run_cos", "TestCosCase", op::Nothing),
      Command("RemoveLocalSave", "ClearAllSave", op::ClearAllSave).Defaults({""}),
      Command("ContainsNamespace", "ContainsNamespace", VellSave::ContainsNamespace),
      Command("CreateNamespace", "CreateNamespace", VellSave::CreateNamespace),
      Command("TestVellSaveObject", "Test", core::VellSaveObject::Test),
  };
}

}  // namespace tools
