/*
 * Makes the battle texts from cues, finds them again by id, and keeps them from covering each
 * other. Create() puts each text under this object and in mAllText, where later cues look it up to
 * add damage or end it. Each frame LateUpdate() gives the texts their room in order of rank and
 * then places them. A text leaves through Remove(), or with all the others in Clear().
 */
#include "battlefield/texts/battle_text_manager.h"

#include <algorithm>
#include <ranges>

#include "battle/core/battle_object.h"
#include "battle/map/map_helper.h"
#include "battlefield/texts/battle_text_kinds.h"
#include "data/tables/BattleText.h"
#include "engine/base/guard.h"
#include "engine/base/random.h"
#include "engine/scene/templates.h"

COMPONENT(battlefield::BattleTextManager, engine::Component)

namespace battlefield {

using data::BattleTextCsvData;

float LiftAbove(engine::Rect bounds, float least, std::span<const engine::Rect> placed) {
  float lift = least;
  // Rising above one rectangle can bring the text into another that was already passed, so the
  // search repeats until a round changes nothing. A text from 0 to 10, with others at 12 to 20 and
  // 0 to 10 in the same column, rises to 10 in the first round and to 20 in the second. Edges that
  // only touch do not count as covering.
  for (bool hasRisen = true; hasRisen;) {
    hasRisen = false;
    for (const engine::Rect& other : placed) {
      const float above = other.top - bounds.bottom;
      const bool isBeside = bounds.right <= other.left || bounds.left >= other.right;
      if (isBeside || lift >= above || bounds.top + lift <= other.bottom) continue;
      lift = above;
      hasRisen = true;
    }
  }
  return lift;
}

BattleText* BattleTextManager::Create(const battle::cue::Text& cue) {
  BattleText* text = nullptr;
  engine::Guard("battle text", [&] {
    const std::string path = "InGameHud/BattleText/" + std::string(BattleTextCsvData::PrefabName(cue.rid));
    text = &engine::Templates::Make<BattleText>(path, &GetObject());
    // Listed before Init(), so that a text whose Init() throws can still be found and removed.
    mAllText.push_back({text, cue.id});
    // The place must be set before Init(), because the drifts count from it.
    text->position = battle::MapHelper::MapToWorld(cue.mapPos, cue.height) +
                     engine::Random::InSphere() * BattleTextCsvData::Randomness(cue.rid);
    text->Init({cue.first, cue.second}, cue.delay);
  });
  return text;
}

BattleText* BattleTextManager::CreateDamage(const battle::cue::DamageText& cue) {
  // The place is read once: the text does not follow the object when it moves on.
  return Create({.rid = cue.rid, .first = {cue.damage}, .mapPos = cue.object->MapPos(), .height = cue.object->Height});
}

BattleText* BattleTextManager::TextOf(battle::TextId id) const {
  const auto found = std::ranges::find(mAllText, id, &Entry::id);
  // None is no one's id, so it must not match a text that was made without one.
  return id == battle::TextId::None || found == mAllText.end() ? nullptr : found->text.Get();
}

void BattleTextManager::AddDamage(const battle::cue::AddToText& cue) {
  if (auto* const total = dynamic_cast<BattleTextIncrementalTotalDamage*>(TextOf(cue.id))) total->AddDamage(cue.damage);
}

void BattleTextManager::Kill(const battle::cue::EndText& cue) {
  BattleText* const text = TextOf(cue.id);
  // A running total fades out after the delay; another kind goes at once.
  if (auto* const total = dynamic_cast<BattleTextIncrementalTotalDamage*>(text))
    total->Kill(cue.delay);
  else if (text)
    Remove(*text);
}

void BattleTextManager::Remove(BattleText& text) {
  // The entry goes first, while the text still exists. This changes mAllText, so do not call it
  // from a loop over that list.
  std::erase_if(mAllText, [&](const Entry& entry) { return entry.text == &text; });
  text.GetObject().DestroyNow();
}

void BattleTextManager::Pause() const {
  for (const Entry& entry : mAllText) entry.text->Pause();
}

void BattleTextManager::Play() const {
  for (const Entry& entry : mAllText) entry.text->Play();
}

void BattleTextManager::Clear() {
  mAllText.clear();
  GetObject().DestroyChildrenNow();
}

void BattleTextManager::LateUpdate() {
  constexpr float HighestLift = 150;  // interface units; further from its place a text would mislead, and goes
  const engine::Camera* const camera = engine::Camera::Main();
  if (!camera) return;
  std::vector<BattleText*> texts;
  // Newest first. The stable sort keeps this order within a rank, so the older text finds the room
  // taken and moves up.
  for (const Entry& entry : mAllText | std::views::reverse)
    if (entry.text->Running()) texts.push_back(entry.text.Get());
  std::ranges::stable_sort(texts, std::greater(), &BattleText::rank);

  std::vector<engine::Rect> placed;
  for (BattleText* const text : texts) {
    const engine::Rect bounds = text->Bounds(*camera);
    // The search starts from the lift it already has, so a text does not sink back when the one
    // below it goes.
    text->lift = LiftAbove(bounds, text->lift, placed);
    // At a lift of 160, a text of rank 2 is removed and one of rank 3 stays.
    if (text->lift > HighestLift && text->rank < BattleText::KeptRank) {
      Remove(*text);
      continue;
    }
    placed.push_back({bounds.left, bounds.bottom + text->lift, bounds.right, bounds.top + text->lift});
    text->Place(*camera);
  }
}

}  // namespace battlefield
