#include "app/landing/gateway.h"

#include <nlohmann/json.hpp>

#include "app/landing/landing.h"
#include "engine/base/clock.h"
#include "engine/device/http.h"
#include "ui/boxes/workable.h"

namespace app {

using nlohmann::json;

namespace {

// Its destructor hides the indicator, also when the waiting routine is stopped.
struct BusySign {
  ~BusySign() {
    if (shown) ui::SystemIndicator::Hide();
  }
  void Show() {
    if (!std::exchange(shown, true)) ui::SystemIndicator::Show();
  }
  bool shown = false;
};

}  // namespace

engine::Routine<GatewayAnswer> AskGateway(std::string question, float patience, float calm) {
  engine::HttpGet request(Landing::GATEWAY_URL + question);
  BusySign busy;
  float waited = 0;
  while (!request.Poll() && waited < patience) {
    waited += engine::Time::delta;
    if (waited > calm) busy.Show();
    co_await engine::Frames(1);
  }
  GatewayAnswer answer;
  answer.state = !request.Poll()           ? GatewayAnswer::Late
                 : request.Error().empty() ? GatewayAnswer::Whole
                                           : GatewayAnswer::Failed;
  answer.body = request.Body();
  co_return answer;
}

json GatewayAnswer::Read() const {
  if (state != Whole) throw std::runtime_error("The gateway did not answer");
  return json::parse(body);
}

int WholeNumber(const json& record, const char* key) {
  const json& value = record.at(key);
  if (!value.is_number_integer() || value != int(value.get<int64_t>()))
    throw std::runtime_error(fmt::format("{} is no whole number", key));
  return value.get<int>();
}

std::string Text(const json& record, const char* key) { return record.at(key).get<std::string>(); }

}  // namespace app
