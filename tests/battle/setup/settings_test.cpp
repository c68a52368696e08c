/*
 * Reads JSON texts into a group of settings and checks the values, the defaults and the errors.
 * The settings are static, so a value stays from one Read to the next, even across tests.
 */
#include "battle/setup/files/settings.h"

#include "tests/battle/setup/errors.h"

namespace battle {
namespace {

struct Sample {
  // The group stands first because static members are set up in the order in which they are
  // declared.
  static inline Settings All{"sample"};
  static inline int SETTING(Count, 15, {1, 20});
  static inline FInt SETTING(Force, 3.5_fi, {0, 10});
  static inline bool SETTING(IsOn, false);
  static inline engine::Colour SETTING(Ink, {1, 0, 0});
};

TEST(Settings, WhatTheFileLeavesOutHasItsDefault) {
  EXPECT_EQ(Sample::Count, 15) << "before any file";
  Sample::All.Read({"sample", R"({"Count": 7, "Force": 2, "IsOn": true, "Ink": "#0000FF"})"});
  EXPECT_EQ(Sample::Count, 7);
  EXPECT_EQ(Sample::Force, 2);
  EXPECT_TRUE(Sample::IsOn);
  EXPECT_EQ(Sample::Ink, (engine::Colour{0, 0, 1}));
  // Without an argument, Read looks for a resource of its own. As none exists, the last values
  // stay instead of falling back to the defaults.
  Sample::All.Read();
  EXPECT_EQ(Sample::Count, 7) << "there is no such resource";
  // A text that is read puts back what it doesn't name: Count goes from 7 to 15.
  Sample::All.Read({"sample", R"({"IsOn": true})"});
  EXPECT_EQ(Sample::Count, 15);
  EXPECT_EQ(Sample::Force, 3.5_fi);
  EXPECT_EQ(Sample::Ink, (engine::Colour{1, 0, 0}));
}

TEST(Settings, AFaultNamesFileAndKey) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"Cuont": 5})", "sample: Cuont: there is no such setting"},
      {R"({"Count": 21})", "sample: Count: 21 is not from 1 to 20"},
      {R"({"Force": -1})", "sample: Force: "},
      {R"({"IsOn": 1})", "sample: IsOn: must be true or false"},
      {R"({"Ink": "red"})", "sample: Ink: must be a colour"},
  };
  for (const auto& [text, error] : cases)
    EXPECT_THAT(ErrorOf([&] { Sample::All.Read({"sample", text}); }), testing::StartsWith(error)) << text;
}

}  // namespace
}  // namespace battle
