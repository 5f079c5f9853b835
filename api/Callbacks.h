#pragma once
// The functions that clients pass to the system, to be called when something happens. Every client gives its
// id with them, and gets it back. What they answer is ignored.

#include <windows.h>

namespace kiv {

// These come on the thread that received the event: as long as a client is busy with one, its device says
// nothing else to anybody.

using AlertCallback = int(DWORD handle, const BYTE* alert, DWORD size, LONG clientId);
/// What an id means depends on the category.
using NotificationCallback = int(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size,
                                 LONG clientId);
/// Scan data and events. From a Cpd scanner `value` is 0 and `kind` the mask that the client registered with;
/// from a Bpd scanner they are the client whose job runs and the one bit that says what the data is.
using AsyncDataCallback = int(LONG clientId, LONG value, DWORD handle, DWORD kind, const BYTE* data,
                              DWORD size);
using ReportCallback = int(LONG clientId, DWORD handle, const BYTE* report, DWORD size);

// These come on the calling thread, before the enumeration returns.

using EnumPrintersCallback = int(LONG clientId, DWORD handle);
using EnumWindowsCallback = int(LONG clientId, const char* printerName, const char* portName);

}  // namespace kiv
