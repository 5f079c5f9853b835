#pragma once
#include <windows.h>

#include <string>

namespace kiv {

// Who may start and call the host from other computers: lists that Windows keeps in the registry. `set` gives the
// principal, an account or a group, these rights, or with `permit` false denies them; without `set` all that
// stands there about him goes. They answer 0, or the code of a failure, which has changed nothing.

/// Execute, the same locally and remotely, activate locally and remotely.
inline constexpr DWORD kAllComRights = 0x1F;

int changeMachineLaunchRestriction(const std::string& principal, bool set, bool permit, DWORD rights);
/// The application's id may be given without its braces.
int changeAppIdLaunchPermission(const std::string& appId, const std::string& principal, bool set, bool permit,
                                DWORD rights);
int changeAppIdAccessPermission(const std::string& appId, const std::string& principal, bool set, bool permit,
                                DWORD rights);

}  // namespace kiv
