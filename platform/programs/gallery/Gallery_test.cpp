#include <gtest/gtest.h>

#include "platform/computer/Computer.h"
#include "platform/computer/Desk.h"
#include "platform/computer/TestDisplay.h"
#include "platform/programs/gallery/ids.h"

namespace {

using platform::Area;
using platform::Computer;
using platform::Desk;
using platform::Program;
using platform::TestDisplay;

constexpr int kTabs = 12320;

Program start(const std::string& commandLine = "gallery") {
  Computer::own().install("gallery.exe", "gallery.exe");
  return Computer::own().start(commandLine);
}

TEST(Gallery, IsUsedByMouse) {
  Desk desk;
  Program gallery = start();
  auto window = desk.window("Gallery");
  window.click(MIXED).click("Not chosen");
  EXPECT_FALSE(window.isChecked(CHOSEN));
  window.choose(kTabs, "Fields").type(FIELD, "Kitchen").choose(CHOICE, "scanner");
  EXPECT_EQ(window.text(FIELD), "Kitchen");
  EXPECT_EQ(window.text(CHOICE), "scanner");
  window.choose(kTabs, "Lists").choose(TABLE, "10.0.0.17");
  EXPECT_EQ(window.chosen(TABLE), "10.0.0.17 | ready");
  window.choose(kTabs, "Windows").click(ASK_QUESTION);
  EXPECT_EQ(desk.window("Question").message(), "Do you want to print a test page?");
  desk.window("Question").click("No");
  window.close();
  EXPECT_EQ(gallery.wait(), 0u);
}

TEST(Gallery, IsUsedByKeyboardAlone) {
  Desk desk;
  Program gallery = start();
  auto window = desk.window("Gallery");
  window.key("Alt+U");
  EXPECT_TRUE(window.isChecked("Unchecked"));
  window.key("Ctrl+Tab").key("Alt+T").type("Kitchen").key("Alt+C").key("Down");
  EXPECT_EQ(window.text(FIELD), "Kitchen");
  EXPECT_EQ(window.text(CHOICE), "Usb 2");
  window.key("Escape");
  EXPECT_EQ(gallery.wait(), 0u);
}

// The colours of a dialog, from its corner over caption, button and field.
TEST(Gallery, LooksAsItShould) {
  Desk desk;
  Program gallery = start("gallery " + std::to_string(ADD_PORT));
  auto window = desk.window("AddPort");
  EXPECT_EQ(window.area(), (Area{0, 0, 474, 469}));
  constexpr struct {
    int x, y;
    const char* colour;
  } kPixels[] = {{0, 0, "D4D0C8"},     {1, 1, "FFFFFF"},     {472, 467, "808080"}, {473, 468, "404040"},
                 {3, 3, "0A246A"},     {237, 3, "5877AD"},   {470, 3, "A6CAF0"},   {3, 21, "D4D0C8"},
                 {266, 428, "FFFFFF"}, {339, 449, "808080"}, {340, 450, "404040"}, {96, 50, "808080"},
                 {97, 51, "404040"},   {98, 52, "FFFFFF"},   {379, 72, "FFFFFF"}};
  for (auto& pixel : kPixels)
    EXPECT_EQ(window.colour(pixel.x, pixel.y), pixel.colour) << pixel.x << ", " << pixel.y;
}

TEST(GalleryOnADisplay, IsClickedAndTypedInto) {
  TestDisplay display;
  display.setKeyboard("de");
  Program gallery = start();
  Desk desk;
  auto window = desk.window("Gallery");
  desk.until([&] { return display.colourAt(window.left() + 1, window.top() + 1) == "FFFFFF"; });
  display.key("ctrl+Tab");
  desk.until([&] { return window.has(FIELD); });
  const Area field = window.area(FIELD);
  display.clickAt(window.left() + field.x + 10, window.top() + field.y + 10);
  display.key("End");
  display.type(" B-2");
  display.key("udiaeresis");
  desk.until([&] { return window.text(FIELD) == "Office B-2\xFC"; });
  const int left = window.left(), top = window.top();
  display.drag(left + 100, top + 10, 30, -20);
  desk.until([&] { return window.left() == left + 30 && window.top() == top - 20; });
  desk.until([&] { return display.colourAt(left + 31, top - 19) == "FFFFFF"; });
}

}  // namespace
