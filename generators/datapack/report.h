#pragma once
#include <string>
#include <string_view>
#include <vector>

// What is wrong with the data. All of it is collected, so that one run shows everything.
class Report {
 public:
  struct Place {
    std::string_view file;
    int row, column;  // from 1
  };
  void Error(const Place& place, std::string_view text);
  void Error(std::string textWithPlace) { mErrors.push_back(std::move(textWithPlace)); }  // for files without rows

  // Prints everything; false when there were errors.
  bool Finish() const;

 private:
  std::vector<std::string> mErrors;
};
