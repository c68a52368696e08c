// A guild's coat of arms, alone in lists and on a hanging banner, and the sheet to choose one from.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"

namespace features {

// Widget/Guild/Emblem (64 x 64; scale it) and Widget/Guild/Banner (240 x 330, with the name).
class WidgetGuildEmblem : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon);
  OPTIONAL_PART(engine::Label, labelName);

  void SetInfo(int flag);  // row of GuildHeadportrait; the first stands in for an unknown one
};

class WidgetGuildIcon : public engine::Component {
 public:
  PART(engine::Toggle, toggleIcon);
  PART(engine::Sprite, spriteIcon);

  void SetInfo(int id, engine::Callback<int> toggleChange);  // `toggleChange` runs each time the icon is turned on
  int Id() const { return mIconId; }

 private:
  int mIconId = 0;
};

// All guilds' arms in the order of their table.
class WidgetGuildIconPicker : public engine::Component {
 public:
  PART(engine::List, gridIcon);
  PART(WidgetGuildEmblem, preview);

  void SetInfo(int chosen);
  int Chosen() const { return mGuildIconId; }

 private:
  void Choose(int id);
  int mGuildIconId = 1;
};

}  // namespace features
