// The saved world, and the few tools that every rule of the server uses: refusing, looking up, drawing lots.
// Only files of this room include it: it makes the names of records and tables usable without their namespaces.
#pragma once
#include <algorithm>
#include <stdexcept>

#include "data/record_ids.h"
#include "data/tables/Item.h"
#include "data/tables/texts_server.h"
#include "net/errors.h"
#include "proto/world.sproto.h"

namespace localserver {

namespace wire = QuillornSprotoType;
using namespace wire;
using namespace data;
using namespace data::ERId;
using proto::Make, proto::Records;
using wire::DailyQuestInfo, wire::GoldMineInfo, wire::GuildSignInfo, wire::SparInfo;  // sheets have these names too

using World = SavedWorld;
using Account = SavedAccount;
using Guild = SavedGuild;
using Team = SavedTeam;
using Ids = std::vector<int64_t>;

// Why a call is refused. What a player can meet is a text of Localization/server.csv. Plain words are for requests that
// no screen sends; they reach the client in brackets behind a general sentence in its language.
struct Reason {
  Reason(int text) : text(text) {}
  Reason(const char* words) : words(words) {}
  int text = None;
  const char* words = nullptr;
};

// The one way to say no. It may be thrown at any point: the world is then as it was before the call.
struct Refused : std::runtime_error {
  explicit Refused(Reason why, int64_t code = net::CLIENT_ERROR);
  bool isTranslated;
  int64_t code;
  int64_t until = 0;  // when the player may try again, for the one answer that tells it
};
inline void Allow(bool allowed, Reason otherwise, int64_t code = net::CLIENT_ERROR) {
  if (!allowed) throw Refused(otherwise, code);
}

// A number from a client passes through here, Row, Nth or Need before anything computes with it.
inline int64_t Within(int64_t number, int64_t least, int64_t most, Reason otherwise = "That can't be right.") {
  Allow(least <= number && number <= most, otherwise);
  return number;
}

// The entry of a list at this place, counted from 1.
template <class List>
decltype(auto) Nth(List& list, int64_t place, Reason otherwise = "There is no such thing.") {
  return list[size_t(Within(place, 1, std::ssize(list), otherwise) - 1)];
}

// The row of a sheet with this id.
template <class Sheet>
const auto& Row(int64_t id) {
  Allow(id == int(id) && Sheet::Data.contains(int(id)), "There is no such thing.");
  return Sheet::At(int(id));
}

// The record with this id; null when there is none.
template <class Record>
std::shared_ptr<Record> Find(const std::vector<std::shared_ptr<Record>>& records, int64_t id) {
  const auto found = std::ranges::find_if(records, [id](const auto& record) { return record->id == id; });
  return found != records.end() ? *found : nullptr;
}

template <class Record>
Record& Need(const std::vector<std::shared_ptr<Record>>& records, int64_t id, Reason otherwise,
             int64_t code = net::CLIENT_ERROR) {
  const auto record = Find(records, id);
  Allow(record != nullptr, otherwise, code);
  return *record;
}

template <class Record>
void Remove(std::vector<std::shared_ptr<Record>>& records, int64_t id) {
  std::erase_if(records, [id](const auto& record) { return record->id == id; });
}

template <class Record>
Ids IdsOf(const std::vector<std::shared_ptr<Record>>& records) {
  Ids ids;
  for (const auto& record : records) ids.push_back(record->id);
  return ids;
}

inline bool Has(const Ids& ids, int64_t id) { return std::ranges::find(ids, id) != ids.end(); }
// Refuses a list of fewer or more ids than that, and one that names something twice.
void CheckIds(Ids ids, int64_t least, int64_t most);
// Notes an id as taken; refuses one that was taken before.
void TakeOnce(Ids& taken, int64_t id);

// Appends to a log, which forgets its oldest entries.
template <class Entry>
void Append(std::vector<Entry>& log, Entry entry, size_t most) {
  log.push_back(std::move(entry));
  if (log.size() > most) log.erase(log.begin());
}

template <class Entry>
void AppendAll(std::vector<Entry>& list, const std::vector<Entry>& more) {
  list.insert(list.end(), more.begin(), more.end());
}

inline int64_t NewId(World& world) { return world.lastId += 1; }

// These draw random numbers. Their generator is saved with the world, so that the same world and the same calls always
// give the same result.
int64_t Roll(World& world, int64_t least, int64_t most);
bool Happens(World& world, double chance);
int RiseStayOrFall(World& world, double rise, double stay);  // 1, 0 or -1, by these chances
size_t DrawByWeight(World& world, const std::vector<int>& weights);
template <class List>
const auto& AnyOf(World& world, const List& list) {
  return list.at(size_t(Roll(world, 0, std::ssize(list) - 1)));
}

}  // namespace localserver
