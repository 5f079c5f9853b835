#include "bce/Callbacks.h"

#include "api/Events.h"
#include "bce/AlertDesk.h"
#include "bce/Frame.h"
#include "bce/Ports.h"
#include "bce/StatusWindowAlert.h"
#include "framework/base/Lowercase.h"
#include "protocols/npa/CpdPrinterAlert.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv::bce {
namespace {

constexpr struct {
  DWORD id;
  const char* text;
  Message message = {};
  DWORD status = 0;
} kNotifications[] = {
    {PRINTER_PRINTING_AND_OKAY, " id=PRINTER_PRINTING_AND_OKAY", kPrinterStatus, 1},
    {PRINTER_PRINTING_AND_ERROR, " id=PRINTER_PRINTING_AND_ERROR", kPrinterStatus, 3},
    {PRINTER_IDLE_AND_OKAY, " id=PRINTER_IDLE_AND_OKAY", kPrinterStatus, 0},
    {NOTIFICATION_START_JOB_REQUESTED, " id=NOTIFICATION_START_JOB_REQUESTED, not sent to client"},
    {NOTIFICATION_FIRST_WRITE, " id=NOTIFICATION_FIRST_WRITE, not sent to client"},
    {NOTIFICATION_END_JOB_REQUESTED, " id=NOTIFICATION_END_JOB_REQUESTED, not sent to client"},
    {NOTIFICATION_JOB_CANCELED, " id=NOTIFICATION_JOB_CANCELED, not sent to client"},
    {NOTIFICATION_TRUE_END_OF_JOB, " id=NOTIFICATION_TRUE_END_OF_JOB", kTrueEndOfJob, 1}};

/// A window that is gone misses it.
void post(HWND window, Message message, DWORD high, DWORD handle, LPARAM lParam = 0) {
  PostMessageA(window, message, WPARAM{high} << 16 | static_cast<Device>(handle), lParam);
}

/// The alert without its packet's header is what the program can ask for.
void postAlert(HWND window, Message message, DWORD handle, const Data& alert) {
  constexpr size_t kHeader = 5;
  post(window, message, keepAlert(Data(alert.data() + kHeader, alert.size() - kHeader)), handle);
}

template <class Scope>
int takeCpdAlert(Scope& trace, HWND window, DWORD handle, const Data& alert) {
  trace.log(" CpdPrinter");
  if (!CpdPrinterAlert::isValid(alert)) {
    trace.log(" Invalid alert data");
    return ERROR_INVALID_PARAMETER;
  }
  trace.setResult("ERROR_SUCCESS");
  if (CpdPrinterAlert::isCancelAcknowledged(alert)) {
    trace.log(" got Print Resync Alert - consuming it...");
    return ERROR_SUCCESS;
  }
  bool isPor = CpdPrinterAlert::isPorAlert(alert);
  trace.log([=] {
    return StringBuilder(isPor ? " POR alert, posting WM_BCE_DSA to hwnd="
                               : " Posting WM_BCE_CPD_STATUSCHANGE to hwnd=")
           << static_cast<const void*>(window);
  });
  postAlert(window, isPor ? kDsa : kCpdStatusChange, handle, alert);
  return ERROR_SUCCESS;
}

int takeAlert(DWORD handle, const Data& alert) {
  TraceScope trace(category::kLegacyClient, [&] {
    return StringBuilder("BceAlertCallback() handle=") << handle << ", Alert=" << alert;
  });
  auto fail = [&](const char* complaint) {
    if (complaint) log(category::kLegacyClient, kLogError, complaint);
    return finish(trace, kFail);
  };
  KivClient* client = lookAtClient();
  if (!client) return fail("kivClient=NULL.");
  HWND window = findWindow(client->getOwnId());
  if (!window) {
    log(category::kLegacyClient, kLogError, "No clients want this alert.");
    trace.setResult("ERROR_SUCCESS");
    return ERROR_SUCCESS;
  }
  char device[20] = "";
  LONG length = 0;
  if (client->getStringPrinter(handle, property::kDevice, device, LONG{sizeof device}, &length))
    return fail(nullptr);
  std::string kind = toLower(device);
  if (kind == "cpdprinter") return takeCpdAlert(trace, window, handle, alert);
  if (kind != "bpdprinter") return fail("not a valid cpd or bpd printer.");
  trace.log(" BpdPrinter");
  Message message;
  if (statusWindowAlert(alert, message)) postAlert(window, message, handle, alert);
  return ERROR_SUCCESS;
}

int takeNotification(DWORD handle, DWORD category, DWORD id) {
  TraceScope trace(category::kLegacyClient, [=] {
    return StringBuilder("BceNotificationCallback() handle=")
           << handle << " category=" << category << " notification=" << id;
  });
  KivClient* client = lookAtClient();
  if (!client) {
    log(category::kLegacyClient, kLogError, "kivClient=NULL.");
    return finish(trace, kFail);
  }
  HWND window = findWindow(client->getOwnId());
  if (!window) {
    trace.setResult("0, No clients are registered for alerts, so we cannot send notifications.");
    return ERROR_SUCCESS;
  }
  if (category != PRINTER_NOTIFICATIONS) return ERROR_SUCCESS;
  auto known = std::begin(kNotifications);
  while (known != std::end(kNotifications) && known->id != id) ++known;
  if (known == std::end(kNotifications)) {
    trace.log(" id=unknown");
    return ERROR_SUCCESS;
  }
  trace.log(known->text);
  if (known->message == Message{}) return ERROR_SUCCESS;
  DWORD portType = known->message == kTrueEndOfJob ? getPortType(*client, static_cast<Device>(handle)) : 0;
  trace.log([=] { return StringBuilder(" Posting message to hwnd=") << static_cast<const void*>(window); });
  post(window, known->message, known->status, handle, portType);
  return ERROR_SUCCESS;
}

}  // namespace

int onAlert(DWORD handle, const BYTE* alert, DWORD size, LONG) {
  return answer([=] { return takeAlert(handle, Data(alert, size)); });
}

int onNotification(DWORD handle, DWORD category, DWORD id, const BYTE*, DWORD, LONG) {
  return answer([=] { return takeNotification(handle, category, id); });
}

}  // namespace kiv::bce
