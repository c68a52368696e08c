// Records against protobuf, both ways and with a fresh object each time. Ours includes zero packing.
#include <benchmark/benchmark.h>
#include <google/protobuf/util/json_util.h>

#include <thread>

#include "proto/pack.h"
#include "proto/player.sproto.h"
#include "proto/sproto.h"
#include "tests/proto/address_book.h"
#include "yardstick.pb.h"

namespace {

using namespace QuillornSprotoType;
using proto::Make;

// Copies one of our records into protobuf's version of it.
template <class Yardstick, class Record>
Yardstick Same(const Record& record) {
  // The way leads through JSON, so both schemas must agree in their field names. A field that
  // protobuf's version lacks makes the parse fail, and the program aborts rather than compare
  // unequal data.
  Yardstick same;
  if (!google::protobuf::util::JsonStringToMessage(proto::ToJson(record), &same).ok()) std::abort();
  return same;
}

// The game has threads, which makes the counting of references dearer than in a program that never had one.
const bool HadThread = (std::thread([] {}).join(), true);

const AddressBook Book = PublishedExample();

// A large player, built once before main(): 60 heroes with 4 equipments and 4 spars each, 300
// items, 430 levels and 340 quests. The values follow from the indices, so every run encodes the
// same bytes, and they vary in size: exp runs from 0 to 7777 * 59 = 458843.
const Player Snapshot = [] {
  Player player{.id = 1000234, .name = "Quartermaster"};
  for (int i = 0; i < 60; ++i) {
    auto hero = Make<Hero>({.id = 100 + i, .lv = 60 - i % 30, .evl = i % 6, .brk = i % 12, .exp = 7777 * i});
    for (int piece = 0; piece < 4; ++piece) {
      hero->equips.push_back(Make<Equipment>({.id = 1000 + 4 * i + piece, .lv = 40 + piece, .evl = piece}));
      hero->spars.push_back(Make<SparSlot>({.id = 50000 + 4 * i + piece, .slot = piece + 1}));
    }
    hero->items = {201 + i, 202 + i};
    hero->badgeLevel = i % 10;
    player.heroes.push_back(hero);
  }
  for (int i = 0; i < 300; ++i) player.items.push_back(Make<Item>({.id = i + 1, .count = 37 * i, .t = 1700000000 + i}));
  for (int i = 0; i < 430; ++i) player.levels.push_back(Make<Level>({.id = 101 + i, .str = 3, .ent = i % 4, .buy = 0}));
  for (int i = 0; i < 340; ++i)
    player.mainQuests.push_back(
        Make<Quest>({.id = 5000 + i, .progress = i, .progressTotal = 400, .accepted = i % 2 == 0, .slot = i % 5}));
  return player;
}();

// The record is a template argument, so it must be an object with static storage, and each one
// gives a benchmark with its own name.
template <auto& Record>
void Encode(benchmark::State& state) {
  std::size_t size = 0;
  for (auto _ : state) benchmark::DoNotOptimize(size = proto::Pack(proto::Encode(Record)).size());
  // The size after packing, to be held against the bytes that EncodeProtobuf reports for the same
  // data.
  state.counters["bytes"] = static_cast<double>(size);
}

template <auto& Record>
void Decode(benchmark::State& state) {
  const std::string packed = proto::Pack(proto::Encode(Record));
  for (auto _ : state) {
    // The type of Record without const and reference. Building and destroying the object are part
    // of the time, as they are in DecodeProtobuf.
    std::remove_cvref_t<decltype(Record)> record;
    benchmark::DoNotOptimize(proto::Decode(proto::Unpack(packed), record));
  }
}

template <auto& Record, class Yardstick>
void EncodeProtobuf(benchmark::State& state) {
  // The conversion through JSON is far dearer than what is measured, so it stays before the loop.
  const auto same = Same<Yardstick>(Record);
  std::size_t size = 0;
  for (auto _ : state) benchmark::DoNotOptimize(size = same.SerializeAsString().size());
  state.counters["bytes"] = static_cast<double>(size);
}

template <auto& Record, class Yardstick>
void DecodeProtobuf(benchmark::State& state) {
  const std::string bytes = Same<Yardstick>(Record).SerializeAsString();
  for (auto _ : state) {
    Yardstick record;
    benchmark::DoNotOptimize(record.ParseFromString(bytes));
  }
}

// Ours and protobuf's stand in pairs, first for the small book and then for the large snapshot.
BENCHMARK(Encode<Book>);
BENCHMARK(EncodeProtobuf<Book, yardstick::AddressBook>);
BENCHMARK(Decode<Book>);
BENCHMARK(DecodeProtobuf<Book, yardstick::AddressBook>);
BENCHMARK(Encode<Snapshot>);
BENCHMARK(EncodeProtobuf<Snapshot, yardstick::Player>);
BENCHMARK(Decode<Snapshot>);
BENCHMARK(DecodeProtobuf<Snapshot, yardstick::Player>);

}  // namespace
