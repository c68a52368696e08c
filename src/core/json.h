#pragma once

#include <concepts>
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace core {

// A node of a JSON tree, with all nodes below it. Battle maps, battle rules, replays and the list of known servers are
// such trees.
//
// Members keep their order and may repeat a name: a look-up finds the first. Every number is a double, so whole numbers
// beyond 2^53 are stored in halves (see json_fixed.h). In texts and names only the quotation mark is escaped, as
// \u0022; everything else, backslashes included, stands in the JSON text as it is.
class JSONObject {
 public:
  enum class Type { Null, String, Number, Object, Array, Bool };
  static constexpr int MaxDepth = 1000;  // what lies deeper is neither read nor written

  Type type = Type::Null;
  std::string str;
  double n = 0;
  bool b = false;
  std::vector<JSONObject> list;   // elements, or the values of members
  std::vector<std::string> keys;  // names of members, parallel to `list`

  JSONObject() = default;
  explicit JSONObject(Type nodeType) : type(nodeType) {}
  JSONObject(std::int32_t number) : type(Type::Number), n(number) {}
  JSONObject(double number) : type(Type::Number), n(number) {}
  JSONObject(std::same_as<bool> auto value) : type(Type::Bool), b(value) {}
  JSONObject(std::string text) : type(Type::String), str(std::move(text)) {}
  JSONObject(const char* text) : JSONObject(std::string(text)) {}

  // Never fails: what is no JSON becomes a Null node, and an item that the text breaks off is left out.
  static JSONObject Parse(std::string_view text);

  // Appends a member or an element. A node of another kind is turned into an object or array first.
  void Add(std::string_view name, JSONObject value);
  void Add(JSONObject value);

  const JSONObject* GetField(std::string_view name) const;  // null when there is none
  bool HasField(std::string_view name) const { return GetField(name); }
  // These throw std::runtime_error when there is no such child.
  const JSONObject& operator[](std::string_view name) const;
  const JSONObject& operator[](int index) const;
  int Count() const;  // -1 for a node that can't have children

  std::int32_t i() const;  // the nearest whole number, ties to even; std::runtime_error beyond 32 bits
  float f() const { return static_cast<float>(n); }

  std::string ToString(bool pretty = false) const;  // pretty: a child a line, indented by tabs
};

// Trees in text files. Both throw std::runtime_error when the file can't be used.
struct JsonHelper {
  static void Save(const JSONObject& tree, const std::filesystem::path& path);
  static JSONObject Load(const std::filesystem::path& path);
};

}  // namespace core
