/*
 * Shows a player without a guild three pages, one visible at a time: guilds to join, the founding
 * form and a search by number. Toggles choose the page through ShowPage, which also starts the
 * fetch of the join list if it is still needed. Both lists are filled by ShowGuilds, whose rows
 * hand their guild id back to Join. Joining and founding both end in EnterGuild, which closes this
 * view and lets the home HUD open the guild.
 */
#include "features/guild/main/view_guild_none.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_guild.h"
#include "features/guild/main/guild_rules.h"
#include "features/home/hud/home_hud.h"
#include "features/profile/set_name.h"
#include "features/shops/base/purchase.h"
#include "features/shops/base/shop_widgets.h"
#include "net/errors.h"
#include "proto/guild.sproto.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;
namespace wire = state::wire;

COMPONENT(features::WidgetGuildJoinUnit, engine::Component)
VIEW(features::ViewGuildNone, ui::View, "View/Guild/ViewGuildNone")

static const bool noGuildProvided =
    Screens::Provide<screen::GuildNone>([](const screen::GuildNone&) { return &ViewManager::Show<ViewGuildNone>(); });

void WidgetGuildJoinUnit::SetInfo(const wire::GuildLitInfo& data, engine::Callback<int64_t> join) {
  emblem->SetInfo(data.flag);
  labelName->text = data.name;
  labelAnnouncement->text = data.announcement;
  labelCharacterNum->text = guild::MemberCount(data.memberCount);
  const bool isFull = data.memberCount >= guild::MostMembers;
  if (isFull) labelCharacterNum->colour = ui::UIHelper::RED_COLOR;
  // The handler keeps its own copies of the id and of `isFull`, because `data` is only a reference
  // and need not live until the tap. A full guild's button still answers, but with a toast and
  // without a call to the server.
  buttonJoin->click.Set(this, [isFull, join, id = +data.id] {
    isFull ? ViewManager::RedMessage(Loc::Str(LOC_GUILD_PROMPT_MAX)) : join(id);
  });
}

void ViewGuildNone::OnStart() {
  // The handlers capture the page as a plain pointer and not through the pair, since the list of
  // pairs is gone once the loop ends.
  for (const auto& [toggle, page] : {std::pair(toggleJoin, widgetGuildJoin), std::pair(toggleCreat, widgetGuildCreat),
                                     std::pair(toggleSearch, widgetGuildSearch)})
    toggle->changed.Set(this, [this, shown = page.Get()](bool on) {
      if (on) ShowPage(*shown);
    });
  buttonSearch->click.Set(this, &ViewGuildNone::OnTapSearch);
  inputGuildId->submitted.Set(this, &ViewGuildNone::OnTapSearch);
  buttonCreat->click.Set(this, &ViewGuildNone::OnTapCreat);
  uiInputName->changed.Set(this, &ViewGuildNone::ShowName);
  // Selects flag 1 to begin with, so that OnTapCreat has a choice to send even if the player never
  // touches the picker.
  picker->SetInfo(1);
  ShowName();
  if (HomeHUD* hud = HomeHUD::Find()) buttonClose->click.Once(hud, &HomeHUD::DelayShowTutorial);
}

void ViewGuildNone::ShowPage(engine::Object& page) {
  for (const auto& each : {widgetGuildJoin, widgetGuildCreat, widgetGuildSearch}) each->SetActive(each.Get() == &page);
  // The price is drawn again at each change of page, so its colour follows the gems the player
  // holds at that moment.
  ShowPrice(*labelConsumeGem, guild::GemsToFound, GameData::Player.Gem >= guild::GemsToFound);
  if (&page == widgetGuildJoin.Get() && !isOnceJoinRefresh) Run(FetchList());
}

void ViewGuildNone::ShowName() {
  banner->labelName->text =
      uiInputName->GetText().empty() ? Loc::Str(LOC_GUILD_YOUR_NAME_HERE) : uiInputName->GetText();
}

void ViewGuildNone::ShowGuilds(engine::List& list, const Guilds& guilds) {
  int place = 0;
  list.Fill<WidgetGuildJoinUnit>(guilds, [&](WidgetGuildJoinUnit& row, const auto& one) {
    row.GetObject().name = fmt::format("Guild{}", ++place);
    row.SetInfo(*one, {this, &ViewGuildNone::Join});
  });
  (&list == gridJoin.Get() ? noGuilds : noResults)->SetActive(guilds.empty());
}

engine::Routine<> ViewGuildNone::FetchList() {
  // Set before the wait, so that coming back to the page while the call runs does not start a
  // second one. Afterwards it holds the outcome: a failure puts it back to false, and the next
  // visit to the page asks again.
  isOnceJoinRefresh = true;
  const auto answer = co_await state::Ask<wire::GuildSearch>({.type = 0});
  isOnceJoinRefresh = bool(answer);
  if (answer) ShowGuilds(*gridJoin, answer->guilds);
}

engine::Routine<> ViewGuildNone::OnTapSearch() {
  const int64_t number = inputGuildId->Number();
  // A number that does not fit 32 bits is sent as 0 and not cut down to some other guild's number:
  // 3000000000 becomes 0, while 1234 is sent as it is.
  const auto answer =
      co_await state::Ask<wire::GuildSearch>({.guildId = std::in_range<int32_t>(number) ? number : 0, .type = 1});
  if (!answer) co_return;
  ShowGuilds(*gridSearch, answer->guilds);
  if (answer->guilds.empty()) ViewManager::RedMessage(Loc::Str(LOC_GUILD_LOG_SEARCH));
}

engine::Routine<> ViewGuildNone::Join(int64_t guildId) {
  const auto enter = [](const wire::GuildJoin::response&, int64_t id) { GameData::UpdateGuildId(id); };
  // The expected codes are refusals that get their own text below. `enter` receives `guildId` as
  // an extra argument of Ask and stores it in GameData, which must be done before EnterGuild leads
  // the player on to the guild.
  const auto answer = co_await state::Ask<wire::GuildJoin>({.guildId = guildId}, enter, guildId)
                          .Expect(net::GUILD_IS_FULL)
                          .Expect(net::GUILD_NOT_EXIST)
                          .Expect(net::GUILD_NOT_OPEN)
                          .Expect(net::GUILD_JOIN_IN_CD);
  if (answer) co_return EnterGuild(LOC_GUILD_JOIN);
  const int64_t code = answer.ErrorCode();
  if (code == net::GUILD_IS_FULL) ViewManager::RedMessage(Loc::Str(LOC_GUILD_PROMPT_MAX));
  if (code == net::GUILD_NOT_EXIST) ViewManager::RedMessage(Loc::Str(LOC_GUILD_LOG_CANNOTJOIN_2));
  if (code == net::GUILD_NOT_OPEN) ViewManager::RedMessage(Loc::Str(LOC_GUILD_LOG_CANNOTJOIN_1));
  // This refusal brings a time with it, from which the toast works out the wait. With a time of 0
  // there is nothing to tell, and no toast appears.
  if (code == net::GUILD_JOIN_IN_CD && answer->clodTime != 0)
    ViewManager::RedMessage(guild::WaitToJoin(answer->clodTime, core::TimeClock::LocalNow()));
}

engine::Routine<> ViewGuildNone::OnTapCreat() {
  const std::string name = uiInputName->GetText();
  // Fault gives 0 for a usable name and otherwise the id of the text that explains the problem.
  // Name and gems are both checked before the call, so a form that can't succeed costs no request.
  if (const int fault = ViewSetName::Fault(name)) co_return ViewManager::RedMessage(Loc::Str(fault));
  if (!purchase::Affords({ITEM_CRYSTAL, guild::GemsToFound})) co_return;
  // The announcement of a new guild is one space, the value that the settings panel treats as an
  // empty motto.
  const wire::GuildCreate::request request{.name = name, .announcement = " ", .flag = picker->Chosen()};
  const auto answer = co_await state::Ask<wire::GuildCreate>(request).Expect(net::GUILD_NAME_EXIST);
  if (answer.ErrorCode() == net::GUILD_NAME_EXIST) ViewManager::RedMessage(Loc::Str(LOC_NAME_LIMIT_EXISTENCE));
  if (!answer) co_return;
  EnterGuild(LOC_GUILD_ESTABLISH);
}

void ViewGuildNone::EnterGuild(int greeting) {
  ViewManager::GreenMessage(Loc::Str(greeting));
  // The HUD's handler has to be added before Close, as it waits for the closing tween. Without a
  // HUD the view just closes.
  if (HomeHUD* hud = HomeHUD::Find()) afterCloseTween.Add(hud, &HomeHUD::OnTapGuild);
  Close();
}

}  // namespace features
