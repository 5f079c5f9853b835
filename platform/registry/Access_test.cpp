#include <gmock/gmock.h>

#include "platform/computer/Computer.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/registry/TestShell.h"

using platform::Computer;
using testing::ElementsAre;

namespace {

/// What an ordinary user of the computer gets for: "set PATH", "create PATH", "read PATH", "delete PATH".
LONG asUser(const std::string& order) {
  return static_cast<LONG>(Computer::own().start("user " + order).wait());
}

TEST_PROGRAM(user) {
  becomeOrdinaryUser();
  const std::string &order = words[1], &path = words[2];
  if (order == "delete") return RegDeleteKeyA(HKEY_LOCAL_MACHINE, path.c_str());
  HKEY key;
  LONG code = order == "create" ? RegCreateKeyA(HKEY_LOCAL_MACHINE, path.c_str(), &key)
                                : RegOpenKeyExA(HKEY_LOCAL_MACHINE, path.c_str(), 0,
                                                order == "read" ? KEY_READ : KEY_ALL_ACCESS, &key);
  if (code != ERROR_SUCCESS || order != "set") return code;
  return RegSetValueExA(key, "8193", 0, REG_SZ, reinterpret_cast<const BYTE*>("device"), 7);
}

/// Says what an ordinary user has in his own key, and leaves the word there.
TEST_PROGRAM(own) {
  becomeOrdinaryUser();
  if (LONG code = openKey("Software", HKEY_CURRENT_USER)) return code;
  TestKey key("Software\\Vorn", HKEY_CURRENT_USER);
  fputs(key.get("Name").c_str(), stdout);
  return key.set("Name", words[1]);
}

class RegistryAccess : public testing::Test {
protected:
  void SetUp() override {
    if (geteuid() != 0) GTEST_SKIP() << "only root can start a program as another user";
  }
};

TEST_F(RegistryAccess, OrdinaryUsersChangeOnlyWhatIsOpenToEveryone) {
  Everyone everyone;
  TestKey store("Software\\VornInkJet\\Kiv\\Shared\\PrinterStore", HKEY_LOCAL_MACHINE, &everyone);
  TestKey server("CLSID\\{1}\\LocalServer32", HKEY_CLASSES_ROOT);

  EXPECT_EQ(asUser("set Software\\VornInkJet\\Kiv\\Shared\\PrinterStore"), ERROR_SUCCESS);
  EXPECT_EQ(store.get("8193"), std::string("device", 7));
  EXPECT_EQ(asUser("create Software\\VornInkJet\\Kiv\\Shared\\HidStore"), ERROR_SUCCESS);
  EXPECT_EQ(asUser("delete Software\\VornInkJet\\Kiv\\Shared\\HidStore"), ERROR_SUCCESS);

  for (std::string path : {"Software\\Classes\\CLSID\\{1}\\LocalServer32", "Software"}) {
    EXPECT_EQ(asUser("read " + path), ERROR_SUCCESS) << path;
    EXPECT_EQ(asUser("set " + path), ERROR_ACCESS_DENIED) << path;
    EXPECT_EQ(asUser("create " + path + "\\New"), ERROR_ACCESS_DENIED) << path;
  }
  EXPECT_EQ(asUser("delete Software\\Classes\\CLSID\\{1}\\LocalServer32"), ERROR_ACCESS_DENIED);
}

TEST_F(RegistryAccess, EveryUserHasKeysOfHisOwn) {
  namespace fs = std::filesystem;
  Everyone everyone;
  TestKey mine("Software\\Vorn", HKEY_CURRENT_USER, &everyone);
  EXPECT_EQ(openToEveryone(mine), ERROR_SUCCESS);
  mine.set("Name", "root");
  EXPECT_EQ(openKey("Software\\Vorn"), ERROR_FILE_NOT_FOUND);
  for (auto [before, now] : {std::pair{"", "ann"}, {"ann", "bob"}}) {
    platform::Program user = Computer::own().start(std::string("own ") + now);
    EXPECT_EQ(user.wait(), ERROR_SUCCESS);
    EXPECT_EQ(user.output(), before);
  }
  EXPECT_EQ(mine.get("Name"), "root");
  Computer::own().importRegistry("REGEDIT4\n[HKEY_CURRENT_USER\\Software\\Vorn]\n\"Name\"=hex:61\n");
  EXPECT_EQ(mine.get("Name"), "a") << "from another process of the same user";

  fs::path his = Computer::own().root() / "registry/users/user-65534";
  EXPECT_EQ(fs::status(his).permissions(), fs::perms(0600));
  fs::permissions(his, fs::perms(0666));
  ASSERT_EQ(chown(his.c_str(), kOrdinaryUser - 1, 0), 0);
  EXPECT_EQ(Computer::own().start("own eve").wait(), ERROR_ACCESS_DENIED)
      << "a file that another has put there";
}

TEST_F(RegistryAccess, AKeyCanBeOpenedWithAllThatIsInIt) {
  TestKey brand("Software\\PavoInkJet"), settings("Kiv\\Local\\vr__\\Settings", brand);
  for (const char* name : {"c", "a", "b"}) settings.set(name, name);
  ASSERT_EQ(asUser("set Software\\PavoInkJet\\Kiv\\Local\\vr__\\Settings"), ERROR_ACCESS_DENIED);

  // Part of it is open already, and all of it is twice.
  TestKey local("Kiv\\Local", brand);
  ASSERT_EQ(openToEveryone(local), ERROR_SUCCESS);
  ASSERT_EQ(openToEveryone(brand), ERROR_SUCCESS);
  ASSERT_EQ(openToEveryone(brand), ERROR_SUCCESS);
  EXPECT_EQ(asUser("set Software\\PavoInkJet\\Kiv\\Local\\vr__\\Settings"), ERROR_SUCCESS);
  EXPECT_EQ(asUser("create Software\\PavoInkJet\\Kiv\\Shared"), ERROR_SUCCESS);

  // Keys that were open before still name the same ones.
  EXPECT_THAT(settings.values(), ElementsAre("c", "a", "b", "8193"));
  EXPECT_THAT(TestKey("Kiv", brand).keys(), ElementsAre("Local", "Shared"));
  local.set("new", "x");
  EXPECT_EQ(TestKey("software\\PavoInkJet\\kiv\\local").get("new"), "x");

  for (const char* path :
       {"Kiv\\Local\\vr__\\Settings", "Kiv\\Local\\vr__", "Kiv\\Local", "Kiv\\Shared", "Kiv"})
    EXPECT_EQ(RegDeleteKeyA(brand, path), ERROR_SUCCESS) << path;
  EXPECT_EQ(settings.set("c", ""), ERROR_KEY_DELETED);
  EXPECT_EQ(asUser("delete Software\\PavoInkJet"), ERROR_ACCESS_DENIED)
      << "it stands in a key of the machine";
  EXPECT_EQ(RegDeleteKeyA(HKEY_LOCAL_MACHINE, "Software\\PavoInkJet"), ERROR_SUCCESS);
  EXPECT_EQ(openKey("Software\\PavoInkJet"), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(brand.set("c", ""), ERROR_KEY_DELETED);
}

/// What is in it stays, and nothing of it leads back to a key that others write.
TEST_F(RegistryAccess, AnOpenedKeyCanBeClosedAgain) {
  TestKey shared("Software\\Closed\\Shared"), records("PrinterStore", shared);
  records.set("8193", "old");
  ASSERT_EQ(openToEveryone(shared), ERROR_SUCCESS);
  ASSERT_EQ(asUser("set Software\\Closed\\Shared\\PrinterStore"), ERROR_SUCCESS);
  ASSERT_EQ(asUser("create Software\\Closed\\Shared\\His"), ERROR_SUCCESS);
  EXPECT_EQ(
      sqlite(Computer::own(), "open/open",
             "UPDATE keys SET opened = (SELECT id FROM keys WHERE name = 'PrinterStore') WHERE name = 'His'"),
      "");

  ASSERT_EQ(closeAgain(shared), ERROR_SUCCESS);
  ASSERT_EQ(closeAgain(shared), ERROR_SUCCESS);
  EXPECT_THAT(shared.keys(), ElementsAre("His", "PrinterStore"));
  EXPECT_EQ(TestKey("PrinterStore", shared).get("8193"), std::string("device", 7));
  for (const char* key : {"", "\\PrinterStore", "\\His"})
    EXPECT_EQ(asUser(std::string("set Software\\Closed\\Shared") + key), ERROR_ACCESS_DENIED) << key;

  TestKey settings("Settings", shared);
  ASSERT_EQ(openToEveryone(settings), ERROR_SUCCESS);
  ASSERT_EQ(closeAgain(shared), ERROR_SUCCESS);
  EXPECT_EQ(asUser("set Software\\Closed\\Shared\\Settings"), ERROR_SUCCESS) << "it was opened by itself";
}

TEST_F(RegistryAccess, TheOwnerOfAComputerIsItsAdministratorThoughRootWasThereFirst) {
  Computer other;
  std::filesystem::remove_all(other.root() / "registry");
  ASSERT_EQ(chown(other.root().c_str(), kOrdinaryUser, kOrdinaryUser), 0);
  ASSERT_EQ(other.start("regedit /e C:\\all.reg HKEY_LOCAL_MACHINE").wait(), 0);
  EXPECT_EQ(other.start("user create Software\\Own").wait(), ERROR_SUCCESS);
}

}  // namespace
