#pragma once
// The status centre, vrkatsa.dll: windows that show how a printer is, and lead through its maintenance. The printer's
// status program is its host. The host talks to the printer; the centre shows what it is given, and asks for the rest
// through one callback. The library exports:
//
//   int TSAInit(const char* printer, int topic, STATUSINFO*, PORTINFO*, TSACallback*)
//                                            1 when a window stays open
//   int TSADisplayTopic(int topic, STATUSINFO*)     0 when there is no centre that could show it
//   int TSAChangeCart(const char* printer, int topic, STATUSINFO*, PORTINFO*, TSACallback*)
//                                            another cartridge has been put in
//   int TSAUpdateStatus(STATUSINFO*)         0 when there is no centre. It may correct ids in the given record
//   int TSAChoosePrinter(char* printers)     offset of the chosen name; -1 when none was chosen. Each name ends with a
//                                            zero, the list with an empty name
//   BOOL TSAFilterDllMsg(MSG*)               for each message of the host's loop: TRUE when the centre has handled it
//   int TSATerminateNow()                    1; all windows and libraries are gone
//
// All calls, in both directions, come on the thread that has the windows. While a dialog is open, they come from its
// message loop: any export may be called again before TSAInit has returned. The host does not unload the library inside
// a callback.

#include <winuser.h>

#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// What the centre asks of its host, and the data that come with it. Unless it says so, nobody looks at the answer.
enum TSACode : int {
  CBGetStatus = 1,     // a STATUSINFO to be filled, with the records that hang on it
  CBSendFile,          // the name of a print file
  CBSendBytes,         // a printer command; `first` is its length
  CBSendAlignment,     // an ALIGNINFO
  CBInstallCarts,      // an INKINFO with the ids of new cartridges
  CBNotifyTSAClosed,   // none: the last window is closed
  CBOpenSession,       // none: something will be printed
  CBCloseSession,      // none
  CBCancelJob,         // none: the document that is being printed; ERROR_NOT_FOUND when there is none
  CBResumeJob,         // none: the one that is paused; the same
  CBResetChangeCount,  // an INKINFO: the change of cartridges has been seen
};
using TSACallback = int(int code, void* data, int first, int second);

namespace centre {
using Init = int(const char* printer, int topic, STATUSINFO* status, PORTINFO* port, TSACallback* callback);
using DisplayTopic = int(int topic, STATUSINFO* status);
using ChangeCart = Init;
using UpdateStatus = int(STATUSINFO* status);
using ChoosePrinter = int(char* printers);
using FilterDllMsg = BOOL(MSG* message);
using TerminateNow = int();
}  // namespace centre

}  // namespace kiv
