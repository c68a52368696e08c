#include "state/levels/jamming_rule.h"

#include "core/utils.h"
#include "data/tables/Characters.h"
#include "data/tables/Localization.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

using namespace data::ERId;

TEST_F(Opponents, HaveRulesThatPlayersCanRead) {
  constexpr int Name = 721;
  auto& texts = Rows<data::LocalizationCsvData>();
  for (auto [id, text] : {std::pair{Name, "Carla"},
                          {LOC_TXT_PLAYER, "You"},
                          {LOC_TXT_ENERMY, "They"},
                          {LOC_TXT_ARCHER, "shooters"},
                          {LOC_TXT_INFANTRY, "infantry"},
                          {LOC_CORPS_ON_HERO_LIMIT, "{0} must come"},
                          {LOC_DAMAGE_UP, "{0}: {1} +{2}%"},
                          {LOC_RESTRAINT_UP, "{0}: {1} > {2} +{3}%"},
                          {LOC_TOWER_HURT_DOWN, "{0}: {1} -{2}%"},
                          {LOC_HERO_ONLY, "Heroes alone"}}) {
    texts[id].text = text;
  }
  auto [hero, heroKey] = *data::HeroesCsvData::RecordIdValue.begin();
  auto [troop, troopKey] = *data::CharactersCsvData::RecordIdValue.begin();
  Rows<data::HeroesCsvData>()[hero].NameKey = Rows<data::CharactersCsvData>()[troop].NameKey = Name;

  auto read = [](std::string rule) { return JammingRules::GetDescription(core::JSONObject::Parse(rule)); };
  EXPECT_EQ(read(R"({"rule":"nocharacterrule"})"), "Heroes alone");
  EXPECT_EQ(read(fmt::format(R"({{"rule":"OneHeroMustOnBattleRule","factor":"{}"}})", heroKey)), "Carla must come");
  EXPECT_EQ(read(R"({"rule":"IncreaseArmyAttackDamageRule","side":"AI","army":2,"factor":15})"), "They: shooters +15%");
  EXPECT_EQ(read(fmt::format(
                R"({{"rule":"IncreaseCharacterAttackDamageRule","side":"AI","character":"{}","factor":5}})", troopKey)),
            "They: Carla +5%");
  EXPECT_EQ(read(R"({"rule":"IncreaseArmyRestrainEffectRule","side":"Player","army":2,"factor":20})"),
            "You: shooters > infantry +20%");
  EXPECT_EQ(read(R"({"rule":"DecreaseTowerAttackDamageToArmyRule","side":"AI","army":1,"factor":9})"),
            "You: infantry -9%");
  for (const char* senseless : {R"({"rule":"Picnic"})", R"({"rule":"None"})", R"({"rule":"99"})", "{}",
                                R"({"rule":"IncreaseArmyAttackDamageRule","side":"AI","army":3,"factor":15})",
                                R"({"rule":"IncreaseArmyAttackDamageRule","side":"Ai","army":1,"factor":15})"}) {
    EXPECT_THROW(read(senseless), std::runtime_error) << senseless;
  }
}

}  // namespace
}  // namespace state
