#include "transports/zez1/connections/Zez1ConnectionManager.h"

#include "tests/kit/ProductFixture.h"
#include "transports/common/SharedOwner.h"
#include "transports/ip/PlayedNetwork.h"
#include "transports/zez1/Zez1Main.h"

namespace kiv {
namespace {

class Zez1ConnectionManagerTest : public ProductFixture {
protected:
  Zez1ConnectionManagerTest() { EXPECT_EQ(Zez1Main::start(module_), 0); }
  ~Zez1ConnectionManagerTest() override {
    EXPECT_EQ(Zez1Main::end(), 0);
    Localize::createInstance(module_);
  }
  static std::string describe(int handle, DWORD address) {
    return "<Handle>" + std::to_string(handle) + "</Handle><IpAddress>" + std::to_string(address) +
           "</IpAddress><IpPort>38184</IpPort>";
  }
  Connectable* get(const std::string& name, const std::string& printer = describe(1, addressOf(50))) {
    return Zez1ConnectionManager::getInstance().doGet(owner_.get(), printer, name);
  }
  static void release(Connectable* connection) { Zez1ConnectionManager::getInstance().doRelease(connection); }

  std::shared_ptr<SharedOwner> owner_ = std::make_shared<SharedOwner>();
};

// Somebody may read the cache in the moment in which a job begins.
TEST_F(Zez1ConnectionManagerTest, PrintsOnNoConnectionForTheCache) {
  Connectable* cache = get("cache");
  Connectable* printing = get("bidi");
  EXPECT_EQ(cache->name(), "cache");
  EXPECT_EQ(printing->name(), "bidi");
  EXPECT_EQ(get("print"), printing);
  EXPECT_EQ(get("cache"), printing);
  for (int i = 0; i < 3; ++i) release(printing);
  EXPECT_EQ(get("cache"), cache);
  EXPECT_EQ(get("print")->name(), "print") << "the last one has gone";
  // The end takes what is left.
}

TEST_F(Zez1ConnectionManagerTest, ConnectsEachPrinterWhereverItIs) {
  Connectable* first = get("bidi");
  Connectable* second = get("bidi", describe(2, addressOf(50)));
  EXPECT_NE(first, second) << "two new ones have the same address";
  EXPECT_EQ(get("bidi", describe(1, addressOf(51))), first);
  for (const std::string& nowhere :
       {describe(3, 0), describe(3, kDhcpAddress), std::string("<Handle>3</Handle>")})
    EXPECT_EQ(get("bidi", nowhere)->name(), "null");
  EXPECT_EQ(get("alert", describe(3, addressOf(50)))->name(), "null");
}

}  // namespace
}  // namespace kiv
