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
  PART(engine::Object, mineBonus);  // an empty object above the name, into which the mine puts its own widgets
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
  int FIELD(unlockLevel, 0);               // for the kind Future: the level that the building names when it is tapped
  std::string FIELD(clickSound);           // a row of Sfx; empty: none
  engine::Event<> onClick;

  void OnTap() override;

  void CreateNameTag();  // once, when the scene starts
  void Init();           // call it at each entry into the base: covers or hides buildings that are not yet revealed

  bool IsUnlock() const;
  bool IsRevealed() const;  // unlocked, and its tutorial has introduced it

  BuildingNameTag* Tag() const { return mTag.Get(); }    // null for kinds without a name
  engine::Object* Tree() const { return mTrees.Get(); }  // the trees that hide it until its tutorial

  // Without a name tag these do nothing.
  void UpdateBuildName();
  void UpdateExporeTreasure();
  void ShowTip(const std::string& text);  // with the default red dot
  void ShowTip(EventRedPointPos position);
  void HideTip();  // also hides both red dots
  void SetRewardableState(bool hasReward);
  void SetEventState(bool hasEvent);

  void Shown() override;
  void Hidden() override;

 private:
  void UpdateCountdown();

  engine::Ref<BuildingNameTag> mTag;
  engine::Ref<engine::Object> mTrees;
  core::DateTime mAlreadyEndTime{};  // when the bonus of the dig ends
};

}  // namespace features
