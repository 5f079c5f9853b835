#pragma once
#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/include/winsvc.h"
#include "platform/sockets/Conversation.h"
#include "platform/sockets/Visitors.h"

namespace platform {

/// This process as the service that it was started to be.
///
///   start --> main function on its thread --> first status --> controls, on the dispatcher's thread --> stopped
class ServiceProcess {
public:
  /// Tells a child which service it is, and under which numbers it has the two files of Services.h open.
  static std::string variable(const std::string& name, int state, int controls);

  /// Null in a process that was started otherwise.
  static ServiceProcess* instance();

  /// Returns when the service has stopped. False when it has done so before.
  bool run(LPSERVICE_MAIN_FUNCTIONA main);
  void setHandler(LPHANDLER_FUNCTION handler) { handler_ = handler; }
  bool report(const SERVICE_STATUS& status);

private:
  ServiceProcess(std::string name, int state, int controls);
  static DWORD WINAPI callMain(LPVOID self);

  /// Who has called and not said yet what he wants. Nobody waits for him.
  struct Caller {
    Conversation conversation;
    std::shared_ptr<void> place;
  };
  void welcome(Conversation caller);
  /// One who has said something.
  void serve(size_t caller);
  bool mayControl(const Conversation& caller, DWORD control) const;
  /// Whether there is one for everybody, or who starts it. An ordinary user's own would keep its devices from that.
  bool isInTheWay() const;

  std::string name_;
  Descriptor state_;
  Descriptor controls_;
  Descriptor changed_;  // can be read from when a status has been reported
  Visitors visitors_;
  std::vector<Caller> callers_;   // of the dispatcher's thread
  bool isManagerSilent_ = false;  // it was there before this service, and has not answered who needed one
  LPSERVICE_MAIN_FUNCTIONA main_ = nullptr;
  std::atomic<LPHANDLER_FUNCTION> handler_ = nullptr;
  std::atomic<DWORD> current_ = SERVICE_START_PENDING;
  std::atomic<DWORD> accepted_ = 0;
};

}  // namespace platform
