#pragma once
#include "ui/prefs/paper/PaperSizeList.h"
#include "ui/prefs/tasks/PanelDialog.h"
#include "ui/util/controls/CGUIButton.h"
#include "ui/util/controls/CTransStaticBmp.h"

namespace kiv {

/// Leads through printing an envelope: its size, and how it lies in the printer. The settings are those of an envelope
/// from the start; Cancel puts all of them back.
class EnvelopeTaskDlg : public PanelDialog {
  DECLARE_DYNAMIC(EnvelopeTaskDlg)
public:
  explicit EnvelopeTaskDlg(PrinterSettings& settings) : PanelDialog(5213, IDH_ENVELOPE_TASK, settings) {}

protected:
  BOOL OnInitDialog() override;
  BOOL PreTranslateMessage(MSG* message) override;
  void OnOK() override;
  void OnCancel() override;
  void drawOn(CDC& dc) override;
  DECLARE_MESSAGE_MAP()

private:
  void OnSize(NMHDR* notice, LRESULT* result);
  void OnPortrait() { setOrientation(DMORIENT_PORTRAIT); }
  void OnLandscape() { setOrientation(DMORIENT_LANDSCAPE); }

  void takeEnvelope();
  void setOrientation(LONG orientation);
  /// After each change, of size or direction.
  void showEnvelope();

  SettingsValues before_;
  bool hasClearedLayout_ = false;
  CListCtrl list_;
  PaperSizeList sizes_;
  CTransStaticBmp envelope_, loading_;
  CGUIButton portrait_, landscape_;
  CGUIFont boldFont_;
};

}  // namespace kiv
