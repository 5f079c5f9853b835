// The monitor's three tables, with the test in the place of the system and of the other monitor.

#include <winspool.h>

#include <cstring>

#include "api/Callbacks.h"
#include "client/loader/recorder/RecorderFixture.h"
#include "framework/settings/RegistryKey.h"
#include "monitor/Families.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

using testing::ElementsAre;

/// The system knows the printer 8193 on the port USB001. No spooler runs: what it is told is lost.
class EntriesTest : public RecorderFixture {
protected:
  inline static const std::string kRoot = "Software\\VornInkJet\\Kiv\\";

  EntriesTest() : RecorderFixture("vr__vevo.dll") {
    playAs("vr__dude.dll");
    RegistryKey(kRoot + "Local\\vr__\\Runtime", true).setValue("DefaultModelName", std::string("Demo_100"));
    RegistryKey("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office", true)
        .setValue("Port", std::string("USB001"));
    platform::Computer::own().install("VR__zivo.dll", "vr__zivo.dll");
    library_ = LoadLibraryA("vr__zivo.dll");
    part_ = [this](const RecordedCall& call) { return answer(call); };
  }
  ~EntriesTest() override {
    find<BOOL()>("Uninitialize")();
    FreeLibrary(library_);
    RegistryKey::recurseDeleteKey("Software\\VornInkJet");
  }

  template <class Function>
  Function* find(const char* name) {
    return reinterpret_cast<Function*>(GetProcAddress(library_, name));
  }
  MONITOR2& startXcv() { return *find<MONITOR2*(void*, void*)>("InitializePrintMonitor2")(nullptr, nullptr); }
  MONITOR& startNt() { return find<MONITOREX*(void*)>("InitializePrintMonitor")(nullptr)->Monitor; }
  MONITOR9X start9x() {
    MONITOR9X table{};
    find<BOOL(void*, MONITOR9X*)>("InitializeMonitorEx")(nullptr, &table);
    return table;
  }

  /// What the system answers to that call from now on.
  void setResult(const std::string& name, LONG code) {
    codes_.change([&](auto& codes) { codes["Kiv" + name] = code; });
  }
  /// The calls for the printer since the last time, without their ids.
  Lines calledForPrinter() {
    Lines names;
    for (const std::string& line : called())
      if (line.ends_with(" 8193")) names.push_back(line.substr(0, line.find(' ')));
    return names;
  }

  std::u16string port_ = u"USB001", foreign_ = u"LPT1:", printer_ = u"Office";
  BYTE page_[10] = {};
  DWORD written_ = 0;
  HANDLE handle_ = nullptr;
  LONG trueEnd_ = 0;
  const char* transport_ = "VUD3";
  std::atomic<NotificationCallback*> onNotification_ = nullptr;

private:
  LONG answer(const RecordedCall& call) {
    std::string name = call.name;
    if (LONG code = codes_.get()[name]) return code;
    if (name == "KivEnumSpecificPrinter") {
      if (call.texts[0] != std::string("USB001")) return ERROR_NOT_FOUND;
      *static_cast<DWORD*>(call.out) = 8193;
    }
    if (name == "KivWritePrinter") *static_cast<LONG*>(call.out) = call.numbers[0];
    if (name == "KivGetStringPrinter" && call.texts[0] == std::string(property::kTransport))
      strcpy(static_cast<char*>(call.buffer), transport_);
    if (name == "KivGetLongPrinter") *static_cast<LONG*>(call.out) = trueEnd_;
    if (name == "KivRegisterForNotificationsPrinter")
      onNotification_ = reinterpret_cast<NotificationCallback*>(call.callback);
    return ERROR_SUCCESS;
  }

  HMODULE library_;
  Guarded<std::map<std::string, LONG>> codes_;
};

// ---- the older tables ----

std::string heard;  // by the other monitor
BOOL hear(const char* call) {
  heard += call;
  return TRUE;
}
template <class Table>
Table makeOtherMonitor() {
  Table table{};
  table.pfnOpenPort = [](auto, LPHANDLE) { return hear("open "); };
  table.pfnStartDocPort = [](HANDLE, auto, DWORD, DWORD, LPBYTE) { return hear("start "); };
  table.pfnWritePort = [](HANDLE, LPBYTE, DWORD, LPDWORD) { return hear("write "); };
  table.pfnEndDocPort = [](HANDLE) { return hear("end "); };
  table.pfnClosePort = [](HANDLE) { return hear("close "); };
  heard.clear();
  return table;
}

template <class Table, class Text>
void printThrough(Table table, Text port, Text printer) {
  Table other = makeOtherMonitor<Table>();
  HANDLE handle = nullptr;
  BYTE page[10] = {};
  DWORD written = 0;
  ASSERT_TRUE(table.pfnOpenPortEx(port.data(), printer.data(), &handle, &other));
  ASSERT_TRUE(table.pfnStartDocPort(handle, printer.data(), 1, 1, nullptr));
  EXPECT_TRUE(table.pfnWritePort(handle, page, sizeof page, &written));
  EXPECT_TRUE(table.pfnEndDocPort(handle));
  EXPECT_TRUE(table.pfnClosePort(handle));
}

const auto kOneJob = ElementsAre("OpenPrinter", "StartJobPrinter", "GetLongPrinter", "WritePrinter",
                                 "EndJobPrinter", "ClosePrinter");

TEST_F(EntriesTest, OfNtOpenAForeignPortForEachDocument) {
  MONITOR table = startNt();
  printThrough(table, port_, printer_);
  EXPECT_THAT(calledForPrinter(), kOneJob);
  EXPECT_EQ(heard, "");
  printThrough(table, foreign_, printer_);
  EXPECT_EQ(heard, "open close open start write end close ");
  EXPECT_TRUE(table.pfnEndDocPort(nullptr));
}

TEST_F(EntriesTest, Of9xKeepAForeignPortOpen) {
  MONITOR9X table = start9x();
  printThrough<MONITOR9X, std::string>(table, "USB001", "Office");
  EXPECT_THAT(calledForPrinter(), kOneJob);
  printThrough<MONITOR9X, std::string>(table, "LPT1:", "Office");
  EXPECT_EQ(heard, "open start write end close ");
  EXPECT_FALSE(table.pfnEndDocPort(nullptr));
}

TEST_F(EntriesTest, NeedNoDialogWhileAnInstallationIsSilent) {
  MONITOR table = startNt();
  EXPECT_FALSE(table.pfnAddPort(nullptr, nullptr, printer_.data()));
  EXPECT_EQ(GetLastError(), DWORD{ERROR_MOD_NOT_FOUND});
  RegistryKey(kRoot + "Local\\vr__\\Settings", true).setValue("SilentInstall", DWORD{0});
  EXPECT_TRUE(table.pfnAddPort(nullptr, nullptr, printer_.data()));
  playAs("vr__ruzi.dll");  // a library, but one without dialogs
  EXPECT_FALSE(table.pfnDeletePort(nullptr, nullptr, port_.data()));
  EXPECT_EQ(GetLastError(), DWORD{ERROR_PROC_NOT_FOUND});
}

TEST_F(EntriesTest, LeaveTheCountOfAListAloneThatTheyDoNotKnow) {
  DWORD needed = 9, count = 9;
  EXPECT_TRUE(startXcv().pfnEnumPorts(nullptr, nullptr, 3, page_, sizeof page_, &needed, &count));
  EXPECT_EQ(needed, 0u);
  EXPECT_EQ(count, 9u);
}

// ---- documents ----

class DocumentTest : public EntriesTest {
protected:
  DocumentTest() {
    EXPECT_TRUE(table_.pfnOpenPortEx(nullptr, nullptr, port_.data(), printer_.data(), &handle_, &table_));
  }

  void start(DWORD job) { ASSERT_TRUE(table_.pfnStartDocPort(handle_, printer_.data(), job, 1, nullptr)); }
  /// The last error of a FALSE; -1 for TRUE.
  int write() {
    return table_.pfnWritePort(handle_, page_, sizeof page_, &written_) ? -1
                                                                        : static_cast<int>(GetLastError());
  }
  void end() { EXPECT_TRUE(table_.pfnEndDocPort(handle_)); }
  void print(DWORD job) {
    start(job);
    EXPECT_EQ(write(), -1);
    end();
  }
  int report(WORD job) {
    const BYTE id[] = {static_cast<BYTE>(job), static_cast<BYTE>(job >> 8)};
    return onNotification_.load()(8193, 1, 8, id, sizeof id, 0);
  }
  /// A job that has waited for its last page gives the printer back when it is marked. How many do within that time.
  long countMarked(DWORD seconds, long expected) {
    platform::Computer::own().setClockSpeed(200);
    Sleep(seconds * 1000);
    long marked = 0;
    for (int look = 0;
         (marked += std::ranges::count(calledForPrinter(), "ClosePrinter")) < expected && look < 1000; ++look)
      Sleep(2000);
    platform::Computer::own().setClockSpeed(0);
    return marked;
  }

  MONITOR2& table_ = startXcv();
};

TEST_F(DocumentTest, TriesAPrinterThatIsAwayEveryTwoMinutes) {
  start(1);
  setResult("OpenPrinter", 6);
  EXPECT_EQ(write(), 6);
  setResult("OpenPrinter", 0);
  EXPECT_EQ(write(), 0);
  EXPECT_THAT(calledForPrinter(), ElementsAre("OpenPrinter", "GetStringPrinter"));
  platform::Computer::own().jumpClock(std::chrono::seconds(121));
  setResult("StartJobPrinter", 5);
  EXPECT_EQ(write(), 5);
  EXPECT_THAT(calledForPrinter(), ElementsAre("OpenPrinter", "StartJobPrinter", "ClosePrinter"));
  setResult("StartJobPrinter", 0);
  EXPECT_EQ(write(), -1) << "one that is only busy is tried at once";
  setResult("WritePrinter", 1);
  written_ = 0;
  EXPECT_EQ(write(), 1);
  EXPECT_EQ(written_, sizeof page_) << "cancelled at the device";
  end();
}

TEST_F(DocumentTest, TriesAPrinterOnUsbWithEachWrite) {
  transport_ = "USB1";
  start(1);
  setResult("OpenPrinter", 6);
  for (int attempt = 0; attempt < 2; ++attempt) EXPECT_EQ(write(), 6);
  setResult("OpenPrinter", 0);
  EXPECT_EQ(write(), -1);
  end();
}

TEST_F(DocumentTest, WaitsForItsOwnReport) {
  trueEnd_ = 1;
  print(0x10001);
  print(2);
  EXPECT_EQ(report(3), 1168);
  EXPECT_EQ(countMarked(30, 0), 0);
  EXPECT_EQ(report(1), 0);
  EXPECT_EQ(countMarked(30, 1), 1);
  RegistryKey(kRoot + "Shared\\Ip1\\Settings", true).setValue("TeojTimeout", DWORD{1});
  EXPECT_EQ(countMarked(90, 1), 1);
}

TEST_F(DocumentTest, WaitsNoLongerForAHostThatHasDiedButForTheNextOne) {
  trueEnd_ = 1;
  auto loseHost = [&] {
    setResult("OpenPrinter", 1722);
    start(9);
    EXPECT_EQ(write(), 1722);
    end();
    setResult("OpenPrinter", 0);
  };
  loseHost();
  print(1);
  EXPECT_EQ(countMarked(30, 0), 0);
  loseHost();
  EXPECT_EQ(countMarked(30, 1), 1);
}

/// Somebody has it printed again, for its last page never came out.
TEST_F(DocumentTest, IsNotEndedByTheReportOfItsLastTurn) {
  trueEnd_ = 1;
  print(1);
  start(1);
  EXPECT_EQ(write(), -1);
  report(1);
  EXPECT_EQ(countMarked(30, 1), 1);
  end();
  EXPECT_THAT(calledForPrinter(), ElementsAre("EndJobPrinter"));
  EXPECT_EQ(report(1), 0);
  EXPECT_EQ(countMarked(0, 1), 1);
}

}  // namespace
}  // namespace kiv
