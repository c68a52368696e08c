// A realm without connections and without a file, and the player who calls it.
#pragma once
#include "localserver/prepared_player.h"
#include "localserver/realm.h"
#include "proto/protocol.h"

namespace localserver {

// Prepare() comes first, because the other methods act for the account in me, which is 0 until
// then.
struct Visitor {
  int64_t Prepare(const std::string& description) {
    return me = realm.FindAccount(AddPreparedPlayer(realm, description))->id;
  }
  Player Look() { return realm.Snapshot(me); }

  // Request and answer both pass through their encoded bytes, as they would on a connection.
  template <class Call>
  typename Call::response Try(const typename Call::request& request = {}) {
    typename Call::response response;
    proto::Decode(proto::Encode(realm.Answer(me, Call::Tag, proto::Encode(request))), response);
    return response;
  }
  // An error becomes an exception naming the request, so a failed step can't pass unnoticed. Use
  // Try() where an error is expected.
  template <class Call>
  typename Call::response Do(const typename Call::request& request = {}) {
    const auto response = Try<Call>(request);
    if (response.error)
      throw std::runtime_error(fmt::format("{}: {}", Call::request::Type.name, std::string(response.error->msg)));
    return response;
  }

  Realm realm{""};
  int64_t me = 0;
};

}  // namespace localserver
