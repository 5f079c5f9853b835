#pragma once
#include <windows.h>

#include <string>

namespace kiv {

// Who may start and call the host from other computers: lists that Windows keeps in the registry. `set` gives the
// principal, an account or a group, these rights, or with `permit` false denies them; without `set` all that
// stands there about him goes. Failures change nothing, and nobody is told.

void changeMachineLaunchRestriction(const std::string& principal, bool set, bool permit, DWORD rights);
/// The application's id may be given without its braces.
void changeAppIdLaunchPermission(const std::string& appId, const std::string& principal, bool set,
                                 bool permit, DWORD rights);
void changeAppIdAccessPermission(const std::string& appId, const std::string& principal, bool set,
                                 bool permit, DWORD rights);

}  // namespace kiv
