/*
 * Shows a tip, moving dots and a hero while a scene loads, and draws clouds over the change from
 * one level to the next. CloudLoading::LoadLevel chains callbacks: Close covers the screen, then
 * the tweens stop and the level loads, then Open uncovers it if asked. The clouds are one shared
 * object with a single pending callback, so a new Play replaces what an earlier one was still
 * waiting to do.
 */
#include "app/loading/loading_views.h"

#include "app/loading/scene_loading.h"
#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/LoadingText.h"
#include "data/tables/Localization.h"
#include "data/tables/Skill.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/engine.h"
#include "engine/scene/templates.h"
#include "engine/widgets/input_lock.h"
#include "state/game_data.h"
#include "ui/items/icons.h"
#include "ui/roots.h"

namespace app {

using data::HeroesCsvData;
using data::Loc;
using engine::Random;
using state::GameData;
using namespace ui;

COMPONENT(app::ViewLoadingTips, engine::Component)
COMPONENT(app::WidgetLoadingPoint, engine::Component)
COMPONENT(app::ViewLoadingHeroInfo, engine::Component, (), (UpdateHeroInfo))
COMPONENT(app::CloudLoading, engine::Component)

void ViewLoadingTips::Started() {
  labelTip->text =
      tips.empty() ? "no tips X_X" : engine::Label::translate(tips[size_t(Random::Int(0, int(tips.size())))]);
  spritePhoto->name = fmt::format("ui_Loading_Label{}", Random::IntBetween(1, 4));
}

void WidgetLoadingPoint::Started() { ShowDots(); }

void WidgetLoadingPoint::Update() {
  constexpr double Beat = 0.6;
  if (engine::Time::realNow - lastUpdateDotTime <= Beat) return;
  // Runs 0, 1, 2 and back to 0, which ShowDots turns into one, two and three dots.
  dotNum = (dotNum + 1) % 3;
  ShowDots();
}

void WidgetLoadingPoint::ShowDots() {
  lastUpdateDotTime = engine::Time::realNow;
  labelDot->text = std::string(size_t(dotNum + 1), '.');
}

void ViewLoadingHeroInfo::Started() {
  int hero = GameLoadingManager::HeroId;
  // With an id that the table lacks, one of the heroes meant for players is drawn at random.
  if (!HeroesCsvData::Data.contains(hero)) {
    std::vector<int> heroes;
    for (const auto& [id, row] : HeroesCsvData::Data)
      if (row.IsForPlayer) heroes.push_back(id);
    hero = heroes.at(size_t(Random::Int(0, int(heroes.size()))));
  }
  UpdateHeroInfo(hero);
}

void ViewLoadingHeroInfo::UpdateHeroInfo(int heroId) {
  constexpr float Most = 40;  // the attribute value at the end of a bar
  const data::HeroesRecord& hero = HeroesCsvData::At(heroId);
  ShowSpecialTexts(heroId);
  ShowPortrait(heroId);
  spriteBackground->colour = UIHelper::ColorFromHex(hero.MainColor);
  spriteHeroRank->name = UIHelper::GetHeroRankIcon(heroId);
  spriteCharacterIcon->name = UIHelper::GetCharacterTypeSpriteIcon(heroId);
  spriteSkillIcon->name = data::SkillCsvData::IconResName(hero.Skill);

  labelHeroName->text = Loc::Str(hero.NameKey);
  labelHeroDes->text = Loc::Str(hero.DesKey);
  labelCharacterName->text = Loc::Str(data::CharactersCsvData::NameKey(hero.CharacterType));
  labelSkillName->text = Loc::Str(data::SkillCsvData::NameKey(hero.Skill));
  labelSkillDes->text = Loc::Str(data::SkillCsvData::DesKeyFromArray(hero.Skill, 0));
  labelQualification->text = Loc::Str(data::ERId::LOC_HERO_QUALIFICATION, std::to_string(hero.Qualification));
  // The bars take the missing share, so a stronger hero gives a smaller value: 10 gives 1 - 10 /
  // 40 = 0.75, and 40 gives 0.
  progressSTR->SetValue(1 - float(hero.Str_Base) / Most);
  progressCMD->SetValue(1 - float(hero.Cmd_Base) / Most);
  progressINT->SetValue(1 - float(hero.Int_Base) / Most);
}

// Some of these texts are only for the player's first days, or for those who have not bought much.
void ViewLoadingHeroInfo::ShowSpecialTexts(int heroId) {
  // The second text goes to specialText3, the third to specialText2.
  const std::array slots{specialText1, specialText3, specialText2};
  for (const auto& slot : slots) slot->Show(false);
  const int days = GameData::DayOfTargets() - 1;
  bool any = false;
  for (const auto& [id, row] : data::LoadingTextCsvData::Data) {
    if (row.LoadingPic != std::to_string(heroId)) continue;
    for (size_t i = 0; i < std::min(slots.size(), row.Text.size()); ++i) {
      const std::string& kind = row.TextCancealTyep.at(i);
      const int limit = row.TextCancealParam.at(i);
      // Each kind names the condition under which its text shows; an unknown kind stays hidden. A
      // day limit of 3 admits days 0 to 2, while a VIP limit of 3 still admits level 3.
      if (!(kind == "DayConceal" && days < limit) && !(kind == "VipLevelConceal" && GameData::Player.VIP <= limit))
        continue;
      slots[i]->text = Loc::Str(row.Text[i]);
      slots[i]->Show(true);
      any = true;
    }
    // Only the first row for this hero counts.
    break;
  }
  specialText->SetActive(any);
}

void ViewLoadingHeroInfo::ShowPortrait(int heroId) {
  const data::HeroesRecord& hero = HeroesCsvData::At(heroId);
  const bool advertised = !hero.UISpriteAdsName.empty();  // a picture with the face in it
  spriteHeroFace->name = advertised ? "" : hero.UISpriteFaceName;
  const std::string& body = advertised ? hero.UISpriteAdsName : hero.UISpritePoseName;
  // Without a picture name the texture keeps the path it had.
  if (!body.empty()) textureHeroBody->SetPath("Portrait/" + body);
}

CloudLoading& CloudLoading::Instance() {
  static engine::Ref<CloudLoading> instance;
  if (!instance) instance = &engine::Templates::Make<CloudLoading>("UI/CloudLoading", &Roots::Overlay());
  return *instance;
}

void CloudLoading::Play(bool closing, float after, engine::Callback<> onFinish) {
  // The end of an earlier run must not fire now: it would call the new callback at the wrong time.
  CancelCalls();
  mFinish = std::move(onFinish);
  GetObject().SetActive(true);
  for (auto* cloud : GetObject().AllBelow<engine::InterfaceTween>()) cloud->Play(closing);
  // Takes the callback out before calling it, since it may lead to the next Play, which sets
  // mFinish itself, as Open does after a load.
  After(after, {this, [this] { std::exchange(mFinish, {})(); }});
}

void CloudLoading::Close(engine::Callback<> onFinish) {
  float longest = 0;
  for (auto* cloud : GetObject().AllBelow<engine::InterfaceTween>(true)) longest = std::max(longest, cloud->time);
  // Calls back half a second before the slowest cloud is done: with 1.5 seconds, after 1.
  Play(true, longest - 0.5f, std::move(onFinish));
}

void CloudLoading::Open(engine::Callback<> onFinish) { Play(false, 1, std::move(onFinish)); }

// The callbacks hold the lock, so input is free again also when a later request cancels this one.
void CloudLoading::LoadLevel(const std::string& levelName, bool openCloudWhenFinished) {
  // The lock is taken here, before the clouds close, and goes along in each copy of the callback.
  const auto loaded = [this, openCloudWhenFinished, lock = engine::InputLock()] {
    if (openCloudWhenFinished) Open({});
  };
  const auto covered = [this, levelName, loaded] {
    engine::Tweens::KillAll();
    Run(DoLoadLevel(levelName, {this, loaded}));
  };
  Close({this, covered});
}

// Both arguments are taken by value, because the routine can live on after its caller has
// returned.
engine::Routine<> CloudLoading::DoLoadLevel(std::string levelName, engine::Callback<> onFinish) {
  co_await engine::Scenes::Load(std::move(levelName));
  onFinish();
}

}  // namespace app
