// Starts the home scene: camera, input, buildings, chat, a due dialogue and chapter card, and at last the HUD. Without
// a login it sets up nothing.
#pragma once
#include <map>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/scene/singleton.h"
#include "engine/scene/type.h"
#include "features/home/buildings/building.h"
#include "features/rewards/view_reward_helper.h"

namespace features {

class HomeManager : public engine::SceneSingleton<HomeManager> {
 public:
  PART(engine::Object, buildings);    // all of them lie below it
  PART(engine::Object, walkingPath);  // the parent of the engine::Route "Flyship", on which the crusade's ship arrives

  Building* GetBuilding(Building::Type type) const;  // null: the scene has none, or has not started yet
  std::vector<Building*> GetAllBuildings() const;
  void OnTapBuilding(const Building& building);

  // A long list, in popups of five that follow each other.
  void ShowTooMuchRewards(const ViewRewardHelper::Rewards& rewards);

  void Started() override;
  void Destroyed() override;

 private:
  engine::Routine<> EnterHome();
  engine::Routine<> ShowDialog(int id);
  engine::Routine<> LoadingFadeOutEnd();
  engine::Routine<> ShowInGroups(ViewRewardHelper::Rewards rewards, state::PlayerData before);

  std::map<Building::Type, engine::Ref<Building>> mBuildings;
  engine::Ref<engine::Object> mCloud;  // the clouds of the first entry, until the camera has flown through them
};

}  // namespace features
