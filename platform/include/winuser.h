#pragma once
// Windows, their messages, and what people do with them.
//
// A thread that waits in GetMessageA or SendMessageA serves what others send to its windows. A window goes with its
// thread. To one that is gone nothing can be sent: the answer is 0 at once, and the last error 1400. No handle ever
// reaches a newer window. Windows of other processes are found and get messages too, from their own user's programs and
// from administrators'.

#include "winbase.h"
#include "wingdi.h"
#include "winuser/classes.h"
#include "winuser/colours.h"
#include "winuser/controls.h"
#include "winuser/dialogs.h"
#include "winuser/drawing.h"
#include "winuser/hooks.h"
#include "winuser/input.h"
#include "winuser/menus.h"
#include "winuser/messages.h"
#include "winuser/metrics.h"
#include "winuser/painting.h"
#include "winuser/queue.h"
#include "winuser/resources.h"
#include "winuser/styles.h"
#include "winuser/windows.h"
