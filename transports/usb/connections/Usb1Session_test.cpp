// The whole connection to a Cpd scanner.

#include "transports/usb/connections/Usb1Session.h"

#include <gmock/gmock.h>

#include <random>

#include "transports/common/protocols/DataTraceProtocol.h"
#include "transports/usb/AdapterFixture.h"
#include "transports/usb/connections/Usb1CpdScanAdapter.h"
#include "transports/usb/connections/Usb1EscDataProtocol.h"
#include "transports/usb/connections/Usb1EscProtocol.h"

namespace kiv {
namespace {

using platform::kImage;
using platform::kScanRequests;
using platform::kSoon;

const std::string kScanData("\x1Bsd\2\0\0\0\0ab", 10), kStatus("\x1BSS\0\0\0\0\0", 8),
    kVersion("\x1BSV\0\0\0\0\0", 8), kVersionReply("\x1Bsv\1\0\0\0\0\7", 9);

class Usb1SessionTest : public AdapterFixture {
protected:
  Usb1SessionTest() {
    const std::string text = UsbDevices::getInstance().get(8593)->getProperties();
    stack_ = ConnectionStack::make(std::make_unique<Usb1Session>(text), std::make_unique<Usb1EscProtocol>(),
                                   std::make_unique<DataTraceProtocol>(text),
                                   std::make_unique<Usb1EscDataProtocol>(text),
                                   std::make_unique<Usb1CpdScanAdapter>(text));
    session().setSide(0, client_.get());
  }
  Connectable& session() { return stack_->top(); }

  void expectExchange() {
    Thread scanner([this](ThreadRun&) {
      auto taken = printer_.device.take(kScanRequests, kSoon);
      EXPECT_EQ(taken ? taken->bytes : "nothing", kVersion);
      printer_.device.send(kImage, kVersionReply);
      return ERROR_SUCCESS;
    });
    scanner.start();
    Data command(kVersion);
    static_cast<Usb1EscProtocol*>(session().getSide(1))->doWriteEsc(command);
    EXPECT_EQ(command.getStatus(), 0);
    client_->waitFor(kVersionReply);
  }
};

TEST_F(Usb1SessionTest, BringsUpWhatTheScannerSends) {
  EXPECT_EQ(session().open(), 0);
  printer_.device.send(kImage, kScanData.substr(0, 5));
  printer_.device.send(kImage, "");
  printer_.device.send(kImage, kScanData.substr(5) + kStatus);
  EXPECT_THAT(client_->waitFor(kStatus), testing::ElementsAre(kScanData, kStatus));
  expectExchange();
  EXPECT_EQ(session().release(), 0);
}

TEST_F(Usb1SessionTest, CannotBeOpenedWithoutItsScanner) {
  unplug();
  EXPECT_EQ(session().open(), 2);
  plugAt(1, "\\\\?\\scan2");
  EXPECT_EQ(session().open(), 0);
  expectExchange();
  Usb1CpdScanAdapter noPipes("<DevicePath>\\\\?\\scan2</DevicePath>");
  EXPECT_EQ(noPipes.doOpen(), 6);
  Data data("x");
  noPipes.doWrite(data);
  EXPECT_EQ(data.getStatus(), 6);
}

TEST_F(Usb1SessionTest, FindsALostScannerAgain) {
  session().open();
  for (const char* path : {"\\\\?\\scan2", "\\\\?\\scan1"}) {
    printer_.device.send(kImage, kScanData);
    client_->waitFor(kScanData);
    unplug();
    EXPECT_THAT(client_->waitFor("lost"), testing::ElementsAre("lost"));
    plugAt(1, path);
  }
  printer_.device.send(kImage, kStatus);
  client_->waitFor(kStatus);
  expectExchange();
}

TEST_F(Usb1SessionTest, ClosesDuringARecovery) {
  for (int round = 0; round < 5; ++round) {
    EXPECT_EQ(session().open(), 0);
    unplug();
    client_->waitFor("lost");
    Sleep(round * 1000);
    const DWORD begin = GetTickCount();
    EXPECT_EQ(session().release(), 0);
    EXPECT_LE(GetTickCount() - begin, 5500u);
    plugAt(1, "\\\\?\\scan1");
  }
  // Nobody has opened it again meanwhile.
  EXPECT_FALSE(printer_.device.waitForReader(kImage, std::chrono::milliseconds(300)));
}

// A careless person at the cable and the program, during scans.
TEST_F(Usb1SessionTest, SurvivesEverythingAtTheCable) {
  const int rounds = getenv("TEST_LONG") ? 1000 : 30;
  session().open();
  std::minstd_rand random(1);
  bool isPlugged = true;
  for (int round = 0; round < rounds; ++round) {
    const int event = random() % 5;
    if (event < 2) {
      if (isPlugged)
        unplug();
      else
        plugAt(1, "\\\\?\\scan" + std::to_string(1 + random() % 3));
      isPlugged = !isPlugged;
    } else if (event == 2) {
      const DWORD begin = GetTickCount();
      session().release();
      EXPECT_LE(GetTickCount() - begin, 10000u);  // 5 s for a search under way, 3 s for a client
      session().open();
    } else {
      printer_.device.send(kImage, kScanData.substr(0, 5));
      printer_.device.send(kImage, kScanData.substr(5));
    }
    Sleep(random() % 2000);
  }
  if (!isPlugged) plugAt(1, "\\\\?\\scan1");
  session().release();
  EXPECT_EQ(session().open(), 0);
  printer_.device.send(kImage, kStatus);
  client_->waitFor(kStatus);
  expectExchange();
}

// The client takes his time when he learns of the loss, and closes the scanner then.
TEST_F(Usb1SessionTest, IsClosedByTheClientThatItTells) {
  session().open();
  Event closed;
  client_->callback.set([&](const std::string& told) {
    if (told != "lost") return;
    EXPECT_EQ(session().release(), 0);
    closed.set();
  });
  unplug();
  closed.wait(INFINITE);
  client_->callback.set([](const std::string&) {});
  plugAt(1, "\\\\?\\scan1");
  EXPECT_EQ(session().open(), 0);
  expectExchange();
}

}  // namespace
}  // namespace kiv
