#include "text_sources.h"

#include <set>

#include "data/csv/column_types.h"
#include "data/csv/csv_reader.h"
#include "data/csv/parse.h"
#include "engine/base/files.h"

namespace {

const std::vector<std::string> Header = {"id", "key", "en", "cn", "cnt"};

TextSource ReadRow(const std::string& file, int row, const std::vector<std::string>& cells) {
  if (cells.size() != Header.size()) {
    throw std::runtime_error(fmt::format("{}:{}: {} cells in place of {}", file, row, cells.size(), Header.size()));
  }
  TextSource text{file, row, data::ParseInt(cells[0]), cells[1], cells[2], cells[3], cells[4]};
  if (text.id < 1 || !data::IsValidVariableName(text.key)) {
    throw std::runtime_error(fmt::format("{}:{}: bad id or key", file, row));
  }
  return text;
}

}  // namespace

std::string ReadSourceFile(const std::filesystem::path& file) {
  if (auto content = engine::Files::Read(file)) return *content;
  throw std::runtime_error("can't read " + file.string());
}

std::vector<TextSource> ReadTextSources(const std::filesystem::path& folder) {
  std::vector<TextSource> texts;
  std::set<std::string> keys;
  std::set<int> ids;
  std::string twice;
  for (const std::string& name : engine::Files::List(folder)) {
    if (!name.ends_with(".csv")) continue;
    std::string file = (folder / name).string();
    data::CsvReader reader;
    reader.ReadFromString(ReadSourceFile(file));
    if (reader.ReadLine(0) != Header) throw std::runtime_error(file + ":1: the header is not id,key,en,cn,cnt");
    for (int row = 1; row < reader.Height(); ++row) {
      texts.push_back(ReadRow(file, row + 1, reader.ReadLine(row)));
      if (keys.insert(texts.back().key).second && ids.insert(texts.back().id).second) continue;
      if (twice.empty()) twice = fmt::format("{}:{}: this id or key stands twice", file, row + 1);
    }
  }
  if (!twice.empty()) {
    const int free = std::ranges::max(texts, {}, &TextSource::id).id + 1;
    throw std::runtime_error(fmt::format("{}; the id {} is free", twice, free));
  }
  std::ranges::sort(texts, {}, &TextSource::id);
  return texts;
}
