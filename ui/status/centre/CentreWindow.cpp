#include "ui/status/centre/CentreWindow.h"

#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

template <class Base>
void ClosingWindow<Base>::close(int result) {
  end(result);
  if (!isModal_) centre.ShutDown(kind_);
}
template class ClosingWindow<CDialog>;
template class ClosingWindow<CWizardSheet>;

bool CentreDialog::show(bool isHidden) {
  if (!Create(m_lpszTemplateName)) return false;
  ShowWindow(isHidden ? SW_HIDE : SW_SHOW);
  return true;
}

bool CentreSheet::show(bool isHidden) {
  return Create(nullptr, isHidden ? 0 : WS_VISIBLE);
}

}  // namespace kiv
