// What holds for every template. It stands in the uppermost room, which knows the components of all.
#include <nlohmann/json.hpp>
#include <regex>
#include <sstream>

#include "data/tables/Sfx.h"
#include "engine/base/resources.h"
#include "engine/scene/templates.h"
#include "tests/ui/fixture.h"

namespace tools {
namespace {

using engine::Templates;
using EveryTemplate = ui::UiTest;

// Cuts the listed path behind its first slash, as Templates takes names relative to the folder:
// "Prefab/UI/Shop" would give "UI/Shop".
std::vector<std::string> TemplatePaths() {
  std::vector<std::string> paths;
  for (const std::string& path : engine::Resources::List("Prefab", engine::Resources::Kind::Text))
    paths.push_back(path.substr(path.find('/') + 1));
  std::erase(paths, Templates::Styles);
  return paths;
}

TEST_F(EveryTemplate, Loads) {
  // Guards against an empty listing, with which the loops over the paths would pass without
  // checking a thing.
  ASSERT_GT(TemplatePaths().size(), 80u);
  for (const std::string& path : TemplatePaths()) EXPECT_THAT(Templates::Check(path), testing::IsEmpty());
}

TEST_F(EveryTemplate, NamesSoundsThatExist) {
  const std::regex sound("\"(?:sound|clickSound)\": *\"(\\w*)\"");
  for (const std::string& path : TemplatePaths()) {
    const std::string text = Templates::read(path).value();
    // The iterator points into text and sound, so both have to outlive the loop. A default-made
    // iterator marks the end.
    for (std::sregex_iterator found(text.begin(), text.end(), sound), end; found != end; ++found) {
      const std::string name = (*found)[1];
      EXPECT_TRUE(name == "none" || data::SfxCsvData::IdRecordValue.contains(name)) << path << ": " << name;
    }
  }
}

TEST_F(EveryTemplate, NamesPicturesThatExist) {
  const std::regex picture("\"path\": *\"([^\"]*)\"");
  for (const std::string& path : TemplatePaths()) {
    const std::string text = Templates::read(path).value();
    for (std::sregex_iterator found(text.begin(), text.end(), picture), end; found != end; ++found)
      EXPECT_TRUE(engine::Resources::Find((*found)[1].str(), engine::Resources::Kind::Picture))
          << path << ": " << (*found)[1];
  }
}

// True if a label in the template, or in a "set" of it, names a colour.
bool HasColouredLabel(const nlohmann::json& json, bool isLabel = false) {
  if (!json.is_structured()) return false;
  // An object counts as a label by its own type or by its key in the parent, so {"set": {"Label":
  // {"color": "#fff"}}} is found too.
  isLabel |= json.contains("type") && json["type"] == "Label";
  for (const auto& [key, value] : json.items()) {
    // The text of a label is exempt, since shown words may begin with '#'.
    if (isLabel && key != "text" && value.is_string() && value.get<std::string>().starts_with('#')) return true;
    if (HasColouredLabel(value, key == "Label")) return true;
  }
  return false;
}

TEST_F(EveryTemplate, HasShortLinesAndStyledLabels) {
  // Skips the continuation bytes of UTF-8 (10xxxxxx), so that "é" counts as one character and not
  // as two bytes.
  const auto startsCharacter = [](char byte) { return (byte & 0xC0) != 0x80; };
  for (const std::string& path : TemplatePaths()) {
    const std::string text = Templates::read(path).value();
    // A template without a .json file in the first root gets an empty stream below, so its line
    // lengths are not judged.
    const bool byHand = std::filesystem::exists(engine::Resources::Roots().front() / "Prefab" / (path + ".json"));
    std::istringstream lines(byHand ? text : "");
    for (std::string line; std::getline(lines, line);)
      EXPECT_LE(std::ranges::count_if(line, startsCharacter), 120) << path << ": run scripts/wrap-templates\n" << line;
    // The last two arguments let parse throw on bad JSON and skip comments in it.
    if (path.starts_with("View/") || path.starts_with("UI/") || path.starts_with("Parts/"))
      EXPECT_FALSE(HasColouredLabel(nlohmann::json::parse(text, nullptr, true, true)))
          << path << ": a label takes its colours from a style in Styles.json";
  }
}

}  // namespace
}  // namespace tools
