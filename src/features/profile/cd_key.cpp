/*
 * Sends the typed code to the server, from the button or from the text field alike, and shows the
 * outcome. A redeemed code synchronizes the game, shows its reward and closes the view. An empty
 * or refused code brings up the warning and leaves the view open for another try.
 */
#include "features/profile/cd_key.h"

#include "app/game_mgr.h"
#include "features/rewards/view_reward_helper.h"
#include "net/errors.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"

namespace features {

VIEW(features::ViewCDKey, ui::View, "View/ViewCDKey")

void ViewCDKey::OnStart() {
  buttonConfirm->click.Set(this, &ViewCDKey::OnTapConfirm);
  inputCDKey->submitted.Set(this, &ViewCDKey::OnTapConfirm);
  UpdateTip(true);
}

void ViewCDKey::UpdateTip(bool isNormal) {
  tipNormal->SetActive(isNormal);
  tipWarnning->SetActive(!isNormal);
  // Only the warning goes on to play the tween and to put the cursor back for a correction.
  if (isNormal) return;
  if (playerTweenWarnning) playerTweenWarnning->Play();
  inputCDKey->Focus();
}

engine::Routine<> ViewCDKey::OnTapConfirm() {
  const std::string code = inputCDKey->GetText();
  if (code.empty()) co_return UpdateTip(false);
  // The check below compares a range, so the USED and OVERTIME codes must lie between ERROR and
  // RECEIVED to bring up the warning.
  const auto answer = co_await state::Ask<state::wire::RedeemCode>({.code = code})
                          .Expect(net::REDEEM_CODE_ERROR)
                          .Expect(net::REDEEM_CODE_USED)
                          .Expect(net::REDEEM_CODE_OVERTIME)
                          .Expect(net::REDEEM_CODE_RECEIVED);
  if (answer) {
    app::GameMgr::Instance().Synchronize({}, true);  // a code brings a letter, too
    ViewRewardHelper::ShowReward(answer.before, answer->reward);
    Close();
  } else if (answer.ErrorCode() >= net::REDEEM_CODE_ERROR && answer.ErrorCode() <= net::REDEEM_CODE_RECEIVED) {
    UpdateTip(false);
  }
}

}  // namespace features
