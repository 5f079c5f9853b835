/*
 * Tests dialogs from the user's side. Desk runs DoModal or a message loop and hands back a future,
 * while the test types and clicks through DeskWindow and reads what the controls show. The future
 * yields the dialog's result once it has closed, so the members of a dialog are compared after
 * result.get(). SettingsDialog is the common subject: its work function lets each test decide what
 * happens in a button's handler, and its subclasses change how keys, lifetime and colours are
 * treated.
 */
#include <afxdlgs.h>
#include <gtest/gtest.h>

#include "platform/computer/Desk.h"

using platform::Desk;
using platform::DeskWindow;

namespace {

constexpr int kLabel = 100, kName = 1000, kCopies = 1001, kDuplex = 1002, kWork = 1003;
constexpr UINT kSettings = 1;

class SettingsDialog : public CDialog {
public:
  explicit SettingsDialog(CWnd* parent = nullptr) : CDialog(kSettings, parent) {}

  CString name = "Office";
  int copies = 2, duplex = TRUE;
  CEdit nameEdit, missing;
  // Starts as an empty lambda, because calling a std::function without a target would throw.
  std::function<void()> work = [] {};

protected:
  void DoDataExchange(CDataExchange* exchange) override {
    DDX_Control(exchange, kName, nameEdit);
    // No control has this number, so the object stays without a window and the exchange goes on
    // with the next field.
    DDX_Control(exchange, 4711, missing);
    DDX_Text(exchange, kName, name);
    // Has to follow the DDX_Text of the same control, since the limit goes to the control prepared
    // last. While filling it limits the typing, and while reading it checks the length.
    DDV_MaxChars(exchange, name, 6);
    DDX_Text(exchange, kCopies, copies);
    DDV_MinMaxInt(exchange, copies, 1, 99);
    DDX_Check(exchange, kDuplex, duplex);
  }
  void OnWork() { work(); }
  DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(SettingsDialog, CDialog)
  ON_BN_CLICKED(kWork, &SettingsDialog::OnWork)
END_MESSAGE_MAP()

class Dialogs : public testing::Test {
protected:
  DeskWindow settings() { return desk.window("Settings"); }
  std::future<INT_PTR> run(SettingsDialog& dialog) {
    return desk.run([&] { return dialog.DoModal(); });
  }
  Desk desk;
};

TEST_F(Dialogs, CarryTheirValuesToTheControlsAndBack) {
  SettingsDialog dialog;
  auto result = run(dialog);
  EXPECT_EQ(settings().text(kName), "Office");
  EXPECT_EQ(settings().text(kCopies), "2");
  EXPECT_TRUE(settings().isChecked(kDuplex));

  // "many" is no number, so OK is refused at the copies: the name has been taken over by then, the
  // copies are still 2 and the dialog stays open.
  settings().type(kName, "Kitchen").type(kCopies, "many").click(kDuplex).click(IDOK);
  // The message box takes its caption from the dialog, so the same title now finds the box.
  EXPECT_EQ(desk.window("Settings").message(), "Please enter a whole number.");
  desk.window("Settings").key("Enter");
  EXPECT_TRUE(settings().hasFocus(kCopies));
  // The refusal has selected the whole text, so "12" replaces "many" instead of being added to it.
  settings().type("12").key("Enter");
  EXPECT_EQ(result.get(), IDOK);
  EXPECT_EQ(dialog.name, "Kitche");  // no more could be typed
  EXPECT_EQ(dialog.copies, 12);
  EXPECT_FALSE(dialog.duplex);
}

TEST_F(Dialogs, LeaveTheObjectOfAMissingControlWithoutAWindow) {
  SettingsDialog dialog;
  dialog.work = [&] {
    dialog.missing.SetWindowText("nowhere");
    dialog.missing.EnableWindow(FALSE);
    // Filled beforehand, so that the check proves that GetWindowText empties the string even
    // without a window.
    CString text = "left";
    dialog.missing.GetWindowText(text);
    EXPECT_TRUE(text.IsEmpty());
  };
  auto result = run(dialog);
  settings().click(kWork).key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

TEST_F(Dialogs, OutliveTheExceptionsOfTheirHandlers) {
  SettingsDialog dialog;
  auto result = run(dialog);
  // This one is thrown as a pointer and has to be deleted by whoever catches it; the next one is a
  // standard exception thrown by value.
  dialog.work = [] { CFile("C:\\gone.txt", CFile::modeRead); };
  settings().click(kWork);
  dialog.work = [] { throw std::runtime_error("no key"); };
  // Cancel still works, which shows that each exception ended its own message and not the loop of
  // the dialog.
  settings().click(kWork).click(IDCANCEL);
  EXPECT_EQ(result.get(), IDCANCEL);
}

TEST_F(Dialogs, StandInTheMiddleOfTheirOwner) {
  SettingsDialog below, above;
  below.work = [&] { above.DoModal(); };  // without a parent: the active window
  auto result = run(below);
  DeskWindow owner = settings();
  EXPECT_EQ(owner.left(), (1024 - owner.area().width) / 2);
  owner.clickAt(5, 5).click(kWork);
  DeskWindow owned = desk.window();
  // Both dialogs come from the same template and are equally wide, so centring one on the other
  // gives them the same left edge.
  EXPECT_EQ(owned.left(), owner.left());
  // A modal dialog disables its owner and enables it again when it ends.
  EXPECT_FALSE(IsWindowEnabled(below));
  owned.key("Escape");
  EXPECT_TRUE(IsWindowEnabled(below));
  owner.key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

/// Takes all letters for itself, and Enter for Space.
class KeyDialog : public SettingsDialog {
public:
  using SettingsDialog::SettingsDialog;
  std::string letters;

protected:
  BOOL PreTranslateMessage(MSG* message) override {
    // WM_KEYDOWN carries virtual key codes, which are capitals for letters, so "ab" is collected
    // as "AB". Tab, Enter and Escape lie below VK_SPACE and pass on.
    if (message->message == WM_KEYDOWN && message->wParam > VK_SPACE)
      return letters += static_cast<char>(message->wParam), TRUE;
    // The message is changed in place, so the dialog and the focused button get to see Space,
    // which presses that button instead of the default one.
    if (message->wParam == VK_RETURN) message->wParam = VK_SPACE;
    return CDialog::PreTranslateMessage(message);
  }
};

TEST_F(Dialogs, SeeTheKeysOfTheirControlsButNotThoseOfDialogsAbove) {
  KeyDialog below;
  SettingsDialog above;
  int worked = 0;
  below.work = [&] { ++worked; };
  auto result = run(below);
  // The letters never reach the edit control. Three Tabs lead from the name to the work button,
  // where Enter arrives as Space.
  settings().type("ab").key("Tab").key("Tab").key("Tab").key("Enter");
  EXPECT_EQ(below.letters, "AB");
  EXPECT_EQ(worked, 1);

  below.work = [&] { above.DoModal(); };
  settings().key("Enter");
  // The upper dialog takes its own keys, so the letters end up in its edit control and Enter means
  // OK there, not Space.
  desk.window().type(kName, "typed").key("Enter");
  EXPECT_EQ(above.name, "typed");
  settings().key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

/// Modeless, and goes with its window.
class OwnDialog : public SettingsDialog {
public:
  // SettingsDialog is complete by now, so its members can be exchanged while Create is still
  // running.
  explicit OwnDialog(CString& accepted) : accepted(accepted) { Create(kSettings); }

protected:
  void OnOK() override {
    UpdateData();
    // Copied before DestroyWindow, which leads to PostNcDestroy and so deletes this object; no
    // member may be touched after that call.
    accepted = name;
    DestroyWindow();
  }
  void OnCancel() override { DestroyWindow(); }
  // The last call for the window. It deletes the object, which therefore has to come from new, and
  // posts the WM_QUIT that ends the loop in the test.
  void PostNcDestroy() override {
    PostQuitMessage(0);
    delete this;
  }
  CString& accepted;
};

TEST_F(Dialogs, HaveTheirKeysInTheLoopsOfOthers) {
  CString accepted;
  auto ended = desk.run([&] {
    (new OwnDialog(accepted))->ShowWindow(SW_SHOW);
    for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
      // A plain loop knows nothing of dialogs. This call offers the key to the windows first, and
      // without it Alt+N and Enter would be ordinary input to the edit control.
      if (AfxGetThread()->PreTranslateMessage(&message)) continue;
      TranslateMessage(&message);
      DispatchMessageA(&message);
    }
  });
  settings().key("Alt+N").type("Hall").key("Enter");
  ended.get();
  EXPECT_EQ(accepted, "Hall");
}

// As menus do it whose items open dialogs.
TEST_F(Dialogs, MayDestroyTheirWindowAndRunAnotherOneInAHandler) {
  SettingsDialog below, menu, next;
  below.work = [&] {
    menu.Create(kSettings, &below);
    menu.SetWindowText("Menu");
    menu.ShowWindow(SW_SHOW);
  };
  menu.work = [&] {
    // The window goes while its own click handler is still running. The object itself lives in the
    // test, so the handler can go on and open the next dialog.
    menu.DestroyWindow();
    next.DoModal();
    EXPECT_EQ(menu.m_hWnd, nullptr);
  };
  auto result = run(below);
  DeskWindow owner = settings();
  owner.click(kWork);
  desk.window("Menu").click(kWork);
  EXPECT_FALSE(desk.has("Menu"));
  // The next one opens a moment after the menu has gone.
  desk.until([&] { return !below.IsWindowEnabled(); });
  desk.window().key("Escape");
  EXPECT_TRUE(below.IsWindowEnabled());
  EXPECT_TRUE(owner.isActive());
  owner.key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

TEST_F(Dialogs, AskForAFile) {
  CFileDialog dialog(FALSE, ".lst", "adapters.lst", OFN_OVERWRITEPROMPT, "Lists (*.lst)|*.lst|");
  auto result = desk.run([&] { return dialog.DoModal(); });
  constexpr int kFileName = 103;
  EXPECT_EQ(desk.window("Save As").text(kFileName), "adapters.lst");
  // Typed without an extension, so the default one is added: "C:\office" becomes "C:\office.lst".
  desk.window("Save As").type(kFileName, "C:\\office").key("Enter");
  EXPECT_EQ(result.get(), IDOK);
  EXPECT_EQ(dialog.GetPathName(), "C:\\office.lst");
  EXPECT_EQ(dialog.GetFileTitle(), "office");
  EXPECT_EQ(dialog.GetFileExt(), "lst");
}

/// A label that paints itself on red, whatever the dialog says to its controls.
class RedLabel : public CStatic {
protected:
  // Null would leave the choice to the dialog; the brush is a member because the handle is used
  // after the return.
  HBRUSH CtlColor(CDC*, UINT kind) { return kind == CTLCOLOR_STATIC ? static_cast<HBRUSH>(red) : nullptr; }
  DECLARE_MESSAGE_MAP()
  CBrush red{RGB(255, 0, 0)};
};
BEGIN_MESSAGE_MAP(RedLabel, CStatic)
  ON_WM_CTLCOLOR_REFLECT()
END_MESSAGE_MAP()

class GreenDialog : public SettingsDialog {
protected:
  void DoDataExchange(CDataExchange* exchange) override {
    // The base attaches and fills its own controls, then the label gets its object and with it the
    // chance to answer for its colour.
    SettingsDialog::DoDataExchange(exchange);
    DDX_Control(exchange, kLabel, label);
  }
  HBRUSH OnCtlColor(CDC*, CWnd*, UINT) { return green; }
  DECLARE_MESSAGE_MAP()
  RedLabel label;
  CBrush green{RGB(0, 255, 0)};
};
BEGIN_MESSAGE_MAP(GreenDialog, SettingsDialog)
  ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

TEST_F(Dialogs, LetAControlChooseItsColourFirst) {
  GreenDialog dialog;
  auto result = run(dialog);
  auto colourOf = [&](int id) {
    auto area = settings().area(id);
    // The bottom right pixel of the control, away from the start of its text: with x 10 and width
    // 50 it is at 59.
    return settings().colour(area.x + area.width - 1, area.y + area.height - 1);
  };
  EXPECT_EQ(colourOf(kLabel), "FF0000");
  // The check box has no object that answers for itself, so the green of the dialog applies.
  EXPECT_EQ(colourOf(kDuplex), "00FF00");
  settings().key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}

}  // namespace
