#pragma once

namespace kiv {

// The host as a service, "vr___device" for the product "vr__", on the systems that have services. The answers
// are 0 or Win32 codes; failures go to the fallback log as well.

/// Creates the service, once.
int installComService();
/// Stops it first; after 10 seconds it goes all the same, and the answer is 1460.
int uninstallComService();

/// Runs the server until the service is stopped.
int runService();

}  // namespace kiv
