// Hands a hero's emblem level on to a hero with a lower one, for gems. The giver starts again from 0.
#pragma once
#include "engine/widgets/list.h"
#include "features/heroes/emblem/emblem_widgets.h"
#include "features/heroes/info/widget_hero_sub_info.h"
#include "ui/view.h"

namespace features {

class WidgetSparRules;

// A hero with his emblem level: an heir to choose, or one of the two parties with the level that he will have.
class WidgetEmblemBearer : public engine::Component {
 public:
  PART(engine::Sprite, spriteHead, spriteFrame);
  PART(engine::Label, labelBefore);
  OPTIONAL_PART(engine::Label, labelName, labelAfter);
  OPTIONAL_PART(engine::Toggle, toggle);

  void SetInfo(const state::HeroData* hero, int levelAfter = 0);  // null: nobody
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
