#include "engine/clock.h"
#include "engine/component.h"
#include "engine_test.h"

namespace {

struct Speaker : Component {
  std::vector<std::string> said;
  RoutineRef running;

  Routine say(std::string word, float pause) {
    said.push_back(word);
    co_await Seconds(pause);
    said.push_back(word + "!");
  }
  Routine inTurn() {
    co_await say("one", 0.1f);
    co_await say("two", 0);
    said.push_back("done");
  }
  Routine stopsItself() {
    const OnScopeExit undo([this] { said.push_back("undone"); });
    running.stop();
    said.push_back("still here");
    co_await NextTick();
    said.push_back("never");
  }
  Routine startsThenStops() {
    co_await NextTick();
    running.stop();
    stopRoutines();
    said.push_back("on to the next wait");
    running = start(say("younger", 0));
    co_await NextTick();
    said.push_back("never");
  }
  Routine fails() {
    co_await NextTick();
    throw std::runtime_error("hoarse");
  }
  Routine waitsForFailure() {
    co_await fails();
    said.push_back("went on");
  }
};

struct RoutineTest : EngineTest {
  Node node = create("crier");
  Ref<Speaker> speaker = node.add<Speaker>();
};

using Said = std::vector<std::string>;

TEST_F(RoutineTest, StartsImmediatelyAndWaitsExactly) {
  const RoutineRef say = speaker->start(speaker->say("hello", 0.5f));
  EXPECT_EQ(speaker->said, Said{"hello"});
  run(29);
  EXPECT_TRUE(say.running());
  Clock::setScale(0);
  run(10);
  Clock::setScale(1);
  run(1);
  EXPECT_EQ(speaker->said, (Said{"hello", "hello!"}));
  EXPECT_FALSE(say.running());
  say.stop();  // has no effect on a finished routine
  EXPECT_LE(Loop::run(60), 15) << "after a long pause, the missed ticks are skipped";
}

TEST_F(RoutineTest, CanWaitForAnotherRoutine) {
  speaker->start(speaker->inTurn());
  run(6);
  EXPECT_EQ(speaker->said, (Said{"one", "one!", "two"}));
  run(1);
  EXPECT_EQ(speaker->said.back(), "done");
}

TEST_F(RoutineTest, StoppedRoutineEndsAtNextWait) {
  Routine later = speaker->stopsItself();  // created here, started later
  speaker->running = speaker->start(std::move(later));
  EXPECT_EQ(speaker->said, (Said{"still here"}));
  speaker->running.stop();
  EXPECT_EQ(speaker->said, (Said{"still here", "undone"}));

  speaker->said.clear();
  speaker->start(speaker->startsThenStops());
  run(3);
  EXPECT_EQ(speaker->said, (Said{"on to the next wait", "younger", "younger!"}));
}

TEST_F(RoutineTest, FailureIsReportedAndWaitersContinue) {
  speaker->start(speaker->waitsForFailure());
  run(2);
  EXPECT_EQ(speaker->said, Said{"went on"});
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(RoutineTest, HidingEndsRoutinesButNotTimers) {
  int ticks = 0;
  speaker->repeat("clock", 0, 1, [&] {
    if (++ticks == 3) speaker->cancel("clock");
  });
  speaker->repeat("clock", 0, 1, [&] {
    if (++ticks == 3) speaker->cancel("clock");
  });
  EXPECT_EQ(ticks, 0) << "the timer must not fire during the call that starts it";
  speaker->start(speaker->say("hello", 0.1f));
  run(1);
  EXPECT_EQ(ticks, 1);
  node.hide();
  speaker->after("bell", 0, [&] { speaker->after("bell", 0, [&] { speaker->said.push_back("rings again"); }); });
  run(300);
  EXPECT_EQ(speaker->said, (Said{"hello", "rings again"}));
  EXPECT_EQ(ticks, 3);
  speaker->start(speaker->say("hidden", 0));
  EXPECT_EQ(errors.size(), 1u);
}

}  // namespace
