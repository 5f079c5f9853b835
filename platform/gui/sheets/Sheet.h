#pragma once
// A property sheet: a dialog that shows one of its pages at a time. It moves nothing once it stands: embedding windows
// put tab control, buttons and pages where they like, from its WM_INITDIALOG on.

#include <memory>
#include <vector>

#include "platform/gui/dialogs/Dialog.h"
#include "platform/gui/sheets/Page.h"

namespace platform {

class Sheet {
public:
  explicit Sheet(const PROPSHEETHEADERA& header);

  /// Null when one of its pages cannot be made. The sheet then goes, and its pages with it.
  static HWND build(const std::shared_ptr<Sheet>& sheet, const PROPSHEETHEADERA& header);
  /// Whether its style says so.
  bool isShown() const { return isShown_; }
  static INT_PTR CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

private:
  DialogPlan plan(const PROPSHEETHEADERA& header) const;
  void begin();
  bool serve(UINT message, WPARAM wParam, LPARAM lParam, LRESULT& answer);
  void noteChange(HWND page, bool hasChanged);
  void press(int id);
  bool takeKey(const MSG& message);

  // Pages. Their procedures may refuse, show others, or end the sheet.
  HWND windowOf(int index);
  LRESULT tell(int index, UINT code, LPARAM parameter = 0);
  bool show(int index);
  void turnTo(int index);
  bool apply(bool isLast);
  void finish(INT_PTR result);

  HPROPSHEETPAGE__* page(int index) const {
    return index >= 0 && index < static_cast<int>(pages_.size()) ? pages_[index].get() : nullptr;
  }
  HWND control(int id) const { return GetDlgItem(window_, id); }

  std::vector<std::unique_ptr<HPROPSHEETPAGE__>> pages_;
  std::vector<HWND> changed_;  // pages whose changes wait for Apply
  HWND window_ = nullptr;
  HINSTANCE instance_;
  int first_, current_ = -1;
  bool isModeless_, isShown_ = false, isFinished_ = false;
};

}  // namespace platform
