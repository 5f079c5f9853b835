#include "core/device/StateMachine.h"

#include <gtest/gtest.h>

#include "framework/threads/Thread.h"

namespace kiv {
namespace {

struct Lamp;

struct LampState {
  virtual ~LampState() = default;
  virtual int doPress(Lamp& lamp) const = 0;
  void doEnterState(Lamp& lamp) const;
};

struct Lamp {
  explicit Lamp(const LampState& first) : states(*this, first) {}

  StateMachine<Lamp, LampState> states;
  int changes = 0;
};

void LampState::doEnterState(Lamp& lamp) const {
  ++lamp.changes;
}

struct Off : LampState {
  int doPress(Lamp& lamp) const override;
} const off;
struct On : LampState {
  int doPress(Lamp& lamp) const override { return lamp.states.enter(off), 0; }
} const on;
int Off::doPress(Lamp& lamp) const {
  return lamp.states.enter(on), 1;
}

TEST(StateMachine, RunsOperationsOfTheCurrentState) {
  Lamp lamp(off);
  EXPECT_EQ(lamp.states.run(&LampState::doPress), 1);
  EXPECT_EQ(lamp.states.run(&LampState::doPress), 0);
  EXPECT_TRUE(lamp.states.is(off));
  EXPECT_EQ(lamp.changes, 2);
}

TEST(StateMachine, ChangesUnderALockOnlyFromTheExpectedState) {
  Lamp lamp(off);
  CriticalSectionLock busy(lamp.states.getLock());
  Thread transport([&](ThreadRun&) -> DWORD {
    EXPECT_FALSE(lamp.states.replace(on, off));
    EXPECT_TRUE(lamp.states.replace(off, on));
    return 0;
  });
  transport.startAndWait();
  EXPECT_TRUE(lamp.states.is(on));
  EXPECT_EQ(lamp.changes, 1);
}

}  // namespace
}  // namespace kiv
