#pragma once

namespace platform::gdi {

/// On a computer of 256 colours, which says so in computer.conf (colours=256), programs choose the screen's colours
/// before they draw. The window in front has its way, the others hear of it and draw anew. Here that is all there is to
/// it: pictures have 32 bits a pixel on every computer, so every colour is there whatever the palettes say.
bool screenHasPalette();

}  // namespace platform::gdi
