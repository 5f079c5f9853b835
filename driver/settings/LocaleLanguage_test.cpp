#include "driver/settings/LocaleLanguage.h"

#include "platform/computer/TestKey.h"

namespace kiv {
namespace {

TEST(LocaleLanguage, IsThatOfTheUser) {
  TestKey user("Control Panel\\International", HKEY_CURRENT_USER);
  constexpr struct {
    const char *chosen, *text, *language;
    int number;
  } kCases[] = {
      {"409", "00000409", "ENGLISH", 0},
      {"00000c0c", "00000C0C", "FRENCH", 1},
      {"00000816", "00000816", "PORTBRZL", 10},
      {"416", "00000416", "PORTBRZL", 21},
      {"C0A", "00000C0A", "SPANISH", 28},
      {"4001", "00004001", "ARABIC", 47},
      {"", "0000040C", "FRENCH", 1},
      {"0409 ", "0000040C", "FRENCH", 1},
      {"9999", "0000040C", "FRENCH", 1},
      {"000000409", "0000040C", "FRENCH", 1},
  };
  for (const auto& known : kCases) {
    user.set("Locale", known.chosen);
    const LocaleLanguage locale = getUserLocale();
    EXPECT_EQ(locale.text(), known.text) << known.chosen;
    EXPECT_STREQ(locale.language, known.language) << known.chosen;
    EXPECT_EQ(locale.number, known.number) << known.chosen;
  }
  RegDeleteValueA(user, "Locale");
  EXPECT_EQ(getUserLocale().text(), "0000040C");
}

}  // namespace
}  // namespace kiv
