#pragma once
#include "ui/status/wizard/pages/InstallPage.h"

namespace kiv {

// The other pages, in their order. Not every installation has all of them.

class CInstallBackendPage1 : public InstallPage {
public:
  CInstallBackendPage1();
  /// What the window that follows a document does at first, where nobody has said it for this printer.
  static void SetJobStatusDefaults(CTSATabDlg& centre);

private:
  BOOL OnInitDialog() override;
};

/// Where help is to be had.
class CInstallBackendPage4 : public InstallPage {
public:
  CInstallBackendPage4();

private:
  BOOL OnInitDialog() override;
  /// Who has come so far is through with the second step, too.
  BOOL OnSetActive() override;
};

/// Registration, and whether the customer takes part in the counting of use.
class CInstallBackendPage5Connect : public InstallPage {
public:
  CInstallBackendPage5Connect();

private:
  BOOL OnInitDialog() override;
  void OnTakePart();
  void OnDecline();
  DECLARE_MESSAGE_MAP()
};

/// Registration alone. Who does not want it is asked once more.
class CInstallBackendPage5 : public InstallPage {
public:
  CInstallBackendPage5();

private:
  BOOL OnInitDialog() override;
  void OnContinue() override { wizard().ShowPageNumber(wizard().getLastPage()); }
  void OnBack() override { wizard().MoveForwardPage(); }
};

class CAreYouSure : public InstallPage {
public:
  CAreYouSure();

private:
  void OnContinue() override;
  void OnBack() override { wizard().MoveBackPage(); }
};

/// A last page: what is there now, and what is not.
class EndPage : public InstallPage {
protected:
  explicit EndPage(UINT templateId) : InstallPage(templateId, kNoStep) {}

  BOOL OnInitDialog() override;
};

/// What is to happen on the desktop.
class CInstallBackendPage3 : public EndPage {
public:
  CInstallBackendPage3();

private:
  BOOL OnInitDialog() override;
  void OnContinue() override;
};

/// That of an installation in two steps.
class CInstallBackendCongratsPage : public EndPage {
public:
  CInstallBackendCongratsPage();

private:
  void OnContinue() override;
};

}  // namespace kiv
