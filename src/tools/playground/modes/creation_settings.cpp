#include "tools/playground/modes/creation_settings.h"

#include "battle/setup/battle_database.h"
#include "data/tables/Characters.h"
#include "tools/playground/modes/group_actions.h"
#include "tools/playground/panel_rows.h"

namespace tools {

using battle::BattleDatabase;

battle::BattleTroopParam AiTestUISettings::GetUnitGroupData() {
  return BattleDatabase::GetTroopParamByCsvCharacterInfo(groupUnitType, groupUnitNum, formationType);
}

battle::BattleTroopParam AiTestUISettings::GetHeroGroupData() {
  return BattleDatabase::GetTroopParamByCsvHeroAndCharadterInfo(heroType, groupUnitType, groupUnitNum, formationType);
}

battle::BattleTroopParam AiTestUISettings::GetDefaultUnitGroupData() {
  const int space = data::CharactersCsvData::HousingSpace(groupUnitType);
  if (space < 1) throw std::runtime_error(fmt::format("character {} has no housing space", groupUnitType));
  return BattleDatabase::GetTroopParamByCsvCharacterInfo(groupUnitType, 40 / space, formationType);
}

void AiTestUISettings::DrawGUI() {
  if (!ImGui::CollapsingHeader("Tools\\AiPlayground", ImGuiTreeNodeFlags_DefaultOpen)) return;
  ChoiceRow(teamSide, {"Team1", "Team2"}, battle::ETeamSide::Team1);
  ChoiceRow(createMode, {"Group", "Hero"});
  if (createMode == AiPlaygroupndCreateMode::Hero) HeroField("Hero Id", heroType);
  TroopField("Troop Id", groupUnitType);
  NumberField("Unit Num", groupUnitNum, 1, 99);
  FormationRow(formationType);
  NameList("First action", groupAction, GroupActionNames());
}

}  // namespace tools
