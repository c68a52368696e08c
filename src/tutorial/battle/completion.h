// How a battle tells the server that its tutorial is over, where no report of a level does it.
#pragma once
#include "state/ask.h"

namespace tutorial {

using Completion = state::wire::CompleteTutorial;

// Ends when the server has answered, or the player has read why not. Without a login nothing is sent.
engine::Routine<> ReportTutorial(int id);

// For a completion that no later one makes up for: the player may send it again, twice. `apply` is the state's half.
// The boxes are the system's, which show above a black screen.
engine::Routine<state::Answer<Completion>> ReportTutorialWithRetries(Completion::request request,
                                                                     void (*apply)(const Completion::response&,
                                                                                   const Completion::request&));

}  // namespace tutorial
