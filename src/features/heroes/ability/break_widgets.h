// The kit on the ability page: its places, their tooltip, and the gains that rise when a piece is fitted.
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "features/heroes/ability/break_kit.h"

namespace features {

// Lets the gains rise one after another: the hero's first, summed by attribute, then his troop's.
class HeroBreakAttributeBoostMgr : public engine::Component {
 public:
  engine::Template FIELD(label);  // a WidgetHeroBreakAttributeBoost; it floats up with group 0

  void Add(const BreakPiece& piece);
  void Play();  // gains that come while it plays join the queue
  void Clear();

 private:
  struct Gain {
    std::string name;
    int value;
  };
  engine::Routine<> Raise();

  std::vector<Gain> mHeroQueue, mCharacterQueue;
  bool mRaising = false;
};

class WidgetHeroBreakAttributeBoost : public engine::Component {
 public:
  PART(engine::Label, labelDes, labelVal);
};

class WidgetHeroBreakItem : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon, spriteColor, spriteEnough, spriteNotEnough, spriteBlack, spriteLock);
  PART(engine::Label, labelCount);
  PART(engine::Button, button);

  void SetInfo(const BreakPiece& piece, HeroBreakAttributeBoostMgr& boosts);
  const BreakPiece& Piece() const { return mPiece; }
  int Id() const { return mPiece.item; }
  void SetBreakable(bool breakable);  // starts or stops its pulsing (group 160)
  void AddEquipAnim();                // the piece flashes (group 150); Play() of the manager shows its gains

 private:
  BreakPiece mPiece;
  engine::Ref<HeroBreakAttributeBoostMgr> mBoosts;
};

// A press beside its card closes it, and still reaches what it hits.
class WidgetHeroBreakItemTooltip : public engine::Touchable {
 public:
  PART(engine::Object, card, arrow);
  PART(engine::Sprite, spriteIcon, spriteColor);
  PART(engine::Label, labelName, labelAttributeName, labelAttributeValue, labelCharacterAttributeName,
       labelCharacterAttributeValue);
  PART(engine::Label, labelCurrentNum, labelRequireNum, labelRequreHeroLevel);
  PART(engine::Button, buttonGet, buttonEquip, buttonClose);

  void Open(const WidgetHeroBreakItem& slot, engine::Callback<> equip);
  bool PassesOn(const engine::Press& press) override;

 private:
  engine::Ref<engine::Object> mSlot;
};

}  // namespace features
