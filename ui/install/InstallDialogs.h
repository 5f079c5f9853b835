#pragma once
// What the library of the installation's dialogs, "vr__ins.dll", and the programs that show them say to each other. The
// library exports:
//
//   int Initialize()                                     1, or 0 when it has no dialogs to show
//   int DisplayDialog(int kind, Callback* callback)      returns with the user's choice when the dialog has ended
//   HWND Progress(int action, int type)                  the window that shows how far the installation is
//   BOOL GetString(UINT id, char* buffer)                a text of its own, however long it is
//   void Terminate()
//
// All calls come from one thread. A question is asked on it, too, while a window waits for the answer.

#include <cstddef>
#include <cstdint>

namespace kiv::dialog {

/// The other kinds up to 32 are message boxes.
enum Kind : int {
  kOkCancel = 1,
  kWhatToInstall = 4,
  kConnectPrinter = 5,
  kNetSetup = 6,
  kPeerSetup = 7,
  kChoice = 8,
  kYesNo = 9,
  kStringList = 10,
  kCheckList = 11,
  kPlainChoice = 12,
  kOptionChoice = 13,
  kCustomInstall = 14,
  kPinEntry = 16,
  kSystemCheck = 17,
  kWait = 20,
  kNotice = 30,
  kPrinterSharing = 31,
  kPeerSupport = 32,
};

/// How a dialog has ended, when that is no plain yes (1) or no (0). "Allowed" and "declined" are the exceptions in the
/// firewall, where the user was asked.
enum Choice : int {
  kCancelled = 0,
  kInstallAll = 2,
  kInstallPrinter = 6,
  kPeer = 8,
  kNetwork = 16,
  kCable = 32,
  kBack = 128,
  kQuit = 256,  // the caller has asked for it
  kOptionUnchanged = 0x4000,
  kOptionChanged = 0x8000,
  kFirstItem = 0x10000,
  kNetworkAllowed = 0x10002,
  kNetworkDeclined = 0x10003,
  kShare = 0x10004,
  kDoNotShare = 0x10005,
  kPeerAllowed = 0x10006,
  kPeerDeclined = 0x10007,
  kFirstTwoItems = 0x10010,
};

/// For the windows that show the progress, of which there is one at a time.
enum ProgressAction : int { kClose, kShow, kUpdate };
enum ProgressType : int { kInstallProgress = 3, kUninstallProgress = 4 };

/// What a dialog asks while it is shown, and the item that it brings along.
enum Question : int {
  kHasSecondWay = 1,   // an int to be pointed to: 0 takes the second choice away
  kShallQuit = 2,      // none
  kNextCheckItem = 6,  // a text to be pointed to; `number` is 0 for the first one
  kNextLine = 7,       // the same
  kIsBusy = 8,         // none
  kChosen = 9,         // a text; null before the first one
  kCheckShare = 10,    // a text, "\\PC\SHARE"
  kIsReady = 11,       // none
  kApplyPin = 12,      // a PinScreenRecord
  kFillPin = 13,       // the same, to be filled
  kCheckSystem = 14,   // a SystemCheckRecord to be filled, for each of the four checks up to 17
};

/// Each but kAccepted is a message in the dialog, which stays open.
enum Answer : int {
  kNo = 0,  // to kApplyPin: the name is in use
  kAccepted = 1,
  kNoSuchComputer = 1024,
  kNoSuchPrinter = 2048,
  kNoNetwork = 4096,
  kOtherModel = 8192,
  kNotApplied = 0x10001,
};

/// `item` points to the pointer to the item.
using Callback = int(int question, void* item, int number);
using DisplayDialog = int(int kind, Callback* callback);

struct PinScreenRecord {
  char pcName[260];  // a dialog may fill it to the last byte
  char pin[8];
  int32_t codePage;
};
static_assert(sizeof(PinScreenRecord) == 272 && offsetof(PinScreenRecord, pin) == 260);

struct SystemCheckRecord {
  int32_t value, recommended, minimum, required;
  char text[260];  // of the first check alone
};
static_assert(sizeof(SystemCheckRecord) == 276);

}  // namespace kiv::dialog
