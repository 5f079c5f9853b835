#pragma once
#include "framework/devices/Attachment.h"
#include "platform/devices/usb/TestDevice.h"
#include "protocols/properties/PersistenceStore.h"
#include "tests/kit/ProductFixture.h"
#include "transports/usb/search/SilentPrinters.h"
#include "transports/usb/search/Usb1CpdEndpointAuthorization.h"
#include "transports/usb/search/Usb1FamilyAuthorizations.h"
#include "transports/usb/search/Usb1HidDiscoverer.h"
#include "transports/usb/search/Usb1PrinterDiscoverer.h"
#include "transports/usb/search/Usb1ScanDiscoverer.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {

/// The product supports all Cpd devices on USB, with what the transport needs to find them. Printers have the
/// serial number that is set for developers, so that nobody asks them.
class UsbFixture : public ProductFixture {
protected:
  using Texts = std::vector<std::string>;

  UsbFixture() {
    for (const char* name : {"USB1CpdPrinter", "USB1CpdScanner", "USB1CpdHid"}) support(name);
    set("Usb1\\Settings", "Usb1DevelopmentCpdSerialNumber", std::string("AB12"));
    UsbDevices::getInstance();
  }
  ~UsbFixture() override {
    UsbDevices::destroyInstance();
    finders_.reset();
    Usb1AuthorizationManager::destroyInstance();
    Usb1DiscovererManager::destroyInstance();
    SilentPrinters::destroyInstance();
    PersistenceStore::destroyInstance();
  }

  template <class Value>
  static void set(const std::string& key, const std::string& name, const Value& value) {
    RegistryKey(kProduct + key, true).setValue(name, value);
  }
  static void support(const std::string& name, bool yes = true) {
    set("Runtime\\SupportedDevices", name, DWORD{yes});
  }

  /// What a search gives to the system library.
  static Texts search(const std::string& parameters = "", int answer = 0) {
    struct Library : Observer {
      using Observer::update;
      void update(const std::string& properties) override { found.push_back(properties); }
      Texts found;
    } library;
    Attachment attachment(library, Usb1DiscovererManager::getInstance());
    EXPECT_EQ(Usb1DiscovererManager::getInstance().doDiscover(parameters), answer);
    return library.found;
  }

  struct Finders {
    Usb1CpdPrinterAuthorization cpdPrinters;
    Usb1BpdPrinterAuthorization bpdPrinters;
    Usb1ScanAuthorization scanners;
    Usb1CpdEndpointAuthorization scannerPipes;
    Usb1CpdHidAuthorization panels;
    Usb1PrinterDiscoverer findPrinters{"CpdPrinter"};
    Usb1HidDiscoverer findPanels;
    Usb1ScanDiscoverer findScanners;
  };
  /// The filters read the registry when they are made.
  std::unique_ptr<Finders> finders_ = std::make_unique<Finders>();
  platform::UsbDevice device_;
};

}  // namespace kiv
