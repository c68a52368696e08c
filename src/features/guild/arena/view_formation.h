// Spreads the player's heroes over his three line-ups of the guild arena. It edits a copy, which is saved when the
// player leaves or goes on to place the troops on the field.
#pragma once
#include "engine/widgets/list.h"
#include "features/guild/arena/ring_rules.h"
#include "ui/view.h"

namespace features {

class WidgetGuildArenaTroop;

class ViewGuildArenaFormation : public ui::View {
 public:
  std::vector<engine::Ref<WidgetGuildArenaTroop>> FIELD(formations);
  PART(engine::List, gridMyHeroes);
  PART(engine::Button, buttonDismiss, buttonPosition);
  PART(engine::Object, availableSlotMark);
  engine::Event<const guild_arena::Troops&> OnSetFormation;  // carries the line-ups as the server has stored them

  void SetInfo(const guild_arena::Troops& troops);
  bool IsHeroOn(int heroId) const;
  void AddToFormation(int heroId);  // to the first line-up with room
  void RemoveHero(size_t troop, size_t place);

 private:
  void InitMyHeroes();
  void ShowTroops();
  bool RefuseEmptyTroop() const;
  engine::Routine<bool> SaveFormation();
  engine::Routine<> OnTapDismiss();
  engine::Routine<> OnTapPosition();

  guild_arena::Troops mFightHeroes;
  bool mDirty = false;
  int mFailedSaves = 0;
};

}  // namespace features
