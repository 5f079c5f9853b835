#include "core/calls/DeviceOperations.h"
#include "core/calls/System.h"
#include "core/calls/WindowsPrinters.h"
#include "core/device/Transports.h"
#include "framework/base/Lowercase.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/threads/Patience.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

using Lines = std::vector<std::string>;

Lines listTransports(const char* selector) {
  Lines names;
  Transports::getInstance().listTransports(selector, names);
  return names;
}

template <class Registry>
Lines getRecords() {
  Lines records;
  (DeviceRecords::getInstance().*kRecords<Registry>.getAll)(records);
  return records;
}

bool isEqual(const std::string& left, const std::string& right) {
  return toLower(left) == toLower(right);
}

/// Calls each(handle, transport) for the records that tell both.
template <class Each>
void forEachDevice(const Lines& records, Each each) {
  for (const std::string& record : records) {
    DWORD handle;
    std::string transport;
    if (getLongProperty(record, property::kHandle, handle) != ERROR_SUCCESS)
      log(category::kServer, kLogError,
          [&] { return StringBuilder("TransportString is missing device key: ") << record; });
    else if (getStringProperty(record, property::kTransport, transport) == ERROR_SUCCESS)
      each(handle, transport);
  }
}

// A transport that is registered as a local and as a network one has its devices twice in the list of all:
// scanners and panels are then told twice.
template <class Registry>
int enumDevices(const char* operation, LONG clientId, const char* selector, EnumPrintersCallback* callback) {
  Lines transports = listTransports(selector);
  forEachDevice(getRecords<Registry>(), [&](DWORD handle, const std::string& transport) {
    for (const std::string& selected : transports) {
      if (selected != transport) continue;
      callback(clientId, handle);
      log(category::kServer, kLogDetail,
          [&] { return StringBuilder(operation) << ": enum device " << handle << " of type " << transport; });
    }
  });
  return ERROR_SUCCESS;
}

/// The record of the device on a port. A shared printer stands for its port, too, but not for its panel.
template <class Registry>
int findOnPort(const std::string& name, std::string& record) {
  std::string port = std::is_same_v<Registry, Hids> ? name : findPort(name);
  return (DeviceRecords::getInstance().*kRecords<Registry>.findByPortname)(port, record);
}

/// Searches also when a transport refuses, because it is searching for somebody else: what is missing may be about to
/// be found.
int searchInTurn(LONG clientId, const char* selector) {
  constexpr DWORD kLongestSearch = 30'000, kPause = 100;
  const Patience patience(kLongestSearch);
  int code;
  while ((code = System::KivDiscovery(clientId, selector, nullptr)) == ERROR_BUSY && patience.getLeft())
    Sleep(kPause);
  return code;
}

/// Looks among the local devices when there is no record yet. Without a search nobody knows that there is none.
template <class Registry, class Call, class Name>
int enumSpecific(LONG clientId, const char* name, DWORD& handle) {
  handle = 0;
  std::string record;
  int code = findOnPort<Registry>(name, record);
  if (code == static_cast<int>(ERROR_UNKNOWN_PORT)) {
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder(Call::kName) << "() clientId=" << clientId << Name::kBegin << name << " "
                                        << Call::kName << "() rc=" << code << ", performing local discovery";
    });
    const int searched = searchInTurn(clientId, "LOCAL_TRANSPORT");
    code = findOnPort<Registry>(name, record);
    if (code != ERROR_SUCCESS && searched == ERROR_BUSY) code = searched;
  }
  return code == ERROR_SUCCESS ? getLongProperty(record, property::kHandle, handle) : code;
}

/// The ids of vendor and product, as the product's own model has them in Localize::getDefaultModelId.
DWORD getModelId(const std::string& record) {
  DWORD vendor = 0, product = 0;
  getLongProperty(record, property::kVid, vendor);
  getLongProperty(record, property::kPid, product);
  return vendor << 16 | product;
}

/// Also for transports that are not installed.
bool isSelected(const std::string& transport, const std::string& selector) {
  constexpr std::pair<const char*, const char*> kGroups[] = {{"USB1", "LOCAL_TRANSPORT"},
                                                             {"PAR1", "LOCAL_TRANSPORT"},
                                                             {"ZEZ1", "NETWORK_TRANSPORT"},
                                                             {"VUD3", "NETWORK_TRANSPORT"},
                                                             {"IPv4", "NETWORK_TRANSPORT"}};
  return isEqual(transport, selector) || isEqual(selector, "ALL_TRANSPORT") ||
         std::ranges::any_of(kGroups, [&](auto& group) {
           return isEqual(transport, group.first) && isEqual(selector, group.second);
         });
}

/// The Windows printers whose device has a scanner or panel of the product's model. One that may have come
/// since the last search is looked for, but only once: a search takes seconds.
template <class Registry>
int enumWindowsPrinters(const char* operation, const char* missing, LONG clientId, const char* selector,
                        EnumWindowsCallback* callback) {
  TraceScope trace(category::kServer, [&] {
    return StringBuilder(operation) << "(clientId=" << clientId << ", transport=" << selector << ")";
  });
  const DWORD model = Localize::getInstance().getDefaultModelId();
  std::vector<WindowsPrinter> printers;
  if (int code = listWindowsPrinters(printers)) {
    trace.log([&] { return StringBuilder(" EnumPrinters failed, lastError=") << code; });
    trace.setResult(code);
    return ERROR_SUCCESS;
  }
  bool hasSearched = false;
  for (const auto& [name, share, port] : printers) {
    std::string record;
    if (findOnPort<Registry>(port, record) != ERROR_SUCCESS) {
      trace.log([&] { return StringBuilder(" unable to find ") << missing << " for port=" << port; });
      if (hasSearched || findOnPort<Printers>(port, record) != ERROR_SUCCESS || getModelId(record) != model)
        continue;
      trace.log(" calling discovering to find new devices");
      hasSearched = true;
      searchInTurn(clientId, selector);
      if (findOnPort<Registry>(port, record) != ERROR_SUCCESS) continue;
    }
    if (getModelId(record) != model) continue;
    std::string transport;
    if (int code = getStringProperty(record, property::kTransport, transport)) {
      trace.log([&] { return StringBuilder(" cannot get transport string, rc=") << code; });
    } else if (isSelected(transport, selector)) {
      trace.log([&] {
        DWORD handle = 0;
        getLongProperty(record, property::kHandle, handle);
        return StringBuilder(" Found printerObject=") << name << ", port=" << port << ", handle=" << handle;
      });
      callback(clientId, name.c_str(), port.c_str());
    }
  }
  return ERROR_SUCCESS;
}

}  // namespace

LONG System::KivEnumPrinters(LONG clientId, const char* selector, const char* filter,
                             EnumPrintersCallback* callback) {
  Lines records = getRecords<Printers>(), transports = listTransports(selector);
  for (const char* key : {property::kAddress, property::kPortname, property::kPortType}) {
    std::string wanted;
    if (!filter || getStringProperty(filter, key, wanted) != ERROR_SUCCESS) continue;
    std::erase_if(records, [&](const std::string& record) {
      std::string value;
      return getStringProperty(record, key, value) != ERROR_SUCCESS || !isEqual(value, wanted);
    });
  }
  forEachDevice(records, [&](DWORD handle, const std::string& transport) {
    if (std::ranges::find(transports, transport) == transports.end()) return;
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder("System::KivEnumPrinters() callback(") << clientId << "," << handle << ")";
    });
    callback(clientId, handle);
  });
  return ERROR_SUCCESS;
}

LONG System::KivEnumScanners(LONG clientId, const char* selector, const void*,
                             EnumPrintersCallback* callback) {
  return enumDevices<Scanners>("System::kivEnumScanners", clientId, selector, callback);
}

LONG System::KivEnumHids(LONG clientId, const char* selector, const char*, EnumPrintersCallback* callback) {
  return enumDevices<Hids>("System::kivEnumHids", clientId, selector, callback);
}

LONG System::KivEnumSpecificPrinter(LONG clientId, const char* portName, DWORD* handle) {
  return enumSpecific<Printers, api::KivEnumSpecificPrinter, api::PortName>(clientId, portName, *handle);
}

LONG System::KivEnumSpecificScanner(LONG clientId, const char* name, DWORD* handle) {
  return enumSpecific<Scanners, api::KivEnumSpecificScanner, api::DeviceName>(clientId, name, *handle);
}

LONG System::KivEnumSpecificHid(LONG clientId, const char* name, DWORD* handle) {
  return enumSpecific<Hids, api::KivEnumSpecificHid, api::DeviceName>(clientId, name, *handle);
}

LONG System::KivEnumWindowsScanners(LONG clientId, const char* selector, EnumWindowsCallback* callback) {
  return enumWindowsPrinters<Scanners>("kivEnumWindowsScanners", "scannerHandle", clientId, selector,
                                       callback);
}

LONG System::KivEnumWindowsHids(LONG clientId, const char* selector, EnumWindowsCallback* callback) {
  return enumWindowsPrinters<Hids>("kivEnumWindowsHids", "hidHandle", clientId, selector, callback);
}

LONG System::KivValidatePortName(LONG, const char* portName) {
  TraceScope trace(category::kServer,
                   [&] { return StringBuilder("System::kivValidatePortName()") << "  port=" << portName; });
  bool isTaken = std::ranges::any_of(getRecords<Printers>(), [&](const std::string& record) {
    std::string taken;
    return getStringProperty(record, property::kPortname, taken) == ERROR_SUCCESS && taken == portName;
  });
  return trace.result(isTaken ? ERROR_DUP_NAME : ERROR_SUCCESS);
}

LONG System::KivDiscovery(LONG, const char* selector, const char* parameters) {
  int code = ERROR_SUCCESS;
  for (const std::string& transport : listTransports(selector)) {
    code = guard(
        [&] { return DiscoveryManager::getInstance().discover(transport, parameters ? parameters : ""); });
    if (code == ERROR_SUCCESS) continue;
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder("KivDiscovery() DiscoveryManager.discover(") << transport << ") error=" << code;
    });
  }
  return code;
}

LONG System::KivGetDiscoveryDefaults(LONG, const char* transport, char* buffer, LONG size, LONG* length) {
  // Some transports have no defaults, and say nothing.
  *buffer = '\0';
  *length = 0;
  DWORD needed = 0;
  int code = Transports::getInstance().getDiscoverer(transport).doGetDiscoveryDefaults(buffer, size, &needed);
  *length = static_cast<LONG>(needed);
  return code;
}

LONG System::KivSetDiscoveryDefaults(LONG, const char* transport, const char* defaults) {
  return Transports::getInstance().getDiscoverer(transport).doSetDiscoveryDefaults(defaults);
}

}  // namespace kiv
