#pragma once
#include "platform/programs/rescomp/Drawing.h"

namespace rescomp {

// What comes out of a printer, for the pictures of its preferences. A sheet is white, with a black line round it and
// its shadow. Where a shape has a LANDSCAPE, 1 turns the sheet; without numbers it stands upright.

/// With a picture and lines of text, in a quality from 0, an empty sheet, to 4, all picture: print, QUALITY, GREY,
/// LANDSCAPE
void print(Drawing& drawing);
/// An empty one in the proportions of its paper: paper, WIDTH, LENGTH
void paper(Drawing& drawing);
/// Two picture cards on such a sheet: cards, WIDTH, LENGTH
void cards(Drawing& drawing);
/// envelope, WIDTH, LENGTH
void envelope(Drawing& drawing);
/// Printed to its edges: full, LANDSCAPE
void full(Drawing& drawing);
/// A photo in its usual proportions, with a white margin or without: snapshot, MARGIN
void snapshot(Drawing& drawing);
/// A banner, whose sheets hang together: chain, LANDSCAPE
void chain(Drawing& drawing);
/// Several pages on a sheet: fields, PAGES, LANDSCAPE, BORDERS, EDGE. The edge is that of two-sided printing, as below.
void fields(Drawing& drawing);
/// A poster of so many sheets in each direction, with marks where it is cut: grid, SHEETS, MARKS
void grid(Drawing& drawing);
/// One sheet of such a poster, counted from 1, or the place of one that is left out: part, SHEETS, NUMBER, PRINTED
void part(Drawing& drawing);
/// Two-sided, held together at the side, 1, or at the head, 2: bound, EDGE, GREY
void bound(Drawing& drawing);
/// How a stack that is printed on one side goes back into the printer, with the same edge first, 1, or the other one,
/// 2, in black and white: restack, EDGE
void restack(Drawing& drawing);
/// Groups of broken lines, one of which is straight.
void alignment(Drawing& drawing);
/// Two pages on a sheet that is folded.
void booklet(Drawing& drawing);
/// Left and right exchanged.
void mirrored(Drawing& drawing);
/// Three sheets, once or three times, and which number lies on top: copies, COUNT, COLLATED, TOP
void copies(Drawing& drawing);

// Signs.

/// A picture that becomes sharp towards the right.
void sharpened(Drawing& drawing);
void warning(Drawing& drawing);
/// Four squares in the colours of ink.
void inks(Drawing& drawing);
/// To save something, and to throw it away.
void disk(Drawing& drawing);
void cross(Drawing& drawing);

}  // namespace rescomp
