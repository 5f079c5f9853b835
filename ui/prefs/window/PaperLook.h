#pragma once
#include <windows.h>

namespace kiv {

/// What a size of paper is called and how it is drawn: numbers of texts and pictures.
struct PaperLook {
  UINT name = 0;
  UINT portrait = 0, landscape = 0;  // 0 is no picture

  /// By its code. A size that nobody knows has a name, too.
  static PaperLook get(LONG size);
};

}  // namespace kiv
