/*
 * Puts a question to the gateway and turns the JSON answer into checked values. AskGateway reports
 * failure and lateness as a state and does not throw for them; the throwing starts with Read() and
 * goes on in WholeNumber and Text. A caller can therefore read a whole answer in one try block and
 * look at the state afterwards to choose its message.
 */
#include "app/landing/gateway.h"

#include <nlohmann/json.hpp>

#include "app/landing/landing.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/device/http.h"
#include "ui/boxes/workable.h"

namespace app {

using nlohmann::json;

namespace {

// Lists and texts become labels and buttons, which take hundreds of times their bytes.
constexpr size_t LongestAnswer = 1 << 20, LongestText = 32 << 10;  // bytes

}  // namespace

engine::Routine<GatewayAnswer> AskGateway(std::string question, float patience, float calm) {
  engine::HttpGet request(Landing::GATEWAY_URL + question, LongestAnswer);
  ui::BusySign busy;
  float waited = 0;
  while (!request.Poll() && waited < patience) {
    waited += engine::Time::delta;
    if (waited > calm) busy.Show();
    co_await engine::Frames(1);
  }
  GatewayAnswer answer;
  // Polls once more, so an answer that came just as the patience ran out still counts as Whole.
  answer.state = !request.Poll()           ? GatewayAnswer::Late
                 : request.Error().empty() ? GatewayAnswer::Whole
                                           : GatewayAnswer::Failed;
  answer.body = request.Body();
  if (answer.state == GatewayAnswer::Failed) engine::Log::Warning("{}: {}", Landing::GATEWAY_URL, request.Error());
  co_return answer;
}

json GatewayAnswer::Read() const {
  if (state != Whole) throw std::runtime_error("The gateway did not answer");
  return json::parse(body);
}

int64_t WholeNumber(const json& record, const char* key, int64_t first, int64_t last) {
  const json& value = record.at(key);
  // Compared as doubles: as whole numbers, those beyond int64_t would count as negative.
  const bool inRange =
      value.is_number_integer() && value.get<double>() >= double(first) && value.get<double>() <= double(last);
  if (!inRange) throw std::runtime_error(fmt::format("{} is no whole number from {} to {}", key, first, last));
  return value.get<int64_t>();
}

// The cast loses nothing: 3000000000, above the int maximum of 2147483647, has been refused by the
// range check.
int WholeNumber(const json& record, const char* key) {
  return int(WholeNumber(record, key, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

std::string Text(const json& record, const char* key) {
  std::string text = record.at(key).get<std::string>();
  // The limit counts bytes: a Chinese character takes three in UTF-8.
  if (text.size() > LongestText) throw std::runtime_error(fmt::format("{} is longer than {} bytes", key, LongestText));
  return text;
}

}  // namespace app
