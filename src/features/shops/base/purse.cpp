/*
 * Keeps a label in step with the amount of one item by comparing, on each Update(), what the
 * player holds now with what was seen last. The goal is the preview if there is one, else the held
 * amount, and a change of goal starts or redirects a single roll.
 */
#include "features/shops/base/purse.h"

#include "data/tables/Item.h"
#include "state/game_data.h"
#include "ui/items/icons.h"
#include "ui/sound/sfx_manager.h"

namespace features {

COMPONENT(features::WidgetPurse, engine::Component)

std::string PriceIcon(int currency) {
  const std::string icon = ui::UIHelper::GetCurrencySprite(currency);
  return icon.empty() ? data::ItemCsvData::UISpriteIcon(currency) : icon;
}

void WidgetPurse::SetItem(int id) {
  item = id;
  if (icon) icon->name = PriceIcon(id);
  // A roll still under way would go on writing the old item's numbers over the new one's.
  mRoll.Kill();
  mPreview.reset();
  mHeld = mGoal = state::GameData::ItemCount(id);
  Write(mHeld);
}

void WidgetPurse::Preview(std::optional<int> left) { mPreview = left; }

void WidgetPurse::Update() {
  constexpr float Seconds = 0.5f;
  // Holding 100 with a preview of 70, a purchase that leaves 70 drops the preview, but the goal
  // stays 70 and nothing rolls twice.
  if (const int held = state::GameData::ItemCount(item); std::exchange(mHeld, held) != held) mPreview.reset();
  const int goal = mPreview.value_or(mHeld), before = std::exchange(mGoal, goal);
  if (goal == before) return;
  if (goal > before && riseSound != 0) ui::SFXManager::Instance().Play(riseSound);
  if (mRoll.Playing()) return mRoll.Retarget(goal, Seconds);
  // Starts from the number on the label, which may differ from the amount held.
  mRoll = engine::CountTo(this, mShown, goal, Seconds, [this](int shown) { Write(shown); })
              .Eased(engine::Ease::Linear)
              .Delay(0.1f);
}

void WidgetPurse::Write(int shown) {
  mShown = shown;
  amount->text = std::to_string(shown);
}

}  // namespace features
