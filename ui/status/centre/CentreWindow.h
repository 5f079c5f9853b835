#pragma once
// What the centre's windows are made of. Each runs modally, or stays open beside the others.
//
//   bool isOpen = centre.open(std::make_unique<CSuppliesContactDlg>(centre));
//   if (!centre.run(std::make_unique<CCalibrationPageDlg>(centre))) return;   // the centre has ended
//
// The centre owns the object. It outlives its window until nothing of the library is under way any more, so that a
// handler may close its own window, and even end the centre, and go on.

#include "ui/util/dialogs/CWizardSheet.h"

namespace kiv {

class CTSATabDlg;

/// The centre has one place for each. A window says with it that it is closed.
enum WindowKind : int {
  kNoWindow = 0,  // something is done that leaves no window
  kSupplies = 2,
  kCartridges = 3,
  kMainWindow = 4,
  kInstallWizard = 5,
  kTankVerification = 6,
  kAlignment = 7,
  kCleaning = 8,
  kTankInstallation = 9,
  kCalibration = 10,
  kPrintQuality = 11,
  kInkReorder = 12,
  kParticipationWizard = 14,
  kRegistration = 15,
  kRegistrationReminder = 16,
  kParticipationReminder = 17,
  kParticipationChoice = 18,
  kInstallNote,
  // These run modally, so nobody hears of their end.
  kPrinterAlert,
  kPrinterChooser,
  kPageDialog,     // opened by a page of the main window
  kInstallDialog,  // while programs are installed
  kKinds,
};

/// What the centre knows of a window.
class CentreWindow {
public:
  explicit CentreWindow(WindowKind kind) : kind(kind) {}
  virtual ~CentreWindow() = default;
  virtual CWnd& window() = 0;
  /// Beside the others. False when it cannot be made.
  virtual bool show() = 0;
  virtual INT_PTR run() = 0;
  virtual bool isModal() const = 0;
  /// The centre has new records.
  virtual void showRecords() {}
  /// It goes at once, whichever way it was opened, and reports nothing.
  virtual void end(int result) = 0;

  const WindowKind kind;
};

/// Shows the help on it. False when there is none: then its owner may have some.
bool explain(CentreWindow& window, const CTSATabDlg& centre);

/// How both dialogs and sheets end, and get their help.
template <class Base>
class ClosingWindow : public Base, public CentreWindow {
public:
  template <class... Values>
  ClosingWindow(WindowKind kind, CTSATabDlg& centre, Values... values)
      : Base(values...), CentreWindow(kind), centre(centre) {}

  CWnd& window() override { return *this; }
  INT_PTR run() override {
    isModal_ = true;
    return this->DoModal();
  }
  void end(int result) override {
    if (!this->m_hWnd) return;
    if (isModal_)
      this->EndDialog(result);
    else
      this->DestroyWindow();
  }

  bool isModal() const override { return isModal_; }
  /// F1 in a window that does not see to it by itself.
  LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    return message == WM_HELP && explain(*this, centre) ? TRUE : Base::DefWindowProc(message, wParam, lParam);
  }
  /// The window goes, and the centre hears of it unless somebody waits for the result. A handler's last act.
  void close(int result = IDCANCEL);

  CTSATabDlg& centre;

private:
  bool isModal_ = false;
};

/// Button 2, Escape and the close box close it; Enter alone does nothing.
class CentreDialog : public ClosingWindow<CDialog> {
public:
  CentreDialog(UINT id, WindowKind kind, CTSATabDlg& centre) : ClosingWindow(kind, centre, id) {}
  bool show() override;

protected:
  void OnOK() override {}
  void OnCancel() override { close(); }
};

/// A dialog that other libraries have, too: it only runs modally, and ends by itself.
template <class Dialog>
class ForeignDialog : public ClosingWindow<Dialog> {
public:
  explicit ForeignDialog(CTSATabDlg& centre) : ClosingWindow<Dialog>(kPageDialog, centre) {}
  bool show() override { return false; }
};

/// Leads through pages, which are members of the deriving class and close it.
class CentreSheet : public ClosingWindow<CWizardSheet> {
public:
  CentreSheet(WindowKind kind, CTSATabDlg& centre) : ClosingWindow(kind, centre) { NoTabs(); }
  bool show() override;
};

}  // namespace kiv
