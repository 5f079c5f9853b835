#pragma once
// vrkatsa, the status centre; StatusCentre.h says how its host drives it.
//
//   vrkatsa/       the exports
//   centre/        the one object that has all windows, its settings, the way to the host, the topics, and the end
//   pages/         the main window
//   dialogs/       small windows that the topics and the pages open
//   maintenance/   wizards that lead through the care of the printer
//   wizard/        what remains to be done after an installation
//   resources/     texts, dialogs and pictures, in libraries of their own
//
// How it ends. The centre lives as long as one of its windows does. When the last one reports its end, the host is
// told, and from then on nobody finds the centre any more; a new one may begin at once. Handlers of closed windows may
// still be under way, so the objects go when the outermost call into the library has returned:
//
//   a handler --> close() --> ShutDown --> CBNotifyTSAClosed --> end(): windows close, objects wait
//   <------------------------------------------------------------ the handler returns
//   <-- the export or the message returns: windows' objects, the centre, the resource library
//
// After every modal run, and after all that serves messages meanwhile, hasEnded() is the first question.

#include <memory>

#include "ui/status/centre/CentreSettings.h"
#include "ui/status/centre/CentreWindow.h"
#include "ui/status/centre/PrinterRecords.h"
#include "ui/status/centre/StatusLibrary.h"

namespace kiv {

class MainWindow;

/// The one central object. It has no window itself; the main window is one of those that it owns.
class CTSATabDlg : public CentreSettings, public PrinterRecords {
public:
  /// A new one, which owns itself until it ends.
  static CTSATabDlg& begin();
  /// The newest that has not ended; null when there is none.
  static CTSATabDlg* current();

  // ---- what the host wants ----------------------------------------------------------------------------------

  /// Opens what the topic names. 1 when a window stays open; some topics answer something else (Topics.cpp).
  int Init(const char* printer, int topic, const STATUSINFO* status, const PORTINFO* port,
           TSACallback* callback);
  /// The same in a centre that has other windows, but no main window.
  int InitAgain(int topic, const STATUSINFO* status);
  /// A new status, which shows at once. With a main window the topic is shown there. May correct ids in the record.
  void OnUpdate(int topic, STATUSINFO* status);
  static constexpr int kOnlyStatus = 900;  // in place of a topic
  /// The offset of the chosen name, -1 when none was chosen.
  int ChoosePrinter(const char* printers);

  // ---- the printer ------------------------------------------------------------------------------------------

  const CString& printer() const { return printer_; }
  const char* serialNumber() const { return port.SerialNumber; }
  /// The printer and its port, as wizards have it for their title.
  CString title() const;

  /// Asks the host, and logs it. 0 without one, and when the centre has ended.
  int DoCallback(int code, void* data = nullptr, int first = 0, int second = 0);
  /// Before something is printed: asks how the printer is and says so when it cannot. FALSE also when the centre has
  /// ended.
  BOOL CheckPrinterReady();
  /// The same for what is known already.
  bool CheckPrinterState();

  /// Takes from the record what the wizard for cartridges has to do.
  void CartChangePathDetermination();
  bool m_bPromptNewCart1 = false, m_bPromptNewCart2 = false;              // has been put in
  bool m_bPromptAlignmentCart1 = false, m_bPromptAlignmentCart2 = false;  // is to be aligned
  bool m_bPromptInstallAlignment = false;                                 // one of them

  // ---- the installation -------------------------------------------------------------------------------------

  bool asksAtInstallation = true;         // unless the maker of the computer wants no questions
  bool isSecondInstallationStep = false;  // the wizard goes on after another installer

  // ---- windows ----------------------------------------------------------------------------------------------

  /// Opens a window beside the others; false when it cannot be made, or when there is one of its kind, which comes up.
  bool open(std::unique_ptr<CentreWindow> window);
  /// Waits until it has closed. False when the centre has ended meanwhile.
  bool run(std::unique_ptr<CentreWindow> window, INT_PTR* result = nullptr);
  bool isOpen(int kind) const;
  /// Others of the centre may have covered it. False when it is not open.
  bool bringUp(int kind) const;
  bool isAnyOpenBut(std::initializer_list<int> kinds) const;
  // Null when there is none.

  CentreWindow* find(int kind) const { return isOpen(kind) ? windows_[kind].get() : nullptr; }
  MainWindow* mainWindow() const;

  /// A window has closed: ends the centre when nothing else is open. A caller's last act, or followed by hasEnded().
  void ShutDown(int kind);
  /// Closes all windows without a word to the host.
  void end();
  bool hasEnded() const { return hasEnded_; }

private:
  /// In its place; null when there is another one, or when the centre has ended.
  CentreWindow* keep(std::unique_ptr<CentreWindow> window);
  void discardClosed();

  StatusLibrary library_;  // all windows are made of it
  TSACallback* callback_ = nullptr;
  CString printer_;
  std::unique_ptr<CentreWindow> windows_[kKinds];
  bool hasEnded_ = false;
  std::shared_ptr<CTSATabDlg> self_;
};

}  // namespace kiv
