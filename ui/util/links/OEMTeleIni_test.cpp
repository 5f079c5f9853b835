/*
 * Runs OEMTeleIni against a small file of numbers, a chosen user locale and the real registry
 * calls. Each test of the fixture starts with Germany as the user's country and no remembered one.
 * Questions of rights are put to programs of their own, which give up their rights while the test
 * itself keeps them.
 */
#include "ui/util/links/OEMTeleIni.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <fstream>

#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

using testing::ElementsAre;

constexpr char kAllModels[] = "SOFTWARE\\VORN\\SUPPLIES";
constexpr char kSupplies[] = "SOFTWARE\\VORN\\SUPPLIES\\" PRODUCT_NAME;
constexpr char kRemembered[] = "key_name_mylocale";

void chooseLocale(const char* locale) {
  TestKey("Control Panel\\International", HKEY_CURRENT_USER).set("Locale", locale);
}

/// "0180 555 - Germany 00000407"
std::vector<std::string> list() {
  OEMTeleIni numbers;
  numbers.GetPhoneNumberList();
  std::vector<std::string> lines;
  // Takes both lists by the same index, so a line shows whether number and locale still belong
  // together.
  for (int i = 0; i < numbers.m_nCount; ++i)
    lines.emplace_back(numbers.m_strPhoneList[i] + ' ' + numbers.m_strLocaleList[i]);
  return lines;
}

class PhoneNumbers : public testing::Test {
protected:
  PhoneNumbers() {
    // The stream is a temporary and closes at the end of the statement, so the file is complete
    // before anything reads it. The two Belgian entries share a number, and 0x0411 stands there
    // without a real one.
    std::ofstream(file_) << "[Supplies]\n0x0407=0180 555\n0x040C=01 55 55\n0x080C=02 222\n0x0813=02 222\n"
                            "0x0409=1-800-555\n0x0411=Default\n";
    chooseLocale("00000407");
    // A country remembered by an earlier test would come before the user's own.
    RegDeleteKeyA(HKEY_LOCAL_MACHINE, kSupplies);
  }
  // The locale is a setting of the user and would outlive the test.
  ~PhoneNumbers() override { chooseLocale("00000409"); }

  const OutsideLibrary options_ = PlayedOptions().load();
  const std::filesystem::path file_ =
      platform::Computer::own().file("C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vrkatele.ini");
};

TEST_F(PhoneNumbers, BeginWithThatOfTheUsersCountry) {
  // Germany leads and is not repeated at its place in kOrder. Belgium shows as 080C because that
  // comes before 0813 there.
  EXPECT_THAT(list(), ElementsAre("0180 555 - Germany 00000407", "02 222 - Belgium 0000080C",
                                  "01 55 55 - France 0000040C", "1-800-555 - United States 00000409"));
  TestKey supplies(kSupplies);
  EXPECT_EQ(supplies.get(kRemembered), "00000407");

  supplies.set(kRemembered, "00000813");
  // Now 0813 is added first, and 080C is the one dropped as a duplicate.
  EXPECT_THAT(list(), ElementsAre("02 222 - Belgium 00000813", "01 55 55 - France 0000040C",
                                  "0180 555 - Germany 00000407", "1-800-555 - United States 00000409"));
  EXPECT_EQ(supplies.get(kRemembered), "00000813");

  supplies.set(kRemembered, "00000411");
  // Without a number the remembered country gives no first line, so the list is in plain kOrder.
  // The United States are remembered but do not move to the top.
  EXPECT_THAT(list(), ElementsAre("02 222 - Belgium 0000080C", "01 55 55 - France 0000040C",
                                  "0180 555 - Germany 00000407", "1-800-555 - United States 00000409"));
  EXPECT_EQ(supplies.get(kRemembered), "00000409");
}

TEST_F(PhoneNumbers, MayBeMissing) {
  std::filesystem::remove(file_);
  EXPECT_THAT(list(), ElementsAre());
  // Reading the list changes the remembered country from Germany to the United States even without
  // a single number.
  EXPECT_EQ(TestKey(kSupplies).get(kRemembered), "00000409");
}

TEST_F(PhoneNumbers, HaveOneToBeginWith) {
  TestKey(kSupplies).set(kRemembered, "00000411");
  CString country;
  EXPECT_EQ(OEMTeleIni().GetDefaultPhoneNumber(country), "1-800-555");
  EXPECT_EQ(country, "United States");
  EXPECT_EQ(TestKey(kSupplies).get(kRemembered), "00000409");
}

// Started by name from the test below, which compares what it prints.
TEST_PROGRAM(callers) {
  const OutsideLibrary options("vrkawvtr.dll");
  becomeOrdinaryUser();
  // Three digits are enough: the list still shows "00000407".
  chooseLocale("407");
  for (const std::string& line : list()) std::puts(line.c_str());
  return 0;
}

TEST_F(PhoneNumbers, ShowWithoutTheRightToRememberOne) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "needs root";
  platform::Program program = platform::Computer::own().start("callers");
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_EQ(program.output(),
            "0180 555 - Germany 00000407\n02 222 - Belgium 0000080C\n"
            "01 55 55 - France 0000040C\n1-800-555 - United States 00000409\n");
  // The list came out although its country could not be stored, and no key was left behind.
  EXPECT_EQ(openKey(kSupplies), ERROR_FILE_NOT_FOUND);
}

TEST_F(PhoneNumbers, AreRememberedWhereEverybodyMayChangeThemAlone) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "needs root";
  // Called for its side effect: it makes the key that the other program then tries to open.
  list();
  platform::Program program = platform::Computer::own().start("stranger");
  EXPECT_EQ(program.wait(), 0u) << program.output();
}

TEST_PROGRAM(stranger) {
  becomeOrdinaryUser();
  // The comma prints the reason and then returns 1; the test shows that text when its check fails.
  if (openKey(kSupplies) != ERROR_SUCCESS) return std::puts("cannot change the model's key"), 1;
  if (openKey(kAllModels) == ERROR_SUCCESS) return std::puts("can change those of all models"), 1;
  return 0;
}

TEST_F(PhoneNumbers, WidenTheBoxTheyStandIn) {
  CWnd parent;
  parent.CreateEx(0, nullptr, "Parent", WS_POPUP, CRect(0, 0, 400, 200), nullptr, 0);
  CComboBox box;
  // 40 wide, from 20 to 60; the expected width below counts from that.
  box.Create(WS_CHILD | CBS_DROPDOWNLIST, CRect(20, 10, 60, 100), &parent, 7);
  const CString longest = "0180 555 555 555 555 - Germany";
  box.AddString("1");
  box.AddString(longest);
  CRect before, after;
  box.GetWindowRect(before);
  const int text = static_cast<int>(CClientDC(&box).GetTextExtent(longest).cx);
  OEMTeleIni::ExpandCombobox(box);
  box.GetWindowRect(after);
  // Only the right edge moves, by half of what is missing.
  before.right += (text - 40) / 2;
  EXPECT_EQ(after, before);
}

}  // namespace
}  // namespace kiv
