#pragma once
// The emulated USB: what goes between a computer's programs and its devices.
//
//   program A    handle --- connection ---+
//                handle --- connection ---+--- run/usb/DEVICE --- device program
//   program B    handle --- connection ---+
//
// A device is a program that listens on a socket in run/usb/. An administrator's is there for everybody, another
// user's for him alone. A file there by itself is no device: when nobody listens any more, whoever notices removes
// it. Each open handle is a connection of its own, and its end, on either side, is the closed handle or the pulled
// plug.
//
//   frame = number what count size byte*size     four numbers of 32 bits, as the machine has them
//
//   request    count         bytes            answered
//   kBusList                                  at once, with a BusEntry for each interface
//   kBusOpen                 path             at once; the first request of a handle. 2: not one of its paths
//   kBusRead   bytes wanted                   when there is something to read, with bytes of one transfer
//   kBusWrite                data             when the device has taken all of it
//   others     bytes wanted  input            at once; `what` is the control code, the answer its output
//   kBusCancel                                never. The request of that number ends now, with code 995
//
// An answer has its request's number, a Windows code in `what` and in `count` the bytes that were
// transferred, which a cancelled write has too. The device alone decides whether a cancel or the data came
// first: so each byte is delivered exactly once. usb/device/ has all this for programs that play a device.

#include <chrono>

#include "platform/include/windef.h"
#include "platform/sockets/SocketFolder.h"

namespace platform {

struct BusFrame {
  uint32_t number;
  uint32_t what;
  uint32_t count;
  uint32_t size;
};

enum BusRequest : uint32_t { kBusList = 1, kBusOpen, kBusRead, kBusWrite, kBusCancel };

/// An interface as SetupAPI lists it.
struct BusEntry {
  GUID deviceClass;
  DWORD portNumber;  // 0: none
  char path[256];
  char instanceId[256];
};

/// How long a device may take to answer at once. Its program may have been stopped, and nobody should hang with
/// it.
constexpr std::chrono::seconds kBusPatience(2);

/// Where devices listen, each under a name of its own. A name is never used again, and tells nothing else but
/// the order of plugging; one with a dot in front is not ready yet.
PLATFORM_INNER const SocketFolder& busFolder();

}  // namespace platform
