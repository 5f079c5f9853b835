// A network transport whose devices are files, so that every process that loads it meets the same ones:
//
//   C:\vud3.txt   a property text for each device, one a line; every search finds them all
//   C:\vud3.rc    what the devices will answer to a new address and to the opening of "alert", as numbers with blanks
//                 between them. Each answer takes the first one out of the file; when none is left it is 0
//   C:\vud3.log   "visit " and the property text of each new address, "open " and "HostInfo" as each opening found it

#include <cstdlib>

#include "framework/devices/TransportNames.h"
#include "framework/settings/LocalizedSettings.h"
#include "outside/script/TextFile.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/TransportExports.h"
#include "transports/common/TransportLifetime.h"
#include "transports/ip/SearchSettings.h"

namespace kiv {
namespace {

const TextFile kDevices("C:\\vud3.txt"), kAnswers("C:\\vud3.rc"), kLog("C:\\vud3.log");
CriticalSection answersLock;

int answer(const std::string& question) {
  CriticalSectionLock lock(answersLock);
  kLog.append(question);
  const std::string answers = kAnswers.read().value_or("");
  char* rest;
  const int code = static_cast<int>(strtol(answers.c_str(), &rest, 10));
  if (rest != answers.c_str()) kAnswers.write(rest);
  return code;
}

class AlertConnection : public Connectable {
  int doOpen() override {
    std::string hostInfo;
    LocalizedSettings().getString("Settings\\", "HostInfo", hostInfo, kSharedKey);
    return answer("open " + hostInfo);
  }
};

/// Takes every property; only an address is the device's business.
class ConfigurationConnection : public Connectable {
  using Connectable::doAccept;
  void doAccept(Visitor& visitor) override {
    if (visitor.getName() == property::kIpAddress)
      visitor.setResult(answer("visit " + std::string(textOf(*visitor.getData()))));
  }
};

template <class Manager>
struct Single {
  static Manager& getInstance() {
    static Manager instance;
    return instance;
  }
};

struct FiledConnections : ConnectionManager, Single<FiledConnections> {
  Connectable* doGet(Connectable*, const std::string&, const std::string& name) override {
    if (name == connection::kAlert) return std::make_unique<AlertConnection>().release();
    if (name == connection::kConfiguration) return std::make_unique<ConfigurationConnection>().release();
    return std::make_unique<NullConnectable>().release();
  }
  void doRelease(Connectable* connection) override { std::unique_ptr<Connectable> released(connection); }
};

struct FiledVisitors : VisitorManager, Single<FiledVisitors> {
  Visitor* doGet(const std::string& name) override {
    auto visitor = std::make_unique<Visitor>();
    visitor->setName(name);
    return visitor.release();
  }
};

struct FiledDevices : Discoverer, Single<FiledDevices> {
  int doDiscover(const std::string&) override {
    for (const std::string& device : splitLines(kDevices.read().value_or(""))) notify(device);
    return ERROR_SUCCESS;
  }
  int doGetDiscoveryDefaults(char* buffer, DWORD size, DWORD* needed) override {
    return settings.get(buffer, size, needed);
  }
  int doSetDiscoveryDefaults(const std::string& text) override { return settings.set(text); }

  const SearchSettings settings{"Vud3\\Settings\\"};
};

TransportLifetime lifetime([] {}, {});

struct Plugin {
  using Connections = FiledConnections;
  using Visitors = FiledVisitors;
  using Devices = FiledDevices;

  static int start(HMODULE module) { return lifetime.start(module); }
  static void end() { lifetime.end(); }
  static void install() {}
  static void uninstall() {}
  static int getName(TextRequest request) { return request.answer("VUD3"); }
  static int getInfo(TextRequest request) {
    return request.answer("<Transport>VUD3</Transport><TransportType>NETWORK_TRANSPORT</TransportType>");
  }
};

}  // namespace
}  // namespace kiv

KIV_TRANSPORT_EXPORTS(kiv::Plugin)
