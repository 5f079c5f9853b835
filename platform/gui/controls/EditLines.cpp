/*
 * Breaks a text into ranges of indexes, and converts between indexes, lines and pixels. The
 * constructors do the breaking; later calls measure again with the same device context, so its
 * font must stay selected. Only a view of the text is kept, which must outlive the object. Even an
 * empty text has one line, so count() - 1 is a valid line.
 */
#include "platform/gui/controls/EditLines.h"

#include <algorithm>

namespace platform {
namespace {

int heightOf(HDC dc) {
  TEXTMETRICA metrics{};
  GetTextMetricsA(dc, &metrics);
  // At least 1, since callers divide by it.
  return std::max<int>(metrics.tmHeight, 1);
}

}  // namespace

EditLines::EditLines(HDC dc, std::string_view text)
    : dc_(dc), text_(text), height_(heightOf(dc)), lines_{{0, text.size()}} {}

EditLines::EditLines(HDC dc, std::string_view text, int width) : dc_(dc), text_(text), height_(heightOf(dc)) {
  for (size_t begin = 0;;) {
    size_t newLine = std::min(text.find('\n', begin), text.size());
    // In "one\r\ntwo" the first line ends at 3 and the next begins at 5.
    size_t end =
        newLine > begin && newLine < text.size() && text[newLine - 1] == '\r' ? newLine - 1 : newLine;
    while (width > 0 && widthOf(text.substr(begin, end - begin)) > width) {
      // At least one letter is taken, so the loop ends even when no letter fits.
      size_t next = fitting(begin, end, width);
      lines_.push_back({begin, next});
      begin = next;
    }
    lines_.push_back({begin, end});
    if (newLine == text.size()) return;
    begin = newLine + 1;
  }
}

/// Where the next line begins: behind the last blank before the width, or in the middle of a long word.
size_t EditLines::fitting(size_t begin, size_t end, int width) const {
  size_t next = begin + 1;
  while (next < end && widthOf(text_.substr(begin, next + 1 - begin)) <= width) ++next;
  // A blank at `next` counts too: if just "two three" fits, the blank behind it hangs over and the
  // next line begins with the following word.
  size_t blank = text_.rfind(' ', next);
  return blank != std::string_view::npos && blank > begin && blank < end ? blank + 1 : next;
}

std::string_view EditLines::text(int line) const {
  return text_.substr(begin(line), end(line) - begin(line));
}

int EditLines::lineOf(size_t index) const {
  // Searched from the last line, so an index where a long line was broken belongs to the later
  // one.
  int line = count() - 1;
  while (line > 0 && begin(line) > index) --line;
  return line;
}

int EditLines::xOf(size_t index) const {
  int line = lineOf(index);
  return widthOf(text(line).substr(0, index - begin(line)));
}

size_t EditLines::indexAt(int line, int x) const {
  std::string_view letters = text(line);
  for (size_t i = 0; i < letters.size(); ++i) {
    int left = widthOf(letters.substr(0, i)), right = widthOf(letters.substr(0, i + 1));
    // The letter's middle decides: between 10 and 16, an x of 12 gives the place before it and 13
    // goes on.
    if (x < (left + right + 1) / 2) return begin(line) + i;
  }
  return end(line);
}

int EditLines::widthOf(std::string_view text) const {
  SIZE size{};
  GetTextExtentPoint32A(dc_, text.data(), static_cast<int>(text.size()), &size);
  return size.cx;
}

}  // namespace platform
