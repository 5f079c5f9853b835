#include <cstring>

#include "platform/gui/gdi/Context.h"
#include "platform/text/CodePage.h"

using namespace platform;
using namespace platform::gdi;

namespace {

constexpr std::u16string_view kRegular = u"Regular", kBold = u"Bold", kItalic = u"Italic",
                              kBoldItalic = u"Bold Italic";

template <class Character>
TextMetric<Character> metricsOf(const Font& font) {
  const auto& metrics = font.letters().metrics();
  const auto& description = font.description;
  TextMetric<Character> result{};
  result.tmHeight = metrics.height();
  result.tmAscent = metrics.ascent;
  result.tmDescent = metrics.descent;
  result.tmInternalLeading = metrics.internalLeading;
  result.tmExternalLeading = metrics.externalLeading;
  result.tmAveCharWidth = metrics.meanWidth;
  result.tmMaxCharWidth = metrics.greatestWidth;
  result.tmWeight = metrics.weight;
  result.tmDigitizedAspectX = result.tmDigitizedAspectY = 96;
  // Code page 1252, or what the font has.
  result.tmFirstChar = ' ';
  result.tmLastChar = sizeof(Character) == 1 ? static_cast<Character>(0xFF) : metrics.last;
  result.tmDefaultChar = 0x1F;
  result.tmBreakChar = ' ';
  result.tmItalic = metrics.italic;
  result.tmUnderlined = description.lfUnderline;
  result.tmStruckOut = description.lfStrikeOut;
  result.tmPitchAndFamily = static_cast<BYTE>(TMPF_VECTOR | TMPF_TRUETYPE);
  if (metrics.fixedWidth)
    result.tmPitchAndFamily |= FF_MODERN;
  else
    result.tmPitchAndFamily |=
        TMPF_FIXED_PITCH | (description.lfPitchAndFamily & FF_ROMAN ? FF_ROMAN : FF_SWISS);
  result.tmCharSet = ANSI_CHARSET;
  return result;
}

void copy(std::u16string_view text, std::span<WCHAR> to) {
  const size_t length = std::min(text.size(), to.size() - 1);
  std::copy_n(text.begin(), length, to.begin());
}

/// Answers what the program answers.
int show(const std::string& face, std::u16string_view style, FONTENUMPROCW call, LPARAM parameter) {
  LOGFONTA description{};
  description.lfHeight = -11;
  description.lfWeight = style == kBold || style == kBoldItalic ? FW_BOLD : FW_NORMAL;
  description.lfItalic = style == kItalic || style == kBoldItalic;
  face.copy(description.lfFaceName, LF_FACESIZE - 1);
  const auto metrics = metricsOf<WCHAR>(Font(description));
  ENUMLOGFONTW font{};
  font.elfLogFont.lfHeight = metrics.tmHeight;
  font.elfLogFont.lfWidth = metrics.tmAveCharWidth;
  font.elfLogFont.lfWeight = metrics.tmWeight;
  font.elfLogFont.lfItalic = metrics.tmItalic;
  font.elfLogFont.lfPitchAndFamily =
      static_cast<BYTE>((metrics.tmPitchAndFamily & 0xF0) |
                        (metrics.tmPitchAndFamily & TMPF_FIXED_PITCH ? VARIABLE_PITCH : FIXED_PITCH));
  const auto name = toUtf16(face);
  copy(name, font.elfLogFont.lfFaceName);
  copy(style == kRegular ? name : name + u" " + std::u16string(style), font.elfFullName);
  copy(style, font.elfStyle);
  return call(&font.elfLogFont, &metrics, TRUETYPE_FONTTYPE, parameter);
}

}  // namespace

COLORREF WINAPI SetTextColor(HDC handle, COLORREF colour) {
  return exchange(handle, &State::textColour, colour, CLR_INVALID);
}

COLORREF WINAPI SetBkColor(HDC handle, COLORREF colour) {
  return exchange(handle, &State::paperColour, colour, CLR_INVALID);
}

int WINAPI SetBkMode(HDC handle, int mode) {
  if (mode != TRANSPARENT && mode != OPAQUE) return fail(ERROR_INVALID_PARAMETER, 0);
  return exchange(handle, &State::paperMode, mode, 0);
}

HFONT WINAPI CreateFontIndirectA(const LOGFONTA* description) {
  return description ? make<HFONT, Font>(*description) : fail<HFONT>(ERROR_INVALID_PARAMETER);
}

BOOL WINAPI GetTextMetricsA(HDC handle, TEXTMETRICA* metrics) {
  ContextInUse context(handle);
  if (!context || !metrics) return FALSE;
  *metrics = metricsOf<BYTE>(*context->font);
  return TRUE;
}

BOOL WINAPI GetTextExtentPoint32A(HDC handle, LPCSTR text, int length, LPSIZE size) {
  ContextInUse context(handle);
  if (!context || !size || length < 0) return FALSE;
  const auto& letters = context->font->letters();
  *size = {letters.width(toUtf16({text, static_cast<size_t>(length)})), letters.metrics().height()};
  return TRUE;
}

BOOL WINAPI TextOutA(HDC handle, int x, int y, LPCSTR text, int length) {
  ContextInUse context(handle);
  if (!context || length < 0) return FALSE;
  context->write(context->toSurface(x, y), toUtf16({text, static_cast<size_t>(length)}), context->clip());
  return TRUE;
}

int WINAPI EnumFontFamiliesW(HDC handle, LPCWSTR family, FONTENUMPROCW call, LPARAM parameter) {
  if (!find<Context>(handle) || !call) return 0;
  int answer = 1;
  for (const auto& face : raster::Font::faces()) {
    if (family && foldCase(face) != foldCase(fromUtf16(family))) continue;
    for (auto style : {kRegular, kBold, kItalic, kBoldItalic}) {
      if (!family && style != kRegular) continue;
      answer = show(face, style, call, parameter);
      if (answer == 0) return 0;
    }
  }
  return answer;
}
