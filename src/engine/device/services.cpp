#include "engine/device/services.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

#include <nlohmann/json.hpp>
#include <random>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/device/window.h"
#include "engine/scene/engine.h"

namespace engine {

std::string Device::Id() {
  constexpr std::string_view key = "DEVICE_ID";
  if (!Settings::Has(key)) {
    std::random_device chance;
    // Padding keeps the length at 32 digits: a draw of 0x2a becomes 0000002a.
    Settings::Set(key, fmt::format("{:08x}{:08x}{:08x}{:08x}", chance(), chance(), chance(), chance()));
    Settings::Flush();
  }
  return Settings::Text(key);
}

static utsname Names() {
  // Zeroed first, so that the names are empty strings if uname() fails.
  utsname names{};
  uname(&names);
  return names;
}

std::string Device::Name() { return Names().nodename; }
std::string Device::Platform() { return SDL_GetPlatform(); }
std::string Device::System() { return fmt::format("{} {}", Names().sysname, Names().release); }
int Device::Memory() { return SDL_GetSystemRAM(); }

std::string Device::Model() {
  const std::optional<std::string> product = Files::Read("/sys/devices/virtual/dmi/id/product_name");
  // Keeps the first line only. Without a line break find() gives npos, and substr() then takes the
  // whole text.
  return product && !product->empty() ? product->substr(0, product->find('\n')) : Names().machine;
}

// The system prefers the first interface that is up; those of mobile modems have names of their own.
static Device::Network FromInterfaces() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return Device::Network::None;
  auto network = Device::Network::None;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    // AF_PACKET entries describe the hardware and exist without any network address, so they prove
    // no connection.
    const bool usable = one->ifa_addr && (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING) &&
                        !(one->ifa_flags & IFF_LOOPBACK) && one->ifa_addr->sa_family != AF_PACKET;
    if (!usable) continue;
    const std::string_view name = one->ifa_name;
    const bool modem = name.starts_with("wwan") || name.starts_with("rmnet") || name.starts_with("ppp");
    // Local wins in either order: wwan0 before eth0 gives Carrier, then Local; eth0 before wwan0
    // stays Local.
    if (!modem)
      network = Device::Network::Local;
    else if (network == Device::Network::None)
      network = Device::Network::Carrier;
  }
  freeifaddrs(all);
  return network;
}

Device::Network Device::Reachability() { return reachability ? reachability() : FromInterfaces(); }

bool Device::OpenAddress(const std::string& address) {
  // Tested before the replacement is called, so that one too gets web addresses only.
  if (!address.starts_with("http://") && !address.starts_with("https://")) {
    Log::Warning("Not opened, for it is no web address: {}", address);
    return false;
  }
  // SDL starts the browser with the address as its one argument; no shell reads it.
  return openAddress ? openAddress(address) : SDL_OpenURL(address.c_str()) == 0;
}

void Device::ShowMessage(const std::string& text) {
  if (showMessage) return showMessage(text);
  const char* name = SDL_GetHint(SDL_HINT_APP_NAME);
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, name ? name : "", text.c_str(), Window::Handle());
}

void KeptReports::Send(Report report) {
  sent.push_back(std::move(report));
  // Each call adds one report, so dropping one is enough: 1001 become 1000.
  if (sent.size() > Limit) sent.pop_front();
}

LocalLogin::LocalLogin() { Engine::input.Add(this, &LocalLogin::Answer); }
void LocalLogin::Initialise() { mAnswers.emplace_back("OnInitSuc", "{}"); }

void LocalLogin::Show() {
  mAnswers.emplace_back("OnLoginSuc", nlohmann::json{{"PUID", account}, {"srcUID", account}}.dump());
}

void LocalLogin::Answer() {
  // The list is emptied before the handlers run. One that calls Show() again adds to the new list,
  // answered the next time, and does not disturb this loop.
  for (const auto& [message, data] : std::exchange(mAnswers, {})) answered.Raise(message, data);
}

}  // namespace engine
