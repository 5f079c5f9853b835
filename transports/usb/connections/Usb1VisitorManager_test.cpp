#include "transports/usb/connections/Usb1VisitorManager.h"

#include <gtest/gtest.h>

#include "framework/devices/ConnectionOwner.h"

namespace kiv {
namespace {

/// A component that answers visitors as its kind does.
class Component : public Connectable {
public:
  Component(Usb1Visitor::AtComponent kind, Connectable& above) : kind_(kind) {
    setSide(0, &above);
    above.setSide(1, this);
  }
  using Connectable::doAccept;
  void doAccept(Visitor& visitor) override {
    ++visits;
    Usb1Visitor::visit(kind_, *this, visitor);
  }

  int visits = 0;

private:
  const Usb1Visitor::AtComponent kind_;
};

class EscVisitor : public Usb1Visitor {
public:
  EscVisitor() : Usb1Visitor("escCommandVisitor") {}
  std::unique_ptr<Usb1Visitor> clone() const override { return std::make_unique<EscVisitor>(); }
  void doAtUsb1EscProtocol(Connectable&, Connectable*) override { setResult(77); }
};

/// A scanner's connection, and what a visitor makes of it.
class Usb1VisitorTest : public testing::Test {
protected:
  int send(Visitor& visitor) {
    visitor.setDevice(&device_);
    session_.accept(visitor);
    return visitor.getResult();
  }
  int send(const std::string& name) {
    Visitor* visitor = manager_.doGet(name);
    int code = send(*visitor);
    manager_.doRelease(visitor);
    return code;
  }

  Usb1VisitorManager manager_;
  PrintAdapter device_;
  Component session_{&Usb1Visitor::doAtUsb1Session, device_};
  Component esc_{&Usb1Visitor::doAtUsb1EscProtocol, session_};
  Component adapter_{&Usb1Visitor::doAtUsb1PrintAdapter, esc_};
};

TEST_F(Usb1VisitorTest, PassesAllComponentsThatItHasNoOperationFor) {
  Usb1Visitor visitor;
  EXPECT_EQ(send(visitor), 0);
  EXPECT_EQ(adapter_.visits, 1);
}

TEST_F(Usb1VisitorTest, GoesUpFromTheAdapterToTheDevice) {
  class Lost : public Usb1Visitor {
    void doAtPrintAdapter(Connectable&, Connectable*) override { setResult(5); }
  } visitor;
  visitor.setDevice(&adapter_);
  adapter_.acceptForSideA(visitor);
  EXPECT_EQ(visitor.getResult(), 5);  // the device's
  EXPECT_EQ(session_.visits, 1);
  EXPECT_EQ(adapter_.visits, 0);
}

TEST_F(Usb1VisitorTest, EndsBehindTheSessionWhenItsNameIsUnknown) {
  EXPECT_EQ(send("Usb1NullVisitor"), 1);
  EXPECT_EQ(esc_.visits, 1);
  EXPECT_EQ(adapter_.visits, 0);
}

TEST_F(Usb1VisitorTest, IsRefusedWhenItBelongsToAnotherTransport) {
  Visitor visitor;
  EXPECT_EQ(send(visitor), 1);
}

TEST_F(Usb1VisitorTest, IsACopyOfTheFirstThatWasRegistered) {
  class Second : public EscVisitor {
    void doAtUsb1EscProtocol(Connectable&, Connectable*) override { setResult(78); }
  } second;
  EscVisitor first;
  first.setResult(5);  // no copy has it
  manager_.addVisitor(first);
  manager_.addVisitor(second);
  EXPECT_EQ(send("escCommandVisitor"), 77);
  EXPECT_EQ(send("escCommandVisitor"), 77);
  EXPECT_EQ(first.getResult(), 5);
  EXPECT_EQ(adapter_.visits, 0);
}

}  // namespace
}  // namespace kiv
