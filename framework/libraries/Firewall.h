#pragma once
#include <netfw.h>

#include <functional>
#include <string>

namespace kiv {

/// Windows' own firewall, on the systems that have one: XP from its second service pack on, Server 2003 from its first.
/// Its objects live in an apartment of their own kind, so each call has a thread of its own and waits for it.
class Firewall {
public:
  static bool isAvailable();
  /// Whether there is a profile that could be changed.
  static bool isModificationAllowed();

  // They answer 0 or a Win32 code: 50 on a system without a firewall that we know, 1359 when it has no profile.

  static int openPort(const std::string& name, NET_FW_IP_PROTOCOL protocol, LONG port);
  /// False for a port that is closed, or not listed.
  static int isPortOpen(NET_FW_IP_PROTOCOL protocol, LONG port, bool& isOpen);
  /// Lists a program by its path, in place of an entry that it has already. Without a path it is this one.
  static int authorizeApplication(const std::u16string& path, const std::u16string& name, bool enabled);
  /// Both are false for a program that is not listed.
  static int getApplicationStatus(const std::u16string& path, bool& enabled, bool& present);

private:
  /// Takes a step with the current profile; 1359 when there is none, else what the step answers.
  static int runWithCurrentProfile(const std::function<HRESULT(INetFwProfile& profile)>& step);
};

}  // namespace kiv
