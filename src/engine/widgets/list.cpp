#include "engine/widgets/list.h"

namespace engine {

COMPONENT(List, Component, (row, rows, view))

}  // namespace engine
