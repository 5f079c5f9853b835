#include <gtest/gtest.h>
#include <windows.h>

#include <fstream>
#include <iterator>
#include <thread>
#include <vector>

#include "platform/computer/Computer.h"

namespace {

std::string get(const char* key, DWORD size = 1000) {
  std::string text(size, '#');
  text.resize(GetProfileStringA("Windows", key, "none", text.data(), size));
  return text;
}

std::string file(const char* path = "C:\\WINDOWS\\win.ini") {
  return platform::Computer::own().read(path);
}

TEST(Profile, KeepsWhatItDoesNotChange) {
  const std::string before =
      "; by hand\r\n[windows]\r\nLoad = \"C:\\a b.exe\"\r\n run =\r\n\r\n[Desktop]\r\nrun=x\r\n";
  std::ofstream(platform::Computer::own().file("C:\\WINDOWS\\win.ini"), std::ios::binary) << before;
  EXPECT_EQ(get("load"), "C:\\a b.exe");
  EXPECT_EQ(get("RUN"), "");
  EXPECT_EQ(get("wallpaper"), "none");

  std::string programs(400, 'p');
  EXPECT_TRUE(WriteProfileStringA("windows", "run", programs.c_str()));
  EXPECT_EQ(get("run"), programs);
  EXPECT_EQ(get("run", 10), programs.substr(0, 9));
  EXPECT_TRUE(WriteProfileStringA("windows", "spooler", "yes"));
  EXPECT_TRUE(WriteProfileStringA("new", "entry", "1"));
  EXPECT_EQ(file(), "; by hand\r\n[windows]\r\nLoad = \"C:\\a b.exe\"\r\nrun=" + programs +
                        "\r\nspooler=yes\r\n\r\n[Desktop]\r\nrun=x\r\n[new]\r\nentry=1\r\n");
  EXPECT_TRUE(WriteProfileStringA("windows", "run", nullptr));
  EXPECT_EQ(get("run"), "none");
}

TEST(Profile, WritesAnyFileAndNoOther) {
  namespace fs = std::filesystem;
  platform::Computer& computer = platform::Computer::own();
  std::ofstream(computer.file("C:\\Hand.ini"), std::ios::binary) << "[Ports]\r\nport0=old\r\n; no end";
  fs::permissions(computer.file("C:\\Hand.ini"), fs::perms(0600));
  std::ofstream(computer.file("C:\\Hand.ini.new")) << "somebody's";
  EXPECT_TRUE(WritePrivateProfileStringA("PORTS", "Port0", "a", "c:\\hand.ini"));
  EXPECT_TRUE(WritePrivateProfileStringA("PORTS", "Port1", "b", "c:\\hand.ini"));
  char port[10];
  EXPECT_EQ(GetPrivateProfileStringA("ports", "PORT0", "none", port, sizeof port, "C:\\hand.ini"), 1u);
  EXPECT_STREQ(port, "a");
  EXPECT_EQ(GetPrivateProfileStringA("ports", "PORT0", "none", port, sizeof port, "C:\\other.ini"), 4u);
  EXPECT_EQ(file("C:\\Hand.ini"), "[Ports]\r\nPort0=a\r\n; no end\r\nPort1=b\r\n");
  EXPECT_EQ(fs::status(computer.file("C:\\Hand.ini")).permissions(), fs::perms(0600));
  EXPECT_EQ(file("C:\\Hand.ini.new"), "somebody's");

  EXPECT_TRUE(WritePrivateProfileStringA("PORTS", "1", "c", "bare.ini"));
  EXPECT_EQ(file("C:\\WINDOWS\\bare.ini"), "[PORTS]\r\n1=c\r\n");

  for (auto [name, code] : {std::pair("C:\\nowhere\\hand.ini", ERROR_PATH_NOT_FOUND),
                            {"C:\\WINDOWS", ERROR_ACCESS_DENIED},
                            {"", ERROR_ACCESS_DENIED},
                            {"a?.ini", ERROR_INVALID_NAME}}) {
    EXPECT_FALSE(WritePrivateProfileStringA("PORTS", "1", "c", name)) << name;
    EXPECT_EQ(GetLastError(), code) << name;
  }
}

TEST(Profile, LosesNoneOfManyWriters) {
  std::vector<std::thread> writers;
  for (char name = 'a'; name < 'i'; ++name)
    writers.emplace_back([key = std::string(1, name)] {
      for (int i = 1; i <= 25; ++i)
        EXPECT_TRUE(WriteProfileStringA("windows", (key + std::to_string(i)).c_str(), key.c_str()));
    });
  for (auto& writer : writers) writer.join();
  for (char name = 'a'; name < 'i'; ++name)
    for (int i = 1; i <= 25; ++i) EXPECT_EQ(get((name + std::to_string(i)).c_str()), std::string(1, name));
}

}  // namespace
