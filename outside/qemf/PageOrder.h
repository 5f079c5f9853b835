#pragma once
#include <cstddef>
#include <vector>

#include "driver/journal/Reader.h"

namespace kiv {

/// Which of the journal's pages go to the printer, one behind the other.
///
/// People turn a two-sided document's paper by hand. All fronts come first, a page that tells how to turn it, then all backs.
/// Such journals end with that page and an empty one, which is the back of a last sheet that has none:
///
///   1 2 3 how empty     1 3 how 2 empty; the last page first: 3 1 how empty 2
std::vector<size_t> orderPages(const journal::Reader& journal);

}  // namespace kiv
