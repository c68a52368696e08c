// Two small armies that march up to each other, fight, cheer, and begin anew: what a battle looks like, without one.
#pragma once
#include "engine/draw/model.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"

namespace tools {

struct Rank {
  std::string model;
  int count = 6;
  float behind = 0;  // units behind the front
  float gap = 2;     // between neighbours
  int life = 3;      // blows that each of them stands
};
RECORD(Rank, (model, count, behind, gap, life))

class Skirmish : public engine::Component {
 public:
  std::vector<Rank> FIELD(player), FIELD(enemy);
  float FIELD(march, 16);        // units from the middle where they begin
  engine::Template FIELD(blow);  // particles on whoever is struck
  std::string FIELD(arrow);      // a model

  void Started() override;
  void Update() override;

 private:
  struct Fighter {
    engine::Ref<engine::Object> object;
    engine::Ref<engine::Model> model;
    int side = 1;  // -1: the player's, on the left
    float front = 0;
    int life = 0;
    double next = 0;  // its next blow
    size_t target = 0;
  };
  void Begin();
  void AddRank(const Rank& rank, int side);
  void Fight(Fighter& fighter);
  void Loose(size_t by);  // an arrow
  void Strike(size_t by);
  void ShowNumber(engine::Vec3 at, bool hard);
  void Cheer();

  std::vector<Fighter> mFighters;
  double mOver = 0;  // when they begin anew; 0: nobody has won yet
};

}  // namespace tools
