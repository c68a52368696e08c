// Requests by chance, for the fuzz target and for long runs. Their numbers are mostly ones that mean something to the
// player, since others are refused at once.
#pragma once
#include <functional>

#include "localserver/player/holdings.h"
#include "localserver/realm.h"
#include "localserver/world/persons.h"
#include "proto/guild.sproto.h"
#include "proto/protocol.h"

namespace localserver {

class RandomCalls {
 public:
  // `draw(n)` gives a number below n. Wild requests also have extreme numbers, repeats and long lists.
  RandomCalls(const World& world, int64_t player, std::function<size_t(size_t)> draw, bool isWild)
      : mWorld(world), mAccount(*Find(world.accounts, player)), mDraw(std::move(draw)), mIsWild(isWild) {}

  void Fill(const proto::RecordType& type, void* record) {
    for (const proto::FieldType& field : type.fields) {
      void* place = static_cast<char*>(record) + field.offset;
      if (IsOdd()) continue;
      if (field.kind == proto::Kind::Integer) *static_cast<proto::Integer*>(place) = Number(type.name, field.name);
      if (field.kind == proto::Kind::Boolean) *static_cast<proto::Boolean*>(place) = mDraw(3) > 0;
      if (field.kind == proto::Kind::Text) *static_cast<proto::Text*>(place) = Word();
      if (field.kind == proto::Kind::Integers) {
        for (size_t i = Length(field.name == "heroes" ? 5 : 1); i > 0; --i)
          static_cast<proto::List<int64_t>*>(place)->push_back(Number(type.name, field.name));
      }
      if (!field.record || (field.kind == proto::Kind::Record && !IsOdd())) continue;
      const size_t count = field.kind == proto::Kind::Record ? 1 : Length(1);
      char* inner = static_cast<char*>(field.inside->make(place, count));
      for (size_t i = 0; i < count && mRecords++ < 500; ++i) Fill(*field.record, inner + i * field.record->size);
    }
  }

 private:
  bool IsOdd() { return mIsWild && mDraw(10) == 1; }
  size_t Length(size_t usual) { return IsOdd() ? mDraw(200) : usual; }

  std::string Word() {
    if (IsOdd()) return std::string(mDraw(250) * 40, char(mDraw(256)));
    return std::array{"Otters", "Herons", "welcome", "CHEST", "RIVERGLASS"}[mDraw(5)];
  }

  int64_t Number(std::string_view record, std::string_view field) {
    if (IsOdd())
      return std::array<int64_t, 7>{INT64_MAX, INT64_MIN, -1, 0, 3'000'000, INT32_MAX, (1LL << 32) + 1}[mDraw(7)];
    const Ids choice = Choice(record, field);
    return choice.empty() ? 0 : choice[mDraw(choice.size())];
  }

  Ids Choice(std::string_view record, std::string_view field) const {
    const Player& me = *mAccount.player;
    const auto has = [](std::string_view text, std::string_view part) { return text.find(part) != text.npos; };
    if (field == "id" && has(record, "Loss")) return {1, 2, 100, 200};
    if (field == "heroes" || has(field, "eroId") || (field == "id" && has(record, "Hero"))) return IdsOf(me.heroes);
    if (field == "id" && record.ends_with(".Item")) return IdsOf(me.items);
    if (field == "id" && has(record, "Activities")) return {101, 201, 301, 302, 401, 501, 601};
    if (has(field, "parId")) return IdsOf(me.sparInfo->spars);
    if (field == "equipmentIds") return IdsOf(me.heroes.front()->equips);
    if (field == "itemIds" || field == "ItemId") return {ITEM_CORPS_BREAK_INFANTRY_WHITE_1, ITEM_SPAR_RED_ATK_4};
    if (field == "levelId") return {me.levels.back()->id, 101, 110, 10101};
    if (field == "questId" && has(record, "Main")) return IdsOf(me.mainQuests);
    if (field == "questId")
      return IdsOf(has(record, "Seven") ? me.dailyQuestInfo->sevenDayQuests : me.dailyQuestInfo->dailyQuests);
    if (field == "mailId") return IdsOf(mAccount.mails);
    if (field == "guildId") return IdsOf(mWorld.guilds);
    if (field == "playerId") return {+me.id, mWorld.accounts.back()->id, InventedId(3), InventedId(333)};
    if (field == "opponentId") return mAccount.arena->offered;
    if (field == "battleToken") return {mAccount.arena->fight ? +mAccount.arena->fight->token : 0};
    if (field == "battleId" || field == "tutorial" || field == "currentBadgeLevel") return {0};
    if (field == "tutorialId") return {4, 103, 111, 115, 204, 206, 208, 209};
    if (field == "currentBoxId") return {me.sparInfo->sparDrawBoxId};
    if (field == "coinNum") return {mAccount.guildArena->coins};
    if (field == "maxTime") return {900};
    if (field == "level" && has(record, "Crusade")) return {me.crusadeChallenge->level};
    if (field == "level" || field == "shopId" || field == "dialogId" || field == "chestId")
      return {1, 2, 3, 4, 5, 7, 8, 10};
    return {0, 1, 1, 1, 2, 2, 3};
  }

  const World& mWorld;
  const Account& mAccount;
  std::function<size_t(size_t)> mDraw;
  bool mIsWild;
  int mRecords = 0;
};

// Brings a player as far as he gets into every feature, so that calls by chance reach their depths.
inline void OpenEverything(Realm& realm, int64_t player) {
  const auto send = [&](const auto& request) {
    realm.Answer(player, proto::QuillornProtocol::Find(request.Type)->tag, proto::Encode(request));
  };
  send(GuildCreate::request{.name = "Anglers", .flag = 1});
  send(CreateGuildTeam::request{.heroes = {100, 101, 102, 104, 105}, .playerLimit = 3, .name = "Sweeps"});
  send(GetGuildTeamRobot::request{});
  send(GetGuildTeamBattleInfo::request{});
  send(GuildArenaStartBattle::request{.playerId = InventedId(3)});
  send(CrusadeChallengeReset::request{});
  send(ArenaRefreshOpponents::request{});
  for (int64_t shop = 1; shop <= 7; ++shop) send(ShopRefresh::request{.shopId = shop});
}

// What no call may do to a player; empty when he is sound.
inline std::string FaultOf(const Player& player) {
  if (proto::PackAnswer(player, 1).size() > 65'000) return "he doesn't fit a frame";
  if (player.gold < 0 || player.gem < 0 || player.battleSoul < 0 || player.energy < 0) return "he is in debt";
  for (const auto& item : player.items)
    if (item->count < 0 || item->count > INT32_MAX) return fmt::format("he has {} of item {}", item->count, item->id);
  for (const auto& hero : player.heroes)
    if (hero->lv < 1 || hero->lv > HeroLevelCap(player)) return fmt::format("a hero has level {}", hero->lv);
  return {};
}

}  // namespace localserver
