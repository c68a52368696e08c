// For tests of the readers: spoil a sound file, and see what they say.
#pragma once
#include <gmock/gmock.h>

#include "battle/setup/files/battle_file.h"
#include "core/json.h"
#include "engine/base/strings.h"

namespace battle {

// The message of the exception that `read` throws; empty if it throws none.
std::string ErrorOf(auto&& read) {
  try {
    read();
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  return "";
}

// The tree as the file "test", with the JSON text `value` at a path such as "waves/0/start_time". An empty `value`
// takes the key away.
inline BattleFile Edited(core::JSONObject tree, std::string_view path, std::string_view value) {
  core::JSONObject* parent = nullptr;
  core::JSONObject* node = &tree;
  for (const std::string_view step : engine::Split(path, "/")) {
    parent = node;
    const std::optional<int> index = engine::ParseNumber<int>(step);
    node = const_cast<core::JSONObject*>(index ? &(*parent)[*index] : &(*parent)[step]);
  }
  if (value.empty()) {
    parent->keys[node - parent->list.data()] = "gone";
  } else {
    *node = core::JSONObject::Parse(value);
  }
  return {"test", tree.ToString()};
}

struct Spoilt {
  std::string_view path, value, error;
};

// Each edit, and each cut through the text, must give its one error.
void ExpectRefused(const core::JSONObject& sound, std::initializer_list<Spoilt> edits, auto&& read) {
  const std::string text = sound.ToString();
  ASSERT_EQ(ErrorOf([&] { read(BattleFile{"test", text}); }), "");
  for (const auto& [path, value, error] : edits) {
    EXPECT_THAT(ErrorOf([&] { read(Edited(sound, path, value)); }), testing::StartsWith(fmt::format("test: {}", error)))
        << path << " = " << value;
  }
  for (std::size_t length = 0; length < text.size(); length += 1 + text.size() / 200)
    EXPECT_THAT(ErrorOf([&] { read(BattleFile{"test", text.substr(0, length)}); }), testing::StartsWith("test: "));
}

}  // namespace battle
