// What a server, or anyone in its place, can send: a packed payload, and any record of any call inside.
#include "proto/pack.h"
#include "proto/protocol.h"

using namespace proto;

static void Check(bool holds) {
  if (!holds) std::abort();
}

static void ReadAs(const RecordType& type, std::string_view bytes) {
  try {
    const AnyRecord record = Decode(bytes, type);
    const std::string written = Encode(record);
    // The input need not be in the form that Encode writes, so the comparison starts from the
    // first written form.
    Check(Encode(Decode(written, type)) == written);
  } catch (const std::runtime_error&) {
  }
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view input(reinterpret_cast<const char*>(data), size);
  if (input.empty()) return 0;
  const auto calls = QuillornProtocol::Calls;
  const Call& call = calls[data[0] % calls.size()];
  ReadAs(call.response, input.substr(1));
  ReadAs(call.request, input.substr(1));
  // Packing works in blocks of eight bytes, so zeros may follow the input when it comes back.
  Check(Unpack(Pack(input)).starts_with(input));
  try {
    const Payload payload(input.substr(1));
    // An answer names no type, so the call picked by the first byte stands for the one asked. A
    // request names its own, which may be unknown.
    const Call* called = payload.IsAnswer() ? &call : QuillornProtocol::Find(payload.header.type);
    if (called) ReadAs(payload.IsAnswer() ? called->response : called->request, payload.Record());
  } catch (const std::runtime_error&) {
  }
  return 0;
}
