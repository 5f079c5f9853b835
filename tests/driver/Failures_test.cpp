// What goes wrong costs one document, and the next one is whole.

#include <winspool.h>

#include "driver/settings/PrinterKey.h"
#include "platform/computer/Bytes.h"
#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/kit/sha256.h"

namespace kiv {
namespace {

using platform::bytesOf;
using testing::HasSubstr;

/// Hands the spooler a file as a journal, as any user may.
TEST_PROGRAM(queuesAJournal) {
  std::ifstream file(words[1], std::ios::binary);
  std::string bytes(std::istreambuf_iterator<char>(file), {});
  char16_t name[] = u"Office", title[] = u"journal", datatype[] = u"QEMF";
  DOC_INFO_1W document{title, nullptr, datatype};
  HANDLE printer;
  DWORD written;
  return OpenPrinterW(name, &printer, nullptr) &&
                 StartDocPrinterW(printer, 1, reinterpret_cast<LPBYTE>(&document)) &&
                 WritePrinter(printer, bytes.data(), static_cast<DWORD>(bytes.size()), &written) &&
                 EndDocPrinter(printer)
             ? 0
             : 1;
}

class Failures : public DriverStory {
protected:
  static constexpr char kEngineLog[] = "C:\\vr__zuda.log";

  Failures() {
    installProduct({"windows"});
    plugIn("--bytes no");
  }

  void put(const char* file, const std::string& text) {
    std::ofstream(computer().file(file), std::ios::binary) << text;
  }
  void expectNextIsWhole(const char* what) {
    const std::string next = print("drawsTwoPages");
    EXPECT_EQ(sha256(next), kPages) << what << next.size() << spool("jobs");
  }
};

TEST_F(Failures, ACancelledDocumentEndsInItsMiddle) {
  put(kEngineLog, "");
  device_->order("jam 100000");
  draw("drawsPhotos 100");
  device_->waitForOutput("printer: jammed");
  ++jobs_;
  EXPECT_EQ(spool("cancel 1"), "");
  device_->order("jam 0");
  EXPECT_EQ(waitForEnd(1), "cancelled");
  const std::string log = computer().read(kEngineLog);
  EXPECT_THAT(log, HasSubstr("HPEEndPage 1"));
  EXPECT_THAT(log, HasSubstr("HPEEndDoc 1"));
  EXPECT_THAT(log, HasSubstr("DestroyHostPrintEngine"));
  expectNextIsWhole("cancelled");
}

TEST_F(Failures, WhatTheEngineRefusesWaitsForAPerson) {
  put("C:\\vr__zuda.txt", "HPESendBand 47 3\r\n");
  draw("drawsTwoPages");
  EXPECT_EQ(waitForEnd(++jobs_), "error") << stateOf(jobs_);
  // A program of its own shows it, and may take longer than the document.
  for (int look = 0; look < 6000 && computer().read("C:\\help.txt").empty(); ++look) Sleep(10);
  EXPECT_THAT(computer().read("C:\\help.txt"),
              HasSubstr("-n1205 -wmain2 C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vr__NOTE.HLP"));
  std::filesystem::remove(computer().file("C:\\vr__zuda.txt"));
  expectNextIsWhole("the engine's code 47");

  const auto engine = computer().file("C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vr__zuda.dll");
  std::filesystem::rename(engine, engine.string() + ".away");
  draw("drawsTwoPages");
  EXPECT_EQ(waitForEnd(++jobs_), "error") << stateOf(jobs_);
  EXPECT_THAT(spool("jobs"), HasSubstr("The module was not found"));
  std::filesystem::rename(engine.string() + ".away", engine);
  expectNextIsWhole("no engine");
}

TEST_F(Failures, SayWhatIsMissing) {
  const std::string path = "Software\\VornInkJet\\IJPrtSettings\\OFN1";
  auto expectReason = [&](const char* reason) {
    draw("drawsTwoPages");
    EXPECT_EQ(waitForEnd(++jobs_), "error") << stateOf(jobs_);
    EXPECT_THAT(spool("jobs"), HasSubstr(reason));
  };
  for (const char* cartridge : {PrinterKey::kCartridge1, PrinterKey::kCartridge2})
    RegistryKey(path).setValue(cartridge, DWORD{0});
  expectReason("The device is not ready");
  EXPECT_EQ(RegDeleteKeyA(HKEY_LOCAL_MACHINE, path.c_str()), ERROR_SUCCESS);
  expectReason("The printer is not set up yet: open its status window");
}

/// Every account may write them.
TEST_F(Failures, DamagedSettingsCostNoDocument) {
  const auto settings = computer().root() / "registry/open/open";
  std::ofstream(settings, std::ios::in) << std::string(file_size(settings), 'x');
  expectNextIsWhole("damaged settings");
}

TEST_F(Failures, AKilledPrintProcessorCostsOneDocument) {
  device_->order("jam 100000");
  draw("drawsPhotos 20");
  device_->waitForOutput("printer: jammed");
  for (const auto& [process, program] : computer().getProcesses())
    if (program == "prochost.exe") computer().kill(process);
  device_->order("jam 0");
  EXPECT_EQ(waitForEnd(++jobs_), "error") << stateOf(jobs_);
  expectNextIsWhole("killed");
}

TEST_F(Failures, ADocumentOutlivesItsPrinter) {
  device_->order("jam 100000");
  draw("drawsPhotos 20");
  device_->waitForOutput("printer: jammed");
  EXPECT_EQ(spool("printer delete Office"), "");
  computer().setClockSpeed(30);  // the spooler rests behind a jam
  device_->order("jam 0");
  EXPECT_EQ(waitForEnd(++jobs_), "printed") << stateOf(jobs_);
}

TEST_F(Failures, ADocumentFollowsItsPrinterToAnotherPort) {
  expectNextIsWhole("at the old port");
  device_->order("unplug");
  draw("drawsTwoPages");
  waitForJobs("is it plugged in and switched on");
  device_->order("move port 2");
  addPrinter("Office", "USB002");
  computer().setClockSpeed(10);  // the spooler rests while the printer is away
  EXPECT_EQ(waitForEnd(++jobs_), "printed") << stateOf(jobs_);
  ASSERT_EQ(getDocuments().size(), 2u);
  EXPECT_EQ(sha256(getDocument(2)), kPages);
}

TEST_F(Failures, ABadJournalHarmsNobody) {
  // The journal of a whole document, which the printer has not got yet.
  device_->order("unplug");
  draw("drawsTwoPages");
  const std::string journal = getSpooled();
  device_->order("plug");
  computer().jumpClock(std::chrono::seconds(10));
  EXPECT_EQ(waitForEnd(++jobs_), "printed");

  constexpr size_t kSettings = 216 + 8, kPage = 1924, kTable = 3204;
  struct Change {
    size_t at;
    std::string bytes;
  };
  const struct {
    const char* what;
    size_t size;
    std::vector<Change> changes;
    const char* end;
  } kJournals[] = {
      {"cut off", 3000, {}, "error"},
      {"a page beyond the end", journal.size(), {{kTable + 28, bytesOf("F0 FF FF FF")}}, "error"},
      {"a record without a size", journal.size(), {{kPage + 140 + 4, bytesOf("00*4")}}, "error"},
      {"paper without a length",
       journal.size(),
       {{kSettings + 72, bytesOf("02 00 00 00")},
        {kSettings + 78, bytesOf("00 01")},
        {kSettings + 492, bytesOf("00*4")}},
       "error"},
      {"another file's name", journal.size(), {{kSettings + 952, "..\\x.ini" + bytesOf("00*4")}}, "printed"},
  };
  for (const auto& [what, size, changes, end] : kJournals) {
    std::string bad = journal.substr(0, size);
    for (const Change& change : changes) bad.replace(change.at, change.bytes.size(), change.bytes);
    draw("queuesAJournal " + write("bad.qemf", bad));
    EXPECT_EQ(waitForEnd(++jobs_), end) << what;
  }
  expectNextIsWhole("bad journals");
  EXPECT_FALSE(exists(computer().file("C:\\x.ini")));
}

}  // namespace
}  // namespace kiv
