// The figures that are no battle objects, such as a summoned fish. The stage owns this, and the cues say all they do.
#pragma once
#include <map>

#include "battle/presentation.h"
#include "battlefield/figures/glide.h"
#include "engine/draw/model.h"

namespace battlefield {

class LooseFigures : public engine::Component {
 public:
  void Make(const battle::cue::Model& cue);
  void Move(const battle::cue::MoveModel& cue);
  void Remove(battle::ModelId id);
  void Clear();

  void Update() override;

 private:
  struct Figure {
    engine::Ref<engine::Object> object;
    engine::Ref<engine::Model> model;
    engine::Vec3 place;
    Glide glide;
  };
  std::map<battle::ModelId, Figure> mFigures;
};

}  // namespace battlefield
