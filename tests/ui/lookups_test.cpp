// How values are written, and which sprite or colour stands for what.
#include "data/tables/Localization.h"
#include "fixture.h"
#include "ui/items/icons.h"
#include "ui/ui_helper.h"
#include "ui/widgets/run_horse_light.h"

namespace ui {
namespace {

using core::Decimal;
using namespace UIHelper;

// Floats keep one decimal, with halves rounded away from zero, and lose a trailing ".0" and the
// sign of a rounded zero: 12.96 gives "13" and -0.04 gives "0".
TEST_F(UiTest, WritesNumbersSizesAndDates) {
  for (const auto& [value, text] : {std::pair(12.34f, "12.3"),
                                    {12.0f, "12"},
                                    {12.96f, "13"},
                                    {0.25f, "0.3"},
                                    {0.04f, "0"},
                                    {-0.25f, "-0.3"},
                                    {-0.04f, "0"},
                                    {1234567.0f, "1234567"}})
    EXPECT_EQ(GetFloatString(value), text) << value;
  // Values below 1 are written as percentages and those from 1 on as they are, so 0.125 becomes
  // "12.5%" but 1 stays "1". Decimals are parsed from text to avoid the error of a binary float.
  for (const auto& [value, text] :
       {std::pair("0.15", "15%"), {"0.125", "12.5%"}, {"1", "1"}, {"2.5", "2.5"}, {"-0.5", "-50%"}})
    EXPECT_EQ(GetAttributeNumber(Decimal::Parse(value)), text) << value;
  // The unit is chosen from the exact size, before rounding. One byte below a megabyte is still in
  // K, and 1023.999 then rounds to "1024.00K". Negative sizes stay in bytes.
  for (const auto& [bytes, text] : {std::pair(0, "0B"),
                                    {1023, "1023B"},
                                    {1024, "1.00K"},
                                    {2048, "2.00K"},
                                    {1'048'575, "1024.00K"},
                                    {1'048'576, "1.00M"},
                                    {1'572'864, "1.50M"},
                                    {-5, "-5B"}})
    EXPECT_EQ(GetSizeString(bytes), text) << bytes;
  // This moment is 18:07 on 5 March 2016 in UTC. Neither day, month nor minute is padded with a
  // zero, hence "18:7".
  EXPECT_EQ(GetDateString(1'457'201'220), "2016.3.5");
  EXPECT_EQ(GetTimeString(1'457'201'220), "18:7");
}

TEST_F(UiTest, FindsSpritesAndColours) {
  // Besides plain hits, the rows pin what each lookup gives for something it does not know: an
  // empty text, "ui_missing", or a default such as the white pad. Callers may depend on which it
  // is. Colour names are matched by case, so "green" is unknown and falls back to white.
  const std::pair<std::string, std::string> sprites[] = {
      {GetDisplayBreak(2), "+1"},
      {GetDisplayBreak(3), ""},
      {GetDisplayBreak(10), ""},
      {GetDisplayBreak(-1), ""},
      {GetHeroBreakColorSprite(5), "icon_HeroIconPad_Blue+2"},
      {GetItemColorSprite("Purple3"), "icon_HeroIconPad_Purple"},
      {GetItemColorSprite("green"), "icon_HeroIconPad_White"},
      {GetSparColorSprite("Blue1"), "icon_SparSlot_Outline_White"},
      {GetHeroIcon(100), "icon_Hero_Baren"},
      {GetHeroBustIcon(100), "icon_Hero_Baren_L"},
      {GetHeroRankSmallIconLeft(104), "TXT_Rank_SS_Small2"},
      {GetHeroTypeSmallIcon(101), "ui_Magic_s"},
      {GetHeroTypeSmallIcon(state::HeroData::HeroType::None), "ui_missing"},
      {GetCharacterTypeSpriteIcon(107), "ui_UnitPose_Crossbowman_L"},
      {GetCharacterTypeIcon(2), "icon_type_heat_blue"},
      {GetCharacterTypeIcon(EArmyType::All), "ui_missing"},
      {GetCurrencySprite(14), "icon_Crystal"},
      {GetCurrencySprite(2), ""},
      {GetPlayerHead(99999), "icon_Head_Brakenhold"},
      {GetPlayerHeadOrFrame(99999), ""},
      {GetGuildIcon(99999), "icon_Clan01"},
      {GetRankIcon(0), "icon_champion"},
      {GetMapTitle(3, true), "ui_Chapter3_Elite"},
      {GetAttributeIcon("Luck"), ""},
      {GetAttributeName("HP"), data::Loc::Str(data::ERId::LOC_HP)},
      {GetNumberWord(12), data::Loc::Str(data::ERId::LOC_TXT_NUM_12)}};
  // The number in the message counts the rows of the table from 1, since many rows share the same
  // expected text.
  for (size_t i = 0; i < std::size(sprites); ++i) EXPECT_EQ(sprites[i].first, sprites[i].second) << "line " << i + 1;

  EXPECT_EQ(GetBreakColor(5), BLUE_COLOR);
  EXPECT_EQ(GetRarityColor("Green1"), GREEN_COLOR);
  EXPECT_EQ(GetRarityColor("green"), WHITE_COLOR);
  // The last two of the eight digits are the alpha: C8 is 200, so 200 / 255.
  EXPECT_EQ(ColorFromHex("#04012AC8").a, 200 / 255.0f);
  // A text that is no colour gives transparent black and does not throw.
  EXPECT_EQ(ColorFromHex("blue"), (engine::Colour{0, 0, 0, 0}));
  // Numbers out of range throw here, unlike the unknown names above, which fall back. The type of
  // the exception differs between the lookups and is part of the check.
  EXPECT_THROW(GetBreakColor(10), std::runtime_error);
  EXPECT_THROW(GetHeroStars(9), std::out_of_range);
  EXPECT_THROW(GetItemColorSprite(-1), std::out_of_range);
}

TEST_F(UiTest, RumoursForEveryLevel) {
  for (int level : {1, 9, 30, 60, 99}) {
    const std::string rumour = RunHorseLight::FetchText(level);
    EXPECT_FALSE(rumour.empty()) << level;
    // A brace left in the text would mean a placeholder that was never filled.
    EXPECT_EQ(rumour.find_first_of("{}"), rumour.npos) << rumour;
  }
  // No rumour fits such a level, and the answer is an empty text.
  EXPECT_EQ(RunHorseLight::FetchText(100000), "");
  // With a total weight of 0 there is nothing to draw, and -1 stands for no index.
  EXPECT_EQ(RunHorseLight::ChooseOneInWeights({0, 0, 0}), -1);
  // The draw is random, so it is repeated. Only the indices 2 and 4 have any weight, and an index
  // of weight 0 must not come up.
  for (int i = 0; i < 50; ++i) EXPECT_THAT(RunHorseLight::ChooseOneInWeights({0, 0, 5, 0, 5}), testing::AnyOf(2, 4));
}

}  // namespace
}  // namespace ui
