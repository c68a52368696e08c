/*
 * Sorts the PlayerInfo table into groups of heads and frames, marks what the player owns, and
 * fills one grid for each group. A tap on an unlocked cell sends the choice to the server, while a
 * locked head opens a tip on how to earn it. The selection is not stored here: UpdateInfo compares
 * the cells' ids with the head and frame in GameData, so it has to run after the grids are filled
 * and again after a change.
 */
#include "features/profile/head_frame.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/PlayerInfo.h"
#include "features/home/hud/home_hud.h"
#include "proto/player.sproto.h"
#include "state/ask.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using data::PlayerInfoCsvData;
using state::GameData;

COMPONENT(features::WidgetHeadFrameItem, engine::Component)
VIEW(features::WidgetUnlockTip, ui::Tooltip, "View/Profile/UnlockTip")
VIEW(features::ViewSetHeadFrame, ui::View, "View/Profile/ViewSetHeadFrame")

HeadFrameChoices::HeadFrameChoices(const state::wire::PlayerHeadFrame& owned) {
  // Null entries in the server's lists are passed over.
  const auto holds = [](const auto& list, int id) {
    return std::ranges::any_of(list, [id](const auto& entry) { return entry && entry->id == id; });
  };
  for (const auto& [id, row] : PlayerInfoCsvData::Data) {
    // Whatever is not a HeadPortrait counts as a frame.
    if (row.PlayerInfoType == "HeadPortrait") {
      const std::string& condition = row.UnlockConditionType;
      // A condition other than these two puts the head among the special ones, so a new kind of
      // condition in the table lands there.
      auto& heads = condition == "Default" ? normalHeads : condition == "BreakHeroColour" ? heroHeads : specialHeads;
      heads.push_back({id, holds(owned.headList, id)});
    } else {
      const bool unlocked = holds(owned.frameList, id);
      (unlocked ? unlockedFrames : lockedFrames).push_back({id, unlocked});
    }
  }
  // The partition is stable, so both halves keep the table's order: locked 1, unlocked 2, locked
  // 3, unlocked 4 become 2, 4, 1, 3.
  std::ranges::stable_partition(heroHeads, &Choice::unlocked);
  std::ranges::stable_partition(specialHeads, &Choice::unlocked);
}

// Heads and frames that everybody has lack a text of their own.
static std::string HowToEarn(int headOrFrame) {
  const int text = PlayerInfoCsvData::UnlockDes(headOrFrame);
  return text > 0 ? Loc::Str(text) : Loc::Str(data::ERId::LOC_PAN_SELECT_HEAD_ICON_LOCK_OUTLINE);
}

void WidgetUnlockTip::SetInfo(int head) { labelUnLockTipsText->text = HowToEarn(head); }

void ViewSetHeadFrame::SetInfo(const state::wire::GetHeadFrame::response& response) {
  // A response without a headFrame is read as owning nothing, which leaves all heads and frames
  // locked.
  const HeadFrameChoices choices(response.headFrame ? *response.headFrame : state::wire::PlayerHeadFrame{});
  FillHeads(*gridHeadNormal, choices.normalHeads, "icon_HeroIconPad_Green");
  FillHeads(*gridHeadHero, choices.heroHeads, "icon_HeroIconPad_Blue");
  FillHeads(*gridHeadSpecial, choices.specialHeads, "icon_HeroIconPad_Orange");
  FillFrames(*gridFrameUnLock, choices.unlockedFrames);
  FillFrames(*gridFrameLock, choices.lockedFrames);
  lockedFramesTitle->SetActive(!choices.lockedFrames.empty());
  labelPlayerName->text = GameData::Player.Name;
  // Switched on before the handlers are set, so on a new view this does not reach them.
  buttonHead->SetOn(true);
  buttonHead->changed.Set(this, [this](bool on) { headPanel->SetActive(on); });
  buttonFrame->changed.Set(this, [this](bool on) { framePanel->SetActive(on); });
  UpdateInfo();
}

void ViewSetHeadFrame::FillHeads(engine::List& grid, const Choices& heads, const char* outline) {
  grid.Fill<WidgetHeadFrameItem>(heads, [&](WidgetHeadFrameItem& cell, HeadFrameChoices::Choice head) {
    cell.id = head.id;
    cell.GetObject().name = fmt::format("head_{}", head.id);
    cell.spriteOutLine->name = outline;
    cell.spriteIcon->name = ui::UIHelper::GetPlayerHead(head.id);
    // UpdateInfo reads this shadow back to tell locked cells from unlocked ones, so it must mirror
    // `unlocked`.
    cell.spriteShadow->SetActive(!head.unlocked);
    // The handler outlives this loop, so it copies the choice and keeps a Ref to the cell, beside
    // which the tooltip opens.
    cell.button->click.Set(this, [this, head, place = engine::Ref(&cell.GetObject())] {
      if (head.unlocked)
        Run(Choose(Kind::Head, head.id));
      else
        ui::ViewManager::ShowTooltip<WidgetUnlockTip>(*place).SetInfo(head.id);
    });
  });
}

void ViewSetHeadFrame::FillFrames(engine::List& grid, const Choices& frames) {
  grid.Fill<WidgetHeadFrameItem>(frames, [&](WidgetHeadFrameItem& cell, HeadFrameChoices::Choice frame) {
    cell.id = frame.id;
    cell.GetObject().name = fmt::format("frame_{}", frame.id);
    cell.spriteOutLine->name = ui::UIHelper::GetPlayerFrame(frame.id);
    cell.spriteShadow->SetActive(!frame.unlocked);
    cell.labelName->text = Loc::Str(PlayerInfoCsvData::AvatarFrameName(frame.id));
    cell.labelCondition->text = HowToEarn(frame.id);
    cell.labelCondition->Show(!frame.unlocked);
    // A locked frame gets no handler, since its cell already shows the condition that a locked
    // head tells in a tooltip.
    if (frame.unlocked) cell.button->click.Set(this, [this, frame] { Run(Choose(Kind::Frame, frame.id)); });
  });
}

void ViewSetHeadFrame::UpdateInfo() {
  const int head = GameData::GetPlayerHead(), frame = GameData::GetPlayerFrame();
  preview->SetInfo(head, frame);
  // Heads and frames are keys of the same table, so one id cannot mean both, and each cell may be
  // compared with both values. The grid of locked frames is left out, as nothing in it can be in
  // use.
  for (const auto& grid : {gridHeadNormal, gridHeadHero, gridHeadSpecial, gridFrameUnLock})
    for (WidgetHeadFrameItem* cell : grid->Rows<WidgetHeadFrameItem>())
      cell->spriteSelected->SetActive(!cell->spriteShadow->ActiveSelf() && (cell->id == head || cell->id == frame));
}

engine::Routine<> ViewSetHeadFrame::Choose(Kind kind, int id) {
  // Choosing what is already worn sends no request.
  if (id == (kind == Kind::Head ? GameData::GetPlayerHead() : GameData::GetPlayerFrame())) co_return;
  // Takes the kind and the id as parameters and captures nothing, so it does not lean on this
  // routine's variables. It changes GameData, from which the HUD and UpdateInfo then draw.
  const auto wear = [](const auto&, Kind kind, int id) {
    (kind == Kind::Head ? GameData::UpdatePlayerHead : GameData::UpdatePlayerFrame)(id);
    // The choice is stored even when there is no HUD to redraw.
    if (auto* hud = HomeHUD::Find()) hud->UpdatePlayerHeadFrame();
  };
  if (co_await state::Ask<state::wire::SetHeadFrame>({.type = int(kind), .data = id}, wear, kind, id)) UpdateInfo();
}

}  // namespace features
