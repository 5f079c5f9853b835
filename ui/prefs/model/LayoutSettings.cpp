/*
 * Lists the chosen sheets of a square poster as ranges.
 */
#include "ui/prefs/model/LayoutSettings.h"

namespace kiv {

CString LayoutSettings::describePosterPages() const {
  const LONG count = GetPosterRows() * GetPosterColumns();
  const PosterPages pages = GetPosterPagesToSave();
  // The size is asked first: only 2 to 4 rows keep count within the 16 flags.
  if (getPosterSize() == 0 ||
      std::all_of(pages.begin(), pages.begin() + count, [](LONG page) { return page == 1; }))
    return "";
  CString text;
  for (LONG first = 0; first < count; ++first) {
    if (pages[first] != 1) continue;
    LONG last = first;
    while (last + 1 < count && pages[last + 1] == 1) ++last;
    text.AppendFormat(text.IsEmpty() ? "%d" : ", %d", first + 1);
    if (last > first) text.AppendFormat("-%d", last + 1);
    // Goes on behind the range: flags 0, 1, 1, 0 give "2-3".
    first = last;
  }
  return text;
}

}  // namespace kiv
