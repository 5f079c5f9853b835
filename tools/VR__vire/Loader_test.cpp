// The loader server on the computer ANNEX2, which is this one, and those who call it.

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "platform/computer/RpcPeer.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/ClientStory.h"
#include "tools/VR__vire/PeerToPeerLoader.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::Program;
using platform::RpcPeer;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::MatchesRegex;
using namespace PeerToPeerLoader;

const std::string kNdr = "04 5D 88 8A EB 1C C9 11 9F E8 08 00 2B 10 48 60 02 00 00 00";

std::string bindTo(const std::string& interface) {
  return "05 00 0B 03 10 00 00 00 48 00 00 00 01 00 00 00 D0 16 D0 16 00 00 00 00 01 00 00 00 00 00 01 00 " +
         interface + " 01 00 00 00 " + kNdr;
}
const std::string kBind = bindTo("13 5E 77 7D 1E BC EC 49 A6 27 95 EA BE 6D 52 8B");
const std::string kBindManagement = bindTo("80 BD A8 AF 8A 7D C9 11 BE F4 08 00 2B 10 29 89");

std::string request(UINT operation) {
  return "05 00 00 03 10 00 00 00 18 00 00 00 02 00 00 00 00 00 00 00 00 00 0" + std::to_string(operation) +
         " 00";
}

/// The whole response, but for its hint.
auto answers(LONG result, const std::string& call = "02") {
  std::string bytes = toHexString(&result, sizeof result, true);
  for (char& digit : bytes) digit = static_cast<char>(std::toupper(digit));
  bytes.pop_back();
  return MatchesRegex("05 00 02 03 10 00 00 00 1C 00 00 00 " + call + " 00 00 00 .. .. .. .. 00 00 00 00 " +
                      bytes);
}

template <class Condition>
bool comesTrue(Condition condition) {
  for (int look = 0; look < 3000 && !condition(); ++look) Sleep(20);
  return condition();
}

class LoaderStory : public SystemStory {
protected:
  static constexpr int kHere = 1, kNextDoor = 2;
  static constexpr DWORD kMissing = 0xFFFFFFFF;
  inline static const std::string kBrand = "Software\\VornInkJet", kOle = "Software\\Microsoft\\OLE";
  inline static const std::string kSettings = kProduct + "Settings";

  LoaderStory() {
    computer().set("name", "ANNEX2");
    log("PPServer", 2);
    internet_.setValue("EnableAutodial", 1);
  }

  static void setUpNextDoor(Computer& other) {
    installProduct({"system"}, other);
    other.set("interface", computer().address(kNextDoor) + "/255.255.255.0");
    std::filesystem::create_directory_symlink(computer().root(), other.root() / "hosts/ANNEX2");
  }
  static Program startLoader() {
    Program loader = computer().start("vr__vire.exe");
    RpcPeer::waitForServer(computer(), kId);
    return loader;
  }
  static RpcPeer connect(int from, const std::string& bind = kBind) {
    RpcPeer peer(computer(), kId, computer().address(from));
    EXPECT_THAT(peer.ask(bind), EndsWith("00 00 00 00 " + kNdr));
    return peer;
  }
  static std::string ask(UINT operation, int from = kNextDoor) {
    return connect(from).ask(request(operation));
  }
  static void end(Program& loader) {
    EXPECT_THAT(ask(kStopServer, kHere), answers(0));
    EXPECT_EQ(loader.wait(), 0u);
  }
  static bool hostEnds() {
    return comesTrue([] { return getHost() == 0; });
  }

  static DWORD number(const std::string& key, const char* name) {
    DWORD value = kMissing;
    guard([&] { RegistryKey(key).getValue(name, value); });
    return value;
  }
  static std::string text(const std::string& key, const char* name) {
    std::string value = "missing";
    guard([&] { RegistryKey(key).getValue(name, value); });
    return value;
  }
  DWORD autodial() {
    DWORD value = kMissing;
    internet_.getValue("EnableAutodial", value);
    return value;
  }

  RegistryKey internet_{"Software\\Microsoft\\Windows\\CurrentVersion\\Internet Settings", true,
                        HKEY_CURRENT_USER};
};

class LoaderStoryOn98 : public LoaderStory {};

// ---- two computers ----

std::string makeDocument() {
  std::string document = "\x1B@";
  for (int line = 0; line < 30000; ++line) document += "line " + std::to_string(line) + "\r\n";
  return document + "\f\x1B*\x82" + std::string(4, '\0') + "\xAC";
}

/// Prints on ANNEX2, and stays until it is told to go.
TEST_PROGRAM(neighbour) {
  const Caller call;
  DWORD printer = 0;
  LONG id = 0, code = call(api::KivInitialize());
  if (code == 0) code = call(api::KivGetClientId(), &id, "ANNEX2");
  if (code == 0) code = call(api::KivEnumSpecificPrinter(), id, "USB001", &printer);
  if (code == 0) code = call.print(id, 1, makeDocument());
  printf("%s, code %x\n", id ? "client" : "no client", code);
  getchar();
  return call(api::KivUninitialize());
}

TEST_F(LoaderStoryOn98, LetsTheComputerNextDoorPrint) {
  Computer office;
  setUpNextDoor(office);
  ASSERT_EQ(office.start("VR__duze.exe -resume").wait(), 0u);
  set("Settings", "CpdPrinterMwo", 0);
  run("VR__duze.exe -resume");
  Program device = computer().start("allinone");
  device.waitForOutput("plugged into port");

  Program tooEarly = office.start("neighbour");
  tooEarly.waitForOutput("\n");
  EXPECT_EQ(tooEarly.output(), "no client, code 80080005\n");

  Program loader = startLoader();
  EXPECT_EQ(number(kBrand, "Enable P2P"), 1u);
  EXPECT_EQ(text(kOle, "EnableDCOM") + text(kOle, "EnableRemoteConnect"), "YY");
  EXPECT_EQ(number(kSettings, "SetDCOM"), 1u);
  EXPECT_EQ(number(kSettings, "SetRemoteConnect"), 1u);
  EXPECT_EQ(getHost(), 0u);

  Program neighbour = office.start("neighbour");
  neighbour.waitForOutput("\n");
  EXPECT_EQ(neighbour.output(), "client, code 0\n");
  EXPECT_NE(getHost(), 0u);
  EXPECT_EQ(autodial(), 0u);
  neighbour.tell("");
  EXPECT_EQ(neighbour.wait(), 0u);
  EXPECT_EQ(autodial(), 1u);
  EXPECT_TRUE(hostEnds());
  EXPECT_TRUE(getDocuments() == std::vector{makeDocument()});

  RpcPeer here(computer(), kId, computer().address(kHere));
  std::string port = std::to_string(RpcPeer::waitForServer(computer(), kId));
  EXPECT_THAT(here.ask(kBind),
              MatchesRegex("05 00 0C 03 10 00 00 00 3C 00 00 00 01 00 00 00 D0 16 D0 16 .. .. .. .. 06 00 " +
                           toHexString(port.c_str(), 6, true) + "01 00 00 00 00 00 00 00 " + kNdr));
  EXPECT_THAT(here.ask(request(3)),
              MatchesRegex("05 00 03 03 10 00 00 00 20 00 00 00 02 00 00 00 .. .. .. .. "
                           "00 00 00 00 02 00 01 1C 00 00 00 00"));
  EXPECT_THAT(here.ask("05 00 00 03 00 00 00 00 00 18 00 00 00 00 00 06 00 00 00 00 00 00 00 02"),
              answers(0, "06"))
      << "big-endian";
  EXPECT_EQ(loader.wait(), 0u);

  std::ifstream file(computer().file("C:\\vr__.log"));
  const std::string category = "PPServer" + std::string(18, ' ');
  std::vector<std::string> lines;
  for (std::string line; std::getline(file, line, '\r');)
    if (size_t at = line.find(category); at != line.npos) lines.push_back(line.substr(at + category.size()));
  EXPECT_THAT(lines, ElementsAre("+RpcServer::start()", "+start the KIV system", "-start the KIV system rc=0",
                                 "+stop the KIV system", "-stop the KIV system rc=0", "+stop the PPL server",
                                 "-stop the PPL server rc=0", "-RpcServer::start() rc=0"));
}

TEST_F(LoaderStoryOn98, IsLeftAsItWasByANeighbourWhoCannotConnect) {
  Computer office;
  setUpNextDoor(office);
  // It asks for a class that the host here does not have.
  office.importRegistry("REGEDIT4\n[HKEY_LOCAL_MACHINE\\" + kProduct +
                        "Runtime]\n\"ServerCLSID\"=\"{00000001-0002-0003-0004-000000000005}\"\n");
  ASSERT_EQ(office.start("VR__duze.exe -resume").wait(), 0u);
  run("VR__duze.exe -resume");
  Program loader = startLoader(), neighbour = office.start("neighbour");
  neighbour.waitForOutput("\n");
  EXPECT_EQ(neighbour.output(), "no client, code 80080005\n");
  EXPECT_THAT(readLog(), testing::Contains("-start the KIV system rc=0"));
  ASSERT_EQ(autodial(), 1u);
  EXPECT_TRUE(hostEnds());
  end(loader);
}

TEST_F(LoaderStoryOn98, IsNotEndedFromAnotherComputer) {
  Program loader = startLoader();
  constexpr UINT kManagementStop = 3;
  EXPECT_THAT(ask(kStopServer), answers(5));
  EXPECT_THAT(connect(kNextDoor, kBindManagement).ask(request(kManagementStop)), answers(5));
  EXPECT_THAT(ask(kStopKivSystem), answers(0)) << "it goes on";
  EXPECT_THAT(connect(kHere, kBindManagement).ask(request(kManagementStop)), answers(0));
  EXPECT_EQ(loader.wait(), 0u);
}

/// The memory that a process has written.
[[maybe_unused]] long getKilobytes(const Program& program) {
  std::ifstream status("/proc/" + std::to_string(program.id()) + "/status");
  long value = -1;
  for (std::string word; status >> word && word != "RssAnon:";) continue;
  EXPECT_TRUE(status >> value);
  return value;
}

TEST_F(LoaderStoryOn98, BearsNonsense) {
  // Some of it is a start; what that loads is no growth.
  std::filesystem::remove(computer().file("C:\\WINDOWS\\system32\\VR__vevo.dll"));
  run("VR__duze.exe -resume");
  Program loader = startLoader();
  RpcPeer::talkNonsense(computer(), kId, kBind, request(3), 1000);
#ifndef HOUSE_SANITIZED  // they keep what was freed
  long before = getKilobytes(loader);
  RpcPeer::talkNonsense(computer(), kId, kBind, request(3), 10000);
  EXPECT_LT(getKilobytes(loader), before + 300);
#endif
  computer().install("VR__vevo.dll", "VR__vevo.dll");
  // Bytes behind a request do not count.
  EXPECT_THAT(connect(kNextDoor).ask("05 00 00 03 10 00 00 00 1B 00 00 00 02 00 00 00 00*8 'abc'"),
              answers(0));
  EXPECT_NE(getHost(), 0u);
  end(loader);
}

// ---- starts and stops ----

TEST_F(LoaderStoryOn98, KeepsTheSystemUntilTheLastStopOrItsOwnEnd) {
  run("VR__duze.exe -resume");
  internet_.setValue("EnableAutodial", 7);
  Program loader = startLoader();
  for (int starts = 0; starts < 2; ++starts) EXPECT_THAT(ask(kStartKivSystem), answers(0));
  uint32_t host = getHost();
  EXPECT_THAT(ask(kStopKivSystem), answers(0));
  EXPECT_EQ(autodial(), 7u) << "not the 0 that the second start has found";
  EXPECT_THAT(ask(kStartKivSystem), answers(0));
  EXPECT_EQ(getHost(), host);
  EXPECT_EQ(autodial(), 0u);
  end(loader);
  EXPECT_EQ(autodial(), 7u);
  EXPECT_TRUE(hostEnds());
}

TEST_F(LoaderStoryOn98, LeavesNothingOfAFailedStart) {
  Program loader = startLoader();
  // Its own client library now asks the loader client for a start on this computer, and must not wait for it.
  EXPECT_THAT(ask(kStartKivSystem), answers(REGDB_E_CLASSNOTREG));
  EXPECT_EQ(autodial(), 1u);
  std::filesystem::remove(computer().file("C:\\WINDOWS\\system32\\VR__vevo.dll"));
  EXPECT_THAT(ask(kStartKivSystem), answers(ERROR_MOD_NOT_FOUND)) << "it has kept the library";
  EXPECT_EQ(autodial(), 1u);

  computer().install("VR__vevo.dll", "VR__vevo.dll");
  run("VR__duze.exe -resume");
  EXPECT_THAT(ask(kStartKivSystem), answers(0));
  EXPECT_THAT(ask(kStopKivSystem), answers(0));
  EXPECT_TRUE(hostEnds());
  end(loader);
}

TEST_F(LoaderStoryOn98, LeavesTheUsersDiallingAloneAtAStopTooMany) {
  run("VR__duze.exe -resume");
  Program loader = startLoader();
  EXPECT_THAT(ask(kStopKivSystem), answers(0));
  EXPECT_EQ(autodial(), 1u);
  for (UINT operation : {kStartKivSystem, kStopKivSystem}) EXPECT_THAT(ask(operation), answers(0));
  internet_.setValue("EnableAutodial", 2);
  EXPECT_THAT(ask(kStopKivSystem), answers(0));
  EXPECT_EQ(autodial(), 2u) << "the 1 is forgotten";

  internet_.setValue("EnableAutodial", Data("\1"));
  for (UINT operation : {kStartKivSystem, kStopKivSystem}) EXPECT_THAT(ask(operation), answers(0));
  EXPECT_EQ(internet_.getValueType("EnableAutodial"), REG_BINARY);

  internet_.deleteValue("EnableAutodial");
  EXPECT_THAT(ask(kStartKivSystem), answers(0));
  EXPECT_EQ(autodial(), kMissing);
  EXPECT_THAT(ask(kStopKivSystem), answers(0));
  EXPECT_EQ(autodial(), 0u);
  end(loader);
}

TEST_F(LoaderStoryOn98, LetsManyStartAndStopAtOnce) {
  run("VR__duze.exe -resume");
  Program loader = startLoader();
  constexpr int kRounds = 5;
  std::vector<RpcPeer> callers;
  while (callers.size() < 12) callers.push_back(connect(kNextDoor));
  for (int round = 0; round < kRounds; ++round)
    for (RpcPeer& caller : callers) caller.send(request(kStartKivSystem) + " " + request(kStopKivSystem));
  for (RpcPeer& caller : callers)
    for (int replies = 0; replies < 2 * kRounds; ++replies) ASSERT_THAT(caller.receive(), answers(0));
  EXPECT_EQ(autodial(), 1u);
  EXPECT_TRUE(hostEnds());
  end(loader);
}

TEST_F(LoaderStoryOn98, IsNotAskedToStartItsOwnComputer) {
  HMODULE client = LoadLibraryA("vr__rura.dll");
  auto call = [&](const char* name, const char* host) {
    return reinterpret_cast<int (*)(const char*)>(GetProcAddress(client, name))(host);
  };
  char own[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof own;
  GetComputerNameA(own, &size);
  EXPECT_EQ(call("StopRemoteKiv", ""), EPT_S_NOT_REGISTERED);
  Program loader = startLoader();
  EXPECT_EQ(call("StartRemoteKiv", ""), 50);
  EXPECT_EQ(call("StartRemoteKiv", own), 50);
  EXPECT_EQ(call("StartRemoteKiv", "NOHOST"), 1722);
  EXPECT_EQ(call("StopPeerToPeerLoaderServer", own), 0);
  EXPECT_EQ(loader.wait(), 0u);
  EXPECT_THAT(readLog(), testing::Not(testing::Contains("+start the KIV system")));
  FreeLibrary(client);
}

// ---- the program's own start ----

TEST_F(LoaderStoryOn98, ComesAndGoesWithTheInstallation) {
  auto getLoaders = [] {
    auto processes = computer().getProcesses();
    return std::ranges::count_if(processes, [](auto& process) { return process.second == "VR__vire.exe"; });
  };
  computer().setClockSpeed(100);
  run("VR__duze.exe -install");
  computer().setClockSpeed(1);
  EXPECT_THAT(ask(kStartKivSystem), answers(0));
  EXPECT_EQ(getLoaders(), 1);
  run("VR__duze.exe -uninstall");
  EXPECT_TRUE(comesTrue([&] { return getLoaders() == 0; }));
  EXPECT_TRUE(hostEnds());
  EXPECT_EQ(autodial(), 1u);
  EXPECT_EQ(text(kOle, "EnableDCOM"), "Y");
}

TEST_F(LoaderStoryOn98, IsOneOfTwoThatStartAtTheSameMoment) {
  for (int round = 0; round < 50; ++round) {
    Program first = computer().start("vr__vire.exe"), second = computer().start("vr__vire.exe");
    ASSERT_TRUE(comesTrue([&] { return !first.isRunning() || !second.isRunning(); })) << round;
    ASSERT_THAT(ask(kStopServer, kHere), answers(0)) << round;
    ASSERT_EQ(first.wait(), 0u);
    ASSERT_EQ(second.wait(), 0u);
  }
  std::vector<std::string> lines = readLog();
  EXPECT_EQ(std::ranges::count(lines, "+RpcServer::start()"), 50);
}

TEST_F(LoaderStoryOn98, SwitchesOffOnlyWhatItHasSwitchedOn) {
  auto getState = [] {
    return text(kOle, "EnableDCOM") + " " + std::to_string(static_cast<int>(number(kSettings, "SetDCOM"))) +
           ", " + text(kOle, "EnableRemoteConnect") + " " +
           std::to_string(static_cast<int>(number(kSettings, "SetRemoteConnect")));
  };
  RegistryKey brand(kBrand);
  brand.setValue("Enable P2P", "1");
  run("vr__vire.exe");
  EXPECT_EQ(getState(), "missing -1, missing -1") << "a value of another type";
  brand.setValue("Enable P2P", DWORD{0});
  run("vr__vire.exe");
  EXPECT_EQ(getState(), "missing 0, missing 0");
  EXPECT_THAT(readLog(), IsEmpty());

  RegistryKey ole(kOle);
  ole.setValue("EnableRemoteConnect", "y");
  brand.setValue("Enable P2P", 5);
  Program loader = startLoader();
  EXPECT_EQ(getState(), "Y 1, y 0");
  ole.setValue("EnableDCOM", "off");
  run("vr__vire.exe");
  EXPECT_EQ(getState(), "Y 1, y 0") << "a second copy switches on, too";

  brand.setValue("Enable P2P", DWORD{0});
  run("vr__vire.exe");
  EXPECT_EQ(getState(), "N 0, y 0");
  end(loader);
}

/// There it could be: Windows 9x has no access lists.
TEST_F(LoaderStory, DoesNotOpenTheKeyOfOleToEveryone) {
  Program loader = startLoader();
  end(loader);
  ASSERT_EQ(text(kOle, "EnableDCOM"), "Y");
  // What everybody may write lies in a file of its own.
  auto isInOpenFile = [](const std::string& name) {
    std::ifstream file(computer().root() / "registry/open/open-wal", std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(file), {}).find(name) != std::string::npos;
  };
  RegistryKey("Software\\Microsoft\\Other", true).setValue("ForEveryone", 1);
  EXPECT_TRUE(isInOpenFile("ForEveryone"));
  EXPECT_FALSE(isInOpenFile("EnableDCOM"));
}

}  // namespace
}  // namespace kiv
