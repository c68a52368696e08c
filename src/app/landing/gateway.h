// Questions to the gateway, the web server that every start begins with: may this version run, is there a patch, what
// is new, which game servers are there.
#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "engine/scene/routine.h"

namespace app {

struct GatewayAnswer {
  enum { Whole, Failed, Late } state = Late;
  std::string body;

  // Throws std::runtime_error when there is no whole answer, or it is no JSON.
  nlohmann::json Read() const;
};

// Waits for at most `patience` seconds; after `calm` seconds the busy indicator shows. `question` is what follows the
// gateway's address: "/getserverlist?group=0".
engine::Routine<GatewayAnswer> AskGateway(std::string question, float patience, float calm);

// Each reads one field of an answer, and throws std::runtime_error if it is missing, of another type or out of range.
// Text() accepts at most 32 KB.
int64_t WholeNumber(const nlohmann::json& record, const char* key, int64_t first, int64_t last);
int WholeNumber(const nlohmann::json& record, const char* key);
std::string Text(const nlohmann::json& record, const char* key);

}  // namespace app
