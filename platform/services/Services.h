#pragma once
// Services, as the rest of the layer meets them: component activation starts one by its name.
//
//   who needs it ---> `services` or the spooler, an administrator's ---> the service's process
//        |                                                                     ^
//        +------------------ when neither of them runs ------------------------+
//
//   run/services/state/NAME      a SERVICE_STATUS, locked by the service's process as long as it is one
//   run/services/control/NAME    where that process takes its controls; open from before its start
//   run/services/manager         where that program takes names to start
//
// So nobody has to remember what runs: the kernel knows.
//
// An administrator's service is there for everybody. What another user has started himself bears his number behind its
// name, as in NAME~1000, and is there for him alone: nobody talks to a stranger who has taken a service's name. It ends
// by itself as soon as there is an administrator's, or a program that starts one.

#include <unistd.h>

#include <array>
#include <string>

#include "platform/base/Inner.h"
#include "platform/include/winsvc.h"

namespace platform {

/// Starts the service unless it runs, and returns when it does. Answers a code: 1060 for one that does not exist,
/// 1053 when it has ended at once or takes more than 30 s. Any user may start what an administrator has installed.
PLATFORM_INNER DWORD startService(const std::string& name);

/// The same, but always as a child of this process, with its user's rights.
PLATFORM_INNER DWORD startServiceHere(const std::string& name);

/// Where it stands in run/ when that user has started it; names are the same in any case.
std::string servicePath(const char* folder, const std::string& name, uid_t starter = geteuid());

/// Whose services this process's user sees, in this order.
inline std::array<uid_t, 2> serviceStarters() {
  return {0, geteuid()};
}

inline constexpr char kServiceManager[] = "services/manager";

/// How long a service may take to start or to react to a control.
constexpr DWORD kServicePatience = 30'000;

}  // namespace platform
