/*
 * Reads the command line into Options with the help of one table. Read() finds each argument by
 * name in the table, takes the next argument as its value if the option wants one, and lets the
 * entry's `set` check and store it. Help() prints the same table, so a new entry is both read and
 * listed.
 */
#include "engine/run/options.h"

#include <fmt/format.h>

#include <charconv>
#include <functional>

#include "engine/base/strings.h"

namespace engine {
namespace {

struct Option {
  const char* name;
  const char* value;  // null: a switch
  const char* help;
  // Stores the value and returns whether it is acceptable; a switch is handed an empty text.
  std::function<bool(Options&, const std::string&)> set;
};

// The member is a template argument, so one function serves all plain texts. An empty text is
// refused.
template <std::string Options::* Member>
bool SetText(Options& options, const std::string& value) {
  options.*Member = value;
  return !value.empty();
}

bool SetSize(Options& options, const std::string& value) {
  const char* end = value.data() + value.size();
  // The number ends at the first character that does not belong to it, which must be the `x`. The
  // end is checked before that character is read, since "1136" alone has none.
  const auto width = std::from_chars(value.data(), end, options.width);
  if (width.ec != std::errc() || width.ptr == end || *width.ptr != 'x') return false;
  // Nothing may follow the height, so "1136x640px" is refused. Each side must be from 160 to 8192.
  const auto height = std::from_chars(width.ptr + 1, end, options.height);
  return height.ec == std::errc() && height.ptr == end && options.width >= 160 && options.height >= 160 &&
         options.width <= 8192 && options.height <= 8192;
}

bool SetMargins(Options& options, const std::string& value) {
  const std::vector<std::string_view> parts = Split(value, ",");
  if (parts.size() != 2) return false;
  // What is not a number becomes -1 and fails the check of the range below.
  const float sides = ParseNumber<float>(parts[0]).value_or(-1), below = ParseNumber<float>(parts[1]).value_or(-1);
  // Per cent become shares: "5.6,5.4" gives 0.056 left and right, 0.054 below and 0 for the last.
  options.margins = Vec4(sides, below, sides, 0) / 100.0f;
  return sides >= 0 && sides <= 20 && below >= 0 && below <= 20;
}

const Option Table[] = {
    {"--headless", nullptr, "without a window, a graphics card or a sound card",
     [](Options& o, const std::string&) { return o.headless = true; }},
    {"--screenshot", "FILE", "write what is seen after a few seconds as a PNG, then quit",
     SetText<&Options::screenshot>},
    {"--script", "FILE", "play by a script: taps by widget name, waits, screenshots", SetText<&Options::script>},
    {"--reach", "FILE", "write down the views, calls and scenes that this run reaches", SetText<&Options::reach>},
    {"--scene", "NAME", "start at a scene, for instance `gallery`", SetText<&Options::scene>},
    {"--replay", "FILE", "watch a recorded battle", SetText<&Options::replay>},
    {"--language", "CN|CNT|EN", "language of all texts",
     [](Options& o, const std::string& value) {
       // This stores the value before checking it, as the setters for size and margins do. It does
       // no harm, because Read() gives back no options at all after a refusal.
       o.language = value;
       return value == "CN" || value == "CNT" || value == "EN";
     }},
    {"--player", "FILE", "make the player that it describes; he logs in without a password", SetText<&Options::player>},
    {"--size", "WxH", "size of the window, 1136x640 by itself", SetSize},
    {"--margins", "SIDES,BELOW", "keep these per cent of the screen free, as for a notch: 5.6,5.4", SetMargins},
    {"--data-dir", "DIR", "keep settings and saves there", SetText<&Options::dataDir>},
    {"--gateway", "ADDRESS", "play on another server than the one on this machine", SetText<&Options::gateway>},
    {"--developer", nullptr, "with the developers' consoles, see docs/tools.md",
     [](Options& o, const std::string&) { return o.developer = true; }},
    {"--help", nullptr, "this list", [](Options& o, const std::string&) { return o.help = true; }},
};

}  // namespace

// Stops at the first mistake, describes it in `error` and returns nothing. If an option is given
// twice, the later value replaces the earlier one.
std::optional<Options> Options::Read(const std::vector<std::string>& arguments, std::string& error) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    const auto option = std::ranges::find_if(Table, [&](const Option& o) { return name == o.name; });
    if (option == std::end(Table)) {
      error = fmt::format("There is no option {}.", name);
      return {};
    }
    if (option->value && i + 1 == arguments.size()) {
      error = fmt::format("{} needs {}.", name, option->value);
      return {};
    }
    // The next argument is taken as the value whatever it looks like: "--scene --headless" asks
    // for a scene named "--headless".
    const std::string value = option->value ? arguments[++i] : "";
    if (!option->set(options, value)) {
      // The message prints what the option takes, which is null for a switch. A switch's `set`
      // therefore has to return true, as those in the table do.
      error = fmt::format("{} takes {}, not \"{}\".", name, option->value, value);
      return {};
    }
  }
  return options;
}

std::string Options::Help() {
  std::string text = "./play [OPTION]...\n";
  for (const Option& option : Table)
    text +=
        fmt::format("  {:<24} {}\n", fmt::format("{} {}", option.name, option.value ? option.value : ""), option.help);
  return text;
}

}  // namespace engine
