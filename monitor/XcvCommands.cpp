/*
 * Carries out the port administration commands that arrive as a name and a block of bytes. openXcv
 * gives out a handle that remembers the granted access, runXcvCommand looks the name up in
 * kCommands and passes on handle and data, and closeXcv drops the handle. The commands decode
 * UTF-16 text from the input, do their work on the devices or the list of ports, and answer with
 * an error code. Adding and deleting a port need a handle with administrator access and run one at
 * a time under portsLock.
 */
#include "monitor/XcvCommands.h"

#include <winspool.h>

#include <cstring>
#include <optional>

#include "framework/base/CriticalSection.h"
#include "framework/base/Lowercase.h"
#include "framework/log/Logger.h"
#include "framework/settings/Brand.h"
#include "monitor/Discovery.h"
#include "monitor/Monitor.h"
#include "monitor/Ports.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

/// Each handle is the address of such an object.
struct Access {
  DWORD granted;
};
// The map owns the objects. As the key is the object's address, no two open handles can be equal.
Guarded<std::map<HANDLE, std::unique_ptr<Access>>> handles;

// The handle is only looked up, never dereferenced, so an unknown or closed one simply gives
// false. The granted access is compared as a whole value, not as a bit mask.
bool isAdministrator(HANDLE handle) {
  return handles.change([&](const auto& all) {
    auto access = all.find(handle);
    return access != all.end() && access->second->granted == SERVER_ACCESS_ADMINISTER;
  });
}

CriticalSection portsLock;  // held by the one command that adds or deletes a port

/// A text of at most that many bytes; null when it does not end there.
std::optional<std::u16string> readText(const BYTE* bytes, size_t size) {
  std::u16string text;
  // Puts each letter together from two bytes, low byte first, so the input need not be aligned. 41
  // 00 42 00 00 00 gives "AB"; without the last two bytes the result is null. An odd byte at the
  // end is not read.
  for (size_t at = 0; at + 2 <= size; at += 2) {
    char16_t letter = static_cast<char16_t>(bytes[at] | bytes[at + 1] << 8);
    if (letter == 0) return text;
    text += letter;
  }
  return std::nullopt;
}

/// The input of most commands: one text.
std::optional<std::u16string> readWideName(const XcvData& data) {
  return data.input ? readText(data.input, data.inputSize) : std::nullopt;
}

std::optional<std::string> readName(const XcvData& data) {
  auto text = readWideName(data);
  return text ? std::optional(toNarrowString(*text)) : std::nullopt;
}

/// What "AddPort" may get instead of a name:
///
///   0     the port's name, with its NUL
///   144   the print server's address, up to 128 characters; one that fills its room has no NUL
struct PortRecord {
  // In bytes: the name has room for 71 letters and its NUL.
  static constexpr size_t kAddress = 144;
  static constexpr size_t kAddressSize = 256;

  std::string name, address;

  static std::optional<PortRecord> read(const XcvData& data) {
    // At least the first letter of the address, or its NUL, has to be there.
    if (!data.input || data.inputSize < kAddress + 2) return std::nullopt;
    auto name = readText(data.input, kAddress);
    size_t size = std::min<size_t>(kAddressSize, data.inputSize - kAddress);
    std::vector<BYTE> address(data.input + kAddress, data.input + kAddress + size);
    // Cuts the copy to whole letters and adds a NUL: 5 bytes become 4, then 6. readText therefore
    // always finds an end, and the address can be used below without a check.
    address.resize(size / 2 * 2);
    address.resize(address.size() + 2);
    auto text = readText(address.data(), address.size());
    if (!name) return std::nullopt;
    return PortRecord{toNarrowString(*name), toNarrowString(*text)};
  }
};

/// Such a name would change the other properties of the device's record.
bool isMarkup(const std::string& text) {
  return text.find('<') != text.npos;
}

DWORD getUserInterface(HANDLE, const XcvData& data) {
  std::u16string name = toWideString(getUserInterfaceName());
  DWORD size = static_cast<DWORD>((name.size() + 1) * sizeof(char16_t));
  *data.needed = size;
  if (data.outputSize < size) return ERROR_INSUFFICIENT_BUFFER;
  memcpy(data.output, name.c_str(), size);
  return ERROR_SUCCESS;
}

// Takes two kinds of input: a bare name for the device selected before, or a PortRecord, whose
// address is used to add a device first.
DWORD namePort(HANDLE handle, const XcvData& data) {
  if (!isAdministrator(handle)) return ERROR_ACCESS_DENIED;
  CriticalSectionLock lock(portsLock);
  // A bare name fills the input exactly: "LPT9" with its NUL is 10 bytes. A longer block that
  // begins with the same name is read as a record.
  if (auto text = readWideName(data); text && data.inputSize == 2 * (text->size() + 1)) {  // only a name
    std::string name = toNarrowString(*text);
    if (isMarkup(name)) return ERROR_INVALID_PARAMETER;
    int code = checkSelectedDevice();
    return static_cast<DWORD>(code ? code : nameSelectedDevice(name));
  }
  auto record = PortRecord::read(data);
  if (!record || isMarkup(record->name) || isMarkup(record->address)) return ERROR_INVALID_PARAMETER;
  std::string properties;
  setStringProperty(properties, property::kSilentInstall, record->address);
  int code = addNamedPort(properties, record->name);
  // The name is set only when the device was added; otherwise the code of that failure is the
  // answer.
  return static_cast<DWORD>(code ? code : nameSelectedDevice(record->name));
}

DWORD addPort(HANDLE handle, const XcvData& data) {
  TraceScope trace(category::kPrintMonitor, "PrintMonitor::doAddPort");
  return static_cast<DWORD>(trace.result(static_cast<int>(namePort(handle, data))));
}

/// A printer of the family Bpd keeps its record and only loses its port; others come back with the next search.
DWORD deletePort(HANDLE handle, const XcvData& data) {
  TraceScope trace(category::kPrintMonitor, "PrintMonitor::doDeletePort");
  if (!isAdministrator(handle)) return trace.result(ERROR_ACCESS_DENIED);
  auto name = readName(data);
  // No name would fit every printer whose port has none.
  if (!name || name->empty()) return trace.result(ERROR_INVALID_PARAMETER);
  CriticalSectionLock lock(portsLock);
  DWORD device = 0;
  int code = monitor().throughHost([&](KivClient& client) {
    // Any code but 0 ends the command here, before anything is changed.
    if (int missing = client.enumSpecificPrinter(name->c_str(), &device)) return missing;
    // Room for the 10 letters compared below and a NUL.
    char kind[11] = "";
    LONG length = 0;
    client.getStringPrinter(device, static_cast<const char*>(property::kDevice), kind, LONG{sizeof kind},
                            &length);
    // strnlen keeps the read inside the array even if the text fills it. The length 1 of the empty
    // port name counts its NUL, as in nameSelectedDevice.
    return toLower(std::string(kind, strnlen(kind, sizeof kind))) == "bpdprinter"
               ? client.setStringPrinter(device, static_cast<const char*>(property::kPortname), "", LONG{1})
               : client.deletePrinter(device);
  });
  // Only after success, so that a port whose deletion failed stays in the list.
  if (code == ERROR_SUCCESS) Ports::getInstance().remove(device);
  return static_cast<DWORD>(trace.result(code));
}

DWORD validateName(HANDLE, const XcvData& data) {
  auto name = readName(data);
  return name && !isMarkup(*name) ? static_cast<DWORD>(validatePortName(*name)) : ERROR_INVALID_PARAMETER;
}

DWORD countAdapters(HANDLE, const XcvData& data) {
  BYTE counts[3] = {};
  *data.needed = sizeof counts;
  // Checked before the search, so that a buffer too small costs no search.
  if (data.outputSize < sizeof counts) return ERROR_INSUFFICIENT_BUFFER;
  auto properties = readName(data);
  if (!properties) return ERROR_INVALID_PARAMETER;
  // The qualifier is needed: without it the name would mean this function itself, which hides the
  // one in kiv.
  int code = kiv::countAdapters(*properties, counts);
  // The counts are handed over even with an error code; they start as zeros.
  memcpy(data.output, counts, sizeof counts);
  return static_cast<DWORD>(code);
}

DWORD discoverServer(HANDLE, const XcvData& data) {
  auto properties = readName(data);
  if (!properties) return ERROR_INVALID_PARAMETER;
  TraceScope trace(category::kPrintMonitor, [&] {
    return StringBuilder("PrintMonitor::doDiscoverPrintServer(") << *properties << ")";
  });
  return static_cast<DWORD>(trace.result(addPortByAddress(*properties)));
}

DWORD setPortType(HANDLE, const XcvData& data) {
  auto type = readName(data);
  return type ? static_cast<DWORD>(selectAdapter(*type)) : ERROR_INVALID_PARAMETER;
}

// Names are compared exactly, including case. A new command needs only a function of this form and
// a row here.
constexpr struct {
  const char16_t* name;
  DWORD (*run)(HANDLE handle, const XcvData& data);
} kCommands[] = {{u"MonitorUI", getUserInterface},
                 {u"AddPort", addPort},
                 {u"DeletePort", deletePort},
                 {u"ValidatePortName", validateName},
                 {u"EnumExternalAdapter", countAdapters},
                 {u"DiscoverPrintServer", discoverServer},
                 {u"SetPortType", setPortType}};

/// The ports of all monitors.
std::vector<std::string> listPortNames() {
  std::vector<BYTE> ports;
  DWORD needed = 0, count = 0;
  // The list may grow between two calls, and a monitor may only guess its size at first.
  while (!EnumPortsA(nullptr, 1, ports.data(), static_cast<DWORD>(ports.size()), &needed, &count)) {
    // Gives up when the error is another one, or when the size asked for is no larger than the
    // buffer, which would otherwise repeat the same call for ever. If 200 bytes are asked for, the
    // next call gets 205.
    if (GetLastError() != ERROR_INSUFFICIENT_BUFFER || needed <= ports.size()) return {};
    ports.resize(needed + 5);
  }
  auto first = reinterpret_cast<const PORT_INFO_1A*>(ports.data());
  std::vector<std::string> names;
  // Copied, because pName points into the buffer that goes with this function.
  for (DWORD i = 0; i < count; ++i) names.emplace_back(first[i].pName);
  return names;
}

}  // namespace

BOOL openXcv(DWORD grantedAccess, HANDLE* handle) {
  TraceScope trace(category::kPrintMonitor, "xcvOpenPort");
  auto access = std::make_unique<Access>(Access{grantedAccess});
  *handle = access.get();
  // The handle is taken from the pointer before this move, which leaves access empty.
  handles.change([&](auto& all) { all[*handle] = std::move(access); });
  return TRUE;
}

// An unknown handle is not an error: nothing is erased and the answer is still TRUE.
BOOL closeXcv(HANDLE handle) {
  log(category::kPrintMonitor, kLogDetail,
      [&] { return StringBuilder("xcvClosePort(handle=") << handle << ")"; });
  handles.change([&](auto& all) { all.erase(handle); });
  return TRUE;
}

DWORD runXcvCommand(HANDLE handle, const std::u16string& command, const XcvData& data) {
  TraceScope trace(category::kPrintMonitor,
                   [&] { return StringBuilder("xcvDataPort, dataName=") << command; });
  for (const auto& [name, run] : kCommands)
    if (command == name) return static_cast<DWORD>(trace.result(static_cast<int>(run(handle, data))));
  return ERROR_INVALID_PARAMETER;
}

// Compares with the ports of all monitors first, without regard to case, so "lpt1:" collides with
// "LPT1:". Only a name free there is passed to the client. If the list cannot be read it is empty,
// and the client alone decides.
int validatePortName(const std::string& name) {
  TraceScope trace(category::kPrintMonitor,
                   [&] { return StringBuilder("PrintMonitor::doValidatePortName(") << name << ")"; });
  for (const std::string& port : listPortNames())
    if (toLower(port) == toLower(name)) return trace.result(ERROR_DUP_NAME);
  return trace.result(
      monitor().throughHost([&](KivClient& client) { return client.validatePortName(name.c_str()); }));
}

// Needs a device selected beforehand. The length includes the NUL: "Port7" is passed with 6.
int nameSelectedDevice(const std::string& name) {
  return monitor().throughHost([&](KivClient& client) {
    return client.setStringPrinter(getSelectedDevice(), static_cast<const char*>(property::kPortname),
                                   name.c_str(), static_cast<LONG>(name.size() + 1));
  });
}

// Puts the module's local id in front of the file name: an id of "xy" gives "xyruzi.dll".
std::string getUserInterfaceName() {
  std::string id;
  getLocalId(monitor().getModule(), id);
  return id + "ruzi.dll";
}

}  // namespace kiv
