/*
 * Selects and realizes a 256-colour palette for a window or a drawing, but only where the device
 * reports a palette of 256 entries.
 */
#include "ui/util/dialogs/realizePalette.h"

namespace kiv {

static bool hasPalette(const CDC& dc) {
  return dc.GetDeviceCaps(RASTERCAPS) & RC_PALETTE && dc.GetDeviceCaps(SIZEPALETTE) == 256;
}

void usePalette(CDC& dc, CPalette256& colours) {
  if (!hasPalette(dc)) return;
  dc.SelectPalette(colours.GetPalette(), FALSE);
  dc.RealizePalette();
}

void realizePalette(CWnd& window, CPalette256& colours) {
  CClientDC dc(&window);
  if (!hasPalette(dc)) return;
  CPalette* previous = dc.SelectPalette(colours.GetPalette(), FALSE);
  if (dc.RealizePalette()) window.Invalidate();
  // The context gets its former palette back before CClientDC releases it.
  dc.SelectPalette(previous, TRUE);
}

}  // namespace kiv
