#pragma once
// VR__zivo, the print monitor: the spooler prints through it on the system's devices. It has two parts at once:
//
//   port monitor       for the ports of our devices. A network printer's port is listed here; that of a USB printer
//                      belongs to the system's own monitor
//   language monitor   between the spooler and a port of another monitor. When the port's name is that of one of our
//                      devices, the document goes to the device; else it is passed on
//
//   Entries            what the spooler calls, a table for each family of Windows
//     PrintMonitor     one document from its start to its end
//       TrueEndOfJob   keeps it in the queue until the printer says that its last page is out
//     Discovery        which devices are ports
//     XcvCommands      what the user interface asks for
//
// It reaches the devices by two clients of the system, which Monitor has, and in no other way.
//
// Locks are held for a few steps in memory, and no client, spooler or other monitor is called under them. There are
// two exceptions: one command that adds or deletes a port runs at a time, and so does what registers for the end of
// jobs.

#include <memory>

#include "client/loader/KivClient.h"
#include "framework/base/Guarded.h"

namespace kiv {

/// What the whole module shares between its start and its end.
class Monitor {
public:
  static Monitor& getInstance();

  void setModule(HMODULE module) { module_ = module; }
  HMODULE getModule() const { return module_; }

  /// Installs the system when it is not there yet.
  void initialize();
  /// Lets the clients, the ports and the log go.
  void uninitialize();

  // The two clients of the system. Documents go through the host, as those of all programs do. To look for devices the
  // spooler has the system library itself, and needs no host. They answer 126 before the start and after the end.

  template <class Call>
  int throughHost(Call call) {
    return note(callOn(host_.get(), call));
  }
  template <class Call>
  int withoutHost(Call call) {
    return callOn(library_.get(), call);
  }
  /// Changes when a host has died: what waits for its word waits in vain.
  unsigned countLostHosts() const { return lostHosts_; }

  std::string getMonitorName() const { return monitorName_.get(); }
  std::string getPortDescription() const { return portDescription_.get(); }
  /// True once.
  bool takeFirstSearch() { return !searched_.exchange(true); }

  /// An inkjet product's monitor keeps to the ports of its own model.
  bool isInkjet() const;

private:
  template <class Call>
  static int callOn(const std::shared_ptr<KivClient>& client, Call call) {
    return client ? call(*client) : static_cast<int>(ERROR_MOD_NOT_FOUND);
  }
  int note(int code);

  HMODULE module_ = nullptr;
  Guarded<std::shared_ptr<KivClient>> host_, library_;
  Guarded<std::string> monitorName_, portDescription_;
  std::atomic<bool> searched_ = false;
  std::atomic<unsigned> lostHosts_ = 0;
};

/// The host has gone, and with it what it had of any document.
inline bool meansLostHost(int code) {
  return code == RPC_S_SERVER_UNAVAILABLE || code == RPC_S_CALL_FAILED;
}

inline Monitor& monitor() {
  return Monitor::getInstance();
}

}  // namespace kiv
