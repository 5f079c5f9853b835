// Printers with drivers: documents that a print processor makes ready, and what programs see of the driver.

#include <gmock/gmock.h>
#include <icm.h>
#include <signal.h>
#include <winddiui.h>
#include <windows.h>
#include <winspool.h>

#include "platform/computer/FullDisk.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/programs/spool/ToySpooler.h"

using namespace std::chrono_literals;
using platform::Computer;
using platform::contentOf;
using platform::pages;
using platform::Program;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

class ToyDriver : public testing::Test, protected platform::ToySpooler {
protected:
  ToyDriver() { addToyDriver("P1"); }
  std::string told() { return contentOf(computer_.file("C:\\driver.out")); }
};

}  // namespace

TEST_F(ToyDriver, MakesDocumentsReadyWhileTheyPrint) {
  const std::string letter = "page one\npage two\n";
  EXPECT_THAT(print("P1", letter, " --type TOY --wait"), EndsWith("18 of 18 bytes, printed\n"));
  print("P1", "QEMF" + letter, " --wait");  // as "print to file" leaves them
  print("P1", "ready data", " --wait");
  print("P2", "QEMF" + letter, " --wait");  // without a driver
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|onetwo][2 letter.prn|onetwo][3 letter.prn|ready data]");
  EXPECT_EQ(port("TOY2"), "[4 letter.prn|QEMFpage one\npage two\n]");
  EXPECT_EQ(print("P2", letter, " --type TOY"), "exit 1") << "nobody there knows that type";
}

TEST_F(ToyDriver, LosesOneDocumentByTroubleAndPrintsTheNextWhole) {
  struct Trouble {
    const char* document;
    const char* type;
    const char* reason;
    const char* printed;
  };
  const Trouble kTroubles[] = {
      {"page half\ncrash\n", "TOY", "its print processor has ended in the middle", "[1 letter.prn|half]"},
      {"page half\nfail 112\n", "TOY", "The disk is full", "[3 letter.prn|half]"},
      {"page none\n", "NT EMF 1.008", "The printer cannot print documents of that type", ""},
  };
  std::string expected;
  int job = 0;
  for (auto& trouble : kTroubles) {
    std::string said = print("P1", trouble.document, std::string(" --type \"") + trouble.type + "\" --wait");
    EXPECT_THAT(said,
                HasSubstr(std::string("error: it cannot be made ready for the printer (") + trouble.reason));
    EXPECT_THAT(said, EndsWith("exit 1"));
    print("P1", "page next\n", " --type TOY --wait");
    job += 2;
    expected += trouble.printed + ("[" + std::to_string(job) + " letter.prn|next]");
    EXPECT_EQ(port("TOY1"), expected);
  }
  // A person decides: it is kept, also over the spooler's end.
  kill();
  start();
  EXPECT_THAT(spool("jobs"), HasSubstr("The disk is full"));
  EXPECT_EQ(spool("restart 3"), "");
  waitFor("jobs", "The disk is full");
  EXPECT_EQ(port("TOY1"), expected + "[3 letter.prn|half]");
}

TEST_F(ToyDriver, StopsWhenTheDocumentIsCancelled) {
  print("P1", "page begin\nendless\n", " --type TOY");
  while (port("TOY1").find("begin.") == std::string::npos) Sleep(1);
  EXPECT_EQ(spool("cancel 1"), "");
  print("P1", "page next\n", " --type TOY --wait");
  EXPECT_THAT(port("TOY1"), EndsWith(".][2 letter.prn|next]"));
  EXPECT_THAT(told(), EndsWith("refused 63\n"));
  EXPECT_THAT(spool("jobs"), HasSubstr("cancelled"));
}

// Only whole pages count, and of a photo there is but one.
TEST_F(ToyDriver, SaysThatACancelledPageMayComeOut) {
  Program command =
      computer_.start("spool print P1 " + file("letter.prn", "endless\n") + " --type TOY --wait");
  while (port("TOY1").find("|.") == std::string::npos) Sleep(1);
  ::kill(static_cast<pid_t>(command.id()), SIGINT);
  command.waitForOutput("is cancelled; what the printer has of it may still come out");
}

TEST_F(ToyDriver, BeginsAgainWhenThePortIsLost) {
  trouble("Write TOY1", RPC_S_CALL_FAILED);
  print("P1", "page one\npage two\n", " --type TOY");
  waitFor("jobs", "The call to the server broke off");
  trouble("Write TOY1", 0);
  waitFor("jobs", "18 of 18                 printed");
  EXPECT_THAT(port("TOY1"), EndsWith("][1 letter.prn|onetwo]"));
}

TEST_F(ToyDriver, IsAskedAboutItsPrinters) {
  EXPECT_EQ(spool("printer add Refused --port TOY3 --driver \"Toy Driver\""), "exit 1");
  EXPECT_EQ(spool("printers").find("Refused"), std::string::npos);
  EXPECT_EQ(spool("printer add P3 --port TOY3 --driver Nobody"), "exit 1");
  EXPECT_EQ(spool("printer add P2 --port TOY2 --driver \"Toy Driver\""), "") << "it was there without one";
  EXPECT_EQ(spool("printer add P2 --port TOY3"), "") << "which is the same driver";
  EXPECT_EQ(spool("printer delete P2"), "");
  EXPECT_EQ(spool("driver add Other missing.dll toydriver.dll"), "exit 1");
  EXPECT_EQ(spool("driver add Refused toydriver.dll toydriver.dll"), "exit 1");
  EXPECT_EQ(spool("printer add P4 --port TOY3 --driver Refused"), "exit 1") << "there is no such driver";
  EXPECT_EQ(
      told(),
      "driver Toy Driver\nprinter 3 P1\nprinter 3 Refused\nprinter 3 P2\nprinter 4 P2\ndriver Refused\n");
}

/// Prints a line for the toy driver as an ordinary user.
TEST_PROGRAM(guest) {
  becomeOrdinaryUser();
  WCHAR printer[] = u"P1", name[] = u"letter", type[] = u"TOY";
  DOC_INFO_1W document{name, nullptr, type};
  HANDLE handle;
  DWORD done;
  std::string text = words[1] + " " + words[2] + "\n";
  return OpenPrinterW(printer, &handle, nullptr) &&
                 StartDocPrinterW(handle, 1, reinterpret_cast<LPBYTE>(&document)) &&
                 WritePrinter(handle, text.data(), static_cast<DWORD>(text.size()), &done) &&
                 EndDocPrinter(handle)
             ? 0
             : GetLastError();
}

// Whoever writes a document decides what its print processor does.
TEST_F(ToyDriver, HasNoMoreRightsThanTheDocumentsOwner) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can print for others";
  const auto secret = computer_.file("C:\\WINDOWS\\secret");
  std::ofstream(secret) << "the administrator's";
  std::filesystem::permissions(secret, std::filesystem::perms(0600));
  EXPECT_EQ(computer_.start("guest copy C:\\WINDOWS\\secret").wait(), 0u);
  print("P1", "copy C:\\WINDOWS\\secret\n", " --type TOY --wait");
  EXPECT_EQ(port("TOY1"), "[1 letter|5][2 letter.prn|the administrator's]");
}

// He may stop his processes, but not the printer.
TEST_F(ToyDriver, LosesThePrinterWhenItIsStopped) {
  print("P1", "page begin\nendless\n", " --type TOY");
  while (port("TOY1").find("begin.") == std::string::npos) Sleep(1);
  for (auto& [process, program] : computer_.getProcesses())
    if (program == "prochost.exe") ::kill(static_cast<pid_t>(process), SIGSTOP);
  print("P1", "page next\n", " --type TOY");
  waitFor("jobs", "10 of 10                 printed");
  EXPECT_THAT(spool("jobs"), HasSubstr("its print processor has ended in the middle"));
}

// A document that was queued before documents had types.
TEST_F(ToyDriver, TakesDocumentsOfOlderSpoolers) {
  trouble("Start TOY1", ERROR_NOT_READY);
  print("P1", "old");
  waitFor("jobs", "The device is not ready");
  kill();
  const std::filesystem::path record = computer_.root() / "spool/0000000001.job";
  constexpr size_t kFrame = 2 * 4, kEnd = 4;
  constexpr size_t kNewTexts = 3 * 4 + 4 + 3 + 4;  // three empty ones, "RAW" and an account
  const std::string now = contentOf(record);
  std::ofstream(record, std::ios::binary) << now.substr(kFrame, now.size() - kFrame - kEnd - kNewTexts);
  trouble("Start TOY1", 0);
  start();
  waitFor("jobs", "3 of 3                   printed");
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|old]");
}

// ---- the functions, on the test's own computer ----

namespace {

class Programs : public testing::Test {
protected:
  Programs() {
    own().install("toymonitor.dll", "toymon.dll");
    own().deliver("modules/toydriver.dll", "spool/drivers/w32x86/3/toydriver.dll");
    spoolsv_.waitForOutput("ready");
    char name[] = "Toy", library[] = "toymon.dll";
    MONITOR_INFO_2A monitor{name, nullptr, library};
    EXPECT_TRUE(AddMonitorA(nullptr, 2, reinterpret_cast<LPBYTE>(&monitor)));
    WCHAR driverName[] = u"Toy Driver", file[] = u"toydriver.dll";
    DRIVER_INFO_2W driver{3, driverName, nullptr, file, nullptr, file};
    EXPECT_TRUE(AddPrinterDriverW(nullptr, 2, reinterpret_cast<LPBYTE>(&driver))) << GetLastError();
    WCHAR printerName[] = u"Office", port[] = u"TOY1";
    PRINTER_INFO_2W printer{};
    printer.pPrinterName = printerName;
    printer.pPortName = port;
    printer.pDriverName = driverName;
    printer_ = AddPrinterW(nullptr, 2, reinterpret_cast<LPBYTE>(&printer));
    EXPECT_TRUE(printer_) << GetLastError();
  }
  ~Programs() override { EXPECT_TRUE(ClosePrinter(printer_)); }

  static Computer& own() { return Computer::own(); }
  /// Of that level, whose record stands at the buffer's beginning.
  std::vector<BYTE> get(DWORD level) {
    DWORD needed = 0;
    EXPECT_FALSE(GetPrinterW(printer_, level, nullptr, 0, &needed));
    std::vector<BYTE> buffer(needed);
    EXPECT_TRUE(GetPrinterW(printer_, level, buffer.data(), needed, &needed)) << GetLastError();
    return buffer;
  }
  DWORD startDocument(LPWSTR file = nullptr) {
    WCHAR name[] = u"letter", type[] = u"RAW";
    DOC_INFO_1W document{name, file, type};
    return StartDocPrinterW(printer_, 1, reinterpret_cast<LPBYTE>(&document));
  }
  DWORD write(std::string text) {
    DWORD done = 0;
    return WritePrinter(printer_, text.data(), static_cast<DWORD>(text.size()), &done) && done == text.size()
               ? 0
               : GetLastError();
  }
  std::string spool(const std::string& words) {
    Program spool = own().start("spool " + words);
    spool.wait();
    return spool.output();
  }

  Program spoolsv_ = own().start("spoolsv");
  HANDLE printer_ = nullptr;
};

}  // namespace

TEST_F(Programs, PrintersHaveWhatTheirDriverAndPeopleGiveThem) {
  auto buffer = get(2);
  auto& printer = *reinterpret_cast<PRINTER_INFO_2W*>(buffer.data());
  EXPECT_EQ(std::u16string(printer.pDriverName), u"Toy Driver");
  EXPECT_EQ(std::u16string(printer.pPrintProcessor), u"winprint");
  ASSERT_TRUE(printer.pDevMode);
  EXPECT_STREQ(reinterpret_cast<char*>(printer.pDevMode + 1), "toy") << "the driver's first settings";

  WCHAR processor[] = u"Toy Processor", type[] = u"TOY";
  printer.pPrintProcessor = processor;
  printer.pDatatype = type;
  EXPECT_TRUE(SetPrinterW(printer_, 2, buffer.data(), 0)) << GetLastError();
  auto changed = get(2);
  EXPECT_EQ(std::u16string(reinterpret_cast<PRINTER_INFO_2W*>(changed.data())->pDatatype), u"TOY");
  EXPECT_EQ(std::u16string(reinterpret_cast<PRINTER_INFO_4W*>(get(4).data())->pPrinterName), u"Office");

  // What this user has chosen comes before what the printer has.
  printer.pDevMode->dmCopies = 7;
  PRINTER_INFO_9W own{printer.pDevMode};
  EXPECT_TRUE(SetPrinterW(printer_, 9, reinterpret_cast<LPBYTE>(&own), 0));
  changed = get(2);
  EXPECT_EQ(reinterpret_cast<PRINTER_INFO_2W*>(changed.data())->pDevMode->dmCopies, 7);
  changed = get(8);
  EXPECT_EQ(reinterpret_cast<PRINTER_INFO_8W*>(changed.data())->pDevMode->dmCopies, 0);

  // Another port is all that changes.
  WCHAR comment[] = u"beside the stairs";
  printer.pComment = comment;
  EXPECT_TRUE(SetPrinterW(printer_, 2, buffer.data(), 0));
  EXPECT_EQ(spool("printer add Office --port TOY2"), "");
  changed = get(2);
  const auto& moved = *reinterpret_cast<PRINTER_INFO_2W*>(changed.data());
  EXPECT_EQ(std::u16string(moved.pPortName), u"TOY2");
  EXPECT_EQ(std::u16string(moved.pComment), comment);
  EXPECT_EQ(std::u16string(moved.pDatatype), u"TOY");
  EXPECT_EQ(moved.pDevMode->dmCopies, 7);

  WCHAR other[] = u"Workshop";
  reinterpret_cast<PRINTER_INFO_2W*>(changed.data())->pPrinterName = other;
  EXPECT_FALSE(SetPrinterW(printer_, 2, changed.data(), 0)) << "its name stays";
  EXPECT_EQ(GetLastError(), ERROR_NOT_SUPPORTED);

  // What the user has chosen goes with the printer.
  EXPECT_EQ(spool("printer delete Office"), "");
  EXPECT_EQ(spool("printer add Office --port TOY1 --driver \"Toy Driver\""), "");
  changed = get(2);
  EXPECT_EQ(reinterpret_cast<PRINTER_INFO_2W*>(changed.data())->pDevMode->dmCopies, 0);
}

TEST_F(Programs, PrintersHaveEachColourProfileOnce) {
  auto add = [](const char* profile, const char* printer) {
    return AssociateColorProfileWithDeviceA(nullptr, profile, printer);
  };
  for (int time : {1, 2}) EXPECT_TRUE(add("C:\\x\\sRGB Color Space Profile.icm", "office")) << time;
  EXPECT_FALSE(add("photo.icm", "Office"));
  EXPECT_EQ(GetLastError(), ERROR_PROFILE_NOT_FOUND);
  own().deliver("modules/toydriver.dll", "spool/drivers/color/photo.icm");
  EXPECT_TRUE(add("photo.icm", "Office"));
  EXPECT_FALSE(add("photo.icm", "Nobody"));
  HKEY key;
  char names[64];
  DWORD size = sizeof names;
  ASSERT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office",
                          0, KEY_READ, &key),
            0);
  EXPECT_EQ(RegQueryValueExA(key, "Color Profiles", nullptr, nullptr, reinterpret_cast<LPBYTE>(names), &size),
            0);
  RegCloseKey(key);
  constexpr char kExpected[] = "srgb color space profile.icm\0photo.icm\0";
  EXPECT_EQ(std::string(names, size), std::string(kExpected, sizeof kExpected));
}

TEST_F(Programs, EachUserHasADefaultPrinterAsLongAsItIsThere) {
  WCHAR name[8];
  DWORD size = 8;
  EXPECT_FALSE(GetDefaultPrinterW(name, &size));
  EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
  EXPECT_FALSE(SetDefaultPrinterW(u"Nobody"));
  EXPECT_TRUE(SetDefaultPrinterW(u"office"));
  EXPECT_FALSE(GetDefaultPrinterW(name, &(size = 6)));
  EXPECT_EQ(size, 7u);
  EXPECT_TRUE(GetDefaultPrinterW(name, &size));
  EXPECT_EQ(std::u16string(name), u"Office");
  EXPECT_TRUE(DeletePrinter(printer_));
  EXPECT_FALSE(GetDefaultPrinterW(name, &size));
}

TEST_F(Programs, PrinterDataIsTheSameForBothKindsOfTexts) {
  char name[] = "Printer Prefix";
  WCHAR wideName[] = u"Printer Prefix", title[] = u"vr__ \xE9";
  DWORD type = 0, needed = 0;
  BYTE data[32] = {};
  EXPECT_EQ(GetPrinterDataA(printer_, name, &type, data, sizeof data, &needed), ERROR_FILE_NOT_FOUND);
  constexpr DWORD kWithoutEnd = sizeof title - sizeof title[0];
  EXPECT_EQ(SetPrinterDataW(printer_, wideName, REG_SZ, reinterpret_cast<LPBYTE>(title), kWithoutEnd), 0u);
  EXPECT_EQ(GetPrinterDataA(printer_, name, &type, data, 5, &needed), ERROR_MORE_DATA);
  EXPECT_EQ(needed, 6u);
  EXPECT_EQ(GetPrinterDataA(printer_, name, &type, data, sizeof data, &needed), 0u);
  EXPECT_STREQ(reinterpret_cast<char*>(data), "vr__ \xE9");
  EXPECT_EQ(type, REG_SZ);
  EXPECT_EQ(GetPrinterDataW(printer_, wideName, &type, data, sizeof data, &needed), 0u);
  EXPECT_EQ(needed, kWithoutEnd);
  DWORD number = 1;
  EXPECT_EQ(
      SetPrinterDataExA(printer_, "DsDriver", "printColor", REG_BINARY, reinterpret_cast<LPBYTE>(&number), 4),
      0u);
  EXPECT_EQ(GetPrinterDataExW(printer_, u"DsDriver", u"printColor", &type, data, 4, &needed), 0u);
  EXPECT_EQ(data[0], 1);
}

TEST_F(Programs, DriversHearOfDocumentsAsLongAsTheirPrinterIsOpen) {
  DWORD needed;
  BYTE buffer[2048];
  ASSERT_TRUE(GetPrinterDriverW(printer_, nullptr, 2, buffer, sizeof buffer, &needed)) << GetLastError();
  auto* driver = reinterpret_cast<DRIVER_INFO_2W*>(buffer);
  EXPECT_EQ(std::u16string(driver->pDriverPath),
            u"C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\toydriver.dll");
  char folder[MAX_PATH];
  EXPECT_TRUE(GetPrinterDriverDirectoryA(nullptr, nullptr, 1, reinterpret_cast<LPBYTE>(folder), sizeof folder,
                                         &needed));
  EXPECT_STREQ(folder, "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86");
  for (int event : {1, 2})
    EXPECT_EQ(DocumentEvent(printer_, nullptr, event, 0, nullptr, 0, nullptr), event) << "it counts them";
  EXPECT_TRUE(GetModuleHandleA("toydriver.dll"));
  EXPECT_TRUE(ClosePrinter(printer_));
  EXPECT_FALSE(GetModuleHandleA("toydriver.dll"));
  char name[] = "Office";
  EXPECT_TRUE(OpenPrinterA(name, &printer_, nullptr));
}

TEST_F(Programs, ProgramsPrintWholeDocumentsOrNone) {
  EXPECT_NE(write("too early"), 0u);
  EXPECT_EQ(startDocument(), 1u);
  EXPECT_TRUE(StartPagePrinter(printer_));
  EXPECT_EQ(write("forgotten"), 0u);
  EXPECT_TRUE(AbortPrinter(printer_));
  EXPECT_EQ(startDocument(), 2u);
  const std::string text = pages(3'000'000);
  EXPECT_EQ(write(text), 0u);
  EXPECT_EQ(write("end"), 0u);
  EXPECT_TRUE(EndPagePrinter(printer_));
  EXPECT_TRUE(EndDocPrinter(printer_));
  EXPECT_FALSE(EndDocPrinter(printer_));
  while (!spool("jobs").ends_with("printed\n")) Sleep(10);
  EXPECT_EQ(own().read("C:\\TOY1.out"), "[2 letter|" + text + "end]");

  WCHAR file[] = u"C:\\out.prn";
  EXPECT_NE(startDocument(file), 0u);
  EXPECT_EQ(write("on disk"), 0u);
  EXPECT_TRUE(EndDocPrinter(printer_));
  EXPECT_EQ(own().read("C:\\out.prn"), "on disk");
  EXPECT_EQ(std::ranges::count(spool("jobs"), '\n'), 1);
  char port[] = "Office,Port";
  EXPECT_FALSE(OpenPrinterA(port, &printer_, nullptr)) << "only from a print processor's process";
  char name[] = "Office";
  EXPECT_TRUE(OpenPrinterA(name, &printer_, nullptr));
}

TEST_F(Programs, AFullDiskIsSaidToWhoPrints) {
  {
    const platform::FullDisk disk(spoolsv_.id(), 1'000'000);
    ASSERT_EQ(startDocument(), 1u);
    const std::string piece = pages(100'000);
    DWORD code = 0;
    for (int i = 0; i < 100 && !code; ++i) code = write(piece);
    EXPECT_EQ(code, ERROR_DISK_FULL);
    EXPECT_FALSE(EndDocPrinter(printer_));
    EXPECT_EQ(GetLastError(), ERROR_DISK_FULL);
    EXPECT_EQ(spool("jobs"), "");
  }
  EXPECT_EQ(startDocument(), 2u);
  EXPECT_EQ(write("next"), 0u);
  EXPECT_TRUE(EndDocPrinter(printer_));
}

TEST_PROGRAM(curious) {
  becomeOrdinaryUser();
  char job[] = "Office,Job 1";
  HANDLE printer;
  EXPECT_FALSE(OpenPrinterA(job, &printer, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  return testing::Test::HasFailure();
}

TEST_F(Programs, DocumentsAreReadByTheirOwnersAndAdministrators) {
  EXPECT_EQ(spool("printer add Office --port USB009"), "");
  EXPECT_EQ(startDocument(), 1u);
  EXPECT_EQ(write("0123456789"), 0u);
  EXPECT_TRUE(EndDocPrinter(printer_));
  char name[] = "office,job 1", text[16] = "";
  HANDLE job;
  ASSERT_TRUE(OpenPrinterA(name, &job, nullptr)) << GetLastError();
  LARGE_INTEGER place{}, now;
  place.QuadPart = -4;
  EXPECT_TRUE(SeekPrinter(job, place, &now, FILE_END, FALSE));
  EXPECT_EQ(now.QuadPart, 6);
  DWORD size;
  EXPECT_TRUE(ReadPrinter(job, text, sizeof text, &size));
  EXPECT_EQ(std::string(text, size), "6789");
  EXPECT_TRUE(ReadPrinter(job, text, sizeof text, &size));
  EXPECT_EQ(size, 0u);
  place.QuadPart = -11;
  EXPECT_FALSE(SeekPrinter(job, place, &now, FILE_END, FALSE));
  EXPECT_TRUE(ClosePrinter(job));
  if (geteuid() != 0) GTEST_SKIP() << "only root can become another user";
  EXPECT_EQ(own().start("curious").wait(), 0u);
}
