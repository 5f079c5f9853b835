#include "platform/computer/SecondProcess.h"

#include <sys/prctl.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <iostream>

#include "platform/threads/Child.h"

namespace platform {
namespace {

std::atomic<Child*> running;
volatile std::sig_atomic_t signalled = 0;

void stop(int signal) {
  signalled = signal;
  std::signal(SIGPIPE, SIG_IGN);  // Ctrl+C has also ended who reads what is said from here on
  if (Child* child = running) child->kill();
}

}  // namespace

bool SecondProcess::isThis() {
  if (!std::getenv("WINROOT")) return false;
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  return true;
}

SecondProcess::SecondProcess() {
  for (int signal : {SIGHUP, SIGINT, SIGTERM}) std::signal(signal, stop);
}

SecondProcess::~SecondProcess() {
  if (!signalled) return;
  std::signal(signalled, SIG_DFL);
  std::raise(signalled);
}

bool SecondProcess::isStopped() const {
  return signalled;
}

uint32_t SecondProcess::run(const Computer& computer, const std::vector<std::string>& words,
                            std::vector<std::string> variables) {
  if (isStopped()) return 1;
  variables.push_back("WINROOT=" + computer.root().string());
  variables.push_back("TMPDIR=" + computer.root().string());  // what libraries leave there goes, too
  Child child("/proc/self/exe", words, {.variables = std::move(variables)});
  running = &child;
  if (signalled) child.kill();  // it has come just before
  const uint32_t code = child.exitCode();
  running = nullptr;
  if (code > 1 && !isStopped()) std::cerr << words[0] << " has ended in the middle, with " << code << "\n";
  return code;
}

}  // namespace platform
