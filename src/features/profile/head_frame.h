// The player chooses the head and the frame that others see beside his name. The server says which he has earned.
#pragma once
#include "engine/widgets/list.h"
#include "features/profile/player_icons.h"
#include "ui/boxes/tooltip.h"
#include "ui/view.h"

namespace features {

// The rows of PlayerInfo as the view lists them.
struct HeadFrameChoices {
  struct Choice {
    bool operator==(const Choice&) const = default;
    int id = 0;
    bool unlocked = false;
  };
  std::vector<Choice> normalHeads;              // in the table's order
  std::vector<Choice> heroHeads, specialHeads;  // the unlocked ones first
  std::vector<Choice> unlockedFrames, lockedFrames;

  explicit HeadFrameChoices(const state::wire::PlayerHeadFrame& owned);
};

// A cell of the view: a head, or a frame with its name.
class WidgetHeadFrameItem : public engine::Component {
 public:
  PART(engine::Button, button);
  PART(engine::Sprite, spriteOutLine);
  PART(engine::Object, spriteShadow, spriteSelected);
  OPTIONAL_PART(engine::Sprite, spriteIcon);
  OPTIONAL_PART(engine::Label, labelName, labelCondition);
  int id = 0;
};

// Tells how a head is earned.
class WidgetUnlockTip : public ui::Tooltip {
 public:
  PART(engine::Label, labelUnLockTipsText);
  void SetInfo(int head);
};

class ViewSetHeadFrame : public ui::View {
 public:
  PART(WidgetPlayerHead, preview);
  PART(engine::Label, labelPlayerName);
  PART(engine::Toggle, buttonHead, buttonFrame);
  PART(engine::Object, headPanel, framePanel, lockedFramesTitle);
  PART(engine::List, gridHeadNormal, gridHeadHero, gridHeadSpecial, gridFrameUnLock, gridFrameLock);

  void SetInfo(const state::wire::GetHeadFrame::response& response);
  void UpdateInfo() override;  // marks the head and the frame that are in use

 private:
  enum class Kind { Head = 1, Frame };  // as the server numbers them
  using Choices = std::vector<HeadFrameChoices::Choice>;

  void FillHeads(engine::List& grid, const Choices& heads, const char* outline);
  void FillFrames(engine::List& grid, const Choices& frames);
  engine::Routine<> Choose(Kind kind, int id);
};

}  // namespace features
