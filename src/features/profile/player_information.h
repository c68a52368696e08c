// The player centre: the player's own profile, and the way to his portrait and to the settings.
#pragma once
#include "engine/widgets/bars.h"
#include "features/profile/player_icons.h"
#include "ui/view.h"

namespace features {

class ViewPlayerInformation : public ui::View {
 public:
  PART(WidgetPlayerHead, head);
  PART(engine::Label, labelName, labelLevel, labelExp, labelVipLevel, labelGuildName, labelMaxHeroLevel, labelAccount);
  PART(engine::ProgressBar, barExp);
  PART(engine::Button, buttonPlayerCenter, buttonHead);

  void GotoPlayerCenter();  // the settings take this view's place

  void OnStart() override;

 private:
  engine::Routine<> ShowGuildName();
  engine::Routine<> OnTapHead();
};

}  // namespace features
