/*
 * Lists and deletes print servers through the shared client, and checks names and opens pages for
 * the port dialogs. The client's enumeration calls back with little more than a handle, so the
 * target window and the results lie in globals that are made ready before it starts. When listing,
 * the callback stores an address under a number and posts that number; takeAddress turns it into
 * the address again. The callbacks only find the client, so somebody must hold it while an
 * enumeration runs.
 */
#include "ui/ports/UtilRuZi.h"

#include <algorithm>
#include <atomic>
#include <cctype>
#include <cstring>
#include <map>

#include <shellapi.h>

#include "framework/base/Guarded.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "ui/ports/Messages.h"
#include "ui/ports/SharedClient.h"

namespace kiv {
namespace {

std::atomic<HWND> listWindow;

struct Addresses {
  // An address stays here from its post until takeAddress removes it.
  std::map<WPARAM, std::string> posted;
  WPARAM lastNumber = 0;
  std::string last;  // servers with several ports report one after the other
};
Guarded<Addresses> addresses;

// What a search for printers to delete has left. The system's callbacks bring nothing of their caller along.
Guarded<std::vector<UtilRuZi::BoundPrinter>> boundPrinters;

/// Of the computer's code page.
bool isLetterOrDigit(char character) {
  // Only ASCII gets to isalnum, which must not be given a negative char.
  if (!(character & 0x80)) return std::isalnum(character) != 0;
  constexpr char16_t kTimes = 0xD7, kDividedBy = 0xF7;  // alone among Latin letters
  char16_t wide = toWideString(&character, 1)[0];
  // An accented e, 0xE9, passes; the times sign 0xD7 lies in the same range and does not.
  return wide >= 0xC0 && wide <= 0x17F && wide != kTimes && wide != kDividedBy;
}

std::string getHelpPage() {
  char directory[MAX_PATH] = "";
  GetSystemDirectoryA(directory, sizeof directory);
  return directory + ("\\" + Localize::getInstance().getLocalId()) + "ruzi.htm";
}

}  // namespace

bool UtilRuZi::IsValidInput(const std::string& text) {
  constexpr std::string_view kInside = " _-.";
  // So "Office 1" passes, while "-Office" and an empty text do not.
  if (text.empty() || kInside.find(text[0]) != kInside.npos) return false;
  return std::ranges::all_of(text,
                             [&](char c) { return isLetterOrDigit(c) || kInside.find(c) != kInside.npos; });
}

int UtilRuZi::listPrinters(HWND window) {
  TraceScope trace(category::kPortMonitorUI, "UtilRuZi::listPrinters");
  auto client = SharedClient::find();
  if (!client) return trace.result(ERROR_NOT_READY);
  listWindow = window;
  // Otherwise a new listing would drop its first address when the one before ended with the same.
  addresses.change([](Addresses& addresses) { addresses.last.clear(); });
  return trace.result(client->enumPrinters(kPrintServers, "", &PrinterEnumCallback));
}

int UtilRuZi::PrinterEnumCallback(LONG, DWORD handle) {
  TraceScope trace(category::kPortMonitorUI, "UtilRuZi::PrinterEnumCallback");
  auto client = SharedClient::find();
  if (!client) return 0;
  std::string address;
  int code = readText(*client, handle, property::kAddress, address);
  if (code != ERROR_SUCCESS) {
    log(category::kPortMonitorUI, kLogDetail,
        [&] { return StringBuilder(" Error in getStringPrinter rc = ") << code; });
    return 0;
  }

  WPARAM number = addresses.change([&](Addresses& addresses) -> WPARAM {
    if (address.empty() || addresses.last == address) return 0;
    addresses.last = address;
    // Counted up before use, so the first address gets 1 and 0 stays free.
    addresses.posted[++addresses.lastNumber] = address;
    return addresses.lastNumber;
  });
  // When the message cannot be posted, nobody will ask for the address, so it is taken out again.
  if (number && !PostMessageA(listWindow, kAddressFound, number, 0)) takeAddress(number);
  return 0;
}

std::optional<std::string> UtilRuZi::takeAddress(WPARAM number) {
  return addresses.change([&](Addresses& addresses) -> std::optional<std::string> {
    auto node = addresses.posted.extract(number);
    // A number that was never given, or was taken before, finds no node.
    if (!node) return {};
    return std::move(node.mapped());
  });
}

int UtilRuZi::readText(KivClient& client, DWORD printer, const char* descriptor, std::string& text) {
  // Room for 79 characters and the closing zero.
  char buffer[kMostCharacters + 1] = "";
  LONG length = 0;
  int code = client.getStringPrinter(printer, descriptor, buffer, LONG{sizeof buffer}, &length);
  text = code == ERROR_SUCCESS ? buffer : "";
  return code;
}

bool UtilRuZi::hasPort(KivClient& client, DWORD printer, std::string& portName) {
  int code = readText(client, printer, property::kPortname, portName);
  // Only ERROR_NOT_FOUND or an empty name means that there is no port. Any other failure counts as
  // a port, which keeps the delete callback from deleting that printer.
  return code == ERROR_SUCCESS ? !portName.empty() : code != ERROR_NOT_FOUND;
}

std::vector<UtilRuZi::BoundPrinter> UtilRuZi::deletePrinters(const std::vector<std::string>& addresses) {
  auto client = SharedClient::acquire();
  // The callback only adds to this list, so what an earlier call has left must go first.
  boundPrinters.set({});
  for (const std::string& address : addresses) {
    std::string filter;
    setStringProperty(filter, property::kAddress, address);
    client->enumPrinters(kPrintServers, filter.c_str(), &DeleteEnumPrinterCallBack);
  }
  return boundPrinters.get();
}

int UtilRuZi::DeleteEnumPrinterCallBack(LONG, DWORD handle) {
  TraceScope trace(category::kPortMonitorUI, "UtilRuZi::DeleteEnumPrinterCallBack");
  auto client = SharedClient::find();
  if (!client) return 0;
  BoundPrinter printer;
  if (!hasPort(*client, handle, printer.portName)) {
    int code = client->deletePrinter(handle);
    if (code == ERROR_SUCCESS) return 0;
    log(category::kPortMonitorUI, kLogDetail,
        [&] { return StringBuilder(" Error in deletePrinter rc = ") << code; });
  }
  // Reached when the printer has a port, and also when its deletion has failed; then portName is
  // empty.
  readText(*client, handle, property::kAddress, printer.address);
  boundPrinters.change([&](auto& printers) { printers.push_back(printer); });
  return 0;
}

void UtilRuZi::browse(HWND owner, const std::string& page) {
  constexpr UINT_PTR kLastFailure = 32;
  auto result = reinterpret_cast<UINT_PTR>(
      ShellExecuteA(owner, "open", "iexplore.exe", page.c_str(), nullptr, SW_SHOWNORMAL));
  // ShellExecute answers a value above 32 for success and an error code up to 32 otherwise.
  if (result <= kLastFailure) showFailure(owner, static_cast<int>(result));
}

std::string UtilRuZi::getPageOf(const std::string& host) {
  std::string page = "http://";
  for (char character : host) {
    bool isPlain = std::isalnum(static_cast<unsigned char>(character)) || strchr(".-_", character);
    char code[4];
    // The cast keeps a character above 0x7F at two digits, so that it fits into code with the
    // closing zero. A blank becomes %20, a colon %3A.
    std::snprintf(code, sizeof code, "%%%02X", static_cast<unsigned char>(character));
    page += isPlain ? std::string(1, character) : code;
  }
  return page;
}

void UtilRuZi::offerHelp(HWND button) {
  EnableWindow(button, GetFileAttributesA(getHelpPage().c_str()) != INVALID_FILE_ATTRIBUTES);
}

void UtilRuZi::LaunchHelpWebPage(HWND owner, const std::string& anchor) {
  TraceScope trace(category::kPortMonitorUI, "UtilRuZi::LaunchHelpWebPage");
  browse(owner, getHelpPage() + anchor);
}

}  // namespace kiv
