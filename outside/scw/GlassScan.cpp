#include "outside/scw/GlassScan.h"

#include <optional>

#include "framework/base/Exception.h"
#include "framework/base/Guarded.h"
#include "protocols/esc/EscCommands.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "ui/scan/ScanResults.h"

namespace kiv {
namespace {

constexpr char kLocal[] = "LOCAL_TRANSPORT";
/// So long a scanner may say nothing: 15 looks, a second each.
constexpr DWORD kLook = 1000;
constexpr int kMostLooks = 15;
/// So long the system may say nothing, in which it may have to start its host first.
constexpr DWORD kPatience = 60'000;
/// So long the owner waits for a cancelled scan to end. The system may wait for a silent scanner much longer.
constexpr DWORD kEndLimit = 5000;

/// What enumerations have found, by the ids of their clients: they call from threads of their own.
Guarded<std::map<LONG, std::vector<DWORD>>> found;

int addFound(LONG clientId, DWORD handle) {
  return guard([&] { found.change([&](auto& all) { all[clientId].push_back(handle); }); });
}

}  // namespace

std::vector<Scanners::Scanner> Scanners::listKnown() {
  client_.enumScanners(kLocal, nullptr, &addFound);
  const auto handles = found.change([&](auto& all) { return std::exchange(all[client_.getOwnId()], {}); });
  std::vector<Scanner> scanners;
  for (DWORD handle : handles) {
    char port[MAX_PATH] = "";
    LONG length = 0;
    if (client_.getStringScanner(handle, property::kPortname, port, LONG{sizeof port}, &length) ==
        ERROR_SUCCESS)
      scanners.push_back({handle, "Scanner " + std::string(port)});
  }
  return scanners;
}

std::vector<Scanners::Scanner> Scanners::list() {
  std::vector<Scanner> scanners = listKnown();
  if (!scanners.empty()) return scanners;
  client_.discovery(kLocal, "");
  return listKnown();
}

DWORD Scanners::find(const std::string& name) {
  for (const Scanner& scanner : list())
    if (name.empty() || scanner.name == name) return scanner.handle;
  return 0;
}

// ---- the thread -----------------------------------------------------------------------------------------

/// What has come and was not taken yet. The system sends frames of the scanner:
///
///   1B 's' 'd' length (low byte first) 0 0 0, and so many bytes of the picture
///   1B 'S' 'S' code 0 0 0 0                  the end; the code is not 0 when the picture is not whole
///   1B 's' 'v' length 0 0 0, and a version   a late answer
struct GlassScan::Intake {
  struct News {
    std::string frames;  // those that are not complete yet
    std::string picture;
    std::optional<BYTE> end;
    std::optional<int> result;  // once the thread is done

    void receive(const BYTE* data, DWORD size);
  };

  Guarded<News> news;
  Event received{false};  // for the thread
  Event arrived{false};   // for the owner
};

void GlassScan::Intake::News::receive(const BYTE* data, DWORD size) {
  constexpr size_t kHead = 8;
  frames.append(reinterpret_cast<const char*>(data), size);
  size_t at = 0;
  const auto byte = [&](size_t i) { return static_cast<BYTE>(frames[at + i]); };
  while (!end && frames.size() - at >= kHead) {
    const size_t length = byte(1) == 's' ? byte(3) | byte(4) << 8 : 0;
    if (frames.size() - at < kHead + length) break;
    if (byte(2) == 'd') picture.append(frames, at + kHead, length);
    if (byte(1) == 'S') end = byte(3);
    at += kHead + length;
  }
  frames.erase(0, at);
}

/// One scan as the thread sees it. Nothing in it belongs to the owner.
class GlassScan::Job {
public:
  Job(ThreadRun& run, std::shared_ptr<Intake> intake, HMODULE module)
      : run_(run), intake_(std::move(intake)), scanners_(module) {}

  int scan(const std::string& name) {
    scanner_ = scanners_.find(name);
    if (!scanner_ || client().openScanner(scanner_) != ERROR_SUCCESS) return SCANCORE_POWER_OFF;
    const LONG clientId = client().getOwnId();
    intakes.change([&](auto& all) { all[clientId] = intake_; });
    const int result = scanOpened();
    client().closeScanner(scanner_);
    intakes.change([&](auto& all) { all.erase(clientId); });
    return result;
  }

private:
  static int onData(LONG clientId, LONG, DWORD, DWORD, const BYTE* data, DWORD size) {
    return guard([&] {
      auto intake = intakes.change([&](auto& all) {
        auto known = all.find(clientId);
        return known == all.end() ? nullptr : known->second;
      });
      if (!intake) return;
      intake->news.change([&](Intake::News& news) { news.receive(data, size); });
      intake->received.set();
      intake->arrived.set();
    });
  }

  KivClient& client() { return scanners_.client(); }

  /// The scanner goes on sending for a host that has died: the picture would begin with the rest of another one. What
  /// answers the question comes behind all that. Until then the system takes each piece for a wrong answer.
  void endOldScan() {
    exchange(HScanAbortEscCommand());
    const DWORD begin = GetTickCount();
    while (exchange(HScanVersionEscCommand()) == ERROR_TIMEOUT && !run_.isStopping() &&
           GetTickCount() - begin < kLook * kMostLooks) {
    }
  }

  int exchange(const Data& request) {
    BYTE reply[64];
    LONG length = 0;
    return client().exchangeDataScanner(scanner_, request.data(), static_cast<LONG>(request.size()), reply,
                                        LONG{sizeof reply}, &length);
  }

  int scanOpened() {
    endOldScan();
    if (client().registerForAsyncDataScanner(scanner_, LONG{1}, &onData) != ERROR_SUCCESS)
      return SCANCORE_POWER_OFF;
    const int code = client().startJobScanner(scanner_, "");
    if (code == ERROR_ACCESS_DENIED) return SCANCORE_PARAM_IN_USE;
    if (code != ERROR_SUCCESS) return SCANCORE_POWER_OFF;
    const int result = waitForEnd();
    if (result != ERROR_SUCCESS) client().cancelJobScanner(scanner_);
    client().endJobScanner(scanner_);
    client().unregisterForAsyncDataScanner(scanner_);
    return result;
  }

  int waitForEnd() {
    const HANDLE events[] = {run_.getStopEvent(), intake_->received.getHandle()};
    for (int looks = 0; looks < kMostLooks;) {
      const DWORD woken = WaitForMultipleObjects(2, events, FALSE, kLook);
      if (run_.isStopping()) return SCANCORE_SCAN_STOPPED;
      const auto end = intake_->news.change([](Intake::News& news) { return news.end; });
      if (end) return *end == 0 ? 0 : int{SCANCORE_POWER_OFF};
      looks = woken == WAIT_TIMEOUT ? looks + 1 : 0;
      // Of a host that has died nothing comes, not even the end.
      LONG state = 0;
      if (looks > 0 && client().getCurrentStateScanner(scanner_, &state) != ERROR_SUCCESS) break;
    }
    return SCANCORE_POWER_OFF;
  }

  /// Of the scans that run, by the ids of their clients.
  static inline Guarded<std::map<LONG, std::shared_ptr<Intake>>> intakes;

  ThreadRun& run_;
  const std::shared_ptr<Intake> intake_;
  Scanners scanners_;
  DWORD scanner_ = 0;
};

// ---- its owner ------------------------------------------------------------------------------------------

GlassScan::GlassScan(HMODULE module, const std::string& scanner)
    : intake_(std::make_shared<Intake>()),
      thread_([intake = intake_, module, scanner](ThreadRun& run) -> DWORD {
        const int result = guard([&] { return Job(run, intake, module).scan(scanner); });
        intake->news.change([&](Intake::News& news) { news.result = result; });
        intake->arrived.set();
        return ERROR_SUCCESS;
      }) {
  thread_.start();
}

GlassScan::~GlassScan() {
  thread_.stop(kEndLimit);
}

template <class Condition>
void GlassScan::waitUntil(Condition condition, Progress& progress) {
  DWORD heard = GetTickCount();
  while (!condition()) {
    progress.report(glass_.progress());
    if (intake_->arrived.wait(Progress::kPause))
      heard = GetTickCount();
    else if (GetTickCount() - heard > kPatience)
      throw Exception("GlassScan::waitUntil()", SCANCORE_POWER_OFF);
  }
}

bool GlassScan::take() {
  if (isFinished_) return true;
  auto [picture, result] = intake_->news.change(
      [](Intake::News& all) { return std::pair(std::exchange(all.picture, ""), all.result); });
  glass_.add(picture);
  if (!result) return false;
  if (*result != ERROR_SUCCESS) throw Exception("GlassScan::take()", *result);
  glass_.finish();
  return isFinished_ = true;
}

void GlassScan::waitFor(double inches, Progress& progress) {
  waitUntil([&] { return take() || glass_.reaches(inches); }, progress);
}

void GlassScan::finish(Progress& progress) {
  waitUntil([&] { return take(); }, progress);
}

}  // namespace kiv
