/*
 * Runs the sign-in panel: it shows the day's prizes, the number of signatures and the boxes these
 * unlock. The state lives in a shared GuildSignInfo, which is changed after the server agrees and
 * from which ShowCount and ShowBoxes then redraw. Signing raises the count, records the day in the
 * save file and tells the owner through `signedIn`. A tap on a box shows a preview, does nothing
 * or claims the reward, depending on that same state.
 */
#include "features/guild/panels/guild_sign.h"

#include "core/save_store.h"
#include "data/tables/GuildSign.h"
#include "features/challenges/shared.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/main/guild_rules.h"
#include "features/rewards/view_reward_helper.h"
#include "features/rewards/view_rewards.h"
#include "proto/guild.sproto.h"
#include "ui/view_manager.h"

namespace features {

using core::VellSave;
using state::GameData;
namespace wire = state::wire;

COMPONENT(features::WidgetGuildRewardSignBox, engine::Component)
COMPONENT(features::WidgetGuildRewardSign, ui::WidgetPlayTween)

void WidgetGuildRewardSignBox::SetInfo(int id, engine::Callback<int> onTap) {
  // Kept for UpdateTreasureState, which needs it to pick the picture and the threshold, so SetInfo
  // has to run first.
  mID = id;
  LabelClass->text = std::to_string(guild::SignThreshold(id));
  ButtonBox->click.Set(this, [id, onTap] { onTap(id); });
}

void WidgetGuildRewardSignBox::UpdateTreasureState(int currentSignNum, bool isOpen) {
  // The last box is gold and the others silver: box 4 once opened gives "ui_Box5_Gold_Open", box 2
  // still shut gives "ui_Box4_Silver".
  TreasureState->name =
      std::string(mID == guild::SignBoxes ? "ui_Box5_Gold" : "ui_Box4_Silver") + (isOpen ? "_Open" : "");
  // The light marks a box that can be claimed now: enough signatures, and not yet opened.
  light->SetActive(!isOpen && currentSignNum >= guild::SignThreshold(mID));
  CheckL->SetActive(isOpen);
}

void WidgetGuildRewardSign::SetInfo(SignInfo signInfo, Callback signedIn) {
  mSignInfo = std::move(signInfo);
  // Brings the flags to one per box, since ShowBoxes and OnTapBox index them without checking the
  // length.
  mSignInfo->signBox.Set().resize(guild::SignBoxes);
  mSignedIn = std::move(signedIn);
  buttonSign->click.Set(this, &WidgetGuildRewardSign::OnTapSign);
  SetInfo(Callback());

  const data::GuildSignRecord& daily = data::GuildSignCsvData::At(data::ERId::SIGN_1);
  std::vector<Prize> prizes;
  // Items and amounts are parallel columns of the table, so each item needs an amount at the same
  // index.
  for (size_t i = 0; i < daily.OutputItem1.size(); ++i)
    prizes.push_back({daily.OutputItem1[i], daily.OutputItem1Num[i]});
  ShowPrizes(widgetItems, prizes);
  // Box ids start at 1 and indices at 0: signBoxs[0] is box 1, whose flag is signBox[0].
  for (int i = 0; i < guild::SignBoxes; ++i) signBoxs.at(i)->SetInfo(i + 1, {this, &WidgetGuildRewardSign::OnTapBox});
  ShowBoxes();
  ShowCount();
}

void WidgetGuildRewardSign::ShowBoxes() {
  for (int i = 0; i < guild::SignBoxes; ++i)
    signBoxs.at(i)->UpdateTreasureState(mSignInfo->guildSignCount, mSignInfo->signBox[i]);
}

void WidgetGuildRewardSign::ShowCount() {
  using guild::SignThreshold;
  labelSignNum->text = guild::MemberCount(mSignInfo->guildSignCount);
  const auto filled = guild::SignProgress(mSignInfo->guildSignCount,
                                          {SignThreshold(1), SignThreshold(2), SignThreshold(3), SignThreshold(4)});
  for (int i = 0; i < guild::SignBoxes; ++i) sliderBoxs.at(i)->SetValue(filled[i]);
  buttonSign->Show(!mSignInfo->signToday);
  buttonDisableSign->SetActive(mSignInfo->signToday);
  labelSignature->text = mSignInfo->signToday ? GameData::Player.Name : "";
}

engine::Routine<> WidgetGuildRewardSign::OnTapSign() {
  // The book comes in as an argument, a shared pointer that keeps the record alive for as long as
  // the call needs it.
  const auto note = [](const wire::GuildSign::response& response, const SignInfo& book) {
    GameData::Update(response);
    book->guildSignCount = book->guildSignCount + 1;
    book->signToday = true;
    // The red dot of the guild's building reads this.
    VellSave::GetSaveObj(VellSave::GAME_SAVE)
        .SetString("Vell_Save_Guild_Sign_Flag", core::TimeClock::CurrentDateString());
    // Setting the string changes only the save object; this call stores it.
    VellSave::Save(VellSave::GAME_SAVE);
  };
  const auto answer = co_await guild::Ask<wire::GuildSign>({}, note, mSignInfo);
  if (!answer) co_return;
  ViewRewardHelper::ShowReward(answer.before, answer->reward);
  ShowCount();
  mSignedIn();
}

engine::Routine<> WidgetGuildRewardSign::OnTapBox(int id) {
  // The order of the checks matters: a box out of reach shows what it holds, an opened one ignores
  // the tap, and only what remains is claimed from the server.
  if (mSignInfo->guildSignCount < guild::SignThreshold(id))
    co_return ui::ViewManager::Show<ViewRewardsPreview>().SetSignBoxInfo(id);
  if (mSignInfo->signBox[id - 1]) co_return;
  const auto answer = co_await guild::Ask<wire::GuildSignReward>({.index = id});
  if (!answer) co_return;
  ViewRewardHelper::ShowReward(answer.before, answer->reward);
  // Marked only after a successful answer, so a failed claim can be tried again.
  mSignInfo->signBox.Set()[id - 1] = true;
  ShowBoxes();
}

}  // namespace features
