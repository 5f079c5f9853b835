#include "bce/AlertDesk.h"

#include <cstring>
#include <map>
#include <optional>

#include "bce/Frame.h"
#include "framework/base/Guarded.h"

namespace kiv::bce {
namespace {

struct Desk {
  Target target;
  WORD nextId = 0;
  std::map<DWORD, Data> alerts;
};
Guarded<Desk> theDesk;

}  // namespace

Target setTarget(const Target& target) {
  return theDesk.change([&](Desk& desk) { return std::exchange(desk.target, target); });
}

HWND findWindow(LONG clientId) {
  return theDesk.change(
      [&](Desk& desk) { return desk.target.clientId == clientId ? desk.target.window : nullptr; });
}

WORD keepAlert(const Data& alert) {
  return theDesk.change([&](Desk& desk) {
    desk.alerts[desk.nextId] = alert;
    return desk.nextId++;
  });
}

void restartAlertIds() {
  theDesk.change([](Desk& desk) { desk.nextId = 0; });
}

LONG queryAlerts(Reserved, DWORD id, Reserved, Reserved, BYTE* buffer, WORD* size) {
  TraceScope trace(category::kLegacyClient, [] {
    return StringBuilder("BceQueryAlerts()  alertId=")
           << theDesk.change([](Desk& desk) { return desk.nextId; });
  });
  auto alert = theDesk.change([&](Desk& desk) {
    auto found = desk.alerts.find(id);
    return found == desk.alerts.end() ? std::nullopt : std::optional(found->second);
  });
  if (!alert || !size) return finish(trace, kFail);
  auto length = static_cast<LONG>(alert->size());
  bool fits = buffer && *size >= length;
  *size = static_cast<WORD>(length);
  if (!fits) {
    trace.setResult("buffer size too small");
    return length;
  }
  memcpy(buffer, alert->data(), alert->size());
  return finish(trace, kOkay);
}

}  // namespace kiv::bce
