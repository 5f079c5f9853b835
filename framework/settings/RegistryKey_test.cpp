#include "framework/settings/RegistryKey.h"

#include <gmock/gmock.h>

#include "framework/base/Exception.h"

namespace kiv {
namespace {

using testing::ElementsAre;

const std::string kPath = "Software\\Probe\\Key\\";

struct RegistryKeyTest : testing::Test {
  ~RegistryKeyTest() override { RegistryKey::recurseDeleteKey("Software\\Probe"); }
};
using RegistryKeyOn98 = RegistryKeyTest;

std::string failureOf(std::function<void()> work) {
  try {
    work();
  } catch (const Win32Exception& failure) {
    return failure.getMessage() + " " + std::to_string(failure.getCode());
  }
  return "";
}

TEST_F(RegistryKeyTest, KeepsTypedValues) {
  RegistryKey key(kPath, true);
  key.setValue("number", 0x80000001);
  key.setValue("text", std::string("USB001"));
  key.setValue("bytes", Data("a\0b", 3));

  DWORD number = 7;
  std::string text = "before";
  Data bytes("before ");
  EXPECT_FALSE(key.getValue("none", number) || key.getValue("none", text) || key.getValue("none", bytes));
  EXPECT_EQ(number, 7u);
  EXPECT_EQ(text, "before");
  EXPECT_TRUE(key.getValue("number", number) && key.getValue("text", text) && key.getValue("bytes", bytes));
  EXPECT_EQ(number, 0x80000001);
  EXPECT_EQ(text, "USB001");
  EXPECT_TRUE(bytes.beginsWith(Data("before a\0b", 10)));
  EXPECT_EQ(key.getValueType("text"), REG_SZ);
  EXPECT_EQ(key.getValueType("none"), 0u);

  EXPECT_EQ(failureOf([&] { key.getValue("text", number); }),
            "RegistryKey::getValue(ulong)text : incorrect value type 234");
  EXPECT_EQ(failureOf([&] { key.getValue("number", text); }),
            "RegistryKey::getValue(string) number : incorrect value type 0");
  EXPECT_EQ(failureOf([&] { key.getValue("number", bytes); }),
            "RegistryKey::getValue(binary)number : incorrect value type 0");
}

TEST_F(RegistryKeyTest, ListsWhatItHolds) {
  RegistryKey key(kPath, true);
  for (const char* name : {"c", "a", "b"}) key.setValue(name, 1);
  key.deleteValue("a");
  key.deleteValue("a");
  std::vector<std::string> names;
  key.getValueNames(names);
  EXPECT_THAT(names, ElementsAre("c", "b"));

  RegistryKey(kPath + "one", true);
  RegistryKey(kPath + "two", true);
  names = {"before"};
  key.getChildrenNames(names, 1);
  EXPECT_THAT(names, ElementsAre("before", "one"));
}

TEST_F(RegistryKeyTest, IsMadeOnlyWhenAsked) {
  EXPECT_EQ(failureOf([] { RegistryKey key(kPath); }), "RegistryKey::openKey() 2");
  EXPECT_FALSE(registryKeyExists(kPath, HKEY_LOCAL_MACHINE));
}

TEST_F(RegistryKeyTest, IsDeletedWithAllBelowButSoftwareItself) {
  RegistryKey(kPath + "Software\\deeper", true);
  EXPECT_EQ(RegistryKey::recurseDeleteKey("Software\\Probe"), 0);
  EXPECT_FALSE(registryKeyExists("Software\\Probe", HKEY_LOCAL_MACHINE));
  EXPECT_EQ(RegistryKey::recurseDeleteKey("Software\\Probe"), 2);

  RegistryKey top("Software\\Probe", true);
  RegistryKey("Software\\deeper", true, top.getHandle());
  EXPECT_EQ(RegistryKey::recurseDeleteKey("software", top.getHandle()), 0);
  EXPECT_TRUE(registryKeyExists("Software", top.getHandle()));
  EXPECT_FALSE(registryKeyExists("Software\\deeper", top.getHandle()));
}

// This family has no access lists and makes keys one by one.
TEST_F(RegistryKeyOn98, IsMadeWithItsWholePath) {
  RegistryKey(kPath, true).setValue("number", 5);
  DWORD number = 0;
  EXPECT_TRUE(RegistryKey(kPath).getValue("number", number));
  EXPECT_EQ(number, 5u);
}

}  // namespace
}  // namespace kiv
