/*
 * Asks for a disc while the test plays the person who puts it in, by making a drive's folder and a
 * file under the root of the test computer. The first test goes through one prompt from refusal to
 * success, then turning back, then the case where no prompt is needed. The second runs a program
 * of its own on a computer with two disc drives and reads the place from its output.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/computer/Desk.h"
#include "platform/computer/TestProgram.h"
#include "platform/include/setupapi.h"
#include "platform/include/winuser.h"

using namespace platform;

namespace {

TEST(DiscDialog, AsksUntilTheDiscIsThere) {
  constexpr int kPlace = 100;
  const std::filesystem::path drive = Computer::own().root() / "drives/e";
  char found[MAX_PATH] = "";
  DWORD needed = 0;
  // Writes to found and needed from the desk's thread, so they are read only after get() has
  // returned.
  auto ask = [&](DWORD size = sizeof found) {
    return SetupPromptForDiskA(nullptr, nullptr, "Programs 2", "C:\\", "disc2.id", nullptr, IDF_CHECKFIRST,
                               found, size, &needed);
  };
  Desk desk;
  auto answer = desk.run(ask);
  auto dialog = desk.window("Insert Disc");
  EXPECT_EQ(dialog.flaws(), "");
  EXPECT_EQ(dialog.text(kPlace), "C:\\");
  dialog.click(IDOK);
  // The warning has the same title as the dialog, so the same name now finds the box in front.
  EXPECT_EQ(desk.window("Insert Disc").message(), "The disc \"Programs 2\" is not there.");
  desk.window("Insert Disc").key("Enter");
  create_directory(drive);
  std::ofstream(drive / "disc2.id") << "2";
  // A drive typed in small letters and without a backslash has to come back as a full place,
  // "E:\".
  dialog.type(kPlace, "e:").key("Enter");
  EXPECT_EQ(answer.get(), DPROMPT_SUCCESS);
  EXPECT_STREQ(found, "E:\\");
  EXPECT_EQ(needed, sizeof "E:\\");

  auto refused = desk.run(ask);
  desk.window("Insert Disc").key("Escape");
  EXPECT_EQ(refused.get(), DPROMPT_CANCEL);

  // With the file on C:, IDF_CHECKFIRST finds it at the proposed place, and the calls below can
  // run without the desk.
  std::ofstream(Computer::own().file("C:\\disc2.id")) << "2";
  EXPECT_EQ(ask(), DPROMPT_SUCCESS) << "nobody needs to be asked";
  EXPECT_STREQ(found, "C:\\");
  // "C:\" and its closing zero need 4.
  EXPECT_EQ(ask(3), DPROMPT_BUFFERTOOSMALL);
}

/// A computer whose drives D: and E: take discs.
TEST_PROGRAM(asks_for_a_disc) {
  char found[MAX_PATH] = "";
  // No IDF_CHECKFIRST, so the dialog comes up in any case.
  SetupPromptForDiskA(nullptr, nullptr, "Programs 2", "D:\\", "disc2.id", nullptr, 0, found, sizeof found,
                      nullptr);
  puts(found);
  return 0;
}

// With the mouse alone nobody types another drive.
TEST(DiscDialog, FindsTheDiscInAnyDrive) {
  Program program = Computer::own().start("asks_for_a_disc", "disc=d;disc=e");
  Desk desk;
  auto dialog = desk.window("Insert Disc");
  // The disc goes into E: while the field still says D:, so a single click on OK must search the
  // other drives.
  create_directory(Computer::own().root() / "drives/e");
  std::ofstream(Computer::own().root() / "drives/e/disc2.id") << "2";
  dialog.click(IDOK);
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_EQ(program.output(), "E:\\\n");
}

}  // namespace
