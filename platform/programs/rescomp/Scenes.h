#pragma once
#include "platform/programs/rescomp/Drawing.h"

namespace rescomp {

// Larger pictures than signs and buttons. All fill what they are given.

/// Hills under the sun: what printed pictures show.
void photo(Drawing& drawing, const Rect& area);
/// An all-in-one that prints a photo.
void printer(Drawing& drawing);
void printer(Drawing& drawing, const Rect& area);
/// One at the foot of a coloured band: banner, COLOUR
void banner(Drawing& drawing);
void phone(Drawing& drawing);
void phone(Drawing& drawing, const Rect& area);
/// One of a row of tabs above their pages, with a sign over its text: tab, SIGN. The one that is down opens to its
/// page.
void tab(Drawing& drawing);
/// What lies behind such a row, with nothing below it: band, HEIGHT
void band(Drawing& drawing);
/// With the colours of its inks; an empty place for one that is off: cartridge, COLOUR, COLOUR ...
void cartridge(Drawing& drawing);
/// The head of a menu, with that printer and two round corners.
void head(Drawing& drawing);
/// One whose lid is open, with a photo on the glass.
void scanner(Drawing& drawing);
/// A speech balloon whose tip is near its upper left corner: balloon, COLOUR
void balloon(Drawing& drawing);
/// The window that follows a printed document, in the colours of a skin: skin, TITLE, GROUND, INK
void skin(Drawing& drawing);
/// A question mark, for help.
void question(Drawing& drawing);
/// A globe, for links into the web. It leaves the first column free: captions begin behind it.
void globe(Drawing& drawing);

}  // namespace rescomp
