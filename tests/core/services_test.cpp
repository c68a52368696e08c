// The small services: forbidden words, the console's history.
#include "core/forbid_words.h"
#include "core/log.h"
#include "engine/base/clock.h"
#include "engine/scene/engine.h"
#include "tests/core/data_folder.h"

namespace core {

namespace {

using testing::ElementsAre;

using Services = DataFolder;

class ForbiddenWords : public DataFolder {
 protected:
  // Resources are looked up in the test's own folder, where Write puts the word lists.
  ForbiddenWords() { engine::Resources::Roots() = {mFolder}; }
  void Write(std::string_view list, std::string_view words) const {
    engine::Files::WriteWhole(mFolder / fmt::format("ForbidWords/{}_TWD.txt", list), words);
  }
};

TEST_F(ForbiddenWords, AreFoundByLength) {
  Write("Register", "ab,abcdef,c,城😀, cd,fives");
  ForbidWordsManager::Init();
  // Shorter words are tried first: "abc" holds both "ab" and "c", and "c" is the answer. Upper and
  // lower case differ, and a word must occur in full.
  const std::pair<const char*, const char*> cases[] = {
      {"ab", "ab"},       {"xaby", "ab"},       {"AB", nullptr},     {"acb", "c"},    {"abc", "c"},
      {"", nullptr},      {"城😀", "城😀"},     {"x城😀", "城😀"},   {"城", nullptr}, {"fiv", nullptr},
      {"fives", "fives"}, {"xfivesx", "fives"}, {"xyzzyx", nullptr},
  };
  for (auto [text, word] : cases) {
    EXPECT_EQ(ForbidWordsManager::CheckWord(text), word ? std::optional<std::string>(word) : std::nullopt) << text;
    EXPECT_EQ(ForbidWordsManager::CheckChatWord(text), ForbidWordsManager::CheckWord(text));  // no list of its own
  }

  // The trailing comma adds an empty word, which matches an empty text but not every text.
  Write("Register", "abcdef,");
  Write("Chat", "chat");
  ForbidWordsManager::Init();
  EXPECT_EQ(ForbidWordsManager::CheckWord("abcdef"), "abcdef");
  // A word of six letters is found only as the whole text, while "fives" with five was found
  // inside another above. The result also shows that Init dropped the old list, in which "c" would
  // have matched.
  EXPECT_EQ(ForbidWordsManager::CheckWord("xabcdefx"), std::nullopt);
  EXPECT_EQ(ForbidWordsManager::CheckWord(""), "");
  EXPECT_EQ(ForbidWordsManager::CheckWord("chat"), std::nullopt);
  EXPECT_EQ(ForbidWordsManager::CheckChatWord("chatter"), "chat");

  std::filesystem::remove_all(mFolder);
  EXPECT_THROW(ForbidWordsManager::Init(), std::runtime_error);
  // A failed Init leaves no words behind, not even those loaded before.
  EXPECT_EQ(ForbidWordsManager::CheckWord("abcdef"), std::nullopt);
}

TEST_F(Services, TheHistoryKeepsTheLastHundredLines) {
  const engine::LogCapture log;
  // With the clock stopped at the Unix epoch and a zone one hour ahead, the time stamp has a known
  // value.
  engine::Time::deviceTicks = [] { return engine::Time::UnixEpochTicks; };
  engine::Time::deviceZone = [](std::int64_t) { return 3600; };
  Log::Output(Log::Level::Debug, "too quiet");
  // The doubled braces put a literal {0} into the message, which must not be formatted a second
  // time.
  for (int i = 0; i <= 100; ++i) Log::Output(Log::Level::Warn, fmt::format("{{0}} {}", i));
  EXPECT_EQ(Log::historyMessages.size(), 100u);
  EXPECT_EQ(Log::historyMessages.front(), "[1970-01-01 01:00:00]{0} 1");
  EXPECT_EQ(log.entries.size(), 101u);
  EXPECT_EQ(log.entries.front().level, engine::LogLevel::Warning);
  // The hooks are global, so later tests would otherwise see the stopped clock.
  engine::Time::deviceTicks = nullptr;
  engine::Time::deviceZone = nullptr;
}

}  // namespace
}  // namespace core
