#pragma once
#include "core/standin/StandIn.h"
#include "tests/kit/Library.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {

/// The product "vr__" is installed with its system library; whoever needs devices makes a StandIn.
///
/// The test program has to NEED the targets "VR__dude", "tracer" and "standin".
class SystemFixture : public ProductFixture {
protected:
  SystemFixture() : ProductFixture("VR__test.dll") {
    platform::Computer::own().install("VR__dude.dll", "VR__dude.dll");
  }

  /// Remembers a device, as if a search had found it. `store` is "PrinterStore" and the like.
  static void addRecord(const std::string& store, DWORD handle, const std::string& properties) {
    RegistryKey(kRoot + "Shared\\" + store, true).setValue(std::to_string(handle), properties);
  }
  /// Empty when there is none.
  static std::string getRecord(const std::string& store, DWORD handle) {
    std::string properties;
    RegistryKey(kRoot + "Shared\\" + store, true).getValue(std::to_string(handle), properties);
    return properties;
  }
};

}  // namespace kiv
