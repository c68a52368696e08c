// Every view of this room opens, starts and closes, as its samples fill it.
#include "tests/ui/every_view.h"

namespace features {
namespace {

constexpr int PartsOfViews = 8;
struct EveryView : ui::EveryView, testing::WithParamInterface<int> {};

TEST_P(EveryView, OpensStartsAndCloses) { CheckViewsOf("features", GetParam(), PartsOfViews); }
INSTANTIATE_TEST_SUITE_P(Features, EveryView, testing::Range(0, PartsOfViews));

}  // namespace
}  // namespace features
