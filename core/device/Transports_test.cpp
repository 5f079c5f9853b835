#include "core/device/Transports.h"

#include "core/standin/CoreFixture.h"
#include "framework/settings/LocalizedSettings.h"

namespace kiv {
namespace {

class TransportsTest : public CoreFixture {
protected:
  TransportsTest() : transports_(Transports::getInstance()) {}

  /// "file name" under the key; empty when it is not registered.
  static std::string registered(const std::string& key, const std::string& transport) {
    std::string fileName;
    LocalizedSettings().getString("Transports\\" + key, transport, fileName, kProductKey);
    return fileName;
  }
  static void registerAs(const std::string& transport, const std::string& fileName) {
    LocalizedSettings().setString("Transports\\Local", transport, fileName, kProductKey);
  }
  Lines list(const std::string& filter) {
    Lines names;
    transports_.listTransports(filter, names);
    return names;
  }
  /// How often the transport searches from now on.
  std::shared_ptr<std::atomic<int>> countSearches(StandIn& standIn) {
    auto searches = std::make_shared<std::atomic<int>>(0);
    standIn.onCall([=](StandInCall&) { ++*searches; });
    return searches;
  }

  Transports& transports_;
};

TEST_F(TransportsTest, AnswersInertObjectsForWhatIsNotThere) {
  registerAs("PATH", "..\\system32\\vr__sim1.dll");
  registerAs("GONE", "vr__gone.dll");
  for (std::string name : {"", "NONE", "PATH", "GONE"}) {
    std::string device = "<Handle>1</Handle><Transport>" + name + "</Transport>";
    PrintAdapter owner;
    EXPECT_EQ(transports_.getConnectionManager(device).doGet(&owner, device, "print")->doOpen(), 6) << name;
    Visitor* visitor = transports_.getVisitorManager(device).doGet("npaDataVisitor");
    visitor->doAtPrintProtocol(owner, nullptr);
    EXPECT_EQ(visitor->getResult(), 1) << name;
    transports_.getVisitorManager(device).doRelease(visitor);
    EXPECT_EQ(DiscoveryManager::getInstance().discover(name, ""), 0) << name;
  }
}

TEST_F(TransportsTest, SearchesOnceForTheDevicesOfALocalTransport) {
  StandIn network("NET1", "NETWORK_TRANSPORT");
  auto local = countSearches(sim_), remote = countSearches(network);
  sim_.findDevice(device(PlainPrinter::kName, 8193));
  std::vector<std::unique_ptr<Thread>> clients;
  for (int client = 0; client < 8; ++client)
    clients.push_back(std::make_unique<Thread>([&](ThreadRun&) -> DWORD {
      transports_.getVisitorManager("<Transport>NET1</Transport>");
      transports_.getVisitorManager("<Transport>SIM1</Transport>");
      std::string text;
      EXPECT_EQ(DeviceRecords::getInstance().getPrinter(8193, text), 0);
      return 0;
    }));
  for (auto& client : clients) client->launch();
  clients.clear();
  EXPECT_EQ(*local, 1);
  EXPECT_EQ(*remote, 0);
}

TEST_F(TransportsTest, KeepsBookOfPlugIns) {
  StandIn net("NET1", "NETWORK_TRANSPORT"), odd("ODD1", "SOME_TRANSPORT");
  RegistryKey(kProduct + "Transports\\Network").deleteValue("NET1");
  auto searches = countSearches(net);
  for (auto fileName : {"", "..\\vr__net1.dll", "C:vr__net1.dll", "a/vr__net1.dll"})
    EXPECT_EQ(transports_.addTransport(fileName), 87) << fileName;
  EXPECT_EQ(transports_.addTransport("vr__gone.dll"), 126);
  EXPECT_EQ(transports_.addTransport(odd.getFileName()), 0);
  EXPECT_EQ(list("NETWORK_TRANSPORT"), Lines());
  EXPECT_EQ(transports_.addTransport(net.getFileName()), 0);
  EXPECT_EQ(transports_.installTransport(net.getFileName()), 0);
  EXPECT_EQ(*searches, 1);
  EXPECT_EQ(registered("Network", "NET1"), "vr__net1.dll");
  EXPECT_EQ(list("LOCAL_TRANSPORT"), Lines({"SIM1"}));
  EXPECT_EQ(list("ALL_TRANSPORT"), Lines({"SIM1", "NET1"}));
  EXPECT_EQ(list("VUD3"), Lines({"VUD3"}));

  EXPECT_EQ(transports_.removeTransport("NET1"), 0);
  EXPECT_EQ(transports_.removeTransport(sim_.getFileName()), 0);
  EXPECT_EQ(list("ALL_TRANSPORT"), Lines());
  EXPECT_EQ(transports_.removeTransport("NET1"), 126);
}

}  // namespace
}  // namespace kiv
