// Eight programs that do what they like with three devices, and devices that do not always do what they should.
// STORM_SEED repeats a run, as far as threads can be repeated.

#include <iostream>
#include <random>

#include "core/panels/CpdHid.h"
#include "core/panels/HidNotificationManager.h"
#include "core/panels/HidReportManager.h"
#include "core/printing/BpdPrinter.h"
#include "core/printing/CpdPrinter.h"
#include "core/scanning/BpdScanner.h"
#include "core/scanning/CpdScanner.h"
#include "core/standin/CoreFixture.h"
#include "core/standin/ObjectStore.h"

namespace kiv {
namespace {

constexpr int kClients = 8;
constexpr DWORD kSpeed = 100;
const DWORD kSeconds = getenv("TEST_LONG") ? 60 : 4;

constexpr DWORD kDevices[] = {0, 1, 2};  // the second one is a Bpd device
// Device 2, for example, has printer 8195, scanner 8595 and panel 8995. The three ranges stay
// apart for up to 400 devices.
constexpr DWORD printerOf(DWORD device) {
  return 8193 + device;
}
constexpr DWORD scannerOf(DWORD device) {
  return 8593 + device;
}
constexpr DWORD panelOf(DWORD device) {
  return 8993 + device;
}

const std::string kLastBlock = parseBytes("64 * 41 1b 2a 82 00 00 00 00 ac");

/// Each thread has its own. A device may use it under any client's thread.
class Dice {
public:
  // Has to run on the thread that will use the dice, since the engine is thread-local. A thread
  // that does not call it gets the default sequence of the engine.
  static void seed(unsigned seed) { engine = std::mt19937(seed); }
  // Gives 0 to end - 1, so below(3) is 0, 1 or 2. An end of 0 would wrap around to the largest
  // unsigned number.
  static unsigned below(unsigned end) { return std::uniform_int_distribution<unsigned>(0, end - 1)(engine); }
  static bool oneIn(unsigned times) { return below(times) == 0; }

private:
  static inline thread_local std::mt19937 engine;
};

/// A program. It leaves again and again, and not always as it should: then the test closes what it has open,
/// as the host does for a program that has died.
class Client {
public:
  explicit Client(LONG id) : id_(id) {}

  // Stays with one device for 0 to 39 steps. The closes at the end leave opens_ empty for the next
  // visit.
  void visit() {
    device_ = Dice::below(std::size(kDevices));
    for (unsigned steps = Dice::below(40); steps > 0; --steps) {
      // The type of the array picks the open() without parameters from the two overloads.
      void (Client::*const kSteps[])() = {&Client::open,         &Client::close,  &Client::print,
                                          &Client::scan,         &Client::listen, &Client::ask,
                                          &Client::stopListening};
      (this->*kSteps[Dice::below(std::size(kSteps))])();
    }
    // In the other half of the visits, the closes meet registrations that are still there.
    if (Dice::oneIn(2)) stopListening();
    while (!opens_.empty()) closeLast();
  }

private:
  using Close = int (*)(DWORD handle, LONG clientId);

  template <class Registry>
  void open(DWORD handle) {
    // Only an open that succeeded is kept and noted, so each entry in opens_ stands for one close
    // that is due. A client may have several for the same handle.
    auto device = Registry::getInstance().acquire(handle);
    if (device->open(id_) != ERROR_SUCCESS) return;
    device.keep();
    // The lambda captures nothing and so becomes a plain function pointer. It remembers which
    // registry the handle belongs to.
    opens_.push_back(
        {[](DWORD opened, LONG id) { return Registry::getInstance().close(opened, id); }, handle});
  }
  void open() {
    switch (Dice::below(3)) {
      case 0:
        return open<Printers>(printerOf(device_));
      case 1:
        return open<Scanners>(scannerOf(device_));
      default:
        return open<Hids>(panelOf(device_));
    }
  }
  void close() {
    if (!opens_.empty()) closeLast();
  }
  void closeLast() {
    auto [close, handle] = opens_.back();
    opens_.pop_back();
    // ERROR_INVALID_FUNCTION is 1, the answer of a state that does not allow the operation. Other
    // errors pass, because the devices fail at random here.
    EXPECT_NE(close(handle, id_), ERROR_INVALID_FUNCTION);
  }

  // Looked up anew for each call, so other clients may open, close or cancel between two calls of
  // one job.
  std::shared_ptr<PrinterHandle> printer() const { return Printers::getInstance().find(printerOf(device_)); }
  std::shared_ptr<ScannerHandle> scanner() const { return Scanners::getInstance().find(scannerOf(device_)); }

  void print() {
    // This may hit a job that an earlier step did not end.
    if (Dice::oneIn(4)) printer()->cancelPrint(id_);
    if (printer()->startJob(id_, PrintJobInfo(12, 0, "queue", u"", "host", "job", "user", "")) != 0) return;
    for (unsigned blocks = Dice::below(15); blocks > 0; --blocks) {
      // The size is 0 to 2999, so empty blocks occur too.
      Data data(Dice::below(3000), 0x41);
      printer()->write(id_, data);
    }
    Data last(kLastBlock);
    if (!Dice::oneIn(4)) printer()->write(id_, last);
    // One job in four is not ended here and is left to a later step or to the close.
    if (!Dice::oneIn(4)) printer()->endJob(id_);
  }
  void scan() {
    Data setting("<0>Track</0><1>" + std::to_string(Dice::below(2)) + "</1>");
    scanner()->exchangeData(id_, setting);
    if (Dice::oneIn(4)) scanner()->cancelJob(id_);
    if (scanner()->startJob(id_, nullptr) != 0) return;
    Sleep(Dice::below(500));
    if (Dice::oneIn(3)) scanner()->cancelJob(id_);
    // An end may follow a cancel, and either may be missing.
    if (!Dice::oneIn(4)) scanner()->endJob(id_);
  }

  void listen() {
    // The results are ignored: the device may be closed at this moment, or the client may be
    // registered already.
    printer()->registerForAlerts({id_, 0x80000, onAlert});
    printer()->registerForNotifications({id_, 1, 0, onNotification, nullptr});
    scanner()->registerForAsyncData({id_, 0x7000, onScanData});
    HidReportManager::getInstance().registerForReports(panelOf(device_), {id_, onReport});
    HidNotificationManager::getInstance().registerForNotifications(panelOf(device_),
                                                                   {id_, 2, 0, onNotification, nullptr});
  }
  void stopListening() {
    printer()->unregisterForAlerts(id_);
    printer()->unregisterForNotifications(id_);
    scanner()->unregisterForAsyncData(id_);
    // Here the client's id comes first, but in listen() the handle does. Both are integers, so the
    // compiler would accept them swapped.
    HidReportManager::getInstance().unregisterForReports(id_, panelOf(device_));
    HidNotificationManager::getInstance().unregisterForNotifications(id_, panelOf(device_));
  }
  void ask() {
    Data request(parseBytes("a5 00 03 50 01 00")), reply, cache(1024, 0);
    LONG state;
    printer()->exchangeNpa(id_, request, reply);
    printer()->getCache(id_, cache);
    printer()->getCurrentState(state);
  }

  // The callbacks are static and use nothing of a Client, so it does not matter to them which
  // client is still there.
  static int onAlert(DWORD, const BYTE*, DWORD, LONG) { return 0; }
  static int onReport(LONG, DWORD, const BYTE*, DWORD) { return 0; }
  // Some have seen enough.

  static int onNotification(DWORD handle, DWORD, DWORD, const BYTE*, DWORD, LONG clientId) {
    // Ends the job from inside the callback, so the device is called again before its own delivery
    // has returned.
    if (Dice::oneIn(20)) Printers::getInstance().find(handle)->endJob(clientId);
    return 0;
  }
  static int onScanData(LONG clientId, LONG, DWORD handle, DWORD, const BYTE*, DWORD) {
    if (Dice::oneIn(20)) Scanners::getInstance().find(handle)->endJob(clientId);
    return 0;
  }

  const LONG id_;
  DWORD device_ = 0;
  // What is still open, the latest at the back, each with the function that closes it.
  std::vector<std::pair<Close, DWORD>> opens_;
};

// Sets up a printer, a scanner and a panel for each device and lets the transport misbehave from
// within the calls that it gets.
class StormTest : public CoreFixture {
protected:
  StormTest() {
    auto set = [](const char* name, DWORD value) {
      RegistryKey(std::string(kProduct) + "Settings", true).setValue(name, value);
    };
    set("ScanCancelWaitDuration", 1000);
    set("CpdScanPerformanceNotifications", 1);
    for (DWORD device : kDevices) {
      addDevice(device == 1 ? BpdPrinter::kName : CpdPrinter::kName, printerOf(device));
      addDevice(device == 1 ? BpdScanner::kName : CpdScanner::kName, scannerOf(device));
      addDevice(CpdHid::kName, panelOf(device));
    }
    sim_.answer("a5 00 06 50 05 00 00 00 00", {"a5 00 06 50 05 00 00 00 07"});
    sim_.answer("a5 00 08 50 05 02 00 00 00 00 01", {"a5 00 17 50 05 02 20 * 00"});
    // As the transports have it: a client may be waiting in his callback for this very close.
    sim_.setPatience(3000);
    sim_.onCall([this](StandInCall& call) { play(call); });
    platform::Computer::own().setClockSpeed(kSpeed);
  }
  // The clock belongs to the computer and not to this fixture, so later tests would otherwise run
  // at 100 times the speed.
  ~StormTest() override { platform::Computer::own().setClockSpeed(1); }

  void play(StandInCall& call) {
    // Being a std::string, it is compared by its text and not by its address.
    const std::string what = call.what;
    if (Dice::oneIn(10)) disturb(kDevices[Dice::below(std::size(kDevices))]);
    if (what == visitor::kObjectStoreData) {
      store_.scans = !Dice::oneIn(3);
      store_.isBusy = Dice::oneIn(10);
      store_.answer(call);
    } else if (what == visitor::kNpaData && Dice::oneIn(20)) {
      call.status = ERROR_TIMEOUT;
    } else if (what == "write") {
      playWrite(call);
    }
  }
  void playWrite(StandInCall& call) {
    call.waits = false;  // nor does a cable
    const std::string_view bytes(reinterpret_cast<const char*>(call.bytes), call.size);
    if (call.size == 4096) sim_.say(call.handle, "a5 00 09 50 f0 73 01 01 08 01 08 00");
    // The hex escape ends at the S, which is not a hex digit. A letter from A to F in its place
    // would become part of the number.
    if (bytes.starts_with("\x1bSG")) sim_.say(call.handle, "1b 73 64 04 00 00 00 00 de ad be ef");
    // The first command gets this answer every time, the second in two cases out of three.
    if (bytes.starts_with("\x1bSA") || (bytes.starts_with("\x1bSG") && !Dice::oneIn(3)))
      sim_.say(call.handle, "1b 53 53 00 00 00 00 00");
    if (!Dice::oneIn(30)) return;
    call.result = ERROR_GEN_FAILURE;
    // Anything from nothing to the whole block may have been taken when the write fails: 0 to 72
    // bytes of a block of 72. The answers above have been given by then.
    call.taken = Dice::below(call.size + 1);
  }
  /// What happens at any time.
  void disturb(DWORD device) {
    sim_.sayAndGoOn(printerOf(device), "a5 00 05 50 f0 e1 00 00");
    sim_.sayAndGoOn(panelOf(device), "02 03");
    sim_.notify(panelOf(device), 2, Dice::below(3));
    if (Dice::oneIn(5)) sim_.sayAndGoOn(printerOf(device), "a5 00 05 50 ff 01 00 00");
    // One call in ten disturbs a device and one disturbance in five comes here, so about one call
    // in fifty costs a scanner its connection.
    if (Dice::oneIn(5)) sim_.loseConnection(scannerOf(device));
  }

  ObjectStore store_{sim_, scannerOf(1)};
};

// After the storm no connection and no device may be left, and each printer and scanner must still
// take a job from a new client.
TEST_F(StormTest, LeavesNothingBehind) {
  const char* given = getenv("STORM_SEED");
  const unsigned seed = given ? static_cast<unsigned>(atoi(given)) : std::random_device()();
  // Printed and flushed before the threads start, so the seed is known even if the run crashes.
  std::cout << "STORM_SEED=" << seed << std::endl;
  const DWORD start = GetTickCount();
  std::vector<std::unique_ptr<Thread>> programs;
  std::atomic<int> visits = 0;
  for (int id = 1; id <= kClients; ++id) {
    // The id is copied because the loop goes on changing it; visits is shared, and the joins below
    // come before its end.
    programs.push_back(std::make_unique<Thread>([=, &visits](ThreadRun&) -> DWORD {
      // Each program gets its own sequence: seed 100 gives 101 to 108.
      Dice::seed(seed + id);
      // The limit counts ticks of the fast clock: 4 * 1000 * 100 = 400000 for 4 seconds. It is
      // checked between visits, so a visit under way still closes what it has open.
      for (Client client(id); GetTickCount() - start < kSeconds * 1000 * kSpeed; ++visits) client.visit();
      return 0;
    }));
    programs.back()->launch();
  }
  for (auto& program : programs) program->join(INFINITE);
  std::cout << visits << " visits" << std::endl;

  EXPECT_EQ(sim_.countConnections(), 0);
  // Takes the place of play(), whose random failures would spoil the checks below.
  sim_.onCall([this](StandInCall& call) {
    if (call.what == std::string(visitor::kObjectStoreData)) store_.answer(call);
  });
  // The last random choice may have left it busy.
  store_.isBusy = false;
  for (DWORD device : kDevices) {
    const DWORD printer = printerOf(device), scanner = scannerOf(device);
    // These checks have to come before the opens below, which bring the devices back.
    EXPECT_FALSE(Printers::getInstance().contains(printer));
    EXPECT_FALSE(Scanners::getInstance().contains(scanner));
    EXPECT_FALSE(Hids::getInstance().contains(panelOf(device)));
    EXPECT_EQ(open(99, printer), 0);
    // The class name is needed because the local variable hides the method. The job is not ended,
    // so the close has to deal with it.
    EXPECT_EQ(CoreFixture::printer(printer)->startJob(99, PrintJobInfo()), 0);
    EXPECT_EQ(close(99, printer), 0);
    EXPECT_EQ(open<Scanners>(99, scanner), 0);
    EXPECT_EQ(CoreFixture::scanner(scanner)->startJob(99, nullptr), 0);
    EXPECT_EQ(close<Scanners>(99, scanner), 0);
  }
}

}  // namespace
}  // namespace kiv
