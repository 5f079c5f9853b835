/*
 * Opens the one way to the print monitor and keeps its handle in a guarded global, where
 * getCurrent finds it. As the first member, turn_ takes the way before anything is opened and
 * gives it back last, after the destructor has closed the handle. When opening raises an
 * exception, the destructor does not run, but turn_ still frees the way.
 */
#include "ui/ports/XcvHandle.h"

#include <winspool.h>

#include "framework/base/Exception.h"
#include "framework/base/Guarded.h"
#include "framework/base/StringBuilder.h"

namespace kiv {
namespace {

struct Way {
  bool isTaken = false;
  HANDLE handle = nullptr;
};
Guarded<Way> way;

/// "\\PC\,XcvMonitor NAME"; without a server it begins with the comma.
std::u16string makeXcvName(const std::u16string& server, const std::u16string& keyword,
                           const std::u16string& object) {
  // Server "\\PC", keyword "XcvPort" and object "Office" make "\\PC\,XcvPort Office".
  return (server.empty() ? u"" : server + u"\\") + u"," + keyword + u" " + object;
}

HANDLE openPrinter(std::string name) {
  PRINTER_DEFAULTSA defaults{nullptr, nullptr, SERVER_ACCESS_ADMINISTER};
  HANDLE printer = nullptr;
  if (!OpenPrinterA(name.data(), &printer, &defaults)) throwLastError("OpenPrinter() failed");
  return printer;
}

}  // namespace

XcvHandle::Turn::Turn() {
  // Asking and taking are one change. A Turn that raises here is never destroyed, so it cannot
  // free the way of the other window.
  if (way.change([](Way& way) { return std::exchange(way.isTaken, true); }))
    throw Win32Exception("another window has the way to the print monitor", ERROR_BUSY, SourcePlace::here());
}
XcvHandle::Turn::~Turn() {
  way.set({});
}

HANDLE XcvHandle::getCurrent() {
  return way.get().handle;
}

XcvHandle::XcvHandle(const std::u16string& server, const std::u16string& keyword,
                     const std::u16string& object) {
  openXcvHandle(server, makeXcvName(server, keyword, object));
}
XcvHandle::~XcvHandle() {
  // An exception that left a destructor would end the program.
  guard([this] { closeXcvHandle(); });
}

void XcvHandle::openXcvHandle(const std::u16string& server, const std::u16string& name) {
  HANDLE handle;
  if (XcvCalls::isSpoolersRoad()) {
    std::string narrow = toNarrowString(name);
    if (narrow.empty() || narrow.size() >= MAX_PATH)
      throw Win32Exception("no such name", ERROR_INVALID_PRINTER_NAME, SourcePlace::here());
    handle = openPrinter(narrow);
  } else {
    guard([this] { spooler_ = openPrinter(""); });  // the monitor answers without it, too
    handle = calls_.doXcvOpenPortCall(server, SERVER_ACCESS_ADMINISTER);
  }
  way.change([&](Way& way) { way.handle = handle; });
}

void XcvHandle::closeXcvHandle() {
  // Taken out before it is closed, so that getCurrent no longer hands it to anyone.
  HANDLE handle = way.change([](Way& way) { return std::exchange(way.handle, nullptr); });
  if (XcvCalls::isSpoolersRoad()) {
    ClosePrinter(handle);
  } else {
    if (spooler_) ClosePrinter(spooler_);
    calls_.doXcvClosePortCall(handle);
  }
}

}  // namespace kiv
