#pragma once
#include "ui/prefs/layout/PosterSheetsPage.h"
#include "ui/prefs/model/PrinterSettings.h"
#include "ui/prefs/window/EmbeddedSheet.h"
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/CPalette256.h"
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/controls/transbkstatic.h"

namespace kiv {

/// Asks which sheets of the poster are printed: to try one first, or to replace one that was spoilt.
class PosterDlg : public CDialog {
  DECLARE_DYNAMIC(PosterDlg)
public:
  PosterDlg(PrinterSettings& settings, CWnd* parent);

protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;
  DECLARE_MESSAGE_MAP()

private:
  BOOL OnEraseBkgnd(CDC* dc);
  void OnSelectAll() { sheets_.selectAll(true); }
  void OnClearAll() { sheets_.selectAll(false); }
  void OnHelpButton();
  BOOL OnHelpInfo(HELPINFO* request);
  void OnContextMenu(CWnd* control, CPoint);

  /// After each change of a sheet.
  void UpdatePagesText();

  PrinterSettings& settings_;
  const LONG size_;  // 0 when rows and columns differ: such a poster has no sheets to choose
  PosterSheetsPage sheets_;
  EmbeddedSheet sheet_;
  transbkstatic chosen_;
  CTransStaticBmp printed_, leftOut_;
  CGUIFont font_;
  CPalette256 palette_;
};

}  // namespace kiv
