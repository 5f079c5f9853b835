// How programs and the spooler call the library, where nobody can answer a dialog.

#include <winsplp.h>
#include <winuser.h>

#include "platform/computer/Desk.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/LaserStory.h"
#include "ui/ports/resource.h"

namespace kiv {
namespace {

using testing::HasSubstr;
using testing::Not;

/// Under a name of a brand, as any program loads it.
class Library {
public:
  explicit Library(const std::string& name) : module_(LoadLibraryA(name.c_str())) {}
  // Pointers from find() must not be called after this, since the code behind them may be gone.
  ~Library() { FreeLibrary(module_); }
  Library(const Library&) = delete;

  template <class Function>
  auto find(WORD number) const {
    // The exports are found by ordinal: 1 is InitializePrintMonitorUI, 2 adds, 3 configures and 4
    // deletes. The macro packs the number into the pointer that otherwise holds a name.
    return reinterpret_cast<Function>(GetProcAddress(module_, MAKEINTRESOURCEA(number)));
  }
  // The code that FALSE leaves; 0 for TRUE.
  DWORD add(HWND window = nullptr) const {
    return codeOf(find<decltype(MONITORUI::pfnAddPortUI)>(2)(nullptr, window, u"Quenlor L200 Port", nullptr));
  }
  DWORD configure(HWND window = nullptr) const {
    return codeOf(find<decltype(MONITORUI::pfnConfigurePortUI)>(3)(nullptr, window, u"Office7"));
  }
  DWORD remove(HWND window = nullptr) const {
    return codeOf(find<decltype(MONITORUI::pfnDeletePortUI)>(4)(nullptr, window, u"Office7"));
  }

private:
  // The last error means something only after FALSE, and has to be read before another call
  // replaces it.
  static DWORD codeOf(BOOL answer) { return answer ? ERROR_SUCCESS : GetLastError(); }

  const HMODULE module_;
};

// Without WS_VISIBLE and with no size it is never seen, but it is a valid owner, which is all the
// exports ask for.
HWND makeWindow() {
  return CreateWindowExA(0, "STATIC", "", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
}

TEST_PROGRAM(vr__cfg) {
  // The pause makes waiting visible: a caller that went on at once would find the file still
  // empty. Each run appends one x, so the text counts the runs, and the exit code 1 shows that the
  // caller does not mind it.
  Sleep(300);
  std::ofstream(platform::Computer::own().file("C:\\configured.txt"), std::ios::app) << "x";
  return 1;
}

TEST(PortDialogs, GiveWayToTheConfigurationUtilityOfAnInkjetProduct) {
  auto& computer = platform::Computer::own();
  auto configured = [&] {
    std::string text;
    std::ifstream(computer.file("C:\\configured.txt")) >> text;
    return text;
  };
  computer.install("VR__ruzi.dll", "vr__ruzi.dll");
  const Library library("vr__ruzi.dll");
  auto table = library.find<InitializePrintMonitorUIFunction>(1)();
  ASSERT_TRUE(table);
  EXPECT_EQ(table->dwMonitorUISize, sizeof(MONITORUI));
  // The missing utility makes its start fail inside runConfigurationUtility(), and answer() hands
  // that code on as the last error.
  EXPECT_EQ(library.add(), ERROR_FILE_NOT_FOUND) << "there is none";

  platform::TestProgram::install("C:\\WINDOWS\\system32\\vr__cfg.exe");
  EXPECT_EQ(library.add(), 0u);
  EXPECT_EQ(configured(), "x") << "it has not waited for the utility";
  EXPECT_EQ(library.configure(), 0u);
  EXPECT_EQ(configured(), "xx");
  // Deleting does not go through the utility, so here the null window is refused even for an
  // inkjet product.
  EXPECT_EQ(library.remove(), ERROR_INVALID_PARAMETER);
}

using LaserPorts = LaserStory;

/// Before Windows 2000 the dialogs call the monitor directly. It answers where it has been started.
TEST_PROGRAM(old_system) {
  const Library dialogs("qm__ruzi.dll");
  HWND window = makeWindow();
  // The monitor is not loaded in this process yet, so the command has nowhere to go. Once it is
  // loaded and started, the same call deletes the port, and a repeat finds none.
  EXPECT_EQ(dialogs.remove(window), ERROR_MOD_NOT_FOUND);
  HMODULE monitor = LoadLibraryA("qm__zivo.dll");
  reinterpret_cast<InitializePrintMonitorFunction>(GetProcAddress(monitor, "InitializePrintMonitor"))(
      nullptr);
  EXPECT_EQ(dialogs.remove(window), 0u);
  EXPECT_EQ(dialogs.remove(window), ERROR_UNKNOWN_PORT);
  reinterpret_cast<BOOL (*)()>(GetProcAddress(monitor, "Uninitialize"))();
  // Failed expectations in this separate process reach the test as a nonzero exit code, which
  // wait() compares with 0.
  return testing::Test::HasFailure();
}

TEST_PROGRAM(windows98) {
  const Library dialogs("qm__ruzi.dll");
  HMODULE monitor = LoadLibraryA("qm__zivo.dll");
  reinterpret_cast<InitializePrintMonitorFunction>(GetProcAddress(monitor, "InitializePrintMonitor"))(
      nullptr);
  // Blocks in the modal dialog until the test, from its own process, has filled it in and clicked
  // OK; configure() then waits for Close in the same way.
  EXPECT_EQ(dialogs.add(makeWindow()), 0u);
  EXPECT_EQ(dialogs.configure(makeWindow()), 0u);
  reinterpret_cast<BOOL (*)()>(GetProcAddress(monitor, "Uninitialize"))();
  return testing::Test::HasFailure();
}

TEST_F(LaserPorts, KeepNoJobsOnWindows98) {
  switchOn({{20, 'C', 3}});
  platform::Desk desk;
  platform::Program program = computer().start("windows98", "version=98");
  platform::DeskWindow dialog = desk.window("Add Port");
  EXPECT_FALSE(dialog.has(IDC_KEEP_JOBS));
  dialog.type(IDC_PORT_NAME, "Office7").type(IDC_ADDRESS, computer().address(20)).click(IDOK);

  dialog = desk.window("Office7 Properties");
  desk.until([&] { return dialog.isEnabled(IDCANCEL); });
  EXPECT_FALSE(dialog.has(IDOK));
  dialog.click("Close");
  EXPECT_EQ(program.wait(), 0u) << program.output();
  // The template has no box for it, so KeepJobs stays off and the new port is stored with 0.
  EXPECT_THAT(getRecord(6145), testing::EndsWith("<TrueEndOfJob>0</TrueEndOfJob>"));
}

TEST_F(LaserPorts, AreDeletedWithoutADialogUnlessAPrinterUsesThem) {
  switchOn({{20, 'C', 3}});
  addPort("Office7", 20);
  {
    const Library dialogs("qm__ruzi.dll");
    for (DWORD code : {dialogs.add(), dialogs.configure(), dialogs.remove()})
      EXPECT_EQ(code, ERROR_INVALID_PARAMETER) << "there is no window to put a dialog before";
    run("spool printer add Office --port Office7");
    // With a window given, the command does reach the spooler, which refuses because the printer
    // Office uses the port.
    EXPECT_EQ(dialogs.remove(makeWindow()), ERROR_BUSY);
  }
  // The block above has ended and freed the library, so a handle found here would mean that
  // something still holds it.
  EXPECT_FALSE(GetModuleHandleA("qm__ruzi.dll")) << "it stays in the process";
  EXPECT_EQ(spool("port delete Office7"), "exit 1");
  EXPECT_THAT(spool("ports"), HasSubstr("Office7"));

  // Moving the printer to LPT1: leaves Office7 without a user, and the deletion that failed before
  // now works.
  run("spool printer add Office --port LPT1:");
  EXPECT_EQ(spool("port delete Office7"), "");
  EXPECT_THAT(spool("ports"), Not(HasSubstr("Office7")));

  // The port is needed again, because old_system expects to delete it exactly once.
  addPort("Office7", 20);
  platform::Program old = computer().start("old_system", "version=4.0");
  EXPECT_EQ(old.wait(), 0u) << old.output();
  EXPECT_THAT(spool("ports"), Not(HasSubstr("Office7")));
}

}  // namespace
}  // namespace kiv
