/*
 * Collects a name and an optional PIN, passes them to the caller, and stays open until they are
 * accepted or the user cancels. fill() preloads what the caller has stored, OnContinue() checks
 * the input, and apply() sends a record from a second thread while this one serves the disabled
 * window. hasTold_ notes that a new name went out, so that OnCancel() can send the stored record
 * again. Whether the name is made of letters or digits is settled once, in the constructor.
 */
#include "ui/install/CPinEntryDlg.h"

#include <winnls.h>

#include <cstring>
#include <string_view>

#include "driver/settings/LocaleLanguage.h"
#include "framework/threads/Thread.h"
#include "ui/util/registry/CRegistry.h"
#include "ui/util/services/serveWindows.h"

namespace kiv {
namespace {

constexpr int kMostCharacters = 14, kPinDigits = 4;
constexpr int kLeastDigits = 5;  // of a number in place of a name
constexpr char kNoPin[] = "0000";

// Four digits, but not 0000, which stands for no PIN in the record. So 12, 1a2b and 0000 all fail.
bool isPin(std::string_view text) {
  return text.size() == kPinDigits && text.find_first_not_of("0123456789") == text.npos && text != kNoPin;
}

bool canPanelsShowLanguage() {
  const UINT codePage = GetACP();
  return getText(IDS_LANGUAGE).CompareNoCase(getUserLocale().language) == 0 && codePage >= 1250 &&
         codePage <= 1253;
}

template <size_t kSize>
void copy(char (&field)[kSize], const CString& text) {
  // strncpy() leaves the last byte alone, so the field must be zeroed beforehand to end in a null,
  // as OnContinue() does with its record.
  strncpy(field, text, kSize - 1);
}

template <size_t kSize>
CString textOf(const char (&field)[kSize], int most) {
  // The field may be full to its last byte, without a null; strnlen() keeps the read inside it.
  return CString(field, static_cast<int>(strnlen(field, kSize))).Trim().Left(most);
}

}  // namespace

BEGIN_MESSAGE_MAP(CPinEntryDlg, CInstallDialog)
  ON_BN_CLICKED(IDC_PIN_CONTINUE, &CPinEntryDlg::OnContinue)
  ON_BN_CLICKED(IDC_PIN_CANCEL, &CPinEntryDlg::OnCancel)
  ON_BN_CLICKED(IDC_PIN_HELP, &CPinEntryDlg::OnHelp)
  ON_WM_HELPINFO()
  ON_BN_CLICKED(IDC_USE_PIN, &CPinEntryDlg::OnUsePin)
  ON_EN_CHANGE(IDC_NAME, &CPinEntryDlg::OnNameChange)
END_MESSAGE_MAP()

CPinEntryDlg::CPinEntryDlg(dialog::Callback* callback)
    : CInstallDialog(IDD_PIN, callback),
      isLanguageShown_(canPanelsShowLanguage()),
      codePage_(isLanguageShown_ ? static_cast<int>(GetACP()) : 0) {}

// ---- start --------------------------------------------------------------------------------------------------

void CPinEntryDlg::prepare() {
  CInstallDialog::prepare();
  prepareTexts();
  GetDlgItem(IDC_NAME)->ModifyStyle(0, ES_UPPERCASE | (isLanguageShown_ ? 0 : ES_NUMBER));
  SendDlgItemMessage(IDC_NAME, EM_SETLIMITTEXT, kMostCharacters);
  SendDlgItemMessage(IDC_PIN, EM_SETLIMITTEXT, kPinDigits);
  fill();
  // Must follow fill(), which may have checked the box: an unchecked one disables and empties the
  // PIN field.
  OnUsePin();
}

void CPinEntryDlg::prepareTexts() {
  SetWindowText(getText(IDS_PIN_CAPTION));
  setTitle(IDS_PIN_TITLE, isLanguageShown_ ? IDS_PIN_SUBTITLE : IDS_PIN_DIGITS_SUBTITLE);
  addButton(IDC_PIN_CONTINUE, IDS_PIN_CONTINUE).EnableWindow(FALSE);
  addButton(IDC_PIN_CANCEL, IDS_PIN_CANCEL);
  addButton(IDC_PIN_HELP, IDS_PIN_HELP);
  if (isLanguageShown_) hide({IDC_DIGITS_ALONE});
  setLabel(IDC_NAME_LABEL, IDS_NAME_LABEL);
  setText(IDC_USE_PIN, IDS_USE_PIN);
  setText(IDC_PIN_LABEL, IDS_PIN_LABEL);
}

void CPinEntryDlg::fill() {
  dialog::PinScreenRecord* record = &stored_;
  isStored_ = ask(dialog::kFillPin, &record) == dialog::kAccepted;
  if (!isStored_) return;
  // A name from another code page is not shown, nor a number (code page 0) where letters are in
  // use. The PIN is plain digits and is taken over regardless.
  if (stored_.codePage == codePage_) SetDlgItemText(IDC_NAME, textOf(stored_.pcName, kMostCharacters));
  const CString pin = textOf(stored_.pin, kPinDigits);
  if (pin.GetLength() != kPinDigits || pin == kNoPin) return;
  CheckDlgButton(IDC_USE_PIN, BST_CHECKED);
  SetDlgItemText(IDC_PIN, pin);
}

// ---- what the user does -------------------------------------------------------------------------------------

CString CPinEntryDlg::textIn(int field) const {
  CString text;
  GetDlgItemText(field, text);
  return text;
}

void CPinEntryDlg::OnNameChange() {
  const int length = textIn(IDC_NAME).GetLength();
  // Where only digits count, 1234 is too short and 12345 will do. With letters a single blank is
  // enough here, so OnContinue() trims and looks again.
  enable(IDC_PIN_CONTINUE, length >= (isLanguageShown_ ? 1 : kLeastDigits));
}

void CPinEntryDlg::OnUsePin() {
  const bool isUsed = isChecked(IDC_USE_PIN);
  enable(IDC_PIN, isUsed);
  enable(IDC_PIN_LABEL, isUsed);
  if (!isUsed) SetDlgItemText(IDC_PIN, "");
}

void CPinEntryDlg::OnContinue() {
  const CString name = textIn(IDC_NAME).Trim(), pin = textIn(IDC_PIN);
  if (name.IsEmpty()) return askAgain(IDC_NAME, IDS_INVALID_NAME);
  if (!pin.IsEmpty() && !isPin(pin.GetString())) return askAgain(IDC_PIN, IDS_INVALID_PIN);

  dialog::PinScreenRecord entered{};
  copy(entered.pcName, name);
  copy(entered.pin, pin.IsEmpty() ? CString(kNoPin) : pin);
  entered.codePage = codePage_;
  // Set before the call, because even an attempt that is refused has told the caller the new name.
  hasTold_ = true;
  const int answer = apply(entered);
  if (hasEnded()) return;
  if (answer == dialog::kAccepted) return end(1);
  if (answer == dialog::kNotApplied)
    say(IDS_NOT_APPLIED, IDS_PIN_CAPTION);
  else
    askAgain(IDC_NAME, IDS_INVALID_NAME);
}

int CPinEntryDlg::apply(dialog::PinScreenRecord& record) {
  constexpr DWORD kEachLook = 60'000;
  const CWaitCursor wait;
  const HWND focus = ::GetFocus();
  ::SetFocus(nullptr);  // it would go on getting keys
  EnableWindow(FALSE);
  int answer = dialog::kNotApplied;
  // The thread writes to answer and reads record by reference, so this method must not return
  // before the thread has ended.
  Thread caller([&](ThreadRun&) -> DWORD {
    dialog::PinScreenRecord* item = &record;
    answer = ask(dialog::kApplyPin, &item);
    return ERROR_SUCCESS;
  });
  caller.start();
  HANDLE end = nullptr;
  caller.getHandle(end);
  while (serveWindows(kEachLook, end) && !caller.join(0)) {
  }
  caller.join(INFINITE);  // also when the program is to end
  // Comes before the focus is given back, since a disabled window cannot take it.
  EnableWindow();
  ::SetFocus(focus);
  return answer;
}

void CPinEntryDlg::askAgain(int field, UINT text) {
  say(text, IDS_PIN_CAPTION);
  if (hasEnded()) return;
  GetDlgItem(field)->SetFocus();
  SendDlgItemMessage(field, EM_SETSEL, 0, -1);
}

void CPinEntryDlg::OnCancel() {
  // A disabled window means that apply() is still running further up the stack; ending now would
  // pull the dialog away from under it.
  if (!IsWindowEnabled()) return;
  // Clearing the flag at once limits the handing back to one time. Its answer is ignored, as the
  // user is leaving anyway.
  if (std::exchange(hasTold_, false) && isStored_) {
    ShowWindow(SW_HIDE);
    apply(stored_);
  }
  end(dialog::kCancelled);
}

void CPinEntryDlg::OnHelp() {
  constexpr DWORD kTopic = 1501;
  if (CRegistry::GetOSVer() < CRegistry::kWin2000) return showHelp(getOwnFolder(), kTopic);
  char system[MAX_PATH] = "";
  GetSystemDirectoryA(system, sizeof system);
  showHelp(CString(system) + "\\" + installation->product.getText("IDO_TSA_EXECUTABLENAME_WIN2000_PATH"),
           kTopic);
}

}  // namespace kiv
