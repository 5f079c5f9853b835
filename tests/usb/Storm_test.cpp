// Programs print, scan and listen to the buttons, while somebody plays with the cable, the paper and the switch.

#include <filesystem>
#include <fstream>
#include <random>
#include <set>

#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"
#include "platform/computer/Growth.h"
#include "tests/usb/UsbStory.h"

namespace kiv {
namespace {

constexpr DWORD kPrinter = 8193, kPanel = 8393, kScanner = 8593;
// For any call, by the computer's clock. It runs fast, and the machine may be busy.
constexpr DWORD kLimit = 180000;

/// What each picture ends with: the scanner is done.
const std::string kDone = parse("1B 53 53 00 00 00 00 00");

class StormStory : public KivFixture {
protected:
  StormStory() {
    platform::Computer::own().setClockSpeed(10);
    device_.waitForOutput("plugged into port 1");
    EXPECT_EQ(call<api::KivDiscovery>(7, "USB1", ""), 0);
  }

  template <class Call, class... Arguments>
  int call(Arguments... arguments) {
    const DWORD begin = GetTickCount();
    int code = system_.call<Call>(arguments...);
    EXPECT_LE(GetTickCount() - begin, kLimit) << Call::kName;
    return code;
  }

  // What a program does once. They answer whether all of it has worked.

  /// With two jobs in one open: the second is as good as the first.
  bool print() {
    if (call<api::KivOpenPrinter>(7, kPrinter) != 0) return false;
    bool isPrinted = printJob() && printJob();
    call<api::KivClosePrinter>(7, kPrinter);
    return isPrinted;
  }
  bool scan() {
    picture_.set("");
    isDone_.reset();  // a scan that was given up has an end, too
    if (call<api::KivOpenScanner>(8, kScanner) != 0) return false;
    bool isScanned = call<api::KivRegisterForAsyncDataScanner>(8, kScanner, 1, onScan) == 0 &&
                     call<api::KivStartJobScanner>(8, kScanner, "") == 0;
    if (isScanned) isScanned = isDone_.wait(20000);
    call<api::KivEndJobScanner>(8, kScanner);
    call<api::KivCloseScanner>(8, kScanner);
    return isScanned && picture_.get().size() > 4096;
  }
  bool press() {
    isPressed_.reset();
    device_.tell("button 02");
    return isPressed_.wait(5000);
  }

  /// All that a program does with the device, until everything has worked again.
  void useAll() {
    const std::pair<const char*, bool (StormStory::*)()> kUses[] = {
        {"print", &StormStory::print}, {"scan", &StormStory::scan}, {"press", &StormStory::press}};
    for (const auto& [name, use] : kUses) {
      int tries = 0;
      while (!(this->*use)()) {
        ASSERT_LT(++tries, 30) << name << " never works again; the device's last lines:\n"
                               << lastPart(device_.output()) << "\nthe log's:\n"
                               << lastPart(log());
        Sleep(1000);
      }
    }
  }

  static std::string lastPart(const std::string& text) {
    return text.substr(text.size() - std::min<size_t>(text.size(), 4000));
  }

  /// What the printer has got, each in a file of its own.
  static std::set<std::string> documents() {
    std::set<std::string> documents;
    for (auto& entry :
         std::filesystem::directory_iterator(platform::Computer::own().file("C:\\allinone\\AB12"))) {
      std::ifstream file(entry.path(), std::ios::binary);
      documents.emplace(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>());
    }
    return documents;
  }

  static int onReport(LONG, DWORD, const BYTE*, DWORD) {
    isPressed_.set();
    return 0;
  }
  static int onScan(LONG, LONG, DWORD, DWORD, const BYTE* data, DWORD size) {
    const std::string text(reinterpret_cast<const char*>(data), size);
    picture_.change([&](std::string& picture) { picture += text; });
    if (text.ends_with(kDone)) isDone_.set();
    return 0;
  }

  static inline Event isPressed_{true}, isDone_{false};
  static inline Guarded<std::string> picture_;

  platform::Program device_ = platform::Computer::own().start("allinone");
  Library system_;
  std::atomic<int> restarts_ = 0;     // of the printer, which forgets its job then
  std::vector<std::string> printed_;  // what the system has reported as printed

private:
  bool printJob() {
    std::string document = "document " + std::to_string(++documents_) + ":";
    document += std::string(1 + documents_ * 7919 % 100000, static_cast<char>('A' + documents_ % 26)) +
                parse("1B 2A 82 00 00 00 00 AC");
    const LONG size = static_cast<LONG>(document.size());
    const int restarts = restarts_;
    LONG written = 0;
    if (call<api::KivStartJobPrinter>(7, kPrinter, documents_, "queue", "host", "document", "user") != 0)
      return false;
    bool isWritten = call<api::KivWritePrinter>(7, kPrinter, reinterpret_cast<const BYTE*>(document.data()),
                                                size, &written) == 0 &&
                     written == size;
    if (call<api::KivEndJobPrinter>(7, kPrinter) != 0 || !isWritten) return false;
    if (restarts == restarts_) printed_.push_back(document);
    return true;
  }

  DWORD documents_ = 0;
};

TEST_F(StormStory, EveryCallReturnsAndNoDocumentIsLost) {
  const struct {
    const char *begin, *end;
  } kEvents[] = {{"unplug", "plug"},
                 {"unplug", "plug"},
                 {"move path other", "move path 1"},
                 {"move port 2", "move port 1"},
                 {"paper out", "paper in"},
                 {"busy", "ready"},
                 {"power on", "button 02"},
                 {"button 02", "button 04"}};
  EXPECT_EQ(call<api::KivOpenHid>(9, kPanel), 0);
  EXPECT_EQ(call<api::KivRegisterForReportsHid>(9, kPanel, onReport), 0);
  useAll();
  // The locks of the log and of the device store keep a file from the first time on that somebody had to wait for them.
  constexpr long kLocks = 2;
  const long used = platform::countThreadsAndFiles() + kLocks;

  Thread printing([this](ThreadRun& run) {
    while (!run.isStopping()) print();
    return ERROR_SUCCESS;
  });
  Thread scanning([this](ThreadRun& run) {
    while (!run.isStopping()) scan();
    return ERROR_SUCCESS;
  });
  printing.start();
  scanning.start();
  const DWORD seed = GetTickCount();
  SCOPED_TRACE(seed);
  std::minstd_rand random(seed);
  for (int round = getenv("TEST_LONG") ? 1000 : 30; round > 0; --round) {
    auto& event = kEvents[random() % std::size(kEvents)];
    if (std::string(event.begin) == "power on") ++restarts_;
    device_.tell(event.begin);
    Sleep(random() % 6000);
    device_.tell(event.end);
    Sleep(random() % 3000);
  }
  EXPECT_TRUE(printing.stop(INFINITE));
  EXPECT_TRUE(scanning.stop(INFINITE));

  useAll();
  EXPECT_GT(printed_.size(), 2u);
  const std::set<std::string> arrived = documents();
  for (const std::string& document : printed_)
    EXPECT_TRUE(arrived.contains(document)) << document.substr(0, 20) << " of " << document.size();
  for (int tries = 0; platform::countThreadsAndFiles() > used && tries < 100; ++tries) Sleep(500);
  EXPECT_LE(platform::countThreadsAndFiles(), used);
  EXPECT_EQ(call<api::KivCloseHid>(9, kPanel), 0);
}

// The search for it asks another printer for its serial number, which takes longer than a close may.
TEST_F(UsbStory, EndsWhileALostPrinterIsLookedFor) {
  platform::Computer::own().setClockSpeed(5);
  set("Logger", "startLog", DWORD{1});
  auto system = std::make_unique<Library>();
  EXPECT_EQ(system->call<api::KivDiscovery>(7, "USB1", ""), 0);
  EXPECT_EQ(system->call<api::KivOpenPrinter>(7, kPrinter), 0);
  platform::UsbDescription description = platform::kAllInOne;
  description.port = 2;
  description.serialNumber = "";  // Windows cannot say it either
  description.interfaces = {{.kind = platform::UsbClass::kPrinter, .text = "CMD:CPDNPA00;"}};
  platform::UsbDevice silent;
  silent.plug(description);
  printer_.device.unplug();
  EXPECT_TRUE(silent.waitForReader(platform::kReplies, platform::kSoon));
  EXPECT_EQ(system->call<api::KivClosePrinter>(7, kPrinter), 0);
  system.reset();
  // Whatever the search still did, it did before the end of what it uses.
  const std::string lines = log();
  EXPECT_LT(lines.rfind("-UsbCpdPrinter::getSerialNumber: "),
            lines.find("+Usb1ConnectionManager::destroy()"));
}

}  // namespace
}  // namespace kiv
