// Console commands that fill a screen or a widget with made-up data, to look at it. None changes the player's state.
#pragma once
#include <string>

namespace battlefield {
class MenuBattleChangeHero;
class MenuBattleHeroTooltip;
class WidgetBattleHeroList;
class WidgetHeroOnBattle;
}  // namespace battlefield
namespace features {
class WidgetCropsLevel;
class WidgetHeroCard;
}  // namespace features
namespace net {
class ChatManager;
}

namespace tools {

struct ScreenCommands {
  static void TestHome(float duration, float startDistance);
  static void TestView();  // the player is asked for a name
  static void PlayTestDialog();
  static void DebugSendReset();  // the exception: the server resets the crusade
  static void PushMessage(net::ChatManager& chat, const std::string& text);  // seen here only, in the world's channel

  static void TestEquipment(int count);
  static void TestHero(int passiveSkillId);
  static void TestEvolveComplete();

  static void SetNormal(features::WidgetHeroCard& card);
  static void SetLocked(features::WidgetHeroCard& card);
  static void SetSummonReady(features::WidgetHeroCard& card);
  static void InitTest(features::WidgetCropsLevel& card, int position, int corpsBattleId);

  static void TestMenu(battlefield::MenuBattleChangeHero& menu);
  static void TestTooltip(battlefield::MenuBattleHeroTooltip& tooltip);
  static void TestEntry(battlefield::WidgetBattleHeroList& entry, bool isChecked);
  static void PlayHeroIconTweenAnimation(battlefield::WidgetHeroOnBattle& slot, bool forward);
};

}  // namespace tools
