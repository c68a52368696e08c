// Writes the C++ class of every data table:
//
//   tablegen <resources> <output folder>
//
// A table's columns come from the header of its sheet, its keys from the `_ID` and `_VALUE` cells. Files are written
// only when they change, so that an edited value compiles nothing.
#include <cstdio>
#include <set>

#include "../text_sources.h"
#include "data/csv/csv_spreadsheet.h"
#include "engine/base/files.h"

namespace fs = std::filesystem;

namespace {

// Tables that have a class, but that the game doesn't load. Their keys are no ids for other tables.
const std::set<std::string> Unused = {"NameBase", "PseudoBuy", "PseudoDrop", "PseudoRandom"};

// Nearly every file includes the header of the texts. The keys of texts from this id on stand in a header of their own
// sheet instead, so that a new text compiles only the screens that use that sheet.
constexpr int FirstOwnText = 10000;

// The two sides of a type are used in different places: `type->value` is the C++ type written into
// the header, `type->word` is the sheet's own word, which the generated source looks up again.
struct Column {
  std::string name;
  const data::ColumnType* type;
};

// `keys` stays in the order of the sheet. The generated ById and ByName lists hold indices into
// it, so all three have to be written from the same unchanged vector.
struct Table {
  std::string name, source;
  bool keyed;
  std::vector<Column> columns;
  std::vector<std::pair<int, std::string>> keys;  // none in a list
  bool loadedAtStart = true;
  bool namesIds = true;  // its keys are constants of ERId
};

// The try block spans the whole function, so a CsvError from reading the file or from parsing it
// gets the file's path in front. A row or column below 1 is raised to 1, which keeps the
// `file:row:column:` form.
Table ReadSheet(const fs::path& file) try {
  const data::CsvSpreadSheet sheet(ReadSourceFile(file), file.string(), data::CsvSpreadSheet::ELoss::Refused);
  Table table{file.stem(), "CSV/" + file.filename().string(), sheet.Kind() == data::CsvSpreadSheet::EKind::DicRecord};
  // An unused table still gets its class. It only stays out of the load list, out of ERId and out
  // of the check for clashing keys.
  table.loadedAtStart = table.namesIds = !Unused.contains(table.name);
  for (const auto& header : sheet.Header()) table.columns.push_back({header.Name, header.Type});
  if (table.keyed) {
    for (const auto& record : sheet.Records()) table.keys.emplace_back(record.KeyValue, record.KeyName);
  }
  return table;
} catch (const data::CsvError& error) {
  throw std::runtime_error(
      fmt::format("{}:{}:{}: {}", file.string(), std::max(error.row, 1), std::max(error.column, 1), error.what()));
}

// Builds by hand what ReadSheet takes from a header, because the texts lie in several sheets with
// other columns. `namesIds` keeps its default of true, so the keys of texts share ERId with the
// record keys and must not clash with them.
Table TableOfTexts(const fs::path& folder) {
  auto type = [](std::string_view word) { return data::FindColumnType(word); };
  Table table{
      "Localization", "Localization", true, {{"_ID", type("id")}, {"_VALUE", type("int")}, {"text", type("string")}}};
  table.loadedAtStart = false;
  for (const TextSource& text : ReadTextSources(folder)) table.keys.emplace_back(text.id, text.key);
  return table;
}

std::vector<Table> ReadTables(const fs::path& resources) {
  std::vector<Table> tables;
  for (const std::string& name : engine::Files::List(resources / "CSV")) {
    if (name.ends_with(".csv")) tables.push_back(ReadSheet(resources / "CSV" / name));
  }
  // Makes the order independent of case and of how the folder is listed: by plain characters "Buy"
  // would come before "activity", here it comes after. The cast to unsigned char is needed because
  // std::tolower is undefined for negative values.
  auto lower = [](const Table& table) {
    std::string name = table.name;
    for (char& c : name) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return name;
  };
  std::ranges::sort(tables, {}, lower);  // the order of loading
  // Added after the sort, so the texts come last whatever their name. In a clash with a record key
  // it is therefore the text that CheckKeyNames reports, with the sheet named as the first owner.
  tables.push_back(TableOfTexts(resources / "Localization"));
  return tables;
}

// Record ids are one namespace: a name in an `id` cell must mean one record.
void CheckKeyNames(const std::vector<Table>& tables) {
  // "None" is taken from the start, so no table may use it as a key.
  std::map<std::string, std::string> owners{{"None", "ERId"}};
  for (const Table& table : tables) {
    if (!table.namesIds) continue;
    for (const auto& [id, key] : table.keys) {
      // emplace leaves an existing entry alone and returns it, which is how the message knows the
      // first owner. A key that stands twice within one table fails here too, with the same source
      // named twice.
      auto [owner, isNew] = owners.emplace(key, table.source);
      if (!isNew) throw std::runtime_error(fmt::format("{}: {} is a key of {} too", table.source, key, owner->second));
    }
  }
}

// The type that an accessor returns: texts and lists are handed out by reference.
std::string ResultOf(std::string_view type) {
  bool copied = type != "std::string" && !type.starts_with("std::vector");
  return copied ? std::string(type) : fmt::format("const {}&", type);
}

// A plain column gets one accessor under its own name. A list column `X` gets two: `XArray`
// returns the whole list by reference, `XFromArray` passes the list and an index to ItemOf.
std::string Accessors(const Table& table, const Column& column) {
  constexpr std::string_view List = "std::vector<";
  std::string_view type = column.type->value;
  auto format = type.starts_with(List)
                    ? "  static {result} {name}Array(int {record}) {{ return At({record}).{name}; }}\n"
                      "  static {item} {name}FromArray(int {record}, int arrayIndex) {{\n"
                      "    return ItemOf(At({record}).{name}, arrayIndex);\n"
                      "  }}\n"
                    : "  static {result} {name}(int {record}) {{ return At({record}).{name}; }}\n";
  // Cuts the 12 characters of `std::vector<` and the closing bracket: `std::vector<int>` has 16
  // characters, so 16 - 12 - 1 = 3 remain, "int". Only the outermost list is removed.
  std::string_view item = type.starts_with(List) ? type.substr(List.size(), type.size() - List.size() - 1) : type;
  // The format is chosen at run time, hence fmt::runtime. The format of a plain column doesn't use
  // `item`, which fmt allows.
  return fmt::format(fmt::runtime(format), fmt::arg("name", column.name), fmt::arg("result", ResultOf(type)),
                     fmt::arg("item", ResultOf(item)), fmt::arg("record", table.keyed ? "recordId" : "index"));
}

// How a table keeps its records.
std::string StoreOf(const Table& table) {
  return fmt::format(fmt::runtime(table.keyed ? "core::OrderedMap<int, {}Record>" : "std::vector<{}Record>"),
                     table.name);
}

// Numbers and bools would be indeterminate in a record that is only default-initialised. Other
// types get no initialiser and rely on their own default.
std::string_view Initialiser(const Column& column) {
  if (column.type->value == "bool") return " = false";
  return column.type->value == "int" || column.type->value == "float" || column.type->value == "double" ? " = 0" : "";
}

// Writes the declarations; Source writes the definitions to match. The `extern template` line
// keeps files that include the header from instantiating the table, so the one instantiation in
// the generated .cpp is required for linking.
std::string Header(const Table& table) {
  std::string includes, fields, accessors, ids;
  // Searches within the type's name instead of comparing it, so a `std::vector<core::Decimal>`
  // also brings in the header of Decimal.
  auto anyColumnHolds = [&](std::string_view type) {
    return std::ranges::any_of(table.columns,
                               [&](const Column& c) { return c.type->value.find(type) != c.type->value.npos; });
  };
  if (anyColumnHolds("core::Decimal")) includes += "#include \"core/decimal.h\"\n";
  if (anyColumnHolds("engine::Vec")) includes += "#include \"engine/base/maths.h\"\n";
  for (const Column& column : table.columns) {
    fields += fmt::format("  {} {}{};\n", column.type->value, column.name, Initialiser(column));
    accessors += Accessors(table, column);
  }
  if (table.namesIds) {
    // The limit applies to texts alone: id 9999 becomes a constant here, 10000 is left to
    // WriteOwnTexts. Record ids of other tables are written whatever their size.
    for (const auto& [id, key] : table.keys)
      if (table.name != "Localization" || id < FirstOwnText) ids += fmt::format("constexpr int {} = {};\n", key, id);
  }
  if (!ids.empty()) ids = "\nnamespace ERId {\n" + ids + "}\n";
  return fmt::format(R"(// Made from resources/{source}.
#pragma once
{includes}#include "data/table.h"

namespace data {{

struct {name}Record {{
{fields}}};

extern const TableInfo {name}Info;
extern template class Table<{name}Record, {store}, {name}Info>;

struct {name}CsvData : {kind}<{name}Record, {name}Info> {{
{accessors}}};
{ids}
}}  // namespace data
)",
                     fmt::arg("source", table.source), fmt::arg("includes", includes), fmt::arg("name", table.name),
                     fmt::arg("fields", fields), fmt::arg("kind", table.keyed ? "KeyedTable" : "ListTable"),
                     fmt::arg("accessors", accessors), fmt::arg("ids", ids), fmt::arg("store", StoreOf(table)));
}

// The indices of the keys, sorted by one of their two members.
template <class Member>
std::string SortedPlaces(const Table& table, Member member) {
  // Sorts indices and leaves the keys where they are. With the keys {5, "b"}, {2, "c"}, {9, "a"}
  // the result is "1, 0, 2" by id and "2, 0, 1" by name.
  std::vector<int> places(table.keys.size());
  for (std::size_t i = 0; i < places.size(); ++i) places[i] = static_cast<int>(i);
  std::ranges::sort(places, {}, [&](int i) { return table.keys[i].*member; });
  return fmt::format("{}", fmt::join(places, ", "));
}

std::string KeyLists(const Table& table) {
  // C++ has no arrays of length zero, so a table without keys gets no arrays at all, and Source
  // then writes `{}` for its lists. Both places must test the same condition.
  if (table.keys.empty()) return "";
  using Key = std::pair<int, std::string>;
  std::string keys;
  for (const auto& [id, key] : table.keys) keys += fmt::format("    {{{}, \"{}\"}},\n", id, key);
  // The indices are std::uint16_t in a braced list, so an index above 65535 is a narrowing error
  // when the generated file is compiled, not a silent wrap.
  return fmt::format(
      "constexpr Key {0}Keys[] = {{\n{1}}};\nconstexpr std::uint16_t {0}ById[] = {{{2}}};\n"
      "constexpr std::uint16_t {0}ByName[] = {{{3}}};\n",
      table.name, keys, SortedPlaces(table, &Key::first), SortedPlaces(table, &Key::second));
}

std::string Source(const Table& table) {
  std::string fields;
  for (const Column& column : table.columns) {
    // offsetof ties the column's name in the sheet to the member that Header declares under the
    // same name. As the array is constexpr, the type's word is looked up while the generated file
    // compiles.
    fields += fmt::format("    {{\"{1}\", FindColumnType(\"{2}\"), offsetof({0}Record, {1})}},\n", table.name,
                          column.name, column.type->word);
  }
  return fmt::format(
      R"(// Made from resources/{source}.
#include "{name}.h"

#include "data/table_io.h"

namespace data {{

namespace {{
constexpr Field {name}Fields[] = {{
{fields}}};
{keys}}}  // namespace

template class Table<{name}Record, {store}, {name}Info>;

constinit const TableInfo {name}Info = {{
    "{name}", {name}Fields, {lists}, {name}CsvData::Read, {name}CsvData::Deserialize, {name}CsvData::Serialize}};

}}  // namespace data
)",
      fmt::arg("source", table.source), fmt::arg("name", table.name), fmt::arg("fields", fields),
      fmt::arg("keys", KeyLists(table)),
      fmt::arg("lists", table.keys.empty() ? "{}" : fmt::format("{{{0}Keys, {0}ById, {0}ByName}}", table.name)),
      fmt::arg("store", StoreOf(table)));
}

// Keeps the sorted order of ReadTables, which thus becomes the order of loading. The infos are
// declared with extern instead of including every table's header, so a changed record doesn't
// recompile the list.
std::string LoadList(const std::vector<Table>& tables) {
  std::string declarations, entries;
  for (const Table& table : tables) {
    if (!table.loadedAtStart) continue;
    declarations += fmt::format("extern const TableInfo {}Info;\n", table.name);
    entries += fmt::format("      &{}Info,\n", table.name);
  }
  return fmt::format(R"(// Made from the sheets in resources/CSV.
#include "data/table.h"

namespace data {{

{}
std::span<const TableInfo* const> LoadedTables() {{
  static constexpr const TableInfo* Tables[] = {{
{}  }};
  return Tables;
}}

}}  // namespace data
)",
                     declarations, entries);
}

void Write(const fs::path& file, const std::string& content) {
  // Read returns an optional. A file that doesn't exist yet is empty there and equals no content,
  // so it gets written.
  if (engine::Files::Read(file) == content) return;
  if (!engine::Files::WriteWhole(file, content)) throw std::runtime_error("can't write " + file.string());
}

void WriteOwnTexts(const fs::path& folder, const fs::path& output) {
  std::map<std::string, std::string> ids;  // by sheet
  for (const TextSource& text : ReadTextSources(folder)) {
    // The entry is made before the id is tested. A sheet whose texts all lie below the limit still
    // gets a header, with an empty namespace, and a screen can include it in either case.
    std::string& lines = ids[fs::path(text.file).stem()];
    if (text.id >= FirstOwnText) lines += fmt::format("constexpr int {} = {};\n", text.key, text.id);
  }
  for (const auto& [sheet, lines] : ids)
    Write(output / fmt::format("texts_{}.h", sheet),
          fmt::format("// Made from resources/Localization/{}.csv.\n#pragma once\n\nnamespace data::ERId {{\n{}}}\n",
                      sheet, lines));
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("usage: tablegen <resources> <output folder>");
  fs::path output = arguments[2];
  std::vector<Table> tables = ReadTables(arguments[1]);
  // Runs before the first Write, so a clash of keys stops the program with the output folder
  // untouched.
  CheckKeyNames(tables);
  for (const Table& table : tables) {
    Write(output / (table.name + ".h"), Header(table));
    Write(output / (table.name + ".cpp"), Source(table));
  }
  WriteOwnTexts(fs::path(arguments[1]) / "Localization", output);
  Write(output / "load_list.cpp", LoadList(tables));
} catch (const std::exception& error) {
  std::fprintf(stderr, "tablegen: %s\n", error.what());
  return 1;
}
