#include "localserver/world/names.h"

#include <unordered_map>

#include "data/localisation.h"
#include "data/tables/ArenaRobotNameBase.h"
#include "localserver/world/texts.h"
#include "proto/record_type.h"

namespace localserver {

using Translations = std::unordered_map<std::string, std::string>;

static Translations Between(int64_t from, int64_t to) {
  Translations translations;
  for (int64_t number = 1; number <= InventedCount; ++number)
    translations.emplace(InventedName(number, from), InventedName(number, to));
  for (const auto& [id, row] : LocalizationServerCsvData::Data)
    translations.emplace(WordsIn(from, row), WordsIn(to, row));
  return translations;
}

// Texts that are no such name stay as they are.
static void Translate(const Translations& translations, const proto::RecordType& type, void* record) {
  for (const proto::FieldType& field : type.fields) {
    void* const place = static_cast<char*>(record) + field.offset;
    if (field.kind == proto::Kind::Text) {
      auto& text = *static_cast<proto::Text*>(place);
      if (const auto found = translations.find(text); found != translations.end()) text = found->second;
    } else if (field.inside) {
      for (size_t i = 0; i < field.inside->count(place); ++i)
        Translate(translations, *field.record, const_cast<void*>(field.inside->at(place, i)));
    }
  }
}

// An adjective and a trade, "Old Ferryman", and a number once all pairs are taken.
std::string InventedName(int64_t number, int64_t language) {
  const ArenaRobotNameBaseRecord& words = ArenaRobotNameBaseCsvData::At(ROBOT_NAME);
  const bool isSimplified = language == Language::CN, isEnglish = language == Language::EN;
  const auto& adjectives = isEnglish ? words.Name_10 : isSimplified ? words.Name_11 : words.Name_11_CNT;
  const auto& trades = isEnglish ? words.Name_20 : isSimplified ? words.Name_21 : words.Name_21_CNT;
  const auto index = size_t(number), row = index / adjectives.size(), round = row / trades.size();
  const std::string name = adjectives[index % adjectives.size()] + (isEnglish ? " " : "") +
                           trades[(index % adjectives.size() + row) % trades.size()];
  return round == 0 ? name : fmt::format("{} {}", name, round + 1);
}

bool IsInventedName(const std::string& name) {
  for (int64_t number = 1; number <= InventedCount; ++number)
    for (const int64_t language : {Language::CN, Language::CNT, Language::EN})
      if (InventedName(number, language) == name) return true;
  return false;
}

void TranslateNames(World& world) {
  const int64_t language = LocalizationMgr::CurrentLanguage();
  const Translations translations = Between(world.language, language);
  for (const auto& guild : world.guilds) Translate(translations, Guild::Type, guild.get());
  for (const auto& account : world.accounts) {
    Translate(translations, SavedArena::Type, account->arena.get());
    Translate(translations, SavedGuildArena::Type, account->guildArena.get());
    Translate(translations, CrusadeChallenge::Type, account->player->crusadeChallenge.get());
  }
  world.language = language;
}

}  // namespace localserver
