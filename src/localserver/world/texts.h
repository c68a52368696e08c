// What the server writes, and what it lets players write.
#pragma once
#include "data/tables/LocalizationServer.h"
#include "localserver/world/world.h"

namespace localserver {

// A row of the sheet LocalizationServer, with `word` in place of {0}; without a row, `word` is all. Whoever writes to
// another player says only this: it is put into words in the reader's language.
struct Phrase {
  Phrase(int64_t text, std::string word = {}) : text(int(text)), word(std::move(word)) {}
  // Words that are the same in every language. A letter shows the text of Localization/ whose key they are, and saved
  // letters hold that key. So each such key has a line in tests/data/fixtures/ids.txt, which keeps it from being
  // renamed.
  Phrase(const char* words) : text(None), word(words) {}
  int text;
  std::string word;
};

const std::string& WordsIn(int64_t language, const LocalizationServerRecord& row);
std::string Text(const Phrase& phrase);  // for the player whose call is being answered

// Whether the screens that ask for the name of a player, a guild or a team would take this one.
bool IsName(const std::string& name);
// Refuses a line of an announcement or a board that no screen would send.
const std::string& CheckedLine(const std::string& line);

std::string ProposeName(World& world);  // for a player

}  // namespace localserver
