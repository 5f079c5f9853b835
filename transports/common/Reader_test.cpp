#include "transports/common/Reader.h"

#include <gtest/gtest.h>

#include "framework/devices/PrintAdapter.h"
#include "transports/common/ConnectionStack.h"

namespace kiv {
namespace {

/// What outlives a connection and its device, and remembers them.
struct Journal {
  std::atomic<int> delivered = 0;
  std::atomic<int> protocols = 0;  // that there are
  std::atomic<int> devices = 0;
  std::function<void()> callback = [] {};  // the client's
  Event inCallback{false};
};

class Device : public PrintAdapter, public std::enable_shared_from_this<Device> {
public:
  explicit Device(Journal& journal) : journal_(journal) { ++journal_.devices; }
  ~Device() override { --journal_.devices; }
  std::shared_ptr<void> hold() override { return weak_from_this().lock(); }
  using PrintAdapter::doAccept;
  void doAccept(Data&) override {
    journal_.inCallback.set();
    journal_.callback();
    ++journal_.delivered;
  }

private:
  Journal& journal_;
};

class Protocol : public Connectable {
public:
  explicit Protocol(Journal& journal) : journal_(journal) { ++journal_.protocols; }
  ~Protocol() override { --journal_.protocols; }
  using Connectable::doAccept;
  void doAccept(Data& data) override {
    getSide(0)->doAccept(data);
    data.setStatus(handled_);
  }

private:
  Journal& journal_;
  int handled_ = 7;  // read from a component that may not have gone meanwhile
};

/// Brings up bytes without end.
class Adapter : public PrintAdapter, public ReaderOwner {
public:
  ~Adapter() override { stopReading(); }
  int doOpen() override {
    reader_ = std::make_unique<Reader>(*this, category::kTransport, [](ReaderRun& run) {
      while (!run.isStopping()) {
        Data data("x");
        EXPECT_EQ(run.deliver(data) ? data.getStatus() : 7, 7);
      }
    });
    reader_->start();
    return 0;
  }
  int doClose() override {
    stopReading();
    return 0;
  }
  void stopReading() override {
    if (reader_) reader_->stop(patience);
    reader_.reset();
  }

  DWORD patience = INFINITE;

private:
  std::unique_ptr<Reader> reader_;
};

class ReaderTest : public testing::Test {
protected:
  ReaderTest() { connect(); }
  void connect() {
    device_ = std::make_shared<Device>(journal_);
    auto adapter = std::make_unique<Adapter>();
    adapter_ = adapter.get();
    stack_ = ConnectionStack::make(std::make_unique<Protocol>(journal_), std::make_unique<Protocol>(journal_),
                                   std::move(adapter));
    stack_->top().setSide(0, device_.get());
  }
  void disconnect() {
    stack_.reset();
    device_.reset();
  }
  /// The last thread in it deletes what is left, a moment after the callback.
  void expectAllGone() {
    while (journal_.protocols || journal_.devices) Sleep(1);
  }

  Journal journal_;
  std::shared_ptr<Device> device_;
  std::shared_ptr<ConnectionStack> stack_;
  Adapter* adapter_;
};

TEST_F(ReaderTest, GoesOnAfterAFailedDelivery) {
  journal_.callback = [this] {
    if (journal_.delivered++ < 3) throw Win32Exception("a bad answer", 13);
  };
  Reader reader(*adapter_, category::kTransport, [this](ReaderRun& run) {
    while (journal_.delivered < 10) {
      Data data("x");
      EXPECT_TRUE(run.deliver(data));
    }
  });
  reader.startAndWait();
  EXPECT_GE(journal_.delivered, 10);
}

TEST_F(ReaderTest, BringsNothingToADeviceThatNobodyHolds) {
  PrintAdapter passing;
  stack_->top().setSide(0, &passing);
  Reader reader(*adapter_, category::kTransport, [](ReaderRun& run) {
    Data data("x");
    EXPECT_FALSE(run.deliver(data));
  });
  reader.startAndWait();
}

// A client takes longer than anybody waits; meanwhile the connection is unmade and its device deleted.
TEST_F(ReaderTest, LeavesLastAndDeletesTheConnection) {
  Event goOn;
  journal_.callback = [&] { goOn.wait(INFINITE); };
  adapter_->patience = 1;
  adapter_->open();
  journal_.inCallback.wait(INFINITE);

  disconnect();
  EXPECT_EQ(journal_.protocols, 2);
  EXPECT_EQ(journal_.devices, 1);
  goOn.set();
  expectAllGone();
  EXPECT_EQ(journal_.delivered, 1);
}

TEST_F(ReaderTest, IsClosedByTheClientThatItTells) {
  Event opened;
  journal_.callback = [&] {
    opened.wait(INFINITE);
    disconnect();
  };
  adapter_->open();
  opened.set();
  expectAllGone();
  EXPECT_EQ(journal_.delivered, 1);
}

// Closes and new opens at any moment of a delivery, with and without time for it to end.
TEST_F(ReaderTest, NeverOutlivesWhatItStandsIn) {
  journal_.callback = [this] {
    if (journal_.delivered % 3 == 0) Sleep(0);
  };
  const int rounds = getenv("TEST_LONG") ? 20000 : 300;
  for (int round = 0; round < rounds; ++round) {
    adapter_->patience = round % 2;
    adapter_->open();
    if (round % 3) journal_.inCallback.wait(INFINITE);
    if (round % 5) adapter_->release();
    if (round % 4 == 0) {
      disconnect();
      connect();
    }
  }
  disconnect();
  expectAllGone();
}

}  // namespace
}  // namespace kiv
