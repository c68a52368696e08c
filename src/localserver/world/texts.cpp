#include "localserver/world/texts.h"

#include "core/forbid_words.h"
#include "core/utf16.h"
#include "data/localisation.h"
#include "data/tables/NameBase_CN.h"

namespace localserver {

const std::string& WordsIn(int64_t language, const LocalizationServerRecord& row) {
  return language == Language::CN ? row.CN : language == Language::CNT ? row.CNT : row.EN;
}

std::string Text(const Phrase& phrase) {
  if (phrase.text == None) return phrase.word;
  const std::string& words = WordsIn(LocalizationMgr::CurrentLanguage(), LocalizationServerCsvData::At(phrase.text));
  return fmt::format(fmt::runtime(words), phrase.word);
}

bool IsName(const std::string& name) {
  const NameBase_CNRecord& rules = NameBase_CNCsvData::At(SURNAME_NAME_CN);
  const auto length = int64_t(core::Utf16Length(name));
  const auto isControl = [](unsigned char byte) { return byte < ' '; };
  return rules.LOWEST_LENGTH <= length && length <= rules.MAX_LENGTH && std::ssize(name) <= 4 * length &&
         name.find_first_of(" |?/:*\"\\<>$@%&^!#") == name.npos && std::ranges::none_of(name, isControl) &&
         !core::ForbidWordsManager::CheckWord(name);
}

const std::string& CheckedLine(const std::string& line) {
  constexpr size_t MostBytes = 600;
  Allow(line.size() <= MostBytes, LOC_REFUSED_LONG_TEXT);
  return line;
}

std::string ProposeName(World& world) {
  const NameBase_CNRecord& words = NameBase_CNCsvData::At(SURNAME_NAME_CN);
  const bool isEnglish = LocalizationMgr::CurrentLanguage() == Language::EN;
  const std::string first = AnyOf(world, isEnglish ? words.EAMaleName : words.CHMaleSurname);
  return first + (isEnglish ? "·" + AnyOf(world, words.EASurname) : AnyOf(world, words.CHMaleName));
}

}  // namespace localserver
