#include "transports/usb/connections/Usb1PrintAdapter.h"

#include <random>
#include <set>

#include "framework/settings/LocalizedSettings.h"
#include "transports/usb/AdapterFixture.h"
#include "transports/usb/connections/Usb1Visitor.h"

namespace kiv {
namespace {

using platform::kPrintData;
using platform::kReplies;

const std::string kEcho(kReadBreak);

class Usb1PrintAdapterTest : public AdapterFixture {
protected:
  static int write(Usb1PrintAdapter& adapter, const std::string& text) {
    Data data(text);
    adapter.doWrite(data);
    return data.getStatus();
  }
  /// How long it takes, by the computer's clock.
  template <class Step>
  static DWORD measure(Step step) {
    DWORD begin = GetTickCount();
    step();
    return GetTickCount() - begin;
  }

  Usb1PrintAdapter& adapter_ = connect<Usb1PrintAdapter>(8193);
};

TEST_F(Usb1PrintAdapterTest, OpensItsPipeForEachWrite) {
  EXPECT_EQ(write(adapter_, "early"), 1);
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_EQ(adapter_.doOpen(), 0);
  EXPECT_EQ(adapter_.doOpen(), 0);
  EXPECT_EQ(write(adapter_, "one"), 0);
  EXPECT_EQ(write(adapter_, "two"), 0);
  Data nothing;
  nothing.setStatus(7);
  nothing.setAttribute(7);
  adapter_.doWrite(nothing);
  EXPECT_EQ(nothing.getStatus(), 7);
  EXPECT_EQ(nothing.getAttribute(), 0);
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_EQ(write(adapter_, "late"), 1);

  auto writes = printer_.waitForWrites(3);
  ASSERT_EQ(writes.size(), 3u);
  EXPECT_EQ(writes[0].bytes, "one");
  EXPECT_EQ(writes[1].bytes, "two");
  EXPECT_EQ(writes[2].bytes, kEcho);
  EXPECT_NE(writes[0].handle, writes[1].handle);
  EXPECT_NE(writes[1].handle, writes[2].handle);
}

TEST_F(Usb1PrintAdapterTest, CannotBeOpenedWithoutItsPrinter) {
  unplug();
  EXPECT_EQ(adapter_.doOpen(), 2);
  EXPECT_EQ(write(adapter_, "page"), 1);
  plugAt(0, "\\\\?\\prn2");  // the connection is older than that
  EXPECT_EQ(adapter_.doOpen(), 0);
  EXPECT_EQ(write(adapter_, "page"), 0);
}

TEST_F(Usb1PrintAdapterTest, FindsALostPrinterAgain) {
  adapter_.doOpen();
  printer_.device.send(kReplies, "before");
  client_->waitFor("before");
  unplug();
  EXPECT_EQ(write(adapter_, "page"), 2);
  plugAt(0, "\\\\?\\prn1b");
  printer_.device.send(kReplies, "after");
  EXPECT_EQ(client_->waitFor("after").size(), 1u);
  EXPECT_EQ(write(adapter_, "page"), 0);
}

// Out of paper, and a model that sends no ReadBreak back.
TEST_F(Usb1PrintAdapterTest, ClosesInTimeWhateverThePrinterDoes) {
  struct Case {
    bool isHeld, isSilent, isUnplugged, alwaysTerminates;
    DWORD limit, nonoverlapped = 0;
  };
  for (const Case& c : {Case{false, false, false, false, 2000}, Case{true, false, false, false, 4000},
                        Case{true, false, false, false, 4000, 1}, Case{false, true, false, false, 4000},
                        Case{false, true, false, true, 1000}, Case{false, false, true, false, 1000}}) {
    LocalizedSettings().setLong("Usb1\\Settings\\", "Usb1UseNonoverlappedWrites", c.nonoverlapped,
                                kProductKey);
    printer_.answer(kEcho, c.isSilent ? "" : kEcho);
    EXPECT_EQ(adapter_.doOpen(), 0);
    printer_.device.hold(kPrintData, c.isHeld);
    adapter_.setAlwaysTerminate(c.alwaysTerminates);
    if (c.isUnplugged) unplug();
    EXPECT_LE(measure([&] { EXPECT_EQ(adapter_.doClose(), 0); }), c.limit);
    printer_.device.hold(kPrintData, false);
  }
}

TEST_F(Usb1PrintAdapterTest, LetsOneWriterWaitForPaperAndTellsTheOthers) {
  adapter_.doOpen();
  printer_.device.hold(kPrintData, true);
  Thread writer([this](ThreadRun&) {
    EXPECT_EQ(write(adapter_, "page"), 0);
    return ERROR_SUCCESS;
  });
  writer.start();
  Data second("second");
  do adapter_.write(second, 1);
  while (second.getStatus() == 997);  // the writer has not begun
  EXPECT_EQ(second.getStatus(), 1460);
  EXPECT_EQ(adapter_.doOpen(), 1460);
  EXPECT_EQ(adapter_.doClose(), 1460);
  Usb1Visitor visitor;
  adapter_.doAccept(visitor);
  EXPECT_EQ(visitor.getResult(), 1460);
  printer_.device.hold(kPrintData, false);
  EXPECT_TRUE(writer.join(INFINITE));
}

TEST_F(Usb1PrintAdapterTest, IsVisitedOpenOrClosed) {
  class AdapterVisitor : public Usb1Visitor {
  public:
    void doAtUsb1PrintAdapter(Connectable& component, Connectable* from) override {
      Data data("command");
      static_cast<Usb1PrintAdapter&>(component).write(data, 1000);
      setResult(data.getStatus());
      EXPECT_NE(from, nullptr);
    }
  } visitor;
  adapter_.doAccept(visitor);
  EXPECT_EQ(visitor.getResult(), 1);
  adapter_.doOpen();
  adapter_.doAccept(visitor);
  EXPECT_EQ(visitor.getResult(), 0);
  EXPECT_EQ(printer_.waitForWrites(1)[0].bytes, "command");
}

// The callback outlasts the close, and then the connection and the device.
TEST_F(Usb1PrintAdapterTest, IsUnmadeWhileAClientIsBusy) {
  Event busy, goOn;
  client_->callback.set([&](const std::string&) {
    busy.set();
    goOn.wait(INFINITE);
  });
  adapter_.doOpen();
  printer_.device.send(kReplies, "alert");
  busy.wait(INFINITE);
  EXPECT_LE(measure([&] { EXPECT_EQ(adapter_.doClose(), 0); }), 4000u);
  stack_.reset();
  std::weak_ptr<Client> client = std::exchange(client_, nullptr);
  EXPECT_FALSE(client.expired());
  goOn.set();
  while (!client.expired()) Sleep(1);
}

// A careless person at the cable, the paper tray and the program.
TEST_F(Usb1PrintAdapterTest, SurvivesEverythingAtTheCable) {
  const int rounds = getenv("TEST_LONG") ? 1000 : 30;
  adapter_.doOpen();
  std::vector<std::string> written;
  Thread writer([&](ThreadRun& run) {
    for (int number = 0; !run.isStopping(); ++number) {
      std::string page = "page " + std::to_string(number);
      if (write(adapter_, page) == 0) written.push_back(page);
    }
    return ERROR_SUCCESS;
  });
  writer.start();

  std::minstd_rand random(1);
  bool isPlugged = true;
  for (int round = 0; round < rounds; ++round) {
    const int event = random() % 6;
    if (event < 3 && isPlugged) {
      unplug();
    } else if (event < 3) {
      plugAt(0, "\\\\?\\prn" + std::to_string(1 + random() % 3));
    } else if (event == 3) {
      printer_.device.hold(kPrintData, true);
      Sleep(random() % 5000);
      printer_.device.hold(kPrintData, false);
    } else if (event == 4) {
      EXPECT_LE(measure([&] { adapter_.doClose(); }), 8000u);  // 4 s for its turn, and 3 s
      adapter_.doOpen();
    } else {
      printer_.device.send(kReplies, "alert");
    }
    isPlugged = event < 3 ? !isPlugged : isPlugged;
    Sleep(random() % 1000);
  }

  if (!isPlugged) plugAt(0, "\\\\?\\prn1");
  EXPECT_TRUE(writer.stop(INFINITE));
  EXPECT_TRUE(adapter_.doOpen() == 0 && write(adapter_, "last") == 0);
  written.push_back("last");
  std::set<std::string> taken;
  while (!taken.contains("last"))
    for (auto& write : printer_.waitForWrites(1)) taken.insert(write.bytes);
  for (auto& page : written) EXPECT_TRUE(taken.contains(page)) << page;
  EXPECT_GT(written.size(), 1u);
  printer_.device.send(kReplies, "alive");
  client_->waitFor("alive");
}

}  // namespace
}  // namespace kiv
