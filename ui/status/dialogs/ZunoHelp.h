#pragma once
#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

// Files about the counting of use, which lie beside this library.

/// What the option names, with the help window that it opens in.
inline CString getZunoHelpFile(const char* option) {
  return getOwnFolder() + getOption(option) + getOption("IDO_HELPFILEMAINWND");
}
/// The topic on what is counted; counted, too.
void showZunoHelp(const CTSATabDlg& centre);

}  // namespace kiv
