/*
 * Finds where the text stands in the window, and paints it. page() and startOf() serve both
 * painting and indexAt(), so a click meets the letter that is seen there. showCaret() sets the
 * scroll positions that paint() later reads, and has to follow whatever moves the caret or changes
 * the text.
 */
#include <algorithm>

#include "platform/gui/controls/Edit.h"

namespace platform {
namespace {

constexpr int kLeft = 2, kTop = 1;

}  // namespace

RECT Edit::page() const {
  RECT page = scroller_.rest(area());
  // In a very narrow field the width becomes 0, never negative.
  return {page.left + kLeft, page.top + kTop, std::max(page.right - kLeft, page.left + kLeft), page.bottom};
}

int Edit::startOf(const EditLines& lines, int line) const {
  RECT place = page();
  int rest = place.right - place.left - lines.widthOf(lines.text(line));
  bool isRight = has(ES_RIGHT) || GetWindowLongA(window_, GWL_EXSTYLE) & LONG{WS_EX_RIGHT};
  // Text wider than the page ignores its alignment and scrolls by left_. With 16 pixels to spare,
  // it begins 16 further right when right-aligned and 8 when centred.
  if (rest < 0 || (!isRight && !has(ES_CENTER))) return place.left - left_;
  return place.left + (isRight ? rest : rest / 2);
}

size_t Edit::indexAt(POINT point) const {
  return withLines([&](const EditLines& lines) {
    int line = scroller_.first() + (point.y - page().top) / lines.height();
    // Clicks above or below the text count for the nearest line.
    line = std::clamp(line, 0, lines.count() - 1);
    return lines.indexAt(line, point.x - startOf(lines, line));
  });
}

bool Edit::fits(const std::string& text) const {
  return with([&](HDC dc) {
    // A password is measured by the signs that are shown, not by its letters.
    return EditLines(dc, text).widthOf(has(ES_PASSWORD) ? std::string(text.size(), password_) : text) <
           page().right - page().left;
  });
}

void Edit::showCaret() {
  // A scroll bar that comes or goes breaks the lines anew.
  for (int i = 0; i < 2 && has(ES_MULTILINE); ++i)
    withLines([&](const EditLines& lines) {
      RECT place = page();
      scroller_.set(lines.count(), (place.bottom - place.top) / lines.height(), has(WS_VSCROLL));
      scroller_.show(lines.lineOf(text_.caret()));
    });
  withLines([&](const EditLines& lines) {
    int x = lines.xOf(text_.caret()), width = page().right - page().left;
    // By a third of the field, so that what comes next can be seen.
    if (x < left_) left_ = std::max(x - width / 3, 0);
    // With a width of 60 and nothing scrolled out, a caret at 65 gives 65 - 60 + 20 = 25, and so
    // stands 40 pixels into the field.
    if (x >= left_ + width) left_ = x - width + std::max(width / 3, 1);
    // Comes last to overrule both steps: a line that fits is shown from its beginning.
    if (x == 0 || lines.widthOf(lines.text(lines.lineOf(text_.caret()))) < width) left_ = 0;
  });
  repaint();
}

void Edit::paint(HDC dc, const RECT& area) {
  RECT place = page();
  if (has(ES_MULTILINE)) scroller_.paint(dc, area);
  // The region leaves out its right edge; one pixel more lets the caret show behind right-aligned
  // text.
  HRGN inside = CreateRectRgn(place.left, place.top, place.right + 1, place.bottom);
  SelectClipRgn(dc, inside);
  // Selecting made a copy of the region, so this one can go at once.
  DeleteObject(inside);
  withLines([&](const EditLines& lines) {
    // No half lines, but a field that is too low shows what it can.
    int shown = std::max<int>((place.bottom - place.top) / lines.height(), 1);
    int end = std::min(scroller_.first() + shown, lines.count());
    for (int line = scroller_.first(), y = place.top; line < end; ++line, y += lines.height())
      paintLine(dc, lines, line, {startOf(lines, line), y});
  });
  SelectClipRgn(dc, nullptr);
}

void Edit::paintLine(HDC dc, const EditLines& lines, int line, POINT at) const {
  std::string_view letters = lines.text(line);
  RECT place{at.x, at.y, at.x + lines.widthOf(letters), at.y + lines.height()};
  constexpr UINT kFormat = DT_SINGLELINE | DT_NOPREFIX | DT_NOCLIP;
  look::text(dc, place, letters, kFormat, isEnabled() ? look::kPlain : look::kDisabled);
  if (!hasFocus() && !has(ES_NOHIDESEL)) return;
  // Cuts the selection to this line: 2 to 8 becomes 5 to 8 in a line from 5 to 15. Lines outside
  // it get an empty range.
  size_t begin = std::clamp(text_.begin(), lines.begin(line), lines.end(line));
  size_t end = std::clamp(text_.end(), lines.begin(line), lines.end(line));
  if (begin < end) {
    size_t first = begin - lines.begin(line), count = end - begin;
    int left = at.x + lines.widthOf(letters.substr(0, first));
    int right = at.x + lines.widthOf(letters.substr(0, first + count));
    // Painted over the plain letters, at offsets measured from the line's beginning so that they
    // cover them.
    look::markedText(dc, {left, place.top, right, place.bottom}, letters.substr(first, count));
  } else if (hasFocus() && lines.lineOf(text_.caret()) == line) {
    look::caret(dc, at.x + lines.xOf(text_.caret()), place.top, lines.height());
  }
}

}  // namespace platform
