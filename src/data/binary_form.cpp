#include "data/binary_form.h"

#include <bit>
#include <cstring>

#include "core/asset_bundle.h"
#include "data/fields.h"
#include "engine/base/files.h"
#include "engine/base/resources.h"

namespace data {

namespace {

constexpr std::string_view Mark = "TBL1";

// Finds damage, but not forgery. It takes eight bytes at a time, because start-up reads every table.
std::uint64_t Checksum(std::string_view bytes) {
  std::uint64_t sum = bytes.size();
  while (!bytes.empty()) {
    std::uint64_t word = 0;
    std::size_t count = std::min(bytes.size(), sizeof word);
    std::memcpy(&word, bytes.data(), count);
    sum = std::rotl((sum ^ word) * 0x9E3779B97F4A7C15u, 31);
    bytes.remove_prefix(count);
  }
  return sum;
}

std::uint64_t HashOfColumns(const TableInfo& table) {
  std::string columns;
  for (const Field& field : table.fields) columns.append(field.name).append(":").append(field.type->word).append(",");
  return Checksum(columns);
}

std::string LoadResource(std::string_view resource, bool isAssetBundle) {
  if (isAssetBundle) {
    if (auto* patched = core::AssetBundleMgr::Load(fmt::format("assets/resources/{}.bytes", resource))) return *patched;
  }
  std::optional<std::string> content = engine::Resources::Bytes(resource);
  if (!content) throw std::runtime_error(fmt::format("Can not load file from {}", resource));
  return std::move(*content);
}

}  // namespace

TableLoader::TableLoader(const TableInfo& table, std::string_view resource, bool isAssetBundle)
    : mTable(table),
      mContent(LoadResource(resource, isAssetBundle)),
      mPlace(fmt::format("Can not load table {}", resource)),
      mBytes(mContent, mPlace) {
  if (mBytes.Bytes(Mark.size()) != Mark) mBytes.Fail("it is no table");
  const auto storedSum = mBytes.Number<std::uint64_t>();  // it covers the bytes behind it
  if (storedSum != Checksum(mBytes.Left())) mBytes.Fail("it is damaged");
  if (std::string_view name = mBytes.Text(); name != table.name)
    mBytes.Fail(fmt::format("it holds the table {}", name));
  if (mBytes.Number<std::uint64_t>() != HashOfColumns(table)) mBytes.Fail("it was made for other columns");
  mCount = mBytes.Count(1);
}

void TableLoader::ReadFields(void* record) {
  for (const Field& field : mTable.fields) LoadField(field, mBytes, record);
}

TableSaver::TableSaver(const TableInfo& table, std::size_t recordCount) : mTable(table) {
  engine::PutText(mBytes, table.name);
  engine::PutNumber(mBytes, HashOfColumns(table));
  engine::PutNumber(mBytes, static_cast<std::uint32_t>(recordCount));
}

void TableSaver::Write(int key, const void* record) {
  engine::PutNumber(mBytes, key);
  for (const Field& field : mTable.fields) SaveField(field, record, mBytes);
}

void TableSaver::Save(const std::string& file) {
  std::string content(Mark);
  engine::PutNumber(content, Checksum(mBytes));
  content += mBytes;
  if (engine::Files::Read(file) == content) return;
  if (!engine::Files::WriteWhole(file, content)) throw std::runtime_error("Can not write file " + file);
}

}  // namespace data
