#pragma once
// For tests of all rooms.

#include <gtest/gtest.h>

#include "framework/base/Exception.h"
#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"
#include "platform/computer/Computer.h"

namespace kiv {

/// The product "vr__" is installed, with a module of that name, and this program's Localize speaks for the
/// module. The test program has to NEED the target "tracer".
class ProductFixture : public testing::Test {
protected:
  /// The system's root and the product's own key.
  inline static const std::string kRoot = "Software\\VornInkJet\\Kiv\\";
  inline static const std::string kProduct = "Software\\VornInkJet\\Kiv\\Local\\vr__\\";

  explicit ProductFixture(const std::string& moduleName = "VR__dude.dll") : module_(loadAs(moduleName)) {
    RegistryKey(kProduct, true);
    Localize::createInstance(module_);
  }
  ~ProductFixture() override {
    Localize::destroyInstance();
    FreeLibrary(module_);
    RegistryKey::recurseDeleteKey("Software\\VornInkJet");
  }

  /// Delivers the module tracer under that name and loads it.
  static HMODULE loadAs(const std::string& name) {
    platform::Computer::own().install("tracer.dll", name);
    HMODULE module = LoadLibraryA(name.c_str());
    if (!module) throwLastError("no module " + name);
    return module;
  }

  const HMODULE module_;
};

}  // namespace kiv
