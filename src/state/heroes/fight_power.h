#pragma once
#include <memory>
#include <vector>

namespace state {

class CharacterData;
class EquipmentData;
class HeroData;

// Everything that makes a hero strong, as one number to compare by. Computed afresh on each call.
struct FightPowerHelper {
  using Heroes = std::vector<std::shared_ptr<HeroData>>;

  static int CalculateHeroFightPower(const HeroData& hero);  // with his troop
  static int CalculateHeroFightPowerWithoutCharacter(const HeroData& hero);
  static int CalculateCharacterPower(const CharacterData* troop);  // 0 for null
  static float CalculateEquipmentPower(const EquipmentData& equipment);
  static int CalculateTowePower(int level, int star);

  static int CalculateFightPower(const Heroes& heroes);
  static int CalculateTotalFightPower();  // of all the player's heroes
  static int CalculateTopFiveFightPower(const Heroes& heroes);
  // Ids of the player's strongest heroes, the strongest first.
  static std::vector<int> CalculateTopFightPower(int count);
  static std::vector<int> CalculateTopThreeFightPower() { return CalculateTopFightPower(3); }
};

}  // namespace state
