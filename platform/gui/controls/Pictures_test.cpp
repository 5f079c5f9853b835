// Controls that show pictures of the program's resources.

#include "platform/gui/controls/TestParent.h"

using namespace platform;

namespace {

RECT sizeOf(HWND control) {
  RECT size{};
  GetClientRect(control, &size);
  return size;
}

}  // namespace

TEST(Static, BecomesAsLargeAsThePictureOfItsTitle) {
  TestParent parent;
  // The title "#701" names a bitmap by its resource number, and the picture's size replaces the
  // 100 by 5 asked for.
  HWND picture = parent.add("STATIC", "#701", SS_BITMAP, {0, 0, 100, 5});
  EXPECT_EQ(sizeOf(picture).right, 24);
  EXPECT_EQ(sizeOf(picture).bottom, 24);
  Sheet shown = parent.picture();
  EXPECT_NE(shown.at(12, 12), 0xD4D0C8u);
}

TEST(Static, LetsTheMouseThroughUnlessItListens) {
  TestParent parent;
  parent.add("STATIC", "Ink", SS_LEFT, {0, 0, 50, 20});
  HWND link = parent.add("STATIC", "Help", SS_LEFT | SS_NOTIFY, {0, 30, 50, 50});
  EXPECT_EQ(WindowFromPoint({5, 5}), HWND(parent));
  EXPECT_EQ(WindowFromPoint({5, 35}), link);
  click(link);
  // The link was added second, hence 2, and STN_CLICKED is 0.
  EXPECT_EQ(parent.heard(), "2:0");
}

TEST(Animation, PlaysAClipAndTellsOfItsEnd) {
  TestParent parent;
  HWND clip = parent.add(ANIMATE_CLASSA, "", ACS_TRANSPARENT, {0, 0, 100, 100});
  // A small number in place of a text pointer is a resource number; opening must fail for 1 and
  // succeed for 700.
  EXPECT_FALSE(SendMessageA(clip, ACM_OPENA, 0, 1));
  ASSERT_TRUE(SendMessageA(clip, ACM_OPENA, 0, 700));
  EXPECT_EQ(sizeOf(clip).right, 24);
  // Played once, from frame 0 to the last, which -1 stands for.
  SendMessageA(clip, ACM_PLAY, 1, MAKELONG(0, -1));
  std::string heard;
  // Playing needs the message loop, so it is run until start (1) and stop (2) have both been
  // heard, however they are spread over the messages.
  for (MSG message; heard != "1:1 1:2" && GetMessageA(&message, nullptr, 0, 0) > 0;) {
    DispatchMessageA(&message);
    std::string more = parent.heard();
    heard += heard.empty() || more.empty() ? more : " " + more;
  }
  EXPECT_EQ(parent.picture().at(0, 0), 0xD4D0C8u) << "one sees through its corners";
}
