// The type words of a sheet's header row, such as "int[]".
//
//   int      one value, in the record's first row      int{}    the first row's cell, split at every "|" and "#"
//   int[]    one value a row                           int[][]  one split cell a row
//
// "id" is the key name of any table's record or of a text, "loc" the key name of a text; both are stored as its id.
#pragma once
#include <string_view>

namespace data {

// One row for each type: its word; the function of CsvValueConverter that reads such a column, made of a way to walk
// the cells and a parser for one text; the type of the record's field.
#define DATA_COLUMN_TYPES(X)                                                                                   \
  X("int", ReadValueInt, One, ParseInt, int)                                                                   \
  X("int[]", ReadValueIntArray, Rows, ParseInt, std::vector<int>)                                              \
  X("int{}", ReadValueIntArrayLine, Line, ParseInt, std::vector<int>)                                          \
  X("int[][]", ReadValueIntArray2, RowsOfLines, ParseInt, std::vector<std::vector<int>>)                       \
  X("float", ReadValueFloat, One, ParseFloat, float)                                                           \
  X("float[]", ReadValueFloatArray, Rows, ParseFloat, std::vector<float>)                                      \
  X("float[][]", ReadValueFloatArray2, RowsOfLines, ParseFloat, std::vector<std::vector<float>>)               \
  X("double", ReadValueDouble, One, ParseDouble, double)                                                       \
  X("double[]", ReadValueDoubleArray, Rows, ParseDouble, std::vector<double>)                                  \
  X("double{}", ReadValueDoubleArrayLine, Line, ParseDouble, std::vector<double>)                              \
  X("double[][]", ReadValueDoubleArray2, RowsOfLines, ParseDouble, std::vector<std::vector<double>>)           \
  X("decimal", ReadValueDecimal, One, ParseDecimal, core::Decimal)                                             \
  X("decimal[]", ReadValueDecimalArray, Rows, ParseDecimal, std::vector<core::Decimal>)                        \
  X("decimal{}", ReadValueDecimalArrayLine, Line, ParseDecimal, std::vector<core::Decimal>)                    \
  X("decimal[][]", ReadValueDecimalArray2, RowsOfLines, ParseDecimal, std::vector<std::vector<core::Decimal>>) \
  X("string", ReadValueString, One, ParseString, std::string)                                                  \
  X("string[]", ReadValueStringArray, Rows, ParseString, std::vector<std::string>)                             \
  X("string{}", ReadValueStringArrayLine, LineAlways, ParseString, std::vector<std::string>)                   \
  X("bool", ReadValueBool, One, ParseBool, bool)                                                               \
  X("bool[]", ReadValueBoolArray, Rows, ParseBool, std::vector<bool>)                                          \
  X("bool{}", ReadValueBoolArrayLine, LineAlways, ParseBool, std::vector<bool>)                                \
  X("vector2", ReadValueVector2, One, ParseVector2, engine::Vec2)                                              \
  X("vector2[]", ReadValueVector2Array, Rows, ParseVector2, std::vector<engine::Vec2>)                         \
  X("vector2{}", ReadValueVector2ArrayLine, Line, ParseVector2, std::vector<engine::Vec2>)                     \
  X("vector3", ReadValueVector3, One, ParseVector3, engine::Vec3)                                              \
  X("vector3[]", ReadValueVector3Array, Rows, ParseVector3, std::vector<engine::Vec3>)                         \
  X("vector3{}", ReadValueVector3ArrayLine, Line, ParseVector3, std::vector<engine::Vec3>)                     \
  X("id", ReadValueCsvRecordId, One, ParseCsvRecordId, int)                                                    \
  X("id[]", ReadValueCsvIdArray, Rows, ParseCsvRecordId, std::vector<int>)                                     \
  X("id{}", ReadValueCsvIdArrayLine, LineAlways, ParseCsvRecordId, std::vector<int>)                           \
  X("loc", ReadValueCsvLoc, One, ParseCsvLoc, int)                                                             \
  X("loc[]", ReadValueLocArray, Rows, ParseCsvLoc, std::vector<int>)                                           \
  X("loc{}", ReadValueLocArrayLine, LineAlways, ParseCsvLoc, std::vector<int>)

struct ColumnType {
  std::string_view word, value;
};

inline constexpr ColumnType ColumnTypes[] = {
#define X(word, reader, cells, parse, value) {word, #value},
    DATA_COLUMN_TYPES(X)
#undef X
};

// Null for an unknown word. Letter case counts.
constexpr const ColumnType* FindColumnType(std::string_view word) {
  for (const ColumnType& type : ColumnTypes) {
    if (type.word == word) return &type;
  }
  return nullptr;
}

// The rule for names of columns and keys: letters, digits and "_", no digit first; a first "#" is allowed.
constexpr bool IsValidVariableName(std::string_view name) {
  auto letter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
  for (std::size_t i = 0; i < name.size(); ++i) {
    bool digit = name[i] >= '0' && name[i] <= '9';
    if (!letter(name[i]) && !(i == 0 ? name[i] == '#' : digit)) return false;
  }
  return !name.empty();
}

}  // namespace data
