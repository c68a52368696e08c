/*
 * Turns a troop's data into the sprites, texts and bars of the change-hero menu. The dock place,
 * the list row and the tooltip share one face widget and read the hero with value(), so a troop
 * without a hero throws here and must be filtered out beforehand. A dock place and a row keep a
 * copy of their troop, which later calls read again. A row is filled in two stages: the base class
 * sets the common parts, then OnInit() lets the crusade and guild tower row add losses and the
 * reason why a troop is barred. The level and loss rules come from lineup_rules.
 */
#include "battlefield/hud/heroes/hero_entries.h"

#include <algorithm>

#include "battle/rules/battle_config.h"
#include "battle/setup/start_by_home_data.h"
#include "battlefield/hud/heroes/lineup_rules.h"
#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Skill.h"
#include "proto/guild_team.sproto.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"
#include "ui/items/icons.h"

COMPONENT(battlefield::WidgetHeroFace, engine::Component)
COMPONENT(battlefield::WidgetHeroOnBattle, engine::Component)
COMPONENT(battlefield::WidgetBattleHeroList, engine::Component)
COMPONENT(battlefield::WidgetBattleHeroList2, battlefield::WidgetBattleHeroList)
COMPONENT(battlefield::MenuBattleHeroTooltip, engine::Component)

namespace battlefield {
namespace {

using data::CharactersCsvData;
using data::HeroesCsvData;
using data::Loc;
using data::SkillCsvData;
namespace UIHelper = ui::UIHelper;

// An army type without an icon gives an empty name. Without the test, the suffix alone would be
// taken for a sprite name.
std::string OwnArmyIcon(const battle::BattleTroopParam& troop) {
  const std::string icon = UIHelper::GetArmyTypeSpriteIcon(troop.ArmyType);
  return icon.empty() ? "" : icon + battle::BattleConfig::Team1ArmyTypeIconSuffixName;
}

// In the guild tower, the hundreds of a troop's id are the seat of the member who brings it.
std::string OwnerName(int troopId) {
  // Troop 205 gives 205 / 100 - 1 = 1, the second member. An id below 100 gives -1, which becomes
  // a huge size_t and so fails the range test, as does a seat past the third. An empty seat also
  // gives no name. The player's current team must exist, because it is read without a test.
  const auto& team = *state::GameData::GetGuildCurrentTeamData().MyselfInfo;
  const std::array members{team.playerInfo1, team.playerInfo2, team.playerInfo3};
  const size_t seat = troopId / 100 - 1;
  return seat < members.size() && members[seat] ? std::string(members[seat]->name) : "";
}

}  // namespace

void WidgetHeroFace::SetInfo(const battle::BattleHeroParam& hero) {
  heroBackground->name = UIHelper::GetHeroBreakColorSprite(hero.BreakCount);
  heroIcon->name = UIHelper::GetHeroIcon(hero.RId);
  // A hero without stars gets an empty name, which also clears what an earlier hero left in a
  // reused face.
  heroStars->name = hero.Stars > 0 ? UIHelper::GetHeroSmallStars(hero.Stars) : "";
  heroRank->name = UIHelper::GetHeroRankSmallIconLeft(hero.RId);
}

// UpdateWidget() stores the troop and starts the tweens, so the resets must follow it. They read
// the stored `data`, since the parameter has been moved from.
void WidgetHeroOnBattle::Init(std::optional<battle::BattleTroopData> troop) {
  UpdateWidget(std::move(troop));
  for (const auto& tween : {heroIconTween, removeButtonTween1, removeButtonTween2}) tween->Reset(!data);
}

// For an empty troop the face and army icon keep their old values, so the departing hero is still
// there to be animated away.
void WidgetHeroOnBattle::UpdateWidget(std::optional<battle::BattleTroopData> troop) {
  data = std::move(troop);
  const bool arrives = data.has_value();
  heroHp->Show(arrives && CarriesLosses());
  if (arrives) {
    face->SetInfo(data->Param.HeroParam.value());
    heroType->name = OwnArmyIcon(data->Param);
    heroHp->SetValue(HeroHpShare(data->Param));
  }
  // The face comes before the remove mark, and goes after it.
  heroIconTween->delay = arrives ? 0 : 0.2f;
  // On arrival the face starts at once and both tweens of the mark after 0.1 s. On departure the
  // order is reversed: the second tween at 0, the first at 0.1 s, the face at 0.2 s.
  removeButtonTween1->delay = 0.1f;
  removeButtonTween2->delay = arrives ? 0.1f : 0;
  for (const auto& tween : {heroIconTween, removeButtonTween1, removeButtonTween2}) tween->Play(arrives);
}

// `data` is stored first because OnInit() and SetChecked() both read it through the virtual
// methods of the row's class.
void WidgetBattleHeroList::Init(const battle::BattleTroopData& troop, bool isChecked) {
  data = troop;
  const battle::BattleHeroParam& hero = data.Param.HeroParam.value();
  face->SetInfo(hero);
  heroType->name = OwnArmyIcon(data.Param);
  heroName->text = Loc::Str(HeroesCsvData::NameKey(hero.RId));
  heroLevel->text = std::to_string(hero.Level);
  characterIcon->name = data.Param.CharacterType > 0 ? CharactersCsvData::UISpritePose(data.Param.CharacterType) : "";
  OnInit();
  SetChecked(isChecked);
}

// The checker must be switched first, because IsDisable() reads its state through IsChecked(). A
// row on the field is dimmed to 0.8 but keeps its colours; a dead troop's row that is not checked
// is dimmed and grey.
void WidgetBattleHeroList::SetChecked(bool isChecked) {
  checker->SetActive(isChecked);
  checkedBackground->SetActive(isChecked);
  uncheckedBackground->SetActive(!isChecked);
  content->alpha = IsDisable() ? 0.8f : 1;
  content->grey = IsDisable() && !isChecked;
}

bool WidgetBattleHeroList2::IsDisable() const {
  return IsChecked() || data.Param.IsTroopDead || IsBelowCrusadeLevel(data.Param);
}

// Too low a level takes precedence over death, so at most one of the two reasons is shown. A dead
// troop reads "x0", whatever its count of lost units says.
void WidgetBattleHeroList2::OnInit() {
  const bool tooLow = IsBelowCrusadeLevel(data.Param);
  const bool dead = !tooLow && data.Param.IsTroopDead;
  characterNum->text = fmt::format("x{}", dead ? 0 : AliveUnits(data.Param));
  heroHP->SetValue(tooLow ? 1 : HeroHpShare(data.Param));
  heroHP->Show(!tooLow && !dead);  // the reason stands in its place
  levelRequiredObject->SetActive(tooLow);
  deadObject->SetActive(dead);
  const bool borrowed = battle::startByHomeData.LevelType() == battle::ELevelType::GuildTower;
  playerName->Show(borrowed);
  if (borrowed) playerName->text = OwnerName(data.Id);
}

void MenuBattleHeroTooltip::Init(const battle::BattleTroopParam& data) {
  const battle::BattleHeroParam& hero = data.HeroParam.value();
  face->SetInfo(hero);
  heroName->text = Loc::Str(HeroesCsvData::NameKey(hero.RId));
  heroLevelCount->text = std::to_string(hero.Level);
  heroBreakCount->text = fmt::format("+{}", hero.BreakCount);
  heroType->name = UIHelper::GetHeroTypeSmallIcon(hero.RId);
  heroCommandNumber->text = std::to_string(hero.Command);
  heroStrengthNumber->text = std::to_string(hero.Strength);
  heroIntelligenceNumber->text = std::to_string(hero.Intelligence);

  skill->SetActive(hero.SkillRId > 0);
  if (hero.SkillRId > 0) {
    skillIcon->name = SkillCsvData::IconResName(hero.SkillRId);
    skillName->text = Loc::Str(SkillCsvData::NameKey(hero.SkillRId));
    skillLevel->text = std::to_string(hero.SkillLevel);
    // The descriptions are indexed from 0, so level 1 reads entry 0. The lower bound makes level 0
    // read entry 0 too, instead of entry -1.
    skillDescription->text = Loc::Str(SkillCsvData::DesKeyFromArray(hero.SkillRId, std::max(hero.SkillLevel - 1, 0)));
  }

  // The unit's type and level come from its own data, but the count comes from the troop, so that
  // units already lost are left out.
  soldiers->SetActive(data.CharacterParam.has_value());
  if (const auto& unit = data.CharacterParam) {
    charaIcon->name = CharactersCsvData::UISpritePose(unit->RId);
    charaName->text = Loc::Str(CharactersCsvData::NameKey(unit->RId));
    charaLevel->text = std::to_string(unit->Level);
    charaCount->text = std::to_string(AliveUnits(data));
    charaType->name = UIHelper::GetCharacterTypeIcon(unit->RId);
  }
}

}  // namespace battlefield
