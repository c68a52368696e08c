#include "features/events/lovehero/love_hero_page.h"

#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Sfx.h"
#include "features/events/lovehero/vadida.h"
#include "features/rewards/view_reward_helper.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "state/terms.h"
#include "ui/sound/sfx_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetPageLoveHeroReward, engine::Component)

bool WidgetPageLoveHeroReward::HasReward() { return GameData::GetLoveHeroRewardable() < GameData::GetLoveHeroHeart(); }

bool WidgetPageLoveHeroReward::IsComplete() {
  return GameData::GetLoveHeroHeart() >= state::terms::MostHearts && !HasReward();
}

void WidgetPageLoveHeroReward::Started() {
  buttonReceive->click.Set(this, &WidgetPageLoveHeroReward::OnTapReceive);
  rewardIcon->SetItemInfo(ITEM_EMBLEM_VADIDA);
  for (int i = 0; i < std::min<int>(GameData::GetLoveHeroHeart(), hearts.size()); ++i) hearts[i]->Play(400);
  mVadida = &engine::Templates::Make<VadidaEventAnimation>("Heroes/Model/vadida_event", avatarPos.Get());
  mVadida->loveChanged.Add(this, &WidgetPageLoveHeroReward::UpdateLoveSlider);
  mVadida->kissEnded.Add(this, [this] { Run(OnTapReceiveHeart()); });
  UpdateInfo();
  UpdateLoveSlider(0);
}

void WidgetPageLoveHeroReward::UpdateInfo() {
  const int won = GameData::GetLoveHeroHeart();
  const bool canTouch = GameData::CanLoveHero(), owned = GameData::Hero(HERO_VADIDA) != nullptr;
  labelSatisfaction->text = fmt::format("{}/{}", won, state::terms::MostHearts);
  labelSatisfaction->Show(won < state::terms::MostHearts);
  loveMax->SetActive(won >= state::terms::MostHearts);

  const bool offers = won < 2 || HasReward() || canTouch;
  buttonReceive->Show(offers);
  buttonReceive->SetEnabled(HasReward());
  rewardIcon->Show(offers);
  canSummonTips->Show(!offers);
  canSummonTips->text = Loc::Str(owned ? LOC_TXT_VADIDA_3 : LOC_TXT_VADIDA_4);

  const int waiting = won >= state::terms::MostHearts ? LOC_PAN_EVENT_VADIDA_TIPS_5 : LOC_PAN_EVENT_VADIDA_TIPS_6;
  const int next = canTouch ? LOC_PAN_EVENT_VADIDA_TIPS_2 : waiting;
  loveText->text = Loc::Str(HasReward() ? LOC_PAN_EVENT_VADIDA_TIPS_4 : next);
  mVadida->UpdateInfo(canTouch, owned, HasReward());
}

void WidgetPageLoveHeroReward::UpdateLoveSlider(float value) {
  loveSlider->SetValue(value);
  loveSlider->Show(value > 0);
  loveText->Show(value <= 0);
}

engine::Routine<> WidgetPageLoveHeroReward::OnTapReceiveHeart() {
  UpdateLoveSlider(0);
  const int64_t now = core::TimeUtility::ToServerTime(core::TimeClock::Now());
  const auto answer = co_await state::Ask<state::wire::ReceiveLoveHeroHeart>({.time = now});
  UpdateInfo();  // after a failure, the innkeeper can be rubbed again
  if (!answer) co_return;
  ui::SFXManager::Instance().Play(SFX_CARD_HERO_APPEAR);
  hearts.at(std::clamp<int>(GameData::GetLoveHeroHeart(), 1, hearts.size()) - 1)->Play(300);
}

engine::Routine<> WidgetPageLoveHeroReward::OnTapReceive() {
  const auto answer = co_await state::Ask<state::wire::ReceiveLoveHeroReward>({});
  if (!answer) co_return;
  UpdateInfo();
  ViewRewardHelper::ShowReward(answer.before, answer->rewards, {}, {}, true);
}

}  // namespace features
