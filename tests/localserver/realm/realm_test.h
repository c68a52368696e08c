// A realm without connections and without a file, at noon on a Friday. `me` is the player who calls.
#pragma once
#include "localserver/player/holdings.h"
#include "localserver/world/clock.h"
#include "localserver/world/persons.h"
#include "localserver/world/texts.h"
#include "proto/guild.sproto.h"
#include "proto/leaderboards.sproto.h"
#include "proto/tutorial.sproto.h"
#include "state/data_helper.h"
#include "tests/localserver/realm/visitor.h"
#include "tests/localserver/server_test.h"

namespace localserver {

using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

struct RealmTest : WorldTest, Visitor {
  RealmTest() { Pass(12 * SecondsOfHour); }

  int64_t Veteran() { return Prepare(engine::Files::Read("tests/scripts/players/veteran.json").value()); }
  // A player of level 70 with all heroes, and these further keys.
  int64_t Another(const std::string& name, const std::string& keys = "") {
    return Prepare(fmt::format(
        R"({{"account": "{0}", "name": "{0}", "level": 70, "heroes": {{"all": {{"level": 50}}}} {1}}})", name, keys));
  }
  void LogInTomorrow() {
    Pass(SecondsOfDay);
    Look();
  }
  int64_t Has(int64_t item) { return Held(Look(), item); }

  // The call is refused with this code and changes nothing at all.
  template <class Call>
  void Refuse(const typename Call::request& request = {}, int64_t code = net::CLIENT_ERROR) {
    SCOPED_TRACE(std::string(Call::request::Type.name) + proto::ToJson(request).substr(0, 300));
    realm.PassTime();
    const std::string before = proto::Encode(realm.store.Read());
    const auto error = Try<Call>(request).error;
    ASSERT_TRUE(error);
    EXPECT_EQ(error->code, code) << error->msg;
    EXPECT_TRUE(proto::Encode(realm.store.Read()) == before);
  }
  // How much more of an item the player has after the call.
  template <class Call>
  int64_t Gain(int64_t item, const typename Call::request& request = {}) {
    const int64_t before = Has(item);
    Do<Call>(request);
    return Has(item) - before;
  }
  // What a purchase costs and brings, as the client reads it from the sheet Buy.
  static int64_t PriceOf(int row) { return state::DataHelper::FindBuyInfoBuyData(row, 1).Price; }
  static int64_t GoodsOf(int row) { return state::DataHelper::FindBuyInfoBuyData(row, 1).Count; }
  void OpenMail() {
    for (const auto& mail : Do<MailFetchNew>().mails) Do<MailReceiveAttachments>({.mailId = mail->id});
  }
  static Records<FightHero> Lineup(int64_t hero = 100, int64_t cell = 20) {
    return {Make<FightHero>({.id = hero, .pos = cell})};
  }

  static inline const Ids Five = {100, 101, 102, 104, 105};
};

}  // namespace localserver
