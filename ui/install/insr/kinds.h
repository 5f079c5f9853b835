// Rows that these dialogs add to those of all.
#include "ui/util/dialogs/rows.h"

// A dialog that leads through the installation: pictures at its left, a title above and buttons below. Between them
// lies the room from 92, 46 to 322, 180.
#define WIZARD(id) id DIALOG 0, 0, 330, 214 WINDOW("")
#define GROUND                        \
  PLACE(IDC_BANNER, 0, 0, 80, 214)    \
  PLACE(IDC_PRINTER, 4, 128, 72, 72)  \
  PLACE(IDC_RULE, 88, 183, 234, 1)    \
  TEXT("", IDC_TITLE, 92, 8, 230, 14) \
  TEXT("", IDC_SUBTITLE, 92, 24, 230, 18)
#define BACK PAINTED(IDC_BACK, 120, 190, 64, 16)
#define CONTINUE_AND_CANCEL PAINTED(IDC_CONTINUE, 186, 190, 64, 16) PAINTED(IDC_CANCEL, 258, 190, 64, 16)

// Buttons and links that the dialog paints.
#define PAINTED(id, x, y, w, h) CONTROL "", id, "Button", WS_GROUP | WS_TABSTOP, x, y, w, h
#define LINK(id, x, y, w) PAINTED(id, x, y, w, 11)

// A caller who does not say whether there is this choice leaves it as it stands in the dialog.
#define NETWORK_WAY "Over the &network"
