#pragma once
// One page of a sheet, before and while it has a window.

#include "platform/gui/dialogs/Plan.h"
#include "platform/include/prsht.h"

/// What a HPROPSHEETPAGE points to.
struct HPROPSHEETPAGE__ {
  PROPSHEETPAGEA record;  // its own WM_INITDIALOG gets the address
  platform::DialogPlan plan;
  std::string title;      // on the tab
  HWND window = nullptr;  // null until its WM_INITDIALOG has returned

  /// Null with the last error when the record or its template is not understood.
  static HPROPSHEETPAGE__* make(const PROPSHEETPAGEA& record);
};
