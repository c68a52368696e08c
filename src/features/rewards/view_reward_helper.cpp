#include "features/rewards/view_reward_helper.h"

#include "data/tables/Heroes.h"
#include "engine/base/log.h"
#include "features/rewards/view_rewards.h"
#include "ui/ports/hero_port.h"
#include "ui/view_manager.h"

namespace features {
namespace {

struct Hero {
  int id, pennants;  // 0: he is new
};

struct Gains {
  std::vector<Hero> newHeroes, pennants;
  Items items;
  SparGroups spars;
};

Gains Sort(const ViewRewardHelper::Rewards& rewards) {
  Gains gains;
  for (const auto& reward : rewards) {
    if (reward->HasHero() && !data::HeroesCsvData::Data.contains(int(reward->hero->id)))
      engine::Log::Warning("Left the unknown hero {} out of the rewards", reward->hero->id);
    else if (reward->HasHero() && reward->HasId())
      gains.pennants.push_back({int(reward->hero->id), int(reward->count)});
    else if (reward->HasHero())
      gains.newHeroes.push_back({int(reward->hero->id), 0});
    if (reward->HasSpars()) {
      auto& group = gains.spars.emplace_back();
      for (const auto& spar : reward->spars) group.push_back(*spar);
    } else if (reward->HasId()) {
      gains.items.push_back({.id = reward->id, .count = reward->count});
    }
  }
  return gains;
}

void ShowHeroes(std::vector<Hero> heroes, size_t next, std::function<void()> ended) {
  if (next == heroes.size()) return ended();
  const Hero hero = heroes[next];
  ui::HeroPort::instance->ShowNewHero(hero.id, hero.pennants, [=] { ShowHeroes(heroes, next + 1, ended); });
}

}  // namespace

void ViewRewardHelper::ShowReward(const state::PlayerData& oldPlayer, const Rewards& rewards, engine::Callback<> heroes,
                                  engine::Callback<> items, bool isLoveHeroReward) {
  const Gains gains = Sort(rewards);
  std::vector<Hero> all = gains.newHeroes;
  all.insert(all.end(), gains.pennants.begin(), gains.pennants.end());
  ShowHeroes(all, 0, [=, hasNoRoom = rewards.empty()] {
    engine::Guard("reward callback", heroes);
    auto& view = ui::ViewManager::Show<ViewRewards>();
    if (isLoveHeroReward) view.GetObject().SetPosition(view.GetObject().Position() + engine::Vec3(0, 0, -500));
    view.SetInfo(gains.items, gains.spars, oldPlayer);
    view.noRoom->SetActive(hasNoRoom);
    view.afterClose.Add(items);
  });
}

void ViewRewardHelper::ShowRewardPopup(const state::PlayerData& oldPlayer, const Rewards& rewards) {
  const Gains gains = Sort(rewards);
  ui::ViewManager::Show<ViewRewardsPopup>().SetInfo(gains.items, gains.spars, oldPlayer);
}

}  // namespace features
