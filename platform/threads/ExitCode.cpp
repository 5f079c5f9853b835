#include "platform/threads/ExitCode.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <system_error>

namespace platform {
namespace {

constexpr char kVariable[] = "WINEXITCODE";

// With the process, because a shell script hands the file on to the programs it runs.
struct Report {
  pid_t process;
  DWORD code;
};

// Taken when the library is loaded, before this process can start children of its own.
const int reportFile = [] {
  const char* number = std::getenv(kVariable);
  if (!number) return -1;
  int file = std::atoi(number);
  unsetenv(kVariable);
  // A program in between may have closed it; then the number will soon be another file's.
  return fcntl(file, F_SETFD, FD_CLOEXEC) == 0 ? file : -1;
}();

}  // namespace

ExitCodeFile::ExitCodeFile() : file_(memfd_create("exit code", MFD_CLOEXEC)) {
  if (!file_) throw std::system_error(errno, std::generic_category());
}

std::string ExitCodeFile::variable() const {
  return std::string(kVariable) + "=" + std::to_string(file());
}

DWORD ExitCodeFile::read(const siginfo_t& end) const {
  if (end.si_code != CLD_EXITED) return 128 + end.si_status;
  Report report;
  bool isWhole = pread(file_, &report, sizeof report, 0) == sizeof report && report.process == end.si_pid;
  // A sanitizer that finds a fault in the very last step ends the process with a code of its own.
  return isWhole && (report.code & 0xFF) == static_cast<DWORD>(end.si_status) ? report.code : end.si_status;
}

void reportExitCode(DWORD code) {
  Report report{getpid(), code};
  if (reportFile >= 0 && pwrite(reportFile, &report, sizeof report, 0) < 0) return;  // then 8 bits must do
}

}  // namespace platform
