// What an installer calls, all on one thread.

#include <cstring>

#include "framework/base/Exception.h"
#include "ui/install/CConnectPrinterDlg.h"
#include "ui/install/CCustomInstallDlg.h"
#include "ui/install/CInterface.h"
#include "ui/install/CNetSetupDlg.h"
#include "ui/install/CPeerSetup.h"
#include "ui/install/CPinEntryDlg.h"
#include "ui/install/CSystemCheckDlg.h"
#include "ui/install/CWaitDlg.h"
#include "ui/install/ChoiceDialogs.h"
#include "ui/install/ListDialogs.h"
#include "ui/install/QuestionDialogs.h"
#include "ui/util/services/QnlMessageBox.h"

BOOL APIENTRY DllMain(HINSTANCE, DWORD reason, LPVOID) {
  return AfxDllMain(reason);
}

namespace kiv {
namespace {

// MFC needs one application object in the module, and its constructor registers it there; nothing
// here refers to it by name.
CWinApp application;

// Gives each dialog class a function of the same type, so that they fit one table. The dialog
// lives on the stack until DoModal() returns, and -1, MFC's sign that the window could not be
// made, reaches the caller as the answer.
template <class Dialog>
int show(dialog::Callback* callback) {
  return static_cast<int>(Dialog(callback).DoModal());
}

// Together with kMessages this covers the kinds 1 to 32, each in one table alone.
constexpr struct {
  int kind;
  int (*show)(dialog::Callback* callback);
} kDialogs[] = {
    {dialog::kOkCancel, show<COkCancelDlg>},
    {dialog::kWhatToInstall, show<CRadioChoiceDlg>},
    {dialog::kConnectPrinter, show<CConnectPrinterDlg>},
    {dialog::kNetSetup, show<CNetSetupDlg>},
    {dialog::kPeerSetup, show<CPeerSetup>},
    {dialog::kChoice, show<CChoiceDlg>},
    {dialog::kYesNo, show<CYesNoDlg>},
    {dialog::kStringList, show<CStringListDlg>},
    {dialog::kCheckList, show<CCheckListDlg>},
    {dialog::kPlainChoice, show<CPlainChoiceDlg>},
    {dialog::kOptionChoice, show<COptionChoiceDlg>},
    {dialog::kCustomInstall, show<CCustomInstallDlg>},
    {dialog::kPinEntry, show<CPinEntryDlg>},
    {dialog::kSystemCheck, show<CSystemCheckDlg>},
    {dialog::kWait, show<CWaitDlg>},
    {dialog::kNotice, show<CNoticeDlg>},
    {dialog::kPrinterSharing, show<CPrinterSharingDlg>},
    {dialog::kPeerSupport, show<CPeerSupportDlg>},
};

constexpr struct {
  int kind;
  UINT text, caption;
  UINT type = MB_OK;
  // IDOK is 1, so a box with nothing but OK answers 0 when it is pressed. Kind 25 answers 1 for
  // IDYES and 0 for IDNO.
  int yes = 0;  // the button that answers 1
  UINT secondText = 0;
} kMessages[] = {
    {2, IDS_INSTALLED, IDS_SETUP},
    {3, IDS_NOT_INSTALLED, IDS_SETUP},
    {15, IDS_REMOVED, IDS_REMOVAL},
    {18, IDS_RESTART_AFTER_REMOVAL, IDS_REMOVAL},
    {19, IDS_RESTART, IDS_RESTART_CAPTION, MB_OKCANCEL, IDOK, IDS_RESTART_NOW},
    {21, IDS_NO_SUCH_COMPUTER, IDS_SETUP},
    {22, IDS_NO_SUCH_PRINTER, IDS_SETUP},
    {23, IDS_NO_NETWORK, IDS_SETUP},
    {24, IDS_OTHER_MODEL, IDS_SETUP},
    {25, IDS_QUIT, IDS_QUIT_CAPTION, MB_YESNO, IDYES},
    {26, IDS_NOTHING_CHOSEN, IDS_NOTHING_CHOSEN_CAPTION},
    {27, IDS_INVALID_NAME, IDS_PIN_CAPTION},
    {28, IDS_INVALID_PIN, IDS_PIN_CAPTION},
    {29, IDS_NOT_APPLIED, IDS_PIN_CAPTION},
};

// A dialog's result goes back as it is, a message's only as 1 or 0. A kind in neither table, such
// as 33, shows nothing and answers 0.
int display(int kind, dialog::Callback* callback) {
  for (const auto& dialog : kDialogs)
    if (dialog.kind == kind) return dialog.show(callback);
  for (const auto& message : kMessages) {
    if (message.kind != kind) continue;
    CString text = getText(message.text);
    if (message.secondText) text += "\n\n" + getText(message.secondText);
    return QnlMessageBox(nullptr, text, getText(message.caption), message.type) == message.yes;
  }
  return 0;
}

/// Every export runs in this module's own state, and lets nothing out: then the answer is 0.
template <class Work>
auto run(Work work) {
  // Zeroed before the work starts: when an exception cuts it short, the assignment never happens
  // and this 0, or null for a window, is what remains.
  decltype(work()) answer{};
  guard([&] {
    // Lasts until the block ends, also by an exception. MFC would otherwise look for dialogs and
    // texts by the state of the calling program.
    AFX_MANAGE_STATE(AfxGetStaticModuleState());
    answer = work();
  });
  return answer;
}

}  // namespace

extern "C" {

__declspec(dllexport) int Initialize() {
  return run([]() -> int {
    // A second call keeps the object and initializes it again. When initialize() answers 0, the
    // object still stays until Terminate().
    if (!installation) installation = std::make_unique<CInterface>();
    return installation->initialize();
  });
}

__declspec(dllexport) void Terminate() {
  run([] {
    if (installation) installation->spy.OutputData("INS Terminate()");
    installation.reset();
    return 0;
  });
}

__declspec(dllexport) int DisplayDialog(int kind, dialog::Callback* callback) {
  return run([&] {
    if (!installation || !callback) return 0;
    installation->spy.OutputData("INS DisplayDialog");
    return display(kind, callback);
  });
}

__declspec(dllexport) HWND Progress(int action, int type) {
  return run([&]() -> HWND {
    const bool isKnown = type == dialog::kInstallProgress || type == dialog::kUninstallProgress;
    // The type counts for kShow alone: kUpdate or kClose passes with any type, while kShow with
    // type 5 gets null.
    if (!installation || (action == dialog::kShow && !isKnown)) return nullptr;
    return installation->runProgress(action, type);
  });
}

/// The buffer has room for the text and its zero.
__declspec(dllexport) BOOL GetString(UINT id, char* buffer) {
  *buffer = '\0';
  // The buffer is emptied before, so an unknown id or an exception leaves an empty text beside
  // FALSE.
  return run([&]() -> BOOL {
    CString text;
    if (!text.LoadString(id)) return FALSE;
    strcpy(buffer, text);
    return TRUE;
  });
}

}  // extern "C"

}  // namespace kiv
