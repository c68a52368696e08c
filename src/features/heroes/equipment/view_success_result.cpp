/*
 * Runs the result screen after an upgrade, an evolution or a break. Each public setter adds its
 * panels to the first page and calls OpenFirstPage() with the step that a tap leads to: closing,
 * or a second page for a new master level or passive skill. The steps are routines held in mStep,
 * and Begin() replaces the running one, so one step is active at a time. Values for the second
 * page are kept in members, because it is built only after the tap.
 */
#include "features/heroes/equipment/view_success_result.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "features/heroes/equipment/equipment_panels.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using namespace data::ERId;
using ResultView = ViewEquipmentEvolveOrUpgradeSuccessResult;

VIEW(features::ViewEquipmentEvolveOrUpgradeSuccessResult, ui::View, "View/Equipment/ViewSuccessResult")

namespace {

constexpr int FirstPageOut = 300, SecondPageOut = 400, SecondPageIn = 500;  // tween groups
constexpr float SecondsBeforeTap = 1.5f;

struct Decoration {
  int title;
  const char *rect, *arrow;
};
// In the order of Kind.
constexpr Decoration Decorations[] = {
    {LOC_EQUIPMENT_BREAK_SUCCESS, "#E4551D", "#933916"},   {LOC_EQUIPMENT_LEVEL_UP_SUCCESS, "#029B2F", "#018027"},
    {LOC_CORPS_BREAK_SUCCESS, "#E4551D", "#933916"},       {LOC_UNLOCK_NEW_SKILL, "#FFDB0B", "#FFDB0B"},
    {LOC_EQUIPMENT_MASTER_LEVEL_UP, "#FFDB0B", "#FFDB0B"}, {LOC_UNITS_BREAK_SUCCESS, "#E4551D", "#933916"}};

}  // namespace

// --- The first page ---

template <class Panel>
Panel& ResultView::Add(const engine::Template& panel) {
  // Counted before the new slot is made, so the first panel has index 0. The panels come in one
  // after the other, with delays of 0.2, 0.3 and 0.4 seconds.
  const int index = int(slots->GetObject().Children().size());
  engine::Object& place = slot.Make(&slots->GetObject());
  place.name = fmt::format("Slot_{}", index + 1);
  place.Get<engine::TweenAlpha>()->delay = 0.2f + 0.1f * float(index);
  place.Get<engine::TweenScale>()->delay = place.Get<engine::TweenAlpha>()->delay;
  Panel& made = panel.Make<Panel>(&place);
  // Each panel overwrites the cell size, so the one added last sets it for the whole page.
  slots->cell = made.GetObject().Size();
  return made;
}

void ResultView::AddPieces(Kind kind, const Pieces& data, const OldAttributes& oldAttrs,
                           const std::vector<int>& oldLevels) {
  using Panel = WidgetEquipmentEvolveOrUpgradeSuccess;
  const Panel::Kind step = kind == Kind::Upgrade ? Panel::Kind::Upgrade : Panel::Kind::Evolve;
  // The three lists run in parallel. A shorter list of old values makes at() throw.
  for (size_t i = 0; i < data.size(); ++i)
    Add<Panel>(equipmentPanel).Init(step, *data[i], oldAttrs.at(i), oldLevels.at(i));
}

void ResultView::SetEquipmentUpgradeSuccess(const Pieces& data, const OldAttributes& oldAttrs,
                                            const std::vector<int>& oldLevels) {
  AddPieces(Kind::Upgrade, data, oldAttrs, oldLevels);
  OpenFirstPage(Kind::Upgrade, &ResultView::Close);
}

void ResultView::SetEquipmentEvolveSuccess(const Pieces& data, const OldAttributes& oldAttrs,
                                           const std::vector<int>& oldLevels, int master, int oldMaster, int heroType) {
  mMasterPowerLevel = master;
  mOldMasterPowerLevel = oldMaster;
  mMasterPowerId = heroType;
  AddPieces(Kind::Evolve, data, oldAttrs, oldLevels);
  // The second page comes only if the master has risen. Step() gives both branches of the choice
  // the same type.
  OpenFirstPage(Kind::Evolve, oldMaster < master ? &ResultView::SetMasterPower : Step(&ResultView::Close));
}

void ResultView::SetInfo(const state::HeroData& newHeroData, const AttributeValues& oldHeroData,
                         const state::CharacterData& newCharaData, const AttributeValues& oldCharaData,
                         int passiveSkillId) {
  mPassiveSkillId = passiveSkillId;
  Add<WidgetHeroAndCharacterBreakSuccess>(breakPanel).Init(newHeroData, oldHeroData);
  Add<WidgetHeroAndCharacterBreakSuccess>(breakPanel).Init(newCharaData, oldCharaData);
  Add<WidgetSkillBreakSuccess>(skillPanel).Init(newHeroData);
  // An id below 1 stands for no new passive skill, and the tap then closes the view.
  OpenFirstPage(Kind::Break, passiveSkillId >= 1 ? &ResultView::SetPassiveSkill : Step(&ResultView::Close));
}

void ResultView::SetUnitEvolveInfo(int character1, const AttributeValues& gains1, int character2,
                                   const AttributeValues& gains2) {
  Add<WidgetCharacterEvolveSuccess>(troopPanel).Init(character1, gains1);
  Add<WidgetCharacterEvolveSuccess>(troopPanel).Init(character2, gains2);
  OpenFirstPage(Kind::SkillTree, &ResultView::Close);
}

void ResultView::OpenFirstPage(Kind kind, Step onTap) {
  ShowTitle(kind, *oneTitle, *oneRect, *oneArrow);
  Begin(WaitForTap(onTap));
}

void ResultView::ShowTitle(Kind kind, engine::Label& title, engine::Sprite& rect, engine::Sprite& arrow) {
  // Leave() reads this later to time the way out, so it has to follow the title of the page in
  // view.
  mKind = kind;
  // The kind is used as an index, so a new Kind needs an entry at the same place in Decorations.
  const Decoration& decoration = Decorations[int(kind)];
  title.text = data::Loc::Str(decoration.title);
  rect.colour = *engine::Colour::Parse(decoration.rect);
  arrow.colour = *engine::Colour::Parse(decoration.arrow);
}

// --- Going on ---

void ResultView::Begin(engine::Routine<> step) {
  // Ends the wait of the previous step, so that its tap can no longer lead anywhere. The hint goes
  // too and returns once the next wait allows a tap.
  mStep.Stop();
  hint->SetActive(false);
  mStep = Run(std::move(step));
}

engine::Routine<> ResultView::WaitForTap(Step onTap) {
  co_await engine::Seconds(SecondsBeforeTap);
  hint->SetActive(true);
  // Taps in the first 1.5 seconds go unheard, as the click is awaited only now. The call stays
  // last: it may reach Begin(), which stops this very routine.
  if (co_await Next(cacheButton->click)) (this->*onTap)();
}

void ResultView::SetMasterPower() { Begin(TurnPage(Kind::Master)); }
void ResultView::SetPassiveSkill() { Begin(TurnPage(Kind::Skill)); }
void ResultView::PlayPassiveSkillFadeOutTween() { FadeOutSecondPage(); }
void ResultView::FadeOutSecondPage() { Begin(Leave()); }

engine::Routine<> ResultView::TurnPage(Kind kind) {
  ShowTitle(kind, *twoTitle, *twoRect, *twoArrow);
  // Both pages move on the same tween, so the first has to be out before it is hidden and the
  // second played in.
  playTween->Play(FirstPageOut);
  co_await Next(playTween->finished);
  firstPage->SetActive(false);
  // Clears the slot at once, so that the new panel does not share it with what was there.
  secondSlot->DestroyChildrenNow();
  if (kind == Kind::Master)
    masterPanel.Make<WidgetEquipmentMasterPowerUp>(secondSlot.Get())
        .InitForMasterPowerUp(mOldMasterPowerLevel, mMasterPowerLevel, mMasterPowerId);
  else
    passivePanel.Make<WidgetHeroUnlockNewPassiveSkill>(secondSlot.Get()).Init(mPassiveSkillId);
  secondPage->SetActive(true);
  ui::SFXManager::Instance().Play(SFX_EQUIPMENT_MASTER);
  playTween->Play(SecondPageIn);
  // Awaited as part of this step and not passed to Begin(), which would stop the routine that
  // calls it.
  co_await WaitForTap(&ResultView::FadeOutSecondPage);
}

engine::Routine<> ResultView::Leave() {
  playTween->Play(SecondPageOut);
  // Waits a fixed time instead of for the tween's end: 0.7 seconds for the master page, 1 second
  // for the skill page.
  co_await engine::Seconds(mKind == Kind::Master ? 0.7f : 1.0f);
  playTween = {};
  Close();
}

}  // namespace features
