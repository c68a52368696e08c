// Announces a hero who joins, or who was owned already and became emblems. It can be dismissed after his entrance.
#pragma once
#include "engine/widgets/images.h"
#include "ui/view.h"

namespace features {

class HeroPresenter;

class ViewNewHero : public ui::View {
 public:
  PART(engine::Button, buttonDismiss);
  PART(engine::Label, labelHeroName, labelHeroDescription, labelHeroExchageEmblem, labelCharacterName, labelSkillName);
  PART(engine::Label, labelExchageEmblemNum, labelReceived, labelReceivedEn);
  PART(engine::Sprite, spriteSkill, spriteCharacter, spriteHeroType, spriteHero, spriteGradientBar, spriteRank,
       spriteEmblem);
  PART(HeroPresenter, heroPresenter);
  PART(engine::Object, objCharacterSkillParent, objExChangeEmblemParent, dismissHint);
  std::vector<engine::Ref<engine::Object>> FIELD(stars);
  PART(engine::PlayTween, getNewHeroTween, heroInfoTween);

  void SetInfo(int heroId);                // one of the player's
  void SetInfo(int heroId, int heroStar);  // one who is not in the roster
  void SetInfo(int heroId, bool isHas, int emblemCount);

  void OnCreate() override;
  void OnStartTweenFinished() override;

 private:
  engine::Routine<> Enter();

  int mHeroId = 0;
};

}  // namespace features
