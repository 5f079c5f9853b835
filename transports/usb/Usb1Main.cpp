/*
 * Builds the plug-in at its start and takes it apart at its end. A table lists for each device
 * family its connection kinds, visitors, authorizations and discoverer; build() creates the
 * managers, reads the supported families from the settings and makes the parts of those that
 * match. The parts are owned here, while managers work with them, so the order of the teardown
 * steps given to `lifetime` matters. Usb1Main passes start and end on to that object.
 */
#include "transports/usb/Usb1Main.h"

#include "framework/base/Lowercase.h"
#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/PersistenceStore.h"
#include "transports/common/TransportLifetime.h"
#include "transports/usb/connections/FindAgain.h"
#include "transports/usb/connections/Usb1ConnectionFactoryManager.h"
#include "transports/usb/connections/Usb1ConnectionKinds.h"
#include "transports/usb/connections/Usb1ConnectionManager.h"
#include "transports/usb/connections/Usb1StackFactory.h"
#include "transports/usb/connections/Usb1VisitorManager.h"
#include "transports/usb/connections/Usb1Visitors.h"
#include "transports/usb/search/SilentPrinters.h"
#include "transports/usb/search/Usb1AuthorizationManager.h"
#include "transports/usb/search/Usb1CpdEndpointAuthorization.h"
#include "transports/usb/search/Usb1DiscovererManager.h"
#include "transports/usb/search/Usb1FamilyAuthorizations.h"
#include "transports/usb/search/Usb1HidDiscoverer.h"
#include "transports/usb/search/Usb1PrinterDiscoverer.h"
#include "transports/usb/search/Usb1ScanDiscoverer.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {
namespace {

/// Makes an object of a class for whoever knows only its base.
template <class Base>
using Maker = std::unique_ptr<Base> (*)(const char* family);

// A class that can be built from the family's name gets it; any other is default-constructed and
// the name is ignored. So one Maker type serves both, and a class changes sides merely by gaining
// or losing such a constructor.
template <class Base, class Own>
std::unique_ptr<Base> make(const char* family) {
  if constexpr (std::is_constructible_v<Own, const char*>)
    return std::make_unique<Own>(family);
  else
    return std::make_unique<Own>();
}

// Expands to one function pointer for each class, in the order written, which is also the order in
// which build() makes and registers the visitors.
template <class... Own>
std::vector<Maker<Usb1Visitor>> visitors() {
  return {make<Usb1Visitor, Own>...};
}
template <class... Own>
std::vector<Maker<Usb1Authorization>> authorizations() {
  return {make<Usb1Authorization, Own>...};
}

/// What a family of devices needs. Two families may need the same: of each name the first one registered
/// serves both.
struct Family {
  // Compared with the settings, and handed to each maker of the family.
  const char* name;
  std::vector<const Usb1ConnectionKind*> connections;
  std::vector<Maker<Usb1Visitor>> visitors;
  std::vector<Maker<Usb1Authorization>> authorizations;
  // A single one, which build() calls without a check, so a family must not leave it out.
  Maker<UsbDiscoverer> discoverer;
};

/// In the order in which they are built.
const std::vector<Family>& families() {
  // Holds only addresses of kinds and functions; nothing of a family is constructed until build()
  // calls its makers.
  static const std::vector<Family> families = {
      {"BpdPrinter",
       {&kPrinterPrint, &kPrinterBidi, &kPrinterAlert, &kPrinterNpaWrapPrint, &kPrinterNpaBidi},
       visitors<Usb1SettingsPrintProtocolVisitor, Usb1NpaPrintVisitor, Usb1SettingsPrintAdapterVisitor,
                Usb1FlushPrintBufferVisitor, Usb1ActivateNpaModePrintVisitor, Usb1NonBlockingWriteVisitor,
                Usb1GetNpaModePrintVisitor>(),
       authorizations<Usb1BpdPrinterAuthorization>(),
       make<UsbDiscoverer, Usb1PrinterDiscoverer>},
      {"BpdScanner",
       {&kBpdScannerBidi},
       visitors<Usb1ObjectStoreDataVisitor>(),
       authorizations<Usb1ScanAuthorization>(),
       make<UsbDiscoverer, Usb1ScanDiscoverer>},
      {"CpdPrinter",
       {&kPrinterPrint, &kPrinterBidi, &kPrinterAlert},
       visitors<Usb1SettingsPrintProtocolVisitor, Usb1NpaPrintVisitor, Usb1SettingsPrintAdapterVisitor,
                Usb1FlushPrintBufferVisitor, Usb1ActivateNpaModePrintVisitor, Usb1NonBlockingWriteVisitor>(),
       authorizations<Usb1CpdPrinterAuthorization>(),
       make<UsbDiscoverer, Usb1PrinterDiscoverer>},
      {"CpdScanner",
       {&kCpdScannerBidi},
       visitors<Usb1EscVisitor>(),
       authorizations<Usb1ScanAuthorization, Usb1CpdEndpointAuthorization>(),
       make<UsbDiscoverer, Usb1ScanDiscoverer>},
      {"CpdHid",
       {&kHidAlert},
       {},
       authorizations<Usb1CpdHidAuthorization>(),
       make<UsbDiscoverer, Usb1HidDiscoverer>},
  };
  return families;
}

/// The product's settings name families, or how the names of several families begin.
bool isSupported(const Family& family, const std::vector<std::string>& supported) {
  // Case does not matter. "cpd" supports CpdPrinter, CpdScanner and CpdHid, "CpdPrinter" just the
  // one; an empty name would match every family, and an empty list matches none.
  for (const std::string& name : supported)
    if (toLower(family.name).starts_with(toLower(name))) return true;
  return false;
}

/// Everything that the supported families need. Without a family the plug-in works, and finds nothing.
struct Parts {
  // At the end the factories, authorizations and discoverers are cleared before their managers are
  // destroyed. The visitors are cleared after theirs, because it was given references to them.
  std::vector<std::unique_ptr<Usb1StackFactory>> factories;
  std::vector<std::unique_ptr<Usb1Visitor>> visitors;
  std::vector<std::unique_ptr<Usb1Authorization>> authorizations;
  std::vector<std::unique_ptr<UsbDiscoverer>> discoverers;
} parts;

void build() {
  // Comes first as the counterpart of endFinding, the first step of the teardown.
  allowFinding();
  // The managers are created before any part, and also when no family is supported.
  Usb1VisitorManager::getInstance();
  Usb1ConnectionFactoryManager::getInstance();
  Usb1ConnectionManager::getInstance();
  Usb1DiscovererManager::getInstance();
  Usb1AuthorizationManager::getInstance();
  UsbDevices::getInstance();

  std::vector<std::string> supported;
  // Without readable settings the managers stay as they are, with no parts, and the start does not
  // fail for it.
  if (LocalizedSettings().getSupportedDevices(supported, "USB1") != ERROR_SUCCESS) return;
  for (const Family& family : families()) {
    if (!isSupported(family, supported)) continue;
    // When both BpdPrinter and CpdPrinter are supported, the kinds they share get a factory for
    // each family.
    for (const Usb1ConnectionKind* kind : family.connections)
      parts.factories.push_back(std::make_unique<Usb1StackFactory>(*kind));
    for (auto make : family.visitors) {
      parts.visitors.push_back(make(family.name));
      // The manager gets a reference to the object, not to the vector's element, so it stays valid
      // when the vector grows.
      Usb1VisitorManager::getInstance().addVisitor(*parts.visitors.back());
    }
    for (auto make : family.authorizations) parts.authorizations.push_back(make(family.name));
    parts.discoverers.push_back(family.discoverer(family.name));
  }
}

// What uses others goes before them, and searches use everything.
TransportLifetime lifetime(build,
                           {endFinding, Usb1ConnectionManager::destroy, [] { parts.factories.clear(); },
                            Usb1ConnectionFactoryManager::destroyInstance,
                            Usb1VisitorManager::destroyInstance, [] { parts.visitors.clear(); },
                            UsbDevices::destroyInstance, [] { parts.authorizations.clear(); },
                            Usb1AuthorizationManager::destroyInstance, [] { parts.discoverers.clear(); },
                            Usb1DiscovererManager::destroyInstance, SilentPrinters::destroyInstance,
                            PersistenceStore::destroyInstance});

}  // namespace

// The entry is logged after the attempt, whether it worked or not; only the returned code tells.
int Usb1Main::start(HMODULE module) {
  int code = lifetime.start(module);
  log(category::kUsb1Transport, kLogDetail, "Usb1Main::TransportInitialize(): ");
  return code;
}

// Logs before the teardown begins, and answers success whatever happens in it.
int Usb1Main::end() {
  log(category::kUsb1Transport, kLogDetail, "TransportUninitialize() called");
  lifetime.end();
  return ERROR_SUCCESS;
}

}  // namespace kiv
