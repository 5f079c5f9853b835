/*
 * Runs a program with posix_spawn and collects its end exactly once. The constructor lays out
 * descriptors, signal mask and variables in a SpawnPlan, and adds the file through which the child
 * reports its full code. Later everything turns on code_: while it is empty the process has not
 * been collected and may be waited for or killed, afterwards its id is left alone.
 */
#include "platform/threads/Child.h"

#include <poll.h>
#include <spawn.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <system_error>

namespace platform {
namespace {

// Whoever started this process may have left the signal ignored, and then Linux tells no child's end.
[[maybe_unused]] const auto inherited = std::signal(SIGCHLD, SIG_DFL);

/// What posix_spawn wants to know, given back by the destructor.
class SpawnPlan {
public:
  SpawnPlan() {
    posix_spawnattr_init(&attributes);
    posix_spawn_file_actions_init(&files);
  }
  ~SpawnPlan() {
    posix_spawn_file_actions_destroy(&files);
    posix_spawnattr_destroy(&attributes);
  }
  SpawnPlan(const SpawnPlan&) = delete;

  /// The child has `file` open under that number.
  void hand(int file, int number) {
    // A negative file leaves the child with what this process has under that number.
    if (file >= 0) posix_spawn_file_actions_adddup2(&files, file, number);
  }

  posix_spawnattr_t attributes;
  posix_spawn_file_actions_t files;
};

// The pointers borrow from the texts, which must outlive the array unchanged. The null at the end
// is what exec expects.
std::vector<char*> asArray(const std::vector<std::string>& texts) {
  std::vector<char*> array;
  for (auto& text : texts) array.push_back(const_cast<char*>(text.c_str()));
  array.push_back(nullptr);
  return array;
}

// Given variables win over inherited ones. The name is compared with its "=": a given "A=1" hides
// an own "A=2", but not "AB=3".
std::vector<std::string> withOwnVariables(std::vector<std::string> variables) {
  size_t given = variables.size();
  for (char** own = environ; *own; ++own) {
    std::string_view name(*own, std::string_view(*own).find('=') + 1);
    if (std::none_of(variables.begin(), variables.begin() + given,
                     [&](auto& v) { return v.starts_with(name); }))
      variables.push_back(*own);
  }
  return variables;
}

}  // namespace

Child::Child(const std::string& file, const std::vector<std::string>& words,
             const Surroundings& surroundings) {
  SpawnPlan plan;
  plan.hand(surroundings.input, STDIN_FILENO);
  plan.hand(surroundings.output, STDOUT_FILENO);
  plan.hand(surroundings.errors, STDERR_FILENO);
  // Copying a descriptor onto its own number clears its close-on-exec flag in the child, so it
  // survives there.
  for (int file : surroundings.files) plan.hand(file, file);
  plan.hand(codeFile_.file(), codeFile_.file());
  sigset_t none;
  // Signals blocked in the calling thread would otherwise stay blocked in the new program.
  sigemptyset(&none);
  posix_spawnattr_setsigmask(&plan.attributes, &none);
  posix_spawnattr_setflags(&plan.attributes,
                           POSIX_SPAWN_SETSIGMASK | (surroundings.detached ? POSIX_SPAWN_SETSID : 0));

  auto variables = surroundings.variables;
  variables.push_back(codeFile_.variable());
  variables = withOwnVariables(std::move(variables));
  int error = posix_spawn(&id_, file.c_str(), &plan.files, &plan.attributes, asArray(words).data(),
                          asArray(variables).data());
  // posix_spawn returns its error instead of setting errno. As the constructor throws, no
  // destructor will use the unset id_.
  if (error) throw std::system_error(error, std::generic_category(), file);
}

Child::~Child() {
  kill();
  exitCode();
}

bool Child::waitForEnd(std::chrono::milliseconds limit) {
  if (code_) return true;
  Descriptor process(static_cast<int>(syscall(SYS_pidfd_open, id_, 0)));
  // A pidfd becomes readable at the end without collecting the process, so exitCode can still do
  // that.
  pollfd end{process, POLLIN, 0};
  return poll(&end, 1, static_cast<int>(limit.count())) > 0;
}

DWORD Child::exitCode() {
  siginfo_t end{};
  // Only an interrupted wait is repeated. After another failure `end` is still zeroed, which read
  // turns into 128.
  while (!code_)
    if (waitid(P_PID, id_, &end, WEXITED) == 0 || errno != EINTR) code_ = codeFile_.read(end);
  return *code_;
}

void Child::kill() {
  // Until it is collected, Linux gives the id to no other process, so the signal cannot hit a
  // stranger.
  if (!code_) ::kill(id_, SIGKILL);
}

}  // namespace platform
