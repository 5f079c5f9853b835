#pragma once
// What the helper and the library of the installation's dialogs, "vr__ins.dll", say to each other. The library
// exports:
//
//   int Initialize()                                     1, or 0 when it has no dialogs to show
//   int DisplayDialog(int kind, Callback* callback)      returns with the user's choice when the dialog has ended
//   void Terminate()

#include <cstddef>
#include <cstdint>

namespace kiv::dialog {

enum Kind : int {
  kNetSetup = 6,
  kPeerSetup = 7,
  kPinEntry = 16,
  kPrinterSharing = 31,
  kPeerSupport = 32,
};

/// How a dialog has ended. "Allowed" and "declined" are the exceptions in the firewall, where the user was asked.
enum Choice : int {
  kPeer = 8,
  kNetwork = 16,
  kBack = 128,
  kNetworkAllowed = 0x10002,
  kNetworkDeclined = 0x10003,
  kShare = 0x10004,
  kPeerAllowed = 0x10006,
  kPeerDeclined = 0x10007,
};

/// What a dialog asks while it is shown, and the item that it brings along.
enum Question : int {
  kCheckShare = 10,  // a text, "\\PC\SHARE"
  kApplyPin = 12,    // a PinScreenRecord
  kFillPin = 13,     // the same, to be filled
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

}  // namespace kiv::dialog
