#include "report.h"

#include <cstdio>

void Report::Error(const Place& place, std::string_view text) {
  mErrors.push_back(fmt::format("{}:{}:{}: {}", place.file, place.row, place.column, text));
}

void Report::Missing(std::string_view kind, const Place& place, std::string_view text) {
  if (!mDraft) return Error(place, text);
  ++mMissing.try_emplace(std::string(kind)).first->second;
}

bool Report::Finish() const {
  for (const std::string& error : mErrors) std::fprintf(stderr, "%s\n", error.c_str());
  if (!mErrors.empty()) std::fprintf(stderr, "datapack: %zu errors, nothing packed\n", mErrors.size());
  std::string missing;
  for (const auto& [kind, count] : mMissing)
    missing += fmt::format("{}{} {}", missing.empty() ? "" : ", ", count, kind);
  if (!missing.empty()) std::fprintf(stderr, "datapack: a draft, still missing: %s\n", missing.c_str());
  return mErrors.empty();
}
