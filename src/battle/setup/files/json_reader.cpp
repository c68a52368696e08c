/*
 * Turns a file's text into a tree and hands out typed, bounded values from it. The text is first
 * scanned for size and balanced brackets, then parsed. Each step into a key or an element yields a
 * new reader that shares the document but has its own node and path, so a failure at any depth can
 * name the file and the place.
 */
#include "battle/setup/files/json_reader.h"

#include <cmath>
#include <stdexcept>

namespace battle {
namespace {

using JsonType = core::JSONObject::Type;

// Enough for the step hashes of an hour's battle. A tree can take fifty times the bytes of its text.
constexpr std::size_t MaxFileBytes = 2 << 20;

// The parser silently accepts a text that breaks off, so a list without its end would pass for a shorter one. This
// function refuses such a text.
core::JSONObject ParseWhole(const BattleFile& file) {
  const std::string_view text = file.Text;
  if (text.size() > MaxFileBytes)
    throw std::runtime_error(fmt::format("{}: {} bytes are too many", file.Name, text.size()));

  // Depth counts the open brackets. A text such as {"waves":[1,2 ends at depth 2, and the error
  // names waves, the last key before the break.
  int depth = 0;
  std::string_view quoted, lastKey;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const char letter = text[at];
    if (letter == '"') {
      // Jumping to the closing quote keeps brackets and colons inside a string from being counted.
      // Without a closing quote the end is the text's length, which also ends the loop.
      const std::size_t end = std::min(text.find('"', at + 1), text.size());
      quoted = text.substr(at + 1, end - at - 1);
      at = end;
    }
    // A string becomes a key only once a colon follows, so string values never replace the last
    // key.
    if (letter == ':') lastKey = quoted;
    if (letter == '{' || letter == '[') ++depth;
    if (letter == '}' || letter == ']') --depth;
  }
  if (depth != 0) {
    throw std::runtime_error(
        fmt::format("{}: {}: {}", file.Name, lastKey.substr(0, 60),
                    depth > 0 ? "the file breaks off after this key" : "too many closing brackets"));
  }
  return core::JSONObject::Parse(text);
}

}  // namespace

JsonReader::JsonReader(const BattleFile& file) : JsonReader(ParseWhole(file), file.Name) {}

// The node points into the shared document, so it relies on mDocument being declared, and thus
// initialised, before mNode.
JsonReader::JsonReader(core::JSONObject tree, std::string name)
    : mDocument(std::make_shared<Document>(Document{std::move(tree), std::move(name)})), mNode(&mDocument->tree) {}

void JsonReader::Fail(std::string_view what) const {
  throw std::runtime_error(fmt::format("{}: {}{}{}", mDocument->name, mPath, mPath.empty() ? "" : ": ", what));
}

void JsonReader::Expect(JsonType type, std::string_view name) const {
  if (mNode->type != type) Fail(fmt::format("must be {}", name));
}

// Copying the reader also copies its share of the document, which keeps the node alive even after
// the parent reader is gone.
JsonReader JsonReader::Child(const core::JSONObject& node, std::string path) const {
  JsonReader child = *this;
  child.mNode = &node;
  child.mPath = std::move(path);
  return child;
}

std::string JsonReader::PathOf(std::string_view key) const {
  return mPath.empty() ? std::string(key) : fmt::format("{}.{}", mPath, key);
}

bool JsonReader::Has(std::string_view key) const {
  Expect(JsonType::Object, "an object");
  return mNode->HasField(key);
}

JsonReader JsonReader::operator[](std::string_view key) const {
  // Failing through a child puts the missing key itself at the end of the path, not just the
  // object that lacks it.
  if (!Has(key)) Child(*mNode, PathOf(key)).Fail("is missing");
  return Child((*mNode)[key], PathOf(key));
}

std::vector<JsonReader> JsonReader::Elements(int maxCount) const {
  Expect(JsonType::Array, "an array");
  // The count is checked before any reader is made, so an oversized list costs no further memory.
  if (mNode->Count() > maxCount) Fail(fmt::format("has more than {} elements", maxCount));
  std::vector<JsonReader> elements;
  for (const core::JSONObject& node : mNode->list)
    elements.push_back(Child(node, fmt::format("{}[{}]", mPath, elements.size())));
  return elements;
}

int JsonReader::Int(Bounds<int> bounds) const {
  Expect(JsonType::Number, "a number");
  const double whole = std::nearbyint(mNode->n);
  // Written as a negated "inside" test so that NaN, which fails every comparison, is refused too.
  // It must precede the cast, which is undefined for a value that int can't hold.
  if (!(whole >= bounds.min && whole <= bounds.max))
    Fail(fmt::format("{} is not from {} to {}", mNode->n, bounds.min, bounds.max));
  return static_cast<int>(whole);
}

int JsonReader::IntOr(std::string_view key, int absent, Bounds<int> bounds) const {
  // The fallback is returned as it is, without a check against the bounds.
  return Has(key) ? (*this)[key].Int(bounds) : absent;
}

std::vector<int> JsonReader::Ints(int maxCount, Bounds<int> bounds) const {
  std::vector<int> numbers;
  for (const JsonReader& element : Elements(maxCount)) numbers.push_back(element.Int(bounds));
  return numbers;
}

float JsonReader::Float(Bounds<float> bounds) const {
  Expect(JsonType::Number, "a number");
  // The check is made on the double, before it is narrowed to float, and refuses NaN as Int()
  // does.
  if (!(mNode->n >= bounds.min && mNode->n <= bounds.max))
    Fail(fmt::format("{} is not from {} to {}", mNode->n, bounds.min, bounds.max));
  return mNode->f();
}

const std::string& JsonReader::Text() const {
  Expect(JsonType::String, "a text");
  return mNode->str;
}

FInt JsonReader::Halves(std::string_view high, std::string_view low, Bounds<FInt> bounds) const {
  // Each half may be any int, as only the joined number has a meaning that can be bounded.
  const int upper = (*this)[high].Int();
  const FInt value = FInt::FromHalves(upper, (*this)[low].Int());
  if (value < bounds.min || value > bounds.max)
    Fail(fmt::format("{} is not from {} to {}", value.ToString(), bounds.min.ToString(), bounds.max.ToString()));
  return value;
}

FInt JsonReader::Fixed(Bounds<FInt> bounds) const { return Halves("h", "l", bounds); }

FVector2 JsonReader::Vector(Bounds<FInt> bounds) const {
  // Braces evaluate from left to right, so a bad x is reported before a bad y.
  return {Halves("xh", "xl", bounds), Halves("yh", "yl", bounds)};
}

core::JSONObject JsonMembers(std::initializer_list<std::pair<std::string_view, core::JSONObject>> members) {
  core::JSONObject json(JsonType::Object);
  for (const auto& [key, value] : members) json.Add(key, value);
  return json;
}

}  // namespace battle
