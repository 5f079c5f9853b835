#pragma once
#include "framework/libraries/BasicDll.h"
#include "tools/common/CommandLine.h"
#include "ui/install/InstallDialogs.h"

namespace kiv {

/// The installation's network screens, and what follows from the user's choices in them:
///
///   network --+--> the configuration utility        printer sharing --> peer support        name and PIN
///      ^      +--> shared printer                          ^                 |
///      +--- back ------+                                   +------ back -----+
///
/// Without a library of dialogs that works, a screen shows nothing and changes nothing. There is one of these at a
/// time: the dialogs' callbacks bring no context along, so the options are the process's.
class InstallGui {
public:
  explicit InstallGui(const CommandLine& commandLine);
  ~InstallGui();

  void startInstallScreens();
  void printerSharingScreen();
  void pinNumberScreen();

private:
  bool load();
  bool initialize();
  /// Shows a dialog, and logs how it has ended.
  int show(const char* screen, const char* name, dialog::Kind kind, dialog::Callback* callback);
  // Both answer whether the user wants to go back to the network screen.
  bool networkScreen();
  bool peerToPeerScreen();
  void runConfigurationUtility();

  BasicDll<> library_;
  bool isLoaded_ = false;
  dialog::DisplayDialog* displayDialog_ = nullptr;
};

}  // namespace kiv
