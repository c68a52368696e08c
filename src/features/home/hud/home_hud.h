// The HUD of the home scene, and the hub from which every feature is opened. Screens reach it as HomeHUD::Find(), which
// is null in other scenes. Each section below names its source file.
#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/draw/camera.h"
#include "engine/scene/singleton.h"
#include "engine/scene/type.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/play_tween.h"
#include "features/home/hud/hud_widgets.h"
#include "features/home/screens.h"
#include "features/shops/base/purse.h"

namespace features {

class ViewMap;
struct Route;

class HomeHUD : public engine::SceneSingleton<HomeHUD> {
 public:
  using Callback = engine::Callback<>;  // any may be left empty
  using Hero = std::shared_ptr<state::HeroData>;
  using HeroPage = screen::HeroInfo::Page;

  PART(engine::Sprite, spriteHeadIcon, spriteFrame);
  PART(engine::Label, labelName, labelLevel, labelVipLevel, labelPowestFive, labelEnergy);
  PART(WidgetPurse, labelGold, labelGem);
  PART(engine::ProgressBar, sliderEnergy);
  PART(engine::Object, sceneHUDRoot);  // the parent of name tags and bubbles; hidden while a view covers the base
  PART(engine::PlayTween, tweenHUD);   // the panel with all counters and buttons
  PART(engine::Object, leftButtons, rightTopButtons, rightBottomButtons);
  PART(engine::Button, buttonEnergyPlus, buttonGoldPlus, buttonGemPlus, buttonPlayer, buttonSettings, buttonChat);
  PART(engine::Button, buttonEvent, buttonMall, buttonSevenTargetReward, buttonVipPackage, buttonFirstPurchasePackage,
       buttonSparTreasure);
  PART(engine::Button, buttonHero, buttonEquipment, buttonCharacterSkillTree, buttonBag, buttonDailyQuest,
       buttonMainQuest);
  PART(engine::Object, eventHint, hasNewMainQuestHint, hasCompletedMainQuestHint, dailyQuestHint, bagHint,
       equipmentHint, heroHint, characterSkillTreeHint, buyGoldHint, vipPackageHint, sevenTargetRewardHint);
  OPTIONAL_PART(MainQuestTip, widgetMapMainQuestTips);
  PART(WidgetNewFeaturePreview, widgetNewFeaturePreview);
  PART(WidgetHomeHand, widgetHomeHand);
  PART(engine::Object, viewChat);  // carries the ViewChat, which answers the message "TryToggle"
  float FIELD(buttonPadding, 92);  // between the middles of two buttons of the bottom row
  engine::Template FIELD(buildingNamePrefab), FIELD(heroBGPrefab), FIELD(guildTeamBGPrefab);

  // --- Entry, counters and fades: home_hud.cpp ---

  void Enter();
  void Enter(float delay);  // the panel slides in after so many seconds
  void Show();              // refreshes everything, and asks the server for news at most once a minute
  void Hide();              // the base takes no touches and shows no name tags; the panel stays
  void RefreshHomehud(bool isNoTutorial);

  void UpdateInfo();
  void UpdateInfoLevelUp();
  void UpdatePlayerHeadFrame();
  void UpdateEnergy();

  // Makes room in the bottom row for a button that has just been unlocked, and lets it grow.
  void ShowButton(engine::Button& button, Callback onComplete = {});
  void ScreenFadeInOut(Callback onScreenBlack, Callback onFinished);

  void OnTapEnergyPlus();
  void OnTapGoldPlus();
  void OnTapGemPlus();
  void OnTapPlayer();

  void Created() override;
  void Started() override;
  void Update() override;
  void Destroyed() override;

  // --- Which buttons and red dots are shown: home_hud_hints.cpp ---

  void CheckAvailableButtons();
  void CheckHints();  // updates the red dots, the main quest and the next feature
  void CheckHintsAfterRushComplete() { CheckHints(); }
  void CheckPopups(bool isNoTutorial);
  void CheckBuildPoint();
  void CheckHasNewMail();
  void CheckGuildHint();
  void ShowExploreHint(bool visible);
  void TryCheckTravelShop();
  void UpdateMainQuestTips();
  void TryShowLoginRewards();
  void OpenChangeName();
  void OpenFirstPurchaseTip();

  // --- Tutorials, the pointing hand and the return from a battle: home_hud_tutorials.cpp ---

  void ShowTutorial(std::string_view className);  // nothing when the game has no such tutorial
  bool HasTutorial() const;                       // a tutorial is showing
  bool HasDialog() const;
  // Starts the tutorial that is due. While a screen, a box or a dialogue covers the base, or input is locked, the
  // tutorial waits until that has gone. The world map may be open: each tutorial leads on from there.
  void TryShowTutorial();
  engine::Routine<> DelayShowTutorial();  // calls TryShowTutorial() after three frames without input
  void CheckTutorialInGuild();
  void CheckTutorialGuildArena();
  void CheckTutorialGuildTeam();
  void ShowMapTutorial();
  void ShowHandOnBattleMap();
  engine::Routine<> ShowHandDelay();

  // --- Opening features: home_hud_navigation.cpp ---

  // The rule for a view that covers the base: the HUD hides now, and shows again when the view closes.
  void HideOnOpenView(ui::View& view, bool fullScreen);
  // Counters, main quest and bottom row lie above the map. The caller says with SetInfo() what it shows.
  ViewMap& ShowViewMap(bool animated);

  void OnTapMap();
  void RuneGotoMap(Callback afterStartTween, Callback afterClose);
  void OnTapTroopsChallenge() { GotoTroopsChallenge({}); }
  void GotoTroopsChallenge(Callback afterStartTween);
  void GotoTroopsMode(int mode);  // opens the drills, and there the mode of that row of PlayModeAttackOn
  void OnTapCorpsChallenge() { OpenCorps(false); }
  void OpenCorps(bool isShop, Callback afterStart = {});
  struct CrusadeCallbacks {
    Callback beforeStart, start, close, closeTween;
  };
  void OnTapCrusadeChallenge() { OpenCrusadeChallenge({}, {}); }
  void OpenCrusadeChallenge(screen::Crusade asked, const CrusadeCallbacks& callbacks);
  void OnTapArena() { OpenArena(false); }
  void OpenArena(bool isEnterShop);
  void OnTapArenaTopRank();
  engine::Routine<> OnTapRank();
  void OnTapShop() { OpenShop(false); }
  void OpenShop(bool isEnterTravelShop);
  void OnTapExploreTreasure() { OpenExploreTreasure(false); }
  void OpenExploreTreasure(bool isEnterShop);
  void OnTapMail();
  void OnTapMine();  // collects what is waiting, or else opens the mine's screen
  void GotoMinePage();
  engine::Event<int> mineHarvested;  // carries the gold that has been collected

  void OnTapMainQuest();
  void OnTapDailyQuest();
  void OnTapBag();
  void OnTapHero();
  void OnTapEquipment();
  void OnTapEquipmentWithHero(Hero hero) { OpenHeroInfo(std::move(hero), HeroPage::Equipment); }
  void EnterHeroInfoAbility();
  void EnterHeroInfoSpar();
  void OpenHeroInfo(Hero hero, HeroPage page);
  void OnTapCharacterSkill();
  void OnTapChat();
  void OnTapEvent();
  void OnTapFirstPurchasePackage();
  void OnTapSparTreasure();
  void OnTapMall() { OnTapGemPlus(); }
  void OnTapSevenTargetReward();
  void OnTapVipPackage();

  // Backdrops that screens share: each that has called Show... calls Close... once.
  void ShowHeroBackground() { mHeroBG.Show(heroBGPrefab); }
  void CloseHeroBackground() { mHeroBG.Close(); }
  void ShowGuildTeamBackground() { mGuildTeamBG.Show(guildTeamBGPrefab); }
  void CloseGuildTeamBackground() { mGuildTeamBG.Close(); }

  // --- Every "go to": home_hud_goto.cpp. `onSuccess` runs just before the target opens, and not on a refusal ---

  void GotoForQuest(const state::QuestData& quest, std::string_view type, const std::vector<int>& targetLevels,
                    Callback onSuccess);
  void GotoForDailyQuest(std::string_view type, Callback onSuccess);
  void GotoForMission(std::string_view type, Callback onSuccess);
  void GotoForLevel(int levelId, Callback onSuccess);
  void GotoForLevel(const std::vector<int>& levelsId, Callback onSuccess);
  void GotoForChapter(int mapId, bool isElite, Callback onSuccess);
  void GotoForItem(int itemId, Callback onSuccess);

  // --- The guild and its tower: home_hud_guild.cpp ---

  void OnTapGuild() { OpenGuild(); }
  void OpenGuild(Callback opened = {});  // the search for a guild, for a player who has none
  void EnterGuildArenaShop();
  void TapGuildTeam(Callback afterStart = {});
  void LoadGuildTower(std::shared_ptr<state::wire::GuildBattleInfo> tour);
  void EnterGuildTowerByTutorial();
  // True from the start of a battle on the tower until the tower's view is shown again.
  static inline bool comesFromTower = false;

 private:
  void AnimateIn();
  void StartPromotions();
  void TryOpenFirstPurchaseTip();
  void UpdatePlayerLabels();
  engine::Routine<> BuyEnergy(int price, int count);
  engine::Routine<> RevealButton(engine::Ref<engine::Button> button, Callback onComplete);
  std::vector<engine::Button*> ButtonsByOrder() const;  // the bottom row, from the right

  void CheckTopRightButtons();
  void CheckTraveShop();

  engine::Routine<> PauseInput();
  engine::Routine<> BeginTutorial(engine::Ref<engine::Object> overlay);
  bool IsBaseCovered() const;
  void TryShowMap();
  void ReturnToMap(int levelId);
  engine::Routine<> ReturnToGuildTower();
  void ShowHandOnBattleMapWithOutMap();

  // Opens a screen under the rule of HideOnOpenView(); null when it has not opened.
  template <class Asked>
  ui::View* Cover(const Asked& asked, bool fullScreen = false) {
    ui::View* view = Screens::Open(asked);
    if (view) HideOnOpenView(*view, fullScreen);
    return view;
  }
  void ShowAfter(ui::View* view);  // Show() when it closes; null is nothing
  void CoverWithHeroes(ui::View* view);
  void AfterMapClosed();
  engine::Routine<> AskArena(bool isEnterShop);
  engine::Routine<> AskShop(bool isEnterTravelShop);
  engine::Routine<> ReveiveMineReward(std::string effect, int sound);

  void Follow(const Route& route, Callback onSuccess);

  engine::Routine<bool> EnterGuild(Callback opened);  // whether the guild or the search for one has opened
  engine::Routine<> EnterGuildArena(screen::GuildArena asked);
  engine::Routine<bool> EnterGuildTower();
  engine::Routine<> OpenGuildTower(std::shared_ptr<state::wire::GuildBattleInfo> tour, bool byTutorial);
  void ShowGuildArenaRewards();

  engine::Ref<engine::Camera> mMainCamera;
  engine::Ref<ui::View> mMap;  // until it is destroyed
  bool mMapOpened = false;     // until it begins to close
  Backdrop mHeroBG, mGuildTeamBG;
  bool mTutorialWaits = false;  // a tutorial is due, but the base is covered
  engine::RoutineRef mTowerLoad;
  bool mTowerSceneLoaded = false;
};

}  // namespace features
