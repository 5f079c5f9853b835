/*
 * Opens two message boxes, marks the first one and checks by the title of the front window whether
 * a search has raised it.
 */
#include "ui/util/dialogs/DialogWindows.h"

#include <gtest/gtest.h>

#include "platform/computer/Desk.h"

using kiv::FindDlgWindow;
using kiv::SetUserDefinedData;
using kiv::UserDataHeader;
using platform::Desk;

namespace {

// Cuts to 259 characters as the marking does, and the zeroed header keeps its terminator.
UserDataHeader marked(const std::string& text) {
  UserDataHeader header{};
  text.copy(header.szUserData, sizeof header.szUserData - 1);
  return header;
}

std::future<int> openBox(Desk& desk, const char* title) {
  return desk.run([title] { return MessageBoxA(nullptr, "text", title, MB_OK); });
}

}  // namespace

TEST(DialogWindows, AreFoundByTheirTextAndComeToTheFront) {
  Desk desk;
  auto first = openBox(desk, "first");
  auto window = desk.window("first");
  // Opened last, this box stands in front until a search raises the other one.
  auto second = openBox(desk, "second");
  desk.window("second");
  // Longer than a record holds: both the mark and the wanted text are cut to 259 characters and so
  // still match.
  const std::string text(300, 'x');
  ASSERT_TRUE(SetUserDefinedData(FindWindowA(nullptr, "first"), "older"));
  ASSERT_TRUE(SetUserDefinedData(FindWindowA(nullptr, "first"), text.c_str()));
  // Some other program's number, which is no address.
  SetWindowLongPtrA(FindWindowA(nullptr, "second"), GWLP_USERDATA, 1);
  EXPECT_FALSE(SetUserDefinedData(nullptr, "nobody"));

  auto front = [&] { return desk.window().title(); };
  // The first text was replaced by the second marking, and the other one never reached a window.
  for (const char* other : {"older", "nobody"}) {
    auto wanted = marked(other);
    EXPECT_TRUE(FindDlgWindow(&wanted));
    EXPECT_EQ(front(), "second");
  }
  auto wanted = marked(text);
  EXPECT_TRUE(FindDlgWindow(&wanted));
  EXPECT_EQ(front(), "first");
  for (const char* title : {"first", "second"}) desk.window(title).click(IDOK);
}
