/*
 * Tells from a country's number whether it is in the letter list and which of three regions it
 * has. ofUser() takes the number from the user's locale and hands it to get().
 */
#include "driver/settings/Country.h"

#include <windows.h>

#include <algorithm>
#include <cstdlib>

namespace kiv {
namespace {

struct Range {
  int first, last;
};

constexpr Range kLetter[] = {{1, 2}, {50, 50}, {52, 54}, {56, 59}, {500, 500}, {502, 592}, {594, 599}};
constexpr Range kFarEast[] = {{60, 60}, {62, 63}, {65, 66},   {81, 82},  {84, 84},
                              {86, 86}, {91, 92}, {852, 853}, {886, 886}};
constexpr Range kEurope[] = {{7, 7},     {20, 20},   {27, 27},   {30, 34},   {36, 36},   {39, 41},
                             {43, 49},   {90, 90},   {212, 213}, {216, 216}, {218, 218}, {254, 254},
                             {263, 263}, {298, 298}, {351, 355}, {358, 359}, {370, 372}, {375, 375},
                             {380, 381}, {385, 386}, {389, 389}, {420, 421}, {673, 673}, {961, 968},
                             {971, 974}, {981, 981}};

template <size_t kCount>
bool contains(const Range (&ranges)[kCount], int code) {
  return std::ranges::any_of(ranges, [=](Range range) { return range.first <= code && code <= range.last; });
}

}  // namespace

Country Country::get(int code) {
  // The letter list is independent of the region: 52 is in it and has region 1, 81 is not and has
  // 3, 49 is not and has 2. A code in no list has region 1.
  return {contains(kLetter, code), contains(kFarEast, code) ? 3 : contains(kEurope, code) ? 2 : 1};
}

Country Country::ofUser() {
  char code[16] = "";
  // If this fails, the text stays empty, atoi() makes it 0, and get() answers as for a code in no
  // list.
  GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_ICOUNTRY, code, sizeof code);
  return get(atoi(code));
}

}  // namespace kiv
