#include "outside/rlqx/StatusHost.h"

#include <aclapi.h>

#include <cstdlib>
#include <iterator>
#include <optional>

#include "framework/base/Exception.h"
#include "framework/base/Handle.h"
#include "framework/base/StringBuilder.h"
#include "framework/threads/MutexLock.h"
#include "outside/script/TextFile.h"

namespace kiv {
namespace {

// The driver and other programs look for the window by its title, whoever has it.
constexpr char kTitle[] = "RLQX - ";
constexpr UINT kTopic = WM_APP, kNews = WM_APP + 1;
constexpr DWORD kFirstAnswer = 1000, kGlance = 5000;

constexpr struct {
  int topic;
  const char *wanted, *since;
} kReminders[] = {{649, "IDO_SHOWZUNOREMINDER_KEYNAME", "IDO_ZUNOINSTALLTIME_KEYNAME"},
                  {601, "IDO_SHOWREGISTRATIONREMINDER_KEYNAME", "IDO_REGISTRATIONINSTALLTIME_KEYNAME"}};

/// Names who sits where. One window for a printer is enough there; but another user, or one at another display, would
/// not see it.
std::string getSeat() {
  std::string seat = "RLQX ";
  HANDLE opened;
  alignas(TOKEN_USER) BYTE user[256];
  if (DWORD size; OpenProcessToken(GetCurrentProcess(), TOKEN_QUERY, &opened)) {
    const Handle token(opened);
    if (GetTokenInformation(opened, TokenUser, user, sizeof user, &size)) {
      const PSID sid = reinterpret_cast<const TOKEN_USER*>(user)->User.Sid;
      appendHex(sid, static_cast<int>(GetLengthSid(sid)), seat, false);
    }
  }
  const char* display = std::getenv("DISPLAY");
  const std::string name = display ? display : "";
  // ":0.1" is another screen of the same display.
  return seat + ' ' + name.substr(0, name.find('.', name.rfind(':') + 1));
}

/// The uppermost window of this program comes before all others, with the keys, and what opens next with it.
void comeForward() {
  EnumWindows(
      [](HWND window, LPARAM) -> BOOL {
        constexpr DWORD kUsable = WS_VISIBLE | WS_CAPTION;  // tips have none
        const bool isOurs = GetWindowThreadProcessId(window, nullptr) == GetCurrentThreadId();
        const auto style = static_cast<DWORD>(GetWindowLongA(window, GWL_STYLE));
        return !isOurs || (style & (kUsable | WS_DISABLED)) != kUsable || !SetForegroundWindow(window);
      },
      0);
}

/// The printer's flag stays up until somebody has seen the change: another cartridge behind it shows by its kind alone.
bool hasNewCartridge(const INKINFO& now, const INKINFO& before) {
  auto isNew = [&](DWORD INKINFO::*changes, DWORD INKINFO::*kind) {
    return now.*changes > before.*changes || (now.*changes && now.*kind != before.*kind);
  };
  return isNew(&INKINFO::iChangedCartCount1, &INKINFO::iPhysCartID1) ||
         isNew(&INKINFO::iChangedCartCount2, &INKINFO::iPhysCartID2);
}

/// Between the starts and ends of this program for one printer. All accounts share it: who keeps it for good costs the
/// others a moment, and no more.
class Turn {
public:
  explicit Turn(const std::string& title) {
    constexpr DWORD kPatience = 5000;
    guard([&] { lock_.emplace(mutex_.emplace(false, title, true), kPatience); });
  }

private:
  std::optional<Mutex> mutex_;
  std::optional<MutexLock> lock_;
};

}  // namespace

StatusHost::StatusHost(const SpoolerPrinter& printer, const Centre& centre)
    : printer_(printer),
      title_(kTitle + printer.lastName()),
      centre_(centre),
      settings_(printer.name),
      report_(settings_.readLast(printer.port)) {
  own_ = this;
}

void StatusHost::run(int topic) {
  if (!enter(topic)) return;
  watch_ = std::make_unique<PrinterWatch>(printer_.name, printer_.port,
                                          [window = window_] { PostMessageA(window, kNews, 0, 0); });
  PostMessageA(window_, kTopic, static_cast<WPARAM>(topic), 0);
  SetTimer(window_, 1, kGlance, nullptr);  // there is no news from a watch that hangs
  for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
    if (!centre_.filter(message)) {
      TranslateMessage(&message);
      DispatchMessageA(&message);
    }
    // Here no call into the centre runs any more.
    if (isClosed_ && leave()) break;
  }
  centre_.terminate();
}

bool StatusHost::enter(int topic) {
  const Turn turn(title_);
  const std::string seat = getSeat();
  const HWND other = FindWindowA(seat.c_str(), title_.c_str());
  if (other && PostMessageA(other, kTopic, static_cast<WPARAM>(topic), 0)) return false;
  WNDCLASSA kind{};
  kind.lpfnWndProc = receive;
  kind.hInstance = GetModuleHandleA(nullptr);
  kind.lpszClassName = seat.c_str();
  RegisterClassA(&kind);
  window_ = CreateWindowExA(0, seat.c_str(), title_.c_str(), WS_POPUP, 0, 0, 0, 0, nullptr, nullptr,
                            kind.hInstance, nullptr);
  if (!window_) throwLastError("StatusHost::enter()");
  return true;
}

bool StatusHost::leave() {
  isClosed_ = false;  // a topic that still waits begins anew
  if (remind()) return false;
  const Turn turn(title_);
  MSG topic;
  if (PeekMessageA(&topic, window_, kTopic, kTopic, PM_NOREMOVE)) return false;
  DestroyWindow(window_);
  return true;
}

bool StatusHost::remind() {
  while (reminders_ < std::size(kReminders)) {
    const auto& reminder = kReminders[reminders_++];
    if (settings_.isReminderDue(reminder.wanted, reminder.since))
      return PostMessageA(window_, kTopic, static_cast<WPARAM>(reminder.topic), 0);
  }
  return false;
}

LRESULT CALLBACK StatusHost::receive(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case kTopic:
      guard([&] { own_->show(static_cast<int>(wParam)); });
      return 0;
    case kNews:
    case WM_TIMER:
      guard([] { own_->update(); });
      return 0;
    case WM_CLOSE:
      if (!own_->centre_.isThere()) own_->isClosed_ = true;  // there is no other window to close
      return 0;
    default:
      return DefWindowProcA(window, message, wParam, lParam);
  }
}

void StatusHost::show(int topic) {
  const bool isFirst = !std::exchange(isShowing_, true);
  if (isFirst) watch_->waitForFirst(kFirstAnswer);
  refresh();
  shown_ = report_;
  // One that was put in while nobody looked is as new.
  if (isFirst) shown_.ink.iChangedCartCount1 = shown_.ink.iChangedCartCount2 = 0;
  // Somebody has just started this program, once more if windows are open. Some topics return only when theirs are
  // closed.
  comeForward();
  if (centre_.displayTopic(topic, report_)) return;
  isClosed_ = false;
  const bool isOpen = centre_.init(printer_.name.c_str(), topic, report_, answer);
  // A centre that could not begin says nothing of its end.
  if (!isOpen && !centre_.updateStatus(report_)) isClosed_ = true;
}

void StatusHost::refresh() {
  const PrinterFacts facts = watch_->getFacts();
  report_.take(facts);
  settings_.keep(report_, facts.hasAnswered);
  settings_.read(report_);
}

void StatusHost::update() {
  refresh();
  if (!isShowing_ || report_ == shown_) return;
  const bool isNewCartridge = hasNewCartridge(report_.ink, shown_.ink);
  shown_ = report_;
  centre_.updateStatus(report_);
  if (isNewCartridge) centre_.changeCart(printer_.name.c_str(), report_, answer);
}

int StatusHost::answer(int code, void* data, int first, int) {
  return guard([&] { return own_->obey(code, data, first); });
}

int StatusHost::obey(int code, void* data, int first) {
  const char* text = static_cast<const char*>(data);
  switch (code) {
    case CBGetStatus:
      refresh();
      report_.copyTo(*static_cast<STATUSINFO*>(data));
      return ERROR_SUCCESS;
    case CBSendFile: {
      const std::string path = text;
      auto content = TextFile(path).read();
      if (!content) return ERROR_FILE_NOT_FOUND;
      return PrinterQueue(printer_.name).print(path.substr(path.rfind('\\') + 1), std::move(*content));
    }
    case CBSendBytes:
      return PrinterQueue(printer_.name)
          .print("Printer command", std::string(text, static_cast<size_t>(first)));
    case CBSendAlignment:
      return settings_.writeAlignment(*static_cast<const ALIGNINFO*>(data));
    case CBInstallCarts:
      return settings_.writeCartridges(*static_cast<const INKINFO*>(data));
    case CBNotifyTSAClosed:
      isClosed_ = true;
      return ERROR_SUCCESS;
    case CBOpenSession:
    case CBCloseSession:
      watch_->askOften(code == CBOpenSession);
      return ERROR_SUCCESS;
    case CBCancelJob:
      return PrinterQueue(printer_.name).cancel();
    case CBResumeJob:
      return PrinterQueue(printer_.name).resume();
    case CBResetChangeCount:
      watch_->forgetChanges();
      return ERROR_SUCCESS;
    default:
      return ERROR_NOT_SUPPORTED;
  }
}

}  // namespace kiv
