#pragma once
#include <string_view>
#include <vector>

#include "platform/include/wingdi.h"

namespace platform {

/// The lines of a field, and where their letters stand. Made anew for each use, with the field's font selected.
class EditLines {
public:
  /// One line, whatever stands in it; or several, broken where the text says so and at blanks before `width`, 0 for
  /// as wide as they are.
  EditLines(HDC dc, std::string_view text);
  EditLines(HDC dc, std::string_view text, int width);

  int count() const { return static_cast<int>(lines_.size()); }
  int height() const { return height_; }
  std::string_view text(int line) const;
  size_t begin(int line) const { return lines_[static_cast<size_t>(line)].begin; }
  size_t end(int line) const { return lines_[static_cast<size_t>(line)].end; }
  int lineOf(size_t index) const;

  /// From the line's first letter.
  int xOf(size_t index) const;
  size_t indexAt(int line, int x) const;
  int widthOf(std::string_view text) const;

private:
  struct Line {
    size_t begin, end;  // without what ends it
  };
  size_t fitting(size_t begin, size_t end, int width) const;

  const HDC dc_;
  const std::string_view text_;
  int height_;
  std::vector<Line> lines_;
};

}  // namespace platform
