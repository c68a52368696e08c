// How a tutorial tells the server that it is over, wherever it was played.
#pragma once
#include "proto/tutorial.sproto.h"
#include "state/ask.h"

namespace tutorial {

using Completion = state::wire::CompleteTutorial;
using ApplyCompletion = void(const Completion::response&, const Completion::request&);

void ApplyToGameData(const Completion::response& response, const Completion::request& request);

// Ends when the server has accepted the report, or the player has read why not. He may send it again, twice; after that
// the game goes on without it. In the guided start, one that got no answer can be sent again as often as he likes.
// Without a login nothing is sent. `apply` applies the answer to GameData. The boxes are the system's, which show above
// a black screen.
engine::Routine<state::Answer<Completion>> ReportTutorial(Completion::request request,
                                                          ApplyCompletion* apply = ApplyToGameData);

}  // namespace tutorial
