#include "transports/common/AccumulatingBufferTarget.h"

#include <gmock/gmock.h>

#include "framework/base/Guarded.h"
#include "transports/common/protocols/ProtocolFixture.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Target : public AccumulatingBufferTarget {
public:
  Target(size_t capacity, DWORD interval) : AccumulatingBufferTarget(capacity, interval) {}

  std::vector<std::string> takeFlushed() {
    return flushed_.change([](auto& list) { return std::exchange(list, {}); });
  }
  std::function<void()> onFlush = [] {};

protected:
  void doFlush(Data& gathered) override {
    flushed_.change([&](auto& list) { list.push_back(showHex(gathered)); });
    onFlush();
  }

private:
  Guarded<std::vector<std::string>> flushed_;
};

class AccumulatingBufferTargetTest : public ProtocolFixture {
protected:
  AccumulatingBufferTargetTest() { component_.setSide(0, &device_); }

  static int write(AccumulatingBufferTarget& target, const std::string& bytes) {
    Data data = parseHex(bytes);
    int code = target.doWrite(data);
    EXPECT_EQ(data.getAttribute(), code == ERROR_SUCCESS ? static_cast<int>(data.size()) : 0);
    return code;
  }

  Connectable component_;
};

TEST_F(AccumulatingBufferTargetTest, HandsOnWhatWouldNotFit) {
  Target target(4, 250);
  EXPECT_EQ(write(target, ""), 0);
  EXPECT_EQ(write(target, "01 02 03"), 0);
  EXPECT_EQ(write(target, "04"), 0);
  EXPECT_THAT(target.takeFlushed(), IsEmpty());
  EXPECT_EQ(write(target, "05 06 07 08 09"), 122);
  EXPECT_THAT(target.takeFlushed(), IsEmpty());
  EXPECT_EQ(write(target, "05 06"), 0);
  EXPECT_THAT(target.takeFlushed(), ElementsAre("01 02 03 04"));
  EXPECT_TRUE(target.flush());
  EXPECT_TRUE(target.flush());
  EXPECT_THAT(target.takeFlushed(), ElementsAre("05 06"));
}

TEST_F(AccumulatingBufferTargetTest, HandsOnWhatLies) {
  Target target(100, 250);
  Event flushed(false);
  target.onFlush = [&] { flushed.set(); };
  target.startMonitorThread(component_);
  const DWORD start = GetTickCount();
  for (int i = 0; i < 5; ++i) {
    write(target, "01");
    Sleep(100);
  }
  EXPECT_TRUE(flushed.wait(10000));
  EXPECT_GE(GetTickCount() - start, 650u);
  EXPECT_THAT(target.takeFlushed(), ElementsAre("01 01 01 01 01"));
  target.stopMonitorThread();
}

// Nobody waits longer than this for a client that is being given data.
TEST_F(AccumulatingBufferTargetTest, StopsWhileAClientTakesItsTime) {
  Target target(100, 10);
  Event reached, goOn, left;
  target.onFlush = [&] {
    reached.set();
    goOn.wait(INFINITE);
    left.set();
  };
  target.startMonitorThread(component_);
  write(target, "01");
  reached.wait(INFINITE);
  write(target, "02");
  EXPECT_FALSE(target.flush(1));
  target.stopMonitorThread();
  goOn.set();
  left.wait(INFINITE);
  target.onFlush = [] {};
  EXPECT_TRUE(target.flush());
  EXPECT_THAT(target.takeFlushed(), ElementsAre("01", "02"));
}

}  // namespace
}  // namespace kiv
