/*
 * Checks an event that calls its handlers in the order they were added, each known by its target
 * and a method or key. Listeners write what they hear into one shared list, and Heard returns that
 * list and empties it, so each check sees only what is new. The tests change the handlers during a
 * raise, let targets or the event itself end, and add and remove from several threads at once.
 */
#include "engine/core/Event.h"

#include <thread>

#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> heard;
std::vector<std::string> Heard() {
  return std::exchange(heard, {});
}

struct Listener : EventTarget {
  explicit Listener(std::string name) : Name(std::move(name)) {}
  std::string Name;
  // Runs after the value was noted, so that a test can change the event or throw in the middle of
  // a raise.
  std::function<void()> Then;

  virtual void Hear(int value) {
    heard.push_back(Name + std::to_string(value));
    if (Then) {
      Then();
    }
  }
};
struct Louder : Listener {
  using Listener::Listener;
  void Hear(int value) override { heard.push_back(Name + "!" + std::to_string(value)); }
};
// Not an EventTarget: the event learns of its end through the shared pointer.
struct Held : std::enable_shared_from_this<Held> {
  void Hear(int value) { heard.push_back("held" + std::to_string(value)); }
};

class EventTest : public test::EngineTest {
 protected:
  EventTest() { heard.clear(); }
  Event<int> _event;
  Listener _a{"a"};
  Listener _b{"b"};
};

TEST_F(EventTest, AHandlerIsAnObjectAndItsMethod) {
  Louder loud("c");
  // Removing what was never added does nothing.
  _event.Remove(&_a, &Listener::Hear);
  _event.Add(&_a, &Listener::Hear);
  // The method named is that of the base, but the call is virtual and reaches Louder.
  _event.Add(&loud, &Listener::Hear);
  _event.Add(&_a, &Listener::Hear);
  _event(1);
  EXPECT_THAT(Heard(), ElementsAre("a1", "c!1", "a1"));
  // Takes out one entry, the last: a, c, a becomes a, c.
  _event.Remove(&_a, &Listener::Hear);
  _event(2);
  EXPECT_THAT(Heard(), ElementsAre("a2", "c!2"));

  // Replaces all handlers there were.
  _event.Set(&_b, &Listener::Hear);
  _event(3);
  EXPECT_THAT(Heard(), ElementsAre("b3"));
  EXPECT_EQ(_event.Handlers().size(), 1u);
  EXPECT_EQ(_event.Handlers()[0].Target, static_cast<void*>(&_b));
  _event.Clear();
  EXPECT_FALSE(_event.HasHandlers());

  // Lambdas cannot be compared, so the key stands for this one when it is removed. Another key
  // removes nothing.
  _event.Add(&_a, "key", [](int value) { heard.push_back("lambda" + std::to_string(value)); });
  _event(4);
  _event.Remove(&_a, "other");
  _event.Remove(&_a, "key");
  _event(5);
  EXPECT_THAT(Heard(), ElementsAre("lambda4"));
}

TEST_F(EventTest, ReportsTellVirtualMethodsApart) {
  struct Watcher : Listener {
    using Listener::Listener;
    virtual void Look(int) {}
  } watcher("w");
  _event.Add(&watcher, &Watcher::Hear);
  _event.Add(&watcher, &Watcher::Look);
  // Target and signature are the same, so only the method can tell the two entries apart.
  EXPECT_NE(_event.Handlers()[0].Method, _event.Handlers()[1].Method);
}

TEST_F(EventTest, ARaiseRunsThoseThatWereThereWhenItBegan) {
  auto late = std::make_unique<Listener>("late");
  _event.Add(&_a, &Listener::Hear);
  _event.Add(&_b, &Listener::Hear);
  _event.Add(late.get(), &Listener::Hear);
  // The first handler makes its changes while the other two are still to come. The raise keeps to
  // the handlers it began with, except that a target which has ended is passed over.
  _a.Then = [&] {
    _event.Remove(&_b, &Listener::Hear);  // still runs
    _event.Add(&_a, &Listener::Hear);     // not yet
    late.reset();                         // skipped
  };
  _event(1);
  EXPECT_THAT(Heard(), ElementsAre("a1", "b1"));
}

TEST_F(EventTest, TheRaiserMayGoAndAnExceptionReachesIt) {
  auto event = std::make_unique<Event<int>>();
  event->Add(&_a, &Listener::Hear);
  event->Add(&_b, &Listener::Hear);
  // The event ends while it is being raised. The second handler must still be called, so the raise
  // cannot depend on the event being alive.
  _a.Then = [&] { event.reset(); };
  (*event)(1);
  EXPECT_THAT(Heard(), ElementsAre("a1", "b1"));

  _event.Add(&_a, &Listener::Hear);
  _event.Add(&_b, &Listener::Hear);
  _a.Then = [] { throw InvalidOperation("stop"); };
  // An exception goes through to whoever raised the event, and the handlers after it are not
  // called.
  EXPECT_THROW(_event(2), InvalidOperation);
  EXPECT_THAT(Heard(), ElementsAre("a2"));
}

TEST_F(EventTest, SubscriptionsEndWithTheirSubscriberOrHoldIt) {
  {
    Listener gone("gone");
    _event.Add(&gone, &Listener::Hear);
  }
  auto held = std::make_shared<Held>();
  const std::weak_ptr<Held> watch = held;
  // A plain pointer does not keep the object alive. Once it has gone, the next raise passes over
  // it and no handler is left.
  _event.Add(held.get(), &Held::Hear);
  _event(1);
  held.reset();
  _event(2);
  EXPECT_THAT(Heard(), ElementsAre("held1"));
  EXPECT_FALSE(_event.HasHandlers());

  held = std::make_shared<Held>();
  // Given as a shared pointer, the object is held by the event and still hears 3 after the reset.
  _event.Add(held, &Held::Hear);
  Held* raw = held.get();
  held.reset();
  _event(3);
  // The event's share keeps raw valid up to here, and removing the handler gives that share up.
  _event.Remove(raw, &Held::Hear);
  _event(4);
  EXPECT_THAT(Heard(), ElementsAre("held3"));
}

TEST_F(EventTest, AddingAndRemovingAreAtomic) {
  std::vector<std::thread> threads;
  std::vector<std::unique_ptr<Listener>> listeners;
  for (int i = 0; i < 4; ++i) {
    // The listeners stay where they are when the vector grows, since it holds only pointers to
    // them.
    Listener* listener = listeners.emplace_back(std::make_unique<Listener>("t")).get();
    threads.emplace_back([this, listener] {
      for (int n = 0; n < 2000; ++n) {
        _event.Add(listener, &Listener::Hear);
        if (n % 2 == 0) {
          _event.Remove(listener, &Listener::Hear);
        }
      }
    });
  }
  // Handlers run on the thread that raises, which is this one alone, so the list they write to
  // needs no lock.
  for (int i = 0; i < 100; ++i) {
    _event(0);
  }
  for (std::thread& thread : threads) {
    thread.join();
  }
  // Each thread adds 2000 times and removes 1000 times, so four of them leave 4 * 1000.
  EXPECT_EQ(_event.Handlers().size(), 4000u);
}

}  // namespace
