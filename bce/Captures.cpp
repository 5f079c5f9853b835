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
constexpr DWORD kInkjetNow = 0x100000;

constexpr DWORD translateMask(DWORD mask) {
  if (mask & kInkjet) return kInkjetNow;
  DWORD now = 0;
  for (auto [bits, left] : kMoved) now |= left > 0 ? (mask & bits) << left : (mask & bits) >> -left;
  return now;
}

/// Registers under an open of its own: answers the codes of both.
struct Registered {
  int openCode, code;
};
template <class Register>
Registered openAndRegister(KivClient& client, Device device, Register registerFor) {
  if (int code = client.openPrinter(device)) return {code, code};
  int code = registerFor();
  if (code) client.closePrinter(device);
  return {0, code};
}

}  // namespace

LONG captureAlerts(Reserved, Device device, const DWORD* mask, HWND window, Reserved) {
  TraceScope trace(category::kLegacyClient, [=] {
    return StringBuilder("BceCaptureAlerts() handle=")
           << device << ", hwnd=" << static_cast<const void*>(window);
  });
  return withSession(trace, [&](Session& session) {
    if (!mask) return finish(trace, kFail);
    CriticalSectionLock lock(session.opensLock);
    auto [openCode, code] = openAndRegister(session.client, device, [&] {
      // The first alert may come at once.
      Target before = setTarget({session.client.getOwnId(), window});
      int failure =
          session.client.registerForAlertsPrinter(device, static_cast<LONG>(translateMask(*mask)), &onAlert);
      if (failure) setTarget(before);
      return failure;
    });
    if (openCode) {
      trace.log([=, openCode = openCode] { return StringBuilder(" openPrinter() failed, rc=") << openCode; });
      trace.setResult("DEVERR_INVHANDLE" + std::to_string(openCode));
      return kInvalidHandle;
    }
    if (code) {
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
  auto work = [&](Session& session) {
    auto report = [&](const char* text, int code) {
      if (code) trace.log([=] { return StringBuilder(text) << code; });
    };
    KivClient& client = session.client;
    CriticalSectionLock lock(session.opensLock);
    auto opens = session.opens.find(device);
    if (opens == session.opens.end() || opens->second.captures == 0) return finish(trace, kInvalidHandle);
    bool isLast = --opens->second.captures == 0;
    if (isLast)
      report(" unregisterForAlertsPrinter() failed, errorCode=", client.unregisterForAlertsPrinter(device));
    report(" closePrinter() failed, rc=", client.closePrinter(device));
    if (isLast) {
      report(" unregisterForNotificationsPrinter() failed, errorCode=",
             client.unregisterForNotificationsPrinter(device));
      for (; opens->second.forJobs > 0; --opens->second.forJobs)
        report(" 2nd closePrinter() failed, rc=", client.closePrinter(device));
      session.opens.erase(opens);
    }
    return finish(trace, kOkay);
  };
  return withSession(trace, work, "BceReleaseAlerts() kivClient = NULL");
}

LONG setJobControlMode(Reserved, Device device, DWORD mode, Reserved) {
  constexpr DWORD kEnd = 1, kBegin = 2, kRefused = 0x80;
  constexpr LONG kAllCategories = -1;
  auto trace = traceCall("BceSetJobControlMode() handle=", device);
  return withSession(trace, [&](Session& session) {
    KivClient& client = session.client;
    CriticalSectionLock lock(session.opensLock);
    if (mode == kRefused) return finish(trace, kFail);
    if (mode == kBegin) {
      auto [openCode, code] = openAndRegister(client, device, [&] {
        return client.registerForNotificationsPrinter(device, kAllCategories, &onNotification);
      });
      if (openCode) return finish(trace, kInvalidHandle);
      if (code == ERROR_SUCCESS) ++session.opens[device].forJobs;
      return finish(trace, translate(code, {{ERROR_INVALID_FUNCTION, kInvalidHandle},
                                            {ERROR_FILE_NOT_FOUND, kConnect}}));
    }
    if (mode != kEnd) return finish(trace, kOkay);
    int code = client.unregisterForNotificationsPrinter(device);
    if (code == ERROR_INVALID_FUNCTION)
      trace.log(
          " unregisterForNotifications() rc=ERROR_INVALID_FUNCTION,                     mapping to "
          "ERROR_SUCCESS");
    // The program's own opens stay.
    auto opens = session.opens.find(device);
    if (opens != session.opens.end())
      for (; opens->second.forJobs > 0; --opens->second.forJobs) client.closePrinter(device);
    return finish(trace, code == ERROR_FILE_NOT_FOUND ? kConnect : kOkay);
  });
}

}  // namespace kiv::bce
