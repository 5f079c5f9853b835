#include <fileapi.h>
#include <gtest/gtest.h>
#include <windows.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <vector>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

using platform::Computer;

namespace {

constexpr int kLines = 400;

HANDLE open(const char* path, DWORD disposition, DWORD access = GENERIC_READ | GENERIC_WRITE,
            LPSECURITY_ATTRIBUTES security = nullptr) {
  return CreateFileA(path, access, FILE_SHARE_READ | FILE_SHARE_WRITE, security, disposition, 0, nullptr);
}

TEST(Path, NamesOneFileInAnyCaseAndNeverLeavesItsDrive) {
  struct {
    const char *made, *found, *place;
  } const kPaths[] = {
      {"C:\\vr__.log", "c:\\VR__.LOG", "c/vr__.log"},
      {"c:/windows/SYSTEM32/VR__dude.dll", "C:\\Windows\\System32\\vr__DUDE.dll",
       "c/WINDOWS/system32/VR__dude.dll"},
      {"C:\\B\xDCRO 1.txt", "C:\\b\xFCro 1.TXT", "c/B\u00DCRO 1.txt"},
      {"C:\\a.b..c. .", "C:\\A.B..C", "c/a.b..c"},
      {"C:\\..\\..\\up.txt", "C:\\WINDOWS\\.\\..\\..\\../..\\.. \\UP.txt", "c/up.txt"},
      {"plain.txt", "\\Plain.txt", "c/plain.txt"},
  };
  for (auto& path : kPaths) {
    HANDLE made = open(path.made, CREATE_NEW);
    ASSERT_NE(made, INVALID_HANDLE_VALUE) << path.place << " " << GetLastError();
    auto place = Computer::own().root() / "drives" / path.place;
    EXPECT_TRUE(exists(place)) << place;
    EXPECT_TRUE(CloseHandle(made));
    EXPECT_TRUE(DeleteFileA(path.found)) << path.place << " " << GetLastError();
    EXPECT_FALSE(exists(place)) << place;
  }
}

TEST(File, IsCopiedWholeAndNeverOntoItself) {
  const std::string content(200'000, 'x');
  std::ofstream(Computer::own().file("C:\\source")) << content;
  EXPECT_TRUE(CopyFileA("C:\\source", "C:\\copy", TRUE));
  EXPECT_EQ(Computer::own().read("C:\\copy"), content);
  std::ofstream(Computer::own().file("C:\\source")) << "new";
  EXPECT_FALSE(CopyFileA("C:\\source", "C:\\copy", TRUE));
  EXPECT_EQ(GetLastError(), ERROR_FILE_EXISTS);
  EXPECT_TRUE(CopyFileA("C:\\source", "C:\\copy", FALSE));
  EXPECT_EQ(Computer::own().read("C:\\copy"), "new");
  EXPECT_FALSE(CopyFileA("C:\\source", "c:\\SOURCE", FALSE));
  EXPECT_EQ(Computer::own().read("C:\\source"), "new");
  EXPECT_FALSE(CopyFileA("C:\\gone", "C:\\copy", FALSE));
  EXPECT_EQ(Computer::own().read("C:\\copy"), "new");
}

TEST(File, RefusalsHaveTheirCode) {
  CloseHandle(open("C:\\there", CREATE_NEW));
  struct {
    const char* path;
    DWORD disposition, code;
  } const kCases[] = {
      {nullptr, OPEN_ALWAYS, ERROR_PATH_NOT_FOUND},
      {"", OPEN_ALWAYS, ERROR_PATH_NOT_FOUND},
      {"C:\\gone", OPEN_EXISTING, ERROR_FILE_NOT_FOUND},
      {"C:\\gone", TRUNCATE_EXISTING, ERROR_FILE_NOT_FOUND},
      {"C:\\gone\\file", OPEN_ALWAYS, ERROR_PATH_NOT_FOUND},
      {"C:\\there\\file", OPEN_ALWAYS, ERROR_PATH_NOT_FOUND},
      {"Q:\\file", CREATE_NEW, ERROR_PATH_NOT_FOUND},
      {"C:\\there", CREATE_NEW, ERROR_FILE_EXISTS},
      {"C:\\there", 0, ERROR_INVALID_PARAMETER},
      {"C:\\WINDOWS", OPEN_EXISTING, ERROR_ACCESS_DENIED},
      {"C:\\a|b", OPEN_ALWAYS, ERROR_INVALID_NAME},
      {"\\\\?\\usb#gone", OPEN_EXISTING, ERROR_FILE_NOT_FOUND},
  };
  for (auto& c : kCases)
    for (DWORD access : {GENERIC_READ, GENERIC_WRITE}) {
      SetLastError(0);
      EXPECT_EQ(open(c.path, c.disposition, access), INVALID_HANDLE_VALUE) << c.path;
      EXPECT_EQ(GetLastError(), c.code) << (c.path ? c.path : "null");
    }
}

TEST(File, ReadsBackWhatWasWrittenAndRefusesTheOtherDirection) {
  HANDLE file = open("C:\\data", CREATE_NEW, GENERIC_WRITE);
  DWORD done = 0;
  EXPECT_TRUE(WriteFile(file, "0123456789", 10, &done, nullptr));
  EXPECT_EQ(done, 10u);
  char text[8] = "";
  EXPECT_FALSE(ReadFile(file, text, 1, &done, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  CloseHandle(file);

  file = open("C:\\data", OPEN_EXISTING, GENERIC_READ);
  EXPECT_EQ(SetFilePointer(file, -4, nullptr, FILE_END), 6u);
  EXPECT_TRUE(ReadFile(file, text, sizeof(text), &done, nullptr));
  EXPECT_EQ(std::string(text, done), "6789");
  EXPECT_TRUE(ReadFile(file, text, sizeof(text), &done, nullptr));
  EXPECT_EQ(done, 0u) << "the end of the file is no failure";
  EXPECT_FALSE(ReadFile(file, nullptr, 1, &done, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_USER_BUFFER);
  EXPECT_FALSE(WriteFile(file, "x", 1, &done, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  CloseHandle(file);
  EXPECT_FALSE(ReadFile(file, text, 1, &done, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);

  CloseHandle(open("C:\\DATA", CREATE_ALWAYS));
  EXPECT_EQ(std::filesystem::file_size(Computer::own().file("C:\\data")), 0u);
}

TEST(File, PointerGoesBeyondFourGigabytesOnlyWithItsHighHalf) {
  HANDLE file = open("C:\\large", CREATE_NEW);
  LONG high = 1;
  SetLastError(1);
  EXPECT_EQ(SetFilePointer(file, -1, &high, FILE_BEGIN), 0xFFFFFFFF) << "the last byte below 8 GB";
  EXPECT_EQ(high, 1);
  EXPECT_EQ(GetLastError(), NO_ERROR);
  EXPECT_EQ(SetFilePointer(file, 0, nullptr, FILE_CURRENT), INVALID_SET_FILE_POINTER);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(SetFilePointer(file, -1, nullptr, FILE_BEGIN), INVALID_SET_FILE_POINTER);
  EXPECT_EQ(GetLastError(), ERROR_NEGATIVE_SEEK);
  CloseHandle(file);
}

// As the log does it, only without a lock around the lines.
TEST_PROGRAM(writer) {
  for (int i = 0; i < kLines; ++i) {
    HANDLE log = open("C:\\vr__.log", OPEN_ALWAYS);
    DWORD done = 0;
    SetFilePointer(log, 0, nullptr, FILE_END);
    std::string line = words[1] + "\r\n";
    if (!WriteFile(log, line.data(), static_cast<DWORD>(line.size()), &done, nullptr)) return GetLastError();
    CloseHandle(log);
  }
  return 0;
}

TEST(File, LinesThatManyProcessesAppendStayWhole) {
  constexpr int kWriters = 8;
  std::vector<platform::Program> writers;
  for (int i = 0; i < kWriters; ++i)
    writers.push_back(Computer::own().start("writer " + std::string(50 + i, static_cast<char>('a' + i))));
  for (auto& writer : writers) EXPECT_EQ(writer.wait(), 0u);

  std::map<std::string, int> lines;
  std::ifstream log(Computer::own().file("C:\\vr__.log"));
  for (std::string line; std::getline(log, line);) ++lines[line];
  EXPECT_EQ(lines.size(), size_t{kWriters});
  for (auto& [line, count] : lines) EXPECT_EQ(count, kLines) << line;
}

TEST(File, FoldersAreMadeAndNamesChange) {
  constexpr DWORD kNone = INVALID_FILE_ATTRIBUTES;
  EXPECT_FALSE(CreateDirectoryA("C:\\up\\low", nullptr));
  EXPECT_EQ(GetLastError(), ERROR_PATH_NOT_FOUND);
  EXPECT_TRUE(CreateDirectoryA("C:\\up", nullptr));
  EXPECT_FALSE(CreateDirectoryA("c:\\UP", nullptr));
  EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
  CloseHandle(open("C:\\up\\one", CREATE_NEW));
  CloseHandle(open("C:\\up\\two", CREATE_NEW));
  EXPECT_FALSE(MoveFileA("C:\\up\\one", "C:\\up\\TWO"));
  EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
  EXPECT_TRUE(MoveFileA("C:\\up\\one", "C:\\three"));
  EXPECT_FALSE(MoveFileA("C:\\up\\one", "C:\\four"));
  EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(GetFileAttributesA("C:\\UP"), FILE_ATTRIBUTE_DIRECTORY);
  EXPECT_EQ(GetFileAttributesA("C:\\three"), FILE_ATTRIBUTE_NORMAL);
  EXPECT_EQ(GetFileAttributesA("C:\\up\\one"), kNone);

  char path[MAX_PATH];
  EXPECT_EQ(GetShortPathNameA("C:\\three", path, sizeof path), 8u);
  EXPECT_STREQ(path, "C:\\three");
  EXPECT_EQ(GetShortPathNameA("C:\\one", path, sizeof path), 0u);
  EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
}

TEST(File, FoldersOfTheSystem) {
  char path[MAX_PATH + 1];
  EXPECT_EQ(GetWindowsDirectoryA(path, sizeof(path)), 10u);
  EXPECT_STREQ(path, "C:\\WINDOWS");
  EXPECT_EQ(GetSystemDirectoryA(path, sizeof(path)), 19u);
  EXPECT_STREQ(path, "C:\\WINDOWS\\system32");
  EXPECT_EQ(GetSystemDirectoryA(path, 19), 20u) << "a short buffer: the size needed";
}

}  // namespace
