/*
 * Turns each error into one line such as Heroes.csv:3:5: text as it comes in, and prints them all
 * to stderr together, followed by their number.
 */
#include "report.h"

#include <cstdio>

void Report::Error(const Place& place, std::string_view text) {
  mErrors.push_back(fmt::format("{}:{}:{}: {}", place.file, place.row, place.column, text));
}

bool Report::Finish() const {
  for (const std::string& error : mErrors) std::fprintf(stderr, "%s\n", error.c_str());
  if (!mErrors.empty()) std::fprintf(stderr, "%zu errors in the data\n", mErrors.size());
  return mErrors.empty();
}
