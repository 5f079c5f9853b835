// Underlined letters: no page and no menu may have one twice, or a key would reach only the first.

#include <gmock/gmock.h>
#include <winuser.h>

#include <cctype>
#include <map>

#include "framework/libraries/OutsideLibrary.h"
#include "platform/computer/Computer.h"

namespace kiv {
namespace {

const struct {
  const char* name;
  std::vector<UINT> texts;
  bool isPage = true;  // the three buttons that open menus can be reached from each
} kGroups[] = {
    {"quality", {497, 13, 12, 516, 14, 508, 490, 491, 5, 16, 17}},
    {"quality of a printer without a sensor", {13, 12, 11, 516, 337, 14, 508, 5, 16, 17}},
    {"paper", {310, 23, 24, 483, 21, 20}},
    {"paper by material", {22, 23, 24, 308, 309, 110, 111, 112, 423, 21, 20}},
    {"layout", {32, 24, 59, 56, 58, 57, 483, 9, 61, 62, 96, 93, 87, 88}},
    {"task menu", {39, 41, 43, 42, 44, 283, 45, 282, 164}, false},
    {"menu of saved settings", {46, 47, 164}, false},
    {"options menu", {417, 439, 48, 49, 50, 419, 55, 164}, false},
};

TEST(Texts, HaveDifferentLettersWhereTheyStandTogether) {
  platform::Computer::own().install("prpr.dll", "prpr.dll");
  const OutsideLibrary library("prpr.dll");
  for (auto [name, texts, isPage] : kGroups) {
    if (isPage) texts.insert(texts.end(), {316, 318, 317});
    std::map<int, std::string> letters;
    for (UINT id : texts) {
      char text[100] = "";
      LoadStringA(library.handle(), id, text, sizeof text);
      const char* mark = strchr(text, '&');
      ASSERT_TRUE(mark) << id << ' ' << text;
      auto [other, isNew] = letters.emplace(std::toupper(mark[1]), text);
      EXPECT_TRUE(isNew) << name << ": " << text << ", " << other->second;
    }
  }
}

}  // namespace
}  // namespace kiv
