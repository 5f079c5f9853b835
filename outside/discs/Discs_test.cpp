#include <gmock/gmock.h>

#include <fstream>

#include "platform/computer/Computer.h"
#include "tests/kit/Disc.h"

namespace kiv {
namespace {

using testing::UnorderedElementsAre;

class Discs : public testing::Test {
protected:
  Discs() {
    computer_.set("disc", "d");
    insertDisc(1, 'd', {}, computer_);
  }
  std::vector<std::string> list(const std::string& folder) const {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(computer_.file(folder)))
      names.push_back(entry.path().filename());
    return names;
  }

  platform::Computer computer_;
};

TEST_F(Discs, HaveTheProgramsThatTheProductNames) {
  EXPECT_THAT(list("D:\\"),
              UnorderedElementsAre("vrkacd1.id", "pubs", "app0", "app1", "app2", "app3",
                                   "bundled_app0_dirname", "bundled_app1_dirname", "OCR",
                                   "bundled_app3_dirname", "bundled_app4_dirname", "bundled_app5_dirname"));
  EXPECT_THAT(list("D:\\pubs"), UnorderedElementsAre("vrkatele.ini", "zuno_xml_file_name", "english"));
  EXPECT_THAT(list("D:\\app2"), UnorderedElementsAre("setup.exe", "english", "french", "german",
                                                     "bundled_app2_directory_for_chinese",
                                                     "bundled_app2_directory_for_korean"));
  insertDisc(2, 'd', {"czech"}, computer_);
  EXPECT_THAT(list("D:\\"), UnorderedElementsAre("vrkacd2.id", "app4", "app5"));
  EXPECT_THAT(list("D:\\app4"), UnorderedElementsAre("setup.exe", "czech"));
}

TEST_F(Discs, TellHowTheirProgramsAreCalled) {
  auto run = [&](const std::string& line) { return computer_.start(line).wait(); };
  EXPECT_EQ(run("D:\\app2\\setup.exe \"D:\\app2\\\\\" \"/qn TRANSFORMS=1033.mst\""), 0u);
  EXPECT_EQ(run("D:\\app1\\french\\setup.exe /T:C:\\Unpacked"), 0u);
  EXPECT_EQ(run("C:\\Unpacked\\setup.bat"), 0u);

  std::ofstream(computer_.file("C:\\hold.txt")) << "";
  platform::Program held = computer_.start("D:\\app0\\setup.exe /L:1033");
  auto hasBegun = [&] { return computer_.read("C:\\installed.txt").ends_with("1033\r\n"); };
  for (int look = 0; look < 60'000 && !hasBegun(); ++look) Sleep(1);
  EXPECT_TRUE(held.isRunning());
  std::filesystem::remove(computer_.file("C:\\hold.txt"));
  EXPECT_EQ(held.wait(), 0u);
  EXPECT_EQ(computer_.read("C:\\installed.txt"),
            "D:\\app2\\setup.exe|D:\\app2\\|/qn TRANSFORMS=1033.mst\r\n"
            "D:\\app1\\french\\setup.exe|/T:C:\\Unpacked\r\n"
            "C:\\Unpacked\\setup.bat\r\n"
            "D:\\app0\\setup.exe|/L:1033\r\n");
}

}  // namespace
}  // namespace kiv
