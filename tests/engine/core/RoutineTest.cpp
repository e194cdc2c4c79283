/*
 * Follows routines from start to end by what they write into one shared log. The worker's routines
 * add a word at each stretch they run, and the tests start, step, stop or await them, let frames
 * pass with Run, and compare what was logged since the last look. Reading the log empties it, so
 * the order of the Heard calls matters, and some calls serve just to drop what a start has
 * written.
 */
#include "engine/core/Routine.h"

#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> heard;
// The exchange leaves an empty log behind, so the next expectation sees new entries alone.
std::vector<std::string> Heard() {
  return std::exchange(heard, {});
}

// Logs its text when it is destroyed, which shows the moment a routine's local variables go,
// whether it ran out or was stopped. A copy would log a second time, hence none is allowed.
struct Farewell {
  std::string Text;
  explicit Farewell(std::string text) : Text(std::move(text)) {}
  Farewell(const Farewell&) = delete;
  ~Farewell() { heard.push_back(Text); }
};

class Worker : public Component {
 public:
  bool Open = false;
  // Set by the test once StartRoutine has returned. That is early enough for StopsItself, which
  // first reads it after a frame.
  RoutineHandle Handle;

  Routine Short() {
    heard.push_back("short");
    co_return;
  }
  Routine Count(int to) {
    const Farewell farewell("cleaned");
    for (int i = 1; i <= to; ++i) {
      heard.push_back(std::to_string(i));
      co_await NextFrame();
    }
    heard.push_back("done");
  }
  Routine Sleep(float seconds) {
    // One object is awaited twice, and the second wait must last its full length again.
    const Seconds nap(seconds);
    co_await nap;
    heard.push_back("once");
    co_await nap;
    heard.push_back("twice");
  }
  Routine WaitForGate() {
    auto open = [this] { return Open; };
    co_await Until(open);
    heard.push_back("open");
  }
  Routine Outer() {
    heard.push_back("outer");
    co_await Count(2);
    heard.push_back("outer goes on");
  }
  Routine Await(Routine inner) {
    co_await inner;
    heard.push_back("outer goes on");
  }
  Routine AwaitBehindGate(Routine inner) {
    auto open = [this] {
      heard.push_back("open?");
      return Open;
    };
    co_await Until(open);
    co_await inner;
    heard.push_back("outer goes on");
  }
  Routine Failing() {
    co_await NextFrame();
    throw InvalidOperation("in a routine");
  }
  Routine Careful() {
    bool failed = false;
    try {
      co_await Failing();
    } catch (const InvalidOperation&) {
      failed = true;
    }
    heard.push_back(failed ? "caught" : "missed");
  }
  Routine StopsItself() {
    const Farewell farewell("cleaned");
    co_await NextFrame();
    // Stopping the running routine doesn't cut it off here; it goes on to the next co_await and is
    // destroyed there, so the last line isn't reached.
    StopRoutine(Handle);
    heard.push_back("to the next wait");
    co_await NextFrame();
    heard.push_back("never");
  }
  Routine EndsItsHost() {
    co_await NextFrame();
    // The component is gone after this, while the routine still runs to its next wait. From here
    // on it may not touch the worker's members.
    DestroyNow(&Owner());
    heard.push_back("still here");
    co_await Count(3);
    heard.push_back("never");
  }

  COMPONENT(Worker, Component)
  FIELDS()
};
REGISTER(Worker)

class RoutineTest : public test::EngineTest {
 protected:
  RoutineTest() { heard.clear(); }
  Ref<Worker> _worker = Object::Create("worker")->Add<Worker>();
};

TEST_F(RoutineTest, FirstStretchRunsInsideTheCall) {
  const RoutineHandle over = _worker->StartRoutine(_worker->Short());
  EXPECT_THAT(Heard(), ElementsAre("short"));
  // Short has no wait, so it is over before StartRoutine returns.
  EXPECT_FALSE(over.IsRunning());

  const RoutineHandle counting = _worker->StartRoutine(_worker->Count(2));
  EXPECT_THAT(Heard(), ElementsAre("1"));
  Run();
  EXPECT_THAT(Heard(), ElementsAre("2"));
  EXPECT_TRUE(counting.IsRunning());
  Run();
  EXPECT_THAT(Heard(), ElementsAre("done", "cleaned"));
  EXPECT_FALSE(counting.IsRunning());
}

TEST_F(RoutineTest, DeactivationEndsThemForGoodDisablingDoesNot) {
  _worker->StartRoutine(_worker->Count(5));
  _worker->SetEnabled(false);
  Heard();
  Run();
  EXPECT_THAT(Heard(), ElementsAre("2"));
  _worker->Owner().SetActive(false);
  EXPECT_THAT(Heard(), ElementsAre("cleaned"));
  // On an inactive object the start is refused: the handle is empty and one error is logged.
  EXPECT_FALSE(_worker->StartRoutine(_worker->Count(1)));
  EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
  _worker->Owner().SetActive(true);
  Heard();
  Run(3);
  EXPECT_THAT(Heard(), IsEmpty());
  // A disabled component can start one.
  EXPECT_TRUE(_worker->StartRoutine(_worker->Count(1)));
  Heard();
  // The routine is cleaned up within this call, without a frame in between.
  Destroy(&_worker->Owner());
  EXPECT_THAT(Heard(), ElementsAre("cleaned"));
}

TEST_F(RoutineTest, SecondsCountAnewAndTestsThatAreOverCostNoFrame) {
  _worker->StartRoutine(_worker->Sleep(0.1f));
  RunSeconds(0.08f);
  EXPECT_THAT(Heard(), IsEmpty());
  // 0.08 + 0.04 = 0.12 seconds are past the first 0.1; another 0.12 then cover the second wait,
  // which began when the first ended.
  RunSeconds(0.04f);
  EXPECT_THAT(Heard(), ElementsAre("once"));
  RunSeconds(0.12f);
  EXPECT_THAT(Heard(), ElementsAre("twice"));

  _worker->StartRoutine(_worker->WaitForGate());
  Run(2);
  EXPECT_THAT(Heard(), IsEmpty());
  _worker->Open = true;
  Run();
  EXPECT_THAT(Heard(), ElementsAre("open"));
  _worker->StartRoutine(_worker->WaitForGate());
  EXPECT_THAT(Heard(), ElementsAre("open"));
}

TEST_F(RoutineTest, AnInnerRoutineRunsInTheOuterOnesPlace) {
  const RoutineHandle outer = _worker->StartRoutine(_worker->Outer());
  EXPECT_THAT(Heard(), ElementsAre("outer", "1"));
  // The first frame brings 2. In the second the inner routine ends and the outer one goes on at
  // once, with no frame lost between them.
  Run(2);
  EXPECT_THAT(Heard(), ElementsAre("2", "done", "cleaned", "outer goes on"));
  EXPECT_FALSE(outer);

  const RoutineHandle stopped = _worker->StartRoutine(_worker->Outer());
  Heard();
  // Stopping the outer routine also destroys the inner one it waits for, as the farewell shows.
  _worker->StopRoutine(stopped);
  EXPECT_THAT(Heard(), ElementsAre("cleaned"));
  Run(3);
  EXPECT_THAT(Heard(), IsEmpty());

  _worker->StartRoutine(_worker->Careful());
  Run();
  EXPECT_THAT(Heard(), ElementsAre("caught"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
  // With nobody awaiting it, the exception ends up as an error line; Careful above caught the same
  // one, and nothing was logged.
  _worker->StartRoutine(_worker->Failing());
  Run();
  EXPECT_THAT(TakeErrors(), ElementsAre("InvalidOperation: in a routine"));
}

TEST_F(RoutineTest, OneThatStopsItselfOrEndsItsHostRunsToItsNextWait) {
  _worker->Handle = _worker->StartRoutine(_worker->StopsItself());
  Run();
  EXPECT_THAT(Heard(), ElementsAre("to the next wait", "cleaned"));
  _worker->StartRoutine(_worker->EndsItsHost());
  Run(3);
  // No "1" follows, so the Count it awaits after its host's end isn't begun.
  EXPECT_THAT(Heard(), ElementsAre("still here"));
  EXPECT_FALSE(_worker);
}

TEST_F(RoutineTest, ARoutineIsAnObjectOfItsOwn) {
  Routine routine = _worker->Count(4);
  EXPECT_THAT(Heard(), IsEmpty());
  // Making the routine ran nothing. Step runs it to its next wait without asking whether the last
  // one is over, and returns false once it has ended.
  EXPECT_TRUE(routine.Step());
  EXPECT_TRUE(routine.Step());
  EXPECT_THAT(Heard(), ElementsAre("1", "2"));

  // Handed to a component it goes on from there, on one component at a time.
  _worker->StartRoutine(routine);
  const Ref<Worker> other = Object::Create("other")->Add<Worker>();
  // The second start takes the routine from the first component, and each start runs one stretch:
  // 3, then 4. Stopping all on the first one therefore leaves it alone.
  other->StartRoutine(routine);
  EXPECT_THAT(Heard(), ElementsAre("3", "4"));
  _worker->StopAllRoutines();
  EXPECT_FALSE(routine.Ended());
  while (routine.Step()) {
  }
  EXPECT_THAT(Heard(), ElementsAre("done", "cleaned"));
  Run(2);
  EXPECT_THAT(Heard(), IsEmpty());

  Routine failing = _worker->Failing();
  failing.Step();
  // Stepped by hand, a routine throws at whoever steps it instead of logging an error.
  EXPECT_THROW(failing.Step(), InvalidOperation);
}

TEST_F(RoutineTest, OneThatIsAwaitedIsSteppedOnceAFrameWhoeverSteppedItBefore) {
  Routine counting = _worker->Count(3);
  _worker->StartRoutine(counting);
  // The start gave 1 and the await steps it on to 2. Though started and awaited, it moves once in
  // the next frame, to 3.
  _worker->StartRoutine(_worker->Await(counting));
  EXPECT_THAT(Heard(), ElementsAre("1", "2"));
  Run();
  EXPECT_THAT(Heard(), ElementsAre("3"));
  Run();
  EXPECT_THAT(Heard(), ElementsAre("done", "cleaned", "outer goes on"));

  // Finished by hand it keeps nobody waiting.
  Routine sleep = _worker->Sleep(1000);
  _worker->StartRoutine(_worker->Await(sleep));
  Run();
  while (sleep.Step()) {
  }
  Run();
  EXPECT_THAT(Heard(), ElementsAre("once", "twice", "outer goes on"));

  // And nobody asks again what he waited for before it.
  Routine count = _worker->Count(1);
  _worker->StartRoutine(_worker->AwaitBehindGate(count));
  _worker->Open = true;
  Run();
  // The gate is asked at the start and once more in the frame that finds it open; then 1 is heard.
  // This step ends the count, and the next frame goes on without a third question.
  count.Step();
  Run();
  EXPECT_THAT(Heard(), ElementsAre("open?", "open?", "1", "done", "cleaned", "outer goes on"));
}

TEST_F(RoutineTest, OneMayEndOrMoveOnOthersOfTheSameFrame) {
  struct Driver {
    static Routine Drive(Ref<Worker> worker, Routine other, RoutineHandle ended) {
      co_await NextFrame();
      other.Step();
      worker->StopRoutine(ended);
    }
  };
  Routine moved = _worker->Count(9);
  Routine sleeping = _worker->Sleep(1000);
  _worker->StartRoutine(sleeping);
  // The driver starts first, so it runs before both.
  const RoutineHandle ended = _worker->StartRoutine(_worker->Count(5));
  _worker->StartRoutine(Driver::Drive(_worker, moved, ended));
  _worker->StartRoutine(moved);
  Heard();
  // The count to five says its 2, then the driver steps the moved one to 2 and stops the former,
  // which is cleaned up. The moved one isn't stepped again in this frame.
  Run();
  EXPECT_THAT(Heard(), ElementsAre("2", "2", "cleaned"));
  Run();
  EXPECT_THAT(Heard(), ElementsAre("3"));
  // This step skips the rest of the first sleep and logs "once"; the second 1000 seconds start
  // here and are over at 2000.
  sleeping.Step();  // now it sleeps anew, from here
  Time::Test::SetNow(2000);
  Run();
  EXPECT_THAT(Heard(), ElementsAre("once", "twice", "4"));
}

}  // namespace
