/*
 * Joins column types, which are known only at run time, to C++ types. Of() turns a field's column
 * type into a set of functions made for its C++ type, and In() finds the field's place in the
 * record, so callers can handle any record as a void pointer. Sheets go through the readers of
 * CsvValueConverter, the binary form through the Save and Load overloads, which must keep the same
 * order and widths on both sides.
 */
#include "data/fields.h"

#include "data/csv_value_converter.h"

namespace data {

using engine::ByteReader;
using engine::PutNumber;

namespace {

template <class T>
void Save(const T& value, std::string& out) {
  PutNumber(out, value);
}
void Save(const std::string& value, std::string& out) { engine::PutText(out, value); }
void Save(const core::Decimal& value, std::string& out) {
  // The coefficient is written as its low 64 bits and the 32 above them: 2^64 + 5 becomes 5, then
  // 1. Load shifts the second part back by 64.
  PutNumber(out, static_cast<std::uint64_t>(value.Coefficient()));
  PutNumber(out, static_cast<std::uint32_t>(value.Coefficient() >> 64));
  PutNumber(out, static_cast<std::uint8_t>(value.Scale()));
  PutNumber(out, value.IsNegative());
}
// The overloads for texts and decimals must stand above this one. Argument-dependent look-up
// doesn't search this namespace for them, so a later overload would be missed and the general
// template taken.
template <class T>
void Save(const std::vector<T>& values, std::string& out) {
  PutNumber(out, static_cast<std::uint32_t>(values.size()));
  for (const T& value : values) Save(value, out);
}

template <class T>
void Load(ByteReader& in, T& value) {
  value = in.Number<T>();
}
// Read as a number and compared, because a bool made from a byte other than 0 or 1 would be
// undefined behaviour.
void Load(ByteReader& in, bool& value) { value = in.Number<std::uint8_t>() != 0; }
void Load(ByteReader& in, std::string& value) { value = in.Text(); }
void Load(ByteReader& in, core::Decimal& value) {
  auto low = in.Number<std::uint64_t>();
  auto high = in.Number<std::uint32_t>();
  auto scale = in.Number<std::uint8_t>();
  auto negative = in.Number<std::uint8_t>();
  if (scale > core::Decimal::MaxScale) in.Fail("it holds a number that can't be");
  value = {core::UInt128{high} << 64 | low, scale, negative != 0};
}
// Items are appended, so the vector has to come in empty. As with Save, the overloads for single
// values must stand above.
template <class T>
void Load(ByteReader& in, std::vector<T>& values) {
  std::uint32_t count = in.Count(std::is_same_v<T, bool> ? 1 : 4);
  values.reserve(count);
  for (std::uint32_t i = 0; i < count; ++i) {
    // Goes through a local because a std::vector<bool> has no bool elements that Load could take
    // by reference.
    T value;
    Load(in, value);
    values.push_back(std::move(value));
  }
}

struct Operations {
  const std::type_info* type;
  void (*read)(const CsvSpreadSheet& sheet, int index, std::string_view column, void* value);
  void (*load)(ByteReader& in, void* value);
  void (*save)(const void* value, std::string& out);
};

template <class T, auto Reader>
constexpr Operations OperationsOf = {
    &typeid(T),
    [](const CsvSpreadSheet& sheet, int index, std::string_view column, void* value) {
      *static_cast<T*>(value) = Reader(sheet, index, column);
    },
    [](ByteReader& in, void* value) { Load(in, *static_cast<T*>(value)); },
    [](const void* value, std::string& out) { Save(*static_cast<const T*>(value), out); },
};

// Both arrays follow the order of DATA_COLUMN_TYPES, so a type's distance from the start of
// ColumnTypes is also the index of its operations: ColumnTypes + 2 gets All[2]. The field's type
// must point into that array.
const Operations& Of(const Field& field) {
  static constexpr Operations All[] = {
#define X(word, reader, cells, parse, value) OperationsOf<value, CsvValueConverter::reader>,
      DATA_COLUMN_TYPES(X)
#undef X
  };
  return All[field.type - ColumnTypes];
}

void* In(void* record, const Field& field) { return static_cast<char*>(record) + field.offset; }
const void* In(const void* record, const Field& field) { return static_cast<const char*>(record) + field.offset; }

}  // namespace

const void* FindValue(const TableInfo& table, const void* record, std::string_view column, const std::type_info& type) {
  for (const Field& field : table.fields) {
    // The C++ type is compared as well as the name, since ValueOf casts the returned pointer
    // without another check.
    if (field.name == column && *Of(field).type == type) return In(record, field);
  }
  throw std::runtime_error(fmt::format("table {} has no column {} of this type", table.name, column));
}

void ReadFields(const TableInfo& table, const CsvSpreadSheet& sheet, int index, void* record) {
  int row = sheet.GetRecord(index).StartRow;
  for (const Field& field : table.fields) {
    // Stands outside the try block: a missing column has no cell to name, so that error passes on
    // as it is.
    int column = sheet.GetHeaderRecord(field.name).Index;
    try {
      // The cell holds the key's name but the record stores its id, which comes from the table's
      // constant key list. A name that isn't in that list throws and is reported below.
      if (field.name == "_ID") {
        *static_cast<int*>(In(record, field)) = KeyIds(table.keys).at(sheet.GetValue(row, column));
      } else {
        Of(field).read(sheet, index, field.name, In(record, field));
      }
    } catch (const std::exception& error) {
      // Rows and columns count from 0 in the sheet and from 1 in messages. The row is the first of
      // the record, even when the faulty item of a list stands further down.
      throw CsvError(fmt::format("{}, row {}, column {} ({}): {}", sheet.CsvFileName, row + 1, column + 1, field.name,
                                 error.what()),
                     row + 1, column + 1);
    }
  }
}

void LoadField(const Field& field, ByteReader& in, void* record) { Of(field).load(in, In(record, field)); }

void SaveField(const Field& field, const void* record, std::string& out) { Of(field).save(In(record, field), out); }

}  // namespace data
