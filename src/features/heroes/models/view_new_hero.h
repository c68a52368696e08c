// Announces a hero who joins, or one whom the player had already and who became pennants. The player can close it after
// the hero's entrance.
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
       spritePennant);
  PART(HeroPresenter, heroPresenter);
  PART(engine::Object, objCharacterSkillParent, objExChangeEmblemParent, dismissHint);
  std::vector<engine::Ref<engine::Object>> FIELD(stars);
  PART(engine::PlayTween, getNewHeroTween, heroInfoTween);

  void SetInfo(int heroId);                // a hero whom the player has
  void SetInfo(int heroId, int heroStar);  // a hero whom the player does not have
  void SetInfo(int heroId, bool isHas, int emblemCount);

  void OnCreate() override;
  void OnStartTweenFinished() override;

 private:
  engine::Routine<> Enter();

  int mHeroId = 0;
};

}  // namespace features
