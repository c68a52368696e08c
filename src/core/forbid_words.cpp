/*
 * Loads the forbidden words and looks for them in a text. Init sorts each list by word length, and
 * Find goes through the lists from short words up to the text's own length. Until Init has run the
 * lists are empty and nothing is found.
 */
#include "core/forbid_words.h"

#include <stdexcept>

#include "core/utf16.h"
#include "engine/base/resources.h"
#include "engine/base/strings.h"

namespace core {

void ForbidWordsManager::Init() {
  mNameWords = mChatWords = {};
  std::optional<std::string> names = engine::Resources::Text("ForbidWords/Register_TWD");
  if (!names) throw std::runtime_error("ForbidWords/Register_TWD is missing");
  mNameWords = Sort(*names);
  std::optional<std::string> chat = engine::Resources::Text("ForbidWords/Chat_TWD");
  mChatWords = chat ? Sort(*chat) : mNameWords;
  // Chat shows stars in place of a word, so one of stars alone could not be masked.
  for (std::vector<std::string>& words : mChatWords)
    std::erase_if(words, [](const std::string& word) { return word.find_first_not_of('*') == word.npos; });
}

std::size_t ForbidWordsManager::ListOf(std::string_view word) {
  // Lengths 1 to 5 map to 0 to 4. An empty word goes to 5 with the long ones, since a substring
  // search would find it in every text.
  std::size_t length = Utf16Length(word);
  return length >= 1 && length <= 5 ? length - 1 : 5;
}

ForbidWordsManager::WordLists ForbidWordsManager::Sort(std::string_view words) {
  WordLists lists;
  for (std::string_view word : engine::Split(words, ",")) lists[ListOf(word)].emplace_back(word);
  return lists;
}

std::optional<std::string> ForbidWordsManager::Find(const WordLists& lists, std::string_view text) {
  std::size_t own = ListOf(text);
  for (std::size_t i = 0; i <= own; ++i) {
    // In the text's own list only equality counts: a text of 3 units is searched for words of 1
    // and 2 and compared with those of 3.
    auto matches = [&](const std::string& word) { return i < own ? text.find(word) != text.npos : text == word; };
    if (auto word = std::ranges::find_if(lists[i], matches); word != lists[i].end()) return *word;
  }
  return {};
}

}  // namespace core
