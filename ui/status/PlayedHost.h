#pragma once
// A host for tests, which leaves all records as they are and notes what the centre asks of it.
//
//   TEST_F(Centre, EndsWithItsLastWindow) {
//     EXPECT_EQ(init(100).get(), 1);
//     desk.window(kMainWindow).close();
//     EXPECT_EQ(asked(), "6");
//   }

#include <afxwin.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <optional>

#include "platform/computer/Desk.h"
#include "platform/computer/Growth.h"
#include "tests/kit/keepPicture.h"
#include "ui/status/StatusCentre.h"
#include "ui/status/resources/resource.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {

class PlayedHost : public testing::Test {
protected:
  static constexpr char kPrinter[] = "Office";
  static constexpr char kMainWindow[] = "Vorn Printer Status - Office";
  static constexpr char kFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\";

  template <class Function, class... Values>
  auto call(const char* name, Values... values) const {
    return reinterpret_cast<Function*>(GetProcAddress(library_, name))(values...);
  }

  /// Runs on the thread that has the windows, also while one of them waits for its end.
  template <class Work>
  auto on(Work work) {
    auto task = std::make_shared<std::packaged_task<decltype(work())()>>(std::move(work));
    auto result = task->get_future();
    PostMessageA(window_, kWork, 0,
                 reinterpret_cast<LPARAM>(new std::function<void()>([task] { (*task)(); })));
    return result;
  }

  explicit PlayedHost(const PlayedOptions& product = PlayedOptions()) {
    using platform::Computer;
    const std::string drivers = "spool/drivers/w32x86/3/";
    product.install();
    Computer::own().deliver("modules/vrkatsa.dll", drivers + "vrkatsa.dll");
    Computer::own().deliver("modules/tsar.dll", drivers + "vrkatsar.dll");
    Computer::own().deliver("modules/tsab.dll", drivers + "vrkatsab.dll");
    library_ = LoadLibraryA((std::string(kFolder) + "vrkatsa.dll").c_str());
    if (!library_) throw std::runtime_error("the status centre cannot be loaded");
    codes.clear();
    quits = 0;
    answer_ = nullptr;
    std::promise<HWND> window;
    end_ = desk.run([&] { serve(window); });
    window_ = window.get_future().get();
  }
  ~PlayedHost() override {
    on([this] {
      call<centre::TerminateNow>("TSATerminateNow");
      DestroyWindow(window_);
    });
    end_.get();
    FreeLibrary(library_);
  }

  /// Has its result when the topic's dialog, if it is one, has ended.
  std::future<int> init(int topic) {
    return on([=, this] { return call<centre::Init>("TSAInit", kPrinter, topic, &status, &port, note); });
  }

  std::future<int> display(int topic) {
    return on([=, this] { return call<centre::DisplayTopic>("TSADisplayTopic", topic, &status); });
  }
  int update() {
    return on([this] { return call<centre::UpdateStatus>("TSAUpdateStatus", &status); }).get();
  }

  /// Waits until the library has returned from all that it was doing: a window is gone some time before.
  void rest() {
    on([] {}).get();
  }

  /// What the help program was asked to show. It has ended, and the next one begins anew.
  std::string waitForHelp() {
    auto& computer = platform::Computer::own();
    std::string asked;
    desk.until([&] {
      return (asked = computer.read("C:\\help.txt")).ends_with('\n') &&
             std::ranges::none_of(computer.getProcesses(),
                                  [](auto& process) { return process.second == "winhlp32.exe"; });
    });
    std::filesystem::remove(computer.file("C:\\help.txt"));
    return asked;
  }

  /// What a hundred rounds open is gone after each.
  static void expectNothingLeft(const std::function<void()>& round) {
#ifdef HOUSE_SANITIZED  // a window takes ten times as long there
    constexpr int kOften = 10;
#else
    constexpr int kOften = 100;
#endif
    const platform::Usage before = platform::measureUsage();
    for (int i = 0; i < kOften; ++i) round();
    const platform::Usage after = platform::measureUsage();
    EXPECT_EQ(after.windows, before.windows);
    EXPECT_EQ(after.gdiObjects, before.gdiObjects);
    EXPECT_EQ(GetModuleHandleA("vrkatsar.dll"), nullptr);
  }

  /// How often the host was told to end. It goes on nevertheless, so that a test sees what comes after.
  int timesEnded() {
    return on([] { return quits; }).get();
  }

  /// What the centre has asked since the test began: "8 6".
  std::string asked() {
    return on([] { return codes; }).get();
  }

  /// The callback.
  static int note(int code, void* data, int first, int) {
    codes += (codes.empty() ? "" : " ") + std::to_string(code);
    if (code == CBNotifyTSAClosed && atEnd) std::exchange(atEnd, nullptr)();
    return answer_ ? answer_(code, data, first) : 0;
  }
  /// What the host does when it hears that the last window is closed, once.
  inline static std::function<void()> atEnd;
  /// What it does with each request, beside noting it; runs on the windows' thread.
  using Answer = std::function<int(int code, void* data, int first)>;
  void setAnswer(Answer answer) {
    on([&] { answer_ = std::move(answer); }).get();
  }

  INKINFO ink{2, 70, 40, 30, 35, -1, -1, -1, -1, -1, -1, 0, 0, 0x50, 0x30, 0x50, 0x30, 0x50, 0x30, 0, 0};
  ALIGNINFO align{};
  STATUSERROR alert{};
  STATUSINFO status{1, &alert, 0, 0, &ink, &align};
  PORTINFO port{PORTINFO::kUsb, 1, "AB12", 0};
  platform::Desk desk;

private:
  // Of the thread that has the windows.
  inline static std::string codes;
  inline static int quits = 0;
  inline static Answer answer_;

  static constexpr UINT kWork = WM_APP;

  static LRESULT CALLBACK receive(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == kWork)
      (*std::unique_ptr<std::function<void()>>(reinterpret_cast<std::function<void()>*>(lParam)))();
    if (message == WM_DESTROY) PostQuitMessage(0);
    return DefWindowProcA(window, message, wParam, lParam);
  }
  /// As a host does: a window that nobody sees, and a loop that lets the centre have each message first.
  void serve(std::promise<HWND>& window) {
    WNDCLASSA kind{};
    kind.lpfnWndProc = receive;
    kind.lpszClassName = "PlayedHost";
    RegisterClassA(&kind);
    const HWND host =
        CreateWindowExA(0, kind.lpszClassName, "", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
    window.set_value(host);
    for (; IsWindow(host); ++quits) {
      for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
        if (call<centre::FilterDllMsg>("TSAFilterDllMsg", &message)) continue;
        TranslateMessage(&message);
        DispatchMessageA(&message);
      }
    }
  }

  HMODULE library_ = nullptr;
  HWND window_ = nullptr;
  std::future<void> end_;
};

}  // namespace kiv
