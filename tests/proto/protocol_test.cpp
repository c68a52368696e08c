/*
 * Checks the table of calls and the payloads built from it. A request carries its call's tag and a
 * session; the tag leads through Find() to the record type to decode with, and the answer returns
 * with the same session.
 */
#include "proto/protocol.h"

#include <gtest/gtest.h>

#include "proto/guild_arena.sproto.h"
#include "proto/pack.h"
#include "proto/quests.sproto.h"

namespace proto {
namespace {

using namespace QuillornSprotoType;

TEST(Protocol, KnowsEveryCallByTagAndRequest) {
  EXPECT_GE(QuillornProtocol::Calls.size(), 143);
  for (const Call& call : QuillornProtocol::Calls) {
    // Compares addresses, so two calls that shared a tag or a request type would fail here.
    EXPECT_EQ(QuillornProtocol::Find(call.tag), &call);
    EXPECT_EQ(QuillornProtocol::Find(call.request), &call);
    EXPECT_EQ(call.request.name, fmt::format("QuillornSprotoType.{}+request", call.name));
    EXPECT_EQ(call.response.name, fmt::format("QuillornSprotoType.{}+response", call.name));
  }
  EXPECT_EQ(QuillornProtocol::Find(GuildArenaSetTroop::Tag)->name, "GuildArenaSetTroop");
  // A tag that no call has gives null.
  EXPECT_EQ(QuillornProtocol::Find(73), nullptr);
}

TEST(Protocol, CarriesARequestAndItsAnswer) {
  const Payload request(PackRequest(DailyQuestReward::request{.questId = 4}, 9));
  EXPECT_FALSE(request.IsAnswer());
  EXPECT_EQ(request.header.type, 50);
  EXPECT_EQ(request.header.session, 9);
  const Call& call = *QuillornProtocol::Find(request.header.type);
  const AnyRecord record = Decode(request.Record(), call.request);
  EXPECT_EQ(record.As<DailyQuestReward::request>()->questId, 4);
  // As() looks at the type that the record was decoded with, and gives null for another.
  EXPECT_EQ(record.As<DailyQuestReward::response>(), nullptr);

  const Payload answer(PackAnswer(DailyQuestReward::response{.error = Make<Error>({.code = 5})}, 9));
  EXPECT_TRUE(answer.IsAnswer());
  EXPECT_EQ(answer.header.session, 9);
  DailyQuestReward::response response;
  Decode(answer.Record(), response);
  EXPECT_EQ(response.error->code, 5);
}

TEST(Protocol, SendsOnlyRequests) {
  // An Item belongs to no call, and a response is not what a call sends, so there is no tag to put
  // in the header.
  EXPECT_THROW(PackRequest(Item{.id = 1}, 1), std::runtime_error);
  EXPECT_THROW(PackRequest(DailyQuestReward::response{}, 1), std::runtime_error);
}

}  // namespace
}  // namespace proto
