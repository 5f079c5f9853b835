/*
 * Collects the printers that the client library enumerates, as records for the GUI, each beside
 * the whole port name that its record may have to shorten. enumerate() searches, empties the list
 * and leaves a pointer to its own frame in a static; through that the callback finds the list, and
 * add() reads one printer's properties and appends it. keepAsInitial() adds the listed ports to
 * those that are no longer new, so it belongs between the first enumeration and the later one
 * whose additions getNewPorts() is to answer.
 */
#include "tools/VR__cfg/PrinterList.h"

#include <algorithm>

#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/IpAddress.h"
#include "transports/ip/ModelTable.h"

namespace kiv {
namespace {

constexpr size_t kShownPortLength = sizeof(GuiPrinterRecord::portName) - 1;

/// The callback brings nothing of the caller's along. It runs on a thread of the client library, while the caller
/// waits.
struct Enumeration {
  PrinterList& list;
  const ModelTable models;
};
// Points into the frame of enumerate() and is null outside enumPrinters(), so it must be set
// before that call and not be kept beyond it.
Enumeration* running = nullptr;

int leaveOut(const char* failure, int code) {
  log(category::kCfgUtil, kLogError, [&] { return StringBuilder(failure) << " error=" << code; });
  return ERROR_INTERNAL_ERROR;
}

/// Printers of one model differ only at the end.
std::string shorten(const std::string& portName) {
  // The smaller length keeps the subtraction from passing zero: with 31 places, a name of 36
  // characters loses its first 5, and one of 18 stays whole.
  return portName.substr(portName.size() - std::min(portName.size(), kShownPortLength));
}

// Unsigned, or a letter such as 0xFC could count as negative and so as a control character.
bool isControl(unsigned char character) {
  return character < ' ' || character == 0x7F;
}

}  // namespace

int PrinterList::enumerate(const std::string& transport) {
  log(category::kCfgUtil, kLogDetail, "Zez discovery");
  client_.discovery(transport.c_str(), "");
  log(category::kCfgUtil, kLogDetail, "Zez enumeration");
  Enumeration enumeration{*this, {}};
  printers_.clear();
  running = &enumeration;
  const int code = client_.enumPrinters(transport.c_str(), "", enumCallback);
  running = nullptr;
  return code;
}

int PrinterList::enumCallback(LONG, DWORD handle) {
  return guard([=] { return running->list.add(handle, running->models); });
}

int PrinterList::add(DWORD handle, const ModelTable& models) {
  DWORD pid, vid, address;
  int code = getLong(handle, property::kPid, pid);
  // The second read is made only if the first succeeds, so the code is that of the first failure.
  if (code || (code = getLong(handle, property::kVid, vid)))
    return leaveOut("enumCallback::getLongPrinter()", code);
  // The vendor goes into the upper half: 0x12AB and 1 make 0x12AB0001.
  const DWORD model = vid << 16 | pid, ownModel = Localize::getInstance().getDefaultModelId();
  if (ownModelOnly_ && model != ownModel) {
    log(category::kCfgUtil, kLogDetail, [&] {
      return StringBuilder("This device is vidPid=")
             << StringBuilder(model, 16).str()
             << " but looking for vidPid=" << StringBuilder(ownModel, 16).str() << ", skipping";
    });
    return ERROR_SUCCESS;
  }

  char port[MAX_PATH] = {};
  BYTE mac[6] = {};
  LONG length = 0;
  // The whole name must fit with its final zero: 260 characters are one too many, and the printer
  // is left out.
  if ((code = client_.getStringPrinter(handle, property::kPortname, port, LONG{sizeof port}, &length)))
    return leaveOut("enumCallback::getStringPrinter()", code);
  if ((code = getLong(handle, property::kIpAddress, address)))
    return leaveOut("getLongPrinter() failed", code);
  if ((code = client_.getByteArrayPrinter(handle, property::kMacAddress, mac, LONG{sizeof mac}, &length)))
    return leaveOut("enumCallback::getByteArrayPrinter()", code);
  std::string modelName;
  models.getModelName(model, modelName);

  Printer printer{{}, getField(port)};
  GuiPrinterRecord& record = printer.record;
  setField(record.portName, shorten(printer.portName));
  setField(record.ipAddress, formatIpAddress(address));
  setField(record.modelName, modelName);
  setField(record.macAddress, StringBuilder(mac, sizeof mac).str());
  record.handle = handle;
  record.isKnownModel = !modelName.empty();
  // The subnet is read only for a printer without a port.
  record.isConfigured = !printer.portName.empty() || isDeviceInOwnSubnet(handle);
  printers_.push_back(std::move(printer));
  return ERROR_SUCCESS;
}

int PrinterList::getLong(DWORD handle, const char* key, DWORD& value) {
  LONG number = 0;
  const int code = client_.getLongPrinter(handle, key, &number);
  value = static_cast<DWORD>(number);
  return code;
}

bool PrinterList::isDeviceInOwnSubnet(DWORD handle) {
  DWORD mask, subnet, address;
  return getLong(handle, property::kIpMask, mask) == ERROR_SUCCESS &&
         getLong(handle, property::kSubnet, subnet) == ERROR_SUCCESS &&
         getLong(handle, property::kIpAddress, address) == ERROR_SUCCESS && (mask & address) == subnet;
}

void PrinterList::keepAsInitial() {
  for (const Printer& printer : printers_) initialPorts_.insert(printer.portName);
}

std::vector<GuiPrinterRecord> PrinterList::getRecords() const {
  std::vector<GuiPrinterRecord> records;
  for (const Printer& printer : printers_) records.push_back(printer.record);
  return records;
}

std::string PrinterList::getWholePortName(const std::string& shown) const {
  std::set<std::string> ports = initialPorts_;
  for (const Printer& printer : printers_) ports.insert(printer.portName);
  // The set counts a port once even if it is both initial and listed. Two different ports with the
  // same end both stay, and then the shown name is the answer.
  std::erase_if(ports, [&](const std::string& port) { return shorten(port) != shown; });
  return ports.size() == 1 ? *ports.begin() : shown;
}

// A printer without an address has no port yet, and a line break in a name would add entries of its own to the
// installer's file.
std::vector<std::string> PrinterList::getNewPorts() const {
  std::vector<std::string> ports;
  for (const auto& [record, port] : printers_)
    if (!initialPorts_.contains(port) && !port.empty() && std::ranges::none_of(port, isControl))
      ports.push_back(port);
  return ports;
}

}  // namespace kiv
