#pragma once
#include "core/calls/SystemLifetime.h"
#include "core/device/DeviceRecords.h"
#include "core/device/DiscoveryManager.h"
#include "core/device/Transports.h"
#include "core/handles/DeviceRegistry.h"
#include "core/handles/FamilyFactory.h"
#include "core/standin/PlainPrinter.h"
#include "core/standin/StandIn.h"
#include "framework/threads/Thread.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {

/// The system library has started, with the transport "SIM1" that the test plays. At the end everything is
/// closed and given back, or the test fails.
///
/// The test program has to NEED the targets "tracer" and "standin".
class CoreFixture : public ProductFixture {
protected:
  using Lines = StandIn::Lines;

  CoreFixture() {
    EXPECT_EQ(SystemLifetime::start(module_), 0);
    registerFamilies<PlainPrinter>();
  }
  ~CoreFixture() override { EXPECT_EQ(SystemLifetime::end(), 0); }

  /// A device of that type, as a search would have found it.
  static std::string device(const std::string& type, DWORD handle) {
    return "<Device>" + type + "</Device><Handle>" + std::to_string(handle) +
           "</Handle><Portname></Portname><Transport>SIM1</Transport>";
  }
  /// Remembers such a device, when there is a family for it.
  static DWORD addDevice(const std::string& type = PlainPrinter::kName, DWORD handle = 8193) {
    DiscoveryManager::getInstance().update(device(type, handle));
    return handle;
  }

  // What the exports do, as far as this room is concerned: open(7, 8193), open<Scanners>(7, 8593).

  template <class Registry = Printers>
  static int open(LONG clientId, DWORD handle) {
    auto device = Registry::getInstance().acquire(handle);
    int code = device->open(clientId);
    if (code == ERROR_SUCCESS) device.keep();
    return code;
  }
  template <class Registry = Printers>
  static int close(LONG clientId, DWORD handle) {
    return Registry::getInstance().close(handle, clientId);
  }
  static std::shared_ptr<PrinterHandle> printer(DWORD handle) { return Printers::getInstance().find(handle); }
  static std::shared_ptr<ScannerHandle> scanner(DWORD handle) { return Scanners::getInstance().find(handle); }

  StandIn sim_{"SIM1"};
};

}  // namespace kiv
