#pragma once
#include <map>
#include <set>

#include "api/IKiv.h"
#include "framework/base/CriticalSection.h"
#include "framework/base/StringBuilder.h"
#include "framework/libraries/ComInitialize.h"

namespace kiv {

/// Who gets one kind of event. The system library calls the host's plain functions with the id of a client;
/// here stands the client's sink in his own process. A client has one sink for a kind of event, whatever the
/// number of his devices.
///
/// A delivery waits for the client: at most two attempts, and 2 seconds behind each failure. One whose process
/// is gone loses his place, or every event of his devices would cost 4 seconds for ever.
class EventClients {
public:
  /// With their callbacks for the system library.
  static EventClients alerts, notifications, asyncData, reports;
  static AlertCallback onAlert;
  static NotificationCallback onNotification;
  static AsyncDataCallback onAsyncData;
  static ReportCallback onReport;

  /// Takes a reference on the sink. It replaces an earlier one.
  void add(LONG clientId, DWORD handle, IUnknown* sink);
  /// Keeps an earlier one.
  void addFirst(LONG clientId, DWORD handle, IUnknown* sink);
  /// The sink goes with the client's last device.
  void remove(LONG clientId, DWORD handle);
  /// At the host's end, when threads of the system library may still deliver.
  void clear();

private:
  struct Client {
    ComPointer<IEvents> sink;
    std::set<DWORD> devices;
  };

  /// `send` calls the sink, `describe` tells what failed for the log.
  template <class Send, class Describe>
  void notify(LONG clientId, Send send, Describe describe);
  ComPointer<IEvents> find(LONG clientId);
  void forget(LONG clientId, IEvents* sink);

  CriticalSection lock_;  // guards the clients; never held while one is called, or let go
  std::map<LONG, Client> clients_ GUARDED_BY(lock_);
};

}  // namespace kiv
