/*
 * Derives from one constant table what names, unlocks and reveals each building, and keeps a name
 * tag for it below the HUD's root. The lock state is worked out at each call and never stored, so
 * the plates change only when UpdateBuildName() runs. CreateNameTag() sets mTag; until then the
 * other public methods that touch the tag return at once. The treasure's bonus adds a timer that
 * hides the bonus and cancels itself when the time is up.
 */
#include "features/home/buildings/building.h"

#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "data/tables/Tutorial.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "features/home/buildings/scene_marker.h"
#include "features/home/hud/home_hud.h"
#include "features/home/mine/mine_building_name.h"
#include "features/home/rules/due_tutorial.h"
#include "features/home/rules/gates.h"
#include "state/game_data.h"
#include "state/shops/explore_treasure.h"
#include "ui/sound/sfx_manager.h"
#include "ui/widgets/clock_text.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::BuildingNameTag, engine::Component)
COMPONENT(features::Building, features::HomeTappable)

namespace {

// A row may stop after the name: without a gate the building needs no tutorial and counts as
// revealed from the start.
struct BuildingRow {
  Building::Type kind;
  int name;
  std::optional<Gate> gate;
  int tutorial = 0;      // that reveals it
  bool thicket = false;  // covers it until then
};
constexpr BuildingRow BuildingRows[] = {
    {Building::Type::Battle, LOC_TXT_BUILDINGPOP_MAILBATTLE},
    {Building::Type::MailBox, LOC_TXT_BUILDINGPOP_MAIL},
    {Building::Type::TroopsChallenge, LOC_TXT_BUILDINGPOP_TROOPSATTACK, Gate::Troops, TUTORIAL_UNLOCK_TROOPS_CHALLENGE,
     true},
    {Building::Type::CorpsChallenge, LOC_TXT_BUILDINGPOP_CORPSCHALLENGE, Gate::Corps, TUTORIAL_UNLOCK_CORPS_CHALLENGE,
     true},
    {Building::Type::CrusadeChallenge, LOC_TXT_BUILDINGPOP_EXPEDITION, Gate::Crusade,
     TUTORIAL_UNLOCK_CRUSADE_CHALLENGE},
    {Building::Type::Arena, LOC_TXT_BUILDINGPOP_ARENA, Gate::Arena, TUTORIAL_UNLOCK_ARENA, true},
    {Building::Type::ExploreTreasure, LOC_TXT_BUILDINGPOP_TAVERN},
    {Building::Type::Shop, LOC_TXT_BUILDINGPOP_SHOP, Gate::Shop, TUTORIAL_UNLOCK_DIALOG_SHOP},
    {Building::Type::Guild, LOC_TXT_BUILDINGPOP_GUILD, Gate::Guild, TUTORIAL_UNLOCK_GUILD},
    {Building::Type::Rank, LOC_TXT_BUILDINGPOP_RANK},
    {Building::Type::Mine, LOC_BUILDING_NAME_GOLD_MINE}};

// Kinds that have no row, such as Future and ArenaTopRank, get name 0 and no gate. So they are
// unlocked and revealed, and CreateNameTag() makes no tag for them.
BuildingRow RowOfBuilding(Building::Type kind) {
  const auto row = std::ranges::find(BuildingRows, kind, &BuildingRow::kind);
  return row != std::end(BuildingRows) ? *row : BuildingRow{kind, 0};
}

// The id of the text that names the treasure's bonus; 0: none.
int BonusText(const state::ExploreTreasureData& dig) {
  // TreasureResultLevel is a set of bits, and the order of the tests decides between them: 12 has
  // the bits 8 and 4 and gives the RARE text, not the DOUBLE one. An ExploreCount of 1 goes before
  // all bits.
  if (!dig.isCanGet()) return 0;
  if (dig.ExploreCount == 1) return LOC_KNIGHT_INN_BONUS_S;
  if (dig.TreasureResultLevel & 2) return LOC_KNIGHT_INN_BONUS_HALF;
  if (dig.TreasureResultLevel & 8) return LOC_KNIGHT_INN_BONUS_RARE;
  return dig.TreasureResultLevel & 4 ? LOC_KNIGHT_INN_BONUS_DOUBLE : 0;
}

}  // namespace

bool Building::IsUnlock() const {
  // The mine's row has no gate, so without this line it would count as unlocked from the start.
  if (kind == Type::Mine) return GameData::IsGoldMineUnlocked();
  const auto gate = RowOfBuilding(kind).gate;
  return !gate || IsOpen(*gate);
}

bool Building::IsRevealed() const {
  const BuildingRow row = RowOfBuilding(kind);
  // A mine is revealed even while it is locked, because its row has no gate. Callers that need
  // both must ask IsUnlock() too.
  return !row.gate || (IsUnlock() && Introduced(row.tutorial));
}

void Building::OnTap() {
  if (!clickSound.empty()) ui::SFXManager::Instance().Play(data::SfxCsvData::IdRecordValue.at(clickSound));
  onClick.Raise();
}

void Building::CreateNameTag() {
  const BuildingRow row = RowOfBuilding(kind);
  if (row.name == 0) return;
  HomeHUD& hud = HomeHUD::Instance();
  mTag = &hud.buildingNamePrefab.Make<BuildingNameTag>(hud.sceneHUDRoot.Get());
  mTag->GetObject().name = "Tag_" + GetObject().name;
  auto& marker = mTag->GetObject().Add<SceneMarker>();
  // Without a namePos the tag follows the building's own position.
  marker.target = namePos ? namePos.Get() : &GetObject();
  marker.isSign = true;
  // SceneMarkers::IsFree() keeps remarks clear of this one tag, so it has to be known there.
  if (auto* all = hud.sceneHUDRoot->Get<SceneMarkers>(); all && kind == Type::Battle)
    all->campaignSign = &mTag->GetObject();
  // UpdateBuildName() only switches the plates and writes no text, so both labels are filled here.
  mTag->labelName->text = mTag->labelNameDisable->text = Loc::Str(row.name);
  mTag->labelUnlockLevel->Show(row.gate.has_value());
  if (row.gate)
    mTag->labelUnlockLevel->text =
        kind == Type::Shop ? Loc::Str(LOC_SHOP_BUILDING_UNLOCK) : Loc::Str(LOC_BUILDING_UNLOCK, LevelOf(*row.gate));
  mTag->mineBonus->SetActive(kind == Type::Mine && IsUnlock());
  std::vector dots{mTag->redPoint, mTag->redPointFour};
  if (kind == Type::Mine)
    dots.push_back(
        engine::Templates::Make<MineBuildingName>("View/Mine/MineBuildingName", mTag->mineBonus.Get()).redPoint);
  // Measures the label, so the name must be set before. A name 100 units wide puts the dots at x =
  // 62; each keeps its own height.
  const float corner = mTag->labelName->TextSize().x / 2 + 12;  // of the plate around the name
  for (const auto& dot : dots) dot->SetPosition({corner, dot->Position().y, 0});
  // Goes past OnTap(), so clickSound is heard only for taps on the building itself.
  mTag->button->click.Set(this, [this] { onClick.Raise(); });
  UpdateBuildName();
}

// Needs the tag from CreateNameTag() for the treasure's bonus; without it that step does nothing.
void Building::Init() {
  if (!IsRevealed() && RowOfBuilding(kind).thicket)
    mTrees = &engine::Templates::Make("Buildings/LockedTree", &GetObject());
  // This kind has no thicket in its row: until it is revealed, the whole building is hidden
  // instead.
  if (kind == Type::CrusadeChallenge) Show(IsRevealed());
  if (kind == Type::ExploreTreasure) UpdateExporeTreasure();
}

// The tag hangs below the HUD and not below the building, so it has to be shown and hidden along
// with it.
void Building::Shown() {
  if (mTag) mTag->Show(true);
}

void Building::Hidden() {
  if (mTag) mTag->Show(false);
}

// Neither plate shows between the opening of the gate and the tutorial: an arena is then unlocked
// but not revealed. A waiting reward takes the place of the name.
void Building::UpdateBuildName() {
  if (!mTag) return;
  mTag->namePlate->SetActive(IsRevealed() && IsUnlock() && !mTag->reward->ActiveSelf());
  mTag->lockedPlate->SetActive(!IsUnlock() && kind != Type::CrusadeChallenge);
}

void Building::UpdateExporeTreasure() {
  if (!mTag) return;
  const int text = BonusText(GameData::ExploreTreasureData);
  // Stops the countdown of an earlier call before anything else, so that no second one runs beside
  // it and none goes on when there is no bonus.
  Cancel({this, &Building::UpdateCountdown});
  mTag->knightInnBonus->SetActive(text != 0);
  if (text == 0) return;
  mTag->labelBonus->text = Loc::Str(text);
  mAlreadyEndTime = GameData::ExploreTreasureData.ExpireAtEndTime();
  Every(0, 1, {this, &Building::UpdateCountdown});
}

void Building::UpdateCountdown() {
  // Rounds down to whole seconds: 61.9 s count as 61, and with 0.9 s left the bonus is already
  // over.
  const auto left = std::chrono::floor<std::chrono::seconds>(mAlreadyEndTime - core::TimeClock::Now()).count();
  mTag->labelBonusTime->text = left > 0 ? ui::HoursText(left) : "";
  if (left > 0) return;
  mTag->knightInnBonus->SetActive(false);
  Cancel({this, &Building::UpdateCountdown});
}

void Building::ShowTip(const std::string& text) {
  if (!mTag) return;
  mTag->labelTip->text = text;
  mTag->tipPlate->SetActive(true);
  SetEventState(true);
}

void Building::ShowTip(EventRedPointPos position) {
  // Leaves the other dot as it is; only HideTip() clears both.
  if (mTag) (position == EventRedPointPos::DEFAULT ? mTag->redPoint : mTag->redPointFour)->SetActive(true);
}

void Building::HideTip() {
  if (!mTag) return;
  for (const auto& part : {mTag->tipPlate, mTag->redPoint, mTag->redPointFour}) part->SetActive(false);
}

void Building::SetRewardableState(bool hasReward) {
  if (!mTag) return;
  mTag->reward->SetActive(hasReward);
  // The name plate depends on whether the reward is active, so this must follow the change above.
  UpdateBuildName();
}

// Acts on the default dot alone, the same one that ShowTip() turns on with a text; false therefore
// clears that dot while the tip stays.
void Building::SetEventState(bool hasEvent) {
  if (mTag) mTag->redPoint->SetActive(hasEvent);
}

}  // namespace features
