// The remote calls of the game server, and the payloads that carry them.
#pragma once
#include "proto/shared.sproto.h"
#include "proto/sproto.h"

namespace proto {

struct Call {
  std::int64_t tag;  // its number on the wire
  std::string_view name;
  const RecordType& request;
  const RecordType& response;
};

struct QuillornProtocol {
  static const std::span<const Call> Calls;  // by rising tag

  static const Call* Find(std::int64_t tag);
  static const Call* Find(const RecordType& request);
};

// A payload is a header and a record, packed. `session` ties an answer to its request.
class EncodedRequest {
 public:
  explicit EncodedRequest(RecordRef request);  // throws when no call has such a request, or a part of it is missing
  const Call& GetCall() const { return *mCall; }
  std::string Pack(std::int64_t session) const;

 private:
  const Call* mCall;
  std::string mRecord;
};
inline std::string PackRequest(RecordRef request, std::int64_t session) {
  return EncodedRequest(request).Pack(session);
}
std::string PackAnswer(RecordRef response, std::int64_t session);

// A payload that came in. Throws std::runtime_error when the bytes are damaged; so does decoding its record:
//
//   const Payload payload(bytes);
//   if (payload.IsAnswer()) Decode(payload.Record(), response);
class Payload {
 public:
  explicit Payload(std::string_view packed);

  // A request names its call in `header.type`; an answer leaves that to its session.
  bool IsAnswer() const { return !header.HasType(); }
  std::string_view Record() const { return std::string_view(mBytes).substr(mRecord); }

  QuillornSprotoType::package header;

 private:
  std::string mBytes;
  std::size_t mRecord;
};

}  // namespace proto
