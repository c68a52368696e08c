// One attempt at refining an emblem: the smith works, then the outcome is told. Input is locked until it has been.
#pragma once
#include "features/heroes/emblem/emblem_widgets.h"
#include "ui/view.h"

namespace features {

class ViewEmblemRefiningResult : public ui::View {
 public:
  PART(WidgetEmblemRefiningProcess, emblemRefiningProcess);
  PART(WidgetEmblemRefiningResult, emblemRefiningResult);
  PART(WidgetEmblem, emblemShow);
  PART(engine::PlayTween, tweenUpgradeResultShow, tweenResult);
  PART(engine::Label, labelTitle, labelOldLevel, labelCurrentLevel, labelCurrentLevelUnit, labelNext);
  PART(engine::Object, success, fail);

  // `badgeId` is the hero's row of HeroBadge; `callback` runs when the view closes.
  void SetInfo(int badgeId, int oldLevel, int currentLevel, emblem::RefiningResult result, engine::Callback<> callback);

 private:
  engine::Routine<> Reveal(bool isSuccess, int currentLevel);
};

}  // namespace features
