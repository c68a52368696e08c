#include "sheets.h"

#include <set>

#include "../text_sources.h"
#include "cells.h"
#include "data/csv_value_converter.h"
#include "data/record_ids.h"
#include "data/table.h"
#include "data/tables/Localization.h"
#include "engine/base/resources.h"
#include "names.h"
#include "rules.h"

namespace data {

namespace {

// Throws when the text is no value of a column of this type.
struct Parsers : CsvValueConverter {
  static void ParseString(std::string_view) {}
  static void Try(const ColumnType& type, std::string_view text) {
#define X(name, reader, cells, parse, value) \
  if (type.word == name) return void(parse(text));
    DATA_COLUMN_TYPES(X)
#undef X
  }
};

bool FileExists(const std::string& path) {
  using Kind = engine::Resources::Kind;
  return std::ranges::any_of(std::array{Kind::Text, Kind::Picture, Kind::Sound, Kind::Bytes},
                             [&](Kind kind) { return engine::Resources::Find(path, kind).has_value(); });
}

bool SpriteExists(std::string_view name) {
  static const std::set<std::string, std::less<>> names = [] {
    std::set<std::string, std::less<>> names;
    for (const std::string& path : engine::Resources::List("Sprites", engine::Resources::Kind::Picture)) {
      names.insert(std::filesystem::path(path).filename());
    }
    return names;
  }();
  return names.contains(name);
}

class SheetCheck {
 public:
  SheetCheck(std::string_view table, const CsvSpreadSheet& sheet, Report& report)
      : mTable(table), mSheet(sheet), mReport(report) {}

  void Run() {
    for (const auto& record : mSheet.Records()) {
      for (const auto& column : mSheet.Header()) CheckValues(record, column);
      for (const SpriteColumn& rule : SpriteColumns) {
        if (rule.table == mTable) CheckSprites(record, rule);
      }
      for (const AttributeColumns& rule : AttributeNames) {
        if (rule.table == mTable) CheckAttributes(record, rule);
      }
      for (const ParallelLists& rule : ParallelColumns) {
        if (rule.table == mTable) CheckParallel(record, rule);
      }
    }
    for (const FileColumn& rule : FileColumns) {
      if (rule.table == mTable) CheckFiles(rule);
    }
  }

 private:
  using Record = CsvSpreadSheet::Record;
  using Column = CsvSpreadSheet::HeaderRecord;

  std::vector<Item> Items(const Record& record, const Column& column) const { return ItemsOf(mSheet, record, column); }

  void CheckValues(const Record& record, const Column& column) const {
    if (column.Name == "_ID") return;  // tablegen has made the table's class from these
    for (const Item& item : Items(record, column)) {
      for (std::string_view part :
           column.Type->word.ends_with("[][]") ? SplitCell(item.text) : std::vector{item.text}) {
        CheckValue(*column.Type, {item.place, part});
      }
    }
  }

  void CheckValue(const ColumnType& type, const Item& value) const {
    if (value.text.empty()) return;
    if (type.word.starts_with("id")) {
      if (!FindRecordId(value.text))
        mReport.Error(value.place, fmt::format("no record or text is named {}", value.text));
    } else if (type.word.starts_with("loc")) {
      if (!LocalizationCsvData::IdRecordValue.contains(value.text)) {
        mReport.Error(value.place, fmt::format("no text is named {}", value.text));
      }
    } else {
      if (std::ranges::count(TextSheets, mTable) > 0) CheckNames(value.place, value.text, mReport);
      try {
        Parsers::Try(type, value.text);
      } catch (const std::exception& error) {
        mReport.Error(value.place, error.what());
      }
    }
  }

  void CheckFiles(const FileColumn& rule) const {
    const Column& column = mSheet.GetHeaderRecord(rule.column);
    for (const auto& record : mSheet.Records()) {
      for (const Item& name : Items(record, column)) {
        std::string path = fmt::format("{}{}", rule.folder, name.text);
        if (!FileExists(path)) mReport.Error(name.place, fmt::format("there is no resource {}", path));
      }
    }
  }

  void CheckSprites(const Record& record, const SpriteColumn& rule) const {
    for (const Item& name : Items(record, mSheet.GetHeaderRecord(rule.column))) {
      if (!SpriteExists(name.text)) mReport.Error(name.place, fmt::format("there is no sprite {}", name.text));
    }
  }

  void CheckAttributes(const Record& record, const AttributeColumns& rule) const {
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

  void CheckParallel(const Record& record, const ParallelLists& rule) const {
    auto names = engine::Split(rule.columns, " ");
    auto first = Items(record, mSheet.GetHeaderRecord(names[0]));
    std::size_t length = first.size();
    if (length == 0 || (length == 1 && first[0].text == "None")) return;
    for (std::string_view name : names) {
      const Column& column = mSheet.GetHeaderRecord(name);
      std::size_t own = Items(record, column).size();
      if (own == length) continue;
      mReport.Error({mSheet.CsvFileName, record.StartRow + 1, column.Index + 1},
                    fmt::format("{} has {} items beside {} in {}", name, own, length, names[0]));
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
    data::CsvSpreadSheet sheet(ReadSourceFile(file), file);
    sheet.CheckNothingIsLost();
    data::SheetCheck(table, sheet, report).Run();
  } catch (const data::CsvError& error) {
    report.Error({file, std::max(error.row, 1), std::max(error.column, 1)}, error.what());
  }
}

void CheckSheets(const std::filesystem::path& resources, Report& report) {
  for (const data::TableInfo* table : data::LoadedTables()) {
    CheckSheet(table->name, resources / fmt::format("CSV/{}.csv", table->name), report);
  }
  for (const auto& file : std::filesystem::directory_iterator(resources / "Dialog")) {
    if (file.path().extension() == ".csv") CheckSheet(DialogLines, file.path(), report);
  }
}
