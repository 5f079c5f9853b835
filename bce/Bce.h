#pragma once
// VR__comm: the interface that programs were written against before there was the client library, status windows above
// all. Each of its calls becomes a few calls of that library; no program has to be built anew.
//
//   Exports.cpp    the functions that programs link to, by name or by number, and what is behind each
//   Bce.h          those with something behind them
//   Session.h      what a program has open, from its first registration to its last unregistration
//
// Any thread may call. The library has no threads: alerts come on the client library's own, and leave as messages to
// the program's window.

#include <windows.h>
#include <winuser.h>

namespace kiv::bce {

/// What old programs pass and nobody reads.
using Reserved = ULONG_PTR;
/// A device's handle. Old programs keep 16 bits of it, and these are all it has.
using Device = WORD;

enum Result : LONG {
  kOkay = 0,
  kFail = 1,
  kInvalidHandle = -8,
  kConnect = -10,
  kNoServer = -12,
  kProtocol = -14,  // the device or its port cannot do it
  kBadFunction = -15,
  kMoreData = -18,
  kPrinterBusy = -27,
};

/// What a device is connected by. Ports that nothing is known of have none of them.
enum PortType : DWORD {
  kIpv4Port = 0x2,
  kNetworkPort = 0x200,
  kUsbPort = 0x400,
  kParallelPort = 0x800,
  kAnyPort = 0xFFF,
};

/// The messages to a program's window. The low half of wParam is the device; the high half of the alerts' is the id for
/// queryAlerts.
enum Message : UINT {
  kDsa = WM_USER + 500,  // the printer was switched on again
  kTonerPrediction = WM_USER + 512,
  kTrueEndOfJob = WM_USER + 513,  // all is printed; lParam is the port type
  kPrinterStatus = WM_USER + 572,
  kJobOirAlertEx = WM_USER + 573,
  kWarningsEx = WM_USER + 574,
  kConfigChangeEx = WM_USER + 575,
  kCpdStatusChange = WM_USER + 576,
};

// ---- Registrations.cpp ----

/// Both answer TRUE. The first starts the alerts' ids anew.
BOOL initialize();
BOOL uninitialize();

// Calls work between a program's first registration and its last unregistration. A registration answers 1 in any case,
// but for a server that cannot be reached: that is kNoServer, in 16 bits. Only the first one's server counts.

WORD registerApp(Reserved);
WORD registerWithRpcServer(const char* server, Reserved);
/// The last one waits for alerts that are being delivered.
void unregisterApp(Reserved);
void setClientName(const char* name);

// ---- Ports.cpp ----

struct PortRecord {
  BYTE macAddress[6];  // of network devices
  char name[80];
  Device device;
  WORD kind;  // 8 for a Cpd printer, 3 for all others
  WORD unused1;
  DWORD portType;
  WORD unused2;
  WORD isNetwork;
  BYTE unused3;
};
static_assert(sizeof(PortRecord) == 104);
using PortCallback = void(const PortRecord* port);

/// Shows the port of that name to the callback when it is of the wanted type. Answers its type, and 0 when there is no
/// such port.
DWORD enumSpecificPort(Reserved, DWORD wanted, const char* name, PortCallback* callback);
DWORD enumByUNC(Reserved, DWORD wanted, const char* name, PortCallback* callback);

// ---- Printing.cpp ----

struct StatusRecord {
  DWORD size = 1028;
  DWORD unused1 = 1;
  DWORD status = 0;  // 0 idle, 1 printing, 2 an error
  DWORD unused2 = 1;
  BYTE unused3[1016] = {};
};
static_assert(sizeof(StatusRecord) == 1032);

LONG open(Reserved, Device device, Reserved);
LONG close(Reserved, Device device);
LONG startDoc(Device device, DWORD portType, const char* jobName);
/// `count` is how many bytes there are, and then how many were taken.
LONG write(Reserved, Device device, DWORD portType, const BYTE* data, DWORD* count, Reserved);
LONG writeOverlapped(Reserved, Device device, DWORD portType, const BYTE* data, DWORD* count, Reserved);
LONG endDoc(Device device, DWORD portType);
LONG cancelJob(Reserved, Device device);

// These need no open.

LONG getCache(Reserved, Device device, BYTE* buffer, DWORD size, LONG* length);
LONG queryPrinterStatus(Reserved, Device device, Reserved, BYTE* buffer, DWORD size, DWORD* needed);

LONG setEndOfJobMode(Reserved, Device device, Reserved, Reserved, Reserved);
LONG setJobCancelMode(Reserved, Device device, Reserved);

// ---- Bidi.cpp ----

/// Sends the command of that number, with the data behind it, and answers what the printer says. `length` is the
/// reply's room, and then its length. Needs no open.
LONG sendBidi(Reserved, Device device, Reserved, WORD function, BYTE* reply, DWORD* length, const BYTE* data,
              WORD size);

// ---- Captures.cpp ----

/// From now on the window gets the printer's alerts, and those of all others that are captured.
LONG captureAlerts(Reserved, Device device, const DWORD* mask, HWND window, Reserved);
LONG releaseAlerts(Reserved, Device device, Reserved);
/// Mode 2 begins to tell the window how jobs go on, mode 1 ends it.
LONG setJobControlMode(Reserved, Device device, DWORD mode, Reserved);

// ---- AlertDesk.cpp ----

/// The bytes of an alert that a message has told of, as often as they are wanted. A buffer that is too small gets
/// nothing: then the answer is the alert's length.
LONG queryAlerts(Reserved, DWORD id, Reserved, Reserved, BYTE* buffer, WORD* size);

}  // namespace kiv::bce
