#pragma once
// Between the spooler and `prochost`, the process in which a print processor makes one document ready. It runs as the
// document's owner, who may do little on a computer; so it is born with three open files, and these can do what it
// needs:
//
//   document   is read
//   line       leads to the port; nobody else can write to one, and its end tells the spooler of the process's end
//   desk       answers questions at once, however long the printer keeps the line waiting
//
//   on the line:
//
//   prochost                        spooler
//
//   kStart document datatype        code, job: 0 when the port has begun it. Then
//     kWrite bytes, kPage             nothing; but a code as soon as it wants no more, and nothing else after that
//     kEnd                            0
//   kDone code                      what the print processor says in the end
//
//   at the desk, each answered with a code:
//
//   kPages count                    the document will have so many
//   kCount file section key number  what the driver counts in an INI file of the Windows folder
//
// The line holds some bytes: while the printer takes those, the next ones are made.

#include <string>

#include "platform/base/Inner.h"
#include "platform/sockets/Conversation.h"
#include "platform/sockets/Message.h"

namespace platform {

enum class PrintWord : uint32_t { kStart = 1, kWrite, kPage, kEnd, kDone, kPages, kCount };

struct PrintLine {
  DWORD job = 0;
  Descriptor document;
  Conversation line, desk;
};

/// In prochost. From now on "PRINTER,Port" can be opened in this process, and "PRINTER,Job N" is its document.
PLATFORM_INNER void openPrintLine(PrintLine files);
/// This process's; closed, and without a job, in all others.
PrintLine& ownPrintLine();
/// Says the last word.
PLATFORM_INNER void closePrintLine(DWORD code);

/// Asks at the desk; answers its code.
DWORD askPrintDesk(const Message& question);

}  // namespace platform
