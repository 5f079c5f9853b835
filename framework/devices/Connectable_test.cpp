/*
 * Builds small stacks by linking components on both sides and checks how opens, visitors and holds
 * travel through them. The protocol passes opens and closes on to the adapter, whose counters show
 * when the shared use count lets one through. Visitors record where they stopped, and shared
 * pointers play the owners of device and stack.
 */
#include "framework/devices/Connectable.h"

#include <gtest/gtest.h>

#include "framework/devices/ConnectionManager.h"
#include "framework/devices/PrintAdapter.h"
#include "framework/devices/VisitorManager.h"

namespace kiv {
namespace {

class Adapter : public PrintAdapter {
public:
  // The comma counts the call first and then answers openCode, so failed opens are counted too.
  int doOpen() override { return ++opens, openCode; }
  int doClose() override { return ++closes, 0; }

  int opens = 0, closes = 0, openCode = 0;
};

class Protocol : public Connectable {
public:
  using Connectable::doAccept;
  // In the tests below a visitor whose device is side A goes on to side B, and one whose device is
  // the adapter goes up.
  void doAccept(Visitor& visitor) override { visitor.doAtPrintProtocol(*this, getSide(0)); }
  int doOpen() override { return getSide(1)->open(); }
  int doClose() override { return getSide(1)->release(); }
};

/// Remembers where it was stopped.
class AdapterVisitor : public Visitor {
public:
  void doAtPrintAdapter(Connectable& component, Connectable* from) override {
    visited = &component, cameFrom = from;
  }

  Connectable *visited = nullptr, *cameFrom = nullptr;
};

/// A device over a protocol over an adapter.
class StackTest : public testing::Test {
protected:
  StackTest() {
    link(device_, protocol_);
    link(protocol_, adapter_);
  }
  static void link(Connectable& above, Connectable& below) {
    EXPECT_TRUE(above.setSide(1, &below));
    EXPECT_TRUE(below.setSide(0, &above));
  }

  PrintAdapter device_;
  Protocol protocol_;
  Adapter adapter_;
};

TEST_F(StackTest, IsOpenedByItsFirstUserAndClosedByItsLast) {
  adapter_.openCode = 5;
  EXPECT_EQ(protocol_.open(), 5);
  adapter_.openCode = 0;
  for (int user = 0; user < 3; ++user) EXPECT_EQ(protocol_.open(), 0);
  // One failed open and one for the first of three users make 2; the later two users only raise
  // the count.
  EXPECT_EQ(adapter_.opens, 2);
  protocol_.release();
  protocol_.release();
  EXPECT_EQ(adapter_.closes, 0);
  protocol_.release();
  EXPECT_EQ(adapter_.closes, 1);
  // One release too many answers 0 and closes nothing, and the count is still good for a new open.
  EXPECT_EQ(protocol_.release(), 0);
  EXPECT_EQ(adapter_.closes, 1);
  EXPECT_EQ(protocol_.open(), 0);
  EXPECT_EQ(adapter_.opens, 3);
}

TEST_F(StackTest, IsVisitedFromTheDeviceDown) {
  AdapterVisitor visitor;
  EXPECT_EQ(visitor.setDevice(&device_), &device_);
  protocol_.doAccept(visitor);
  EXPECT_EQ(visitor.visited, &adapter_);
  EXPECT_EQ(visitor.cameFrom, &protocol_);
  EXPECT_EQ(visitor.getResult(), 0);

  // One that comes from below, such as the notice of a lost connection, goes up.
  AdapterVisitor notice;
  notice.setDevice(&adapter_);
  protocol_.doAccept(notice);
  EXPECT_EQ(notice.visited, &device_);
}

TEST_F(StackTest, RefusesWhatItDoesNotKnow) {
  NullVisitorManager manager;
  Visitor* unknown = manager.doGet("startScanVisitor");
  unknown->setDevice(&device_);
  protocol_.doAccept(*unknown);
  EXPECT_EQ(unknown->getResult(), 1);
  manager.doRelease(unknown);
  manager.doRelease(nullptr);

  Visitor visitor;
  Data data;
  Connectable plain;
  plain.accept(visitor);
  plain.doWrite(data);
  EXPECT_EQ(visitor.getResult(), 1);
  EXPECT_EQ(data.getStatus(), 1);
  EXPECT_FALSE(plain.setSide(2, &plain));
  EXPECT_EQ(protocol_.getSide(5), &adapter_);
}

TEST_F(StackTest, IsHeldTogetherWithItsDevice) {
  class Device : public PrintAdapter {
  public:
    std::shared_ptr<void> hold() override { return life.lock(); }
    std::weak_ptr<void> life;
  } device;
  // The device in the fixture has nothing above it and no stack, so the climb ends in null.
  EXPECT_EQ(adapter_.hold(), nullptr);
  auto deviceLife = std::make_shared<int>(), stackLife = std::make_shared<int>();
  device.life = deviceLife;
  link(device, protocol_);
  protocol_.setStack(stackLife);
  std::shared_ptr<void> held = adapter_.hold();
  EXPECT_EQ(deviceLife.use_count(), 2);
  EXPECT_EQ(stackLife.use_count(), 2);
  held.reset();
  stackLife.reset();  // it is being taken apart
  // The device could still be had, but without its stack the answer is null, and the device
  // pointer taken on the way up is dropped, which brings its count back to 1.
  EXPECT_EQ(adapter_.hold(), nullptr);
  EXPECT_EQ(deviceLife.use_count(), 1);
}

TEST(NullConnectable, StaysClosed) {
  NullConnectionManager manager;
  Connectable* connection = manager.doGet(nullptr, "", "print");
  Data data;
  Visitor visitor;
  EXPECT_EQ(connection->name(), "null");
  EXPECT_EQ(connection->open(), 6);
  // No open succeeded, so the count is 0 and doClose, which would answer 6, isn't reached.
  EXPECT_EQ(connection->release(), 0);
  EXPECT_EQ(connection->open(), 6);
  connection->doWrite(data);
  EXPECT_EQ(data.getStatus(), 6);
  connection->doAccept(visitor);
  EXPECT_EQ(visitor.getResult(), 1);
  manager.doRelease(connection);
}

}  // namespace
}  // namespace kiv
