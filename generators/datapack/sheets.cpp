/*
 * Checks the sheets of all tables and dialogues against the types of their columns and the rules
 * in rules.h. CheckSheets hands each file to CheckSheet, which parses it and runs one SheetCheck
 * over it: by columns, then by records, then by the files it names. What cannot be right is
 * reported directly; what is only nearly always a slip goes through Doubt, where Exceptions can
 * admit it. Errors are collected in the Report while the checks go on, and an exception ends only
 * the check of its own sheet. The resource roots must be set beforehand, as FileExists searches
 * them.
 */
#include "sheets.h"

#include <set>

#include "cells.h"
#include "data/csv_value_converter.h"
#include "data/record_ids.h"
#include "data/table.h"
#include "data/tables/Localization.h"
#include "engine/base/resources.h"
#include "names.h"
#include "rules.h"
#include "texts.h"

namespace data {

namespace {

// Throws when the text is no value of a column of this type.
struct Parsers : CsvValueConverter {
  static void ParseString(std::string_view) {}
  static void Try(const ColumnType& type, std::string_view text) {
// Expands to one test for each column type. The parsed value is dropped, since only a throw
// matters here.
#define X(name, reader, cells, parse, value) \
  if (type.word == name) return void(parse(text));
    DATA_COLUMN_TYPES(X)
#undef X
  }
};

bool FileExists(std::string_view folder, std::string_view name) {
  using Kind = engine::Resources::Kind;
  // Filled by the first call and kept for the whole run. It holds bare file names, as a cell does
  // not tell in which folder below Sprites/ its picture stands.
  static const std::set<std::string, std::less<>> sprites = [] {
    std::set<std::string, std::less<>> names;
    for (const std::string& path : engine::Resources::List("Sprites", Kind::Picture))
      names.insert(std::filesystem::path(path).filename());
    return names;
  }();
  if (folder == "Sprites/") return sprites.contains(name);
  return std::ranges::any_of(std::array{Kind::Text, Kind::Picture, Kind::Sound, Kind::Bytes}, [&](Kind kind) {
    return engine::Resources::Find(fmt::format("{}{}", folder, name), kind).has_value();
  });
}

// The name must be one that FindRecordId knows; only then does a miss in every table prove that it
// is a text.
std::string_view TableOf(std::string_view recordName) {
  for (const TableInfo* table : LoadedTables())
    if (table->keys.Find(recordName)) return table->name;
  return LocalizationInfo.name;  // it is a text
}

class SheetCheck {
 public:
  SheetCheck(std::string_view table, const CsvSpreadSheet& sheet, Report& report)
      : mTable(table), mSheet(sheet), mReport(report) {}

  void Run() {
    for (const Column& column : mSheet.Header()) {
      if (column.Name == "_ID") continue;  // tablegen has made the table's class from these
      for (const Item& value : Values(column)) CheckValue(column, value);
      CheckTables(column);
      CheckGaps(column);
    }
    for (const Record& record : mSheet.Records()) {
      for (const Column& column : mSheet.Header()) CheckLength(record, column);
      if (mTable == "LocalizationServer")
        CheckText(record.KeyName, {Cell(record, "EN"), Cell(record, "CN"), Cell(record, "CNT")}, mReport);
      if (mTable == DialogLines)
        for (const Item& text : {Cell(record, "Text_EN"), Cell(record, "Text"), Cell(record, "Text_CNT")})
          if (text.text.empty()) mReport.Error(text.place, "the text is missing in this language");
      for (const AttributeColumns& rule : AttributeNames) {
        if (rule.table == mTable) CheckAttributes(record, rule);
      }
    }
    for (const FileColumns& rule : NamedFiles) {
      if (rule.table == mTable) CheckFiles(rule);
    }
  }

 private:
  using Record = CsvSpreadSheet::Record;
  using Column = CsvSpreadSheet::HeaderRecord;

  std::vector<Item> Items(const Record& record, const Column& column) const { return ItemsOf(mSheet, record, column); }

  Item Cell(const Record& record, std::string_view column) const { return CellOf(mSheet, record, column); }

  std::vector<Item> Values(const Column& column) const {
    // Of a list of lists, ItemsOf gives a whole row as one item, so the row is split here. Its
    // parts all keep the place of their cell.
    const bool isSplit = column.Type->word.ends_with("[][]");
    std::vector<Item> values;
    for (const Record& record : mSheet.Records())
      for (const Item& item : Items(record, column))
        for (std::string_view part : isSplit ? SplitCell(item.text) : std::vector{item.text})
          values.push_back({item.place, part});
    return values;
  }

  void CheckValue(const Column& column, const Item& value) const {
    const std::string_view word = engine::Trim(value.text);
    // Blanks are refused only around what would otherwise be a name; sentences may have them. The
    // return keeps the cell from being reported a second time as an unknown name.
    if (word != value.text && IsValidVariableName(word))
      return mReport.Error(value.place, fmt::format("\"{}\" begins or ends with a space", value.text));
    if (column.Type->word.starts_with("id") || value.text.starts_with("LOC_")) {
      if (!value.text.empty() && !FindRecordId(value.text))
        mReport.Error(value.place, fmt::format("no record or text is named {}", value.text));
      return;
    }
    if (mTable == DialogLines) CheckNames(value.place, value.text, mReport);
    // A text that is no number counts as 0 and raises no doubt here; the parser below decides
    // whether it fits the type.
    if (engine::ParseNumber<double>(value.text).value_or(0) < 0) Doubt(column, value, BelowZero);
    try {
      Parsers::Try(*column.Type, value.text);
    } catch (const std::exception& error) {
      mReport.Error(value.place, error.what());
    }
  }

  // All names in a column are of records of one table. Without a majority each of them is in doubt.
  void CheckTables(const Column& column) const {
    std::vector<Item> names = Values(column);
    std::erase_if(names, [](const Item& name) { return FindRecordId(name.text).value_or(ERId::None) == ERId::None; });
    std::map<std::string_view, std::size_t> counts;
    for (const Item& name : names) ++counts[TableOf(name.text)];
    // Of 5 names, 3 from one table pass, as 3 * 2 > 5, and the 2 from another are in doubt, as 2 *
    // 2 <= 5. With 2 against 2, all four are in doubt.
    for (const Item& name : names)
      if (counts[TableOf(name.text)] * 2 <= names.size()) Doubt(column, name, OtherTable);
  }

  // A value is missing where the cell is empty, or says "None" without a 0 in the next one, which would be its number.
  void CheckGaps(const Column& column) const {
    // GetValue counts from 0, so place.column, which counts from 1, is already the index of the
    // next column. The last column has none, and is recognised by its address: `column` must be
    // the header's own element, not a copy.
    const auto isCounted = [&](const Item& value) {  // places count from 1
      return &column != &mSheet.Header().back() && mSheet.GetValue(value.place.row - 1, value.place.column) == "0";
    };
    std::vector<Item> gaps, nones;
    for (const Record& record : mSheet.Records())
      if (const Item cell = Cell(record, column.Name); cell.text.empty()) gaps.push_back({cell.place, "this"});
    for (const Item& value : Values(column))
      if (value.text == "None" && !isCounted(value)) nones.push_back({value.place, "this"});
    // Two or more gaps show that the column may be left open. Empty cells and Nones are counted
    // apart, so one of each raises two doubts.
    for (const auto& missing : {gaps, nones})
      if (missing.size() == 1) Doubt(column, missing[0], OnlyGap);
  }

  // A list down the rows is empty or fills those of its record, unless ListsOfOwnLength has it. Rows without any cell
  // are none of them.
  void CheckLength(const Record& record, const Column& list) const {
    const std::size_t length = Items(record, list).size();
    // A single value or an empty list is due at its own length and passes. A filled list down the
    // rows must match the longest column: of lists with 4, 4 and 3 items, the third is refused.
    std::size_t due =
        length > 0 && list.Type->word.ends_with("[]") ? std::ranges::max(record.HeaderContentLength) : length;
    // A rule measures its lists, empty ones too, by its first column: if LevelMin has 4 items and
    // LevelMax 3, LevelMax is reported with 3 in place of 4.
    for (const ListColumns& rule : ListsOfOwnLength)
      if (rule.table == mTable && IsAmong(list.Name, rule.columns))
        due = rule.eachByItself ? length
                                : Items(record, mSheet.GetHeaderRecord(engine::Split(rule.columns, " ")[0])).size();
    if (length == due) return;
    Doubt(Cell(record, list.Name).place,
          fmt::format("{} has {} items in place of {}; {}", list.Name, length, due, HowToFill(*list.Type)),
          "ListsOfOwnLength");
  }

  // What is nearly always a slip is refused, unless Exceptions has it.
  void Doubt(const Column& column, const Item& value, std::string_view what) const {
    // The kind of doubt must match as well: a column that may go below 0 is still refused for a
    // lone gap.
    const bool isMeant = std::ranges::any_of(Exceptions, [&](const Exception& rule) {
      return rule.table == mTable && IsAmong(column.Name, rule.columns) && rule.what == what;
    });
    if (!isMeant) Doubt(value.place, fmt::format("{}: {} is {}", column.Name, value.text, what), "Exceptions");
  }
  void Doubt(const Report::Place& place, std::string_view fault, std::string_view list) const {
    mReport.Error(
        place, fmt::format(
                   "{}. Only if the code that reads this can do without, admit it in {} of generators/datapack/rules.h",
                   fault, list));
  }

  // Empty cells yield no values, so a cell may leave its file out. A column that the sheet lacks
  // makes GetHeaderRecord throw, which ends the check of this sheet.
  void CheckFiles(const FileColumns& rule) const {
    for (const std::string_view column : engine::Split(rule.columns, " "))
      for (const Item& name : Values(mSheet.GetHeaderRecord(column)))
        if (!FileExists(rule.folder, name.text))
          mReport.Error(name.place, fmt::format("there is no resource {}{}", rule.folder, name.text));
  }

  void CheckAttributes(const Record& record, const AttributeColumns& rule) const {
    // Applied to the cell and, as the projection of count, to the known names. So "hp" passes as
    // HP in Spar but not in Equipment, whose rule has exactCase. None must be spelled exactly so
    // in both.
    const auto spelling = [&](std::string_view name) {
      return rule.exactCase ? std::string(name) : engine::LowerCase(name);
    };
    const auto known = engine::Split(rule.owner.attributes, " ");
    for (std::string_view column : engine::Split(rule.columns, " ")) {
      for (const Item& name : Items(record, mSheet.GetHeaderRecord(column))) {
        if (name.text == "None" || std::ranges::count(known, spelling(name.text), spelling) > 0) continue;
        mReport.Error(name.place, fmt::format("a {} has no attribute {}", rule.owner.name, name.text));
      }
    }
  }

  std::string_view mTable;
  const CsvSpreadSheet& mSheet;
  Report& mReport;
};

}  // namespace

}  // namespace data

static void CheckSheet(std::string_view table, const std::string& file, Report& report) {
  try {
    const data::CsvSpreadSheet sheet(ReadSourceFile(file), file, data::CsvSpreadSheet::ELoss::Refused);
    data::SheetCheck(table, sheet, report).Run();
  } catch (const data::CsvError& error) {
    // Places count from 1, so an error that comes with a lower row or column is shown at 1.
    report.Error({file, std::max(error.row, 1), std::max(error.column, 1)}, error.what());
  } catch (const std::exception& error) {
    report.Error(error.what());
  }
}

void CheckSheets(const std::filesystem::path& resources, Report& report) {
  for (const data::TableInfo* table : data::LoadedTables()) {
    CheckSheet(table->name, resources / fmt::format("CSV/{}.csv", table->name), report);
  }
  // All dialogues share the rules listed under DialogLines, whatever their file is called. Folders
  // below Dialog are not entered.
  for (const auto& file : std::filesystem::directory_iterator(resources / "Dialog")) {
    if (file.path().extension() == ".csv") CheckSheet(DialogLines, file.path(), report);
  }
}
