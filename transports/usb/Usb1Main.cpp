#include "transports/usb/Usb1Main.h"

#include "framework/base/Lowercase.h"
#include "framework/base/Singleton.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/PersistenceStore.h"
#include "transports/usb/connections/FindAgain.h"
#include "transports/usb/connections/Usb1ConnectionFactoryManager.h"
#include "transports/usb/connections/Usb1ConnectionKinds.h"
#include "transports/usb/connections/Usb1ConnectionManager.h"
#include "transports/usb/connections/Usb1VisitorManager.h"
#include "transports/usb/connections/Usb1Visitors.h"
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

template <class Base, class Own>
std::unique_ptr<Base> make(const char* family) {
  if constexpr (std::is_constructible_v<Own, const char*>)
    return std::make_unique<Own>(family);
  else
    return std::make_unique<Own>();
}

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
  const char* name;
  std::vector<const Usb1ConnectionKind*> connections;
  std::vector<Maker<Usb1Visitor>> visitors;
  std::vector<Maker<Usb1Authorization>> authorizations;
  Maker<UsbDiscoverer> discoverer;
};

/// In the order in which they are built.
const std::vector<Family>& families() {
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
  for (const std::string& name : supported)
    if (toLower(family.name).starts_with(toLower(name))) return true;
  return false;
}

CriticalSection lifetimeLock;  // guards main, and is held while it is built and torn down
std::unique_ptr<Usb1Main> main;

}  // namespace

int Usb1Main::start(HMODULE module) {
  CriticalSectionLock lock(lifetimeLock);
  if (main) return ERROR_SUCCESS;
  int code = guard([&] {
    main.reset(new Usb1Main(module));
    main->build();
  });
  if (code != ERROR_SUCCESS) main.reset();
  log(category::kUsb1Transport, kLogDetail, "Usb1Main::TransportInitialize(): ");
  return code;
}

int Usb1Main::end() {
  log(category::kUsb1Transport, kLogDetail, "TransportUninitialize() called");
  CriticalSectionLock lock(lifetimeLock);
  main.reset();
  return ERROR_SUCCESS;
}

Usb1Main::Usb1Main(HMODULE module) {
  Localize::createInstance(module);
}

void Usb1Main::build() {
  allowFinding();
  BasicLogger::createInstance();
  Usb1VisitorManager::getInstance();
  Usb1ConnectionFactoryManager::getInstance();
  Usb1ConnectionManager::getInstance();
  Usb1DiscovererManager::getInstance();
  Usb1AuthorizationManager::getInstance();
  UsbDevices::getInstance();

  std::vector<std::string> supported;
  if (LocalizedSettings().getSupportedDevices(supported, "USB1") != ERROR_SUCCESS) return;
  for (const Family& family : families()) {
    if (!isSupported(family, supported)) continue;
    for (const Usb1ConnectionKind* kind : family.connections)
      factories_.push_back(std::make_unique<Usb1StackFactory>(*kind));
    for (auto make : family.visitors) {
      visitors_.push_back(make(family.name));
      Usb1VisitorManager::getInstance().addVisitor(*visitors_.back());
    }
    for (auto make : family.authorizations) authorizations_.push_back(make(family.name));
    discoverers_.push_back(family.discoverer(family.name));
  }
}

// What uses others goes before them, and searches use everything.
Usb1Main::~Usb1Main() {
  auto step = [](auto destroy) { guard(destroy); };
  step(endFinding);
  step(Usb1ConnectionManager::destroy);
  step([&] { factories_.clear(); });
  step(Usb1ConnectionFactoryManager::destroyInstance);
  step(Usb1VisitorManager::destroyInstance);
  step([&] { visitors_.clear(); });
  step(UsbDevices::destroyInstance);
  step([&] { authorizations_.clear(); });
  step(Usb1AuthorizationManager::destroyInstance);
  step([&] { discoverers_.clear(); });
  step(Usb1DiscovererManager::destroyInstance);
  step(PersistenceStore::destroyInstance);
  step(BasicLogger::destroyInstance);
  step(Localize::destroyInstance);
}

}  // namespace kiv
