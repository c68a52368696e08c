// Numbers and texts as bytes, for everything that is stored or sent. Numbers are little-endian; bytes travel in
// strings.
#pragma once
#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

template <class T>
concept Plain = std::is_trivially_copyable_v<T>;  // a number, or several side by side

template <Plain T>
void PutNumber(std::string& bytes, const T& number) {
  bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// Appends the length of the text, then the text.
inline void PutText(std::string& bytes, std::string_view text) {
  PutNumber(bytes, static_cast<uint32_t>(text.size()));
  bytes += text;
}

// Reads values one after the other from untrusted bytes. Every length is checked before it is used; reading beyond the
// end throws std::runtime_error.
class ByteReader {
 public:
  // `name` stands in front of all errors.
  explicit ByteReader(std::string_view bytes, std::string_view name = "bytes") : mLeft(bytes), mName(name) {}

  std::string_view Bytes(size_t count) {
    if (count > mLeft.size()) Fail("the data ends too early");
    const std::string_view bytes = mLeft.substr(0, count);
    mLeft.remove_prefix(count);
    return bytes;
  }
  template <Plain T>
  T Number() {
    T number;
    std::memcpy(&number, Bytes(sizeof number).data(), sizeof number);
    return number;
  }
  std::string_view Text() { return Bytes(Number<uint32_t>()); }
  // Reads the length of a list whose items take at least `itemBytes` each.
  uint32_t Count(size_t itemBytes) {
    const auto count = Number<uint32_t>();
    if (count > mLeft.size() / itemBytes) Fail("the data ends too early");
    return count;
  }
  std::string_view Left() const { return mLeft; }

  [[noreturn]] void Fail(std::string_view reason) const;

 private:
  std::string_view mLeft, mName;
};

}  // namespace engine
