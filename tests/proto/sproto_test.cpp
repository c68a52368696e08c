/*
 * Checks the wire format byte by byte, then reading, refusing and copying of records. A record is
 * a count of 16-bit entries, the entries, and then the data of fields that don't fit in one. An
 * even entry above 0 holds (value + 1) * 2, 0 sends the reader to the data, and an odd one skips
 * tags. Bytes() and Hex() turn the spelled-out bytes to data and back, and Read() and ErrorOf()
 * decode them.
 */
#include "proto/sproto.h"

#include <gmock/gmock.h>

#include <set>

#include "proto/battles.sproto.h"
#include "proto/guild.sproto.h"
#include "proto/heroes.sproto.h"
#include "proto/pack.h"
#include "proto/player.sproto.h"
#include "proto/protocol.h"
#include "proto/quests.sproto.h"
#include "tests/proto/address_book.h"
#include "tests/proto/any_record.h"

namespace proto {
namespace {

using namespace QuillornSprotoType;
using testing::HasSubstr;

// "02 00 | 1c 00" to bytes; what is no hex digit separates.
std::string Bytes(std::string_view hex) {
  std::string bytes;
  for (std::size_t at = 0; at + 1 < hex.size(); ++at) {
    if (!std::isxdigit(hex[at])) continue;
    bytes.push_back(static_cast<char>(std::stoi(std::string(hex.substr(at, 2)), nullptr, 16)));
    // Together with the loop's own step this passes both digits of the pair.
    ++at;
  }
  return bytes;
}

std::string Hex(std::string_view bytes) {
  std::string hex;
  for (const unsigned char byte : bytes) hex += fmt::format("{:02x} ", byte);
  return hex;
}

template <class T>
T Read(std::string_view hex) {
  T record;
  Decode(Bytes(hex), record);
  return record;
}

template <class T>
std::string ErrorOf(std::string_view hex) {
  try {
    Read<T>(hex);
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  // Empty when nothing was thrown, which fails any check for a text.
  return "";
}

TEST(Sproto, WritesEveryKindOfField) {
  // Checks both directions: the record gives these bytes, and they give an equal record with none
  // left over.
  const auto writes = [](const auto& record, std::string_view hex) {
    EXPECT_EQ(Hex(Encode(record)), Hex(Bytes(hex))) << record.Type.name;
    std::remove_cvref_t<decltype(record)> read;
    EXPECT_EQ(Decode(Bytes(hex), read), Bytes(hex).size());
    EXPECT_TRUE(Equal(read, record)) << record.Type.name;
  };
  writes(DailyQuestRewardAll::request{}, "00 00");
  // Small numbers stand in their entry; -1, 32767 and above take 4 bytes, beyond 32 bits 8.
  writes(Item{.id = 0, .count = 13, .t = 32766}, "03 00 | 02 00 | 1c 00 | fe ff");
  // 32767 would need the entry (32767 + 1) * 2 = 65536, one more than 16 bits hold.
  writes(Item{.id = -1, .count = 32767, .t = 1ll << 31},
         "03 00 | 00 00 | 00 00 | 00 00"
         "| 04 00 00 00 ff ff ff ff | 04 00 00 00 ff 7f 00 00 | 08 00 00 00 00 00 00 80 00 00 00 00");
  // An entry skips the tags between two fields, whether absent or without a field.
  writes(RushLevel::request{.levelId = 3, .count = 2}, "03 00 | 08 00 | 05 00 | 06 00");
  writes(Error{.msg = "Al"}, "02 00 | 01 00 | 00 00 | 02 00 00 00 41 6c");
  // 05 00 skips (5 + 1) / 2 = 3 tags, 0 to 2, so `accepted` has tag 3; 04 00 is (1 + 1) * 2, true.
  writes(Quest{.accepted = true}, "02 00 | 05 00 | 04 00");
  // The byte after the length is the width of each number: 1 + 2 * 4 = 9 bytes.
  writes(SkillTree{.attributeLevels = {1, -1}}, "02 00 | 03 00 | 00 00 | 09 00 00 00 | 04 | 01 00 00 00 | ff ff ff ff");
  // One wide number widens the whole list: 1 + 2 * 8 = 17 bytes, hex 11.
  writes(SkillTree{.attributeLevels = {1, 1ll << 32}},
         "02 00 | 03 00 | 00 00 | 11 00 00 00 | 08 | 01 00 00 00 00 00 00 00 | 00 00 00 00 01 00 00 00");
  // Booleans take a byte each, with no width before them.
  writes(GuildSignInfo{.signBox = {false, true, false}}, "01 00 | 00 00 | 03 00 00 00 | 00 01 00");
  // Each record in a list has its own length, so the list takes 4 + 4 + 4 + 2 = 14 bytes, hex 0e.
  // The empty Spar still needs the two bytes of its count.
  writes(Reward{.hero = Make<Hero>({.id = 100}), .spars = {Make<Spar>({.id = 7}), Make<Spar>()}},
         "03 00 | 03 00 | 00 00 | 00 00 | 04 00 00 00 | 01 00 ca 00"
         "| 0e 00 00 00 | 04 00 00 00 | 01 00 10 00 | 02 00 00 00 | 00 00");
}

TEST(Sproto, WritesThePublishedExample) {
  const AddressBook book = PublishedExample();
  EXPECT_EQ(Encode(book).size(), 130);
  EXPECT_EQ(Pack(Encode(book)).size(), 83);
}

// Every record that a call can carry, whole.
TEST(Sproto, ReadsBackEveryRecord) {
  std::set<const RecordType*> seen;
  const std::function<void(const RecordType&)> check = [&](const RecordType& type) {
    // Many calls share types such as Error; each type is checked once.
    if (!seen.insert(&type).second) return;
    SCOPED_TRACE(type.name);
    const AnyRecord record{&type, type.make()};
    Fill(type, record.data.get());
    const std::string bytes = Encode(record);
    // Comparing bytes also shows a field that was lost in reading.
    EXPECT_EQ(Encode(Decode(bytes, type)), bytes);
    // Unpack() may leave zeros after the record, and Decode() has to pass over them.
    EXPECT_EQ(Encode(Decode(Unpack(Pack(bytes)), type)), bytes);
    for (const FieldType& field : type.fields)
      if (field.record) check(*field.record);
  };
  for (const Call& call : QuillornProtocol::Calls) {
    check(call.request);
    check(call.response);
  }
  // Keeps the test from passing when the walk finds next to nothing.
  EXPECT_GE(seen.size(), 360);
}

TEST(Sproto, PassesOverWhatItDoesNotKnow) {
  // Tags 0 and 1 are `code`, (8 + 1) * 2 = hex 12, and `msg`. Tag 2 has data and tag 4 a number,
  // both unknown here; the data of tag 2 must be stepped over by its length. 99 99 lies behind the
  // record.
  const Error error =
      Read<Error>("05 00 | 12 00 | 00 00 | 00 00 | 01 00 | 08 00 | 01 00 00 00 41 | 02 00 00 00 ff ff | 99 99");
  EXPECT_EQ(error.code, 8);
  EXPECT_EQ(error.msg, "A");
}

TEST(Sproto, SeesAnEmptyListAsPresentButNeverWritesOne) {
  // 07 00 skips tags 0 to 3, so the data of length 0 belongs to tag 4, `attachments`.
  const Mail mail = Read<Mail>("02 00 | 07 00 | 00 00 | 00 00 00 00");
  EXPECT_TRUE(mail.HasAttachments());
  EXPECT_FALSE(mail.HasBody());
  EXPECT_EQ(Hex(Encode(mail)), "00 00 ");
}

TEST(Sproto, RefusesDamagedBytes) {
  // The early ends are, in turn, no count, one entry where two are promised, a length cut short,
  // and a length of ff ff ff ff with one byte behind it. In the last case the ids are 7, 2 and 7,
  // from the entries 10, 06 and 10.
  const std::pair<std::string, std::string_view> cases[] = {
      {ErrorOf<Item>(""), "Item: the data ends too early"},
      {ErrorOf<Item>("02 00 | 02 00"), "Item: the data ends too early"},
      {ErrorOf<Item>("01 00 | 00 00 | 04 00 00"), "Item: the data ends too early"},
      {ErrorOf<Item>("01 00 | 00 00 | ff ff ff ff 00"), "Item: the data ends too early"},
      {ErrorOf<Item>("01 00 | 00 00 | 03 00 00 00 | 01 02 03"), "id is a number of no known width"},
      {ErrorOf<Error>("02 00 | 01 00 | 04 00"), "msg is no number"},
      {ErrorOf<Quest>("02 00 | 05 00 | 00 00 | 01 00 00 00 | 01"), "accepted is no boolean"},
      {ErrorOf<SkillTree>("02 00 | 03 00 | 00 00 | 04 00 00 00 | 04 01 02 03"),
       "attributeLevels holds numbers of no known width"},
      {ErrorOf<SkillTree>("02 00 | 03 00 | 00 00 | 03 00 00 00 | 02 01 02"),
       "attributeLevels holds numbers of no known width"},
      // The inner length of a list goes beyond its field, though not beyond the data.
      {ErrorOf<Mail>("02 00 | 07 00 | 00 00 | 04 00 00 00 | 02 00 00 00 | 00 00"), "Mail: the data ends too early"},
      {ErrorOf<PlayerAllHeroesInfo::response>("02 00 | 0d 00 | 00 00 | 18 00 00 00 | 04 00 00 00 01 00 10 00 | 04 00 "
                                              "00 00 01 00 06 00 | 04 00 00 00 01 00 10 00"),
       "heroes repeats an id"},
  };
  for (const auto& [error, expected] : cases) EXPECT_THAT(error, HasSubstr(expected));
}

TEST(Sproto, LeavesARecordAloneWhenItCanNotReadIt) {
  Item item{.id = 7, .count = 2};
  // The first entry reads well as id 1, and the data for the second is missing, so a reader that
  // wrote straight into `item` would have changed it by then.
  EXPECT_THROW(Decode(Bytes("02 00 | 04 00 | 00 00"), item), std::runtime_error);
  EXPECT_EQ(item.id, 7);
  Decode(Bytes("02 00 | 01 00 | 04 00"), item);
  // A successful read replaces the whole record: the absent id doesn't stay at 7.
  EXPECT_FALSE(item.HasId());
  EXPECT_EQ(item.id, 0);
  EXPECT_EQ(item.count, 1);
}

TEST(Sproto, RefusesAListWithoutItsRecord) {
  EXPECT_THROW(Encode(Reward{.spars = {Make<Spar>(), nullptr}}), std::runtime_error);
}

TEST(Record, IsPresentOnceItHasAValue) {
  DailyInfo info;
  EXPECT_FALSE(info.HasReceivedFreeEnergyIds());
  info.receivedFreeEnergyIds.push_back(3);
  EXPECT_TRUE(info.HasReceivedFreeEnergyIds());

  Item item;
  EXPECT_FALSE(item.HasCount());
  // Zero is also what an absent count reads as, so presence has to be kept apart from the value.
  item.count = 0;
  EXPECT_TRUE(item.HasCount());
  item.count += 5;
  EXPECT_EQ(item.count, 5);

  Error error{.msg = ""};
  EXPECT_TRUE(error.HasMsg());
  EXPECT_FALSE(error.HasCode());
}

TEST(Record, CopiesShareNothing) {
  const Reward reward{.hero = Make<Hero>({.id = 100})};
  // A plain copy shares the inner records, so the change to `hero` below shows in it; Copy() makes
  // new ones all the way down.
  const Reward shared = reward;
  const Reward copy = Copy(reward);
  EXPECT_TRUE(Equal(copy, reward));
  reward.hero->lv = 5;
  EXPECT_EQ(shared.hero->lv, 5);
  EXPECT_EQ(copy.hero->lv, 0);
}

TEST(Record, ShowsItselfWithoutThePassword) {
  const PlayerLogin::request request{.accountId = "me", .password = "secret"};
  EXPECT_EQ(ToJson(request), R"({
  "accountId": "me",
  "password": "***"
})");
}

}  // namespace
}  // namespace proto
