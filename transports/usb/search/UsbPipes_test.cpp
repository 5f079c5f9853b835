// The pipes of all kinds of devices.

#include "framework/settings/Setting.h"
#include "platform/devices/usb/TestDevice.h"
#include "tests/kit/ProductFixture.h"
#include "transports/usb/PlayedPrinter.h"
#include "transports/usb/connections/Usb1BpdScanControlWriteEndPoint.h"
#include "transports/usb/connections/Usb1BpdScanReadEndPoint.h"
#include "transports/usb/connections/Usb1HidReadEndPoint.h"
#include "transports/usb/connections/Usb1PrintReadEndPoint.h"
#include "transports/usb/connections/Usb1PrintWriteEndPoint.h"

namespace kiv {
namespace {

using platform::kButtons;
using platform::kImage;
using platform::kReplies;
using platform::kSoon;

std::string text(const Data& data) {
  return {reinterpret_cast<const char*>(data.data()), data.size()};
}

class UsbPipesTest : public ProductFixture {
protected:
  static UsbDevices::Device at(const std::string& path) {
    auto device = std::make_shared<UsbDevice>();
    device->setDevicePath(path);
    device->setReadPacketSize(64);
    return device;
  }

  /// Does something to a pipe once it is being read.
  template <class Step>
  std::unique_ptr<Thread> onceRead(platform::UsbPipeName pipe, Step step) {
    auto thread = std::make_unique<Thread>([=, this](ThreadRun&) {
      EXPECT_TRUE(printer_.device.waitForReader(pipe, kSoon));
      step();
      return ERROR_SUCCESS;
    });
    thread->start();
    return thread;
  }

  PlayedPrinter printer_;
};

TEST_F(UsbPipesTest, PrintDataIsWrittenInAnOpenPipeOnly) {
  for (DWORD nonoverlapped : {0, 1}) {
    LocalizedSettings().setLong("Usb1\\Settings\\", "Usb1UseNonoverlappedWrites", nonoverlapped, kProductKey);
    Usb1PrintWriteEndPoint pipe(at("\\\\?\\prn1"));
    Data data("page");
    EXPECT_EQ(pipe.write(data), 1);
    EXPECT_EQ(data.getStatus(), 1);
    EXPECT_EQ(pipe.close(), 0);
    EXPECT_EQ(pipe.open(), 0);
    EXPECT_EQ(pipe.open(), 1);
    EXPECT_EQ(pipe.write(data), 0);
    EXPECT_EQ(data.getStatus(), 0);
    EXPECT_EQ(data.getAttribute(), 4);
    EXPECT_EQ(data.size(), 4u);
    EXPECT_EQ(pipe.close(), 0);
    EXPECT_EQ(printer_.waitForWrites(nonoverlapped + 1).back().bytes, "page");
  }
}

TEST_F(UsbPipesTest, AFailedWriteNeedsANewOpen) {
  Usb1PrintWriteEndPoint pipe(at("\\\\?\\prn0"));
  EXPECT_EQ(pipe.open(), 2);
  pipe.setDevice(at("\\\\?\\prn1"));
  EXPECT_EQ(pipe.open(), 0);
  printer_.device.hold(platform::kPrintData, true);
  Data data("page");
  EXPECT_EQ(pipe.write(data, 1), 997);
  EXPECT_EQ(data.getStatus(), 997);
  EXPECT_EQ(data.getAttribute(), 0);
  EXPECT_EQ(pipe.write(data, 1), 1);
  EXPECT_EQ(pipe.open(), 1);
  printer_.device.hold(platform::kPrintData, false);
  EXPECT_EQ(pipe.close(), 0);
  EXPECT_EQ(pipe.open(), 0);
  EXPECT_EQ(pipe.write(data, INFINITE), 0);
  EXPECT_EQ(printer_.waitForWrites(1).size(), 1u);
}

TEST_F(UsbPipesTest, RepliesComeAsTheyWereSent) {
  Usb1PrintReadEndPoint pipe(at("\\\\?\\prn1"));
  Data data;
  EXPECT_EQ(pipe.read(data), 1);
  EXPECT_EQ(pipe.open(), 0);
  for (const char* reply : {"one", "", "two"}) {
    data.clear();
    printer_.device.send(kReplies, reply);
    EXPECT_EQ(pipe.read(data), 0);
    EXPECT_EQ(text(data), reply);
  }
  auto aborter = onceRead(kReplies, [&] { pipe.abort(); });
  EXPECT_EQ(pipe.read(data), 995);
  EXPECT_EQ(data.getStatus(), 995);
  EXPECT_EQ(pipe.read(data), 1);
  pipe.close();
  pipe.open();
  auto unplugger = onceRead(kReplies, [this] { printer_.device.unplug(); });
  EXPECT_EQ(pipe.read(data), 31);
  EXPECT_EQ(text(data), "two");
}

TEST_F(UsbPipesTest, ReportsAreReadOneByOne) {
  Usb1HidReadEndPoint pipe(at("\\\\?\\hid1"));
  auto read = [&](int code, const std::string& expected) {
    Data report;
    pipe.read(report);
    EXPECT_EQ(report.getStatus(), code);
    EXPECT_EQ(report.getAttribute(), static_cast<int>(expected.size()));
    EXPECT_EQ(text(report), expected);
  };
  read(21, "");
  EXPECT_EQ(pipe.open(), 0);
  printer_.device.send(kButtons, "buttons1");
  printer_.device.send(kButtons, "buttons2");
  read(0, "buttons1");
  read(0, "buttons2");
  auto stopper = onceRead(kButtons, [&] { pipe.setContinueReadingOff(); });
  read(0, "");
  platform::Computer::own().setClockSpeed(100);
  read(1460, "");
  printer_.device.unplug();
  read(31, "");
  pipe.close();
  EXPECT_EQ(pipe.open(), 2);
}

TEST_F(UsbPipesTest, ScannersSendInPieces) {
  platform::Computer::own().setClockSpeed(100);
  char buffer[9] = {};
  DWORD count = 9;
  Usb1BpdScanControlReadEndPoint control(at("\\\\?\\scan1"));
  Usb1BpdScanDataReadEndPoint image(at("\\\\?\\scan1"));
  for (Usb1BpdScanReadEndPoint* pipe :
       {static_cast<Usb1BpdScanReadEndPoint*>(&control), static_cast<Usb1BpdScanReadEndPoint*>(&image)}) {
    EXPECT_NE(pipe->read(buffer, 8, count), 0);
    platform::Computer::own().setClockSpeed(1);  // on the fast clock any delay looks like the pause
    DWORD before = GetTickCount();
    EXPECT_EQ(pipe->open(), 0);
    EXPECT_EQ(GetTickCount() - before >= 700, pipe == &control);
    platform::Computer::own().setClockSpeed(100);
    printer_.device.send(kImage, "abc");
    printer_.device.send(kImage, "defgh");
    EXPECT_EQ(pipe->readComplete(buffer, 8, count), 0);
    EXPECT_EQ(count, 8u);
    EXPECT_STREQ(buffer, "abcdefgh");
    EXPECT_EQ(pipe->readComplete(buffer, 0, count), 0);

    // An abort ends what waits, or what will.
    pipe->abort();
    EXPECT_EQ(pipe->read(buffer, 8, count), 1223);
    printer_.device.send(kImage, "ab");
    auto aborter = onceRead(kImage, [=] { pipe->abort(); });
    EXPECT_EQ(pipe->readComplete(buffer, 8, count), 1223);
    pipe->close();
  }
  image.open();
  auto unplugger = onceRead(kImage, [this] { printer_.device.unplug(); });
  EXPECT_EQ(image.read(buffer, 8, count), 997);
  EXPECT_EQ(image.open(), 2);
}

TEST_F(UsbPipesTest, ScannersGetRequests) {
  Usb1BpdScanControlWriteEndPoint pipe(at("\\\\?\\scan1"));
  Data data("request");
  EXPECT_EQ(pipe.doOpen(), 0);
  Thread scanner([this](ThreadRun&) {
    auto taken = printer_.device.take(platform::kScanRequests, kSoon);
    EXPECT_EQ(taken ? taken->bytes : "nothing", "request");
    printer_.device.unplug();
    return ERROR_SUCCESS;
  });
  scanner.start();
  EXPECT_EQ(pipe.doWrite(data), 0);
  EXPECT_EQ(data.getAttribute(), 7);
  scanner.join(INFINITE);
  EXPECT_EQ(pipe.doWrite(data), 31);
  EXPECT_EQ(data.getStatus(), 31);
  EXPECT_EQ(data.getAttribute(), 0);
  EXPECT_EQ(pipe.doClose(), 0);
}

}  // namespace
}  // namespace kiv
