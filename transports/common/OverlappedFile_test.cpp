#include "transports/common/OverlappedFile.h"

#include <gtest/gtest.h>

#include "framework/threads/Thread.h"
#include "platform/devices/usb/TestDevice.h"

namespace kiv {
namespace {

using platform::kImage;
using platform::kScanRequests;
using platform::kSoon;

class OverlappedFileTest : public testing::Test {
protected:
  OverlappedFileTest() { device_.plug(platform::kAllInOne); }
  /// What a read answers: its bytes or, behind a "!", its code.
  std::string read(DWORD milliseconds = INFINITE) {
    char buffer[64];
    DWORD count = 99;
    if (int code = file_.read(buffer, sizeof buffer, count, milliseconds)) return "!" + std::to_string(code);
    return {buffer, count};
  }

  platform::UsbDevice device_;
  OverlappedFile file_{"\\\\?\\scan1\\1"};
};

TEST_F(OverlappedFileTest, ReadsTransfers) {
  EXPECT_EQ(read(), "!6");
  EXPECT_EQ(file_.open(), 0);
  EXPECT_EQ(file_.open(), 0);
  device_.send(kImage, "page");
  device_.send(kImage, "");
  device_.send(kImage, "end");
  EXPECT_EQ(read(), "page");
  EXPECT_EQ(read(), "");
  EXPECT_EQ(read(), "end");
  EXPECT_EQ(read(1), "!1460");
  EXPECT_EQ(file_.close(), 0);
  EXPECT_EQ(file_.close(), 6);
  device_.unplug();
  EXPECT_EQ(file_.open(), 2);
}

// What comes behind a read that was given up belongs to the next one.
TEST_F(OverlappedFileTest, LosesNothingWhenAReadEndsEarly) {
  file_.open();
  for (int round = 0; round < 200; ++round) {
    std::string bytes = std::to_string(round), answer;
    if (round % 3 == 0) file_.cancelIo();
    device_.send(kImage, bytes);
    while ((answer = read(round % 2)) == "!1460" || answer == "!995") continue;
    EXPECT_EQ(answer, bytes);
  }
}

TEST_F(OverlappedFileTest, IsWokenFromItsReads) {
  file_.cancelIo();  // nothing is open
  file_.open();
  EXPECT_EQ(read(1), "!1460");
  Thread canceller([this](ThreadRun&) {
    EXPECT_TRUE(device_.waitForReader(kImage, kSoon));
    file_.cancelIo();
    return ERROR_SUCCESS;
  });
  canceller.start();
  EXPECT_EQ(read(), "!995");
  device_.unplug();
  EXPECT_EQ(read(), "!31");
}

TEST_F(OverlappedFileTest, WritesWhatIsUnread) {
  OverlappedFile pipe("\\\\?\\scan1\\0");
  Data data("request");
  data.consume(2, false);
  EXPECT_EQ(pipe.write(data, 0), 6);
  pipe.open();
  data.setStatus(5);
  Thread scanner([this](ThreadRun&) {
    auto taken = device_.take(kScanRequests, kSoon);
    EXPECT_EQ(taken ? taken->bytes : "nothing", "quest");
    return ERROR_SUCCESS;
  });
  scanner.start();
  EXPECT_EQ(pipe.write(data, INFINITE), 0);
  EXPECT_EQ(data.getStatus(), 0);
  EXPECT_EQ(data.getAttribute(), 5);
  EXPECT_EQ(data.size(), 5u);

  // A part may have been taken when the time is over.
  scanner.join(INFINITE);
  device_.hold(kScanRequests, true);
  EXPECT_EQ(pipe.write(data, 1), 1460);
  EXPECT_EQ(data.getAttribute(), 0);
}

}  // namespace
}  // namespace kiv
