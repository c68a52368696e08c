/*
 * Fixes how JSON trees are built, read and written, and how fixed-point numbers and files pass
 * through them. The reader keeps what it can of a malformed text instead of rejecting it, while
 * lookups and conversions throw on a missing field, a bad index or an integer out of range.
 * Numbers are written with at most 15 significant digits, too few for a 64-bit raw value, which
 * therefore travels as two 32-bit halves.
 */
#include <gmock/gmock.h>

#include "core/json_fixed.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace core {
namespace {

using testing::ElementsAre;

TEST(Json, BuildsAndWritesTrees) {
  JSONObject tree;
  tree.Add("a", 1);
  tree.Add("b", 0.5f);
  tree.Add("c", true);
  tree.Add("d", "x");
  tree.Add("e", JSONObject(JSONObject::Type::Array));
  tree.Add("f", JSONObject::Parse("[null,{}]"));
  EXPECT_EQ(tree.ToString(), R"({"a":1,"b":0.5,"c":true,"d":"x","e":[],"f":[null,{}]})");
  EXPECT_EQ(tree.ToString(true),
            "{\n\t\"a\":1,\n\t\"b\":0.5,\n\t\"c\":true,\n\t\"d\":\"x\",\n\t\"e\":[],\n\t\"f\":[\n\t\t"
            "null,\n\t\t{}\n\t]\n}");

  JSONObject list;
  // A single argument is a value, even if it is a string, and makes the new tree an array. When a
  // key follows, the elements already there take their indexes as keys.
  list.Add(7);
  list.Add("eight");
  list.Add("name", 9);  // turns the array into an object
  EXPECT_EQ(list.ToString(), R"({"0":7,"1":"eight","name":9})");
}

// Each case is a text, and what is written after reading it.
TEST(Json, ReadsWhatever) {
  // Repeated keys are both kept, empty elements vanish, and true, false and null are known in any
  // case. Other bare words, and numbers that don't parse or don't fit, become null. A child still
  // open when the text ends is dropped, but the outermost array or object stays with what it has
  // so far. Either closing bracket ends either kind, and a backslash in a string is an ordinary
  // character.
  const std::pair<const char*, const char*> cases[] = {
      {" \t{ \"a\" : [ 1 , 2 ] , \"b\" : { } }\n", R"({"a":[1,2],"b":{}})"},
      {R"({"a":1,"a":2})", R"({"a":1,"a":2})"},
      {"[1,,2,]", "[1,2]"},
      {"[TRUE,False,NULL,abc,inf,nan,0x10,+-1,1e999]", "[true,false,null,null,null,null,null,null,null]"},
      {"[-3,+2.50,.5,1e15,0.00009,123456789012345678]", "[-3,2.5,0.5,1E+15,9E-05,1.23456789012346E+17]"},
      {R"(["a,]}:b","C:\new"])", R"(["a,]}:b","C:\new"])"},
      {R"({old "name" : 1, 5, "empty":})", R"({"name":1,"empty":null})"},
      {"[[1][2], 5[6], {\"a\":1} x]", "[[1],null,{\"a\":1}]"},
      {"[1,2}, 3", "[1,2]"},
      {"{\"a\":1,\"b\":{\"c\":2", "{\"a\":1}"},
      {"[1,\"open", "[1]"},
      {"", "null"},
      {"\"", "\"\""},
      {"]", "null"},
      {"[", "[]"},
  };
  for (auto [text, written] : cases) EXPECT_EQ(JSONObject::Parse(text).ToString(), written) << text;
}

TEST(Json, QuotationMarksSurvive) {
  JSONObject account;
  account.Add("the \"best\"", R"(Anna "\n" Bell, C:\u0041)");
  std::string text = account.ToString();
  EXPECT_EQ(text, R"({"the \u0022best\u0022":"Anna \u0022\n\u0022 Bell, C:\u0041"})");
  EXPECT_EQ(JSONObject::Parse(text)["the \"best\""].str, account.list[0].str);
}

TEST(Json, AnswersOrThrows) {
  JSONObject tree = JSONObject::Parse(R"({"x":2.5,"y":-2.5,"z":3.5,"big":4e9,"list":[1,2,3],"x":0,"third":0.3})");
  // Of two fields with one name the first answers, so "x" is 2.5 and not 0. Halves round to the
  // even neighbor: 2.5 to 2, 3.5 to 4.
  EXPECT_EQ(tree["x"].i(), 2);
  EXPECT_EQ(tree["y"].i(), -2);
  EXPECT_EQ(tree["z"].i(), 4);
  EXPECT_EQ(tree["third"].f(), 0.3f);
  EXPECT_EQ(tree["list"][2].i(), 3);
  EXPECT_EQ(tree["list"].Count(), 3);
  EXPECT_EQ(tree["x"].Count(), -1);
  EXPECT_FALSE(tree.HasField("X"));
  EXPECT_FALSE(tree["list"].HasField("0"));
  EXPECT_THROW(tree["big"].i(), std::runtime_error);
  EXPECT_THROW(tree["missing"], std::runtime_error);
  EXPECT_THROW(tree["list"][3], std::runtime_error);
  EXPECT_THROW(tree["list"][-1], std::runtime_error);
}

TEST(Json, DepthIsBounded) {
  std::string deep(100'000, '[');
  EXPECT_EQ(JSONObject::Parse(deep).ToString(), "[]");
  deep += std::string(100'000, ']');
  // The outermost array and 1000 levels below it are kept; what lies deeper is dropped without an
  // error.
  EXPECT_EQ(JSONObject::Parse(deep).ToString(), std::string(1001, '[') + std::string(1001, ']'));
}

TEST(Json, BattleNumbersKeepAllTheirBits) {
  // 65535 has the raw value 0xFFFF0000. Its low half is written as a signed 32-bit number, hence
  // -65536 with a high half of 0.
  EXPECT_EQ(ToJson(FInt(65535)).ToString(), R"({"h":0,"l":-65536})");
  EXPECT_EQ(ToJson(FVector2(40000, -1.5_fi)).ToString(), R"({"xh":0,"xl":-1673527296,"yh":-1,"yl":-98304})");
  for (FInt value : {FInt(65535), FInt::Max, -0.1_fi, FInt::FromRaw(INT64_MIN)}) {
    EXPECT_EQ(FromJson<FInt>(JSONObject::Parse(ToJson(value).ToString())), value);
    EXPECT_EQ(FromJson<FVector2>(ToJson(FVector2(value, -value))), FVector2(value, -value));
  }
  EXPECT_THROW(FromJson<FInt>(JSONObject::Parse(R"({"h":0})")), std::runtime_error);
  // The low half must fit a signed 32-bit integer, so 4294967295 is refused although -1 has the
  // same bits.
  EXPECT_THROW(FromJson<FInt>(JSONObject::Parse(R"({"h":0,"l":4294967295})")), std::runtime_error);
}

TEST(Json, TreesInFiles) {
  engine::LogCapture log(engine::LogLevel::Info);
  // The process id keeps test runs that share a temporary folder from using the same file.
  std::filesystem::path file = std::filesystem::path(testing::TempDir()) / fmt::format("tree_{}.json", getpid());
  JSONObject tree = JSONObject::Parse("{\"a\":[1]}");
  JsonHelper::Save(tree, file);
  EXPECT_TRUE(log.Contains("Save: " + file.string()));
  EXPECT_EQ(engine::Files::Read(file), tree.ToString(true));
  // A UTF-8 byte order mark before the text is skipped on loading.
  engine::Files::WriteWhole(file, "\xEF\xBB\xBF[2]");
  EXPECT_EQ(JsonHelper::Load(file).ToString(), "[2]");
  engine::Files::Remove(file);
  EXPECT_THROW(JsonHelper::Load(file), std::runtime_error);
  EXPECT_THROW(JsonHelper::Load(""), std::runtime_error);
  EXPECT_THROW(JsonHelper::Save(tree, "/proc/nowhere/tree.json"), std::runtime_error);
}

}  // namespace
}  // namespace core
