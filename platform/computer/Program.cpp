#include "platform/computer/Program.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <ctime>
#include <stdexcept>

#include "platform/computer/TestProgram.h"
#include "platform/threads/Child.h"
#include "platform/threads/CommandLine.h"

namespace platform {

using std::chrono::milliseconds;
using std::chrono::steady_clock;

struct Program::State {
  std::string commandLine;
  Descriptor input;   // a socket or a terminal: writing to a program that has ended must not end this one
  Descriptor output;  // a file: a program may write what it likes and waits for no reader
  std::unique_ptr<Child> child;

  [[noreturn]] void complain(const std::string& what) const {
    throw std::runtime_error("\"" + commandLine + "\" " + what);
  }
};

/// Where a person types, and where the program reads it.
static bool openTerminal(int ends[2]) {
  char name[64];
  ends[0] = posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC);
  return ends[0] >= 0 && unlockpt(ends[0]) == 0 && ptsname_r(ends[0], name, sizeof name) == 0 &&
         (ends[1] = open(name, O_RDWR | O_NOCTTY | O_CLOEXEC)) >= 0;
}

Program::Program(const std::string& commandLine, const std::string& root, const std::string& settings,
                 bool atTerminal)
    : state_(new State{commandLine, Descriptor(), Descriptor(memfd_create("output", MFD_CLOEXEC)), nullptr}) {
  Command command = TestProgram::command(commandLine);
  if (command.file.empty()) command = findProgram(commandLine, root);
  if (command.file.empty()) state_->complain("names no program on this computer");
  int ends[2];
  bool hasInput =
      atTerminal ? openTerminal(ends) : socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) == 0;
  if (!state_->output || !hasInput) state_->complain("cannot start: too many open files");
  state_->input = Descriptor(ends[0]);
  Descriptor itsInput(ends[1]);
  state_->child =
      std::make_unique<Child>(command.file, command.words,
                              Child::Surroundings{.variables = {"WINROOT=" + root, "WINCONF=" + settings},
                                                  .input = itsInput,
                                                  .output = state_->output});
}

Program::~Program() = default;
Program::Program(Program&&) noexcept = default;

uint32_t Program::id() const {
  return state_->child->id();
}

bool Program::isRunning() {
  return !state_->child->waitForEnd(milliseconds(0));
}

std::chrono::nanoseconds Program::processorTime() const {
  clockid_t clock;
  timespec used;
  if (clock_getcpuclockid(static_cast<pid_t>(id()), &clock) != 0 || clock_gettime(clock, &used) != 0)
    state_->complain("has ended");
  return std::chrono::seconds(used.tv_sec) + std::chrono::nanoseconds(used.tv_nsec);
}

uint32_t Program::wait(milliseconds limit) {
  if (!state_->child->waitForEnd(limit)) state_->complain("has not ended; its output: " + output());
  return state_->child->exitCode();
}

void Program::kill() {
  state_->child->kill();
  state_->child->exitCode();
}

uint32_t Program::end() {
  ::kill(static_cast<pid_t>(id()), SIGTERM);
  return wait();
}

void Program::halt() {
  ::kill(static_cast<pid_t>(id()), SIGSTOP);
}

void Program::goOn() {
  ::kill(static_cast<pid_t>(id()), SIGCONT);
}

std::string Program::output() {
  std::string text;
  char part[4096];
  for (ssize_t size; (size = pread(state_->output, part, sizeof part, text.size())) > 0;)
    text.append(part, size);
  return text;
}

void Program::waitForOutput(const std::string& text, milliseconds limit) {
  waitForOutput(text, 0, limit);
}

void Program::waitForOutput(const std::string& text, size_t begin, milliseconds limit) {
  auto end = steady_clock::now() + limit;
  for (bool isLast = false; output().find(text, begin) == std::string::npos;) {
    if (isLast) state_->complain("has not written \"" + text + "\" but: " + output());
    isLast = state_->child->waitForEnd(milliseconds(1)) || steady_clock::now() > end;
  }
}

void Program::order(const std::string& line) {
  size_t before = output().size();
  tell(line);
  waitForOutput("done: " + line + '\n', before, std::chrono::seconds(60));
}

void Program::tell(const std::string& line) {
  std::string whole = line + "\n";
  ssize_t taken = isatty(state_->input) ? write(state_->input, whole.data(), whole.size())
                                        : send(state_->input, whole.data(), whole.size(), MSG_NOSIGNAL);
  if (taken != static_cast<ssize_t>(whole.size())) state_->complain("takes no input");
}

}  // namespace platform
