// Any bytes in place of a record: they load, or throw std::runtime_error that names the table.
#include "data/fields.h"
#include "data/tables/Characters.h"
#include "data/tables/TeamTournamen.h"

template <class Record>
static void Load(const data::TableInfo& table, std::string_view bytes) {
  engine::ByteReader in(bytes, table.name);
  Record record;
  try {
    for (const data::Field& field : table.fields) data::LoadField(field, in, &record);
  } catch (const std::runtime_error& error) {
    if (std::string_view(error.what()).find(table.name) == std::string_view::npos) std::abort();
  }
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  std::string_view content(reinterpret_cast<const char*>(bytes), size);
  Load<data::CharactersRecord>(data::CharactersInfo, content);
  Load<data::TeamTournamenRecord>(data::TeamTournamenInfo, content);
  return 0;
}
