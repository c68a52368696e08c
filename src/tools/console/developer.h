// The consoles of developers. For main.cpp.
#pragma once

namespace tools {

#ifdef NDEBUG
inline constexpr bool IsDeveloperBuild = false;
#else
inline constexpr bool IsDeveloperBuild = true;
#endif

// Makes the command console and the network console. Both stay hidden until their keys are pressed. Scripts learn:
//
//   console play_effect 10005 3,4     enters that line
//   console target BattleMap          makes that object the current target
//   expect console "No return value"  what the last line has printed holds that text
//
// A line's refusal fails the script, unless the step is `refuse console LINE`.
void StartConsoles();

}  // namespace tools
