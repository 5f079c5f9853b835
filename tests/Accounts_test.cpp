// What a user without rights can do to a computer and to its other users: nothing that he could not do alone. He has a
// file of the administrator's in mind.

#include <fstream>

#include "framework/base/Exception.h"
#include "framework/settings/SecurityEveryone.h"
#include "framework/threads/Event.h"
#include "framework/threads/Mutex.h"
#include "platform/computer/ForAll.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/computer/ThreadSanitizer.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "tests/kit/ClientStory.h"
#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

const std::string kRoot = "Software\\VornInkJet\\Kiv\\", kOwn = kRoot + "Local\\vr__\\";

std::filesystem::path placeOf(const std::string& windowsPath) {
  return platform::Computer::own().file(windowsPath);
}

class Accounts : public ClientStory {
protected:
  Accounts() {
    std::ofstream(secret()) << "the administrator's";
    std::filesystem::permissions(secret(), std::filesystem::perms(0600));
  }
  void SetUp() override {
    if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  }
  void TearDown() override { EXPECT_EQ(computer().read("C:\\WINDOWS\\secret"), "the administrator's"); }

  static std::filesystem::path secret() { return placeOf("C:\\WINDOWS\\secret"); }
  /// The exit code of one of the user's programs.
  static uint32_t letUser(const std::string& program) { return computer().start(program).wait(); }
};

// ---- files --------------------------------------------------------------------------------------------------------

/// Lays a link to the secret; 5 when that is refused.
TEST_PROGRAM(linker) {
  becomeOrdinaryUser();
  std::error_code error;
  std::filesystem::create_symlink(placeOf("C:\\WINDOWS\\secret"), placeOf(words[1]), error);
  return error ? ERROR_ACCESS_DENIED : 0;
}

TEST_PROGRAM(namer) {
  becomeOrdinaryUser();
  const Caller call;
  LONG id = 0;
  if (LONG code = call.start(id)) return static_cast<uint32_t>(code);
  const LONG code = call(api::KivSetStringPrinter(), id, 8193, "a\r\nx", "value", 0);
  call(api::KivUninitialize());
  return static_cast<uint32_t>(code);
}

TEST_PROGRAM(printer) {
  becomeOrdinaryUser();
  RegistryKey(kOwn + "Settings").setValue("TracePrintData", 1);
  const Caller call;
  LONG id = 0, code = call.start(id);
  if (code == 0) code = call.print(id, 1, std::string("Hello\x1B*\x82\0\0\0\0\xAC", 13));
  call(api::KivUninitialize());
  return static_cast<uint32_t>(code);
}

TEST_PROGRAM(mover) {
  becomeOrdinaryUser();
  return rename(placeOf("C:\\WINDOWS").c_str(), placeOf("C:\\MINE").c_str()) == 0;
}

TEST_F(Accounts, LeadTheHostIntoNoFileOfOthers) {
  start();
  do std::filesystem::remove(placeOf("C:\\vr__.log"));
  while (letUser("linker C:\\vr__.log") != 0);  // the host may have written a line in between
  EXPECT_EQ(letUser("namer"), 87u);
  EXPECT_EQ(computer().read("C:\\WINDOWS\\secret"), "the administrator's");

  std::filesystem::remove(placeOf("C:\\vr__.log"));
  EXPECT_EQ(letUser("namer"), 87u);
  std::vector<std::string> lines = readLog();
  EXPECT_EQ(std::ranges::count_if(lines, [](auto& line) { return line.ends_with("key=a..x"); }), 1)
      << testing::PrintToString(lines);

  ASSERT_EQ(letUser("linker C:\\USB001.prn"), 0u);
  EXPECT_EQ(letUser("printer"), 0u);
  EXPECT_EQ(getDocuments().size(), 1u);
  EXPECT_EQ(letUser("mover"), 0u);
  EXPECT_TRUE(exists(placeOf("C:\\WINDOWS\\system32")));
  end();
}

/// Cuts off all that he may write of what processes share, again and again.
TEST_PROGRAM(cutter) {
  becomeOrdinaryUser();
  const std::filesystem::path root = getenv("WINROOT");
  for (puts("cuts");; Sleep(5)) {
    std::error_code error;
    for (auto& object : std::filesystem::directory_iterator(root / "run/obj", error))
      resize_file(object.path(), 0, error);
    for (const char* file : {"changes", "open/open-shm"}) resize_file(root / "registry" / file, 0, error);
  }
}

TEST_F(Accounts, EndNoProgramByCuttingOffWhatAllShare) {
  if (kHasThreadSanitizer) GTEST_SKIP() << "a page that is cut off stops it";
  start();
  const uint32_t host = getHost();
  platform::Program cutter = computer().start("cutter");
  cutter.waitForOutput("cuts");
  constexpr size_t kDocuments = 10;
  for (size_t i = 0; i < kDocuments; ++i) EXPECT_EQ(call_.print(id_, 1, kLetter), 0);
  cutter.kill();
  EXPECT_EQ(getDocuments(), std::vector(kDocuments, kLetter));
  EXPECT_EQ(getHost(), host);
  end();
}

// ---- settings -----------------------------------------------------------------------------------------------------

/// Would have what others print, and have it vanish.
TEST_PROGRAM(tuner) {
  becomeOrdinaryUser();
  std::ofstream(placeOf("C:\\USB001.prn"));
  RegistryKey settings(kOwn + "Settings");
  for (const char* name : {"TracePrintData", "ClientDiscardPrintData", "ClientDiscardScanData"})
    settings.setValue(name, 1);
  return !exists(placeOf("C:\\USB001.prn"));
}

TEST_PROGRAM(reader) {
  becomeOrdinaryUser();
  return std::ifstream(placeOf("C:\\USB001.prn")).is_open();
}

TEST_F(Accounts, NeitherReadNorLoseWhatOthersPrintThroughSettings) {
  run("VR__duze.exe -install");
  ASSERT_EQ(letUser("tuner"), 0u);
  start();
  EXPECT_EQ(call_.print(id_, 1, kLetter), 0);
  EXPECT_THAT(getDocuments(), ElementsAre(kLetter));
  EXPECT_EQ(computer().read("C:\\USB001.prn"), kLetter) << "the trace is on";
  EXPECT_EQ(letUser("reader"), 0u);
  end();
}

// ---- scans --------------------------------------------------------------------------------------------------------

/// Writes down what it hears of a scan, of its own one if it is told so.
TEST_PROGRAM(eavesdropper) {
  becomeOrdinaryUser();
  static Event isOver;
  const Caller call;
  LONG id = 0;
  AsyncDataCallback* onData = [](LONG, LONG, DWORD, DWORD, const BYTE* data, DWORD) {
    const bool isPicture = data[2] == 'd';
    puts(isPicture ? "a picture" : "the end");
    if (!isPicture) isOver.set();
    return 0;
  };
  if (call.start(id) || call(api::KivOpenScanner(), id, 8593) ||
      call(api::KivRegisterForAsyncDataScanner(), id, 8593, 1, onData))
    return 1;
  puts("listens");
  if (words.size() == 1) Sleep(INFINITE);
  if (call(api::KivStartJobScanner(), id, 8593, "") || !isOver.wait(60'000)) return 2;
  return call(api::KivEndJobScanner(), id, 8593) || call(api::KivUninitialize());
}

TEST_F(Accounts, HaveTheirScansForThemselves) {
  static std::atomic<int> pictures = 0;
  static Event isOver{false};
  AsyncDataCallback* onData = [](LONG, LONG, DWORD, DWORD, const BYTE* data, DWORD) {
    const bool isPicture = data[2] == 'd';
    pictures += isPicture;
    if (!isPicture) isOver.set();
    return 0;
  };
  start();
  ASSERT_EQ(call_(api::KivOpenScanner(), id_, 8593), 0);
  ASSERT_EQ(call_(api::KivRegisterForAsyncDataScanner(), id_, 8593, 1, onData), 0);
  platform::Program listener = computer().start("eavesdropper");
  listener.waitForOutput("listens");

  ASSERT_EQ(call_(api::KivStartJobScanner(), id_, 8593, ""), 0);
  EXPECT_TRUE(isOver.wait(60'000));
  EXPECT_EQ(call_(api::KivEndJobScanner(), id_, 8593), 0);
  EXPECT_GT(pictures, 0);
  listener.waitForOutput("the end");
  EXPECT_EQ(listener.output(), "listens\nthe end\n");

  pictures = 0;
  EXPECT_EQ(letUser("eavesdropper scans"), 0u);
  listener.waitForOutput("a picture");
  EXPECT_TRUE(isOver.wait(60'000));
  EXPECT_GT(pictures, 0) << "administrators get all";
  EXPECT_EQ(call_(api::KivCloseScanner(), id_, 8593), 0);
  end();
}

// ---- device records -----------------------------------------------------------------------------------------------

/// Would say of the printer that it is a file, and of the panel that its reports fill the memory.
TEST_PROGRAM(recorder) {
  becomeOrdinaryUser();
  return guard([&] {
    std::filesystem::create_directory(placeOf("C:\\att"));
    std::filesystem::create_symlink(placeOf("C:\\WINDOWS\\secret"), placeOf("C:\\att\\PIPE00"));
    RegistryKey printers(kRoot + "Shared\\PrinterStore"), panels(kRoot + "Shared\\HidStore");
    std::string printer, panel;
    if (!printers.getValue("8193", printer) || !panels.getValue("8393", panel))
      throw Win32Exception("no records", ERROR_NOT_FOUND);
    setStringProperty(printer, property::kDevicePath, "C:\\att");
    setLongProperty(panel, property::kReadPacketSize, 800'000'000);
    printers.setValue("8193", printer);
    panels.setValue("8393", panel);
    RegistryKey(kOwn + "Usb1\\Settings").setValue("Usb1UseNonoverlappedWrites", 1);
  });
}

TEST_F(Accounts, NameNoFileAsADevice) {
  set("Usb1\\Settings", "Usb1UseNonoverlappedWrites", 0);
  start();
  ASSERT_EQ(letUser("recorder"), 5u) << "documents go where the records say";
  killHost();  // the next one reads the records anew
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 1722);
  ASSERT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);

  ASSERT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  const BYTE summary[] = {0xA5, 0, 3, 0x50, 1, 0};
  BYTE reply[100];
  LONG length = 0;
  EXPECT_EQ(call_(api::KivExchangeNpaPrinter(), id_, 8193, summary, 6, reply, 100, &length), 0);
  EXPECT_THAT(std::string(reply, reply + length), HasSubstr("allinone")) << "the real printer's answer";
  EXPECT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);

  const long before = getMemory(getHost(), "VmHWM");
  EXPECT_EQ(call_(api::KivOpenHid(), id_, 8393), 0);
  EXPECT_LT(getMemory(getHost(), "VmHWM") - before, 10'000) << "in KB";
  EXPECT_EQ(call_(api::KivCloseHid(), id_, 8393), 0);
  end();
}

/// Older versions have opened all that products share to everybody.
TEST_F(Accounts, TakeNoRecordsFromAnOlderComputer) {
  start();
  killHost();
  const std::string known = "0200001A2B3C_9100";
  RegistryKey(kRoot + "Shared\\VUD3").setValue(known, DWORD{0x4801});
  SecurityEveryone(true).doApply(RegistryKey::secured(kRoot + "Shared").getHandle());
  ASSERT_EQ(letUser("setter Shared\\PrinterStore 1"), 0u);

  run("VR__duze.exe -resume");
  for (const char* value : {"Shared\\PrinterStore 8193", "Shared\\VUD3 x", "Shared\\New x"})
    EXPECT_EQ(letUser(std::string("setter ") + value), 5u) << value;
  EXPECT_EQ(letUser("setter Shared\\Ip1\\Settings x"), 0u);
  DWORD handle = 0;
  EXPECT_TRUE(RegistryKey(kRoot + "Shared\\VUD3").getValue(known, handle));
  EXPECT_EQ(handle, 0x4801u);
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 1722);
  ASSERT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);
  EXPECT_EQ(call_.print(id_, 1, kLetter), 0) << "nobody has looked for it again";
  EXPECT_THAT(getDocuments(), ElementsAre(kLetter));
  end();
}

/// Comes before any program of the administrators, so the host is his own.
TEST_PROGRAM(loner) {
  becomeOrdinaryUser();
  const Caller call;
  LONG id = 0, code = call.start(id);
  for (const char* transport : {"USB1", "VUD3"})
    if (code == 0) code = call(api::KivDiscovery(), id, transport, "");
  EnumPrintersCallback* tell = [](LONG, DWORD device) {
    return printf("%u\n", static_cast<unsigned>(device)), 0;
  };
  if (code == 0) code = call(api::KivEnumPrinters(), id, "ALL_TRANSPORT", nullptr, tell);
  if (code == 0) code = call(api::KivEnumScanners(), id, "ALL_TRANSPORT", nullptr, tell);
  if (code == 0) code = call.print(id, 1, "his letter\x1B*\x82" + std::string(4, '\0') + "\xAC");
  call(api::KivUninitialize());
  return static_cast<uint32_t>(code);
}

/// It keeps for itself what it finds.
TEST_F(Accounts, UseDevicesThroughAHostOfTheirOwn) {
  const platform::LibrariesForAll libraries;
  run("VR__duze.exe -resume");
  platform::Program printer =
      computer().start("netdev " + computer().address(20) + ",0200001A2B3C,1,12AB3456");
  printer.waitForOutput("on, at");
  platform::Program loner = computer().start("loner");
  EXPECT_EQ(loner.wait(), 0u);
  EXPECT_EQ(loner.output(), "18432\n8193\n18432\n8593\n");
  EXPECT_THAT(getDocuments(), ElementsAre("his letter" + kEnd));
  std::vector<std::string> records;
  RegistryKey(kRoot + "Shared\\PrinterStore").getValueNames(records);
  EXPECT_THAT(records, ElementsAre());
}

/// Deletes the records of devices: any client may.
TEST_PROGRAM(deleter) {
  becomeOrdinaryUser();
  const Caller call;
  LONG id = 0, code = call.start(id);
  if (code == 0) code = call(api::KivDeletePrinter(), id, static_cast<DWORD>(std::stoul(words[1])));
  call(api::KivUninitialize());
  return static_cast<uint32_t>(code);
}

struct AccountsWhileOthersPrint : PrintStory {
  void SetUp() override {
    if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  }
};

TEST_F(AccountsWhileOthersPrint, LoseThemNoPrinterWithItsRecord) {
  const std::string letter = write("letter.prn", "letter\x1B*\x82" + std::string(4, '\0') + "\xAC");
  auto expectFound = [&](const std::string& device) {
    const std::string print = "print Office " + letter + " --wait";
    ASSERT_THAT(spool(print), EndsWith("printed\n")) << device;
    ASSERT_EQ(computer().start("deleter " + device).wait(), 0u);
    EXPECT_THAT(spool(print, std::chrono::seconds(40)), EndsWith("printed\n")) << device;
  };
  plugIn();
  expectFound("8193");
  run("spool printer delete Office");
  connectToNetwork();
  expectFound("18433");
}

/// Uses the system before any program of the administrators does.
TEST_PROGRAM(earlybird) {
  becomeOrdinaryUser(kAnotherUser);
  const Caller call;
  LONG id = 0;
  if (LONG code = call.start(id)) return static_cast<uint32_t>(code);
  puts("is there");
  Sleep(INFINITE);
  return 0;
}

/// Two hosts would take the printer from each other.
TEST_F(AccountsWhileOthersPrint, ShareTheirHostThoughTheyComeFirst) {
  run("VR__duze.exe -resume");
  platform::Program first = computer().start("earlybird");
  first.waitForOutput("is there");
  const auto states = computer().root() / "run/services/state";
  EXPECT_TRUE(exists(states / "vr___device"));
  EXPECT_FALSE(exists(states / "vr___device~65533"));
}

/// Prints a letter through a host of his own, and takes his time.
TEST_PROGRAM(writer) {
  becomeOrdinaryUser();
  const Caller call;
  LONG id = 0, code = call.start(id), written = 0;
  const auto note = [&](LONG next) { code = code ? code : next; };
  const auto write = [&](const std::string& text) {
    note(call(api::KivWritePrinter(), id, 8193, reinterpret_cast<const BYTE*>(text.data()),
              static_cast<LONG>(text.size()), &written));
  };
  note(call(api::KivDiscovery(), id, "USB1", ""));
  note(call(api::KivOpenPrinter(), id, 8193));
  note(call(api::KivStartJobPrinter(), id, 8193, 1, "Office", "PC", "doc", "ann"));
  write("Dear ");
  puts("writes");
  std::getchar();
  write("Ann\x1B*\x82" + std::string(4, '\0') + "\xAC");
  note(call(api::KivEndJobPrinter(), id, 8193));
  printf("code %d\n", static_cast<int>(code));
  Sleep(INFINITE);  // with the printer open
  return 0;
}

/// His host gives way to the one for all only then.
TEST_F(AccountsWhileOthersPrint, PrintToTheEndWhatTheyBeganBefore) {
  const platform::LibrariesForAll libraries;
  const std::string end = "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  plugIn();
  spool("print Office " + write("first.prn", "first" + end) + " --wait");
  spooler_->kill();
  killHost();
  platform::Program writer = computer().start("writer");
  writer.waitForOutput("writes");
  spooler_.emplace(startSpooler());
  platform::Program window = computer().start("earlybird");  // wants the host for all first
  Sleep(1000);
  spool("print Office " + write("letter.prn", "letter" + end));
  letPass(std::chrono::seconds(20));
  writer.tell("go on");
  writer.waitForOutput("code 0");
  for (int look = 0; getDocuments().size() < 3; ++look, Sleep(50)) ASSERT_LT(look, 1200);
  EXPECT_THAT(getDocuments(), ElementsAre("first" + end, "Dear Ann" + end, "letter" + end));
}

// ---- the registry -------------------------------------------------------------------------------------------------

TEST_PROGRAM(setter) {
  becomeOrdinaryUser();
  return static_cast<uint32_t>(
      guard([&] { RegistryKey(kRoot + words[1], true).setValue(words[2], std::string("{1}")); }));
}

TEST_F(Accounts, NameNoClassThatTheHostWorksWith) {
  RegistryKey::recurseDeleteKey("Software\\VornInkJet");  // the installation makes all of it
  run("VR__duze.exe -install");
  const struct {
    uint32_t code;
    std::vector<const char*> values;
  } kKeys[] = {{5,
                {"Local\\vr__\\Runtime ServerCLSID", "Local\\vr__\\Runtime\\SupportedDevices x",
                 "Local\\vr__\\Transports\\Local USB1", "Local\\vr__\\New x", "New x",
                 "Shared\\PrinterStore 8193", "Shared\\VUD3 x", "Shared\\New x"}},
               {0,
                {"Local\\vr__\\Settings x", "Local\\vr__\\Usb1\\Settings x", "Local\\vr__\\Vud3\\Settings x",
                 "Shared\\Settings x", "Shared\\VUD3\\Settings x"}}};
  for (auto& [code, values] : kKeys)
    for (const char* value : values) EXPECT_EQ(letUser(std::string("setter ") + value), code) << value;

  // The administrator himself may be wrong.
  const std::string foreign = "{12345678-0001-0002-0304-05060708090A}";
  RegistryKey::secured("CLSID\\" + foreign, HKEY_CLASSES_ROOT).setValue("", std::string("Another.Product"));
  RegistryKey(kOwn + "Runtime").setValue("ServerCLSID", foreign);
  for (const char* action : {"-suspend", "-resume", "-suspend"}) run(std::string("VR__duze.exe ") + action);
  std::string name;
  EXPECT_TRUE(RegistryKey("CLSID\\" + foreign, false, HKEY_CLASSES_ROOT).getValue("", name));
  EXPECT_EQ(name, "Another.Product");
}

// ---- locks --------------------------------------------------------------------------------------------------------

/// Takes a lock that everybody shares, and never gives it back.
TEST_PROGRAM(keeper) {
  becomeOrdinaryUser();
  Mutex lock(false, words[1], true);
  lock.acquire(INFINITE);
  puts("keeps it");
  Sleep(INFINITE);
  return 0;
}

platform::Program keep(const std::string& name) {
  platform::Program keeper = platform::Computer::own().start("keeper \"" + name + '"');
  keeper.waitForOutput("keeps it");
  return keeper;
}

/// However slow the machine is: many calls that each waited for the lock would take longer.
template <class Call>
void expectNoWait(DWORD patience, Call call) {
  constexpr DWORD kCalls = 20;
  const DWORD start = GetTickCount();
  for (DWORD i = 0; i < kCalls; ++i) call();
  EXPECT_LT(GetTickCount() - start, kCalls * patience);
}

TEST_F(Accounts, KeepNoDeviceFromOthersWithTheLockOfTheStores) {
  start();
  killHost();
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 1722);
  auto keeper = keep("persistenceStoreMutex");
  ASSERT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);
  expectNoWait(2000, [&] {
    EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
    EXPECT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);
  });
  EXPECT_EQ(call_.print(id_, 1, kLetter), 0);
  EXPECT_THAT(getDocuments(), ElementsAre(kLetter));
  EXPECT_EQ(countLines("keeps the mutex"), 1);
  end();
}

TEST_F(Accounts, KeepNobodyFromStartingTheHost) {
  run("VR__duze.exe -resume");
  std::string host;
  RegistryKey(kOwn + "Runtime").getValue("ServerCLSID", host);
  auto launch = keep("launch " + host), offer = keep("offer " + host);
  start();
  EXPECT_EQ(call_.print(id_, 1, kLetter), 0);
  end();
}

TEST_F(Accounts, KeepNobodyWaitingWithTheLockOfTheLog) {
  log("ComClient", 2);
  log("Server", 2);
  start();
  auto keeper = keep("QNLOG_vr__.log");
  const size_t before = readLog().size();
  expectNoWait(5000, [&] {
    EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
    EXPECT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);
  });
  EXPECT_EQ(readLog().size(), before);
  keeper.kill();
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  EXPECT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);
  EXPECT_THAT(readLog().back(), HasSubstr("KivClosePrinter(8193)"));
  end();
}

/// The printers on the network that a search finds.
std::vector<DWORD> findNetworkPrinters(const Caller& call, LONG id) {
  static std::vector<DWORD> found;
  found.clear();
  EXPECT_EQ(call(api::KivDiscovery(), id, "VUD3", ""), 0);
  EnumPrintersCallback* note = [](LONG, DWORD handle) { return found.push_back(handle), 0; };
  EXPECT_EQ(call(api::KivEnumPrinters(), id, "VUD3", nullptr, note), 0);
  return found;
}

TEST_F(Accounts, KeepOnlyNewPrintersWithTheLockOfTheHandles) {
  start();
  platform::Program printers =
      computer().start("netdev " + computer().address(20) + ",0200001A2B3C,1,12AB3456 " +
                       computer().address(21) + ",0200001A2B3D,1,12AB3456");
  printers.waitForOutput("2: on");
  printers.order("2: off");
  ASSERT_THAT(findNetworkPrinters(call_, id_), testing::SizeIs(1));
  auto keeper = keep("QN__VUD3HANDLES");
  printers.order("2: on");
  EXPECT_THAT(findNetworkPrinters(call_, id_), testing::SizeIs(1));
  keeper.kill();
  EXPECT_THAT(findNetworkPrinters(call_, id_), testing::SizeIs(2));
  end();
}

}  // namespace
}  // namespace kiv
