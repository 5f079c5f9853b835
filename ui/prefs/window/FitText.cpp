#include "ui/prefs/window/FitText.h"

#include <algorithm>

namespace kiv {

CString FitText(CDC& dc, const CString& text, int width) {
  constexpr int kMargin = 4;
  if (dc.GetTextExtent(text).cx + kMargin < width) return text;
  const int room = width - kMargin - dc.GetTextExtent("...").cx;
  int length = std::max(text.GetLength() - 1, 1);
  while (length > 1 && dc.GetTextExtent(text.Left(length)).cx > room) --length;
  return text.Left(length) + "...";
}

}  // namespace kiv
