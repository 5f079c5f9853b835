#include "driver/journal/Brush.h"

#include <cstring>

#include "driver/journal/Bitmap.h"
#include "driver/journal/Journal.h"

namespace kiv::journal {

BOOL Brush::RealizeQEMFBrush(BRUSHOBJ* brush, const SURFOBJ* pattern, XLATEOBJ* colours, ULONG hatch,
                             DWORD key) {
  Brush made{.kind = kSolid, .colour = hatch & 0xFFFFFF, .key = key};
  std::string bitmap;
  if (hatch & RB_DITHERCOLOR) {
    // A journal mixes no colours: the page does when it is played.
  } else if (hatch < HS_DDI_MAX) {
    made.kind = kHatched;
    made.hatch = hatch;
    made.colour = XLATEOBJ_iXlate(colours, 1);
    made.background = XLATEOBJ_iXlate(colours, 0);
  } else if (pattern && pattern->iBitmapFormat >= BMF_1BPP && pattern->iBitmapFormat <= BMF_32BPP) {
    Bitmap copy(*pattern, colours, {0, 0, pattern->sizlBitmap.cx, pattern->sizlBitmap.cy});
    made.kind = kPattern;
    made.content = copy.content();
    bitmap = copy.header(copy.width());
    made.headerSize = static_cast<DWORD>(bitmap.size());
    made.bitsSize = static_cast<DWORD>(copy.size());
    bitmap += copy.allRows();
  } else {
    return FALSE;
  }
  void* memory = BRUSHOBJ_pvAllocRbrush(brush, static_cast<ULONG>(sizeof made + bitmap.size()));
  if (!memory) return FALSE;
  std::memcpy(memory, &made, sizeof made);
  std::memcpy(static_cast<char*>(memory) + sizeof made, bitmap.data(), bitmap.size());
  return TRUE;
}

}  // namespace kiv::journal
