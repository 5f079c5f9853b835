#pragma once
#include "api/Callbacks.h"
#include "framework/base/Data.h"

namespace kiv {

/// One client's registration for alerts (AlertCallback) or scan data (AsyncDataCallback).
template <class Callback>
struct ClientCallback {
  ClientCallback(LONG clientId, DWORD mask, Callback* callback)
      : mask(mask), clientId(clientId), callback(callback) {}

  DWORD mask;  // of the alerts or kinds of data that the client wants
  LONG clientId;
  Callback* callback;
};

struct NotificationRegistration {
  LONG clientId;
  DWORD category;
  DWORD lastId;  // delivered last; 0 in a new registration
  NotificationCallback* callback;
  Data* payload;  // lives only during the call
};

struct ReportRegistration {
  LONG clientId;
  ReportCallback* callback;
};

}  // namespace kiv
