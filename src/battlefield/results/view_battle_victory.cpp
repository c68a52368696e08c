#include "battlefield/results/view_battle_victory.h"

#include "battlefield/flow/battle_manager.h"
#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "data/tables/texts_battle.h"
#include "engine/scene/tween.h"
#include "features/battle/enter_battle.h"
#include "proto/shared.sproto.h"
#include "state/game_data.h"
#include "ui/sound/sfx_manager.h"

namespace battlefield {

using engine::Ease;
using state::GameData;

VIEW(battlefield::ViewBattleVictory, ui::View, "View/Battle/ViewBattleVictory")
COMPONENT(battlefield::WidgetVictoryHero, engine::Component)

namespace {

// Seconds from the opening.
constexpr float FirstStarAt = 0.3f, BetweenStars = 0.22f, FirstRewardAt = 0.4f, BetweenRewards = 0.07f;
constexpr float ExpRollsFor = 0.8f;

void TellTrackedEquipment(const proto::Records<state::wire::Reward>& rewards) {
  std::int64_t found = 0;
  for (const auto& reward : rewards)
    if (reward->id == features::trackedEquipment.EquipmentId) found += reward->count;
  features::trackedEquipment.TellFound(found);
}

}  // namespace

void WidgetVictoryHero::SetInfo(const state::HeroData& hero, std::int64_t earnExp) {
  slot->SetHeroInfo(hero);
  sliderExp->SetPart(hero.Exp, hero.NextLevelExp());
  labelEarnExp->text = fmt::format("+{}", earnExp);
  labelEarnExp->Show(earnExp > 0);
}

void ViewBattleVictory::SetInfo(const BattleSpoils& spoils) {
  ShowStars(spoils.stars);
  totalRoot->SetActive(spoils.oldPlayer.has_value());
  if (!spoils.oldPlayer) {
    banner->SetPosition({0, 30, 0});
    buttonOK->GetObject().SetPosition({0, -110, 0});
    return;
  }
  ShowPlayer(*spoils.oldPlayer, spoils.earnExp);
  for (std::size_t i = 0; i < heroes.size(); ++i) {
    heroes[i]->Show(i < spoils.heroes.size());
    if (i < spoils.heroes.size()) heroes[i]->SetInfo(*spoils.heroes[i], spoils.earnHeroExp);
  }
  if (spoils.chestWaits) labelNoRewards->text = data::Loc::Str(data::ERId::LOC_BATTLE_CHEST_WAITS);
  ShowRewards(spoils.rewards);
  TellTrackedEquipment(spoils.rewards);
}

void ViewBattleVictory::ShowStars(int count) {
  starsRoot->SetActive(count > 0);
  for (int i = 0; i < std::ssize(stars); ++i) {
    engine::Object& star = *stars[i];
    star.SetActive(false);
    if (i >= count) continue;
    After(FirstStarAt + BetweenStars * float(i),
          {&star, [&star] {
             star.SetActive(true);
             ScaleTo(star, 1, 0.25f).From(engine::Vec3(2.4f)).Eased(Ease::OutBack);
             ui::SFXManager::Instance().Play(data::ERId::SFX_GET_CRYSTAL);
           }});
  }
}

void ViewBattleVictory::ShowPlayer(const state::PlayerData& oldPlayer, std::int64_t earnExp) {
  const state::PlayerData& player = GameData::Player;
  labelLevel->text = std::to_string(player.Level);
  labelEarnExp->text = fmt::format("+{}", earnExp);
  labelEarnExp->Show(earnExp > 0);
  const auto show = [this, full = player.FullExp()](int exp) {
    labelExpProgress->text = fmt::format("{}/{}", exp, full);
    sliderExp->SetPart(exp, full);
  };
  const int from = player.Level == oldPlayer.Level ? oldPlayer.Exp : 0;
  show(from);
  CountTo(this, from, player.Exp, ExpRollsFor, show).Delay(FirstStarAt);
}

// An item that the tables lack costs its own slot alone.
void ViewBattleVictory::ShowRewards(const proto::Records<state::wire::Reward>& rewards) {
  std::size_t shown = 0;
  for (const auto& reward : rewards) {
    if (shown == items.size() || !data::ItemCsvData::Data.contains(reward->id)) continue;
    items[shown]->SetItemInfo(reward->id, reward->count);
    ScaleTo(items[shown]->GetObject(), 1, 0.2f)
        .From(engine::Vec3(0))
        .Eased(Ease::OutBack)
        .Delay(FirstRewardAt + BetweenRewards * float(shown));
    ++shown;
  }
  for (std::size_t i = 0; i < items.size(); ++i) items[i]->Show(i < shown);
  labelNoRewards->Show(shown == 0);
}

void ViewBattleVictory::OnStart() {
  ui::SFXManager::Instance().Play(data::ERId::SFX_BATTLE_WIN);
  buttonOK->click.Set([] { BattleManager::Instance().LeaveAfterResult(); });
}

}  // namespace battlefield
