#pragma once
#include <string>
#include <string_view>
#include <vector>

// Collects the errors in the data, so that one run shows them all.
class Report {
 public:
  struct Place {
    std::string_view file;
    int row, column;  // from 1
  };
  void Error(const Place& place, std::string_view text);
  void Error(std::string textWithPlace) { mErrors.push_back(std::move(textWithPlace)); }  // for files without rows

  // Prints all errors; returns false when there were any.
  bool Finish() const;

 private:
  std::vector<std::string> mErrors;
};
