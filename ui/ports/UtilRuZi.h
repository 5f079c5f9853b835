#pragma once
#include <winuser.h>

#include <optional>
#include <string>
#include <vector>

#include "client/loader/KivClient.h"

namespace kiv {

/// The transport of print servers, and its part of the settings that all products share.
inline constexpr char kPrintServers[] = "IPv4";
inline constexpr char kPortSettings[] = "Ip1\\Settings\\";

/// Port names, addresses and host names have at most so many characters.
inline constexpr int kMostCharacters = 79;

// What the dialogs with lists of devices tell each other and themselves.

constexpr UINT kAddressFound = WM_USER + 450;  // wParam: for takeAddress
constexpr UINT kRefreshAddresses = WM_USER + 451;
constexpr UINT kClearAddresses = WM_USER + 452;
constexpr UINT kListKeyPressed = WM_USER + 459;

/// What the port dialogs share.
class UtilRuZi {
public:
  /// Whether it can be a port's name, or an address: letters, digits and inside also " ", "_", "-" and ".".
  static bool IsValidInput(const std::string& text);

  /// Has the addresses of all print servers that the system knows posted to the window: kAddressFound for each. Answers
  /// the system's code.
  static int listPrinters(HWND window);
  /// Messages carry a number in place of the address: other programs can send any message. Each address can be had
  /// once.
  static std::optional<std::string> takeAddress(WPARAM number);

  /// A text property of a printer; empty when it cannot be read. Answers the system's code.
  static int readText(KivClient& client, DWORD printer, const char* descriptor, std::string& text);
  /// Also when its port has a name that cannot be read.
  static bool hasPort(KivClient& client, DWORD printer, std::string& portName);

  struct BoundPrinter {
    std::string address, portName;
  };
  /// Has the system forget all printers at these addresses. Answers those that it still knows, mostly since they have a
  /// port. For one worker at a time.
  static std::vector<BoundPrinter> deletePrinters(const std::vector<std::string>& addresses);

  /// Shows a page in the browser. Where there is none, the person is told.
  static void browse(HWND owner, const std::string& page);
  /// The first page of the computer with that address or name. These come from the network: nothing in them can be
  /// another argument for the browser.
  static std::string getPageOf(const std::string& host);
  /// The help page is delivered by others, or not at all: then the button is disabled.
  static void offerHelp(HWND button);
  /// With the part that it shall show: "#addport_hlp".
  static void LaunchHelpWebPage(HWND owner, const std::string& anchor);

private:
  static int PrinterEnumCallback(LONG context, DWORD handle);
  static int DeleteEnumPrinterCallBack(LONG context, DWORD handle);
};

}  // namespace kiv
