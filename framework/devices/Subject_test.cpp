/*
 * Checks what observers receive, in which order, and that leaving waits for updates on other
 * threads. Recorders append their name and what they got to a common string, so the order of
 * delivery can be read off it, and then run the test's own function inside the update. The last
 * threaded test lets observers come and go under constant notification.
 */
#include "framework/devices/Subject.h"

#include <gtest/gtest.h>

#include "framework/devices/Discoverer.h"
#include "framework/devices/Observer.h"
#include "framework/threads/Thread.h"

namespace kiv {
namespace {

/// Writes down what it gets, then does what the test wants.
class Recorder : public Observer {
public:
  Recorder(std::string& record, char name) : record_(record), name_(name) {}

  void update(int event, const std::string& text) override { note(std::to_string(event) + text); }
  void update(int event, Data& data) override {
    note(std::to_string(event) + "#" + std::to_string(data.size()));
  }
  void update(const std::string& text) override { note(text); }
  void update(Data& data) override { note("#" + std::to_string(data.size())); }

  std::function<void()> then = [] {};

private:
  void note(const std::string& what) {
    record_ += name_ + what + " ";
    then();
  }

  std::string& record_;
  char name_;
};

class SubjectTest : public testing::Test {
protected:
  std::string notify() {
    record_.clear();
    subject_.notify(std::string());
    return record_;
  }

  std::string record_;
  Subject subject_;
  Recorder a_{record_, 'a'}, b_{record_, 'b'}, c_{record_, 'c'};
};

TEST_F(SubjectTest, DeliversEachKindInOrderOfAttachment) {
  Data data(3, 0);
  b_.attachTo(subject_);
  a_.attachTo(subject_);
  subject_.notify(7, "x");
  subject_.notify(7, data);
  subject_.notify("x");
  // b takes one byte of the three, so a, which gets the same buffer, sees 2.
  b_.then = [&] { data.consume(1, false); };
  subject_.notify(data);
  EXPECT_EQ(record_, "b7x a7x b7#3 a7#3 bx ax b#3 a#2 ");
}

TEST_F(SubjectTest, KeepsAnObserverAsOftenAsItAttached) {
  a_.attachTo(subject_);
  b_.attachTo(subject_);
  a_.attachTo(subject_);
  EXPECT_EQ(notify(), "a b a ");
  // The first of a's two entries goes, which turns a b a into b a.
  a_.detachFrom(subject_);
  EXPECT_EQ(notify(), "b a ");
  a_.attachTo(subject_);
  // Unlike detachFrom this strikes both of a's entries at the subject.
  a_.leave(subject_);
  EXPECT_EQ(notify(), "b ");
  Subject other;
  b_.attachTo(other);
  b_.detachFromAll();
  EXPECT_EQ(notify(), "");
}

TEST_F(SubjectTest, ObserversComeAndGoDuringADelivery) {
  a_.attachTo(subject_);
  b_.attachTo(subject_);
  // a leaves inside its own update without blocking. b was in the snapshot but is skipped, and c
  // attached too late for it, so c first hears the second delivery.
  a_.then = [&] {
    a_.leave(subject_);
    b_.detachFrom(subject_);
    c_.attachTo(subject_);
  };
  EXPECT_EQ(notify(), "a ");
  EXPECT_EQ(notify(), "c ");
}

TEST_F(SubjectTest, WhatAnObserverRaisesEndsTheDelivery) {
  a_.attachTo(subject_);
  b_.attachTo(subject_);
  a_.then = [] { throw 1; };
  // The exception doesn't reach this call, and b, next in line, gets nothing.
  EXPECT_EQ(notify(), "a ");
  a_.then = [] {};
  EXPECT_EQ(notify(), "a b ");
}

TEST_F(SubjectTest, IsLeftWhenAnotherThreadsUpdateIsOver) {
  Event begun, detached;
  std::atomic<bool> isOver = false;
  a_.then = [&] {
    // The update stays open until the main thread has detached, and the sleep gives a leave that
    // doesn't wait the time to return with isOver still false.
    begun.set();
    detached.wait(INFINITE);
    Sleep(20);
    isOver = true;
  };
  a_.attachTo(subject_);
  Thread reader([&](ThreadRun&) -> DWORD { return subject_.notify("reply"), 0; });
  reader.start();
  begun.wait(INFINITE);
  // A wait here would never end, as the update itself waits for the event set on the next line.
  a_.detachFrom(subject_);  // never waits
  detached.set();
  a_.leave(subject_);
  EXPECT_TRUE(isOver);
}

/// Lives as short as a task that listens for a reply.
class Listener : public Observer {
public:
  ~Listener() override { isGone_ = true; }
  void update(Data&) override { EXPECT_FALSE(isGone_); }

private:
  bool isGone_ = false;
};

TEST(Observer, LeavesBetweenTwoUpdates) {
  Subject subject;
  Listener shared;
  auto notifyWithoutPause = [&](ThreadRun& run) -> DWORD {
    for (Data data(1, 0); !run.isStopping();) subject.notify(data);
    return 0;
  };
  auto comeAndGo = [&](ThreadRun& run) -> DWORD {
    while (!run.isStopping()) {
      shared.attachTo(subject);
      shared.detachFrom(subject);
    }
    return 0;
  };
  Thread threads[] = {Thread(notifyWithoutPause), Thread(notifyWithoutPause), Thread(comeAndGo),
                      Thread(comeAndGo)};
  for (Thread& thread : threads) thread.start();

  const int rounds = getenv("TEST_LONG") ? 100000 : 5000;
  for (int round = 0; round < rounds; ++round) {
    Listener listener;
    listener.attachTo(subject);
    // The pause grows from 0 to 4900 steps and starts over every 50 rounds, so leave meets the
    // updates at different moments; round 51 counts down from 100.
    for (std::atomic<int> wait = round % 50 * 100; wait > 0; --wait) continue;  // up to some 50 us
    listener.leave(subject);
  }
  for (Thread& thread : threads) thread.stop(INFINITE);
  shared.leave(subject);
}

TEST(Discoverer, DoesNothingByItself) {
  Discoverer base;
  NullDiscoverer inert;
  DWORD needed = 7;
  EXPECT_EQ(base.getName(), "Discoverer");
  EXPECT_EQ(base.doDiscover(""), 1);
  EXPECT_EQ(inert.doDiscover(""), 0);
  // The two differ in doDiscover alone, so the rest is checked alike.
  for (Discoverer* discoverer : {&base, static_cast<Discoverer*>(&inert)}) {
    EXPECT_EQ(discoverer->doDiscoverSpecific(""), 0);
    EXPECT_EQ(discoverer->doGetDiscoveryDefaults(nullptr, 0, &needed), 1);
    EXPECT_EQ(discoverer->doSetDiscoveryDefaults(""), 1);
  }
}

}  // namespace
}  // namespace kiv
