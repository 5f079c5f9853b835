#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "driver/journal/Reader.h"

namespace kiv {

/// How pages lie on a side, which is what the printer prints at once.
struct Layout {
  /// Throws Damaged when the journal wants what nobody can print.
  explicit Layout(const journal::Reader& journal);

  enum { kOnePage, kSeveralPages, kBooklet, kPoster } kind = kOnePage;
  int rows = 1, columns = 1;  // of upright pages on a side; of sides that make a poster
  bool isLandscape = false;   // all of a booklet, as most of its pages are: it is folded as a whole
  bool hasFrames = false;
  bool hasCropMarks = false;
  int bundle = 0;     // sheets of a booklet that are folded together
  DWORD skipped = 0;  // parts of a poster, as bits
  /// The paper lies the other way than its pages.
  bool isTurned() const { return kind != kPoster && rows != columns; }

  struct Grid {
    int rows, columns;
  };
  /// Of pages on a side, which all lie the same way.
  Grid gridOf(bool areLandscape) const { return areLandscape ? Grid{columns, rows} : Grid{rows, columns}; }
};

struct Side {
  /// Place by place, as one reads. Some may be empty.
  std::vector<std::optional<size_t>> pages;
  int part = 0;          // of a poster
  bool isWhole = false;  // one page as it is, whatever the layout
};

/// Whether that page can be on a side which begins with the other one.
using GoesWith = std::function<bool(size_t first, size_t page)>;

/// What goes to the printer, one side behind the other.
///
/// People turn a two-sided document's paper by hand. All fronts come first, a page that tells how to turn it, then all
/// backs. Such journals end with that page and an empty one, which is the back of a last sheet that has none:
///
///   1 2 3 how empty     1 3 how 2 empty; the last page first: 3 1 how empty 2
std::vector<Side> arrangeSides(const journal::Reader& journal, const Layout& layout,
                               const GoesWith& goesWith);

}  // namespace kiv
