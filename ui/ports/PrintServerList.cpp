/*
 * Writes known print servers to a file as records of properties and makes them known again from
 * such a file. Export enumerates the printers at each address, and a callback gathers their
 * records in a shared string. Import looks each record's server up, announces it if it is unknown,
 * and then stores the port name and the keep-jobs setting. The callbacks pass results through
 * variables of this file, so two exports or two imports must not run at once. Import also needs an
 * open XcvHandle, because port names are checked with the monitor.
 */
#include "ui/ports/PrintServerList.h"

#include <algorithm>
#include <atomic>

#include "framework/base/Guarded.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "ui/ports/PortMonitor.h"
#include "ui/ports/RecordReader.h"
#include "ui/ports/SharedClient.h"
#include "ui/ports/UtilRuZi.h"

namespace kiv {
namespace {

// The system's callbacks bring nothing of their caller along.
Guarded<std::string> exported;
// Set by the import callback for each match, so with several matches the last one counts.
std::atomic<DWORD> lastFound;

/// Whether something is missing, which the log then says.
bool isMissing(bool missing, const char* line) {
  if (missing) log(category::kPortMonitorUI, kLogDetail, line);
  return missing;
}

int ExportEnumPrinterCallBack(LONG, DWORD printer) {
  TraceScope trace(category::kPortMonitorUI, "UtilRuZi::ExportEnumPrinterCallBack");
  // Uses the client that exportTo() is holding; without one there is nothing to read from.
  auto client = SharedClient::find();
  if (!client) return 0;
  std::string address, portType, portName;
  BYTE hardware[6] = {};
  LONG length = 0, keepsJobs = 0;
  UtilRuZi::readText(*client, printer, property::kAddress, address);
  // A printer without address, port type or hardware address is left out of the file, as import
  // needs the first two to find it. The keep-jobs setting merely falls back to 0, and a missing
  // port name is written empty.
  if (isMissing(address.empty(), " IPAddress/Hostname is empty ")) return 0;
  UtilRuZi::readText(*client, printer, property::kPortType, portType);
  if (isMissing(portType.empty(), " PortType is empty ")) return 0;
  int code =
      client->getByteArrayPrinter(printer, property::kMacAddress, hardware, LONG{sizeof hardware}, &length);
  if (isMissing(code != ERROR_SUCCESS, " Error in getByteArrayPrinter() while retrieving KEY_MACADDRESS "))
    return 0;
  code = client->getLongPrinter(printer, property::kTrueEndOfJob, &keepsJobs);
  if (isMissing(code != ERROR_SUCCESS, " Error in getLongPrinter() while retrieving KEY_TEOJ. "))
    keepsJobs = 0;
  UtilRuZi::readText(*client, printer, property::kPortname, portName);

  std::string record;
  setStringProperty(record, property::kAddress, address);
  setByteArrayProperty(record, property::kMacAddress, hardware, sizeof hardware);
  setStringProperty(record, property::kPortType, portType);
  setStringProperty(record, property::kPortname, portName);
  setLongProperty(record, property::kTrueEndOfJob, static_cast<DWORD>(keepsJobs));
  // Appends, because one address can match several printers, such as the ports of one server. Each
  // record ends with a line break.
  exported.change([&](std::string& text) { text += record + "\r\n"; });
  return 0;
}

int ImportEnumPrinterCallBack(LONG, DWORD printer) {
  lastFound = printer;
  return 0;
}

/// 0 when there is none.
DWORD findPrinter(KivClient& client, const std::string& filter) {
  // Cleared first, so that an enumeration without a match leaves 0 and not the printer of an
  // earlier search.
  lastFound = 0;
  client.enumPrinters(kPrintServers, filter.c_str(), &ImportEnumPrinterCallBack);
  return lastFound;
}

/// Makes "Office_1" of it when there is an Office, and so on. Without the spooler nobody knows which names are taken.
int makeUniquePortName(std::string& name) {
  // The suffix is put on this original each time, giving Office_1 and then Office_2 instead of
  // Office_1_2.
  const std::string wanted = name;
  for (int number = 1;; ++number) {
    // Only a duplicate name goes round again. Success ends the loop with a free name, and another
    // code ends it as a failure.
    if (int code = PortMonitor::doValidatePortName(name); code != ERROR_DUP_NAME) return code;
    const std::string end = "_" + std::to_string(number);
    // The suffix must fit within the limit, so the name gives way: for _12 at most kMostCharacters
    // less 3 of its characters remain.
    name = wanted.substr(0, kMostCharacters - end.size()) + end;
  }
}

int apply(KivClient& client, DWORD printer, const std::string& record) {
  std::string name;
  getStringProperty(record, property::kPortname, name);
  name.resize(std::min<size_t>(name.size(), kMostCharacters));
  // An empty name means a server without a port and is not checked. A failed check returns before
  // either setting is written.
  if (!name.empty())
    if (int code = makeUniquePortName(name)) return code;
  DWORD keepsJobs = 0;
  getLongProperty(record, property::kTrueEndOfJob, keepsJobs);
  client.setStringPrinter(printer, property::kPortname, name.c_str(), LONG{0});
  client.setLongPrinter(printer, property::kTrueEndOfJob, static_cast<LONG>(keepsJobs));
  return ERROR_SUCCESS;
}

/// Makes the printer known, whether it answers or not.
void announce(KivClient& client, const std::string& record, const std::string& place) {
  BYTE hardware[6] = {};
  DWORD length = 0;
  getByteArrayProperty(record, property::kMacAddress, hardware, sizeof hardware, length);
  std::string question;
  // The place is address and port type joined by a colon, as importRecord() builds it.
  setWriteableStringProperty(question, property::kUnverifiedAddress, place);
  setByteArrayProperty(question, property::kMacAddress, hardware, sizeof hardware);
  setWriteableStringProperty(question, property::kDiscoveryMethod, "unverifiedDiscoverer");
  client.discovery(kPrintServers, question.c_str());
}

int importRecord(KivClient& client, const std::string& record) {
  std::string address, portType;
  int code = getStringProperty(record, property::kAddress, address);
  if (isMissing(code != ERROR_SUCCESS, " Error in getStringPrinter() while retrieving KEY_ADDRESS. "))
    return ERROR_SUCCESS;
  code = getStringProperty(record, property::kPortType, portType);
  if (isMissing(code != ERROR_SUCCESS, " Error in getStringPrinter() while retrieving KEYIP1_PORTTYPE. "))
    return ERROR_SUCCESS;
  // Other characters would be read as more addresses.
  bool isValid = UtilRuZi::IsValidInput(address) && UtilRuZi::IsValidInput(portType);
  // A record that cannot be used is logged and skipped with success, so the rest of the file is
  // still imported.
  if (isMissing(!isValid, " The record names no print server ")) return ERROR_SUCCESS;

  std::string filter;
  setWriteableStringProperty(filter, property::kAddress, address);
  setWriteableStringProperty(filter, property::kPortType, portType);
  std::string portName;
  DWORD printer = findPrinter(client, filter);
  if (printer == 0) {
    announce(client, record, address + ":" + portType);
    // Announcing gives no handle back, so the same filter is searched again; if it still finds
    // nothing, the record is passed over.
    printer = findPrinter(client, filter);
  } else if (UtilRuZi::hasPort(client, printer, portName)) {
    log(category::kPortMonitorUI, kLogDetail,
        [&] { return StringBuilder(" ") << portName << " port is associated with " << address; });
    return ERROR_SUCCESS;
  }
  // ERROR_SUCCESS is a long, and the braces make both branches int.
  return printer == 0 ? int{ERROR_SUCCESS} : apply(client, printer, record);
}

}  // namespace

void PrintServerList::exportTo(CFile& file, const std::vector<std::string>& addresses) {
  auto client = SharedClient::acquire();
  for (const std::string& address : addresses) {
    std::string filter;
    setStringProperty(filter, property::kAddress, address);
    // Emptied for each address; otherwise the records of earlier addresses would be written again.
    exported.set("");
    client->enumPrinters(kPrintServers, filter.c_str(), &ExportEnumPrinterCallBack);
    const std::string records = exported.get();
    file.Write(records.data(), static_cast<UINT>(records.size()));
  }
  // The file is closed here, so the caller cannot write to it afterwards.
  file.Close();
}

int PrintServerList::importFrom(CFile& file) {
  auto client = SharedClient::acquire();
  auto read = [&](char* block, size_t size) { return file.Read(block, static_cast<UINT>(size)); };
  RecordReader reader;
  // Stops at the first code that is not 0; servers imported before it keep their new settings.
  for (std::string record; reader.next(record, read);)
    if (int code = importRecord(*client, record)) return code;
  return ERROR_SUCCESS;
}

}  // namespace kiv
