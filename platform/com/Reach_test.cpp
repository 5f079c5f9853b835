// Who reaches a class: other users, other computers, and whoever needs a service.

#include <rpc.h>
#include <winsvc.h>

#include <filesystem>
#include <thread>

#include "platform/com/toy/ToyFixture.h"
#include "platform/com/toy/ToyServer.h"
#include "platform/computer/Crowd.h"
#include "platform/computer/ForAll.h"
#include "platform/computer/TestUser.h"

using namespace platform;

namespace {

// ---- users ----------------------------------------------------------------------------------------------

// Makes a toy as a user without any rights; ends with the code of that.
TEST_PROGRAM(stranger) {
  // The user changes before COM starts, so the server meets an ordinary user from the first
  // contact. The exit code carries the HRESULT, which the test casts back.
  becomeOrdinaryUser();
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  Ref<IToy> toy;
  LONG sum = 0;
  HRESULT code = makeToy(toy);
  return static_cast<uint32_t>(FAILED(code) ? code : toy->add(1, 2, &sum));
}

struct ServerForAll : LibrariesForAll {
  ServerForAll() { install("C:\\WINDOWS\\system32\\toyserver.exe"); }
};

constexpr SID kEveryone = {1, 1, SECURITY_WORLD_SID_AUTHORITY, {SECURITY_WORLD_RID}};
constexpr SID kInteractive = {1, 1, SECURITY_NT_AUTHORITY, {4}};
constexpr SID kSystem = {1, 1, SECURITY_NT_AUTHORITY, {18}};

// One entry of an access list. Entries are checked in their order, so a denial has to stand before
// what it is to override.
struct Entry {
  SID who;
  DWORD rights;
  bool isDenied = false;
};

// Builds the value that the registry keeps for a permission. The descriptor first points to the
// access list in memory; MakeSelfRelativeSD copies both into one block without pointers, and size
// goes in as 2048 and comes back as the length used. No entries give an empty list, which allows
// nobody, unlike a missing one, which allows everybody.
std::string list(const std::vector<Entry>& entries) {
  alignas(ACL) char memory[1024];
  auto* list = reinterpret_cast<ACL*>(memory);
  InitializeAcl(list, sizeof memory, ACL_REVISION);
  for (Entry entry : entries)
    (entry.isDenied ? AddAccessDeniedAce : AddAccessAllowedAce)(list, ACL_REVISION, entry.rights, &entry.who);
  SECURITY_DESCRIPTOR descriptor;
  InitializeSecurityDescriptor(&descriptor, SECURITY_DESCRIPTOR_REVISION);
  SetSecurityDescriptorDacl(&descriptor, TRUE, list, FALSE);
  std::string piece(2048, '\0');
  auto size = static_cast<DWORD>(piece.size());
  EXPECT_TRUE(MakeSelfRelativeSD(&descriptor, piece.data(), &size));
  piece.resize(size);
  return piece;
}

TEST_F(Com, OtherUsersGetWhatTheListsAllow) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can start a program as another user";
  const ServerForAll programs;
  Program server = startServer();
  Ref<IToy> own;  // keeps the server
  ASSERT_EQ(makeToy(own), S_OK);
  TestKey type("CLSID\\{70F00001-0001-0002-0304-05060708090A}", HKEY_CLASSES_ROOT);
  type.set("AppId", "{70F00001-0001-0002-0304-05060708090A}");
  TestKey application("AppId\\{70F00001-0001-0002-0304-05060708090A}", HKEY_CLASSES_ROOT);
  // kFromAfar is kAll without the bits 2 and 8: 0x1F - 0x0A = 0x15. The stranger calls from this
  // computer, so that entry does not let him in.
  constexpr DWORD kAll = 0x1F, kOldAll = 1, kExecuteHere = 3, kFromAfar = 0x15;
  const struct {
    const char* name;
    std::vector<Entry> entries;
    HRESULT expected;
  } kCases[] = {
      {"LaunchPermission", {{kSystem, kAll}, {kInteractive, kAll}}, S_OK},
      {"LaunchPermission", {{kSystem, kAll}}, E_ACCESSDENIED},
      {"LaunchPermission", {{kEveryone, kOldAll}}, S_OK},
      {"LaunchPermission", {{kEveryone, kFromAfar}}, E_ACCESSDENIED},
      {"AccessPermission", {{kEveryone, kExecuteHere}}, S_OK},
      {"AccessPermission", {{kEveryone, kAll, true}, {kEveryone, kAll}}, E_ACCESSDENIED},
      {"AccessPermission", {}, E_ACCESSDENIED},
  };
  auto ask = [] { return static_cast<HRESULT>(Computer::own().start("stranger").wait()); };
  EXPECT_EQ(ask(), S_OK) << "without lists";
  for (auto& [name, entries, expected] : kCases) {
    application.set(name, list(entries), REG_BINARY);
    EXPECT_EQ(ask(), expected) << name << " of case " << &expected - &kCases[0].expected;
    // Each case stands alone: a list left behind would also bear on the next case, which may be
    // about the other value.
    RegDeleteValueA(application, name);
  }
  // Nor does a server of his own help him.
  application.set("LaunchPermission", list({}), REG_BINARY);
  // The toy kept the server running until now. Once it has gone, the next attempt has to start
  // one, and the empty list forbids that.
  own = Ref<IToy>();
  EXPECT_EQ(server.wait(), 0);
  EXPECT_EQ(ask(), E_ACCESSDENIED);
  RegDeleteValueA(application, "LaunchPermission");
  EXPECT_EQ(ask(), S_OK);
  type.set("AppId", "");
}

/// Prints who its server thinks that it is.
TEST_PROGRAM(unknown) {
  if (words.size() > 1) becomeOrdinaryUser();
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  Ref<IToy> toy;
  char account[100]{};
  // The array starts as zeros and its last byte is not offered, so the text ends with a zero even
  // when it fills the rest.
  if (FAILED(makeToy(toy)) || FAILED(toy->caller(account, sizeof account - 1))) return 1;
  puts(account);
  return 0;
}

TEST_F(Com, AServerKnowsWhoCalls) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can start a program as another user";
  const std::u16string name = ownName();
  const std::string computer(name.begin(), name.end());
  auto ask = [](const char* program) {
    Program client = Computer::own().start(program);
    EXPECT_EQ(client.wait(), 0u);
    return client.output();
  };
  const ServerForAll programs;
  Program server = startServer();
  Ref<IToy> own;  // keeps the server
  ASSERT_EQ(makeToy(own), S_OK);
  EXPECT_EQ(ask("unknown"), computer + "\\root\n");
  EXPECT_EQ(ask("unknown user"), computer + "\\nobody\n");
  // This runs outside of any call, on the client's side, so there is no caller to ask about.
  EXPECT_EQ(CoQueryClientBlanket(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr),
            RPC_E_CALL_COMPLETE)
      << "nobody has called here";
}

/// Makes more calls at a time than its account may have there.
TEST_PROGRAM(crowded) {
  becomeOrdinaryUser();
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  Ref<IToy> toy;
  if (FAILED(makeToy(toy))) return 1;
  puts("has a toy");
  constexpr HRESULT kBusy = HRESULT_FROM_WIN32(RPC_S_SERVER_TOO_BUSY);
  constexpr int kCallers = 40;
  // The event is reset by hand, so setting it once lets go all callers who wait in onHear, and
  // those who come to it later.
  HANDLE isFull = CreateEventA(nullptr, TRUE, FALSE, nullptr);
  std::atomic<int> served = 0, refused = 0;
  std::vector<std::thread> callers;
  for (int i = 0; i < kCallers; ++i)
    callers.emplace_back([&] {
      CoInitializeEx(nullptr, COINIT_MULTITHREADED);
      Listener listener;
      listener.onHear = [&] { WaitForSingleObject(isFull, INFINITE); };
      LONG sum = 0;
      const HRESULT code = toy->tell(listener.record(), 1, &sum);
      served += code == S_OK;
      refused += code == kBusy;
      // Whatever the failure, it ends the waiting; otherwise the calls already inside would stay
      // there until the patience runs out.
      if (code != S_OK) SetEvent(isFull);
      CoUninitialize();
    });
  // Whom the server cannot let in waits outside. Rarely those inside have just enough files, and nobody is refused.
  constexpr DWORD kPatience = 10'000;
  const bool isCrowded = WaitForSingleObject(isFull, kPatience) == WAIT_OBJECT_0;
  SetEvent(isFull);
  for (auto& caller : callers) caller.join();
  LONG sum = 0;
  if (toy->add(1, 2, &sum) != S_OK) return 2;
  // Each of the 40 calls must be either served or refused as busy: 31 and 9 pass, while 31 and 8
  // mean that one failed otherwise, and give 3. That nobody was refused is accepted only when the
  // wait timed out. The add before it shows that the toy outlives the crowd.
  return (refused > 0 || !isCrowded) && served + refused == kCallers ? 0 : 3;
}

TEST_F(Com, ACallTooManyIsRefusedAndNothingElseIsLost) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can start a program as another user";
  const ServerForAll programs;
  Program server = startServer();
  allowFewFiles(server.id(), 100);
  EXPECT_EQ(Computer::own().start("crowded").wait(), 0u);
}

// ---- computers ------------------------------------------------------------------------------------------

TEST_PROGRAM(toyinstall) {
  Com::registerToy();
  return 0;
}

// The registration runs as a program of the other computer and so lands in its registry. The link
// below hosts puts that computer under the name that callers use. ASSERT_EQ leaves only this
// function, not the test that calls it.
void installToy(Computer& other, const std::string& name) {
  other.install("toyprox.dll", "toyprox.dll");
  TestProgram::install("C:\\WINDOWS\\system32\\toyserver.exe", other);
  ASSERT_EQ(other.start("toyinstall").wait(), 0);
  std::filesystem::create_directory_symlink(other.root(), Computer::own().root() / "hosts" / name);
}

TEST_F(Com, Windows9xHandsOutOnlyAServerThatRuns) {
  Computer other;
  other.set("version", "98");
  installToy(other, "ANNEX");
  Ref<IToy> toy;
  // The class is registered there, but no server is started on request: the attempt fails and
  // leaves no process behind. Once the server runs, the same call succeeds.
  EXPECT_EQ(makeToy(toy, u"ANNEX"), CO_E_SERVER_EXEC_FAILURE);
  EXPECT_TRUE(other.getProcesses().empty());
  Program server = other.start("toyserver");
  server.waitForOutput("ready");
  ASSERT_EQ(makeToy(toy, u"ANNEX"), S_OK);
  // Filled beforehand, so that the empty text afterwards proves that the call wrote to it.
  char caller[] = "somebody";
  EXPECT_EQ(toy->caller(caller, 8), S_OK);
  EXPECT_STREQ(caller, "") << "it has no accounts";
}

TEST_F(Com, OtherComputersStartTheirOwnServers) {
  Computer other;
  installToy(other, "OFFICE");
  // Without a server here, a toy can only come from the other computer; the first expectation
  // makes sure of it. The name is found in small letters and with backslashes although it was
  // installed as OFFICE.
  setServer("");
  Ref<IToy> here, there;
  EXPECT_EQ(makeToy(here), REGDB_E_CLASSNOTREG);
  ASSERT_EQ(makeToy(there, u"\\\\office"), S_OK);
  Listener listener;
  LONG sum = 0;
  EXPECT_EQ(there->tell(listener.record(), 4, &sum), S_OK);
  EXPECT_EQ(sum, 6);
  registerToy();
}

// ---- services -------------------------------------------------------------------------------------------

SERVICE_STATUS_HANDLE service;

void report(DWORD state) {
  SERVICE_STATUS status{SERVICE_WIN32_OWN_PROCESS, state, SERVICE_ACCEPT_STOP, 0, 0, 0, 0};
  SetServiceStatus(service, &status);
}

void WINAPI control(DWORD what) {
  if (what == SERVICE_CONTROL_STOP) report(SERVICE_STOPPED);
}

void WINAPI serviceMain(DWORD, LPSTR* words) {
  // The handler is registered first, because report needs the handle that this returns.
  service = RegisterServiceCtrlHandlerA(words[0], control);
  report(SERVICE_RUNNING);
  // Its class is there a little later than the service.
  CoInitializeEx(nullptr, COINIT_MULTITHREADED);
  DWORD cookie;
  CoRegisterClassObject(kToyClass, Ref<ToyFactory>(new ToyFactory).get(), CLSCTX_SERVER, REGCLS_MULTIPLEUSE,
                        &cookie);
}

// The dispatcher has serviceMain run on a thread and returns when the service has stopped. It
// gives nonzero for success, which the negation turns into the exit code 0.
TEST_PROGRAM(toyservice) {
  char name[] = "toy__device";
  const SERVICE_TABLE_ENTRYA table[] = {{name, serviceMain}, {nullptr, nullptr}};
  return !StartServiceCtrlDispatcherA(table);
}

TEST_F(Com, AServiceIsStartedForItsClass) {
  TestProgram::install("C:\\WINDOWS\\system32\\toyservice.exe");
  SC_HANDLE manager = OpenSCManagerA(nullptr, nullptr, SC_MANAGER_ALL_ACCESS);
  SC_HANDLE toyService = CreateServiceA(manager, "toy__device", "toy", SERVICE_ALL_ACCESS,
                                        SERVICE_WIN32_OWN_PROCESS, SERVICE_DEMAND_START, SERVICE_ERROR_NORMAL,
                                        "toyservice", nullptr, nullptr, nullptr, nullptr, nullptr);
  ASSERT_NE(toyService, nullptr) << GetLastError();
  // With LocalServer32 gone, the way to a server leads through AppId to LocalService. registerToy
  // at the end restores the registration for other tests.
  RegDeleteKeyA(HKEY_CLASSES_ROOT, "CLSID\\{70F00001-0001-0002-0304-05060708090A}\\LocalServer32");
  TestKey("CLSID\\{70F00001-0001-0002-0304-05060708090A}", HKEY_CLASSES_ROOT).set("AppId", "{1}");
  TestKey("AppId\\{1}", HKEY_CLASSES_ROOT).set("LocalService", "toy__device");
  Ref<IToy> toy;
  EXPECT_EQ(makeToy(toy), S_OK);
  SERVICE_STATUS status;
  EXPECT_TRUE(ControlService(toyService, SERVICE_CONTROL_STOP, &status));
  EXPECT_TRUE(DeleteService(toyService));
  CloseServiceHandle(toyService);
  CloseServiceHandle(manager);
  registerToy();
}

}  // namespace
