/*
 * Checks how events run their handlers: in the order added, only while the owner lives, and with
 * an error kept to the handler that threw it. Listener appends what it hears to a shared string,
 * so one comparison shows who ran and in which order. Unlike Event, Handlers holds the same
 * handler only once.
 */
#include "engine/base/event.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

namespace engine {
namespace {

struct Listener : Referable {
  explicit Listener(std::string& heard, char name = 'm') : heard(heard), name(name) {}
  void Hear(int n) { heard += name + std::to_string(n); }
  std::string& heard;
  char name;
};

TEST(Event, RunsInOrderTwiceWhenAddedTwiceAndRemoveTakesOne) {
  std::string heard;
  Listener a(heard, 'a'), b(heard, 'b');
  Event<int> event;
  event.Add(&a, &Listener::Hear);
  event.Add(&b, &Listener::Hear);
  event.Add(&a, &Listener::Hear);
  event.Raise(1);
  // Takes the earlier of a's two entries, so b2 comes before a2.
  event.Remove(&a, &Listener::Hear);
  event.Raise(2);
  EXPECT_EQ(heard, "a1b1a1b2a2");
}

TEST(Event, SkipsHandlersWhoseOwnerIsGoneEvenWhileItRuns) {
  std::string heard;
  auto second = std::make_unique<Listener>(heard);
  Event<int> event;
  // Destroys the next handler's owner during the first raise, so not even that one reaches it.
  event.Add(Unowned([&](int) { second.reset(); }));
  event.Add(second.get(), &Listener::Hear);
  event.Raise(1);
  event.Raise(2);
  EXPECT_EQ(heard, "");
}

TEST(Event, ThatIsNeverRaisedDoesNotCollectTheHandlersOfThoseWhoAreGone) {
  const auto captured = std::make_shared<int>();
  Event<> event;
  // Each owner dies at the end of its statement. At most one copy may remain beside the test's
  // own.
  for (int visit = 0; visit < 100; ++visit) event.Add(std::make_unique<Referable>().get(), [captured] {});
  EXPECT_LE(captured.use_count(), 2);
}

TEST(Event, CapturesNeedAnOwner) {
  int count = 0;
  auto capturing = [&count] { ++count; };
  static_assert(!std::is_constructible_v<Callback<>, decltype(capturing)>);
  static_assert(!std::is_constructible_v<Callback<>, std::function<void()>>);
  Event<> event;
  event.Add(Unowned(capturing));
  event.Add(std::make_unique<Referable>().get(), capturing);
  event.Raise();
  EXPECT_EQ(count, 1);
}

TEST(Event, AnErrorEndsOneHandlerAndIsLogged) {
  LogCapture log;
  int ran = 0;
  Event<> event;
  event.Add([] { throw std::runtime_error("no such hero"); });
  event.Add(Unowned([&] { ++ran; }));
  event.Raise();
  EXPECT_EQ(ran, 1);
  EXPECT_TRUE(log.Contains("no such hero"));
}

TEST(Handlers, HoldEachOnceAndWhatAHandlerAddsWaitsForTheNextRaise) {
  std::string heard;
  Listener a(heard);
  Handlers<int> handlers;
  handlers.Add(&a, &Listener::Hear);
  handlers.Once(&a, &Listener::Hear);  // already there
  handlers.Once(Unowned([&](int) {
    heard += "once";
    // Added during raise 1, it runs in raise 2 and is gone by raise 3.
    handlers.Once(Unowned([&](int) { heard += "later"; }));
  }));
  handlers.Raise(1);
  handlers.Raise(2);
  handlers.Raise(3);
  EXPECT_EQ(heard, "m1oncem2laterm3");
  handlers.Set(Unowned([&](int) { heard = "only"; }));
  handlers.Raise(4);
  EXPECT_EQ(heard, "only");
}

}  // namespace
}  // namespace engine
