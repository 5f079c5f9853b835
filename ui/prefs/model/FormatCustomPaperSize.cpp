/*
 * Turns a paper size in 1/300 inch into text, with one rounding function for both sides; any unit
 * but millimetres gives inches.
 */
#include "ui/prefs/model/FormatCustomPaperSize.h"

#include <cmath>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

constexpr double kPerInch = 300;

CString toMillimetres(float length) {
  CString text;
  // 2480 gives 209.97 and so "210".
  text.Format("%ld", std::lround(length * 25.4 / kPerInch));
  return text;
}

/// Rounded first, so that 9.997 is 10.0. Half an inch is .5.
CString toInches(float length) {
  const long tenths = std::lround(length * 10 / kPerInch);
  CString text;
  // 2550 is 85 tenths, so 8 here and .5 below.
  if (tenths >= 10) text.Format("%ld", tenths / 10);
  text.AppendFormat(".%ld", tenths % 10);
  return text;
}

}  // namespace

CString FormatCustomPaperSize(float width, float length, LONG units) {
  const bool isMetric = units == LCDEVMODE::kMillimetres;
  const auto toText = isMetric ? toMillimetres : toInches;
  return toText(width) + " x " + toText(length) + " " +
         getText(isMetric ? TXT_SIZE_IN_MILLIMETRES : TXT_SIZE_IN_INCHES);
}

}  // namespace kiv
