// The data build on a copy of the game's data with faults in it: each is refused with its file, row and column.
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/base/files.h"

namespace data {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

class DataPack : public testing::Test {
 protected:
  DataPack() {
    fs::create_directories(mFolder / "src");
    for (const char* name : {"CSV", "Dialog", "Localization"}) fs::copy(fs::path(RESOURCES) / name, mFolder / name);
  }
  ~DataPack() override { fs::remove_all(mFolder); }

  void Write(std::string_view name, std::string_view content) const {
    ASSERT_TRUE(engine::Files::WriteWhole(mFolder / name, content));
  }
  // Puts rows in place of all rows of a sheet, below its header. Cells that a row leaves out at its end are empty.
  void SetRows(std::string_view name, std::string_view rows) const {
    std::string sheet = *engine::Files::Read(mFolder / name);
    sheet.resize(sheet.find('\n') + 1);
    const auto width = std::ranges::count(sheet, ',');
    for (size_t end; (end = rows.find('\n')) != rows.npos; rows.remove_prefix(end + 1)) {
      const std::string_view row = rows.substr(0, end);
      sheet.append(row).append(size_t(std::max<ptrdiff_t>(width - std::ranges::count(row, ','), 0)), ',') += '\n';
    }
    Write(name, sheet);
  }
  // Runs the data build and returns what it prints, with paths that start at the folder of the data.
  std::string Run() const {
    std::string command = fmt::format("cd '{}' && '{}' . src out 2>&1", mFolder.string(), DATAPACK), output;
    FILE* pipe = popen(command.c_str(), "r");
    for (char buffer[4096]; std::size_t count = fread(buffer, 1, sizeof buffer, pipe);) output.append(buffer, count);
    EXPECT_EQ(pclose(pipe) == 0, fs::exists(mFolder / "out/CsvBin/VIP.bytes"));
    return output;
  }

  const fs::path mFolder = fs::temp_directory_path() / fmt::format("datapack_test_{}", getpid());
};

TEST_F(DataPack, RefusesWhatTheGameWouldMeetInPlay) {
  SetRows("CSV/BGM.csv", "BGM_BATTLE,1,NoSuchClip,1.x,0,0,0,0\n");
  SetRows("CSV/ChatData.csv", "CHATDATA_1,1,SYSTEM,LOC_NOBODY,None\n");
  SetRows("CSV/VipReward.csv", "0,ITEM_GOLD,1,0,\n,ITEM_CRYSTAL,,,\n");
  SetRows("CSV/BuyGold.csv", "0,1,1,1,1,1\n2,1,1,1,1,1\n");
  SetRows("Localization/system.csv",
          "1,LOC_NETWORK_DISCONNECT,{0} of {1},{0} / {1},\n"
          "2,LOC_NETWORK_RECONNECT,Wait {0} s,等,\n"
          "3,LOC_NETWORK_TIMEOUT,Open {,开,\n"
          "4,LOC_NETWORK_CONNECT_FAILED,,失败,\n"
          "5,LOC_PADDED,{0:D2},{0:D2},\n"
          "6,LOC_PAIR,{0} {1},{0} {1},\n"
          "7,LOC_CHOICE,{0}{1},{0}{1},\n"
          "8,LOC_FORMER,The Drill Yard,花扫荡,\n"
          "9,LOC_MARQUEE,{6},{6},\n");
  SetRows("CSV/GuildHeadportrait.csv", "GUILD_1,1,icon\nGUILD_2,,icon\n");
  SetRows("CSV/Speech.csv", "SPEECH_1,1,a,1\nSPEECH_2,2x,b,1\nSPEECH_3,3,c,1\n");
  SetRows("CSV/LevelUpPrice.csv", "0,100,100,surplus\n");
  SetRows("CSV/Equipment.csv", "EQUIPMENT_STRENGTH_1_ARMOR,1,LOC_DEF,LOC_DEF,Armor,icon_Gold,hp\n");
  SetRows("CSV/Spar.csv", "SPAR_RED_ATK_1,1,Red,10,80,None,None,1,LOC_DEF,Hitpoints\n");
  SetRows("CSV/PassiveSkill.csv", "PASSIVE_SKILL_SWORDMAN_COMMAND,1,LOC_DEF,LOC_DEF,LOC_DEF,SWORDMAN,true,Command\n");
  SetRows("Dialog/chapter_01.csv", "0,ACTOR_BALTEA,1,队长,隊長,A League of Tolls?,Normal,,Nowhere\n");
  SetRows("CSV/LocalizationServer.csv",
          "LOC_MAIL_GUILD,7,,公会{0},公會{0},The guild {1}\n"
          "LOC_MAIL_VIP_REWARD_TITLE,4,,礼包,禮包,Patron gift\n");
  SetRows("CSV/Mails.csv",
          "MAIL_1,1,10,10,10,LOC_MAILS_TITEL_MAIL_1,LOC_DEF,LOC_DEF\n"
          "MAIL_2,2,-20,10,10,LOC_DEF,LOC_DEF,LOC_DEF\n");
  SetRows("CSV/GuildAthletic.csv",
          "GUILD_ATHLETIC_VICTORY_COIN,1,VictoryCoin,5,0,0\nGUILD_ATHLETIC_FAILURE_COIN,2,FailureCoin,,0,0\n");
  SetRows("CSV/ArmyType.csv",
          "ARMY_TYPE_INFANTRY,1,Infantry,CORPS_BREAK_INFANTRY,ARMYTYPE_SKILLTREE_INFANTRY\n"
          "ARMY_TYPE_KNIGHT,2,Knight,BGM_BATTLE,ARMYTYPE_SKILLTREE_KNIGHT\n"
          "ARMY_TYPE_ARCHER,3,Archer,CORPS_BREAK_ARCHER,None\n");
  Write("src/qualified.cpp", "data::Loc::Str(\n    data::ERId::LOC_PAIR, 1);\n");
  Write("src/call.cpp", "Loc::Str(ERId::LOC_NETWORK_DISCONNECT, Max(1, 2));\n");
  Write("src/marquee.cpp", "Loc::Str(part, person, place, manner, thing, few, many);\n");
  Write("src/label.cpp", "label.Localize(isFirst ? LOC_NONE : LOC_CHOICE, \", \");\n");
  const std::string output = Run();
  for (const char* line : {
           "./CSV/BGM.csv:2:3: there is no resource BGM/NoSuchClip\n",
           "./CSV/BGM.csv:2:4: \"1.x\" is not a number\n",
           "./CSV/ChatData.csv:2:4: no record or text is named LOC_NOBODY\n",
           "./CSV/VipReward.csv:2:3: VipRewardNum has 1 items in place of 2; write one in each row",
           "./CSV/BuyGold.csv:3:1: Value in _INDEX column is not sequential",
           "./Localization/system.csv:2:3: LOC_NETWORK_DISCONNECT: {1} gets no value in src/call.cpp\n",
           "./Localization/system.csv:3:4: LOC_NETWORK_RECONNECT: the placeholders are not those of the English text\n",
           "./Localization/system.csv:4:3: LOC_NETWORK_TIMEOUT: a brace without partner or number",
           "./Localization/system.csv:5:3: LOC_NETWORK_CONNECT_FAILED: the text is missing in this language\n",
           "./Localization/system.csv:6:3: LOC_PADDED: a placeholder with a format",
           "./Localization/system.csv:7:3: LOC_PAIR: {1} gets no value in src/qualified.cpp\n",
           "./Localization/system.csv:8:3: LOC_CHOICE: {1} gets no value in src/label.cpp\n",
           "./Localization/system.csv:9:3: \"drill yard\" is now \"Training Yard\"\n",
           "./Localization/system.csv:9:4: \"扫荡\" is now \"速战\"\n",
           "./Localization/system.csv:10:3: LOC_MARQUEE: {6} gets no value in any call\n",
           "./CSV/LocalizationServer.csv:2:4: LOC_MAIL_GUILD: the placeholders are not",
           "./CSV/Mails.csv:2:6: no record or text is named LOC_MAILS_TITEL_MAIL_1\n",
           "./CSV/Mails.csv:3:3: Gold: -20 is a number below 0; write 0 or more",
           "./CSV/GuildAthletic.csv:3:4: ConditionParam1: this is the only cell of its column without a value",
           "./CSV/ArmyType.csv:3:4: corpsBreak: BGM_BATTLE is no record of the table",
           "./CSV/ArmyType.csv:4:5: ArmyTypeSkillTree: this is the only cell of its column without a value",
           "./Dialog/chapter_01.csv:2:6: \"league of tolls\" is now \"Toll League\"\n",
           "./CSV/LocalizationServer.csv:3:6: \"patron gift\" is now \"VIP gift\"\n",
           "./CSV/GuildHeadportrait.csv:3:2: write the row's _VALUE, or clear its _ID",
           "./CSV/Speech.csv:3:2: \"2x\" is not a whole number",
           "./Dialog/chapter_01.csv:2:9: there is no resource DialogueBG/Nowhere\n",
           ": the row has more cells than the header",
           ": a hero has no attribute hp\n",
           ": a hero has no attribute Hitpoints\n",
           ": a hero has no attribute Command\n",
       }) {
    EXPECT_THAT(output, HasSubstr(line));
  }
}

TEST_F(DataPack, TellsWhereATextCannotBeRead) {
  const struct {
    const char *row, *fault;
  } cases[] = {
      {"1,LOC_A,Your \"own\" men,我,", "a quotation mark is alone"},
      {"1,LOC_A,Your \"men\",我,", "a quotation mark is alone"},  // the reader would drop these
      {"1,LOC_A,\"Your men,我,", "a quotation mark is alone"},
      {"1,LOC_A,Yours, mine,我,", "the row has not five cells; a text with a comma"},
      {"1,LOC_A,Yours,\xCE\xD2,", "this is not UTF-8, or damaged"},
      {"58O,LOC_A,Yours,我,", "the id \"58O\" is not a whole number"},
      {"", "the row is empty; delete it"},
      {"1,LOC_A ,Yours,我,", "the key \"LOC_A \" may only have"},
  };
  for (const auto& c : cases) {
    Write("Localization/system.csv", fmt::format("id,key,en,cn,cnt\n{}\n2,LOC_B,\"Ours, then\",我,\n,,,,\n", c.row));
    EXPECT_THAT(Run(), HasSubstr(fmt::format("./Localization/system.csv:2: {}", c.fault)));
  }
}

TEST_F(DataPack, TellsWhatToWriteInPlaceOfASlip) {
  SetRows("CSV/GiftCodes.csv",
          "GIFT_CODE_CARD,1,None,0,true,30,false\n"  // None beside its 0 and rows of commas are no slips
          ",,,,,,\n"
          "GIFT_CODE_BAD_CARD,2,None,300,true,30,false\n"
          "GIFT_CODE_SPACE,3,ITEM_GOLD ,1,true,0,true\n"
          "GIFT_CODE_HERO,4,ITEM_GOLD,1,true,0,true\n"
          ",,ITEM_CRYSTAL,1,,,\n"
          ",,HERO_BAREN,1,,,\n"
          ",,,,,,\n");
  SetRows("CSV/DialogActor.csv", "ACTOR_PLAYER,1,\"LOC_NONE,,\nACTOR_BALTEA,2,LOC_NONE\",,\n");
  SetRows("Dialog/chapter_01.csv", "0,ACTOR_PLAYER,0,好。,,Good.,,,,,,,\n1,ACTOR_PLAYER,0,好。,,Good.,,,,,,,\n");
  SetRows("Dialog/chapter_03.csv", "0,ACTOR_PLAYER,0,好。,好。,Good.\n,ACTOR_PLAYER,0,好。,好。,Good.\n");
  SetRows("CSV/ServerEvents.csv",
          "SERVER_EVENT_BOUGHT,2,LOC_NONE,LOC_NONE,false,600,ITEM_GOLD,1,,\n,,,,,6000,ITEM_GOLD,5,ITEM_RUNE,20\n");
  Write("Dialog/chapter_02.csv",
        "_INDEX,Actor:id,Text:string,Text_CNT:string,Text_En:string\n0,ACTOR_PLAYER,好。,好。,Good.\n");
  const std::string output = Run();
  for (const char* line : {
           "./CSV/GiftCodes.csv:4:3: Item: this is the only cell of its column without a value; write one, or None "
           "with",
           "./CSV/GiftCodes.csv:5:3: \"ITEM_GOLD \" begins or ends with a space\n",
           "./CSV/GiftCodes.csv:8:3: Item: HERO_BAREN is no record of the table",
           "./CSV/DialogActor.csv:2:3: the cell has a line break",
           "./Dialog/chapter_01.csv:2:5: the text is missing in this language\n",
           "./Dialog/chapter_02.csv:1:1: no column Text_EN",
           "./Dialog/chapter_03.csv:3:1: write the row's _INDEX",
           "./CSV/ServerEvents.csv:2:9: Item2 has no item here, but one below; write one in each row, be it None\n",
       }) {
    EXPECT_THAT(output, HasSubstr(line));
  }
  for (const char* meant : {"GiftCodes.csv:2:", "GiftCodes.csv:3:", "GiftCodes.csv:6:", "GiftCodes.csv:9:"})
    EXPECT_THAT(output, Not(HasSubstr(meant)));
}

}  // namespace
}  // namespace data
