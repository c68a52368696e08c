// Every view of this room opens, starts and closes, as its samples fill it.
#include "tests/ui/every_view.h"

namespace battlefield {
namespace {

using ui::EveryView;

TEST_F(EveryView, OpensStartsAndCloses) { CheckViewsOf("battlefield"); }

}  // namespace
}  // namespace battlefield
