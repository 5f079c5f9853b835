#pragma once
#include "ui/util/controls/CPalette256.h"

namespace kiv {

// What a window with pictures does with their colours on a screen that shows 256 at a time. On others nothing.

/// For a drawing: the context uses them from now on.
void usePalette(CDC& dc, CPalette256& colours);
/// On WM_PALETTECHANGED and WM_QUERYNEWPALETTE: the window is painted again when its colours have changed.
void realizePalette(CWnd& window, CPalette256& colours);

}  // namespace kiv
