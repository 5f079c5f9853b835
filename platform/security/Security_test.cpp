#include <gtest/gtest.h>
#include <sys/stat.h>
#include <windows.h>

#include <cstring>
#include <string>

#include "platform/computer/Computer.h"
#include "platform/registry/TestKey.h"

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

TEST(Security, KeysAreOpenedToEveryoneForGood) {
  TestKey key("Software\\Shared");
  ACL nobody = {ACL_REVISION, 0, sizeof(ACL), 0, 0};
  auto set = [](HANDLE object, PACL list, SE_OBJECT_TYPE type = SE_REGISTRY_KEY) {
    return SetSecurityInfo(object, type, DACL_SECURITY_INFORMATION, nullptr, nullptr, list, nullptr);
  };
  SetLastError(77);
  EXPECT_EQ(set(static_cast<HKEY>(key), nullptr), ERROR_SUCCESS);
  EXPECT_EQ(set(static_cast<HKEY>(key), &nobody), ERROR_NOT_SUPPORTED);
  EXPECT_EQ(set(nullptr, nullptr), ERROR_INVALID_HANDLE);
  EXPECT_EQ(set(nullptr, nullptr, SE_KERNEL_OBJECT), ERROR_INVALID_HANDLE);
  EXPECT_EQ(GetLastError(), 77u) << "the code is the result, nothing else";
}

}  // namespace
