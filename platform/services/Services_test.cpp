#include "platform/services/Services.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <windows.h>

#include <csignal>
#include <thread>

#include "platform/computer/Crowd.h"
#include "platform/computer/ForAll.h"
#include "platform/computer/Squatter.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"

using platform::Computer;
using platform::Program;
using platform::startService;
using platform::TestProgram;

namespace {

constexpr DWORD kAccepted = SERVICE_ACCEPT_STOP | SERVICE_ACCEPT_SHUTDOWN;

SERVICE_STATUS_HANDLE self;
HANDLE stopWanted;

void report(DWORD state) {
  SERVICE_STATUS status{SERVICE_WIN32_OWN_PROCESS, state, kAccepted, 0, 0, 0, 0};
  SetServiceStatus(self, &status);
}

void append(const char* path, const std::string& line) {
  Everyone everyone;
  HANDLE file = CreateFileA(path, GENERIC_WRITE, 0, &everyone, OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr);
  DWORD done;
  SetFilePointer(file, 0, nullptr, FILE_END);
  WriteFile(file, line.data(), static_cast<DWORD>(line.size()), &done, nullptr);
  CloseHandle(file);
}

void WINAPI handle(DWORD control) {
  if (control != SERVICE_CONTROL_STOP && control != SERVICE_CONTROL_SHUTDOWN) return;
  report(SERVICE_STOP_PENDING);
  WaitForSingleObject(stopWanted, INFINITE);
  report(SERVICE_STOPPED);
}

void WINAPI serviceMain(DWORD, LPSTR* words) {
  self = RegisterServiceCtrlHandlerA(words[0], handle);
  append("C:\\starts", std::to_string(GetCurrentProcessId()) + " ");
  report(SERVICE_RUNNING);
}

void WINAPI mainWithoutStart(DWORD, LPSTR*) {}

DWORD dispatch(LPSERVICE_MAIN_FUNCTIONA main) {
  char name[] = "toy";
  const SERVICE_TABLE_ENTRYA table[] = {{name, main}, {nullptr, nullptr}};
  return StartServiceCtrlDispatcherA(table) ? 0 : GetLastError();
}

std::string starts() {
  char text[1000];
  DWORD size = 0;
  HANDLE file =
      CreateFileA("C:\\starts", GENERIC_READ, 0, nullptr, OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr);
  ReadFile(file, text, sizeof text, &size, nullptr);
  CloseHandle(file);
  return std::string(text, size);
}

/// The service manager and one of its services, whose calls answer codes.
class Toy {
public:
  explicit Toy(const std::string& name = "toy__device", DWORD access = SC_MANAGER_ALL_ACCESS)
      : name_(name), manager_(OpenSCManagerA(nullptr, "ServicesActive", access)) {}
  ~Toy() {
    closeService();
    if (manager_) CloseServiceHandle(manager_);
  }

  DWORD create(const std::string& program = "toy") {
    DeleteFileA("C:\\starts");
    TestProgram::install("C:\\WINDOWS\\system32\\" + program + ".exe");
    std::string command = "\"C:\\WINDOWS\\system32\\" + program + ".exe\" -service";
    return take(CreateServiceA(manager_, name_.c_str(), name_.c_str(), SERVICE_ALL_ACCESS, 0x110,
                               SERVICE_DEMAND_START, SERVICE_ERROR_NORMAL, command.c_str(), nullptr, nullptr,
                               nullptr, nullptr, nullptr));
  }
  DWORD open(DWORD access = SERVICE_ALL_ACCESS) {
    return take(OpenServiceA(manager_, name_.c_str(), access));
  }
  DWORD start() { return startService(name_); }
  DWORD control(DWORD what) { return ControlService(service_, what, &status) ? 0 : GetLastError(); }
  DWORD state() { return QueryServiceStatus(service_, &status) ? status.dwCurrentState : 0; }
  DWORD remove() { return DeleteService(service_) ? 0 : GetLastError(); }
  void closeService() {
    if (service_) CloseServiceHandle(service_);
    service_ = nullptr;
  }

  SERVICE_STATUS status{};

private:
  DWORD take(SC_HANDLE handle) {
    DWORD code = handle ? 0 : GetLastError();
    closeService();
    service_ = handle;
    return code;
  }

  std::string name_;
  SC_HANDLE manager_;
  SC_HANDLE service_ = nullptr;
};

HANDLE makeStopEvent(BOOL isSet) {
  Everyone everyone;
  return CreateEventA(&everyone, TRUE, isSet, "toy may stop");
}

}  // namespace

TEST_PROGRAM(toy) {
  stopWanted = makeStopEvent(FALSE);
  return dispatch(serviceMain);
}

TEST_PROGRAM(dud) {
  return dispatch(mainWithoutStart);
}

TEST(Service, LivesFromItsStartToItsStop) {
  HANDLE mayStop = makeStopEvent(TRUE);
  Toy toy;
  EXPECT_EQ(toy.open(), ERROR_SERVICE_DOES_NOT_EXIST);
  EXPECT_EQ(toy.start(), ERROR_SERVICE_DOES_NOT_EXIST);
  ASSERT_EQ(toy.create(), 0u);
  EXPECT_EQ(toy.control(SERVICE_CONTROL_STOP), ERROR_SERVICE_NOT_ACTIVE);
  EXPECT_EQ(toy.create(), ERROR_SERVICE_EXISTS);
  ASSERT_EQ(toy.open(), 0u);
  EXPECT_EQ(toy.state(), SERVICE_STOPPED);

  ASSERT_EQ(toy.start(), 0u);
  EXPECT_EQ(toy.state(), SERVICE_RUNNING);
  EXPECT_EQ(toy.status.dwControlsAccepted, kAccepted);
  EXPECT_EQ(toy.start(), 0u);
  EXPECT_EQ(starts().find(' '), starts().size() - 1) << "it runs once: " << starts();

  EXPECT_EQ(toy.control(SERVICE_CONTROL_INTERROGATE), 0u);
  EXPECT_EQ(toy.control(SERVICE_CONTROL_STOP), 0u);
  EXPECT_EQ(toy.status.dwCurrentState, SERVICE_STOPPED);
  EXPECT_EQ(toy.state(), SERVICE_STOPPED);
  EXPECT_EQ(toy.remove(), 0u);
  EXPECT_EQ(toy.open(), ERROR_SERVICE_DOES_NOT_EXIST);
  CloseHandle(mayStop);
}

TEST(Service, ThatWasKilledIsStoppedAtOnce) {
  Toy toy;
  ASSERT_EQ(toy.create(), 0u);
  ASSERT_EQ(toy.start(), 0u);
  kill(std::atoi(starts().c_str()), SIGKILL);
  while (toy.state() == SERVICE_RUNNING) Sleep(1);  // until Linux has ended it
  EXPECT_EQ(toy.state(), SERVICE_STOPPED);
  EXPECT_EQ(toy.control(SERVICE_CONTROL_STOP), ERROR_SERVICE_NOT_ACTIVE);
  ASSERT_EQ(toy.start(), 0u);
  EXPECT_EQ(toy.state(), SERVICE_RUNNING);
}

// One that is slow to stop: callers see how far it is, and its key goes with it.
TEST(Service, GoesWhenItHasStopped) {
  HANDLE mayStop = makeStopEvent(FALSE);
  Toy toy("slow");
  ASSERT_EQ(toy.create(), 0u);
  ASSERT_EQ(toy.start(), 0u);
  std::thread stopping([] {
    Toy same("slow");
    EXPECT_EQ(same.open(), 0u);
    EXPECT_EQ(same.control(SERVICE_CONTROL_STOP), 0u);
  });
  while (toy.state() != SERVICE_STOP_PENDING) Sleep(1);
  EXPECT_EQ(toy.remove(), 0u);
  EXPECT_EQ(toy.remove(), ERROR_SERVICE_MARKED_FOR_DELETE);
  EXPECT_EQ(toy.create(), ERROR_SERVICE_MARKED_FOR_DELETE);
  SetEvent(mayStop);
  stopping.join();
  EXPECT_EQ(toy.create(), 0u);
  CloseHandle(mayStop);
}

TEST(Service, ThatDoesNotStartIsReported) {
  Toy toy("dud");
  ASSERT_EQ(toy.create("dud"), 0u);
  EXPECT_EQ(toy.start(), ERROR_SERVICE_REQUEST_TIMEOUT);
  EXPECT_EQ(toy.state(), SERVICE_STOPPED);
  EXPECT_EQ(Computer::own().start("toy -service").wait(), ERROR_FAILED_SERVICE_CONTROLLER_CONNECT);
}

TEST(Service, StartsOnceForManyCallers) {
  Toy toy("busy");
  ASSERT_EQ(toy.create(), 0u);
  std::vector<std::thread> callers;
  for (int i = 0; i < 8; ++i) callers.emplace_back([&] { EXPECT_EQ(toy.start(), 0u); });
  for (auto& caller : callers) caller.join();
  for (const std::string other : {"busy\\", "\\busy", "busy\\\\"})
    EXPECT_EQ(startService(other), ERROR_SERVICE_DOES_NOT_EXIST) << other;
  EXPECT_EQ(starts().find(' '), starts().size() - 1) << starts();
}

TEST_PROGRAM(visitor) {
  becomeOrdinaryUser();
  Toy toy("shared", SC_MANAGER_CONNECT);
  EXPECT_FALSE(OpenSCManagerA(nullptr, nullptr, SC_MANAGER_ALL_ACCESS));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  EXPECT_EQ(toy.open(), ERROR_ACCESS_DENIED);
  EXPECT_EQ(toy.open(SERVICE_QUERY_STATUS), 0u);
  EXPECT_EQ(toy.start(), 0u);
  EXPECT_EQ(toy.state(), SERVICE_RUNNING);
  EXPECT_EQ(toy.control(SERVICE_CONTROL_STOP), ERROR_ACCESS_DENIED);
  return testing::Test::HasFailure();
}

TEST_PROGRAM(crowd) {
  becomeOrdinaryUser();
  platform::crowdAround("services/control/besieged");
}

TEST(Service, IsControlledBesideManyWhoSayNothing) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can become another user";
  HANDLE mayStop = makeStopEvent(TRUE);
  Toy toy("besieged");
  ASSERT_EQ(toy.create(), 0u);
  ASSERT_EQ(toy.start(), 0u);
  Program crowd = Computer::own().start("crowd");
  crowd.waitForOutput("there");
  EXPECT_EQ(toy.control(SERVICE_CONTROL_STOP), 0u);
  EXPECT_EQ(toy.state(), SERVICE_STOPPED);
  CloseHandle(mayStop);
}

/// Has the manager's name, and those of the service that is called like what he has put there.
TEST_PROGRAM(squatter) {
  becomeOrdinaryUser();
  std::vector<std::string> names{platform::kServiceManager};
  for (const char* folder : {"services/state/", "services/control/"})
    for (const char* user : {"", "~65533"}) names.push_back(folder + words[1] + user);
  platform::squat(words[1], names);
}

TEST_PROGRAM(resident) {
  becomeOrdinaryUser(kAnotherUser);
  Toy toy(words[1], SC_MANAGER_CONNECT);
  EXPECT_EQ(toy.open(SERVICE_QUERY_STATUS), 0u);
  EXPECT_EQ(toy.start(), 0u);
  EXPECT_EQ(toy.state(), SERVICE_RUNNING);
  return testing::Test::HasFailure();
}

TEST(Service, StartsThoughAStrangerHasItsNames) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can become another user";
  HANDLE mayStop = makeStopEvent(TRUE);  // the resident's gives way
  const platform::LibrariesForAll libraries;
  for (const std::string obstacle : platform::kObstacles) {
    Toy toy(obstacle);
    ASSERT_EQ(toy.create(), 0u);
    libraries.install("C:\\WINDOWS\\system32\\toy.exe");
    Program squatter = Computer::own().start("squatter " + obstacle);
    squatter.waitForOutput("there");
    EXPECT_EQ(Computer::own().start("resident " + obstacle).wait(), 0u) << obstacle;
    EXPECT_EQ(toy.start(), 0u) << obstacle;
    EXPECT_EQ(toy.state(), SERVICE_RUNNING) << obstacle;
  }
  CloseHandle(mayStop);
}

/// Else it would keep a device from everybody for as long as it runs.
TEST(Service, OfAnOrdinaryUserGivesWayToTheOneForAll) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can become another user";
  HANDLE mayStop = makeStopEvent(TRUE);
  const platform::LibrariesForAll libraries;
  Toy toy("early"), other("other");
  ASSERT_EQ(toy.create(), 0u);
  ASSERT_EQ(other.create(), 0u);
  libraries.install("C:\\WINDOWS\\system32\\toy.exe");
  EXPECT_EQ(Computer::own().start("resident early").wait(), 0u);
  const auto early = static_cast<uint32_t>(std::atoi(starts().c_str()));
  EXPECT_EQ(other.start(), 0u);
  Sleep(100);
  ASSERT_TRUE(Computer::own().getProcesses().contains(early)) << "another service is none of its business";
  EXPECT_EQ(toy.start(), 0u);
  for (const DWORD start = GetTickCount(); Computer::own().getProcesses().contains(early); Sleep(10))
    ASSERT_LT(GetTickCount() - start, 20'000u);
  EXPECT_EQ(toy.state(), SERVICE_RUNNING);
  CloseHandle(mayStop);
}

TEST_PROGRAM(locker) {
  becomeOrdinaryUser();
  platform::keepReading("run/services/state/toy__device");
}

/// He has locked what it had said of itself.
TEST(Service, StartsAgainThoughAStrangerHasLockedItsState) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can become another user";
  Toy toy;
  ASSERT_EQ(toy.create(), 0u);
  ASSERT_EQ(toy.start(), 0u);
  Program locker = Computer::own().start("locker");
  locker.waitForOutput("waits");
  kill(std::atoi(starts().c_str()), SIGKILL);
  locker.waitForOutput("there");
  EXPECT_EQ(toy.state(), SERVICE_STOPPED);
  EXPECT_EQ(toy.start(), 0u);
  EXPECT_EQ(toy.state(), SERVICE_RUNNING);
}

// With the program `services` an ordinary user's service still runs as the administrator's.
TEST(Service, IsStartedByItsManagerForEverybody) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can become another user";
  Toy toy("shared");
  ASSERT_EQ(toy.create(), 0u);
  Program manager = Computer::own().start("services");
  manager.waitForOutput("ready");
  EXPECT_EQ(Computer::own().start("services").wait(), 1u) << "one is enough";
  EXPECT_EQ(Computer::own().start("visitor").wait(), 0u);
  manager.waitForOutput("shared: runs");
  struct stat process;
  ASSERT_EQ(stat(("/proc/" + std::to_string(std::atoi(starts().c_str()))).c_str(), &process), 0);
  EXPECT_EQ(process.st_uid, 0u);
  manager.kill();
  EXPECT_EQ(toy.state(), SERVICE_RUNNING) << "services live on without it";
}
