#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace core {

// Words that nobody may use in names or in chat: "ForbidWords/Register_TWD" and "ForbidWords/Chat_TWD" of the
// resources, separated by "," and nothing else.
//
// A word of up to five characters (UTF-16 units) is found anywhere in a text, a longer one only when it is the whole
// text. Letter case counts.
struct ForbidWordsManager {
  // Throws std::runtime_error without the list for names; without the one for chat, that for names serves both.
  static void Init();

  // The first word found, shorter ones first.
  static std::optional<std::string> CheckWord(std::string_view name) { return Find(mNameWords, name); }
  // The same for chat. Words of stars alone are never found, as chat shows stars in place of forbidden words.
  static std::optional<std::string> CheckChatWord(std::string_view text) { return Find(mChatWords, text); }

 private:
  // By length: 1 to 5 units, then all others.
  using WordLists = std::array<std::vector<std::string>, 6>;
  static std::size_t ListOf(std::string_view word);
  static WordLists Sort(std::string_view words);
  static std::optional<std::string> Find(const WordLists& lists, std::string_view text);

  static inline WordLists mNameWords, mChatWords;
};

}  // namespace core
