// A save file is refused, or can be written and read again without a change.
#include "core/save_store.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  std::string text;
  try {
    text = core::VellSaveObject({reinterpret_cast<const char*>(data), size}).Serialize();
  } catch (const std::runtime_error&) {
    return 0;
  }
  if (core::VellSaveObject(text).Serialize() != text) std::abort();
  return 0;
}
