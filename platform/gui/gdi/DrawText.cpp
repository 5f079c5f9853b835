/*
 * Lays a text out in lines within a rectangle, then measures or paints it. DrawTextA turns control
 * letters into blanks and takes out the prefixes, cuts the result with linesOf, and either writes
 * the measured size into the caller's rectangle or hands line after line to a TextArea. The lines
 * are views into the one string in Shown, so that string must stay alive and unchanged until the
 * last line is drawn. The underlined letter is found again in its line by the line's distance from
 * the start of that string.
 */
#include <algorithm>
#include <cstring>
#include <string>
#include <vector>

#include "platform/gui/gdi/Context.h"
#include "platform/include/winuser/drawing.h"
#include "platform/text/CodePage.h"

using namespace platform;
using namespace platform::gdi;

namespace {

/// A text as it is shown, and the letter in it that is underlined.
struct Shown {
  std::u16string text;
  size_t mnemonic = std::u16string::npos;
};

Shown withBlanks(std::u16string text, bool isSingleLine) {
  // Erases the "\r" of a pair, and the loop below turns the "\n" left behind into a blank:
  // "a\r\nb" becomes "a b", with one blank and not two.
  for (size_t end; isSingleLine && (end = text.find(u"\r\n")) != text.npos;) text.erase(end, 1);
  for (char16_t& letter : text)
    if (letter == '\t' || (isSingleLine && (letter == '\r' || letter == '\n'))) letter = ' ';
  return {std::move(text)};
}

/// "&File" shows its F underlined, "A && B" an "&".
Shown withoutPrefixes(const Shown& given) {
  // The mnemonic counts letters of the new text, not of the given one: "A && &B" becomes "A & B"
  // with mnemonic 4. A later single "&" is dropped without moving it, and so is one at the very
  // end.
  Shown shown;
  const auto& text = given.text;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '&') {
      if (++i == text.size()) break;
      if (text[i] != '&' && shown.mnemonic == text.npos) shown.mnemonic = shown.text.size();
    }
    shown.text += text[i];
  }
  return shown;
}

/// How many letters of a paragraph come into the line, and how many of them show: blanks at its end do not.
struct Break {
  size_t next, shown;
};

Break breakLine(std::u16string_view text, const raster::Font& letters, int width, bool cutsWords) {
  if (letters.width(text) <= width) return {text.size(), text.size()};
  size_t end = letters.fitting(text, width);
  // The search begins at the first letter that does not fit, so a blank just behind a full line
  // counts: "one two" with room for three letters gives shown 3 and next 4. A blank at 0 is passed
  // over, as it would leave an empty line. Without a blank the word is cut for DT_EDITCONTROL,
  // else it sticks out whole.
  if (size_t blank = text.rfind(' ', end); blank != text.npos && blank > 0)
    end = blank;
  else if (!cutsWords)
    end = std::min(text.find(' ', 1), text.size());
  // At least one letter is taken even when none fits, or the loop in linesOf would not end.
  end = std::max<size_t>(end, 1);
  return {std::min(text.find_first_not_of(' ', end), text.size()), end};
}

std::vector<std::u16string_view> linesOf(std::u16string_view text, const raster::Font& letters, int width,
                                         UINT format) {
  if (format & DT_SINGLELINE) return {text};
  std::vector<std::u16string_view> lines;
  // An empty text still passes once and gives one empty line, so it is measured as one line high.
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find_first_of(u"\r\n", start), text.size());
    auto rest = text.substr(start, end - start);
    while (format & DT_WORDBREAK) {
      const auto [next, shown] = breakLine(rest, letters, width, format & DT_EDITCONTROL);
      // The paragraph is used up: its last piece is pushed below, together with the paragraphs
      // that needed no break.
      if (next == rest.size()) {
        rest = rest.substr(0, shown);
        break;
      }
      lines.push_back(rest.substr(0, shown));
      rest.remove_prefix(next);
    }
    lines.push_back(rest);
    if (end == text.size()) break;
    start = end + (text.substr(end, 2) == u"\r\n" ? 2 : 1);
  }
  // A line end at the very end begins no new one.
  if (lines.size() > 1 && lines.back().empty()) lines.pop_back();
  return lines;
}

/// The lines of one text in their rectangle.
class TextArea {
public:
  TextArea(State& context, const raster::Rect& area, UINT format)
      : context_(context),
        letters_(context.font->letters()),
        area_(area),
        format_(format),
        inside_(context.clip()) {
    // Narrows this object's own region; with DT_NOCLIP the clip of the context alone limits the
    // drawing.
    if (!(format & DT_NOCLIP)) inside_ &= raster::Region(area_);
  }

  /// The letter is underlined, when it is in the line.
  void draw(std::u16string_view line, int top, size_t mnemonic) {
    // Negative when the line is wider than the area: centred text then sticks out on both sides,
    // right-aligned text on the left.
    const int room = area_.width() - letters_.width(line);
    const int before = format_ & DT_CENTER ? room / 2 : format_ & DT_RIGHT ? room : 0;
    const raster::Point corner{area_.left + before, top};
    context_.write(corner, {}, line, inside_);
    // Also ends here for npos, and for a letter that belongs to a later line.
    if (mnemonic >= line.size()) return;
    const auto& metrics = letters_.metrics();
    const int left = corner.x + letters_.width(line.substr(0, mnemonic));
    const int y = top + metrics.ascent + metrics.underline;
    context_.surface()->fill(
        inside_, {left, y, left + letters_.width(line.substr(mnemonic, 1)), y + metrics.lineThickness},
        {colourOf(context_.textColour)}, raster::Operation::kBrush);
  }

  /// The line, or as much of it as fits with three dots behind it.
  std::u16string shortened(std::u16string_view line) const {
    constexpr std::u16string_view kDots = u"...";
    if (letters_.width(line) <= area_.width()) return std::u16string(line);
    // An area narrower than the dots leaves room for no letter, and the dots alone are drawn.
    const size_t fitting = letters_.fitting(line, std::max(area_.width() - letters_.width(kDots), 0));
    return std::u16string(line.substr(0, fitting)).append(kDots);
  }

private:
  State& context_;
  const raster::Font& letters_;
  const raster::Rect area_;
  const UINT format_;
  raster::Region inside_;
};

}  // namespace

int WINAPI DrawTextA(HDC handle, LPCSTR text, int length, LPRECT rect, UINT format) {
  ContextInUse context(handle);
  if (!context || !text || !rect) return 0;
  const auto given = length < 0 ? std::string_view(text) : std::string_view(text, length);
  auto shown = withBlanks(toUtf16(given), format & DT_SINGLELINE);
  if (!(format & DT_NOPREFIX)) shown = withoutPrefixes(shown);

  const raster::Rect area = context->toSurface(*rect);
  const auto& letters = context->font->letters();
  const int lineHeight = letters.metrics().height();
  const auto lines = linesOf(shown.text, letters, area.width(), format);
  const int height = static_cast<int>(lines.size()) * lineHeight;
  if (format & DT_CALCRECT) {
    int width = 0;
    for (auto line : lines) width = std::max(width, letters.width(line));
    // Measured from the caller's own left and top, which need not be those on the surface. A word
    // too long to break can make the rectangle wider than it was given.
    rect->right = rect->left + width;
    rect->bottom = rect->top + height;
    return height;
  }

  int above = 0;
  if (format & DT_SINGLELINE) {
    const int room = area.height() - height;
    above = format & DT_VCENTER ? room / 2 : format & DT_BOTTOM ? room : 0;
  }
  TextArea to(*context, area, format);
  for (size_t i = 0; i < lines.size(); ++i) {
    const int top = area.top + above + static_cast<int>(i) * lineHeight;
    // An edit control shows no partly visible line except the first. With lines of 13 in a height
    // of 30, the third would end at 39 and is left out, though the returned height still counts
    // it.
    if (format & DT_EDITCONTROL && i > 0 && top + lineHeight > area.bottom) break;
    const size_t start = lines[i].data() - shown.text.data();
    const size_t mnemonic = shown.mnemonic < start ? shown.text.npos : shown.mnemonic - start;
    if (format & DT_END_ELLIPSIS && i + 1 == lines.size())
      to.draw(to.shortened(lines[i]), top, mnemonic);
    else
      to.draw(lines[i], top, mnemonic);
  }
  return above + height;
}
