#pragma once
#include "core/device/ClientList.h"
#include "core/device/PerDevice.h"
#include "framework/base/Exception.h"

namespace kiv {

/// The clients of all button panels, for one kind of event.
///
/// The clients of a panel are called under its lock: whoever has unregistered on another thread is never
/// called again, and may unload his callback. It is a lock for each panel, since a client may well open
/// another one when he is called. See core.h for its place among the others.
template <class Registration>
class HidClients {
public:
  void add(DWORD handle, const Registration& client) {
    std::shared_ptr<Panel> panel = panels_.get(handle);
    CriticalSectionLock lock(panel->lock);
    panel->clients.add(client);
  }
  void remove(DWORD handle, LONG clientId) {
    std::shared_ptr<Panel> panel = panels_.find(handle);
    if (!panel) return;
    CriticalSectionLock lock(panel->lock);
    panel->clients.remove(clientId);
  }

  /// Calls `tell` for each client of the panel. It may change the registrations: who leaves meanwhile is not
  /// told any more, and who comes not yet. `fail` hears of those who raise a Win32Exception; they are removed
  /// at the end.
  template <std::invocable<Registration&> Tell, std::invocable<const Registration&, const Exception&> Fail>
  void forEach(DWORD handle, Tell tell, Fail fail) {
    std::shared_ptr<Panel> panel = panels_.find(handle);  // the library may end while a client takes his time
    if (!panel) return;
    CriticalSectionLock lock(panel->lock);
    std::vector<LONG> failed;
    panel->clients.forEach([&](Registration& client) {
      try {
        tell(client);
      } catch (const Win32Exception& failure) {
        fail(client, failure);
        failed.push_back(client.clientId);
      }
    });
    for (LONG clientId : failed) panel->clients.remove(clientId);
  }

private:
  struct Panel {
    CriticalSection lock;  // held while the clients are called or change
    ClientList<Registration> clients;
  };

  PerDevice<Panel> panels_;
};

}  // namespace kiv
