/*
 * Fills the windows that show a crusade stage's opponents, as one team, a choice of two, or a team
 * already beaten. Each window passes its teams to WidgetCrusadeTeam, which passes each hero to
 * WidgetCrusadeMemberInfo. The windows set the click handlers themselves, and a tap reports the
 * team's number through the caller's callback.
 */
#include "features/challenges/crusade/crusade_details.h"

#include "data/localisation.h"
#include "data/tables/CrusadeChallenge.h"
#include "data/tables/Heroes.h"
#include "ui/items/icons.h"

namespace features {

namespace UIHelper = ui::UIHelper;

COMPONENT(features::WidgetCrusadeMemberInfo, engine::Component)
COMPONENT(features::WidgetCrusadeTeam, engine::Component)
VIEW(features::ViewCrusadeLevelSingleDetail, ui::View, "View/Challenges/ViewCrusadeLevelSingleDetail")
VIEW(features::ViewCrusadeLevelDoubleDetail, ui::View, "View/Challenges/ViewCrusadeLevelDoubleDetail")

static std::string StageTitle(int stage) {
  // Stages count from 1 and the name lookup from 0, so stage 3 takes the name at 2.
  return fmt::format("{} · {}", stage, data::Loc::Str(data::CrusadeChallengeCsvData::NameKey(stage - 1)));
}

void WidgetCrusadeMemberInfo::SetInfo(const state::HeroData& hero, const state::BattleLossTroopDataExtra* losses) {
  spriteIcon->name = UIHelper::GetHeroIcon(hero.Id);
  spriteHeroColor->name = UIHelper::GetHeroBreakColorSprite(hero.Break);
  spriteStar->name = UIHelper::GetHeroSmallStars(hero.Star);
  spriteHeroRank->name = UIHelper::GetHeroRankSmallIconLeft(hero.Id);
  spriteCharacterIcon->name = UIHelper::GetCharacterTypeSpriteIcon(hero.Id);
  labelLevelNum->text = std::to_string(hero.Level);
  // The pointer serves as a yes or no: without losses the bar's parent is hidden, and the bar with
  // it.
  spriteBloodBar->GetObject().Parent()->SetActive(losses);
  const int all = hero.CharacterCount;
  if (!losses) {
    labelTroopsNum->text = std::to_string(all);
    return;
  }
  // A hero counts as fallen when he is dead himself or when his whole troop is, and then the bar
  // is empty whatever the hit points say.
  const bool fallen = losses->HeroDead || losses->AllDead;
  spriteIcon->grey = spriteHeroColor->grey = fallen;
  // With 200 HP and 50 lost the share is 1 - 50/200 = 0.75. The floor of 1 avoids a division by
  // zero, and the clamp holds when the loss exceeds the HP.
  spriteBloodBar->share =
      fallen ? 0 : std::clamp(1 - float(losses->HitPointLose) / float(std::max(hero.HP, 1)), 0.f, 1.f);
  // Soldiers are counted apart from the hero: 30 dead of 100 reads "70/100" even if he has fallen,
  // and "0/100" appears once all are dead.
  labelTroopsNum->text = fmt::format("{}/{}", losses->AllDead ? 0 : std::max(all - losses->DeadNum, 0), all);
}

void WidgetCrusadeTeam::SetInfo(const CrusadeTeam& team, bool isHistory) {
  labelCharaName->text = engine::Text::Escape(team.EnemyPlayerName);
  labelCharaLevel->text = std::to_string(team.EnemyPlayerLevel);
  labelBattlePower->text = std::to_string(team.BattlePower);
  spriteChara->name = UIHelper::GetPlayerHead(team.EnemyPlayerHead);
  spriteFrame->name = UIHelper::GetPlayerFrame(team.EnemyPlayerFrame);
  buttonChallenge->Show(!isHistory);
  buttonChallenge->SetEnabled(!team.GroupData.empty());  // the server has left this team out
  spriteMissionComoleted->SetActive(isHistory);
  for (size_t i = 0; i < memberInfo.size(); ++i) {
    // Slots beyond the team's size get no hero and are hidden, as are those whose HeroData is
    // null.
    const auto hero = i < team.GroupData.size() ? team.GroupData[i].HeroData() : nullptr;
    memberInfo[i]->Show(hero != nullptr);
    if (!hero) continue;
    // A beaten team is shown without its losses, so its heroes appear at full strength.
    memberInfo[i]->SetInfo(*hero, isHistory ? nullptr : &team.GroupData[i].LossData);
    // The first slot's hero supplies the large portrait. If that slot is empty, the picture is
    // left as it was.
    if (i == 0) pictureLeader->SetPath("Portrait/" + data::HeroesCsvData::UISpritePoseName(hero->Id));
  }
}

void ViewCrusadeLevelSingleDetail::SetInfo(int stage, const CrusadeTeam& battle, engine::Callback<int> challenge) {
  labelStage->text = StageTitle(stage);
  team->SetInfo(battle, false);
  // There is only one team here, so the callback gets 1.
  team->buttonChallenge->click.Set(this, [challenge] { challenge(1); });
}

void ViewCrusadeLevelSingleDetail::SetInfoHistory(int stage, const CrusadeTeam& beaten) {
  labelStage->text = StageTitle(stage);
  // As history the team's challenge button is hidden, so no click handler is needed.
  team->SetInfo(beaten, true);
}

void ViewCrusadeLevelDoubleDetail::SetInfo(int stage, int selectIndex, const std::vector<CrusadeTeam>& battles,
                                           engine::Callback<int> challenge) {
  labelStage->text = StageTitle(stage);
  for (int number = 1; number <= std::ssize(teams); ++number) {
    WidgetCrusadeTeam& team = *teams[number - 1];
    // Enables the button of a team that has members, so the locking below must come after it. `at`
    // throws if there are fewer battles than team widgets.
    team.SetInfo(battles.at(number - 1), false);
    team.buttonChallenge->click.Set(this, [challenge, number] { challenge(number); });
    // With 0 no team has been fought and both stay open. With 1, team 2 is disabled and drawn at
    // half opacity.
    if (selectIndex == 0 || selectIndex == number) continue;
    team.buttonChallenge->SetEnabled(false);
    team.Get<engine::Widget>()->alpha = 0.5f;
  }
}

}  // namespace features
