#include "core/json.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"

namespace core {

using engine::Trim;

namespace {

constexpr std::string_view EscapedQuote = "\\u0022";

std::string Replaced(std::string_view text, std::string_view what, std::string_view by) {
  std::string result;
  for (std::size_t at; (at = text.find(what)) != text.npos; text.remove_prefix(at + what.size())) {
    result.append(text.substr(0, at)).append(by);
  }
  return result.append(text);
}

std::string Quoted(std::string_view text) { return '"' + Replaced(text, "\"", EscapedQuote) + '"'; }
std::string Unescaped(std::string_view text) { return Replaced(text, EscapedQuote, "\""); }

bool IsWord(std::string_view text, std::string_view word) {
  return std::ranges::equal(text, word, [](char a, char b) { return (a | 0x20) == b; });
}

JSONObject ParseScalar(std::string_view text) {
  if (text.starts_with('"')) return Unescaped(text.substr(1, std::max<std::size_t>(text.size(), 2) - 2));
  if (IsWord(text, "true")) return true;
  if (IsWord(text, "false")) return false;
  if (std::optional<double> number = engine::ParseNumber<double>(text)) return *number;
  return {};
}

// Reads a container in one pass. An item ends at the next "," or closing bracket of its own level, whatever stands in
// it; brackets need not match in kind. Every function ends on the closing character, or at the end of the text.
class Reader {
 public:
  explicit Reader(std::string_view text) : mText(text) {}

  JSONObject ReadContainer(int depth) {
    JSONObject node(mText[mAt] == '{' ? JSONObject::Type::Object : JSONObject::Type::Array);
    bool isObject = node.type == JSONObject::Type::Object;
    do {
      ++mAt;
      Item item = ReadItem(isObject, depth);
      if (mAt >= mText.size()) break;
      if (!(isObject ? item.hasName : item.hasValue)) continue;
      if (isObject) node.keys.push_back(std::move(item.name));
      node.list.push_back(std::move(item.value));
    } while (mText[mAt] == ',');
    return node;
  }

 private:
  struct Item {
    std::string name;
    JSONObject value;
    bool hasName = false, hasValue = false;
  };

  Item ReadItem(bool isMember, int depth) {
    Item item;
    std::string_view quoted;
    std::size_t start = NextText(mAt);
    for (; mAt < mText.size(); ++mAt) {
      char c = mText[mAt];
      if (c == ',' || c == ']' || c == '}') break;
      if (c == '"') {
        std::size_t quote = mAt;
        SkipQuoted();
        quoted = mText.substr(quote + 1, mAt - quote - 1);
      } else if (c == ':' && isMember && !item.hasName) {
        item.name = Unescaped(quoted);
        item.hasName = true;
        start = NextText(mAt + 1);
      } else if (c == '[' || c == '{') {
        if (mAt == start && depth < JSONObject::MaxDepth) {
          item.value = ReadContainer(depth + 1);
        } else {
          SkipContainer();
        }
      }
    }
    if (item.value.Count() < 0) item.value = ParseScalar(Trim(mText.substr(start, mAt - start)));
    item.hasValue = mAt > start;
    return item;
  }

  std::size_t NextText(std::size_t from) const {
    return std::min(mText.find_first_not_of(engine::WhiteSpace, from), mText.size());
  }
  void SkipQuoted() { mAt = std::min(mText.find('"', mAt + 1), mText.size()); }
  void SkipContainer() {
    for (int level = 0; mAt < mText.size(); ++mAt) {
      char c = mText[mAt];
      if (c == '"') SkipQuoted();
      level += (c == '[' || c == '{') - (c == ']' || c == '}');
      if (level == 0) return;
    }
  }

  std::string_view mText;
  std::size_t mAt = 0;
};

void Write(const JSONObject& node, int depth, bool pretty, std::string& out) {
  if (depth > JSONObject::MaxDepth) return;
  switch (node.type) {
    case JSONObject::Type::Null:
      out += "null";
      return;
    case JSONObject::Type::Bool:
      out += node.b ? "true" : "false";
      return;
    case JSONObject::Type::String:
      out += Quoted(node.str);
      return;
    case JSONObject::Type::Number:
      fmt::format_to(std::back_inserter(out), "{:.15G}", node.n);
      return;
    case JSONObject::Type::Object:
    case JSONObject::Type::Array:
      break;
  }
  bool isObject = node.type == JSONObject::Type::Object;
  auto newLine = [&](int tabs) {
    if (pretty && !node.list.empty()) out.append("\n").append(tabs, '\t');
  };
  out += isObject ? '{' : '[';
  for (std::size_t i = 0; i < node.list.size(); ++i) {
    if (i > 0) out += ',';
    newLine(depth + 1);
    if (isObject) out += Quoted(node.keys[i]) + ':';
    Write(node.list[i], depth + 1, pretty, out);
  }
  newLine(depth);
  out += isObject ? '}' : ']';
}

}  // namespace

JSONObject JSONObject::Parse(std::string_view text) {
  text = Trim(text);
  return text.starts_with('{') || text.starts_with('[') ? Reader(text).ReadContainer(0) : ParseScalar(text);
}

void JSONObject::Add(std::string_view name, JSONObject value) {
  if (type == Type::Array) {
    for (std::size_t place = 0; place < list.size(); ++place) keys.push_back(std::to_string(place));
  } else if (type != Type::Object) {
    list.clear();
  }
  type = Type::Object;
  keys.emplace_back(name);
  list.push_back(std::move(value));
}

void JSONObject::Add(JSONObject value) {
  type = Type::Array;
  keys.clear();
  list.push_back(std::move(value));
}

const JSONObject* JSONObject::GetField(std::string_view name) const {
  auto key = std::ranges::find(keys, name);
  return key == keys.end() ? nullptr : &list[key - keys.begin()];
}

const JSONObject& JSONObject::operator[](std::string_view name) const {
  if (const JSONObject* field = GetField(name)) return *field;
  throw std::runtime_error(fmt::format("The JSON has no \"{}\"", name));
}

const JSONObject& JSONObject::operator[](int index) const {
  if (index >= 0 && index < Count()) return list[index];
  throw std::runtime_error(fmt::format("The JSON has no element {}", index));
}

int JSONObject::Count() const {
  return type == Type::Object || type == Type::Array ? static_cast<int>(list.size()) : -1;
}

std::int32_t JSONObject::i() const {
  double whole = std::nearbyint(n);
  if (whole >= INT32_MIN && whole <= INT32_MAX) return static_cast<std::int32_t>(whole);
  throw std::runtime_error(fmt::format("{} in the JSON is no 32-bit number", n));
}

std::string JSONObject::ToString(bool pretty) const {
  std::string text;
  Write(*this, 0, pretty, text);
  return text;
}

void JsonHelper::Save(const JSONObject& tree, const std::filesystem::path& path) {
  if (path.empty()) throw std::runtime_error("null path argument");
  if (!engine::Files::WriteWhole(path, tree.ToString(true))) throw std::runtime_error("Can not write " + path.string());
  engine::Log::Info("Save: {}", path.string());
}

JSONObject JsonHelper::Load(const std::filesystem::path& path) {
  if (path.empty()) throw std::runtime_error("null path argument");
  std::optional<std::string> text = engine::Files::Read(path);
  if (!text) throw std::runtime_error("Can not read " + path.string());
  std::string_view tree = *text;
  if (tree.starts_with("\xEF\xBB\xBF")) tree.remove_prefix(3);
  return JSONObject::Parse(tree);
}

}  // namespace core
