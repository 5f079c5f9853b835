// The exports that an installer calls while it works, in its own process.

#include <afxwin.h>

#include <atomic>

#include "framework/libraries/OutsideLibrary.h"
#include "platform/computer/Growth.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "ui/install/PlayedInstaller.h"

namespace kiv {
namespace {

using platform::DeskWindow;

/// Where the steps stand, as the picture of each marker tells: by its colour.
class ProgressWindow : public PlayedInstaller {
protected:
  static constexpr char kPending[] = "C0C0C0", kCurrent[] = "3A6EA5", kDone[] = "339933";

  // The markers have the even offsets from IDC_STEPS, the labels the odd ones between them.
  static std::vector<std::string> markers(const DeskWindow& window) {
    std::vector<std::string> colours;
    for (int step = 0; step < 4; ++step) colours.push_back(edgeColour(window, IDC_STEPS + 2 * step));
    return colours;
  }
};

// The cast is not checked, so `Function` has to match the export's signature. The library has to
// be loaded in this process, which library_ or a local OutsideLibrary sees to.
template <class Function, class... Values>
auto call(const char* name, Values... values) {
  return reinterpret_cast<Function*>(GetProcAddress(GetModuleHandleA("vr__ins.dll"), name))(values...);
}
int display(int kind, dialog::Callback* callback) {
  return call<dialog::DisplayDialog>("DisplayDialog", kind, callback);
}

HWND progress(int action, int type) {
  return call<HWND(int, int)>("Progress", action, type);
}

/// The library in this process.
class OwnInstaller : public PlayedInstaller {
public:
  using PlayedInstaller::kSetup;

protected:
  const OutsideLibrary library_{"vr__ins.dll"};
};

// Atomic, for the callbacks run on the desk's thread while the test reads the counts on its own.
std::atomic<int> ticks = 0, wrongQuestions = 0, shares = 0;

// Given where no question should come: a call shows in wrongQuestions.
int otherCallback(int, void*, int) {
  return ++wrongQuestions;
}

/// Answers the first question for a share with a message of its own.
int chattyCallback(int question, void*, int) {
  // The dialog asks this again and again, which makes it a sign that it still reaches its own
  // callback.
  if (question == dialog::kShallQuit) ++ticks;
  if (question != dialog::kCheckShare) return 0;
  // The first share gets the message and a 0, the second kAccepted, with which the dialog ends.
  if (++shares > 1) return dialog::kAccepted;
  constexpr int kOtherModelMessage = 24;
  // Shows a message from inside a question, with another callback. If the library kept just the
  // latest one, the waiting dialog would go on with otherCallback.
  display(kOtherModelMessage, otherCallback);
  return 0;
}

}  // namespace

/// Says what the refusal says. Nobody else can see this user's windows.
TEST_PROGRAM(choosesPrograms) {
  becomeOrdinaryUser();
  const OutsideLibrary library("vr__ins.dll");
  platform::Desk desk;
  // The dialog is modal and holds up this work until it ends, so the clicks come from outside it.
  auto ended = desk.run([] {
    call<int()>("Initialize");
    const int result = display(dialog::kCustomInstall, [](int, void*, int) { return 0; });
    call<void()>("Terminate");
    return result;
  });
  DeskWindow dialog = desk.window(OwnInstaller::kSetup);
  dialog.click(IDC_CONTINUE);
  DeskWindow refusal = desk.window(OwnInstaller::kSetup);
  puts(refusal.message().c_str());
  refusal.click(IDOK);
  // The refusal left the dialog open. Escape ends it with 0, which becomes the exit code that the
  // test expects.
  dialog.key("Escape");
  return static_cast<uint32_t>(ended.get());
}

TEST_F(OwnInstaller, SaysWhyAChoiceCannotBeKept) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only an administrator can become an ordinary user";
  platform::Program program = computer().start("choosesPrograms");
  EXPECT_EQ(program.wait(), 0u);
  // Code 5 is what Windows calls "access denied".
  EXPECT_THAT(program.output(), testing::StartsWith("Registry Error\n\nError Code: 5\nDescription: "));
}

TEST_F(OwnInstaller, AsksTheCallbackThatADialogWasShownWith) {
  auto ended = desk_.run([] {
    call<int()>("Initialize");
    const int result = display(dialog::kPeerSetup, chattyCallback);
    call<void()>("Terminate");
    return result;
  });
  DeskWindow dialog = desk_.window(kSetup);
  dialog.type(IDC_COMPUTER, "OFFICE").type(IDC_SHARE, "Ink").click(IDC_CONTINUE);
  DeskWindow message = desk_.window(kSetup);
  EXPECT_EQ(message.message(), "The shared printer is another model. Choose a " PRODUCT_NAME ".");
  // Two more ticks while the message is open show that the dialog beneath still asks
  // chattyCallback.
  desk_.until([before = ticks.load()] { return ticks >= before + 2; });
  message.click(IDOK);
  expectMessage(kSetup, "The other computer cannot be reached. Check its name, and try again.");
  dialog.click(IDC_CONTINUE);
  EXPECT_EQ(ended.get(), 1);
  EXPECT_EQ(wrongQuestions, 0);
}

// The callback answers 1 but sets no text. Without the check for null in fill(), the list would
// never end.
TEST_F(OwnInstaller, ListsNothingThatHasNoText) {
  auto ended = desk_.run([] {
    call<int()>("Initialize");
    const int result = display(dialog::kStringList, [](int, void*, int) { return 1; });
    call<void()>("Terminate");
    return result;
  });
  DeskWindow dialog = desk_.window(kRemoval);
  EXPECT_THAT(dialog.rows(IDC_LINES), testing::IsEmpty());
  dialog.click(IDOK);
  EXPECT_EQ(ended.get(), IDOK);
}

TEST_F(OwnInstaller, WritesTheStepUnderWayInBold) {
  auto bold = [](HWND window) {
    RedrawWindow(window, nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
    int found = 0;
    for (int label = IDC_STEPS + 1; label < IDC_STEPS + 8; label += 2) {
      LOGFONTA font{};
      const LRESULT handle = SendDlgItemMessageA(window, label, WM_GETFONT, 0, 0);
      GetObjectA(reinterpret_cast<HGDIOBJ>(handle), sizeof font, &font);
      // One bold label gives its id and none gives 0; two, such as 9044 and 9046, would give
      // 90449046 and fail the comparison.
      if (font.lfWeight >= FW_BOLD) found = found * 10000 + label;
    }
    return found;
  };
  auto seen = desk_.run([&] {
    call<int()>("Initialize");
    const HWND window = progress(dialog::kShow, dialog::kInstallProgress);
    std::vector<int> labels{bold(window)};
    // Five updates for four steps: the fourth leaves no step under way, hence 0, and the fifth
    // must change nothing.
    for (int step = 1; step <= 5; ++step)
      labels.push_back(bold(progress(dialog::kUpdate, dialog::kInstallProgress)));
    call<void()>("Terminate");
    return labels;
  });
  EXPECT_THAT(seen.get(), testing::ElementsAre(9044, 9046, 9048, 9050, 0, 0));
}

TEST_F(OwnInstaller, LeavesNothingBehind) {
  auto showAndTerminate = [this] {
    desk_
        .run([] {
          EXPECT_EQ(call<int()>("Initialize"), 1);
          // Nothing has been shown yet, so there is no window to update.
          EXPECT_FALSE(progress(dialog::kUpdate, dialog::kInstallProgress));
          EXPECT_FALSE(progress(dialog::kShow, 5));
          const HWND window = progress(dialog::kShow, dialog::kInstallProgress);
          EXPECT_TRUE(window);
          EXPECT_EQ(progress(dialog::kShow, dialog::kUninstallProgress), window) << "there is one at a time";
          EXPECT_EQ(progress(dialog::kUpdate, dialog::kInstallProgress), window);
          // The window is still open here and has to go with the installation; the second call
          // finds nothing left to end.
          call<void()>("Terminate");
          call<void()>("Terminate");
          EXPECT_FALSE(IsWindow(window));
        })
        .get();
  };
  // A first round before measuring, so that what is made once per process does not count as left
  // behind.
  showAndTerminate();
  const auto before = platform::measureUsage();
  for (int i = 0; i < 100; ++i) showAndTerminate();
  const auto after = platform::measureUsage();
  EXPECT_EQ(after.windows, before.windows);
  EXPECT_EQ(after.gdiObjects, before.gdiObjects);
  for (const char* library : {"vrkbinsr.dll", "vrkbinsb.dll"})
    EXPECT_FALSE(GetModuleHandleA(library)) << library;
}

TEST_F(OwnInstaller, SaysWhatIsMissing) {
  char text[200];
  desk_
      .run([&] {
        EXPECT_EQ(display(dialog::kOkCancel, otherCallback), 0) << "not initialized";
        call<int()>("Initialize");
        EXPECT_EQ(display(dialog::kOkCancel, nullptr), 0);
        EXPECT_TRUE(call<BOOL(UINT, char*)>("GetString", UINT{IDS_SETUP}, text));
        EXPECT_STREQ(text, kSetup);
        EXPECT_FALSE(call<BOOL(UINT, char*)>("GetString", 9999u, text));
        EXPECT_STREQ(text, "");
        call<void()>("Terminate");
      })
      .get();
  std::filesystem::remove(computer().file("C:\\WINDOWS\\system32\\vrkbinsr.dll"));
  auto ended = desk_.run([] {
    // The object exists although Initialize() answers 0, so DisplayDialog() passes its null check
    // and returns the -1 of DoModal() instead of 0.
    EXPECT_EQ(call<int()>("Initialize"), 0);
    return display(dialog::kOkCancel, otherCallback);
  });
  expectMessage("ERROR", "INS Res DLL not loaded");
  EXPECT_EQ(ended.get(), -1);
  desk_.run([] { call<void()>("Terminate"); }).get();
}

TEST_F(ProgressWindow, ShowsWhichStepIsUnderWay) {
  // `step` says how far the program goes; 5 lies behind the last step and has to look like all
  // four done.
  const struct {
    const char *type, *title;
    int step;
  } kCases[] = {{"install", kSetup, 0},
                {"install", kSetup, 1},
                {"install", kSetup, 3},
                {"install", kSetup, 5},
                {"uninstall", kRemoval, 1}};
  computer().setClockSpeed(10);
  for (const auto& [type, title, step] : kCases) {
    program_.emplace(
        computer().start("vr__inst.exe progress " + std::string(type) + " " + std::to_string(step)));
    DeskWindow window = desk_.window(title);
    std::vector<std::string> expected;
    // For step 1 this gives done, current, pending, pending.
    for (int i = 0; i < 4; ++i) expected.push_back(i < step ? kDone : i == step ? kCurrent : kPending);
    desk_.until([&] { return markers(window) == expected; });
    EXPECT_EQ(window.flaws(), "");
    if (step == 1) keepPicture(window, std::string("install-progress-") + type);
    // Enter, Escape and closing end up in OnOK() and OnCancel(), which ProgressDlg leaves empty,
    // so the window has to survive them.
    window.key("Enter").key("Escape").close();
    EXPECT_FALSE(window.isGone());
    program_->kill();
  }
}

}  // namespace kiv
