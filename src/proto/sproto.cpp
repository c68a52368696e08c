/*
 * Turns records into wire bytes and back, and into JSON, driven by the field tables of RecordType
 * instead of code for each record. Encoding asks EntryOf whether a field is absent, fits into its
 * 16-bit entry or needs data, and nests by WriteRecord reaching itself through WriteInside.
 * Decoding runs through entries and table side by side by rising tag and fills a record that has
 * to start out empty. The JSON side goes by EntryOf too, so it shows the fields that would travel.
 */
#include "proto/sproto.h"

#include <cstring>
#include <nlohmann/json.hpp>

#include "engine/base/bytes.h"

namespace proto {
namespace {

// A record on the wire: a 16-bit count, that many 16-bit entries, and the data that didn't fit into them. An entry is
// odd to skip tags, 0 for a field whose data follows (a 32-bit length and the bytes), or a small number n as 2n + 2.
constexpr std::int64_t MaxInline = 0x7ffe;

// Numbers lie at any offset in the bytes, so they are copied out instead of read through a cast
// pointer, which could be misaligned. Their byte order is the machine's own.
template <class T>
T Load(const char* at) {
  T value;
  std::memcpy(&value, at, sizeof value);
  return value;
}

template <class T>
void Store(char* at, T value) {
  std::memcpy(at, &value, sizeof value);
}

template <class T>
const T& As(const void* field) {
  return *static_cast<const T*>(field);
}

// Entries that hold a value run from 2 to 65534, so -1 can't be mistaken for one.
enum Entry : int { Absent = -1, Data = 0 };

// Returns the field's entry in the header of its record.
[[gnu::always_inline]] inline int EntryOf(const FieldType& field, const void* value) {
  const auto data = [](bool present) { return present ? Data : Absent; };
  switch (field.kind) {
    case Kind::Integer: {
      if (!As<Integer>(value).Has()) return Absent;
      const std::int64_t number = As<Integer>(value);
      // 5 becomes 12, and 32766 becomes 65534, the last even number that 16 bits hold. Negative
      // and larger numbers go into the data.
      return number >= 0 && number <= MaxInline ? static_cast<int>(2 * number + 2) : Data;
    }
    case Kind::Boolean:
      return !As<Boolean>(value).Has() ? Absent : As<Boolean>(value) ? 4 : 2;
    case Kind::Text:
      return data(As<Text>(value).Has());
    case Kind::Integers:
      // An empty list counts as absent even after Set(), so the other side can't tell the two
      // apart. An empty text that was set does travel.
      return data(!As<List<std::int64_t>>(value).empty());
    case Kind::Booleans:
      return data(!As<List<bool>>(value).empty());
    case Kind::Texts:
      return data(!As<List<std::string>>(value).empty());
    default:
      return data(field.inside->count(value) > 0);
  }
}

class Encoder {
 public:
  std::string Write(RecordRef record) {
    WriteRecord(record.type, static_cast<const char*>(record.data));
    mOut.resize(mEnd);
    return std::move(mOut);
  }

 private:
  // Leaves room for every entry, and moves the data up when some were not needed.
  void WriteRecord(const RecordType& type, const char* record) {
    // The entries come before the data, but how many there will be is known only at the end. A
    // skip stands for at least one absent field or unused tag, so `maxEntries` is always enough
    // room.
    const std::size_t start = Take(2 + 2 * type.maxEntries);
    const std::size_t data = mEnd;
    // Starts on the count itself: each Store below steps forward first, so the first entry lands
    // right behind it.
    char* entry = &mOut[start];
    unsigned next = 0;
    for (const FieldType& field : type.fields) {
      const void* value = record + field.offset;
      const int what = EntryOf(field, value);
      if (what == Absent) continue;
      if (what == Data) {
        // Writing the data may grow `mOut` and move it, which would leave `entry` dangling. It is
        // kept as an offset meanwhile.
        const std::size_t at = entry - mOut.data();
        WriteSized([&] { WriteData(type, field, value); });
        entry = &mOut[at];
      }
      // With only tag 3 present and holding 5, `next` is 0: the skip is 2 * 3 - 1 = 5 and the
      // entry 12. ReadRecord gets 5 / 2 + 1 = 3 back from the skip.
      if (field.tag > next) Store(entry += 2, static_cast<std::uint16_t>(2 * (field.tag - next) - 1));
      Store(entry += 2, static_cast<std::uint16_t>(what));
      next = field.tag + 1u;
    }
    const std::size_t end = entry + 2 - mOut.data();
    Store(&mOut[start], static_cast<std::uint16_t>((end - start) / 2 - 1));
    if (end < data) {
      // The ranges may overlap, hence memmove. In the example above, room for three entries would
      // leave two bytes unused, and all data of this record moves down by two.
      std::memmove(entry + 2, &mOut[data], mEnd - data);
      mEnd -= data - end;
    }
  }

  void WriteData(const RecordType& type, const FieldType& field, const void* value) {
    switch (field.kind) {
      // Never reached with a flag to write, as EntryOf puts both values into the entry.
      case Kind::Boolean:
        break;
      case Kind::Integer: {
        const std::int64_t number = As<Integer>(value);
        WriteNumbers({&number, 1}, WidthOf({&number, 1}));
        break;
      }
      case Kind::Text:
        WriteBytes(As<Text>(value));
        break;
      case Kind::Integers: {
        const std::size_t width = WidthOf(As<List<std::int64_t>>(value));
        // A list of numbers starts with one byte for their width, while a single number is told
        // apart by the length of its data. Three small numbers take 1 + 3 * 4 = 13 bytes.
        mOut[Take(1)] = static_cast<char>(width);
        WriteNumbers(As<List<std::int64_t>>(value), width);
        break;
      }
      case Kind::Booleans:
        for (const bool flag : As<List<bool>>(value)) mOut[Take(1)] = flag;
        break;
      case Kind::Texts:
        for (const std::string& text : As<List<std::string>>(value)) WriteSized([&] { WriteBytes(text); });
        break;
      case Kind::Record:
        WriteInside(type, field, value, 0);
        break;
      case Kind::Records:
      case Kind::RecordsById:
        for (std::size_t i = 0, count = field.inside->count(value); i < count; ++i)
          WriteSized([&] { WriteInside(type, field, value, i); });
    }
  }

  void WriteInside(const RecordType& type, const FieldType& field, const void* value, std::size_t index) {
    const void* record = field.inside->at(value, index);
    // A null pointer in a field of its own is absent and doesn't get here. In a list it has no
    // form on the wire, and leaving it out would shift the records after it.
    if (!record) throw std::runtime_error(fmt::format("{}: {} holds no record at {}", type.name, field.name, index));
    WriteRecord(*field.record, static_cast<const char*>(record));
  }

  // Puts the length in front of what `write` writes.
  template <class Write>
  void WriteSized(Write write) {
    const std::size_t at = Take(4);
    write();
    // The length is taken after `write` is done, when a nested record has already closed the gap
    // behind its entries. `at` is an offset because `mOut` may have moved.
    Store(&mOut[at], static_cast<std::uint32_t>(mEnd - at - 4));
  }

  void WriteBytes(std::string_view bytes) { bytes.copy(&mOut[Take(bytes.size())], bytes.size()); }

  // One number that needs 8 bytes makes its whole list as wide.
  static std::size_t WidthOf(std::span<const std::int64_t> numbers) {
    // A number fits when it survives the cast: 2147483647 does, 2147483648 turns negative and asks
    // for 8 bytes.
    return std::ranges::all_of(numbers, [](std::int64_t n) { return n == static_cast<std::int32_t>(n); }) ? 4 : 8;
  }

  void WriteNumbers(std::span<const std::int64_t> numbers, std::size_t width) {
    char* at = &mOut[Take(width * numbers.size())];
    for (const std::int64_t number : numbers) {
      if (width == 4) {
        Store(at, static_cast<std::int32_t>(number));
      } else {
        Store(at, number);
      }
      at += width;
    }
  }

  // Room for `size` bytes, as an offset: the text moves when it grows.
  std::size_t Take(std::size_t size) {
    const std::size_t at = mEnd;
    mEnd += size;
    // Doubling keeps the number of moves small when many little pieces are written. Write() cuts
    // off the surplus.
    if (mEnd > mOut.size()) mOut.resize(std::max<std::size_t>(2 * mEnd, 256));
    return at;
  }

  std::string mOut;
  std::size_t mEnd = 0;  // of what is written; room grows ahead of it
};

using engine::ByteReader;

[[noreturn, gnu::cold]] void Fail(const RecordType& type, std::string_view field, std::string_view what) {
  throw std::runtime_error(fmt::format("{}: {} {}", type.name, field, what));
}

// Declared ahead because records nest: ReadRecord calls ReadData, which comes back here for the
// records inside a field.
std::size_t ReadRecord(const RecordType& type, char* record, std::string_view bytes);

// Four bytes are read as a signed number, so -1 stays -1 when widened.
std::int64_t LoadNumber(const char* at, std::size_t width) {
  return width == 4 ? Load<std::int32_t>(at) : Load<std::int64_t>(at);
}

void ReadNumbers(const RecordType& type, const FieldType& field, std::vector<std::int64_t>& to, std::string_view data) {
  if (data.empty()) return;
  const std::size_t width = static_cast<unsigned char>(data[0]);
  data.remove_prefix(1);
  // The width is checked first, so that a width byte of 0 never gets to the division.
  if ((width != 4 && width != 8) || data.size() % width != 0) Fail(type, field.name, "holds numbers of no known width");
  to.resize(data.size() / width);
  for (std::size_t i = 0; i < to.size(); ++i) to[i] = LoadNumber(&data[i * width], width);
}

// Expects records side by side, `type.size` bytes apart, with an integer field `id`. A missing id
// reads as 0, so two records without one count as a repeat.
bool DifferById(const RecordType& type, const char* records, std::size_t count) {
  const std::size_t offset = std::ranges::find(type.fields, "id", &FieldType::name)->offset;
  const auto id = [&](std::size_t index) -> std::int64_t { return As<Integer>(records + index * type.size + offset); };
  std::size_t rising = 1;
  while (rising < count && id(rising - 1) < id(rising)) ++rising;
  // Ids that rise, such as 3, 7, 9, are settled without a copy. 7, 3, 7 has to be sorted to 3, 7,
  // 7 before the repeat shows.
  if (rising >= count) return true;
  std::vector<std::int64_t> ids(count);
  for (std::size_t i = 0; i < count; ++i) ids[i] = id(i);
  std::ranges::sort(ids);
  return std::ranges::adjacent_find(ids) == ids.end();
}

void ReadRecords(const RecordType& type, const FieldType& field, void* value, std::string_view data) {
  std::size_t count = 0;
  // A first pass only counts, since `make` wants the number of records to lay them into one block.
  // The second pass fills them.
  for (ByteReader ahead(data, type.name); !ahead.Left().empty(); ++count) ahead.Text();
  char* const records = static_cast<char*>(field.inside->make(value, count));
  ByteReader reader(data, type.name);
  for (std::size_t i = 0; i < count; ++i) ReadRecord(*field.record, records + i * field.record->size, reader.Text());
  if (field.kind == Kind::RecordsById && !DifferById(*field.record, records, count))
    Fail(type, field.name, "repeats an id");
}

void ReadData(const RecordType& type, const FieldType& field, void* value, std::string_view data) {
  switch (field.kind) {
    case Kind::Boolean:
      // A flag always sits in its entry, so data for one means that the bytes don't fit this type.
      Fail(type, field.name, "is no boolean");
    case Kind::Integer:
      if (data.size() != 4 && data.size() != 8) Fail(type, field.name, "is a number of no known width");
      *static_cast<Integer*>(value) = LoadNumber(data.data(), data.size());
      break;
    case Kind::Text:
      static_cast<Text*>(value)->Set().assign(data);
      break;
    case Kind::Integers:
      ReadNumbers(type, field, static_cast<List<std::int64_t>*>(value)->Set(), data);
      break;
    case Kind::Booleans:
      static_cast<List<bool>*>(value)->Set().assign(data.begin(), data.end());
      break;
    case Kind::Texts: {
      auto& texts = static_cast<List<std::string>*>(value)->Set();
      for (ByteReader reader(data, type.name); !reader.Left().empty();) texts.emplace_back(reader.Text());
      break;
    }
    case Kind::Record:
      ReadRecord(*field.record, static_cast<char*>(field.inside->make(value, 1)), data);
      break;
    case Kind::Records:
    case Kind::RecordsById:
      ReadRecords(type, field, value, data);
  }
}

// `number` is already decoded from the entry. Kinds other than numbers and flags have no short
// form, so they are refused.
void ReadInline(const RecordType& type, const FieldType& field, void* value, int number) {
  if (field.kind == Kind::Integer) {
    *static_cast<Integer*>(value) = number;
  } else if (field.kind == Kind::Boolean) {
    *static_cast<Boolean*>(value) = number != 0;
  } else {
    Fail(type, field.name, "is no number");
  }
}

// Returns the record's length.
std::size_t ReadRecord(const RecordType& type, char* record, std::string_view bytes) {
  ByteReader reader(bytes, type.name);
  // Taking all entries at once leaves the reader at the data, whose pieces follow in the order of
  // the entries that are 0.
  const std::string_view entries = reader.Bytes(2 * std::size_t{reader.Number<std::uint16_t>()});
  const FieldType* field = type.fields.data();
  const FieldType* const end = field + type.fields.size();
  // The tag that the next entry stands for. A skip moves it on by its distance, a field by one.
  std::uint32_t tag = 0;
  for (const char* at = entries.data(); at != entries.data() + entries.size(); at += 2) {
    const std::uint16_t entry = Load<std::uint16_t>(at);
    if (entry % 2 != 0) {
      tag += entry / 2 + 1;
      continue;
    }
    while (field != end && field->tag < tag) ++field;
    // Both sides rise by tag, so `field` never has to go back. A tag that the table lacks is
    // passed over, which lets a record carry fields unknown here.
    const bool known = field != end && field->tag == tag;
    ++tag;
    if (entry == Data) {
      // Read even for an unknown field, or the next field would get this one's data.
      const std::string_view data = reader.Text();
      if (known) ReadData(type, *field, record + field->offset, data);
    } else if (known) {
      ReadInline(type, *field, record + field->offset, entry / 2 - 1);
    }
  }
  // Bytes after the record are no error. Payload relies on that: the body follows the header, and
  // unpacking may add zeros at the end.
  return bytes.size() - reader.Left().size();
}

using Json = nlohmann::ordered_json;

Json JsonOf(RecordRef record) {
  Json json = Json::object();
  for (const FieldType& field : record.type.fields) {
    const void* value = static_cast<const char*>(record.data) + field.offset;
    if (EntryOf(field, value) == Absent) continue;
    Json& to = json[std::string(field.name)];
    switch (field.kind) {
      case Kind::Integer:
        to = std::int64_t{As<Integer>(value)};
        break;
      case Kind::Boolean:
        to = bool{As<Boolean>(value)};
        break;
      case Kind::Text:
        // Keeps the password out of the JSON while still showing that the field was present.
        to = field.name == "password" ? "***" : std::string(As<Text>(value));
        break;
      case Kind::Integers:
        to = std::vector<std::int64_t>(As<List<std::int64_t>>(value));
        break;
      case Kind::Booleans:
        to = std::vector<bool>(As<List<bool>>(value));
        break;
      case Kind::Texts:
        to = std::vector<std::string>(As<List<std::string>>(value));
        break;
      case Kind::Record:
        to = JsonOf({*field.record, field.inside->at(value, 0)});
        break;
      case Kind::Records:
      case Kind::RecordsById:
        for (std::size_t i = 0; i < field.inside->count(value); ++i)
          to.push_back(JsonOf({*field.record, field.inside->at(value, i)}));
    }
  }
  return json;
}

}  // namespace

std::string Encode(RecordRef record) { return Encoder().Write(record); }

// Only fields found in the bytes are written, so anything already in the record would stay. When
// this throws, the record may be partly filled.
std::size_t Decode(std::string_view bytes, const RecordType& type, void* emptyRecord) {
  return ReadRecord(type, static_cast<char*>(emptyRecord), bytes);
}

AnyRecord Decode(std::string_view bytes, const RecordType& type) {
  AnyRecord record{&type, type.make()};
  Decode(bytes, type, record.data.get());
  return record;
}

// Text that isn't valid UTF-8 gets replacement characters; by default the library would throw on
// it.
std::string ToJson(RecordRef record) { return JsonOf(record).dump(2, ' ', false, Json::error_handler_t::replace); }

}  // namespace proto
