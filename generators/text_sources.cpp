/*
 * Reads the sheets of texts into one list sorted by id, and refuses what would be lost or misread
 * on the way. ReadTextSources takes each .csv of a folder through ReadSourceFile, whose
 * CheckCharacters goes over the raw characters before the CSV reader sees them; ReadRow then
 * checks the cells. A malformed row throws at once, while a repeated id or key is reported after
 * the last sheet.
 */
#include "text_sources.h"

#include <set>

#include "data/csv/column_types.h"
#include "data/csv/csv_reader.h"
#include "engine/base/files.h"
#include "engine/base/strings.h"

namespace {

const std::vector<std::string> Header = {"id", "key", "en", "cn", "cnt"};

void Need(bool holds, const std::string& file, int row, std::string_view demand) {
  if (!holds) throw std::runtime_error(fmt::format("{}:{}: {}", file, row, demand));
}

TextSource ReadRow(const std::string& file, int row, const std::vector<std::string>& cells) {
  // Must be the first check, since the lines below index the cells up to 4.
  Need(cells.size() == Header.size(), file, row,
       "the row has not five cells; a text with a comma stands in quotation marks");
  // A cell that doesn't parse becomes 0 and so fails the same check as 0 and negative ids.
  const int id = engine::ParseNumber<int>(cells[0]).value_or(0);
  Need(id > 0, file, row, fmt::format("the id \"{}\" is not a whole number above 0", cells[0]));
  // The key becomes the name of a C++ constant in the generated headers.
  Need(data::IsValidVariableName(cells[1]), file, row,
       fmt::format("the key \"{}\" may only have letters, digits and _", cells[1]));
  return {file, row, id, cells[1], cells[2], cells[3], cells[4]};
}

// Refuses a sheet that isn't UTF-8, and a quotation mark that neither begins or ends its cell nor is doubled: the
// reader would drop it, or read on to the next one, over any number of rows.
void CheckCharacters(const std::string& file, std::string_view sheet) {
  constexpr char32_t ByteOrderMark = 0xFEFF, Damaged = 0xFFFD;
  constexpr std::string_view Lone = "a quotation mark is alone, or isn't doubled; write \"Your \"\"own\"\" men\"";
  const std::string_view header = sheet.substr(0, sheet.find_first_of("\r\n"));
  Need(header.find(',') != header.npos, file, 1, "save the sheet with commas between its cells");
  Need(!header.ends_with(','), file, 1, "the last column has no name; delete it");
  int row = 1;
  bool isQuoted = false;
  // Starting with a line break lets a quotation mark at the very beginning count as the start of a
  // cell.
  char32_t last = '\n';
  while (!sheet.empty()) {
    const char32_t character = engine::TakeCharacter(sheet);
    Need(character != Damaged, file, row, "this is not UTF-8, or damaged; save the sheet as \"CSV UTF-8\"");
    if (character == '"' && isQuoted && sheet.starts_with('"')) {
      sheet.remove_prefix(1);
    } else if (character == '"') {
      // An opening mark is judged by the character before it, a closing one by the character after
      // it. The end of the sheet passes as a line break here and is dealt with behind the loop.
      const char32_t outside = !isQuoted ? last : sheet.empty() ? '\n' : char32_t(sheet[0]);
      Need(outside == ',' || outside == '\n' || outside == '\r', file, row, Lone);
      isQuoted = !isQuoted;
    }
    // Line breaks inside quotation marks belong to the cell and don't count as rows. In "\r\n" the
    // '\r' counts and the '\n' after it is skipped, so the pair is one row.
    if (!isQuoted && (character == '\r' || (character == '\n' && last != '\r'))) {
      Need(last != '\n' && last != '\r', file, row, "the row is empty; delete it");
      ++row;
    }
    if (character != ByteOrderMark) last = character;
  }
  Need(!isQuoted, file, row, Lone);
  Need(last != '"', file, row, "the last row needs a line break behind it");
}

}  // namespace

std::string ReadSourceFile(const std::filesystem::path& file) {
  const auto content = engine::Files::Read(file);
  if (!content) throw std::runtime_error("can't read " + file.string());
  if (file.extension() == ".csv") CheckCharacters(file.string(), *content);
  return *content;
}

std::vector<TextSource> ReadTextSources(const std::filesystem::path& folder) {
  std::vector<TextSource> texts;
  std::set<std::string> keys;
  std::set<int> ids;
  // Holds the first repetition until all sheets are read, because the free id named in the message
  // must lie above every id: with 3, 7 and 5 in use it is 8.
  std::string twice;
  for (const std::string& name : engine::Files::List(folder)) {
    if (!name.ends_with(".csv")) continue;
    std::string file = (folder / name).string();
    data::CsvReader reader;
    reader.ReadFromString(ReadSourceFile(file));
    if (reader.ReadLine(0) != Header) throw std::runtime_error(file + ":1: the header is not id,key,en,cn,cnt");
    for (int row = 1; row < reader.Height(); ++row) {
      const std::vector<std::string>& cells = reader.ReadLine(row);
      if (std::ranges::all_of(cells, &std::string::empty)) continue;
      // The reader counts rows from 0, people from 1 with the header as row 1.
      texts.push_back(ReadRow(file, row + 1, cells));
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
