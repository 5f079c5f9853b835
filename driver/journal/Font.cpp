#include "driver/journal/Font.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>
#include <string_view>

namespace kiv::journal {
namespace {

/// A font's description as a journal has it.
struct Description {
  LOGFONTW font;
  WCHAR fullName[LF_FULLFACESIZE];
  WCHAR style[LF_FACESIZE];
  DWORD version, styleSize, match, reserved;
  CHAR vendor[4];
  DWORD culture;
  PANOSE panose;
  WORD filling;
};
static_assert(sizeof(Description) == 320);

/// The names lie behind the metrics.
std::u16string_view nameAt(const IFIMETRICS& metrics, LONG offset) {
  return reinterpret_cast<const WCHAR*>(reinterpret_cast<const char*>(&metrics) + offset);
}

template <size_t kSize>
void copyName(std::u16string_view name, WCHAR (&to)[kSize]) {
  name.copy(to, kSize);
}

/// Of the line that the letters stand on, in tenths of a degree: texts stand on whole degrees. Counted against the
/// clock, as the page's y axis is not.
LONG angleOf(const XFORML& toDots) {
  const double degrees = std::atan2(-toDots.eM12, toDots.eM11) * 180 / std::numbers::pi;
  return static_cast<LONG>((std::lround(degrees) + 360) % 360 * 10);
}

}  // namespace

std::u16string familyOf(FONTOBJ* font) {
  const IFIMETRICS* metrics = FONTOBJ_pifi(font);
  return metrics ? std::u16string(nameAt(*metrics, metrics->dpwszFamilyName)) : u"";
}

std::string describeFont(FONTOBJ* font) {
  const IFIMETRICS& metrics = *FONTOBJ_pifi(font);
  XFORML toDots;
  XFORMOBJ_iGetXform(FONTOBJ_pxoGetXform(font), &toDots);
  Description description{};
  LOGFONTW& general = description.font;
  general.lfHeight =
      -static_cast<LONG>(std::lround(std::hypot(toDots.eM21, toDots.eM22) * metrics.fwdUnitsPerEm));
  general.lfEscapement = general.lfOrientation = angleOf(toDots);
  general.lfWeight = metrics.usWinWeight;
  if (font->flFontType & FO_SIM_BOLD) general.lfWeight = std::max<LONG>(general.lfWeight, FW_BOLD);
  general.lfItalic = metrics.fsSelection & FM_SEL_ITALIC || font->flFontType & FO_SIM_ITALIC;
  general.lfUnderline = (metrics.fsSelection & FM_SEL_UNDERSCORE) != 0;
  general.lfStrikeOut = (metrics.fsSelection & FM_SEL_STRIKEOUT) != 0;
  general.lfCharSet = metrics.jWinCharSet;
  general.lfOutPrecision = 3;  // strokes
  general.lfClipPrecision = 2;
  general.lfQuality = 1;  // draft: the printer has dots enough
  general.lfPitchAndFamily = metrics.jWinPitchAndFamily;
  copyName(nameAt(metrics, metrics.dpwszFamilyName), general.lfFaceName);
  copyName(nameAt(metrics, metrics.dpwszUniqueName), description.fullName);
  copyName(nameAt(metrics, metrics.dpwszStyleName), description.style);
  std::ranges::copy(metrics.achVendId, description.vendor);
  description.culture = metrics.ulPanoseCulture;
  description.panose = metrics.panose;
  return {reinterpret_cast<const char*>(&description), sizeof description};
}

}  // namespace kiv::journal
