#pragma once
#include "ui/install/CInstallDialog.h"

namespace kiv {

// Steps of the installation with one question each.

/// The whole product, or one more printer. Where that is not offered, everything.
class CRadioChoiceDlg : public CInstallDialog {
public:
  explicit CRadioChoiceDlg(dialog::Callback*) : CInstallDialog(IDD_WHAT_TO_INSTALL) {}

private:
  void prepare() override;
  void OnContinue() override;
};

/// 1 for the first choice. Only Escape leaves it.
class CChoiceDlg : public CInstallDialog {
public:
  explicit CChoiceDlg(dialog::Callback*) : CInstallDialog(IDD_CHOICE) {}

private:
  void prepare() override;
  void OnContinue() override;
};

/// The usual installation or another one; which one that is depends on the product.
class COptionChoiceDlg : public CInstallDialog {
public:
  explicit COptionChoiceDlg(dialog::Callback*) : CInstallDialog(IDD_OPTION_CHOICE) {}

private:
  void prepare() override;
  void OnContinue() override;
};

/// Whether other computers may use this one's printer.
class CPrinterSharingDlg : public CInstallDialog {
public:
  explicit CPrinterSharingDlg(dialog::Callback*) : CInstallDialog(IDD_SHARING) {}

private:
  void prepare() override;
  void OnContinue() override;
};

/// Whether the firewall may be opened for them.
class CPeerSupportDlg : public CInstallDialog {
public:
  explicit CPeerSupportDlg(dialog::Callback*) : CInstallDialog(IDD_PEER_SUPPORT) {}

private:
  void prepare() override;
  void OnContinue() override;
};

}  // namespace kiv
