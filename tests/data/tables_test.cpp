// Generated tables: the test's own ones, with a column of every type, from sheet to accessor and to binary and back.
#include <gmock/gmock.h>

#include "core/asset_bundle.h"
#include "data/csv_manager.h"
#include "data/csv_value_converter.h"
#include "data/tables/Animation.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "test_tables/Everything.h"
#include "test_tables/Steps.h"

namespace data {
namespace {

using core::Decimal;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

// Puts a folder of its own before the fixtures in the list of roots. A sheet that a test writes
// there hides the fixture of the same name, and the destructor puts the old roots back and deletes
// the folder.
class Tables : public testing::Test {
 protected:
  Tables() { engine::Resources::Roots() = {mFolder, FIXTURES "/tables"}; }
  ~Tables() override {
    engine::Resources::Roots() = mRootsBefore;
    std::filesystem::remove_all(mFolder);
  }
  std::string File(std::string_view name) const { return mFolder / name; }
  // ASSERT_TRUE returns from the function it stands in, which must therefore be void. A failed
  // write marks the test as failed but doesn't end it.
  void Write(std::string_view name, std::string_view content) const {
    ASSERT_TRUE(engine::Files::WriteWhole(File(name), content));
  }

 private:
  // The process id keeps test processes that run at the same time out of each other's folders.
  std::filesystem::path mFolder = std::filesystem::temp_directory_path() / fmt::format("tables_test_{}", getpid());
  // Members are initialised before the constructor's body runs, so this still copies the roots as
  // they were before the fixture replaces them.
  std::vector<std::filesystem::path> mRootsBefore = engine::Resources::Roots();
};

using Everything = EverythingCsvData;

// Holds the expected content of both records: 7 has a value in its columns, 3 has empty cells. The
// same checks run after reading the sheet and after reading the binary form, so both ways must
// give equal values.
void ExpectEverything() {
  EXPECT_EQ(Everything::Name(7), "full, with a comma");
  EXPECT_EQ(Everything::_ID(7), 7);
  EXPECT_EQ(Everything::Int(7), -5);
  EXPECT_THAT(Everything::IntsArray(7), ElementsAre(1, 2));
  EXPECT_THAT(Everything::IntLineArray(7), ElementsAre(3, 4, 5));
  EXPECT_THAT(Everything::IntRowsArray(7), ElementsAre(ElementsAre(1, 2), ElementsAre(3)));
  EXPECT_EQ(Everything::Float(7), 0.1f);
  EXPECT_THAT(Everything::FloatsArray(7), ElementsAre(0.5f, 1.5f));
  EXPECT_THAT(Everything::FloatRowsArray(7), ElementsAre(ElementsAre(1, 2), ElementsAre(3)));
  EXPECT_EQ(Everything::Double(7), 0.25);
  EXPECT_THAT(Everything::DoublesArray(7), ElementsAre(1000, 2));
  EXPECT_THAT(Everything::DoubleLineArray(7), ElementsAre(1, 2));
  EXPECT_THAT(Everything::DoubleRowsArray(7), ElementsAre(ElementsAre(3, 4), ElementsAre(5)));
  EXPECT_EQ(Everything::Decimal(7), Decimal::Parse("0.1"));
  // The text keeps the trailing zero, so a decimal carries its number of places and not just its
  // value.
  EXPECT_EQ(Everything::DecimalsFromArray(7, 0).ToString(), "1.50");
  EXPECT_THAT(Everything::DecimalLineArray(7), ElementsAre(Decimal::Parse("0.3"), Decimal::Parse("0.4")));
  EXPECT_THAT(Everything::DecimalRowsArray(7), ElementsAre(ElementsAre(1, Decimal::Parse("2.25")), ElementsAre(3)));
  EXPECT_THAT(Everything::StringsArray(7), ElementsAre("a", "b"));
  EXPECT_THAT(Everything::StringLineArray(7), ElementsAre("x", "y"));
  EXPECT_TRUE(Everything::Bool(7));
  EXPECT_THAT(Everything::BoolsArray(7), ElementsAre(true, false));
  EXPECT_THAT(Everything::BoolLineArray(7), ElementsAre(true, false));
  EXPECT_EQ(Everything::Vector2(7), Vec2(1.5, 2));
  EXPECT_THAT(Everything::Vector2sArray(7), ElementsAre(Vec2(1, 2), Vec2(3, 4)));
  EXPECT_THAT(Everything::Vector2LineArray(7), ElementsAre(Vec2(1, 2), Vec2(3, 4)));
  EXPECT_EQ(Everything::Vector3(7), Vec3(1, 2, 3));
  EXPECT_THAT(Everything::Vector3sArray(7), ElementsAre(Vec3(4, 5, 6), Vec3(7, 8, 9)));
  EXPECT_THAT(Everything::Vector3LineArray(7), ElementsAre(Vec3(1, 2, 3), Vec3(4, 5, 6)));
  EXPECT_EQ(Everything::Id(7), 1);
  EXPECT_THAT(Everything::IdsArray(7), ElementsAre(1, 35));  // the key of a text, then that of a record
  EXPECT_THAT(Everything::IdLineArray(7), ElementsAre(0, 35));
  EXPECT_EQ(Everything::Loc(7), 2);
  EXPECT_THAT(Everything::LocsArray(7), ElementsAre(1, 2));
  EXPECT_THAT(Everything::LocLineArray(7), ElementsAre(1, 2));

  // Empty cells of these three types read as 0.
  EXPECT_EQ(Everything::Int(3) + Everything::Id(3) + Everything::Loc(3), 0);
  // An empty cell gives no items in the lists of numbers and vectors, while the lists of ids,
  // texts and bools further down get one default item.
  EXPECT_THAT(Everything::IntsArray(3), IsEmpty());
  EXPECT_THAT(Everything::IntLineArray(3), IsEmpty());
  EXPECT_THAT(Everything::Vector2LineArray(3), IsEmpty());
  EXPECT_THAT(Everything::IdLineArray(3), ElementsAre(0));  // an empty cell counts as one empty name
  EXPECT_THAT(Everything::LocLineArray(3), ElementsAre(0));
  EXPECT_THAT(Everything::StringLineArray(3), ElementsAre(""));
  EXPECT_THAT(Everything::BoolLineArray(3), ElementsAre(false));

  // The records come in the order of the sheet, 7 before 3, and not sorted by id.
  std::vector<int> order;
  for (const auto& [id, record] : Everything::Data) order.push_back(id);
  EXPECT_THAT(order, ElementsAre(7, 3));
}

TEST_F(Tables, ReadEveryTypeOfColumnFromSheetAndBinaryForm) {
  Everything::Read("CSV/Everything");
  Everything::Read("CSV/Everything");  // replaces, never adds
  ExpectEverything();
  Everything::Serialize(File("CsvBin/Everything.bytes"));
  // This sheet lies in the first root and so hides the fixture. The failed read leaves the table
  // empty, which proves that the values checked afterwards come from the binary form alone.
  Write("CSV/Everything.csv", "_ID,_VALUE\nEVERYTHING_FULL,1\n");
  EXPECT_ANY_THROW(Everything::Read("CSV/Everything"));  // lacks columns
  EXPECT_TRUE(Everything::Data.empty());
  Everything::Deserialize("CsvBin/Everything");
  ExpectEverything();
}

// This table is addressed by place, counted from 0, so with two records 1 is the last valid
// number, and 2 and -1 lie just outside on either side.
TEST_F(Tables, ListsGoByPlace) {
  StepsCsvData::Read("CSV/Steps");
  StepsCsvData::Serialize(File("CsvBin/Steps.bytes"));
  StepsCsvData::Deserialize("CsvBin/Steps");
  ASSERT_EQ(StepsCsvData::Data.size(), 2u);
  EXPECT_EQ(StepsCsvData::_INDEX(1), 1);
  // The column is looked up by name while the program runs, so a wrong name or a wrong type can't
  // fail to compile. The last two checks of this test show that both throw instead.
  EXPECT_EQ(StepsCsvData::ValueOf<int>(1, "Step"), 20);
  EXPECT_EQ(StepsCsvData::NamesFromArray(0, 1), "b");
  EXPECT_THAT([] { StepsCsvData::Step(2); }, ThrowsMessage<std::runtime_error>("table Steps has no record 2"));
  EXPECT_THAT([] { StepsCsvData::Step(-1); }, ThrowsMessage<std::runtime_error>("table Steps has no record -1"));
  EXPECT_THAT([] { StepsCsvData::NamesFromArray(0, 2); },
              ThrowsMessage<std::runtime_error>("table Steps: a list has no item 2"));
  EXPECT_ANY_THROW(StepsCsvData::ValueOf<int>(0, "Leap"));
  EXPECT_ANY_THROW(StepsCsvData::ValueOf<float>(0, "Step"));
}

// Names match only in their exact case. For an unknown key, contains answers false while at
// throws, and a walk through the map follows the sheet, 7 before 3.
TEST_F(Tables, KeysGoBothWaysInTheOrderOfTheSheet) {
  EXPECT_EQ(Everything::RecordIdValue.at(3), "EVERYTHING_EMPTY");
  EXPECT_EQ(Everything::IdRecordValue.at("EVERYTHING_FULL"), 7);
  EXPECT_FALSE(Everything::RecordIdValue.contains(4));
  EXPECT_FALSE(Everything::IdRecordValue.contains("everything_full"));
  EXPECT_ANY_THROW(Everything::RecordIdValue.at(4));
  EXPECT_ANY_THROW(Everything::IdRecordValue.at(""));
  std::vector<int> ids;
  for (auto [id, name] : Everything::RecordIdValue) ids.push_back(id);
  EXPECT_THAT(ids, ElementsAre(7, 3));
}

TEST_F(Tables, BadSheetsKeepTheRecordsBeforeTheFault) {
  auto header = *engine::Files::Read(FIXTURES "/tables/CSV/Everything.csv");
  // Keeps the header line with its line break, so that the rows made below can follow it directly.
  header.resize(header.find('\n') + 1);
  std::string cells(33, ',');
  // Builds one row: the value lands in column 2, the id in column 3 and the number in column 5.
  // The 32 commas left of the 33 then add empty cells up to column 37.
  auto row = [&](std::string_view value, std::string_view id, std::string number = "") {
    return fmt::format(",{},{},,{}{}\n", value, id, number, cells.substr(1));
  };
  // ANIMATION_BAREN is a key of another table, so the second record fails at its _ID. The header
  // counts as row 1, which makes this row 3.
  Write("CSV/Everything.csv", header + row("9", "EVERYTHING_FULL") + row("3", "ANIMATION_BAREN"));
  EXPECT_THAT([] { Everything::Read("CSV/Everything"); },
              ThrowsMessage<std::runtime_error>(HasSubstr("CSV/Everything, row 3, column 3 (_ID)")));
  // The record of row 2 was stored before the fault in row 3 and stays.
  ASSERT_EQ(Everything::Data.size(), 1u);
  EXPECT_EQ(Everything::_ID(9), 7);  // stored under its own number, whatever the key's id

  // The key is valid this time, so the fault is the number: a whole column refuses "7.0" even
  // though its value is whole.
  Write("CSV/Everything.csv", header + row("3", "EVERYTHING_EMPTY", "7.0"));
  EXPECT_THAT([] { Everything::Read("CSV/Everything"); },
              ThrowsMessage<std::runtime_error>(HasSubstr("column 5 (Int)")));
  EXPECT_THAT([] { Everything::Read("CSV/Nothing"); },
              ThrowsMessage<std::runtime_error>("Can not load file from CSV/Nothing"));
}

TEST_F(Tables, RefuseBinaryFormsThatAreNotTheirs) {
  Everything::Read("CSV/Everything");
  Everything::Serialize(File("CsvBin/Everything.bytes"));
  const std::string good = *engine::Files::Read(File("CsvBin/Everything.bytes"));
  // Overwrites the table's file with the content, tries to load it and returns the message of the
  // error, or "none" if it loads.
  auto error = [&](std::string_view content) -> std::string {
    Write("CsvBin/Everything.bytes", content);
    try {
      Everything::Deserialize("CsvBin/Everything");
    } catch (const std::runtime_error& caught) {
      return caught.what();
    }
    return "none";
  };
  // Two bytes are too few to tell what the data is, while the longer text in the next check is
  // recognised as no table.
  EXPECT_EQ(error("PK"), "Can not load table CsvBin/Everything: the data ends too early");
  EXPECT_EQ(error("a text, but no table"), "Can not load table CsvBin/Everything: it is no table");
  EXPECT_EQ(error(good.substr(0, good.size() - 1)), "Can not load table CsvBin/Everything: it is damaged");
  std::string flipped = good;
  // One changed bit in the middle leaves the length as it was, so only a check of the content
  // itself can notice it.
  flipped[good.size() / 2] ^= 1;
  EXPECT_EQ(error(flipped), "Can not load table CsvBin/Everything: it is damaged");
  // A sound table under the wrong name: the bytes carry the name of their own table, and that is
  // compared with the one that loads them.
  StepsCsvData::Read("CSV/Steps");
  StepsCsvData::Serialize(File("CsvBin/Steps.bytes"));
  EXPECT_EQ(error(*engine::Files::Read(File("CsvBin/Steps.bytes"))),
            "Can not load table CsvBin/Everything: it holds the table Steps");
  ExpectEverything();  // the table stays as it was
  // The unchanged bytes load again, so the refusals above came from the content and not from the
  // way the helper writes the file.
  EXPECT_EQ(error(good), "none");
  EXPECT_THAT([] { Everything::Deserialize("CsvBin/Nothing"); },
              ThrowsMessage<std::runtime_error>("Can not load file from CsvBin/Nothing"));
}

TEST_F(Tables, ThePatchIsAskedOnlyOnRequest) {
  StepsCsvData::Read("CSV/Steps");
  // Saved under another name on purpose. With a file CsvBin/Steps.bytes in the test's folder, the
  // load without the patch would succeed.
  StepsCsvData::Serialize(File("Patched.bytes"));
  std::string patch =
      core::AssetBundle::Write({{"assets/resources/CsvBin/Steps.bytes", *engine::Files::Read(File("Patched.bytes"))}});
  engine::Files::SetDataDir(File("data"));
  // The checksum is read from the bundle just written, so the two belong together.
  core::AssetBundleMgr::Save(patch, core::AssetBundle::Read(patch)->Checksum());
  // The same path fails without the flag and loads with it, so the records can only come from the
  // patch.
  EXPECT_ANY_THROW(StepsCsvData::Deserialize("CsvBin/Steps", false));
  StepsCsvData::Deserialize("CsvBin/Steps", true);
  core::AssetBundleMgr::CheckExpire("");
}

// An unknown record name gives 0 and an entry in the log, whereas exactly "None" gives 0 silently.
// Names of texts are stricter: the key of another table throws, and only an empty cell gives 0.
TEST(CsvValueConverter, NamesBecomeIds) {
  engine::LogCapture log;
  EXPECT_EQ(CsvValueConverter::ParseCsvRecordId("ANIMATION_BAREN"), ERId::ANIMATION_BAREN);
  EXPECT_EQ(CsvValueConverter::ParseCsvRecordId("None"), 0);
  EXPECT_EQ(CsvValueConverter::ParseCsvRecordId("CJ_GROUP_1"), 1);
  EXPECT_TRUE(log.entries.empty());
  for (const char* name : {"animation_baren", "none", "SURNAME_NAME"}) {
    EXPECT_EQ(CsvValueConverter::ParseCsvRecordId(name), 0);
    EXPECT_TRUE(log.Contains(fmt::format("can not parse {}", name)));
  }
  EXPECT_EQ(CsvValueConverter::ParseCsvLoc(""), 0);
  EXPECT_ANY_THROW(CsvValueConverter::ParseCsvLoc("ANIMATION_BAREN"));
  EXPECT_ANY_THROW(CsvValueConverter::ParseVector2("1.5"));
  // Numbers after the second are ignored, but a single one, as in the check above, throws.
  EXPECT_EQ(CsvValueConverter::ParseVector2("1,2,3"), Vec2(1, 2));
  EXPECT_ANY_THROW(CsvValueConverter::ParseDecimal("1e3"));
}

}  // namespace
}  // namespace data
