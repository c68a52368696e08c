// Hands a hero's emblem level on to a hero with a lower one, for gems. The giver starts again from 0.
#pragma once
#include "engine/widgets/list.h"
#include "features/heroes/emblem/emblem_widgets.h"
#include "features/heroes/info/widget_hero_info.h"
#include "ui/view.h"

namespace features {

class WidgetSparRules;

// An heir to choose: his portrait, with the level of his emblem.
class WidgetSelectHeroIcon2 : public WidgetHeroInfo {
 public:
  PART(engine::Label, labelBadgeLevel);
  PART(engine::Toggle, toggle);

  void UpdateInfo() override;
};

// The giver or the heir: a hero with the level of his emblem before and after.
class WidgetEmblemBearer : public engine::Component {
 public:
  PART(engine::Sprite, spriteHead, spriteFrame);
  PART(engine::Label, labelName, labelBefore, labelAfter);

  void SetInfo(const state::HeroData* hero, int levelAfter);  // null: nobody
};

class ViewEmblemInheritance : public ui::View {
 public:
  PART(WidgetEmblemBearer, giver, heir);
  PART(WidgetEmblem, emblemShow);
  PART(engine::List, candidates);
  PART(engine::Object, nobody);
  PART(engine::Label, labelPrice);
  PART(engine::Button, btnConfirm, btnHelp);
  PART(WidgetSparRules, scriptRules);
  PART(engine::PlayTween, scriptSuccessEffect);

  void SetInfo(int heroId);
  void OnStart() override;

 private:
  void Choose(HeroPtr target);
  engine::Routine<> OnTapInherit();

  HeroPtr mSource, mTarget;
};

}  // namespace features
