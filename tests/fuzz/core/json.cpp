// Any text can be read. Written out and read again, it must stay the same.
#include "core/json.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  std::string_view input(reinterpret_cast<const char*>(data), size);
  std::string text = core::JSONObject::Parse(input).ToString();
  // The largest double, rounded to 15 digits, is beyond all doubles.
  if (core::JSONObject::Parse(text).ToString() != text && text.find("1.79769313486232E+308") == text.npos) std::abort();
  return 0;
}
