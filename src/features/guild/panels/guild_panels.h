// Three panels of the guild's hall: the leader's settings, the log, and the requests to join.
#pragma once
#include "engine/widgets/text_input.h"
#include "features/guild/main/guild_emblem.h"
#include "state/wire.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetGuildSetting : public engine::Component {
 public:
  static constexpr int MinLevelLimit = 30, MaxLevelLimit = 70;

  PART(WidgetGuildIconPicker, picker);
  PART(engine::TextInput, inputAnnouncement);
  PART(engine::Label, labelVerifyDes, labelLevelLimit);
  PART(engine::Button, buttonVerifyLeft, buttonVerifyRight, buttonLevelLimitLeft, buttonLevelLimitRight);
  PART(engine::Button, buttonDesmissedGuild, buttonBack, buttonConfirm);

  // What the server accepts is written into `data` before `closed` runs.
  void SetInfo(std::shared_ptr<state::wire::GuildInfo> data, engine::Callback<> closed);

 private:
  void SetOpen(bool isOpen);
  void SetLevelLimit(int level);
  engine::Routine<> OnTapConfirm();
  engine::Routine<> OnTapDismiss();
  void Close();

  std::shared_ptr<state::wire::GuildInfo> mGuild;
  engine::Callback<> mClosed;
  bool mIsOpen = true;
  int mLevelLimit = MinLevelLimit;  // only shown: no call carries it
};

class WidgetGuildLogUnit : public engine::Component {
 public:
  PART(engine::Label, labelDate, labelDes);
};

class WidgetGuildLog : public ui::WidgetPlayTween {
 public:
  PART(engine::List, tabelLog);

  using WidgetPlayTween::SetInfo;
  void SetInfo(const proto::Records<state::wire::GuildLogDateInfo>& logs);
};

// The server knows no requests: an open guild takes whoever comes. So the rows stay empty.
class WidgetGuildAccess : public ui::WidgetPlayTween {
 public:
  PART(engine::List, gridAccess);

  using WidgetPlayTween::SetInfo;
  void SetInfo();
};

}  // namespace features
