// For a player without a guild: the guilds that take members, the search by number, and the form that founds one.
#pragma once
#include "engine/widgets/text_input.h"
#include "features/guild/main/guild_emblem.h"
#include "state/wire.h"
#include "ui/view.h"

namespace features {

class WidgetGuildJoinUnit : public engine::Component {
 public:
  PART(WidgetGuildEmblem, emblem);
  PART(engine::Label, labelName, labelAnnouncement, labelCharacterNum);
  PART(engine::Button, buttonJoin);

  void SetInfo(const state::wire::GuildLitInfo& data, engine::Callback<int64_t> join);
};

class ViewGuildNone : public ui::View {
 public:
  using Guilds = proto::Records<state::wire::GuildLitInfo>;

  PART(engine::Toggle, toggleJoin, toggleCreat, toggleSearch);
  PART(engine::Object, widgetGuildJoin, widgetGuildCreat, widgetGuildSearch);
  PART(WidgetGuildEmblem, banner);

  PART(engine::List, gridJoin, gridSearch);
  PART(engine::Object, noGuilds, noResults);
  PART(engine::TextInput, inputGuildId);
  PART(engine::Button, buttonSearch);

  PART(engine::TextInput, uiInputName);
  PART(WidgetGuildIconPicker, picker);
  PART(engine::Label, labelConsumeGem);
  PART(engine::Button, buttonCreat);

  void OnStart() override;
  void ShowGuilds(engine::List& list, const Guilds& guilds);

 private:
  void ShowPage(engine::Object& page);
  void ShowName();
  engine::Routine<> FetchList();
  engine::Routine<> OnTapSearch();
  engine::Routine<> Join(int64_t guildId);
  engine::Routine<> OnTapCreat();
  void EnterGuild(int greeting);

  bool isOnceJoinRefresh = false;  // the list of guilds is being fetched or has come
};

}  // namespace features
