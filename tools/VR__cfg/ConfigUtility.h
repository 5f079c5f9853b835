#pragma once
// VR__cfg sets up the printers on the network. The windows are those of ui/network/; this program finds the
// printers for it and does what it asks for. People start it, and the install helper, which waits for its end.
//
//   /install   only printers of the product's own model are shown
//   /n FILE    the ports that have appeared meanwhile are written there: [PORTS] Port0=..., Port1=...
//
//   starting ----> interactive ----> writing the ports
//      |               |  ^
//      v               v  |          any call of the GUI may bring one of its messages, also in the middle
//      +-------> onGuiMessage        of another: nothing that they change is held across such a call
//
// It has one thread.

#include "tools/VR__cfg/ConfigUtilityGui.h"
#include "tools/VR__cfg/PrinterList.h"
#include "tools/common/CommandLine.h"

namespace kiv {

/// One at a time, after the program's Localize.
class ConfigUtility {
public:
  explicit ConfigUtility(const CommandLine& commandLine);
  ~ConfigUtility();
  ConfigUtility(const ConfigUtility&) = delete;
  ConfigUtility& operator=(const ConfigUtility&) = delete;

  /// Until the GUI closes; answers the exit code.
  int run();

private:
  int readDiscoveryDefaults();
  void serveMessages();
  void writeNewPorts();

  static LONG CALLBACK onGuiMessage(LONG iParam1, void* lpParam, LONG iParam2);
  LONG answer(LONG iParam1, void* lpParam, LONG iParam2);
  GuiAddressAnswer setAddress(GuiPrinterRecord record);
  void refresh();
  void setRemoteSubnets(const GuiSubnet* subnets, LONG count);
  void installToPort(const std::string& shownName);
  void close();

  const bool isInstalling_;
  const std::string portsFile_;
  KivClient client_{GetModuleHandleA(nullptr), "", false};
  PrinterList printers_{client_, isInstalling_};
  ConfigUtilityGui gui_;
  std::string transport_;
  std::string discoveryDefaults_;
  int exitCode_ = ERROR_SUCCESS;
  bool isClosed_ = false;
};

}  // namespace kiv
