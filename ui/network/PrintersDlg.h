#pragma once
// vr__cu, the windows in which people set up the printers on the network. VR__cfg finds the printers and does what is
// asked for here; GuiInterface.h has what both have agreed on. It has one thread, which is deaf while it searches or
// waits for a printer:
//
//   Exports         what the program calls
//     PrintersDlg   the one window: the printers, and what can be done with them
//       AddressDlg, NetworksDlg   what it asks for

#include <afxcmn.h>

#include <span>
#include <vector>

#include "ui/network/GuiInterface.h"
#include "ui/network/resource.h"
#include "ui/util/dialogs/PaintedWindow.h"

namespace kiv {

/// What it asks the program for may end the window before the program answers. The object stays.
class PrintersDlg : public PaintedWindow<CDialog> {
public:
  PrintersDlg(bool isInstalling, GuiMessageHandler* handler)
      : isInstalling_(isInstalling), handler_(handler) {}

  void open();
  /// It says so before this returns: then nothing is painted for a while.
  void showBusy(bool isBusy);
  /// The records stay the program's, and are gone after its next search.
  void show(std::span<const GuiPrinterRecord> printers, std::span<const GuiSubnet> subnets);

  DECLARE_MESSAGE_MAP()

private:
  BOOL OnInitDialog() override;
  void OnOK() override {}  // nobody installs by accident
  void OnCancel() override { ask(kGuiClose); }
  void OnInstall();
  void OnSearch() { ask(kGuiRefresh); }
  BOOL OnHelpInfo(HELPINFO*);
  void OnAddress();
  void OnNetworks();
  void OnChosen(NMHDR* report, LRESULT* result);

  LONG ask(GuiMessage message, void* item = nullptr, LONG count = 0) {
    return handler_(message, item, count);
  }
  void addButton(int control, UINT text);
  void addRow(const GuiPrinterRecord& printer);
  void choose(DWORD handle);
  const GuiPrinterRecord* chosen() const;
  void enableButtons();
  void say(UINT text);

  const bool isInstalling_;
  GuiMessageHandler* const handler_;
  std::vector<GuiPrinterRecord> printers_;
  std::vector<GuiSubnet> subnets_;
  CListCtrl list_;
  bool isBusy_ = false;
  UINT work_ = IDS_SEARCHING;  // what it is busy with
};

}  // namespace kiv
