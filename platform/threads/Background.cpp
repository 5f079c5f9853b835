/*
 * Launches programs whose streams lead away from the terminal, and waits for them on threads
 * nobody joins. startInBackground picks the descriptors and hands them to Child, which copies them
 * into the new process. letRun then takes over ownership of that Child.
 */
#include "platform/threads/Background.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <cerrno>
#include <thread>

#include "platform/base/Root.h"

namespace platform {

static Descriptor openErrorLog() {
  // Everybody may put things in that folder: neither a link nor a pipe that nobody reads will do.
  constexpr int kSafely = O_WRONLY | O_APPEND | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC;
  std::string path = runPath("errors.log");
  Descriptor log(open(path.c_str(), kSafely));
  // A link or a pipe without a reader fails with another error than ENOENT, and the caller falls
  // back to /dev/null.
  if (log || errno != ENOENT) return log;
  log = Descriptor(open(path.c_str(), kSafely | O_CREAT, 0666));
  // The umask takes bits away from the mode given to open, but not from this one.
  if (log) fchmod(log, 0666);
  return log;
}

std::unique_ptr<Child> startInBackground(const Command& command, std::vector<std::string> variables,
                                         std::vector<int> files) {
  Descriptor nothing(open("/dev/null", O_RDWR | O_CLOEXEC)), errors = openErrorLog();
  return std::make_unique<Child>(command.file, command.words,
                                 Child::Surroundings{.variables = std::move(variables),
                                                     .input = nothing,
                                                     .output = nothing,
                                                     .errors = errors ? errors : nothing,
                                                     .files = std::move(files),
                                                     .detached = true});
}

void letRun(std::unique_ptr<Child> child, std::function<void(DWORD)> ended) {
  // If no thread can be made, the exception destroys the moved child, which kills the program.
  std::thread([child = std::move(child), ended = std::move(ended)]() mutable {
    DWORD code = child->exitCode();
    child.reset();  // who sees the end finds nothing left of it
    ended(code);
  }).detach();
}

}  // namespace platform
