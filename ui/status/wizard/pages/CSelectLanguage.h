#pragma once
#include "ui/status/wizard/CompanionInstaller.h"
#include "ui/status/wizard/pages/InstallPage.h"

namespace kiv {

/// Which programs are to be installed, and each in which language. Whatever the disc or the computer's maker has
/// settled is not asked. Going on installs them.
class CSelectLanguage : public InstallPage {
public:
  /// With fixed lists people may choose languages that the disc does not have.
  explicit CSelectLanguage(CompanionApps& apps, bool hasFixedLists = false);

private:
  /// Of the programs 1 to 4; the others have nothing to choose.
  struct Row {
    int app, label, box;
  };
  static const Row kRows[4];

  BOOL OnInitDialog() override;
  void OnContinue() override;
  DECLARE_MESSAGE_MAP()

  void prepareTexts();
  void prepareApp1();
  void prepareRow(const Row& row);
  bool isAsked(int app) const;
  void SearchDirectoryAndAddCombo(const Row& row, const CString& folder);
  void FillFixedLanguageLists();

  /// Whether somebody still has to choose.
  bool isUnanswered(const Row& row) const;
  void UpdateContinueButton();
  bool isApp1Checked() const;

  CompanionApps& apps_;
  const bool hasFixedLists_;
  std::array<bool, CompanionApps::kCount> isSettled_{};
  bool isApp1Hidden_ = false;  // the computer has it already
};

}  // namespace kiv
