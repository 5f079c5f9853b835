// services     starts this computer's services for all its users, with the rights of the administrator who runs it
//
// It stays in the foreground. Services live on without it. The spooler does the same: without either, each starts as a
// program of the user who needs it.

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <exception>
#include <string>

#include "platform/base/Root.h"
#include "platform/services/ServiceManager.h"

using namespace platform;

static int complain(const char* what) {
  fprintf(stderr, "services: %s\n", what);
  return 1;
}

static void tell(const std::string& service, DWORD code) {
  printf("%s: %s\n", service.c_str(), code ? ("not started, " + std::to_string(code)).c_str() : "runs");
  fflush(stdout);
}

int main(int count, char**) try {
  if (count > 1)
    return puts("services: starts this computer's services for all its users. It takes no options."), 0;
  if (!isAdministrator()) return complain("only an administrator of this computer can run it");
  const Descriptor calls = openServiceManager();
  if (!calls) return complain(errno == EADDRINUSE ? "it runs already, or the spooler does" : strerror(errno));
  puts("ready");
  fflush(stdout);
  manageServices(calls, tell);
} catch (const std::exception& error) {
  return complain(error.what());
}
