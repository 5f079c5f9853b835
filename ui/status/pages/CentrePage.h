#pragma once
#include <afxdlgs.h>

#include "ui/status/centre/CTSATabDlg.h"
#include "ui/status/centre/WhiteWindow.h"
#include "ui/util/controls/CGUIInkDisplay.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

/// A page of the main window. On its left are the printer and its ink.
class CentrePage : public WhiteWindow<CPropertyPage> {
public:
  CentrePage(UINT id, CTSATabDlg& centre) : WhiteWindow(id), centre(centre) {}

  /// The centre has new records: what differs from what stands there is changed.
  void showRecords();

protected:
  /// The controls are there.
  virtual void prepare() {}
  /// Likewise for what the page has besides the ink: here a status with its sign, if there is one.
  virtual void showStatus();
  void prepareStatus();
  void prepareHeading(int control, UINT size = IDS_HEADING_SIZE);

  /// Repaints nothing when the text is there already.
  void show(int control, const CString& text);
  void show(int control, bool isVisible);

  // For pages that close gaps before they are seen.

  int topOf(int control) const { return placeInParent(*GetDlgItem(control)).top; }
  void moveUp(int control, int pixels);

  void paint(CDC& dc) override;
  BOOL OnInitDialog() override;
  BOOL PreTranslateMessage(MSG* message) override;

  CTSATabDlg& centre;
  CGUIInkDisplay ink;  // of the centre's record

private:
  CGUIInkTank tanks_[4];
  bool hasStatus_ = false;
  UINT sign_ = 0;  // that stands there
  INKINFO shownInk_{};
};

}  // namespace kiv
