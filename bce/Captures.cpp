#include "api/Events.h"
#include "bce/AlertDesk.h"
#include "bce/Callbacks.h"
#include "bce/Frame.h"

namespace kiv::bce {
namespace {

/// The alerts that old programs choose by bits, and how far these have moved since. What is not here can no longer be
/// chosen.
constexpr struct {
  DWORD bits;
  int left;
} kMoved[] = {{0x3FF, 0}, {0xF800, -1}, {0x10000, 3}, {0x1E0000, -2}, {0x7800000, -2}};
constexpr DWORD kInkjet = 0x400000;  // silences all others

constexpr DWORD translateMask(DWORD mask) {
  if (mask & kInkjet) return ALERTS_PRINTER_INKJET;
  DWORD now = 0;
  for (auto [bits, left] : kMoved) now |= left > 0 ? (mask & bits) << left : (mask & bits) >> -left;
  return now;
}

}  // namespace

LONG captureAlerts(Reserved, Device device, const DWORD* mask, HWND window, Reserved) {
  TraceScope trace(category::kLegacyClient, [=] {
    return StringBuilder("BceCaptureAlerts() handle=")
           << device << ", hwnd=" << static_cast<const void*>(window);
  });
  return withSession(trace, [&](Session& session) {
    if (!mask) return finish(trace, kFail);
    KivClient& client = session.client;
    CriticalSectionLock lock(session.opensLock);
    if (int code = client.openPrinter(device)) {
      trace.log([=] { return StringBuilder(" openPrinter() failed, rc=") << code; });
      trace.setResult("DEVERR_INVHANDLE" + std::to_string(code));
      return kInvalidHandle;
    }
    // The first alert may come at once.
    Target before = setTarget({client.getOwnId(), window});
    if (int code =
            client.registerForAlertsPrinter(device, static_cast<LONG>(translateMask(*mask)), &onAlert)) {
      setTarget(before);
      client.closePrinter(device);
      trace.setResult("BCE_FAIL, errorCode=" + std::to_string(code));
      return kFail;
    }
    ++session.opens[device].captures;
    return finish(trace, kOkay);
  });
}

/// The printer goes on telling as long as somebody else has captured it.
LONG releaseAlerts(Reserved, Device device, Reserved) {
  auto trace = traceCall("BceReleaseAlerts() handle=", device);
  auto report = [&](const char* text, int code) {
    if (code) trace.log([=] { return StringBuilder(text) << code; });
  };
  auto work = [&](Session& session) {
    KivClient& client = session.client;
    CriticalSectionLock lock(session.opensLock);
    Session::Opens& opens = session.opens[device];
    if (opens.captures == 0) return finish(trace, kInvalidHandle);
    bool isLast = --opens.captures == 0;
    if (isLast)
      report(" unregisterForAlertsPrinter() failed, errorCode=", client.unregisterForAlertsPrinter(device));
    report(" closePrinter() failed, rc=", client.closePrinter(device));
    if (isLast) {
      report(" unregisterForNotificationsPrinter() failed, errorCode=",
             client.unregisterForNotificationsPrinter(device));
      for (; opens.forJobs > 0; --opens.forJobs)
        report(" 2nd closePrinter() failed, rc=", client.closePrinter(device));
    }
    return finish(trace, kOkay);
  };
  return withSession(trace, work, "BceReleaseAlerts() kivClient = NULL");
}

LONG setJobControlMode(Reserved, Device device, DWORD mode, Reserved) {
  constexpr DWORD kEnd = 1, kBegin = 2, kRefused = 0x80;
  constexpr LONG kAllCategories = -1;
  auto trace = traceCall("BceSetJobControlMode() handle=", device);

  auto begin = [&](KivClient& client, Session::Opens& opens) {
    if (client.openPrinter(device)) return kInvalidHandle;
    int code = client.registerForNotificationsPrinter(device, kAllCategories, &onNotification);
    if (code)
      client.closePrinter(device);
    else
      ++opens.forJobs;
    return translate(code, {{ERROR_INVALID_FUNCTION, kInvalidHandle}, {ERROR_FILE_NOT_FOUND, kConnect}});
  };
  auto end = [&](KivClient& client, Session::Opens& opens) {
    int code = client.unregisterForNotificationsPrinter(device);
    if (code == ERROR_INVALID_FUNCTION)
      trace.log(
          " unregisterForNotifications() rc=ERROR_INVALID_FUNCTION,                     mapping to "
          "ERROR_SUCCESS");
    // The program's own opens stay.
    for (; opens.forJobs > 0; --opens.forJobs) client.closePrinter(device);
    return code == ERROR_FILE_NOT_FOUND ? kConnect : kOkay;
  };

  return withSession(trace, [&](Session& session) {
    CriticalSectionLock lock(session.opensLock);
    Session::Opens& opens = session.opens[device];
    if (mode == kBegin) return finish(trace, begin(session.client, opens));
    if (mode == kEnd) return finish(trace, end(session.client, opens));
    return finish(trace, mode == kRefused ? kFail : kOkay);
  });
}

}  // namespace kiv::bce
