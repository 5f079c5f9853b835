#pragma once
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/controls/transbkstatic.h"

namespace kiv {

/// A speech balloon with a title and an explanation. PopupWindow gives it its shape and its place.
class PopupDialog : public CDialog {
  DECLARE_DYNAMIC(PopupDialog)
public:
  explicit PopupDialog(CWnd*) {}

  /// Does nothing: the balloons have numbers of their own.
  void SetResourceIds(UINT, UINT, UINT) {}

  // Once there is a window:

  void SetTitle(const CString& title) { title_.SetWindowText(title); }
  void SetMessage(const CString& message) { message_.SetWindowText(message); }
  /// For the large picture.
  void SetLarge(BOOL isLarge) { isLarge_ = isLarge; }
  /// Its tip is on the right then. Answers its shape, which is the caller's.
  HRGN Mirror(CBitmap& picture);

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  virtual BOOL OnEraseBkgnd(CDC* dc);
  DECLARE_MESSAGE_MAP()

private:
  transbkstatic title_, message_;
  CTransStaticBmp picture_;
  BOOL isLarge_ = FALSE;
  CBitmap mirrored_;
};

}  // namespace kiv
