#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

// What is wrong with the data. All of it is collected, so that one run shows everything.
class Report {
 public:
  explicit Report(bool draft) : mDraft(draft) {}

  struct Place {
    std::string_view file;
    int row, column;  // from 1
  };
  void Error(const Place& place, std::string_view text);
  // Something that is still to be made, such as "texts": an error, too, unless the data is a draft.
  void Missing(std::string_view kind, const Place& place, std::string_view text);

  // Prints everything; false when there were errors.
  bool Finish() const;

 private:
  bool mDraft;
  std::vector<std::string> mErrors;
  std::map<std::string, int, std::less<>> mMissing;
};
