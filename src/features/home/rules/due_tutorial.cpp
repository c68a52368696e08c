#include "features/home/rules/due_tutorial.h"

#include "battle/setup/start_by_home_data.h"
#include "data/tables/Feature.h"
#include "data/tables/Heroes.h"
#include "data/tables/Tutorial.h"
#include "features/battle/enter_battle.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "ui/ports/guide_port.h"

namespace features {

using state::GameData;
using namespace data::ERId;

namespace {

bool HasWonLevelOf(int feature) { return GameData::IsPassLevel(data::FeatureCsvData::IdParam(feature)); }

bool CanLearnBreak() {
  const auto hero = GameData::Hero(HERO_BAREN);
  return HasWonLevelOf(FEATURE_UNLOCK_HERO_BREAK) && hero && hero->Break == 0 && hero->GetCorpsItems().size() <= 3 &&
         state::DataHelper::IsCorpsBreakResourceEnough(*hero);
}

bool CanLearnEvolve() { return std::ranges::any_of(GameData::GetHeroes(), &state::HeroData::CanEvolve); }
bool HasRandomQuests() { return HasWonLevelOf(FEATURE_UNLOCK_RANDOM_QUEST); }
bool CanJoinTeams() {
  return GameData::IsUnlockGuildTeam() && !GameData::IsUnlawTimeGuildTeam() && GameData::GuildData.Id != 0;
}

struct Lesson {
  int id;
  std::string_view className;
  bool (*isUnlocked)();
};
// The first that is unlocked and has not been seen is due.
constexpr Lesson Lessons[] = {
    {TUTORIAL_UNLOCK_DAILY_QUEST, "TutorialUnlockDailyQuest", GameData::IsDailyQuestUnlocked},
    {TUTORIAL_UNLOCK_ARENA, "TutorialUnlockCompetitionArena", GameData::IsArenaUnlocked},
    {TUTORIAL_UNLOCK_TROOPS_CHALLENGE, "TutorialUnlockTroopsChallenge", GameData::IsTroopsChallengeUnlocked},
    {TUTORIAL_UNLOCK_ELITE_LEVEL, "TutorialUnlockEliteLevel", GameData::IsEliteLevelUnlocked},
    {TUTORIAL_UNLOCK_TROOPS_CHALLENGE_BATTLE_SOUL, "TutorialUnlockTroopsChallengeBattleSoul",
     GameData::IsAttackOnBattleSoulUnlocked},
    {TUTORIAL_UNLOCK_GUILD, "TutorialUnlockGuild", GameData::IsGuildUnlocked},
    {TUTORIAL_UNLOCK_TROOPS_CHALLENGE_GOLD, "TutorialUnlockTroopsChallengeGold", GameData::IsAttackOnGoldUnlocked},
    {TUTORIAL_UNLOCK_SKILLTREE, "TutorialUnlockSkillTree", GameData::IsSkillTreeUnlocked},
    {TUTORIAL_UNLOCK_CORPS_CHALLENGE, "TutorialUnlockCorpsChallenge", GameData::IsCorpsChallengeUnlocked},
    {TUTORIAL_UNLOCK_HERO_SPAR, "TutorialUnlockHeroSpar", GameData::IsSparSlotUpUnlock},
    {TUTORIAL_UNLOCK_CRUSADE_CHALLENGE, "TutorialUnlockCrusadeChallenge", GameData::IsCrusadeChallengeUnlocked},
    {TUTORIAL_UNLOCK_HERO_SPAR_SLOT, "TutorialUnlockHeroSparSlot", GameData::IsSparSlotDownUnlock},
    {TUTORIAL_LEARN_HERO_BREAK, "TutorialHeroBreak", CanLearnBreak},
    {TUTORIAL_LEARN_EQUIPMENT_UP, "TutorialHeroEquipment", GameData::IsEquipmentUnlocked},
    {TUTORIAL_LEARN_HERO_EVOLVE, "TutorialHeroEvolve", CanLearnEvolve},
    {TUTORIAL_UNLOCK_RANDOM_QUEST, "TutorialUnlockRandomQuest", HasRandomQuests},
    {TUTORIAL_UNLOCK_DIALOG_SHOP, "TutorialUnlockShop", GameData::IsShopUnlocked},
    {TUTORIAL_MEAL, "TutorialExploreMeal", GameData::IsExploreMealUnlock},
    {TUTORIAL_UNLOCK_GUILD_TEAM, "TutorialUnlockGuildTeam", IsGuildTeamDue},
    {TUTORIAL_UNLOCK_HERO_EMBLEM, "TutorialUnlockHeroEmblem", GameData::IsEmblemUnlock}};

std::string_view GuidedStart(int step) {
  switch (step) {
    case TUTORIAL_EXPLORE_TREASURE:
      return "TutorialExploreTreasure";
    case TUTORIAL_BATTLE_LEVEL_1:
      return GameData::HaveSetName() ? "TutorialBattleLevel1" : "TutorialChangeName";
    case TUTORIAL_BATTLE_LEVEL_2:
      return "TutorialBattleLevel2";
    case TUTORIAL_LEARN_HERO_UPGRADE:
      return "TutorialHeroUpgrade";
  }
  return {};
}

}  // namespace

bool Introduced(int tutorial) {
  return GameData::IsTutorialShowed(tutorial) || !ui::GuidePort::instance->HasTutorial(tutorial);
}

bool IsGuildTeamDue() {
  return CanJoinTeams() && GameData::GuildData.OpenGuildTeam && !GameData::GetGuildCurrentTeamData().HasMyTeam() &&
         !GameData::IsTutorialShowed(TUTORIAL_UNLOCK_GUILD_TEAM);
}

bool IsGuildSportsDue(bool comesFromTower) {
  return GameData::IsUnlockGuildArena() && battle::startByHomeData.LevelType() != battle::ELevelType::GuildTower &&
         GameData::GuildData.Id != 0 && !GameData::IsTutorialShowed(TUTORIAL_UNLOCK_GUILD_ARENA) && !comesFromTower;
}

bool IsGuildSecondDayDue() {
  const auto& team = GameData::GetGuildCurrentTeamData();
  return CanJoinTeams() && GameData::IsTutorialShowed(TUTORIAL_UNLOCK_GUILD_TEAM) &&
         !GameData::IsTutorialShowed(TUTORIAL_GUILD_TEAM_SECOND_DAY) && team.HasMyTeam() &&
         team.TutorialNextDayStatus();
}

// It gives the first tour a fixed fate, so it waits for the next climb when that tour is won or its fate was paid for.
bool IsTowerLessonDue(const state::wire::GuildBattleInfo& tour) {
  const bool isFirstTour = tour.tour == 1 && tour.rewardBox == 0;
  return isFirstTour && GameData::GetGuildRefreshBuffTime() == 1 && !Introduced(TUTORIAL_GUILD_TEAM_CRUSADE_TOWER);
}

std::string_view DueTutorial(bool comesFromTower) {
  const int step = GameData::GetCurrentTutorial();
  if (const std::string_view guided = GuidedStart(step); !guided.empty() && ui::GuidePort::instance->HasTutorial(step))
    return guided;
  for (const Lesson& lesson : Lessons) {
    if (Introduced(lesson.id) || !lesson.isUnlocked()) continue;
    // The world map gives this one to a player who is on his way there.
    return lesson.id == TUTORIAL_UNLOCK_ELITE_LEVEL && endBattleData.ShowEliteLevels ? "" : lesson.className;
  }
  return IsGuildSportsDue(comesFromTower) ? "TutorialUnlockGuildSports" : "";
}

}  // namespace features
