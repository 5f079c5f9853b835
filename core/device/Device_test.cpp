#include "core/device/Device.h"

#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

class WriteableDevice : public Device {
public:
  WriteableDevice() { setProperties("<Handle>5</Handle>"); }
  int doSetLong(const std::string&, DWORD value) override { return static_cast<int>(value); }
};

TEST(Device, LetsClientsWriteWhatTheirDescriptorSays) {
  WriteableDevice device;
  struct {
    const char* key;
    int asLong, asText;
  } cases[] = {{property::kTrueEndOfJob, 7, 1359},
               {property::kPortname, 7, 1359},
               {property::kHandle, 87, 87},
               {"", 87, 87}};
  for (auto& [key, asLong, asText] : cases) {
    EXPECT_EQ(device.setLong(key, 7), asLong) << key;
    EXPECT_EQ(device.setString(key, "7"), asText) << key;
    EXPECT_EQ(device.setByteArray(key, Data("7")), asText) << key;
  }
}

TEST(Device, ReadsItsHandleFromItsProperties) {
  WriteableDevice device;
  EXPECT_EQ(device.getHandle(), 5u);
  device.changeProperties([](std::string& properties) { properties = "<Handle>6</Handle>"; });
  EXPECT_EQ(device.getHandle(), 6u);
  device.setProperties("<Device>CpdHid</Device>");
  EXPECT_EQ(device.getHandle(), 0u);
}

}  // namespace
}  // namespace kiv
