#include "core/standin/CoreFixture.h"
#include "platform/computer/TestProgram.h"

namespace kiv {
namespace {

/// Shows what another process finds in the registry.
TEST_PROGRAM(record) {
  std::string text;
  RegistryKey(words[1]).getValue(words[2], text);
  puts(text.c_str());
  return 0;
}

class PrinterPropertyTest : public CoreFixture {
protected:
  PrinterPropertyTest() : printer_(Printers::getInstance().acquire(addDevice())) {}

  std::string record() {
    std::string text;
    EXPECT_EQ(DeviceRecords::getInstance().getPrinter(8193, text), 0);
    return text;
  }

  const std::string found_ = device(PlainPrinter::kName, 8193);
  Printers::Reference printer_;
};

TEST_F(PrinterPropertyTest, IsStoredWhenTheDeviceHasTakenIt) {
  EXPECT_EQ(printer_->setString(7, property::kPortname, "USB001"), 0);
  std::string changed =
      "<Device>PlainPrinter</Device><Handle>8193</Handle><Portname>USB001</Portname><Transport>SIM1</"
      "Transport>";
  EXPECT_EQ(sim_.heard(8193), Lines({StringBuilder::concat(property::kPortname, " " + changed)}));
  EXPECT_EQ(record(), changed);
  EXPECT_EQ(printer_->setLong(7, property::kTrueEndOfJob, 1), 0);
  changed += "<TrueEndOfJob>1</TrueEndOfJob>";

  sim_.setResults(property::kPortname, {1});
  EXPECT_EQ(printer_->setString(7, property::kPortname, "USB002"), 1);
  sim_.heard(8193);
  EXPECT_EQ(printer_->setString(7, property::kPortname, "a<b"), 87);
  EXPECT_EQ(printer_->setLong(7, property::kHandle, 1), 87);
  EXPECT_EQ(sim_.heard(8193), Lines());
  EXPECT_EQ(record(), changed);

  sim_.findDevice(found_);
  EXPECT_EQ(DiscoveryManager::getInstance().discover("SIM1", ""), 0);
  auto program = platform::Computer::own().start("record " + kRoot + "Shared\\PrinterStore 8193");
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_EQ(program.output(), changed + "\n");
}

TEST_F(PrinterPropertyTest, SurvivesOthersThatChangeAtTheSameTime) {
  const std::string keys[] = {property::kPortname, property::kNickname, property::kPortType,
                              property::kAddress};
  std::vector<std::unique_ptr<Thread>> clients;
  for (const std::string& key : keys)
    clients.push_back(std::make_unique<Thread>([&](ThreadRun&) -> DWORD {
      for (int i = 0; i < 20; ++i) EXPECT_EQ(printer_->setString(7, key, std::to_string(i)), 0);
      return 0;
    }));
  for (auto& client : clients) client->launch();
  clients.clear();
  for (const std::string& key : keys) {
    std::string value;
    getStringProperty(record(), key, value);
    EXPECT_EQ(value, "19") << key;
  }
}

}  // namespace
}  // namespace kiv
