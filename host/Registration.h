#pragma once

namespace kiv {

// What clients find the host by, under HKEY_CLASSES_ROOT: the class, and the library that carries the calls. The
// one form starts the host as a program, the other as a service. Failures go to the fallback log; the answers
// are 0 whatever happened.

int registerProxyCom();
int unregisterProxyCom();
int registerProxyComService();
/// Leaves the permissions that the registration gave.
int unregisterProxyComService();

}  // namespace kiv
