#pragma once
// Between the spooler and `prochost`, the process in which a print processor makes one document ready. They talk over a socket
// that prochost is born with; so nobody else can write to a port, and its end tells the spooler of the process's end.
//
//   prochost                        spooler
//
//   kStart document datatype        code, job: 0 when the port has begun it. Then
//     kWrite bytes, kPage             nothing; but a code as soon as it wants no more, and nothing else after that
//     kEnd                            0
//   kDone code                      what the print processor says in the end
//
// The socket holds some bytes: while the printer takes those, the next ones are made.

#include <string>

#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"
#include "platform/sockets/Message.h"

namespace platform {

enum class PrintWord : uint32_t { kStart = 1, kWrite, kPage, kEnd, kDone };

/// In prochost: that file is the socket. From now on "PRINTER,Port" can be opened in this process.
PLATFORM_INNER void openPrintLine(Descriptor socket);
bool hasPrintLine();
/// Says the last word.
PLATFORM_INNER void closePrintLine(DWORD code);

}  // namespace platform
