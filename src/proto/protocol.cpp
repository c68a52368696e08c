#include "proto/protocol.h"

#include "proto/pack.h"

namespace proto {
namespace {

std::string PackPayload(const QuillornSprotoType::package& header, RecordRef record) {
  return Pack(Encode(header) + Encode(record));
}

}  // namespace

const Call* QuillornProtocol::Find(std::int64_t tag) {
  const auto call = std::ranges::lower_bound(Calls, tag, {}, &Call::tag);
  return call != Calls.end() && call->tag == tag ? &*call : nullptr;
}

const Call* QuillornProtocol::Find(const RecordType& request) {
  const auto call = std::ranges::find(Calls, &request, [](const Call& call) { return &call.request; });
  return call != Calls.end() ? &*call : nullptr;
}

std::string PackRequest(RecordRef request, std::int64_t session) {
  const Call* call = QuillornProtocol::Find(request.type);
  if (!call) throw std::runtime_error(fmt::format("{} is the request of no call", request.type.name));
  return PackPayload({.type = call->tag, .session = session}, request);
}

std::string PackAnswer(RecordRef response, std::int64_t session) { return PackPayload({.session = session}, response); }

Payload::Payload(std::string_view packed) : mBytes(Unpack(packed)), mRecord(Decode(mBytes, header)) {}

}  // namespace proto
