#include "ui/status/dialogs/ZunoHelp.h"

#include "ui/util/services/Help.h"

namespace kiv {

void showZunoHelp(const CTSATabDlg& centre) {
  ZunoWinHelp(nullptr, getZunoHelpFile("IDO_ZUNO_HELPFILE"), HELP_CONTEXT, kWhatIsCounted,
              centre.serialNumber());
}

}  // namespace kiv
