/*
 * Runs the schema generator in Python on small schemas and compares what it says with the expected
 * text. Verdicts() writes each schema to a numbered file, has one script judge them in order, and
 * returns all its output, so one run of Python covers every case.
 */
#include <gmock/gmock.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace {

// What the generator says to each schema: "fine", or the text that it ends the build with.
std::string Verdicts(const std::vector<std::string_view>& schemas) {
  const std::filesystem::path folder = testing::TempDir() + "protogen";
  // The script judges every schema in the folder, so those of an earlier run must go.
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  // Two digits keep the sorted order of the names the same as the order of the cases.
  for (std::size_t i = 0; i < schemas.size(); ++i) std::ofstream(folder / fmt::format("{:02}.sproto", i)) << schemas[i];
  // Catching SystemExit lets the script go on to the next schema after a mistake.
  std::ofstream(folder / "verdicts.py") << R"(
import pathlib, protogen
for path in sorted(pathlib.Path().glob("*.sproto")):
    try:
        protogen.Schema(path, {}, {})
        print("fine")
    except SystemExit as end:
        print(end)
)";
  // Errors of Python itself join the output, so they show up in the comparison.
  const std::string command = fmt::format("cd '{}' && PYTHONDONTWRITEBYTECODE=1 PYTHONPATH='{}' '{}' verdicts.py 2>&1",
                                          folder.string(), PROTOGEN, PYTHON);
  FILE* run = popen(command.c_str(), "r");
  std::string said;
  // An int, because EOF has to differ from every byte.
  for (int letter; (letter = std::fgetc(run)) != EOF;) said.push_back(static_cast<char>(letter));
  pclose(run);
  return said;
}

TEST(Protogen, NamesFileLineAndMistake) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {".A {\n  a 0 : integer # fine\n}\n\n.B {\n  list 1 : *A\n}\n", "fine"},
      {".A {\n  a = integer\n}\n", "2: can't read 'a = integer'"},
      {"a 0 : integer\n", "1: 'a 0 : integer' is out of place"},
      {".A {\n  a 0 : integer\n", "2: 'A' is not closed"},
      {".A {\n}\n.A {\n}\n", "3: 'A' is there already"},
      {".A {\n  a 1 : integer\n  b 1 : integer\n}\n", "3: tag 1 of 'b' does not follow 1"},
      {".A {\n  a 0 : integer\n  a 1 : integer\n}\n", "3: 'a' or its 'HasA' is in 'A' already"},
      {".A {\n  team 0 : integer\n  Team 1 : integer\n}\n", "3: 'Team' or its 'HasTeam' is in 'A' already"},
      {".A {\n  b 0 : B\n}\n.B {\n}\n", "2: 'B' of 'b' is no type declared above"},
      {".A {\n  a 0 : *A\n}\n", "2: 'A' of 'a' is no type declared above"},
      {".A {\n  name 0 : string\n}\n.B {\n  list 0 : *A(id)\n}\n", "5: 'list' needs an integer 'id' in 'A' as its key"},
      {"Go 1 {\n  request {}\n}\n", "3: call 'Go' has no response"},
      {"Go 1 {\n  request {}\n  response {}\n}\n", "3: 'Go.response' does not start with 'error 0 : Error'"},
  };
  std::vector<std::string_view> schemas;
  std::string expected;
  for (const auto& [schema, verdict] : cases) {
    // The size before push_back() is the number of this schema's file: the second case expects
    // "01.sproto:2: can't read 'a = integer'".
    expected += verdict == "fine" ? "fine\n" : fmt::format("{:02}.sproto:{}\n", schemas.size(), verdict);
    schemas.push_back(schema);
  }
  EXPECT_EQ(Verdicts(schemas), expected);
}

}  // namespace
