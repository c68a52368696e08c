// The best heroes of other players, who walk through the base, chat, and sometimes bring a present.
#pragma once
#include <memory>
#include <vector>

#include "engine/draw/model.h"
#include "engine/scene/route.h"
#include "features/home/actors/player_chat.h"
#include "features/home/camera/home_input.h"
#include "state/home/patrol_data.h"
#include "state/wire.h"

namespace features {

// One visitor. A tap takes his present, or else shows his player.
class PatrolHero : public HomeTappable {
 public:
  using Player = std::shared_ptr<state::wire::HomePromotePlayerInfo>;

  bool HasReward = false;

  // Null when the player's hero cannot be shown.
  static PatrolHero* Make(Player player, bool isReward, engine::Object& parent);

  // Ends when the hero has gone in at the end of the route and has rested, and no present of his is being claimed.
  engine::Routine<> Walk(engine::Ref<engine::Route> path);
  bool IsWalking() const { return mWalk.Playing(); }
  bool MaySpeak() const;           // he brings nothing, and will be in sight until he has finished
  void UpdateChat(bool isReward);  // says something: thanks, or small talk
  WidgetHomePlayerChat& Bubble() const { return *mChat; }

  void OnTap() override;
  void Destroyed() override;

 private:
  engine::Routine<> Claim();
  engine::Routine<> Cheer();
  engine::Routine<> Thank();  // when there soon is room for a remark
  engine::Routine<> ShowPlayer();

  Player mPlayerData;
  engine::Ref<engine::Model> mActor;
  engine::Ref<WidgetHomePlayerChat> mChat;
  engine::Tween mWalk;
  engine::RoutineRef mClaim;
};

// Fetches the visitors once a day, chooses some for each entry, and keeps them walking on the routes below its object.
class PatrolHeroManager : public engine::Component {
 public:
  static void ClearRecord();  // the next entry fetches anew

  void Started() override;

 private:
  using Players = state::wire::HomePromotePlayers::response;

  engine::Routine<> Invite();
  void StartHeroWalk(const Players& list, state::PatrolHeroSaveData memory);
  engine::Routine<> Patrol(engine::Ref<PatrolHero> hero);
  engine::Routine<> MakeRemarks();

  std::vector<engine::Route*> mPaths;
  std::vector<int> mCurrentPathIndex;  // indexes of the routes on which a hero walks
};

}  // namespace features
