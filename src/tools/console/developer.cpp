#include "tools/console/developer.h"

#include <fmt/ranges.h>

#include "engine/device/input.h"
#include "engine/run/script.h"
#include "engine/widgets/text_input.h"
#include "features/guild/tower/view_guild_crusade_tower.h"
#include "features/home/screens.h"
#include "tools/console/vell_command.h"
#include "tools/console/vell_command_gui.h"
#include "tools/harness/game_client_console.h"

namespace tools {
namespace {

using engine::Routine;
using engine::Script;

Routine<> EnterLine(Script::Values words, bool mustRun) {
  VellCommandGUI& console = VellCommandGUI::Instance();
  console.input = fmt::format("{}", fmt::join(words, " "));
  if (console.Submit() != mustRun) throw std::runtime_error(mustRun ? console.Output().back().text : "it has run");
  co_await engine::Frames(2);
}

Routine<> ChooseTarget(Script::Values values) {
  if (!VellCommandGUI::Instance().SetTarget(VellCommand::ParseArguments(values[0]).at(0)))
    throw std::runtime_error("there is no such object");
  co_return;
}

Routine<> ExpectOutput(Script::Values values) {
  const std::string answer = VellCommandGUI::Instance().LastAnswer();
  if (answer.find(VellCommand::ParseArguments(values[0]).at(0)) == answer.npos)
    throw std::runtime_error("the console says: " + answer);
  co_return;
}

// In the guild's tower, U makes the enemy speak and J silences him.
void OnTowerKey(engine::Key key) {
  auto* tower = dynamic_cast<features::ViewGuildCrusadeTower*>(features::Screens::Find<features::screen::GuildTower>());
  if (!tower || engine::TextInput::Focused()) return;
  if (key == engine::Key::U) tower->ShowEnemyChat();
  if (key != engine::Key::J) return;
  tower->HideEnemyChat();
  engine::Log::Info("Hide");
}

}  // namespace

void StartConsoles() {
  VellCommandGUI::Instance();
  GameClientConsole::Instance();
  engine::Input::keyPressed.Add(&OnTowerKey);
  Script::Teach("console target PATH", ChooseTarget);
  Script::Teach("console LINE...", [](Script::Values words) { return EnterLine(std::move(words), true); });
  Script::Teach("refuse console LINE...", [](Script::Values words) { return EnterLine(std::move(words), false); });
  Script::Teach("expect console TEXT", ExpectOutput);
}

}  // namespace tools
