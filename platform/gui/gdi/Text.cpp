/*
 * Answers the GDI calls that describe fonts, measure text, write it and list the installed faces.
 * Metrics come from the letters of the font selected in the context and are put into the narrow or
 * wide structure by one template. TextOutA and TextOutW end in ExtTextOutW, which fills the
 * rectangle, works out where the text begins from its alignment and hands it to the context. The
 * calls for narrow text widen it first and share the rest with the wide ones. Listing makes a font
 * for each face and style in order to report real metrics.
 */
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
  // Starts as zeros, so members that are not set below are 0.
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
  // TMPF_FIXED_PITCH means the opposite of its name: it is set for fonts whose letters differ in
  // width. So it is missing in the first branch.
  if (metrics.fixedWidth)
    result.tmPitchAndFamily |= FF_MODERN;
  else
    result.tmPitchAndFamily |=
        TMPF_FIXED_PITCH | (description.lfPitchAndFamily & FF_ROMAN ? FF_ROMAN : FF_SWISS);
  result.tmCharSet = ANSI_CHARSET;
  return result;
}

void copy(std::u16string_view text, std::span<WCHAR> to) {
  // At most one less than the room is copied, and no end is written: the target has to be zeroed
  // beforehand and must not be empty. A name of 40 characters keeps 31 in a field of 32.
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
  // The family stays, while the pitch changes from the flags of metrics to those of LOGFONT, which
  // are other numbers: 0x27 for a swiss font becomes 0x22, 0x36 for a fixed one 0x31.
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

HFONT WINAPI CreateFontIndirectW(const LOGFONTW* description) {
  if (!description) return fail<HFONT>(ERROR_INVALID_PARAMETER);
  LOGFONTA narrow{};
  // Up to the face name both structures are laid out alike; only the name has wider characters and
  // is converted below.
  std::memcpy(&narrow, description, offsetof(LOGFONTA, lfFaceName));
  // The view ends with the array, so a name without a terminating zero is not read beyond it: find
  // gives npos then, and substr takes the whole.
  const std::u16string_view name(description->lfFaceName, LF_FACESIZE);
  fromUtf16(name.substr(0, name.find(u'\0'))).copy(narrow.lfFaceName, LF_FACESIZE - 1);
  return make<HFONT, Font>(narrow);
}

// The type of the pointer decides between narrow and wide metrics, so both calls below need no
// argument for it.
template <class Character>
static BOOL tellMetrics(HDC handle, TextMetric<Character>* metrics) {
  ContextInUse context(handle);
  if (!context || !metrics) return FALSE;
  *metrics = metricsOf<Character>(*context->font);
  return TRUE;
}
BOOL WINAPI GetTextMetricsA(HDC handle, TEXTMETRICA* metrics) {
  return tellMetrics(handle, metrics);
}
BOOL WINAPI GetTextMetricsW(HDC handle, TEXTMETRICW* metrics) {
  return tellMetrics(handle, metrics);
}

BOOL WINAPI GetTextExtentPoint32W(HDC handle, LPCWSTR text, int length, LPSIZE size) {
  ContextInUse context(handle);
  if (!context || !size || length < 0) return FALSE;
  const auto& letters = context->font->letters();
  *size = {letters.width({text, static_cast<size_t>(length)}), letters.metrics().height()};
  return TRUE;
}
BOOL WINAPI GetTextExtentPoint32A(HDC handle, LPCSTR text, int length, LPSIZE size) {
  // Has to come before the cast, which would turn -1 into an enormous size.
  if (length < 0) return FALSE;
  // The length is passed on unchanged, which relies on toUtf16 making one unit of each byte.
  return GetTextExtentPoint32W(handle, toUtf16({text, static_cast<size_t>(length)}).c_str(), length, size);
}

UINT WINAPI SetTextAlign(HDC handle, UINT alignment) {
  return exchange(handle, &State::textAlign, alignment, UINT{0xFFFFFFFF});
}

BOOL WINAPI ExtTextOutW(HDC handle, int x, int y, UINT options, const RECT* area, LPCWSTR text, UINT length,
                        const INT* advances) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  if (length > 0 && !text) return fail(ERROR_INVALID_PARAMETER);
  const auto clip = area && options & ETO_CLIPPED
                        ? context->clip() & raster::Region(context->toSurface(*area))
                        : context->clip();
  // Done before the length is looked at, so that a call without text can serve to fill a
  // rectangle. The fill is clipped like the text.
  if (area && options & ETO_OPAQUE)
    context->surface()->fill(clip, context->toSurface(*area), {colourOf(context->paperColour)},
                             raster::Operation::kBrush);
  if (length == 0) return TRUE;
  // Serves to measure and to carry the characters; its starting point stays unset. Without
  // advances the span is empty, and the widths of the font count.
  const TextRun run{context->font.object, {text, length}, {advances, advances ? length : 0}, {}};
  const auto& metrics = context->font->letters().metrics();
  raster::Point corner;
  // The values share bits: TA_RIGHT is 2 and TA_CENTER 6, TA_BOTTOM 8 and TA_BASELINE 24. The
  // larger one of each pair is the mask, and the result is compared as a whole.
  const UINT across = context->textAlign & TA_CENTER, upright = context->textAlign & TA_BASELINE;
  // With a text 30 wide, centring moves the corner by -15 and right alignment by -30.
  if (across) corner.x -= across == TA_CENTER ? widthOf(run) / 2 : widthOf(run);
  if (upright) corner.y -= upright == TA_BASELINE ? metrics.ascent : metrics.height();
  // The offset goes separately from the reference point, because turned text goes round that point
  // and the offset must turn with it.
  context->write(context->toSurface(x, y), corner, run.characters, clip, run.advances);
  return TRUE;
}
BOOL WINAPI TextOutW(HDC handle, int x, int y, LPCWSTR text, int length) {
  return length >= 0 && ExtTextOutW(handle, x, y, 0, nullptr, text, static_cast<UINT>(length), nullptr);
}
BOOL WINAPI TextOutA(HDC handle, int x, int y, LPCSTR text, int length) {
  // The comparison stops a negative length before the conversion. The converted text lives until
  // the whole expression is done, so the pointer stays valid during the call.
  return length >= 0 && TextOutW(handle, x, y, toUtf16({text, static_cast<size_t>(length)}).c_str(), length);
}

int WINAPI EnumFontFamiliesW(HDC handle, LPCWSTR family, FONTENUMPROCW call, LPARAM parameter) {
  // The handle only has to belong to a context; the list does not depend on it.
  if (!find<Context>(handle) || !call) return 0;
  int answer = 1;
  for (const auto& face : raster::Font::faces()) {
    if (family && foldCase(face) != foldCase(fromUtf16(family))) continue;
    for (auto style : {kRegular, kBold, kItalic, kBoldItalic}) {
      // Without a family each face is reported once, as regular; with one, in its four styles.
      if (!family && style != kRegular) continue;
      answer = show(face, style, call, parameter);
      // Zero from the program ends the listing at once. Otherwise its last answer is returned, or
      // 1 if no face matched.
      if (answer == 0) return 0;
    }
  }
  return answer;
}
