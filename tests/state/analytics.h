#pragma once
#include <fmt/format.h>

#include <string>
#include <vector>

#include "state/screen_port.h"

namespace state {

// What is reported to the analytics while it lives, one line each: "use Consume_Gold_HeroEvolve 1200".
class AnalyticsCapture {
 public:
  AnalyticsCapture() { Ports::analytics = std::make_unique<Port>(reports); }
  ~AnalyticsCapture() { Ports::analytics = std::make_unique<AnalyticsPort>(); }
  AnalyticsCapture(const AnalyticsCapture&) = delete;
  std::vector<std::string> reports;

 private:
  struct Port : AnalyticsPort {
    explicit Port(std::vector<std::string>& to) : reports(to) {}
    void Reward(double gems, std::string_view reason) override { Add("reward {} {}", reason, gems); }
    void ItemUse(std::string_view item, int count) override { Add("use {} {}", item, count); }
    void MissionDone(std::string_view mission) override { Add("completed {}", mission); }
    template <class... A>
    void Add(fmt::format_string<A...> text, A&&... a) {
      reports.push_back(fmt::format(text, std::forward<A>(a)...));
    }
    std::vector<std::string>& reports;
  };
};

}  // namespace state
