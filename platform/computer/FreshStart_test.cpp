#include "platform/computer/FreshStart.h"

#include <gmock/gmock.h>

#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"

namespace platform {
namespace {

constexpr char kInternational[] = "Control Panel\\International";

}  // namespace

TEST_PROGRAM(neverEnds) {
  puts("runs");
  Sleep(INFINITE);
  return 0;
}

TEST(FreshStart, UndoesWhatWasLeft) {
  Computer& computer = Computer::own();
  const auto settings = computer.root() / "computer.conf";
  auto isThere = [&](const char* file) { return std::filesystem::exists(computer.file(file)); };
  auto write = [&](const char* file, const char* text) { std::ofstream(computer.file(file)) << text; };
  write("C:\\kept.txt", "as it was");
  write("C:\\deleted.txt", "");
  TestKey("Software\\Kept\\Below").set("value", "as it was");
  const FreshStart first;

  const auto before = std::filesystem::file_size(settings);
  computer.set("disc", "d");
  std::filesystem::create_directories(computer.root() / "drives/d/folder");
  write("C:\\kept.txt", "changed, and longer than it was");
  write("C:\\new.txt", "");
  std::filesystem::remove(computer.file("C:\\deleted.txt"));
  TestKey("Software\\New\\Below").set("value", "");
  TestKey("Software\\Kept\\Below").set("value", "changed");
  TestKey("Software\\Kept").set("new", "");
  TestKey(kInternational, HKEY_CURRENT_USER).set("Locale", "00000407");
  Program program = computer.start("neverEnds");
  program.waitForOutput("runs");

  const FreshStart second;
  EXPECT_EQ(std::filesystem::file_size(settings), before);
  EXPECT_FALSE(std::filesystem::exists(computer.root() / "drives/d"));
  EXPECT_EQ(computer.read("C:\\kept.txt"), "as it was");
  EXPECT_FALSE(isThere("C:\\new.txt"));
  EXPECT_TRUE(isThere("C:\\deleted.txt"));
  EXPECT_EQ(openKey("Software\\New"), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(TestKey("Software\\Kept\\Below").get("value"), "as it was");
  EXPECT_THAT(TestKey("Software\\Kept").values(), testing::IsEmpty());
  EXPECT_EQ(TestKey(kInternational, HKEY_CURRENT_USER).get("Locale").c_str(), std::string("00000409"));
  EXPECT_TRUE(computer.getProcesses().empty());
}

}  // namespace platform
