#pragma once
#include "core/device/DeviceFactories.h"
#include "framework/log/Logger.h"

namespace kiv {

/// The factory of one family of devices:
///
///   using CpdPrinterFactory = FamilyFactory<CpdPrinter>;
///
/// The family's class names its devices as their property texts do: kName = "CpdPrinter".
template <std::derived_from<Device> Family>
class FamilyFactory final : public DeviceFactory {
public:
  std::unique_ptr<PrinterHandle> doMakePrinter(const std::string& text) override {
    return makeHandle<PrinterHandle, Printer>("doMakePrinter", text);
  }
  std::unique_ptr<ScannerHandle> doMakeScanner(const std::string& text) override {
    return makeHandle<ScannerHandle, Scanner>("doMakeScanner", text);
  }
  std::unique_ptr<HidHandle> doMakeHid(const std::string& text) override {
    return makeHandle<HidHandle, Hid>("doMakeHid", text);
  }
  std::unique_ptr<Device> doMakeDevice(const std::string& text) override {
    return make<std::unique_ptr<Device>>("doMakeDevice", text, [] { return std::make_unique<Family>(); });
  }

private:
  template <class Handle, class Kind>
  std::unique_ptr<Handle> makeHandle(const char* operation, const std::string& text) {
    if constexpr (std::derived_from<Family, Kind>)
      return make<std::unique_ptr<Handle>>(
          operation, text, [] { return std::make_unique<Handle>(std::make_shared<Family>()); });
    else
      return nullptr;
  }

  template <class Object, class Make>
  Object make(const char* operation, const std::string& text, Make makeObject) {
    // A line is enough for printers.
    constexpr bool isTraced = !std::derived_from<Family, Printer>;
    auto call = [&] { return StringBuilder(Family::kName) << "Factory::" << operation << "() " << text; };
    TraceScope trace(category::kServer, call, kLogTrace, isTraced);
    if (!isTraced) log(category::kServer, kLogDetail, call);
    Object object = makeObject();
    object->setProperties(text);
    return object;
  }
};

template <class Family>
void registerFamily() {
  static FamilyFactory<Family> factory;
  DeviceFactories::getInstance().registerFactory(Family::kName, factory);
}

/// At every start of the library. The factories stay as long as the module.
template <class... Families>
void registerFamilies() {
  (registerFamily<Families>(), ...);
}

}  // namespace kiv
