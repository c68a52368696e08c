// Every view of this room opens, starts and closes, as its samples fill it.
#include "tests/ui/every_view.h"

namespace tutorial {
namespace {

using ui::EveryView;

TEST_F(EveryView, OpensStartsAndCloses) { CheckViewsOf("tutorial"); }

}  // namespace
}  // namespace tutorial
