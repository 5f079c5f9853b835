#pragma once
#include "ui/status/wizard/InstallWizard.h"

namespace kiv {

/// A page of the wizard that installs:
///
///   +--------+ Steps: Printer  Alignment  Programs  Support  Registration
///   | banner | Title
///   |        |    ...
///   |        |                           [Back] [Exit] [Continue] [Help]
///   +--------+
///
/// Each template has those of these controls that it needs; texts that have no number stand in the template. Two-step
/// installations are so short that they have no list of steps.
class InstallPage : public WhiteWindow<CPropertyPage> {
public:
  /// Each template has one.
  enum Step { kPrinter, kAlignment, kPrograms, kSupport, kRegistration, kNoStep };

  InstallPage(UINT templateId, Step step) : WhiteWindow(templateId), step_(step) {}

protected:
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

  InstallWizard& wizard() const { return *static_cast<InstallWizard*>(GetParent()); }
  CTSATabDlg& centre() const { return wizard().centre; }
  static bool isTwoStep() { return isOption("IDO_VORN_2STEP_INSTALLWIZARD_OPTION"); }

  void hide(std::initializer_list<int> controls);
  /// All of them have texts of one size.
  void setPageButton(int control, UINT text);
  /// To the page about registration, which some makers do not have.
  void setRegistrationLink();

  virtual void OnContinue() { wizard().MoveForwardPage(); }
  virtual void OnExit() { wizard().FinishFromPage(); }
  virtual void OnBack() { wizard().ShowPageNumber(0); }

private:
  void showSteps();
  void setButtons();
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }
  void OnRegister();

  const Step step_;
};

}  // namespace kiv
