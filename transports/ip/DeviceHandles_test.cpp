#include "transports/ip/DeviceHandles.h"

#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"
#include "protocols/properties/PersistenceStore.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {
namespace {

class DeviceHandlesTest : public ProductFixture {
protected:
  ~DeviceHandlesTest() override { PersistenceStore::destroyInstance(); }
  /// 0 when it has none.
  DWORD get(const std::string& device) {
    const DeviceHandles::Found found = handles_.get({device});
    return found.empty() ? 0 : found.begin()->second;
  }
  static RegistryKey table() { return RegistryKey(kRoot + "Shared\\VUD3\\", true); }
  /// Whoever poses as so many new devices, from that number on.
  static std::set<std::string> forge(int first, int count) {
    std::set<std::string> devices;
    for (int i = 0; i < count; ++i) devices.insert("forged " + std::to_string(10'000 + first + i));
    return devices;
  }

  DWORD opened_ = 0;
  std::vector<int> codes_;
  DeviceHandles handles_{"QN__VUD3HANDLES", "VUD3\\", 0x4800,
                         [this](DWORD handle) { return handle == opened_; },
                         [this](const Win32Exception& failure) { codes_.push_back(failure.getCode()); }};
};

// Two devices with one handle would print each other's documents.
TEST_F(DeviceHandlesTest, GivesNoHandleTwice) {
  EXPECT_EQ(get("0200001A2B3C_9100"), 0x4801u);
  EXPECT_EQ(get("0200001A2B3C_9101"), 0x4802u);
  EXPECT_EQ(get("0200001A2B3D_9100"), 0x4803u);
  EXPECT_EQ(get("0200001A2B3C_9100"), 0x4801u);
  table().deleteValue("0200001A2B3C_9101");
  EXPECT_EQ(get("0200001A2B3E_9100"), 0x4804u) << "two are left, and 3 is taken";

  table().setValue("0200001A2B3F_9100", std::string("no number"));
  table().setValue("0200001A2B40_9100", DWORD{8193});
  EXPECT_EQ(handles_.get({"0200001A2B3C_9100", "0200001A2B3F_9100", "0200001A2B40_9100"}),
            (DeviceHandles::Found{{"0200001A2B3C_9100", 0x4801}}));
  EXPECT_EQ(codes_.size(), 2u);
}

// The printers that people use were there first.
TEST_F(DeviceHandlesTest, TakesHandlesFromWhoeverCameLast) {
  PersistenceStore& records = PersistenceStore::getInstance();
  EXPECT_EQ(get("known"), 0x4801u);
  for (int first : {0, 1000}) EXPECT_EQ(handles_.get(forge(first, 1000)).size(), 1000u);
  EXPECT_EQ(handles_.get(forge(2000, 47)).size(), 47u);
  records.setEntry("PrinterStore", 0x4800, "<Portname>forged</Portname>");
  opened_ = 0x4FFF;
  EXPECT_EQ(get("new"), 0x4800u);
  std::string record;
  EXPECT_EQ(records.getEntry("PrinterStore", 0x4800, record), 1168);
  EXPECT_EQ(handles_.get({"new", "newer"}), (DeviceHandles::Found{{"new", 0x4800}, {"newer", 0x4FFE}}));
  EXPECT_EQ(get("known"), 0x4801u);
  EXPECT_EQ(handles_.get(forge(3000, 2048)).size(), 2047u) << "but for the one that is open";
  EXPECT_EQ(codes_, std::vector<int>());
}

TEST_F(DeviceHandlesTest, FindsKnownDevicesWhileAStrangerHoldsTheLock) {
  EXPECT_EQ(get("known"), 0x4801u);
  platform::Computer::own().setClockSpeed(20);
  Mutex lock(false, "QN__VUD3HANDLES", true);
  Event isHeld, isOver;
  Thread stranger([&](ThreadRun&) {
    lock.acquire(INFINITE);
    isHeld.set();
    isOver.wait(INFINITE);
    lock.release();
    return 0;
  });
  stranger.start();
  isHeld.wait(INFINITE);
  EXPECT_EQ(handles_.get({"known", "new"}), (DeviceHandles::Found{{"known", 0x4801}}));
  EXPECT_EQ(codes_, std::vector<int>{ERROR_TIMEOUT});
  isOver.set();
  stranger.join(INFINITE);
  EXPECT_EQ(get("new"), 0x4802u);
  platform::Computer::own().setClockSpeed(1);
}

}  // namespace
}  // namespace kiv
