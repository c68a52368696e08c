// Writes down what a run of the program reaches, a line each: "view ViewMail", "call MailList", "scene Home".
// scripts/reach reads these files, and names what nobody has reached.
#pragma once
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string_view>

namespace engine {

class Reach {
 public:
  // Throws std::runtime_error when the file cannot be written.
  static void Start(const std::filesystem::path& file) {
    sFile = std::ofstream(file);
    if (!sFile) throw std::runtime_error(file.string() + " cannot be written");
  }
  static void Stop() { sFile = {}; }

  static void Note(std::string_view kind, std::string_view name) {
    if (sFile.is_open()) sFile << kind << ' ' << name << '\n';
  }
  // Notes the use of a shortcut that players lack, such as a console command. What the run reaches after it does not
  // count as reached by players.
  static void NoteShortcut(std::string_view name) { Note("shortcut", name); }

 private:
  static inline std::ofstream sFile;
};

}  // namespace engine
