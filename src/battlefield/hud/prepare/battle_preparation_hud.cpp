/*
 * Runs the controls a player sees before a battle. Init turns the level type in startByHomeData
 * into a PreparationControls, shows or hides each control by it and binds the buttons;
 * OnBattlePreparationStart then fills in the numbers and fades everything in. While the player
 * arranges his troops, signals from BattlePreparation refresh the hero count and the fight power.
 * Leaving a defence runs one of two coroutines that send the line-up to the server before home is
 * loaded; in other levels the back button loads home at once.
 */
#include "battlefield/hud/prepare/battle_preparation_hud.h"

#include <algorithm>
#include <set>

#include "app/loading/scene_loading.h"
#include "battle/bosses/boss.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/map/battle_map.h"
#include "battle/rules/start_check.h"
#include "battle/run/battle_preparation.h"
#include "battle/setup/map_data.h"
#include "battlefield/bars/boss_widgets.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/prepare/round_info.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "data/localisation.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Localization.h"
#include "data/tables/Tutorial.h"
#include "engine/base/clock.h"
#include "engine/widgets/play_tween.h"
#include "features/battle/enter_battle.h"
#include "net/errors.h"
#include "proto/arena.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "state/ask.h"
#include "state/guild/guild_team_data.h"
#include "state/heroes/fight_power.h"
#include "state/levels/jamming_rule.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

COMPONENT(battlefield::BattlePreparationHud, engine::Component)

namespace battlefield {
namespace {

using namespace data::ERId;
using app::GameLoadingManager;
using battle::BattlePreparation;
using battle::BattleRun;
using battle::ELevelType;
using data::Loc;
using state::GameData;
using ui::ViewManager;
namespace wire = state::wire;

// Without loaded game data nothing counts as locked, so the button then looks and works as if it
// were unlocked.
bool IsAutoArrangeLocked() { return GameData::IsLoaded() && !GameData::UnlockAutoArrange(); }

// Until the tutorial has explained the menu, only a player who has a choice sees its button.
bool KnowsHeroMenu() {
  // The last test lets a player with six heroes see the button whatever the tutorial flag says;
  // with five, the flag decides.
  return !GameData::IsLoaded() || GameData::IsTutorialShowed(TUTORIAL_SWAP_HERO_BATTLE) ||
         GameData::GetHeroes().size() > 5;
}

// Also true when there is no group at all, because all_of holds for an empty range.
// OnAutoArrangeTap therefore checks for placed heroes before it asks.
bool HaveAllGroupsArrived() {
  return std::ranges::all_of(battle::BattleGroupManager::FindUnitGroup(battle::Side::Player),
                             [](const battle::UnitGroup* group) { return BattlePrepareManager::HasArrived(*group); });
}

struct RuleLine {
  core::JSONObject rule;
  std::string arrow;  // a sprite; empty: the line shows its number
};

// A file of jamming rules takes precedence: when there is one, the guild tower's buffs and debuffs
// are not read. Buffs are added before debuffs, so when ShowRules runs out of labels, the debuffs
// are the first to be left out.
std::vector<RuleLine> RuleLines() {
  std::vector<RuleLine> lines;
  const auto add = [&](const std::vector<core::JSONObject>& rules, const char* arrow) {
    for (const core::JSONObject& rule : rules) lines.push_back({rule, arrow});
  };
  if (const auto& file = BattleManager::Instance().initData.JammingRuleDataFile) {
    add(core::JSONObject::Parse(file->Text).list, "");
  } else if (battle::startByHomeData.LevelType() == ELevelType::GuildTower) {
    add(GameData::GetGuildCurrentTeamData().Battle.BattleBuffs, "ui_UpgradeArrow_s");
    add(GameData::GetGuildCurrentTeamData().Battle.BattleDebuffs, "ui_DownArrow_s");
  }
  return lines;
}

// Both save coroutines hand this to OnRefused. The code goes into a global of the features layer,
// so it does not depend on this component staying alive.
void NoteRefusedDefence(std::int64_t code) { features::endBattleData.BattleErrorCode = code; }

}  // namespace

// Each case names only what differs from the member defaults. A level type without a case gets
// start, hero menu, automatic arrangement and a back button that does not save.
PreparationControls PreparationControls::Of(ELevelType type) {
  switch (type) {
    case ELevelType::Arena:
      return {.autoArrange = false, .back = false};
    case ELevelType::ArenaDefender:
      return {.start = false, .autoArrange = false, .saves = true};
    case ELevelType::GuildArena:
      return {.changeHero = false, .autoArrange = false, .back = false, .roundInfo = true};
    case ELevelType::GuildArenaDefender:
      return {.start = false, .changeHero = false, .autoArrange = false, .saves = true, .lineups = true};
    default:
      return {};
  }
}

void BattlePreparationHud::Created() {
  BattlePreparation::OnGroupAdded.Listen(this, [this](battle::UnitGroup&) { UpdateHeroNumLabel(); });
  // The signal comes while the group still holds its slot.
  BattlePreparation::OnGroupRemoved.Listen(
      this, [this](battle::UnitGroup&) { After(0, {this, &BattlePreparationHud::UpdateHeroNumLabel}); });
}

// The listeners captured this component. They have to go with it, or the next change of the
// line-up would call into a destroyed object.
void BattlePreparationHud::Destroyed() {
  BattlePreparation::OnGroupAdded.Remove(this);
  BattlePreparation::OnGroupRemoved.Remove(this);
}

// Can be called repeatedly: Deinit first drops the old handlers and the weakness plates. It has to
// run before OnBattlePreparationStart, which looks at whether the round info was made active here.
void BattlePreparationHud::Init() {
  Deinit();
  const PreparationControls offered = PreparationControls::Of(battle::startByHomeData.LevelType());
  btnStartBattle->Show(offered.start);
  // An empty defence cannot be saved, so its screen would have no way out without the menu.
  btnChangeHero->Show(offered.changeHero && (offered.saves || KnowsHeroMenu()));
  btnAutoArrange->Show(offered.autoArrange);
  btnReturnHome->Show(offered.back);
  guildArenaSetDefenderTeam->SetActive(offered.lineups);
  guildArenaRoundInfo->Show(offered.roundInfo);
  // A locked button stays visible, grey and with its lock, and still takes taps: OnAutoArrangeTap
  // answers them with the message about unlocking.
  spriteAutoArrange->grey = IsAutoArrangeLocked();
  lockedAutoArrange->SetActive(IsAutoArrangeLocked());
  labelReturn->SetKey(offered.saves ? "LOC_PAN_PREPARATION_HUD_SAVE_QUIT" : "LOC_PAN_PREPARATION_HUD_QUIT");

  for (const auto& button : {btnStartBattle, btnChangeHero, btnAutoArrange}) button->SetEnabled(true);
  btnStartBattle->click.Set(this, &BattlePreparationHud::OnStartTap);
  btnAutoArrange->click.Set(this, &BattlePreparationHud::OnAutoArrangeTap);
  // Test lineups before saves, since the guild arena's defence sets both. In the other order its
  // back button would save an ordinary arena defence.
  if (offered.lineups) {
    btnReturnHome->click.Set(this, &BattlePreparationHud::SaveGuildArenaDefendHeroesAndRetureHome);
    BindLineups();
  } else if (offered.saves) {
    btnReturnHome->click.Set(this, &BattlePreparationHud::SaveArenaDefendHeroesAndRetureHome);
  } else {
    btnReturnHome->click.Set([] { GameLoadingManager::LoadHomeAtBattle(); });
  }
  ShowRules();
}

// Line-ups are numbered from 1: number is raised before the comparison, and each handler keeps its
// own copy. A tab is marked before its handler is set, so marking it here does not ask for a
// change of line-up. A tab that goes off reports too, which the handler ignores.
void BattlePreparationHud::BindLineups() {
  int number = 0;
  for (const auto& tab : guildArenaLineups) {
    tab->SetOn(++number == BattlePreparation::CurrentGuildArenaDefenderLineup());
    tab->changed.Set(this, [number](bool on) {
      if (on) BattlePreparation::ChangeGuildArenaDefenderLineup(number);
    });
  }
}

// Undoes what Init, BindLineups and DisplayWeakness set up. The handler of btnChangeHero is not
// set in this class, so it is left alone here.
void BattlePreparationHud::Deinit() {
  CancelCalls();
  for (engine::Button* button : {btnStartBattle.Get(), btnReturnHome.Get(), btnAutoArrange.Get()})
    button->click.Clear();
  for (const auto& tab : guildArenaLineups) tab->changed.Clear();
  BossWeaknessRoot->DestroyChildrenNow();
}

void BattlePreparationHud::OnBattlePreparationStart() {
  UpdateHeroNumLabel();
  if (guildArenaRoundInfo->GetObject().ActiveSelf())
    guildArenaRoundInfo->SetInfo(GameData::GetGuildArenaData().GetBattlePreviewInfo());
  // Start from transparent, or controls that are already visible would have nothing to fade.
  controls->alpha = 0;
  FadeControls(true);
}

// The running fade is killed first; otherwise two tweens could pull alpha in opposite directions
// when a fade out follows closely on a fade in.
void BattlePreparationHud::FadeControls(bool shown) {
  mFade.Kill();
  mFade = engine::FadeTo(*controls, shown ? 1 : 0, shown ? 0.2f : 0.15f);
}

// With three heroes placed and five allowed, the label reads 3/5. The fight power is refreshed
// along with it because it is summed over the same list of heroes.
void BattlePreparationHud::UpdateHeroNumLabel() {
  labelHeroNum->text =
      fmt::format("{}/{}", BattleRun::Map().GetFightingHeroes().size(), BattleRun::Data().MaxBattleHero);
  ShowFightPower();
}

// Shows fight power only where the enemy is the map's own and the troops are the player's, unhurt: elsewhere the
// numbers would mislead.
void BattlePreparationHud::ShowFightPower() {
  const ELevelType type = battle::startByHomeData.LevelType();
  const bool comparable = type == ELevelType::Story || type == ELevelType::Troops || type == ELevelType::Corps;
  const int enemy = BattleRun::Data().EnemyFightPower;
  fightPower->SetActive(comparable && enemy > 0 && BattleManager::Instance().initData.UseServerPlayerData);

  int own = 0;
  // A troop whose hero is not found in GameData adds nothing to the sum.
  for (const battle::BattleTroopData& troop : BattleRun::Map().GetFightingHeroes())
    if (const auto hero = GameData::Hero(troop.Param.HeroType))
      own += state::FightPowerHelper::CalculateHeroFightPower(*hero);
  labelPlayerPower->text = std::to_string(own);
  labelEnemyPower->text = std::to_string(enemy);
}

// Hiding all labels first keeps lines of an earlier, longer list from staying on screen. Rules
// beyond the number of labels are dropped: with four rules and three labels, the fourth is not
// shown.
void BattlePreparationHud::ShowRules() {
  HideJammingRule();
  const std::vector<RuleLine> lines = RuleLines();
  for (size_t i = 0; i < lines.size() && i < labelRules.size(); ++i) {
    const engine::Object& line = labelRules[i]->GetObject();
    labelRules[i]->text = state::JammingRules::GetDescription(lines[i].rule);
    labelRules[i]->Show(true);
    line.Find("IMG_Arrow")->Get<engine::Sprite>()->name = lines[i].arrow;
    line.Find("Label_No")->SetActive(lines[i].arrow.empty());
  }
  rules->SetActive(!lines.empty());
  rulesTitle->SetActive(!lines.empty());
}

void BattlePreparationHud::HideJammingRule() {
  for (const auto& label : labelRules) label->Show(false);
  rules->SetActive(false);
  rulesTitle->SetActive(false);
}

void BattlePreparationHud::DisplayWeakness() {
  BossWeaknessRoot->DestroyChildrenNow();
  std::set<std::vector<int>> told;  // the bear and his cub share their lines, and two plates would cover each other
  for (const battle::Unit* unit : battle::BattleObjectManager::FindUnit(battle::Side::Ai)) {
    if (!dynamic_cast<const battle::Boss*>(unit)) continue;
    const std::vector<int>& lines = data::BossTypeCsvData::WeaknessArray(data::BossCsvData::BossType(unit->RID));
    // Bosses are compared by the content of their lines, not by their type. For a second boss with
    // equal lines insert reports false, so the one plate stands at the boss that FindUnit lists
    // first.
    if (told.insert(lines).second)
      bossWeaknessTemplate.Make<WidgetBossWeakness>(BossWeaknessRoot.Get()).Init(unit->MapPos(), lines, *fightPower);
  }
}

void BattlePreparationHud::OnStartTap() {
  const std::vector<battle::BattleTroopData> fighting = BattleRun::Map().GetFightingHeroes();
  if (fighting.empty()) return ViewManager::RedMessage(Loc::Str(LOC_NO_HERO));
  if (battle::CanStartBattleByJammingRule(fighting)) return BattleManager::Instance().StartBattle();
  // A toast replaces the one before it, so all rules share one.
  std::string text;
  // Empty messages are skipped so that they leave no blank line: "A", "" and "B" become A and B on
  // two lines.
  for (const std::string& message : battle::StartRefusalMessages())
    if (!message.empty()) text += (text.empty() ? "" : "\n") + message;
  ViewManager::RedMessage(text);
}

void BattlePreparationHud::OnAutoArrangeTap() {
  constexpr double Pause = 0.8;  // seconds
  // A second tap within 0.8 seconds is dropped before any other check, so the messages below
  // cannot be repeated quickly either. The stored time starts at -1, which lets a tap at time 0
  // through, as the gap is then 1 second.
  if (engine::Time::now - mLastAutoArrangeTime <= Pause) return;
  mLastAutoArrangeTime = engine::Time::now;
  if (IsAutoArrangeLocked()) return ViewManager::RedMessage(Loc::Str(LOC_QUICK_LINE_UP_UNLOCK));
  if (BattleRun::Map().GetFightingHeroes().empty()) return ViewManager::RedMessage(Loc::Str(LOC_NO_HERO));
  // While a group is still on its way the tap has no effect and gives no message, though it has
  // already started the pause.
  if (HaveAllGroupsArrived()) BattlePrepareManager::Instance().AutoArrangeHeroes();
}

engine::Routine<> BattlePreparationHud::SaveArenaDefendHeroesAndRetureHome() {
  const battle::MapData& map = BattleRun::Data();
  proto::Records<wire::FightHero> heroes;
  for (const battle::BattleTroopData& troop : map.GetTroopDataOnSlot(battle::Side::Player))
    heroes.push_back(proto::Make<wire::FightHero>(
        {.id = troop.Param.HeroType, .pos = map.GetBattleSlotId(troop.Id, battle::Side::Player)}));
  // An empty defence is not sent; the player stays on this screen and can place heroes.
  if (heroes.empty()) co_return ViewManager::RedMessage(Loc::Str(LOC_CANT_NO_DEF_CORPS));

  // The reply is ignored and the list that was sent is stored, so heroes is passed to Ask a second
  // time after the request.
  const auto store = [](const auto&, const proto::Records<wire::FightHero>& saved) {
    GameData::SetArneaDefendHeroes(saved);
  };
  // Home is loaded only after a successful answer. After a refusal the screen stays, and the
  // line-up can be saved again.
  if (co_await state::Ask<wire::ArenaSetDefendHeroes>({.heroes = heroes}, store, heroes).OnRefused(NoteRefusedDefence))
    GameLoadingManager::LoadHomeAtBattle();
}

engine::Routine<> BattlePreparationHud::SaveGuildArenaDefendHeroesAndRetureHome() {
  proto::Records<wire::GuildArenaTroopBase> troops;
  // Sends every line-up, not just the one on display. Empty ones are left out but the others keep
  // their numbers: with the first and third filled, the records have ids 1 and 3. If all are
  // empty, the request still goes out with an empty list, unlike in the arena.
  for (int number = 1; number <= std::ssize(guildArenaLineups); ++number) {
    proto::Records<wire::GuildArenaHeroBase> heroes;
    for (const state::FightHeroData& hero : BattlePreparation::GuildArenaDefenderLineup(number))
      heroes.push_back(proto::Make<wire::GuildArenaHeroBase>({.id = hero.Id, .pos = hero.Pos}));
    if (!heroes.empty()) troops.push_back(proto::Make<wire::GuildArenaTroopBase>({.id = number, .heroes = heroes}));
  }

  const auto store = [](const wire::GuildArenaSetTroop::response& response) {
    GameData::GetGuildArenaData().UpdatePlayerLineup(response.fightHeroes);
  };
  const auto answer = co_await state::Ask<wire::GuildArenaSetTroop>({.fightHeroes = troops}, store)
                          .OnRefused(NoteRefusedDefence)
                          .Quietly();
  // This refusal shows that the player's guild is gone, so the stored guild id is cleared before
  // home is loaded.
  if (answer.ErrorCode() == net::NOT_IN_GUILD) GameData::UpdateGuildId(0);
  const auto goHome = [] { GameLoadingManager::LoadHomeAtBattle(); };
  // Success goes home directly; an error shows its box first and goes home from there.
  // PLAYER_KICKOFF, or a failure without an error, does nothing here. goHome captures nothing, so
  // a box may call it after this coroutine has ended.
  if (answer)
    goHome();
  else if (answer.ErrorCode() == net::NOT_IN_GUILD)
    ViewManager::ShowMsgBox(Loc::Str(LOC_GUILD_OPERATION_ERROR), goHome);
  else if (answer.error && answer.ErrorCode() != net::PLAYER_KICKOFF)
    ui::SystemMsgBox::ShowServerError(*answer.error, goHome);
}

}  // namespace battlefield
