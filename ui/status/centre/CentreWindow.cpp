#include "ui/status/centre/CentreWindow.h"

#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

template <class Base>
void ClosingWindow<Base>::close(int result) {
  end(result);
  if (!isModal_) centre.ShutDown(kind);
}
template class ClosingWindow<CDialog>;
template class ClosingWindow<CWizardSheet>;

bool CentreDialog::show() {
  if (!Create(m_lpszTemplateName)) return false;
  ShowWindow(SW_SHOW);
  return true;
}

bool CentreSheet::show() {
  return Create(nullptr, WS_VISIBLE);
}

}  // namespace kiv
