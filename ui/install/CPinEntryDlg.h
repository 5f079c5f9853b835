#pragma once
#include "ui/install/CInstallDialog.h"

namespace kiv {

/// The name by which printers know this computer, and the PIN that they ask for. The caller brings both and stores
/// them. Panels show the letters of a few languages; in the others the name is a number.
class CPinEntryDlg : public CInstallDialog {
public:
  explicit CPinEntryDlg(dialog::Callback* callback);

private:
  void prepare() override;
  void prepareTexts();
  void fill();

  void OnContinue() override;
  /// Hands back what the caller has brought, if printers may have been told something else meanwhile.
  void OnCancel() override;
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }
  void OnNameChange();
  void OnUsePin();
  /// The caller's answer. Printers that are off take their time: the window lives on, and nobody can use it meanwhile.
  int apply(dialog::PinScreenRecord& record);
  void askAgain(int field, UINT text);
  CString textIn(int field) const;

  const bool isLanguageShown_;
  const int codePage_;  // 0 for numbers
  dialog::PinScreenRecord stored_{};
  bool isStored_ = false;
  bool hasTold_ = false;  // the caller, about a new name

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
