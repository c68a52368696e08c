// Draws everything below its object as one piece, at its own depth: nothing from outside comes between. Inside,
// depths count among each other.
#pragma once
#include "engine/widgets/widget.h"

namespace engine {

class Panel : public Widget {
 public:
  bool clip = false;       // cuts off what reaches beyond its size
  bool eachChild = false;  // each child is such a piece of its own, later ones above: the root of all views
};

}  // namespace engine
