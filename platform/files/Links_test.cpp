// Links that users without rights have laid, met by an administrator's program and by their own.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"

using platform::Computer;

namespace {

HANDLE open(const char* path, DWORD disposition, DWORD access = GENERIC_READ | GENERIC_WRITE) {
  return CreateFileA(path, access, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr, disposition, 0, nullptr);
}

/// C:\secret belongs to the administrator, C:\lair to a user without rights.
class Link : public testing::Test {
protected:
  Link() {
    std::filesystem::create_directory(at("secret"));
    std::ofstream(at("secret/file")) << "kept";
    std::filesystem::create_directory(at("lair"));
  }
  ~Link() override {
    for (const char* name : {"secret", "lair", "way", "far"}) std::filesystem::remove_all(at(name));
  }
  static std::string at(const std::string& name) { return Computer::own().file("C:\\") / name; }
  static void lay(const std::string& name, const std::string& target, uid_t owner) {
    std::filesystem::create_symlink(target, at(name));
    ASSERT_EQ(lchown(at(name).c_str(), owner, owner), 0);
  }
  static std::string secret() { return Computer::own().read("C:\\secret\\file"); }
};

TEST_F(Link, IsFollowedOnlyWhenItBelongsToAnAdministrator) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can make links of other users";
  const struct {
    const char *title, *path;
    std::vector<std::tuple<const char*, std::string, uid_t>> links;
    bool isFollowed;
  } kCases[] = {
      {"his own", "C:\\way", {{"way", at("secret/file"), 0}}, true},
      {"his own in the middle", "C:\\way\\FILE", {{"way", "secret", 0}}, true},
      {"one up again", "C:\\way", {{"way", "lair/../secret/file", 0}}, true},
      {"a stranger's", "C:\\way", {{"way", at("secret/file"), kOrdinaryUser}}, false},
      {"a stranger's in the middle", "C:\\way\\file", {{"way", "secret", kOrdinaryUser}}, false},
      {"his own to a stranger's",
       "C:\\way",
       {{"way", "far", 0}, {"far", "secret/file", kOrdinaryUser}},
       false},
      {"his own through a stranger's",
       "C:\\way",
       {{"way", at("lair/up/secret/file"), 0}, {"lair/up", "..", kOrdinaryUser}},
       false},
  };
  for (auto& c : kCases) {
    for (auto& [name, target, owner] : c.links) lay(name, target, owner);
    for (DWORD disposition : {OPEN_EXISTING, OPEN_ALWAYS, CREATE_ALWAYS, TRUNCATE_EXISTING}) {
      HANDLE file = open(c.path, disposition);
      EXPECT_EQ(file != INVALID_HANDLE_VALUE, c.isFollowed) << c.title;
      if (c.isFollowed) {
        DWORD done;
        WriteFile(file, "kept", 4, &done, nullptr);
        CloseHandle(file);
      } else {
        EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED) << c.title;
      }
      EXPECT_EQ(secret(), "kept") << c.title;
    }
    for (auto& link : c.links) std::filesystem::remove(at(std::get<0>(link)));
  }
}

TEST_F(Link, OfAStrangerLeadsNoCallAnywhere) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can make links of other users";
  lay("way", "secret", kOrdinaryUser);
  std::ofstream(at("lair/mine")) << "x";
  const struct {
    const char* title;
    BOOL (*call)();
  } kCalls[] = {
      {"make", [] { return BOOL{open("C:\\way\\new", CREATE_NEW) != INVALID_HANDLE_VALUE}; }},
      {"delete", [] { return DeleteFileA("C:\\way\\file"); }},
      {"move there", [] { return MoveFileA("C:\\lair\\mine", "C:\\way\\new"); }},
      {"move away", [] { return MoveFileA("C:\\way\\file", "C:\\lair\\new"); }},
      {"make a folder", [] { return CreateDirectoryA("C:\\way\\new", nullptr); }},
      {"look", [] { return BOOL{GetFileAttributesA("C:\\way\\file") != INVALID_FILE_ATTRIBUTES}; }},
      {"list",
       [] {
         WIN32_FIND_DATAA found;
         return BOOL{FindFirstFileA("C:\\way\\*", &found) != INVALID_HANDLE_VALUE};
       }},
      {"note", [] { return WritePrivateProfileStringA("a", "b", "c", "C:\\way\\file"); }},
  };
  for (auto& [title, call] : kCalls) {
    SetLastError(0);
    EXPECT_FALSE(call()) << title;
    EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED) << title;
  }
  EXPECT_EQ(secret(), "kept");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(at("secret")), {}), 1);
  // The link itself can be taken away like any file.
  EXPECT_TRUE(DeleteFileA("C:\\way"));
  EXPECT_EQ(secret(), "kept");
}

TEST_PROGRAM(owner) {
  becomeOrdinaryUser();
  std::filesystem::create_symlink("lair", Computer::own().file("C:\\") / "way");
  HANDLE file = open("C:\\way\\mine", OPEN_EXISTING, GENERIC_READ);
  return file == INVALID_HANDLE_VALUE ? GetLastError() : 0;
}

TEST_F(Link, ServesItsOwner) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  std::ofstream(at("lair/mine")) << "x";
  EXPECT_EQ(Computer::own().start("owner").wait(), 0u);
}

TEST_F(Link, APipeInAFilesPlaceStopsNobody) {
  ASSERT_EQ(mkfifo(at("way").c_str(), 0666), 0);
  for (DWORD access : {GENERIC_READ, GENERIC_WRITE}) {
    EXPECT_EQ(open("C:\\way", OPEN_ALWAYS, access), INVALID_HANDLE_VALUE);
    EXPECT_NE(GetLastError(), 0u);
  }
}

}  // namespace
