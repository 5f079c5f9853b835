#pragma once
#include <vector>

#include "ui/status/wizard/pages/AlignmentStep.h"

namespace kiv {

/// For printers that cannot see how they print: people look at a printed page, and type the numbers of the straightest
/// lines. What they cannot mean is corrected as soon as they leave the field.
class AlignmentEntry : public AlignmentStep {
protected:
  /// A number from 0 on, and where the printer's record has it.
  struct Field {
    int edit, arrows;
    int highest, usual;
    DWORD ALIGNINFO::*value;
  };
  explicit AlignmentEntry(UINT templateId) : AlignmentStep(templateId) {}

  /// Before the page has a window. Values that nobody can choose become the usual ones.
  void setFields(std::vector<Field> fields, const ALIGNINFO& align);
  /// Into the record that is sent.
  virtual void store(ALIGNINFO& align) const;

  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  bool send() override;
  DECLARE_MESSAGE_MAP()

  std::vector<Field> fields_;
  std::vector<int> values_;

private:
  /// And all fields behind it.
  void OnLeaveField(UINT control);
  void correct(const Field& field);
};

/// Four numbers, for a photo cartridge beside another one.
class CInstallBackendPhotoCartPage2 : public AlignmentEntry {
public:
  explicit CInstallBackendPhotoCartPage2(const ALIGNINFO& align);

private:
  BOOL OnInitDialog() override;
};

/// One number, for a cartridge that is alone.
class CInstallBackendSingleCartPage2 : public AlignmentEntry {
public:
  CInstallBackendSingleCartPage2();

private:
  BOOL OnInitDialog() override;
  void store(ALIGNINFO& align) const override;
  bool send() override;

  bool isBlack_ = false;
};

}  // namespace kiv
