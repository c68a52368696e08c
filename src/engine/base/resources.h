// What the program is shipped with, read by path without extension: "CSV/Sfx", "Portrait/Marla". Letter case
// counts. The kind that is asked for decides which files match, so a picture is never taken for a text.
#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Resources {
  enum class Kind { Text, Bytes, Picture, Sound, Font };

  // Where to look, first match wins. At first: the repository's resources/, where hand-made files stand (so one of
  // them replaces a generated one of the same path), then resources/ beside the program, where the build puts what
  // it generates.
  static std::vector<std::filesystem::path>& Roots();

  // None when there is no such resource, also for a path that would leave the roots.
  static std::optional<std::string> Text(std::string_view path);     // .json .csv .txt .svg
  static std::optional<std::string> Bytes(std::string_view path);    // .bytes
  static std::optional<std::string> Picture(std::string_view path);  // the file's bytes; a downloaded patch comes first
  // Finds a file of the downloaded patch, by its path with extension; returns null when the patch lacks it. Set by
  // whoever loads the patch.
  static inline const std::string* (*patched)(std::string_view file) = nullptr;
  static std::optional<std::filesystem::path> Find(std::string_view path, Kind kind);
  // The paths of all resources of a kind below a folder, sorted. For tests and tools.
  static std::vector<std::string> List(std::string_view folder, Kind kind);
};

}  // namespace engine
