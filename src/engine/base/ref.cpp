/*
 * Turns the type of the pointer behind an empty Ref into a readable error message.
 */
#include "engine/base/ref.h"

#include <cxxabi.h>

namespace engine {

void ThrowEmptyRef(const std::type_info& pointer) {
  // The demangled text is allocated with malloc, or null on failure.
  const std::unique_ptr<char, decltype(&std::free)> readable(
      abi::__cxa_demangle(pointer.name(), nullptr, nullptr, nullptr), &std::free);
  std::string name = readable ? readable.get() : pointer.name();
  if (name.ends_with('*')) name.pop_back();
  throw std::runtime_error("an empty Ref<" + name + "> is used: it was never bound, or its target is gone");
}

}  // namespace engine
