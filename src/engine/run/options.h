// What the program was asked for on its command line.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/maths.h"

namespace engine {

struct Options {
  bool headless = false;
  std::string screenshot;  // write this picture, then quit
  std::string script;      // a file for script.h
  std::string reach;       // a file for engine/base/reach.h
  std::string scene;       // starts here instead of at the title
  std::string replay;      // a recorded battle to watch
  std::string language;    // CN, CNT or EN; empty: as last time
  std::string player;      // a file that describes a prepared player
  std::string dataDir;
  std::string gateway;  // empty: a server of its own on this machine
  int width = 1136, height = 640;
  Vec4 margins{0};         // as Device::SafeMargins()
  bool developer = false;  // the consoles can be opened
  bool help = false;

  // None when something is wrong; the reason is in `error`.
  static std::optional<Options> Read(const std::vector<std::string>& arguments, std::string& error);
  static std::string Help();
};

}  // namespace engine
