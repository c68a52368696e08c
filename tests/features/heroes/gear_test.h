// The fixture of the tests of equipment, emblems and skill trees.
#pragma once
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "features/heroes/equipment/view_success_result.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/home/screens.h"
#include "features/rewards/view_fight_power.h"
#include "state/heroes/fight_power.h"
#include "tests/features/feature_test.h"

namespace features {

using namespace data::ERId;
using state::GameData;
using SuccessView = ViewEquipmentEvolveOrUpgradeSuccessResult;

class GearTest : public FeatureTest {
 protected:
  void SetUp() override { LogIn("smith"); }

  ViewHeroInfo& OpenHero(int hero, screen::HeroInfo::Page page) {
    Screens::Open(screen::HeroInfo{GameData::Hero(hero), page});
    EXPECT_TRUE(Opens<ViewHeroInfo>());
    Pass(0.5f);
    return *Shown<ViewHeroInfo>();
  }
  // Taps a page of the result screen away as soon as it allows.
  void GoOn() {
    ASSERT_TRUE(Until([] { return Shown<SuccessView>() && Shown<SuccessView>()->hint->ActiveSelf(); }));
    Tap("cacheButton");
    Step();
  }
  // The popup of the total fight power rolls up to the true one.
  void ExpectPowerShown() {
    const std::string power = std::to_string(Power());
    EXPECT_TRUE(
        Until([&] { return Shown<ViewFightPower>() && Shown<ViewFightPower>()->labelPowerValue->text == power; }));
  }
  void ExpectSameWithPowerAfterLogin() {
    const int power = Power();
    ExpectSameAfterLogin();
    EXPECT_EQ(Power(), power);
  }

  static int Power() { return state::FightPowerHelper::CalculateTotalFightPower(); }
  static int Number(const engine::Ref<engine::Label>& label) { return std::stoi(label->text); }
  bool Says(int text) {
    return Until([&] { return Seen().find(Str(text)) != std::string::npos; });
  }
};

}  // namespace features
