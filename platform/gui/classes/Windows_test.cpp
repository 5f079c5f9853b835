/*
 * Checks how long a CWnd object and its window hold on to each other, and how a font's point size
 * turns into pixels. Diary adds a word for each hook to a string that belongs to the test, so the
 * record can still be read after the object has deleted itself. The order of the words is what the
 * first test compares.
 */
#include <afxwin.h>
#include <gtest/gtest.h>

namespace {

/// Writes down what happens to it.
class Diary : public CWnd {
public:
  explicit Diary(std::string& entries) : entries(entries) {}

  BOOL make(CWnd* parent = nullptr) {
    return CreateEx(0, nullptr, "Diary", parent ? WS_CHILD : WS_POPUP, CRect(0, 0, 10, 10), parent, 0);
  }

protected:
  void PreSubclassWindow() override { entries += "take "; }
  // The comma yields 0, which lets the creation go on; -1 would make it fail.
  int OnCreate(CREATESTRUCTA*) { return entries += "create ", 0; }
  void OnDestroy() { entries += "destroy "; }
  void PostNcDestroy() override {
    entries += "gone ";
    delete this;
  }
  DECLARE_MESSAGE_MAP()
  std::string& entries;
};
BEGIN_MESSAGE_MAP(Diary, CWnd)
  ON_WM_CREATE()
  ON_WM_DESTROY()
END_MESSAGE_MAP()

TEST(Window, HasItsObjectFromTheFirstMessageToTheLast) {
  std::string entries;
  auto* diary = new Diary(entries);
  ASSERT_TRUE(diary->make());
  // Taken while the object lives: DestroyWindow ends in PostNcDestroy, which deletes it, and after
  // that the handle and the string are all the test may use.
  HWND window = *diary;
  EXPECT_EQ(CWnd::FromHandle(window), diary);
  DestroyWindow(window);
  EXPECT_EQ(entries, "take create destroy gone ");
  EXPECT_EQ(CWnd::FromHandlePermanent(window), nullptr);
}

TEST(Window, GoesWithItsObject) {
  HWND window;
  {
    CWnd object;
    ASSERT_TRUE(object.CreateEx(0, nullptr, "Mine", WS_POPUP, CRect(0, 0, 10, 10), nullptr, 0));
    // The handle outlives the block, whose end runs the destructor that destroys the window.
    window = object;
  }
  EXPECT_FALSE(IsWindow(window));
}

TEST(Window, KeepsTheObjectThatWasMadeForIt) {
  CWnd parent;
  ASSERT_TRUE(parent.CreateEx(0, nullptr, "Parent", WS_POPUP, CRect(0, 0, 10, 10), nullptr, 0));
  // Made by the system alone, so no object is bound to it and GetDlgItem has to make a wrapper.
  HWND child = CreateWindowExA(0, "Static", "text", WS_CHILD, 0, 0, 5, 5, parent, reinterpret_cast<HMENU>(7),
                               nullptr, nullptr);
  CWnd* wrapper = parent.GetDlgItem(7);
  EXPECT_EQ(wrapper->m_hWnd, child);
  EXPECT_EQ(CWnd::FromHandle(child), wrapper);
  EXPECT_EQ(wrapper->GetParent(), &parent);
  // A wrapper does not count as the window's own object, which is why SubclassDlgItem below can
  // still take the window.
  EXPECT_EQ(CWnd::FromHandlePermanent(child), nullptr);

  CStatic label;  // now it gets one of its own
  ASSERT_TRUE(label.SubclassDlgItem(7, &parent));
  EXPECT_EQ(parent.GetDlgItem(7), &label);
  CString text;
  // The entry keeps the wrapper beside the new object, so the older pointer still works.
  wrapper->GetWindowText(text);
  EXPECT_EQ(text, "text");
}

TEST(Font, IsMeasuredInTenthsOfAPoint) {
  CFont font;
  ASSERT_TRUE(font.CreatePointFont(80, "MS Shell Dlg"));
  LOGFONTA description;
  font.GetLogFont(&description);
  // 80 tenths are 8 points; at 96 dots per inch that is 8 * 96 / 72 = 10.67, rounded to 11.
  // Negative means the height of the characters without internal leading.
  EXPECT_EQ(description.lfHeight, -11);
}

}  // namespace
