#include <gtest/gtest.h>
#include <windows.h>

#include "platform/computer/TestKey.h"

TEST(Locale, IsWhatTheUserHasChosen) {
  char text[10];
  EXPECT_EQ(GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_ICOUNTRY, text, sizeof text), 2);
  EXPECT_STREQ(text, "1");
  EXPECT_EQ(GetUserDefaultLangID(), 0x409);
  TestKey chosen("Control Panel\\International", HKEY_CURRENT_USER);
  chosen.set("iCountry", "49");
  chosen.set("Locale", "00000407");
  EXPECT_EQ(GetLocaleInfoA(0x407, LOCALE_ICOUNTRY, nullptr, 0), 3);
  EXPECT_EQ(GetLocaleInfoA(0x407, LOCALE_ICOUNTRY, text, sizeof text), 3);
  EXPECT_STREQ(text, "49");
  EXPECT_EQ(GetUserDefaultLCID(), 0x407u);
  chosen.set("iCountry", "1");
  chosen.set("Locale", "00000409");
}

TEST(Locale, KnowsTheCountriesOfOthers) {
  char text[20];
  EXPECT_EQ(GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_SCOUNTRY, text, sizeof text), 14);
  EXPECT_STREQ(text, "United States");
  EXPECT_EQ(GetLocaleInfoA(0x813, LOCALE_SCOUNTRY | LOCALE_USE_CP_ACP, text, sizeof text), 8);
  EXPECT_STREQ(text, "Belgium");
  EXPECT_EQ(GetLocaleInfoA(0xF813, LOCALE_SCOUNTRY, text, sizeof text), 0);
}
