#pragma once
#include "api/Callbacks.h"
#include "host/Outbox.h"

namespace kiv {

/// Where the system library's events go. It calls plain functions with the id of a client; here stand the connections,
/// and the one that was given that id gets the event. The functions run on the devices' threads and only leave a copy
/// in the connection's outbox. But for a scanner's data, that takes no time.
class EventClients {
public:
  // For the system library. They always answer 0.

  static AlertCallback onAlert;
  static NotificationCallback onNotification;
  static AsyncDataCallback onAsyncData;
  static ReportCallback onReport;

  static void add(const std::shared_ptr<Outbox>& connection);
  static void remove(const std::shared_ptr<Outbox>& connection);

  // Whose scan it is: he gets all of it, however long that takes, and clients of other accounts do not get the picture.

  /// Makes the call that starts it, and answers its code.
  static LONG startScan(DWORD scanner, LONG owner, const std::function<LONG()>& start);
  static void endScan(DWORD scanner);

  /// At the host's end, when threads of the system library may still deliver.
  static void close();
};

}  // namespace kiv
