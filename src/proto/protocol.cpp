/*
 * Joins a header record and a body record into one packed payload and takes such a payload apart
 * again; calls are found by tag through a binary search, or by the address of their request type.
 */
#include "proto/protocol.h"

#include "proto/pack.h"

namespace proto {
namespace {

std::string PackPayload(const QuillornSprotoType::package& header, std::string_view record) {
  return Pack(Encode(header).append(record));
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

EncodedRequest::EncodedRequest(RecordRef request) : mCall(QuillornProtocol::Find(request.type)) {
  if (!mCall) throw std::runtime_error(fmt::format("{} is the request of no call", request.type.name));
  mRecord = Encode(request);
}

std::string EncodedRequest::Pack(std::int64_t session) const {
  return PackPayload({.type = mCall->tag, .session = session}, mRecord);
}

std::string PackAnswer(RecordRef response, std::int64_t session) {
  return PackPayload({.session = session}, Encode(response));
}

// `header` is declared ahead of `mBytes` and `mRecord`, so it exists before Decode fills it.
// Decode returns the header's length, which is where the body starts.
Payload::Payload(std::string_view packed) : mBytes(Unpack(packed)), mRecord(Decode(mBytes, header)) {}

}  // namespace proto
