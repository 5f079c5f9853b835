// Who is faster, the data or the cancel; one reader or the other: every byte goes through once.

#include <algorithm>
#include <atomic>
#include <functional>
#include <random>
#include <sstream>
#include <thread>

#include "platform/computer/TestProgram.h"
#include "platform/devices/usb/TestDevice.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

const int kRounds = getenv("TEST_LONG") ? 100000 : 3000;

struct Race : testing::Test {
  UsbDevice device;
  int cancelled = 0, finished = 0;

  Race() { device.plug(kAllInOne); }

  /// Cancels the call after no time, a short time, or about as long as it takes.
  Outcome cancelSoon(HANDLE pipe, Later& call) {
    using std::chrono::steady_clock;
    auto wait = std::chrono::microseconds(std::uniform_int_distribution(0, 60)(random_));
    for (auto end = steady_clock::now() + wait; steady_clock::now() < end;) {
    }
    EXPECT_TRUE(CancelIo(pipe));
    Outcome outcome = call.end();
    EXPECT_TRUE(outcome.code == ERROR_SUCCESS || outcome.code == ERROR_OPERATION_ABORTED) << outcome.code;
    ++(outcome.code ? cancelled : finished);
    return outcome;
  }

private:
  std::minstd_rand random_;
};

/// What the device does meanwhile, again and again.
class Meanwhile {
public:
  explicit Meanwhile(std::function<void()> work)
      : thread_([this, work] {
          while (!isOver_) work();
        }) {}
  void end() {
    isOver_ = true;
    thread_.join();
  }

private:
  std::atomic<bool> isOver_ = false;
  std::thread thread_;
};

std::string number(size_t i) {
  return std::to_string(i) + "\n";
}

}  // namespace

TEST_F(Race, CancelledReadsLoseNothing) {
  std::string sent, got;
  Meanwhile scanner([&] {
    if (!device.waitForReader(kImage, 1ms)) return;
    std::string line = number(sent.size());
    sent += line;
    device.send(kImage, line);
  });
  HANDLE pipe = open("\\\\?\\scan1\\1", FILE_FLAG_OVERLAPPED);
  for (int round = 0; round < kRounds; ++round) {
    Later call;
    call.read(pipe, 4);
    got += cancelSoon(pipe, call).bytes;
  }
  scanner.end();
  while (got.size() < sent.size()) {
    Later rest;
    rest.read(pipe);
    got += rest.end().bytes;
  }
  EXPECT_EQ(got, sent);
  EXPECT_GT(cancelled, 0);
  EXPECT_GT(finished, 0);
  CloseHandle(pipe);
}

TEST_F(Race, CancelledWritesTellWhereToGoOn) {
  std::string document, printed;
  Meanwhile printer([&] {
    if (auto data = device.take(kPrintData, 1ms, 7)) printed += data->bytes;
  });
  HANDLE pipe = open("\\\\?\\prn1\\PIPE00", FILE_FLAG_OVERLAPPED);
  size_t written = 0;
  for (int round = 0; round < kRounds; ++round) {
    while (document.size() < written + 40) document += number(document.size());
    Later call;
    call.write(pipe, document.substr(written, 40));
    written += cancelSoon(pipe, call).bytes.size();
  }
  printer.end();
  EXPECT_EQ(printed, document.substr(0, written));
  EXPECT_GT(cancelled, 0);
  EXPECT_GT(finished, 0);
  CloseHandle(pipe);
}

TEST_PROGRAM(reader) {
  HANDLE pipe = open("\\\\?\\scan1\\1");
  puts("reads");
  for (;;) {
    Outcome got = read(pipe);
    if (got.code || got.bytes == "end") return got.code;
    printf("%s", got.bytes.c_str());
  }
}

TEST_F(Race, TwoProcessesShareTheTransfersOfAPipe) {
  Program readers[] = {Computer::own().start("reader"), Computer::own().start("reader")};
  for (Program& reader : readers) reader.waitForOutput("reads\n");
  for (int i = 0; i < kRounds; ++i) device.send(kImage, number(i));
  for (int i = 0; i < 2; ++i) device.send(kImage, "end");
  std::vector<int> got;
  for (Program& reader : readers) {
    EXPECT_EQ(reader.wait(), 0u);
    std::istringstream lines(reader.output().substr(6));
    for (int line; lines >> line;) got.push_back(line);
  }
  std::ranges::sort(got);
  ASSERT_EQ(got.size(), static_cast<size_t>(kRounds));
  for (int i = 0; i < kRounds; ++i) ASSERT_EQ(got[i], i);
}
