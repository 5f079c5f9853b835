#include <gmock/gmock.h>
#include <lmaccess.h>
#include <processthreadsapi.h>
#include <sys/stat.h>
#include <unistd.h>
#include <userenv.h>
#include <windows.h>
#include <wtsapi32.h>

#include <cstdlib>
#include <cstring>
#include <string>

#include "platform/computer/Computer.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"

/// Whether it has the variables of a user.
TEST_PROGRAM(shows_root) {
  const char* root = std::getenv("SystemRoot");
  return root && std::string(root) == "C:\\WINDOWS" ? 7 : 1;
}

namespace {

constexpr BYTE kEveryone[] = {1, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0};
constexpr BYTE kAdministrators[] = {1, 2, 0, 0, 0, 0, 0, 5, 32, 0, 0, 0, 0x20, 2, 0, 0};

PSID sid(const BYTE* bytes) {
  return const_cast<BYTE*>(bytes);
}

TEST(AccessList, HasTheBytesThatAreStoredAndSent) {
  PSID everyone = nullptr;
  ASSERT_TRUE(AllocateAndInitializeSid(&SECURITY_WORLD_SID_AUTHORITY, 1, SECURITY_WORLD_RID, 0, 0, 0, 0, 0, 0,
                                       0, &everyone));
  EXPECT_TRUE(IsValidSid(everyone));
  EXPECT_EQ(GetLengthSid(everyone), sizeof(kEveryone));

  const BYTE expected[] = {2, 0,    28, 0, 1, 0, 0, 0, 0, 2, 20, 0, 0, 0,
                           0, 0x10, 1,  1, 0, 0, 0, 0, 0, 1, 0,  0, 0, 0};
  alignas(DWORD) BYTE bytes[sizeof(expected)];
  auto* list = reinterpret_cast<PACL>(bytes);
  void* entry = nullptr;
  ASSERT_TRUE(InitializeAcl(list, sizeof(bytes), ACL_REVISION));
  ASSERT_TRUE(AddAccessAllowedAce(list, ACL_REVISION, GENERIC_ALL, everyone));
  ASSERT_TRUE(GetAce(list, 0, &entry));
  static_cast<ACE_HEADER*>(entry)->AceFlags = CONTAINER_INHERIT_ACE;
  EXPECT_EQ(std::memcmp(bytes, expected, sizeof(bytes)), 0);

  EXPECT_FALSE(AddAccessAllowedAce(list, ACL_REVISION, GENERIC_ALL, everyone));
  EXPECT_EQ(GetLastError(), ERROR_ALLOTTED_SPACE_EXCEEDED);
  EXPECT_FALSE(GetAce(list, 1, &entry));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(FreeSid(everyone), nullptr);
}

TEST(AccessList, DamagedListIsRefused) {
  alignas(DWORD) BYTE bytes[64];
  auto* list = reinterpret_cast<PACL>(bytes);
  struct {
    const char* field;
    int offset;
    BYTE value;
  } const kDamages[] = {{"AclSize", 2, 3}, {"AceCount", 4, 200}, {"AceSize", 10, 3}, {"AceSize", 10, 21}};
  for (auto& damage : kDamages) {
    ASSERT_TRUE(InitializeAcl(list, sizeof(bytes), ACL_REVISION));
    ASSERT_TRUE(AddAccessAllowedAce(list, ACL_REVISION, GENERIC_ALL, sid(kAdministrators)));
    bytes[damage.offset] = damage.value;
    EXPECT_FALSE(AddAccessAllowedAce(list, ACL_REVISION, GENERIC_ALL, sid(kEveryone))) << damage.field;
    EXPECT_EQ(GetLastError(), ERROR_INVALID_ACL) << damage.field;
  }
}

/// The list that grants these rights, in this order.
struct Rights {
  alignas(DWORD) BYTE bytes[256];
  PACL list = reinterpret_cast<PACL>(bytes);

  Rights() { EXPECT_TRUE(InitializeAcl(list, sizeof bytes, ACL_REVISION)); }
  std::string text() const {
    std::string text;
    for (DWORD i = 0; i < list->AceCount; ++i) {
      void* place;
      EXPECT_TRUE(GetAce(list, i, &place));
      auto* entry = static_cast<ACCESS_ALLOWED_ACE*>(place);
      bool isEveryone = EqualSid(&entry->SidStart, sid(kEveryone));
      text += (entry->Header.AceType == ACCESS_DENIED_ACE_TYPE ? "-" : "+") +
              std::string(isEveryone ? "everyone " : "administrators ") + std::to_string(entry->Mask) + ";";
    }
    return text;
  }
};

TEST(AccessList, EntriesComeAndGoAnywhere) {
  Rights rights, other;
  ASSERT_TRUE(AddAccessAllowedAce(rights.list, ACL_REVISION, 1, sid(kEveryone)));
  ASSERT_TRUE(AddAccessDeniedAce(rights.list, ACL_REVISION, 2, sid(kAdministrators)));
  ACL_SIZE_INFORMATION size;
  ASSERT_TRUE(GetAclInformation(rights.list, &size, sizeof size, AclSizeInformation));
  EXPECT_EQ(size.AceCount, 2u);
  EXPECT_EQ(size.AclBytesInUse, 8u + 20 + 24);
  EXPECT_EQ(size.AclBytesFree, 256u - 52);

  ASSERT_TRUE(AddAccessAllowedAce(other.list, ACL_REVISION, 3, sid(kEveryone)));
  ASSERT_TRUE(AddAce(other.list, ACL_REVISION, 0, rights.list + 1, size.AclBytesInUse - sizeof(ACL)));
  EXPECT_EQ(other.text(), "+everyone 1;-administrators 2;+everyone 3;");
  EXPECT_TRUE(DeleteAce(other.list, 1));
  EXPECT_EQ(other.text(), "+everyone 1;+everyone 3;");
  EXPECT_FALSE(DeleteAce(other.list, 2));
  EXPECT_FALSE(AddAce(other.list, ACL_REVISION, 0, rights.list + 1, 19)) << "no whole entry";
  EXPECT_FALSE(AddAce(other.list, ACL_REVISION, 0, other.bytes, 0));
}

TEST(Security, DescriptorBecomesOnePieceAndComesApartAgain) {
  // clang-format off
  const BYTE kPiece[] = {
      1, 0, 4, 0x80,  48, 0, 0, 0,  64, 0, 0, 0,  0, 0, 0, 0,  20, 0, 0, 0,  // self-relative, with an access list
      2, 0, 28, 0, 1, 0, 0, 0,  0, 0, 20, 0, 0x1F, 0, 0, 0,  1, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0,
      1, 2, 0, 0, 0, 0, 0, 5, 32, 0, 0, 0, 0x20, 2, 0, 0,  1, 2, 0, 0, 0, 0, 0, 5, 32, 0, 0, 0, 0x20, 2, 0, 0};
  // clang-format on
  alignas(DWORD) BYTE bytes[28];
  auto* list = reinterpret_cast<PACL>(bytes);
  SECURITY_DESCRIPTOR descriptor;
  ASSERT_TRUE(InitializeAcl(list, sizeof bytes, ACL_REVISION));
  ASSERT_TRUE(AddAccessAllowedAce(list, ACL_REVISION, 0x1F, sid(kEveryone)));
  ASSERT_TRUE(InitializeSecurityDescriptor(&descriptor, SECURITY_DESCRIPTOR_REVISION));
  ASSERT_TRUE(SetSecurityDescriptorOwner(&descriptor, sid(kAdministrators), FALSE));
  ASSERT_TRUE(SetSecurityDescriptorGroup(&descriptor, sid(kAdministrators), FALSE));
  ASSERT_TRUE(SetSecurityDescriptorDacl(&descriptor, TRUE, list, FALSE));

  DWORD size = 0;
  EXPECT_FALSE(MakeSelfRelativeSD(&descriptor, nullptr, &size));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  ASSERT_EQ(size, sizeof kPiece);
  alignas(DWORD) BYTE piece[sizeof kPiece];
  ASSERT_TRUE(MakeSelfRelativeSD(&descriptor, piece, &size));
  EXPECT_EQ(std::memcmp(piece, kPiece, sizeof kPiece), 0);
  EXPECT_TRUE(IsValidSecurityDescriptor(piece));
  EXPECT_EQ(GetSecurityDescriptorLength(piece), sizeof kPiece);
  EXPECT_FALSE(SetSecurityDescriptorDacl(piece, TRUE, list, FALSE));
  EXPECT_EQ(GetLastError(), ERROR_BAD_DESCRIPTOR_FORMAT);

  SECURITY_DESCRIPTOR apart;
  alignas(DWORD) BYTE parts[3][28];
  DWORD sizes[5] = {};
  auto split = [&] {
    return MakeAbsoluteSD(piece, &apart, &sizes[0], reinterpret_cast<PACL>(parts[0]), &sizes[1], nullptr,
                          &sizes[2], parts[1], &sizes[3], parts[2], &sizes[4]);
  };
  EXPECT_FALSE(split());
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  EXPECT_THAT(sizes, testing::ElementsAre(sizeof apart, 28, 0, 16, 16));
  ASSERT_TRUE(split());
  PSID owner;
  PACL found;
  BOOL present, defaulted;
  ASSERT_TRUE(GetSecurityDescriptorOwner(&apart, &owner, &defaulted));
  EXPECT_TRUE(EqualSid(owner, sid(kAdministrators)));
  ASSERT_TRUE(GetSecurityDescriptorDacl(&apart, &present, &found, &defaulted));
  EXPECT_EQ(std::memcmp(found, bytes, sizeof bytes), 0);
}

TEST(Account, IsFoundByItsName) {
  alignas(DWORD) BYTE found[28], self[sizeof(TOKEN_USER) + 28];
  auto look = [&](const char* name, DWORD size) {
    char domain[255];
    DWORD domainSize = sizeof domain;
    SID_NAME_USE use;
    return LookupAccountNameA(nullptr, name, found, &size, domain, &domainSize, &use) ? size
                                                                                      : GetLastError() * 1000;
  };
  EXPECT_EQ(look("guest", 0), ERROR_INSUFFICIENT_BUFFER * 1000);
  EXPECT_EQ(look("guest", sizeof found), sizeof found);
  EXPECT_EQ(found[24] | found[25] << 8, 501);
  EXPECT_EQ(look("Offer Remote Assistance Helpers", sizeof found), sizeof found);
  EXPECT_EQ(look("Gast", sizeof found), ERROR_NONE_MAPPED * 1000);

  HANDLE token;
  DWORD needed;
  ASSERT_TRUE(OpenProcessToken(GetCurrentProcess(), TOKEN_QUERY, &token));
  EXPECT_FALSE(GetTokenInformation(token, TokenUser, nullptr, 0, &needed));
  ASSERT_EQ(needed, sizeof self);
  ASSERT_TRUE(GetTokenInformation(token, TokenUser, self, needed, &needed));
  CloseHandle(token);
  if (geteuid() == 0) {
    ASSERT_EQ(look("root", sizeof found), sizeof found);
    EXPECT_TRUE(EqualSid(reinterpret_cast<TOKEN_USER*>(self)->User.Sid, found));
  }
}

TEST(Account, TellsWhoIsAnAdministrator) {
  auto look = [](const WCHAR* name) {
    BYTE* record = nullptr;
    if (DWORD code = NetUserGetInfo(nullptr, name, 1, &record)) return std::to_string(code);
    auto* user = reinterpret_cast<const USER_INFO_1*>(record);
    const std::u16string known = user->usri1_name;
    const DWORD rights = user->usri1_priv;
    EXPECT_EQ(NetApiBufferFree(record), NERR_Success);
    return std::string(known.begin(), known.end()) + ' ' + std::to_string(rights);
  };
  EXPECT_EQ(look(u"root"), "root 2");
  EXPECT_EQ(look(u"Administrator"), "administrator 2");
  EXPECT_EQ(look(u"nobody"), "nobody 1");
  EXPECT_EQ(look(u"Gast"), "2221");
}

TEST(Sessions, ProgramsStartForWhoeverSitsAtTheComputer) {
  platform::TestProgram::install("C:\\WINDOWS\\system32\\shows_root.exe");
  HANDLE user = nullptr;
  ASSERT_TRUE(WTSQueryUserToken(WTSGetActiveConsoleSessionId(), &user));
  void* variables = nullptr;
  ASSERT_TRUE(CreateEnvironmentBlock(&variables, user, FALSE));
  std::u16string line = u"shows_root";
  STARTUPINFOW startup{};
  PROCESS_INFORMATION started;
  ASSERT_TRUE(CreateProcessAsUserW(user, nullptr, line.data(), nullptr, nullptr, FALSE,
                                   CREATE_UNICODE_ENVIRONMENT, variables, nullptr, &startup, &started));
  EXPECT_TRUE(DestroyEnvironmentBlock(variables));
  CloseHandle(user);
  WaitForSingleObject(started.hProcess, INFINITE);
  DWORD code = 0;
  GetExitCodeProcess(started.hProcess, &code);
  EXPECT_EQ(code, 7u) << "it has the variables";
  CloseHandle(started.hThread);
  CloseHandle(started.hProcess);
}

// One file, opened and closed again by the descriptors that can be built.
TEST(Security, DescriptorDecidesWhetherEveryoneMayUseTheObject) {
  alignas(DWORD) BYTE bytes[64];
  auto* list = reinterpret_cast<PACL>(bytes);
  struct {
    const char* what;
    BOOL present;
    PACL list;
    const BYTE* admitted;
    mode_t mode;
  } const kCases[] = {
      {"one entry for Everyone", TRUE, list, kEveryone, 0666},
      {"one for others", TRUE, list, kAdministrators, 0600},
      {"list without entries", TRUE, list, nullptr, 0600},
      {"null list", TRUE, nullptr, nullptr, 0666},
      {"absent list", FALSE, nullptr, nullptr, 0666},
  };
  std::string place = platform::Computer::own().file("C:\\shared");
  auto mode = [&] {
    struct stat file;
    return stat(place.c_str(), &file) == 0 ? file.st_mode & 0777 : 0;
  };
  mode_t mask = umask(077);
  for (auto& c : kCases) {
    SECURITY_DESCRIPTOR descriptor;
    ASSERT_TRUE(InitializeSecurityDescriptor(&descriptor, SECURITY_DESCRIPTOR_REVISION));
    ASSERT_TRUE(InitializeAcl(list, sizeof(bytes), ACL_REVISION));
    if (c.admitted) {
      ASSERT_TRUE(AddAccessAllowedAce(list, ACL_REVISION, GENERIC_ALL, sid(c.admitted)));
    }
    ASSERT_TRUE(SetSecurityDescriptorDacl(&descriptor, c.present, c.list, FALSE));

    SECURITY_ATTRIBUTES attributes = {sizeof(attributes), &descriptor, FALSE};
    HANDLE file = CreateFileA("C:\\shared", GENERIC_WRITE, 0, &attributes, CREATE_NEW, 0, nullptr);
    ASSERT_NE(file, INVALID_HANDLE_VALUE);
    EXPECT_EQ(mode(), c.mode) << "created with " << c.what;
    chmod(place.c_str(), 0);
    EXPECT_TRUE(SetKernelObjectSecurity(file, DACL_SECURITY_INFORMATION, &descriptor));
    EXPECT_EQ(mode(), c.mode) << "set to " << c.what;
    CloseHandle(file);
    DeleteFileA("C:\\shared");
  }
  umask(mask);
}

TEST(Security, KeysAreOpenedToEveryoneOrAreAsTheOneAbove) {
  TestKey key("Software\\Shared");
  ACL none = {ACL_REVISION, 0, sizeof(ACL), 0, 0};
  BYTE room[100];
  auto* some = reinterpret_cast<PACL>(room);
  ASSERT_TRUE(InitializeAcl(some, sizeof room, ACL_REVISION));
  ASSERT_TRUE(AddAccessAllowedAce(some, ACL_REVISION, GENERIC_ALL, sid(kAdministrators)));
  auto set = [](HANDLE object, PACL list, SE_OBJECT_TYPE type = SE_REGISTRY_KEY) {
    return SetSecurityInfo(object, type, DACL_SECURITY_INFORMATION, nullptr, nullptr, list, nullptr);
  };
  SetLastError(77);
  EXPECT_EQ(set(static_cast<HKEY>(key), nullptr), ERROR_SUCCESS);
  EXPECT_EQ(set(static_cast<HKEY>(key), &none), ERROR_SUCCESS);
  EXPECT_EQ(set(static_cast<HKEY>(key), some), ERROR_NOT_SUPPORTED);
  EXPECT_EQ(set(nullptr, nullptr), ERROR_INVALID_HANDLE);
  EXPECT_EQ(set(nullptr, nullptr, SE_KERNEL_OBJECT), ERROR_INVALID_HANDLE);
  EXPECT_EQ(GetLastError(), 77u) << "the code is the result, nothing else";
}

}  // namespace
