// The whole sheet of one hero, usually another player's.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "state/heroes/hero_data.h"
#include "ui/view.h"

namespace features {

// A forward declaration is enough, since the class below holds only Refs to it.
class WidgetSparInfomation;

class ViewHeroDetailInfomation : public ui::View {
 public:
  PART(engine::Sprite, heroStar, heroColor, heroRank, heroIcon, heroType);
  PART(engine::Label, heroName, heroBreak, heroLevel, heroFightPower, heroCharacterType);
  PART(engine::Label, masterPowerLevel, labelQualification, emblemLevel);
  PART(engine::List, attributes, emblemAttributes);
  // Of each pair, SparRoot with noSpar and EmblemRoot with noEmblem, SetInfo activates one.
  PART(engine::Object, SparRoot, EmblemRoot, noSpar, noEmblem);
  std::vector<engine::Ref<WidgetSparInfomation>> FIELD(sparsInfo);
  std::vector<engine::Ref<engine::Label>> FIELD(milestoneTexts);
  // Runs parallel to milestoneTexts: entry i of both stands for badge level 3 * (i + 1), so their
  // orders must match.
  std::vector<engine::Ref<engine::Sprite>> FIELD(milestoneCheckers);
  PART(engine::Button, closeCollider);

  void SetInfo(const state::HeroData& data, int fightPower);  // the power as the server tells it
};

}  // namespace features
