#include "platform/computer/Computer.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <iterator>
#include <system_error>

#include "platform/files/Paths.h"
#include "platform/laws/ClockControl.h"
#include "platform/laws/Descriptor.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

std::string contentOf(const fs::path& path) {
  std::ifstream file(path);
  return std::string(std::istreambuf_iterator<char>(file), {});
}

// In one step, so that no program ever starts on half of it; and a running one keeps the file that it has.
template <class Write>
void replace(const fs::path& path, Write write) {
  fs::path fresh = path.string() + ".new";
  write(fresh);
  fs::rename(fresh, path);
}

void endProcess(pid_t id) {
  Descriptor process(static_cast<int>(syscall(SYS_pidfd_open, id, 0)));
  pollfd end{process, POLLIN, 0};
  if (process && ::kill(id, SIGKILL) == 0) poll(&end, 1, -1);
}

fs::path makeTemporaryFolder() {
  std::string folder = fs::temp_directory_path() / "computer-XXXXXX";
  if (!mkdtemp(folder.data())) throw std::system_error(errno, std::generic_category(), folder);
  return folder;
}

/// Ends what has been started on the computer, however indirectly.
void switchOff(const fs::path& root) {
  std::string mark = "WINROOT=" + root.string() + '\0';
  for (bool found = true; found;) {
    found = false;
    for (auto& process : fs::directory_iterator("/proc")) {
      pid_t id = std::atoi(process.path().filename().c_str());
      if (id == 0 || id == getpid() || contentOf(process.path() / "environ").find(mark) == std::string::npos)
        continue;
      endProcess(id);
      found = true;
    }
  }
}

}  // namespace

// From the first constructor's end on, the destructor cleans up also when this one fails.
Computer::Computer() : Computer(makeTemporaryFolder()) {
  isTemporary_ = true;
  fs::permissions(root_, fs::perms(0755));  // other users work on it too
  makeComputer(root_);
  setClockSpeed(1);  // a process never asks again for a clock that was not there at its start
}

Computer::~Computer() {
  if (!isTemporary_) return;
  switchOff(root_);
  std::error_code ignored;
  fs::remove_all(root_, ignored);
}

Computer& Computer::own() {
  static Computer own(platform::root());
  return own;
}

fs::path Computer::file(const std::string& windowsPath) const {
  return linuxPath(windowsPath, root_);
}

void Computer::install(const std::string& built, const std::string& deliveredName) {
  fs::path source = fs::path(built).extension() == ".dll" ? HOUSE_MODULES : HOUSE_PROGRAMS;
  replace(file("C:\\WINDOWS\\system32\\" + deliveredName), [&](const fs::path& fresh) {
    fs::copy_file(source / built, fresh, fs::copy_options::overwrite_existing);
  });
}

void Computer::set(const std::string& name, const std::string& value) {
  fs::path path = root_ / "computer.conf";
  std::ifstream old(path);
  replace(path, [&](const fs::path& fresh) {
    std::ofstream file(fresh);
    for (std::string line; std::getline(old, line);)
      if (!line.starts_with(name + "=")) file << line << '\n';
    file << name << '=' << value << '\n';
  });
}

void Computer::importRegistry(const std::string& text) {
  std::string name = "C:\\WINDOWS\\import.reg";  // where only administrators can put a file
  std::ofstream(file(name)) << text;
  uint32_t code = start("regedit /s /i " + name).wait();
  fs::remove(file(name));
  if (code) throw std::runtime_error("regedit ended with " + std::to_string(code));
}

void Computer::jumpClock(std::chrono::milliseconds by) {
  platform::jumpClock(root_, by);
}

void Computer::setClockSpeed(double speed) {
  platform::setClockSpeed(root_, speed);
}

Program Computer::start(const std::string& commandLine, const std::string& settings) {
  return Program(commandLine, root_, settings);
}

}  // namespace platform
