/*
 * Opens the help topic on what is counted and passes on the centre's serial number.
 */
#include "ui/status/dialogs/ZunoHelp.h"

#include "ui/status/resources/help.h"
#include "ui/util/services/Help.h"

namespace kiv {

void showZunoHelp(const CTSATabDlg& centre) {
  ZunoWinHelp(nullptr, getZunoHelpFile("IDO_ZUNO_HELPFILE"), HELP_CONTEXT, IDH_COUNTING,
              centre.serialNumber());
}

}  // namespace kiv
