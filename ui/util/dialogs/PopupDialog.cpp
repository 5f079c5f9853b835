#include "ui/util/dialogs/PopupDialog.h"

#include "ui/util/dialogs/resource.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PopupDialog, CDialog)

BEGIN_MESSAGE_MAP(PopupDialog, CDialog)
  ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

void PopupDialog::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_BALLOON_TITLE, title_);
  DDX_Control(exchange, IDC_BALLOON_TEXT, message_);
  DDX_Control(exchange, IDC_BALLOON_PICTURE, picture_);
}

BOOL PopupDialog::OnInitDialog() {
  CDialog::OnInitDialog();
  message_.SetTextColor(GetSysColor(COLOR_INFOTEXT));
  return TRUE;
}

BOOL PopupDialog::OnEraseBkgnd(CDC* dc) {
  picture_.Initialize(isLarge_ ? IDB_LARGE_BALLOON : IDB_BALLOON, kTransparent, CTransStaticBmp::TopLeft);
  picture_.DrawBmp(dc);
  return FALSE;
}

}  // namespace kiv
