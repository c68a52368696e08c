/*
 * Finds shipped files by trying each root in turn and, within it, each extension of the wanted
 * kind. Text(), Bytes() and Picture() read what Find() returns, and List() walks the same roots.
 * The list of roots is shared, so a change made through Roots() affects later lookups.
 */
#include "engine/base/resources.h"

#include <set>

#include "engine/base/files.h"

namespace engine {

namespace fs = std::filesystem;

static std::span<const char* const> Extensions(Resources::Kind kind) {
  static constexpr const char* text[] = {".json", ".csv", ".txt", ".svg"};
  static constexpr const char* bytes[] = {".bytes"};
  static constexpr const char* picture[] = {".png", ".jpg", ".svg"};
  static constexpr const char* sound[] = {".ogg", ".wav"};
  static constexpr const char* font[] = {".ttf", ".otf", ".ttc"};
  switch (kind) {
    case Resources::Kind::Text:
      return text;
    case Resources::Kind::Bytes:
      return bytes;
    case Resources::Kind::Picture:
      return picture;
    case Resources::Kind::Sound:
      return sound;
    case Resources::Kind::Font:
      return font;
  }
  return {};
}

std::vector<fs::path>& Resources::Roots() {
  // Filled at first use from the folder of the running program, which Linux gives as the link
  // /proc/self/exe.
  static std::vector<fs::path> roots = [] {
    std::error_code unknown;
    const fs::path home = fs::read_symlink("/proc/self/exe", unknown).parent_path();
    return std::vector<fs::path>{home / "authored", home / "resources"};
  }();
  return roots;
}

std::optional<fs::path> Resources::Find(std::string_view path, Kind kind) {
  for (const fs::path& root : Roots()) {
    const std::optional<fs::path> place = Files::Below(root, path);
    // A path refused for one root ends the search instead of trying the next.
    if (!place) return {};
    for (const char* extension : Extensions(kind)) {
      fs::path file = *place;
      // Appends rather than replaces, so a dot in the name survives: "a.b" becomes "a.b.png".
      file += extension;
      std::error_code missing;
      if (fs::is_regular_file(file, missing)) return file;
    }
  }
  return {};
}

static std::optional<std::string> ReadFound(const std::optional<fs::path>& file) {
  return file ? Files::Read(*file) : std::nullopt;
}

std::optional<std::string> Resources::Text(std::string_view path) { return ReadFound(Find(path, Kind::Text)); }
std::optional<std::string> Resources::Bytes(std::string_view path) { return ReadFound(Find(path, Kind::Bytes)); }

std::optional<std::string> Resources::Picture(std::string_view path) {
  // The patch is asked for .png alone, even where the shipped picture is a .jpg or .svg.
  if (const std::string* bytes = patched ? patched(std::string(path) + ".png") : nullptr) return *bytes;
  const auto file = Find(path, Kind::Picture);
  return file ? Files::Read(*file) : std::nullopt;
}

std::vector<std::string> Resources::List(std::string_view folder, Kind kind) {
  // Sorts, and merges a path that occurs in several roots or with several extensions.
  std::set<std::string> found;
  for (const fs::path& root : Roots()) {
    std::error_code error;
    for (fs::recursive_directory_iterator at(root / folder, error), end; !error && at != end; at.increment(error))
      if (std::ranges::count(Extensions(kind), at->path().extension().string()))
        found.insert(fs::path(at->path()).replace_extension().lexically_relative(root).string());
  }
  return {found.begin(), found.end()};
}

}  // namespace engine
