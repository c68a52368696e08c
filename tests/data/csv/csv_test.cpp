#include <gmock/gmock.h>

#include "data/csv/csv_spreadsheet.h"
#include "data/csv/parse.h"
#include "engine/base/log.h"

namespace data {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

template <class F>
std::string ErrorOf(F&& f) {
  try {
    f();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "no error";
}

// Rows end in "/", cells are joined by "|".
std::string Grid(std::string_view text) {
  CsvReader reader;
  reader.ReadFromString(text);
  std::string grid;
  for (int row = 0; row < reader.Height(); ++row) grid += fmt::format("{}/", fmt::join(reader.ReadLine(row), "|"));
  return grid;
}

TEST(CsvReader, SplitsTextIntoCells) {
  for (auto [text, grid] : std::initializer_list<std::pair<const char*, const char*>>{
           {"a,b\r\nc,d", "a|b/c|d/"},
           {"a,b\nc,d\n", "a|b/c|d/"},
           {"a,b\rc,d\r", "a|b/c|d/"},
           {"a,b\n\n", "a|b//"},
           {"a,b\nc", "a|b/"},  // the last line has no delimiter and no line end
           {"\"x,y\",z\n", "x,y|z/"},
           {"\"say\"\"hi\"\"\",z\n", "say\"hi\"|z/"},
           {"\"line1\nline2\",z\n", "line1\nline2|z/"},
           {"\"\",z\n", "|z/"},
           {"ab\"c,d\",f\n", "abc,d|f/"},  // quotes open anywhere
           {"a,\"b\"\n", "a|b/"},
           {"a,\"bc", "a|bc/"},
           {"a,b,c\nd\n", "a|b|c/d/"},
           {" a , b \n", " a | b /"},
           {"\xEF\xBB\xBF"
            "a,b\n",
            "a|b/"},  // a byte-order mark
           {"", ""},
       }) {
    EXPECT_EQ(Grid(text), grid) << text;
  }
}

TEST(CsvReader, RefusesLoneQuotesAndPlacesOutsideTheGrid) {
  CsvReader reader;
  EXPECT_EQ(reader.Height(), -1);
  for (const char* text : {"\"abc\"d,e\n", "a,\"b\""}) {
    EXPECT_EQ(ErrorOf([&] { reader.ReadFromString(text); }), "quote character is not double in quote filed") << text;
  }
  reader.ReadFromString("a,b\n");
  EXPECT_EQ(ErrorOf([&] { reader.ReadLine(1); }), "line number is invailed");
  EXPECT_THROW(reader.ReadCell(0, 2), CsvError);
  EXPECT_THROW(reader.ReadCell(0, -1), CsvError);
}

TEST(CsvSpreadSheet, GroupsRowsIntoRecords) {
  CsvSpreadSheet sheet(
      "#Note:string,_ID,_VALUE:int,Name:string,Cost:int[]\n"
      "x,ITEM_GOLD,5,Gold,1\n"
      ",,,,2\n"
      ",,,,\n"
      ",#ITEM_2,7,,,,more cells than columns\n");
  EXPECT_EQ(sheet.Kind(), CsvSpreadSheet::EKind::DicRecord);
  ASSERT_EQ(sheet.Header().size(), 4u);
  EXPECT_EQ(sheet.GetHeaderRecord("Cost").Index, 4);
  ASSERT_EQ(sheet.Records().size(), 2u);
  const auto& gold = sheet.GetRecord("ITEM_GOLD");
  EXPECT_EQ(gold.KeyValue, 5);
  EXPECT_EQ(gold.Height, 3);
  EXPECT_THAT(gold.HeaderContentLength, ElementsAre(1, 1, 1, 1, 2));
  EXPECT_EQ(sheet.GetRecord(1).StartRow, 4);
  EXPECT_THROW(sheet.GetRecord(2), CsvError);
  EXPECT_THROW(sheet.GetRecord("ITEM_LEAD"), CsvError);
  EXPECT_THROW(sheet.GetHeaderRecord("name"), CsvError);

  CsvSpreadSheet list("_INDEX,Value:int\n0,5\n,\n1,6\n");
  EXPECT_EQ(list.Kind(), CsvSpreadSheet::EKind::ListRecord);
  EXPECT_EQ(list.GetRecord(1).KeyName, "1");
}

TEST(CsvSpreadSheet, RefusesBadSheets) {
  for (auto [text, message] : std::initializer_list<std::pair<const char*, const char*>>{
           {"", "line number is invailed"},
           {"_INDEX,A:int\n", "line number is invailed"},
           {"_INDEX,1abc:int\n", "column: 2 row: 1 in file Foo contains error 1abc is not a valid column name."},
           {"_INDEX,A:Int\n", "Can not recognize name of type Int"},
           {"_INDEX,A: int\n", "Can not recognize name of type  int"},
           {"_INDEX,A:float{}\n", "Can not recognize name of type float{}"},
           {"_INDEX,A:b:c\n", "Header name A:b:c is not a valid name"},
           {"_INDEX,#Note\n", "Header name #Note is not a valid name"},
           {"#N:int,_INDEX,Cost:int,Cost:string\n",
            "column: 3 row: 1 in file Foo contains error Duplicated column name Cost:int"},
           {"_ID,_VALUE,_INDEX\n", "Foo contains error Confuse csv format"},
           {"_ID,A:int\n", "Header is not valid"},
           {"_ID,_INDEX\n", "Header is not valid"},
           {"A:int\n", "Header is not valid"},
           {"_INDEX:string,A:int\n", "List csv field _INDEX must with int type."},
           {"_ID:string,_VALUE:int\n", "Header named _ID type does not match type int at file Foo"},
           {"_ID,_VALUE\nA,\n", "the first row of body does not contains any key value at file: Foo"},
           {"_INDEX,A:int\n0,1\n1,1\n3,1\n", "Value in _INDEX column is not sequential"},
           {"_INDEX,A:int\n1,1\n", "Value in _INDEX column is not sequential"},
           {"_ID,_VALUE\n1A,1\n", "Key Name value 1A is not valid name at file Foo"},
           {"_ID,_VALUE\nA,0\n", "Key ID value 0 is not valid name at file Foo"},
           {"_ID,_VALUE\nA,1\nB,2\nA,3\n", "Contains same name A in _ID column in the file Foo"},
           {"_ID,_VALUE\nA,1\nB,1\n", "Contains same value 1 in _VALUE column in the file Foo"},
           {"_ID,_VALUE\nA,1\nB,x\n", "\"x\" is not a whole number of 32 bits at file Foo"},
           {"_INDEX,A:int[],#N:int\n0,1,\n,,\n,2,\n", "Contains empty cell at row 3, column 1 in the file: Foo"},
           {"_INDEX,A:int\n0\n", "row 2 has no cell 2"},
       }) {
    EXPECT_THAT(ErrorOf([&] { CsvSpreadSheet(text, "Foo"); }), HasSubstr(message)) << text;
  }
}

TEST(CsvSpreadSheet, LeavesOutRecordsWhoseKeyIsNoNumber) {
  engine::LogCapture log;
  CsvSpreadSheet sheet("_ID,_VALUE\nA,1\nB,x\nC,3\n", "Foo");
  EXPECT_EQ(sheet.Records().size(), 2u);
  EXPECT_EQ(sheet.GetRecord("C").Index, 1);
  EXPECT_TRUE(log.Contains("Can not conver x to int at file Foo, at cell 2 1"));
}

TEST(Parse, ReadsNumbersAsCellsWriteThem) {
  EXPECT_EQ(ParseInt(" 7 "), 7);
  EXPECT_EQ(ParseInt("+7"), 7);
  EXPECT_EQ(ParseInt("-2147483648"), -2147483647 - 1);
  EXPECT_EQ(ParseInt(""), 0);
  for (const char* text : {"7.0", "7a", "2147483648", " ", "+-7", "1 2"})
    EXPECT_THROW(ParseInt(text), FormatError) << text;
  EXPECT_EQ(ParseDouble(" -1.5e2 "), -150);
  EXPECT_EQ(ParseFloat("0.1"), 0.1f);
  for (const char* text : {"1,5", "nan", "inf", "x"}) EXPECT_THROW(ParseDouble(text), FormatError) << text;
  EXPECT_TRUE(ParseBool(" TrUe"));
  EXPECT_FALSE(ParseBool(""));
  EXPECT_THROW(ParseBool("1"), FormatError);
}

}  // namespace
}  // namespace data
