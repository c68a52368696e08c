// Makes the records of the BattleText table float over the field, and keeps them from covering each other. It sits on
// the map's child "BattleText". Texts are not pooled: each is a fresh copy of its template.
#pragma once
#include <span>
#include <vector>

#include "battle/presentation.h"
#include "battlefield/flow/battle_part.h"
#include "battlefield/texts/battle_text.h"
#include "engine/scene/singleton.h"

namespace battlefield {

class BattleTextIncrementalTotalDamage;

// Returns how far `bounds` must rise, at least by `least`, so that it covers none of `placed`.
float LiftAbove(engine::Rect bounds, float least, std::span<const engine::Rect> placed);

class BattleTextManager : public engine::SceneSingleton<BattleTextManager>, public BattlePart {
 public:
  // Make a text. Errors are logged, not thrown. Return null without the record or its template; a text that rejects its
  // data stays.
  BattleText* Create(const battle::cue::Text& cue);
  BattleText* CreateDamage(const battle::cue::DamageText& cue);
  // Both do nothing when the text is gone.
  void AddDamage(const battle::cue::AddToText& cue);
  void Kill(const battle::cue::EndText& cue);

  void Remove(BattleText& text);
  void Pause() const;
  void Play() const;
  void Clear();  // removes all texts, also running totals and texts that wait for their start
  int Count() const { return static_cast<int>(mAllText.size()); }

  void LateUpdate() override;  // after the camera has moved
  void OnPause(bool paused) override { paused ? Pause() : Play(); }
  void OnDeinitBattle() override { Clear(); }

 private:
  struct Entry {
    engine::Ref<BattleText> text;
    battle::TextId id;
  };
  BattleText* TextOf(battle::TextId id) const;

  std::vector<Entry> mAllText;  // the oldest first
};

}  // namespace battlefield
