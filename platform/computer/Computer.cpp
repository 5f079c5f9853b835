#include "platform/computer/Computer.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <sys/un.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <system_error>

#include "platform/base/ClockControl.h"
#include "platform/base/Descriptor.h"
#include "platform/files/Paths.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

std::string contentOf(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return std::string(std::istreambuf_iterator<char>(file), {});
}

// In one step, so that no program ever starts on half of it; and a running one keeps the file that it has. A full disk
// leaves the old one.
void replace(const fs::path& path, const std::string& content, fs::perms rights = fs::perms(0644)) {
  const fs::path fresh = path.string() + ".new";
  std::ofstream file(fresh, std::ios::binary);
  if (!(file << content << std::flush)) {
    const std::error_code reason(errno, std::generic_category());
    std::error_code ignored;
    fs::remove(fresh, ignored);
    throw std::system_error(reason, path);
  }
  fs::permissions(fresh, rights);
  fs::rename(fresh, path);
}

// A test's other computers are called after its own, and go with that when the test cannot remove them any more.
fs::path makeTemporaryFolder() {
  const char* own = std::getenv("WINROOT");
  std::string folder = (own ? fs::path(own) : fs::temp_directory_path() / "computer").string() + "-XXXXXX";
  if (!mkdtemp(folder.data())) throw std::system_error(errno, std::generic_category(), folder);
  return folder;
}

/// Of a line of computer.conf: "version=98" or "version 98". Empty when it is another setting's.
std::string valueIn(const std::string& line, const std::string& name) {
  bool isIts = line.starts_with(name + '=') || line.starts_with(name + ' ');
  return isIts ? line.substr(name.size() + 1) : "";
}

// A name that the machine forgets with the process that has it. Only one can, and every computer of the machine's
// loopback network asks for it.
std::shared_ptr<void> reserve(const std::string& network) {
  Descriptor file(socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0));
  sockaddr_un name{AF_UNIX, {}};
  std::string text = "computer's network " + network;
  text.copy(name.sun_path + 1, sizeof name.sun_path - 1);
  bool isOurs = bind(file, reinterpret_cast<sockaddr*>(&name), sizeof name) == 0;
  return isOurs ? std::make_shared<Descriptor>(std::move(file)) : nullptr;
}

}  // namespace

// From the first constructor's end on, the destructor cleans up also when this one fails.
Computer::Computer() : Computer(makeTemporaryFolder()) {
  isTemporary_ = true;
  fs::permissions(root_, fs::perms(0755));  // other users work on it too
  makeComputer(root_);
  for (int number = getpid(); !network_; number += 7919) {
    std::string network =
        "127." + std::to_string(1 + number / 256 % 250) + '.' + std::to_string(number % 256) + '.';
    if ((network_ = reserve(network))) set("interface", network + "1/255.255.255.0 0200000000FE");
  }
  setClockSpeed(1);  // a process never asks again for a clock that was not there at its start
}

Computer::~Computer() {
  if (!isTemporary_) return;
  for (auto left = getProcesses(); !left.empty(); left = getProcesses())
    for (auto& [process, program] : left) kill(process);
  std::error_code ignored;
  fs::remove_all(root_, ignored);
  for (auto& entry : fs::directory_iterator(root_.parent_path(), ignored)) {
    if (!entry.path().string().starts_with(root_.string() + '-')) continue;
    Computer other(entry.path());
    other.isTemporary_ = true;
  }
}

Computer& Computer::own() {
  static Computer own(platform::root());
  return own;
}

std::string Computer::read(const std::string& windowsPath) const {
  return contentOf(file(windowsPath));
}

fs::path Computer::file(const std::string& windowsPath) const {
  return linuxPath(windowsPath, root_);
}

void Computer::install(const std::string& built, const std::string& deliveredName) {
  const fs::path kind = fs::path(built).extension();
  deliver((kind == ".dll" ? "modules/" : kind == ".exe" ? "programs/" : "files/") + built, deliveredName);
}

void Computer::deliver(const std::string& built, const std::string& place) {
  const fs::path from = this->built(built), to = file("C:\\WINDOWS\\system32\\" + place);
  std::error_code isMissing;
  if (fs::file_size(to, isMissing) == fs::file_size(from) && contentOf(to) == contentOf(from)) return;
  fs::create_directories(to.parent_path());
  replace(to, contentOf(from), fs::status(from).permissions());
}

fs::path Computer::built(const std::string& name) {
  return fs::path(HOUSE_BUILD) / name;
}

void Computer::set(const std::string& name, const std::string& value) {
  std::ifstream old(root_ / "computer.conf");
  std::string others;
  for (std::string line; std::getline(old, line);)
    if (valueIn(line, name).empty()) others += line + '\n';
  replace(root_ / "computer.conf", others + name + '=' + value + '\n');
}

void Computer::add(const std::string& name, const std::string& value) {
  const fs::path path = root_ / "computer.conf";
  replace(path, contentOf(path) + name + '=' + value + '\n');
}

std::string Computer::address(int last) const {
  std::ifstream settings(root_ / "computer.conf");
  for (std::string line; std::getline(settings, line);)
    if (std::string own = valueIn(line, "interface"); !own.empty())
      return own.substr(0, own.rfind('.', own.find('/')) + 1) + std::to_string(last);
  throw std::runtime_error("the computer has no network of its own");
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

Program Computer::startAtTerminal(const std::string& commandLine) {
  return Program(commandLine, root_, "", true);
}

std::map<uint32_t, std::string> Computer::getProcesses() const {
  std::string mark = "WINROOT=" + root_.string() + '\0';
  std::map<uint32_t, std::string> found;
  for (auto& process : fs::directory_iterator("/proc")) {
    pid_t id = std::atoi(process.path().filename().c_str());
    if (id == 0 || id == getpid() || contentOf(process.path() / "environ").find(mark) == std::string::npos)
      continue;
    std::error_code hasEnded;
    std::string program = fs::read_symlink(process.path() / "exe", hasEnded).filename();
    // The file may have been replaced meanwhile: "VR__duze.exe (deleted)".
    found[static_cast<uint32_t>(id)] = program.substr(0, program.find(" (deleted)"));
  }
  return found;
}

void Computer::kill(uint32_t process) {
  auto id = static_cast<pid_t>(process);
  Descriptor handle(static_cast<int>(syscall(SYS_pidfd_open, id, 0)));
  pollfd end{handle, POLLIN, 0};
  if (handle && ::kill(id, SIGKILL) == 0) poll(&end, 1, -1);
}

}  // namespace platform
