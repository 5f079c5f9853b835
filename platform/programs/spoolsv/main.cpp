// spoolsv     prints this computer's documents; run by an administrator, in the foreground
//
// Documents lie in spool/ of the computer, so it may end at any moment: what was not printed is printed when it runs
// again. SIGTERM, SIGINT and SIGHUP let it write down first what may be in the printer.

#include <malloc.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <exception>
#include <thread>
#include <utility>

#include "platform/base/Root.h"
#include "platform/programs/spoolsv/SpoolService.h"
#include "platform/services/ServiceManager.h"
#include "platform/spooler/PrintKey.h"

using namespace platform;

static int complain(const char* what) {
  fprintf(stderr, "spoolsv: %s\n", what);
  return 1;
}

/// Nobody waits long for that, whatever keeps the disk or the list of documents; and a second signal ends it at once.
static void endWhenTold(SpoolService& service) {
  constexpr unsigned kPatience = 2;  // seconds
  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGTERM, SIGINT, SIGHUP}) {
    struct sigaction now;
    if (sigaction(signal, nullptr, &now) == 0 && now.sa_handler != SIG_IGN) sigaddset(&ends, signal);
  }
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // no thread that begins later gets them either
  std::thread([&service, ends] {
    int signal;
    sigwait(&ends, &signal);
    pthread_sigmask(SIG_UNBLOCK, &ends, nullptr);
    alarm(kPatience);
    const auto standstill = service.end();
    std::raise(signal);
  }).detach();
}

int main(int count, char**) try {
  if (count > 1)
    return puts("spoolsv: prints this computer's documents. It takes no options; see spool --help."), 0;
  if (!isAdministrator()) return complain("only an administrator of this computer can run it");
  if (Conversation::with(kSpooler).isOpen()) return complain("it runs already");
  if (MachineKey(printPath("Printers")).code()) return complain("the registry cannot be read");
  std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow any more is like a full disk, and not the end
  // Each call has a thread of its own, and dozens of heaps would keep what such threads have once needed. Large pieces
  // of documents go back at once.
  mallopt(M_ARENA_MAX, 2);
  mallopt(M_MMAP_THRESHOLD, 256 << 10);
  SpoolService service(root() + "/spool");
  endWhenTold(service);
  Descriptor calls = listenAs(kSpooler);
  if (!calls) return complain(strerror(errno));
  // A service that belongs to whoever needs it first would keep the printer from all others.
  if (Descriptor names = openServiceManager())
    std::thread([names = std::move(names)] { manageServices(names); }).detach();
  // Callers are answered before the first monitor starts, for monitors are among them.
  std::thread([&] { service.start(); }).detach();
  puts("ready");
  fflush(stdout);
  for (;;) service.welcome(acceptFrom(calls));
} catch (const std::exception& error) {
  return complain(error.what());
}
