/*
 * Gives the simulation and each data file it reads a short digest, and names the entries in which
 * a recording and the present game differ.
 */
#include "battle/run/recording_origin.h"

#include <set>

#include "core/encrypter.h"
#include "data/table.h"
#include "engine/base/resources.h"

namespace battle {
namespace {

using engine::Resources;

std::string DigestOf(const std::optional<std::string>& content) {
  std::string digest;
  // Four bytes make eight hex digits. A missing resource counts as empty content. The cast keeps
  // bytes from 0x80 on from turning negative where char is signed.
  for (const char byte : core::Md5(content.value_or("")).substr(0, 4))
    digest += fmt::format("{:02x}", std::uint8_t(byte));
  return digest;
}

}  // namespace

RecordingOrigin OriginOfThisGame() {
  RecordingOrigin origin = {{"simulation", SimulationDigest}};
  std::vector<std::string> settings = Resources::List("SkillConfigFiles", Resources::Kind::Text);
  settings.insert(settings.end(), {"-BattleConfig", "-BoidConfig"});
  for (const std::string& path : settings) origin[path] = DigestOf(Resources::Text(path));
  for (const data::TableInfo* table : data::LoadedTables()) {
    const std::string path = fmt::format("CsvBin/{}", table->name);
    origin[path] = DigestOf(Resources::Bytes(path));
  }
  return origin;
}

std::string ChangesSince(const RecordingOrigin& recorded) {
  constexpr size_t MostNamed = 6;  // a change of a curve writes dozens of sheets
  const RecordingOrigin now = OriginOfThisGame();
  std::set<std::string> changed;
  // Looks both ways, as one pass would miss names that only the other side has. The set keeps a
  // name found twice just once.
  for (const auto& [origin, other] : {std::pair(&now, &recorded), {&recorded, &now}})
    for (const auto& [name, digest] : *origin)
      if (const auto found = other->find(name); found == other->end() || found->second != digest) changed.insert(name);
  std::string names = fmt::format("{}", fmt::join(changed | std::views::take(MostNamed), ", "));
  // With eight changes, the first six in alphabetical order are followed by "and 2 more".
  if (changed.size() > MostNamed) names += fmt::format(" and {} more", changed.size() - MostNamed);
  return names;
}

}  // namespace battle
