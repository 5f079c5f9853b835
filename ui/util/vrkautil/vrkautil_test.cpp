// As programs of others use it: by the numbers of its functions.

#include <gmock/gmock.h>
#include <winuser.h>

#include "platform/computer/Desk.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

using platform::Computer;

/// The product's library in its folder, beside the options.
class Vrkautil : public testing::Test {
protected:
  static constexpr char kDrivers[] = "spool/drivers/w32x86/3/";
  static constexpr char kPath[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vrkautil.dll";

  Vrkautil() {
    PlayedOptions().install();
    for (auto [built, place] : {std::pair("vrkautil", "vrkautil"), {"port", "vrkaport"}, {"rec", "vrkarec"}})
      Computer::own().deliver(std::string("modules/") + built + ".dll",
                              std::string(kDrivers) + place + ".dll");
    module_ = LoadLibraryA(kPath);
    EXPECT_TRUE(module_);
  }
  ~Vrkautil() override {
    FreeLibrary(module_);
    for (const char* name : {"vrkautil.dll", "vrkawvtr.dll", "vrkaport.dll", "vrkarec.dll"})
      EXPECT_FALSE(GetModuleHandleA(name)) << name << " is left";
    for (const char* file : {"C:\\help.txt", "C:\\usage.txt"})
      std::filesystem::remove(Computer::own().file(file));
  }

  template <class Function, class... Values>
  auto call(WORD number, Values... values) const {
    return reinterpret_cast<Function*>(GetProcAddress(module_, MAKEINTRESOURCEA(number)))(values...);
  }

  /// What the help program was asked for.
  static std::string waitForHelp() {
    std::string text;
    while (!text.ends_with('\n')) {
      Sleep(10);
      text = Computer::own().read("C:\\help.txt");
    }
    return text;
  }

  /// How the text of a box stands in it.
  LONG showBox(const char* language) {
    PlayedOptions().setString(8003, language).install();
    platform::Desk desk;
    auto answer = desk.run([this] {
      return call<int(HWND, const char*, const char*, UINT)>(2, nullptr, "Go on?", "Question",
                                                             MB_YESNO | MB_ICONQUESTION);
    });
    auto box = desk.window("Question");
    constexpr int kText = 0xFFFF;
    const LONG style = GetWindowLongA(GetDlgItem(FindWindowA(nullptr, "Question"), kText), GWL_STYLE);
    box.click(IDYES);
    EXPECT_EQ(answer.get(), IDYES);
    return style & LONG{SS_TYPEMASK};
  }

  HMODULE module_;
};

TEST_F(Vrkautil, ShowsBoxesThatReadAsTheLanguageDoes) {
  EXPECT_EQ(showBox("hebrew"), LONG{SS_RIGHT});
  EXPECT_EQ(showBox("arabic"), LONG{SS_RIGHT});
  EXPECT_EQ(showBox("Hebrew"), LONG{SS_LEFT});
}

TEST_F(Vrkautil, SaysWhereTheSettingsLibraryIsMissing) {
  const std::string path = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vrkawvtr.dll";
  std::filesystem::remove(Computer::own().file(path));
  platform::Desk desk;
  auto answer = desk.run([this] {
    return call<int(HWND, const char*, const char*, UINT)>(2, nullptr, "Go on?", "Question", MB_OK);
  });
  auto error = desk.window("ERROR");
  EXPECT_EQ(error.message(), path);
  error.click(IDOK);
  desk.window("Question").click(IDOK);
  EXPECT_EQ(answer.get(), IDOK);
}

TEST_F(Vrkautil, ShowsHelp) {
  using Help = void(HWND, const char*, UINT, DWORD_PTR, const char*);
  constexpr char kFile[] = "C:\\my help\\a.hlp";
  Computer::own().deliver("programs/winhlp32.exe", "../winhlp32.exe");
  call<Help>(7, nullptr, kFile, HELP_CONTEXT, 25, ">main2");
  EXPECT_EQ(waitForHelp(), "-n25 -wmain2 C:\\my help\\a.hlp\r\n");
  std::filesystem::remove(Computer::own().file("C:\\help.txt"));

  HWND window = CreateWindowExA(0, "Static", "", WS_POPUP, 0, 0, 9, 9, nullptr, nullptr, nullptr, nullptr);
  HWND control = CreateWindowExA(0, "Static", "", WS_CHILD, 0, 0, 9, 9, window,
                                 reinterpret_cast<HMENU>(UINT_PTR{8030}), nullptr, nullptr);
  const DWORD topics[] = {8030, 71, 8031, 72, 0, 0};
  call<Help>(9, control, kFile, HELP_WM_HELP, reinterpret_cast<DWORD_PTR>(topics), "AB12");
  EXPECT_EQ(waitForHelp(), "12 71 C:\\my help\\a.hlp\r\n");
  const std::string usage = Computer::own().read("C:\\usage.txt");
  EXPECT_THAT(usage, testing::HasSubstr("recorder 3 AB12\r\nrecorder 8 24597 1 1\r\nrecorder 5\r\n"));
  EXPECT_EQ(usage.find("recorder 8"), usage.rfind("recorder 8"));
  DestroyWindow(window);
}

TEST_F(Vrkautil, KnowsTheLanguage) {
  char locale[9], language[17], number[11];
  EXPECT_EQ((call<int(char*, char*)>(1, locale, language)), 0);
  EXPECT_STREQ(locale, "00000409");
  EXPECT_STREQ(language, "ENGLISH");
  call<void(const char*, char*)>(6, "0407", number);
  EXPECT_STREQ(number, "1031");
  EXPECT_EQ(call<int()>(3), 0);
}

}  // namespace
}  // namespace kiv
