#include "core/device/DeviceRecords.h"

#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

class DeviceRecordsTest : public CoreFixture {
protected:
  /// What the record looks like when a search has found the device again.
  std::string updated(const std::string& stored, const std::string& found) {
    EXPECT_EQ(records_.persistPrinter("<Handle>1</Handle>" + stored), 0);
    EXPECT_EQ(records_.updatePrinter("<Handle>1</Handle>" + found), 0);
    std::string text;
    EXPECT_EQ(records_.getPrinter(1, text), 0);
    return text.substr(text.find('>', text.find("</Handle")) + 1);
  }

  DeviceRecords& records_ = DeviceRecords::getInstance();
};

TEST_F(DeviceRecordsTest, KeepWhatClientsHaveSet) {
  const std::string port = "<Portname>USB001</Portname>", noPort = "<Portname></Portname>";
  const std::string wait = "<TrueEndOfJob>1</TrueEndOfJob>", noWait = "<TrueEndOfJob>0</TrueEndOfJob>";
  EXPECT_EQ(updated(port + wait, noPort + noWait + "<Vid>7</Vid>"), port + wait + "<Vid>7</Vid>");
  EXPECT_EQ(updated(noPort + noWait, port + wait), port + wait);
  EXPECT_EQ(updated("", port), port);
  EXPECT_EQ(records_.updatePrinter(port), 1168);
}

TEST_F(DeviceRecordsTest, BelongToOneKindOfDevice) {
  addDevice();
  EXPECT_EQ(records_.loadScanner(8193), 1168);
  EXPECT_EQ(records_.updateScanner(device(PlainPrinter::kName, 8193)), 0);
  EXPECT_EQ(records_.loadScanner(8193), 6);
  EXPECT_EQ(records_.deletePrinter(8193), 0);
  std::string text;
  EXPECT_EQ(records_.getPrinter(8193, text), 1168);
  EXPECT_EQ(records_.getScanner(8193, text), 0);
}

}  // namespace
}  // namespace kiv
