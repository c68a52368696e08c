/*
 * Fills the player's profile once, on start, from the state held in GameData, and does not refresh
 * it afterwards. Only the guild's name is asked of the server, in a routine that runs while the
 * view is already open. The way to the settings closes this view at once, whereas the way to the
 * portrait first waits for the data that the next view needs.
 */
#include "features/profile/player_information.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/home/screens.h"
#include "features/profile/head_frame.h"
#include "features/profile/system_settings.h"
#include "net/errors.h"
#include "proto/guild.sproto.h"
#include "proto/player.sproto.h"
#include "state/ask.h"
#include "state/guild/guild_data.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using ui::ViewManager;

VIEW(features::ViewPlayerInformation, ui::View, "View/Profile/ViewPlayerInformation")

[[maybe_unused]] static const bool centreProvided = Screens::Provide<screen::PlayerInformation>(
    [](const screen::PlayerInformation&) { return &ViewManager::Show<ViewPlayerInformation>(); });

void ViewPlayerInformation::OnStart() {
  const state::PlayerData& player = GameData::Player;
  head->SetInfo(GameData::GetPlayerHead(), GameData::GetPlayerFrame());
  labelName->text = player.Name;
  labelLevel->text = std::to_string(player.Level);
  labelVipLevel->text = std::to_string(player.VIP);
  labelExp->text = fmt::format("{}/{}", player.Exp, player.FullExp());
  // The divisor is at least 1, so a FullExp() of 0 cannot divide by zero. With 50 of 200 the bar
  // stands at 0.25.
  barExp->SetValue(float(player.Exp) / float(std::max(1, player.FullExp())));
  labelMaxHeroLevel->text = std::to_string(player.GetMaxHeroLevel());
  labelAccount->text = std::to_string(player.Id);
  buttonPlayerCenter->click.Set(this, &ViewPlayerInformation::GotoPlayerCenter);
  buttonHead->click.Set(this, &ViewPlayerInformation::OnTapHead);
  Run(ShowGuildName());
}

engine::Routine<> ViewPlayerInformation::ShowGuildName() {
  if (GameData::GuildData.Id != 0) {
    const auto answer =
        co_await state::Ask<state::wire::GuildView>({}).Expect(net::NOT_IN_GUILD).OnRefused([](int64_t code) {
          if (code == net::NOT_IN_GUILD) GameData::UpdateGuildId(0);
        });
    if (answer && answer->guildInfo) labelGuildName->text = answer->guildInfo->name;
  }
  // The id is read again instead of using an else, because a refusal with NOT_IN_GUILD passes 0 to
  // UpdateGuildId() during the wait above.
  if (GameData::GuildData.Id == 0)
    labelGuildName->text = data::Loc::Str(data::ERId::LOC_PAN_KNIGHTS_INFORMATION_GUILD_NONE);
}

void ViewPlayerInformation::GotoPlayerCenter() {
  Close();
  ViewManager::Show<ViewSystemSettings>();
}

engine::Routine<> ViewPlayerInformation::OnTapHead() {
  const auto answer = co_await state::Ask<state::wire::GetHeadFrame>({});
  // Without an answer the view stays open, and the head can be tapped again.
  if (!answer) co_return;
  Close();
  ViewManager::Show<ViewSetHeadFrame>().SetInfo(*answer);
}

}  // namespace features
