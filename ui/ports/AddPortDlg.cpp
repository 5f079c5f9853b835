#include "ui/ports/AddPortDlg.h"

namespace kiv {

int AddPortDlg::SetTEOJ() {
  return ERROR_NOT_SUPPORTED;
}

}  // namespace kiv
