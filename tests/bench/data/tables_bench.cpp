// Loading all tables beside reading their files, and looking a record up beside the standard hash map.
#include <benchmark/benchmark.h>

#include "data/csv_manager.h"
#include "data/tables/Item.h"
#include "engine/base/resources.h"

namespace data {
namespace {

void ReadFiles(benchmark::State& state) {
  for (auto _ : state) {
    // Only fetches the bytes and parses nothing, which gives the share of LoadTables that reading
    // alone can explain.
    for (const TableInfo* table : LoadedTables()) {
      benchmark::DoNotOptimize(engine::Resources::Bytes(fmt::format("CsvBin/{}", table->name)));
    }
  }
}
BENCHMARK(ReadFiles)->Unit(benchmark::kMillisecond);

void LoadTables(benchmark::State& state) {
  for (auto _ : state) {
    // The work happens in Step, which is called until it returns false; the body has nothing left
    // to do. Each iteration starts a new load.
    for (auto loading = CsvManager::ForeachDeserialize(); loading.Step();) {
    }
  }
}
BENCHMARK(LoadTables)->Unit(benchmark::kMillisecond);

std::vector<int> ItemIds() {
  // The table has to be loaded before its ids can be collected. Callers do this ahead of their
  // timed loops.
  ItemCsvData::Deserialize("CsvBin/Item");
  std::vector<int> ids;
  for (auto [id, name] : ItemCsvData::RecordIdValue) ids.push_back(id);
  return ids;
}

void FindInStandardMap(benchmark::State& state) {
  auto ids = ItemIds();
  std::unordered_map<int, ItemRecord> items;
  // Filled before timing starts, so only lookups are measured.
  for (const auto& [id, item] : ItemCsvData::Data) items.emplace(id, item);
  for (auto _ : state) {
    // The iterator is used unchecked: each id from RecordIdValue must also be a key in Data.
    for (int id : ids) benchmark::DoNotOptimize(items.find(id)->second._VALUE);
  }
  state.SetItemsProcessed(state.iterations() * ids.size());
}
BENCHMARK(FindInStandardMap);

void FindInTable(benchmark::State& state) {
  auto ids = ItemIds();
  for (auto _ : state) {
    // Asks for the same ids in the same order as FindInStandardMap, so the two rates can be
    // compared.
    for (int id : ids) benchmark::DoNotOptimize(ItemCsvData::_VALUE(id));
  }
  state.SetItemsProcessed(state.iterations() * ids.size());
}
BENCHMARK(FindInTable);

}  // namespace
}  // namespace data
