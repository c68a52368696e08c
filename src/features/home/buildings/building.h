// A building of the home base: it answers taps, and has a name tag on the HUD with its lock, red dots and tip.
#pragma once
#include <string>

#include "core/time_clock.h"
#include "engine/scene/type.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/label.h"
#include "features/home/camera/home_input.h"

namespace features {

// The widgets of a name tag. Its building fills them.
class BuildingNameTag : public engine::Component {
 public:
  PART(engine::Object, namePlate, lockedPlate, tipPlate);
  PART(engine::Label, labelName, labelNameDisable, labelUnlockLevel, labelTip);
  PART(engine::Object, redPoint, redPointFour, reward);
  PART(engine::Object, knightInnBonus);
  PART(engine::Label, labelBonus, labelBonusTime);
  PART(engine::Object, mineBonus);  // empty, just above the name; the mine puts its output there
  PART(engine::Button, button);
};

class Building : public HomeTappable {
 public:
  enum class Type {
    None,
    Battle,
    MailBox,
    TroopsChallenge,
    CorpsChallenge,
    CrusadeChallenge,
    Arena,
    ExploreTreasure,
    Shop,
    Guild,
    Rank,
    ArenaTopRank,
    Mine,
    Future = 1000
  };
  BOOST_DESCRIBE_NESTED_ENUM(Type, None, Battle, MailBox, TroopsChallenge, CorpsChallenge, CrusadeChallenge, Arena,
                             ExploreTreasure, Shop, Guild, Rank, ArenaTopRank, Mine, Future)
  enum class EventRedPointPos { DEFAULT = 1, INDEX_FOUR };

  Type FIELD(kind, Type::None);
  OPTIONAL_PART(engine::Object, namePos);  // where the tag floats; without it, at the building's own place
  int FIELD(unlockLevel, 0);               // that a building of the kind Future names when it is tapped
  std::string FIELD(clickSound);           // a row of Sfx; empty: none
  engine::Event<> onClick;

  void OnTap() override;

  void CreateNameTag();  // once, when the scene starts
  void Init();           // at the entry: covers or hides what has not been revealed

  bool IsUnlock() const;
  bool IsRevealed() const;  // unlocked, and its tutorial has introduced it

  BuildingNameTag* Tag() const { return mTag.Get(); }    // null for kinds without a name
  engine::Object* Tree() const { return mTrees.Get(); }  // the thicket over it; its tutorial takes that away

  // Without a name tag these do nothing.
  void UpdateBuildName();
  void UpdateExporeTreasure();
  void ShowTip(const std::string& text);  // with the default red dot
  void ShowTip(EventRedPointPos position);
  void HideTip();  // and both red dots
  void SetRewardableState(bool hasReward);
  void SetEventState(bool hasEvent);

  void Shown() override;
  void Hidden() override;

 private:
  void UpdateCountdown();

  engine::Ref<BuildingNameTag> mTag;
  engine::Ref<engine::Object> mTrees;
  core::DateTime mAlreadyEndTime{};  // of the dig's bonus
};

}  // namespace features
