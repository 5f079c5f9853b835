#include "transports/usb/connections/Usb1BpdScanAdapter.h"

#include <gmock/gmock.h>

#include "transports/usb/AdapterFixture.h"

namespace kiv {
namespace {

using platform::kScanRequests;
using platform::kSoon;
using platform::UsbPipeName;
using testing::Contains;

constexpr UsbPipeName kAnswers{1, 1}, kScanData{1, 2};

std::string block(char type, const std::string& content) {
  return std::string{type, 0, 0, 0, 0, 0, 0, static_cast<char>(content.size())} + content;
}

class Usb1BpdScanAdapterTest : public AdapterFixture {
protected:
  Usb1BpdScanAdapter& connectScanner() {
    for (const char* name : {"USB1CpdPrinter", "USB1CpdScanner", "USB1CpdHid"}) support(name, false);
    support("USB1BpdScanner");
    set("Usb1\\Settings", "Usb1DevelopmentBpdSerialNumber", std::string("AB12"));
    plug("\\\\?\\scan1");
    return connect<Usb1BpdScanAdapter>(8593);
  }
  void plug(const std::string& path) {
    auto description = platform::kAllInOne;
    description.interfaces = {{.kind = platform::UsbClass::kPrinter, .text = "MFG:Vorn;"},
                              {.kind = platform::UsbClass::kScanner,
                               .path = path,
                               .pipes = {{0x02}, {0x81, 512}, {0x83, 8, true}}}};
    printer_.device.plug(description);
  }
  int write(const std::string& text) {
    Data data(text);
    adapter_.doWrite(data);
    return data.getStatus();
  }
  std::string takeRequest() {
    auto taken = printer_.device.take(kScanRequests, kSoon);
    return taken ? taken->bytes : "nothing";
  }

  Usb1BpdScanAdapter& adapter_ = connectScanner();
};

TEST_F(Usb1BpdScanAdapterTest, WritesWhileItIsOpen) {
  EXPECT_EQ(write("early"), 1);
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_EQ(adapter_.doOpen(), 0);
  EXPECT_EQ(adapter_.doOpen(), 0);
  Thread scanner([this](ThreadRun&) {
    EXPECT_EQ(takeRequest(), "request");
    return ERROR_SUCCESS;
  });
  scanner.start();
  EXPECT_EQ(write("request"), 0);
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_EQ(write("late"), 1);
}

TEST_F(Usb1BpdScanAdapterTest, BringsUpWholeBlocksFromBothPipes) {
  adapter_.doOpen();
  const std::string reply = block('\xCC', "<reply>"), image = block('\xDD', "image");
  printer_.device.send(kAnswers, reply.substr(0, 3));
  printer_.device.send(kAnswers, reply.substr(3));
  EXPECT_EQ(client_->waitFor(reply).size(), 1u);
  printer_.device.send(kScanData, "no block");
  printer_.device.send(kScanData, image);
  EXPECT_EQ(client_->waitFor(image).size(), 1u);
}

TEST_F(Usb1BpdScanAdapterTest, FindsALostScannerAgain) {
  adapter_.doOpen();
  const std::string reply = block('\xCC', "<reply>"), image = block('\xDD', "image");
  printer_.device.send(kScanData, image);
  client_->waitFor(image);
  unplug();
  client_->waitFor("");  // an empty block tells that a read has failed
  plug("\\\\?\\scan2");
  printer_.device.send(kScanData, image);
  client_->waitFor(image);
  printer_.device.send(kAnswers, reply);
  client_->waitFor(reply);
  Thread scanner([this](ThreadRun&) {
    EXPECT_EQ(takeRequest(), "request");
    return ERROR_SUCCESS;
  });
  scanner.start();
  EXPECT_EQ(write("request"), 0);
}

TEST_F(Usb1BpdScanAdapterTest, ClosesInTimeWhateverItsThreadsDo) {
  EXPECT_EQ(adapter_.doOpen(), 0);
  Event reached, goOn;
  client_->callback.set([&](const std::string&) {
    reached.set();
    goOn.wait(INFINITE);
  });
  printer_.device.send(kScanData, block('\xDD', "image"));
  reached.wait(INFINITE);
  DWORD begin = GetTickCount();
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_LE(GetTickCount() - begin, 3500u);
  goOn.set();
  client_->callback.set([](const std::string&) {});

  EXPECT_EQ(adapter_.doOpen(), 0);
  unplug();
  client_->waitFor("");
  begin = GetTickCount();
  EXPECT_EQ(adapter_.doClose(), 0);
  EXPECT_LE(GetTickCount() - begin, 3500u);
  EXPECT_EQ(adapter_.doOpen(), 2);
}

}  // namespace
}  // namespace kiv
