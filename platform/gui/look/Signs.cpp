// The signs of message boxes.

#include "platform/gui/look/Strokes.h"

namespace platform::look {
namespace {

/// Its outline and what it is filled with; 30 x 30.
void disc(HDC dc, POINT at, int outline, int body) {
  // Where a line begins, and how much of it on each side is outline; the lower half is the upper one's mirror.
  constexpr struct {
    // The first line has {10, 5}: 30 - 2 * 10 leaves 10 pixels, and 5 on each side make all of it
    // outline. The second, {7, 3}, is 16 wide with a body of 10.
    int from, outline;
  } kLines[] = {{10, 5}, {7, 3}, {6, 2}, {5, 2}, {4, 1}, {3, 1}, {2, 2}, {1, 2},
                {1, 1},  {1, 1}, {0, 1}, {0, 1}, {0, 1}, {0, 1}, {0, 1}};
  constexpr int kSize = 30;
  for (int i = 0; i < kSize / 2; ++i)
    for (int y : {at.y + i, at.y + kSize - 1 - i}) {
      // The two rows of a turn have the same shape: for i = 0 they are 0 and 29, for i = 14 they
      // meet as 14 and 15.
      int from = kLines[i].from, width = kSize - 2 * from, edge = kLines[i].outline;
      fill(dc, at.x + from, y, width, 1, outline);
      // The outline is painted over the full width first, and the body then covers its middle.
      // Where the edges take up all of the line there is no body.
      if (width > 2 * edge) fill(dc, at.x + from + edge, y, width - 2 * edge, 1, body);
    }
}

void errorSign(HDC dc, POINT at) {
  // With one pixel left free on each side, a disc of 30 sits in the middle of an icon of 32 x 32.
  disc(dc, {at.x + 1, at.y + 1}, kSignDarkRed, kSignRed);
  // The cross is 14 x 14 and goes from 9 to 22, so its middle is the disc's.
  sprite(dc, {at.x + 9, at.y + 9},
         {"WWW        WWW", "WWWW      WWWW", "WWWWW    WWWWW", " WWWWW  WWWWW", "  WWWWWWWWWW",
          "   WWWWWWWW", "    WWWWWW", "    WWWWWW", "   WWWWWWWW", "  WWWWWWWWWW", " WWWWW  WWWWW",
          "WWWWW    WWWWW", "WWWW      WWWW", "WWW        WWW"});
}

void informationSign(HDC dc, POINT at) {
  disc(dc, {at.x + 1, at.y + 1}, COLOR_BTNSHADOW, COLOR_WINDOW);
  // The dot covers rows 6 to 9 and the stem rows 12 to 24. Both are 4 wide from column 14, which
  // is the middle of 32.
  fill(dc, at.x + 14, at.y + 6, 4, 4, kSignBlue);
  fill(dc, at.x + 14, at.y + 12, 4, 13, kSignBlue);
}

void questionSign(HDC dc, POINT at) {
  disc(dc, {at.x + 1, at.y + 1}, COLOR_BTNSHADOW, COLOR_WINDOW);
  // The two empty rows let the disc show between the hook and its dot.
  sprite(dc, {at.x + 11, at.y + 6},
         {"  bbbbbb", " bbbbbbbb", "bbbb  bbbb", "bbb    bbb", "bbb    bbb", "      bbbb", "     bbbb",
          "    bbbb", "   bbbb", "   bbb", "   bbb", "   bbb", "", "", "   bbbb", "   bbbb", "   bbbb",
          "   bbbb"});
}

void warningSign(HDC dc, POINT at) {
  // There is no disc beneath: the blanks around the triangle leave the caller's ground as it is.
  sprite(dc, {at.x + 1, at.y + 2},
         {"              ##",
          "              ##",
          "             #yy#",
          "             #yy#",
          "            #yyyy#",
          "            #yyyy#",
          "           #yyyyyy#",
          "          ##y####y##",
          "          #yy####yy#",
          "         ##yy####yy##",
          "         #yyy####yyy#",
          "        ##yyy####yyy##",
          "        #yyyy####yyyy#",
          "       ##yyyy####yyyy##",
          "       #yyyyy####yyyyy#",
          "      #yyyyyy####yyyyyy#",
          "      #yyyyyy####yyyyyy#",
          "     #yyyyyyyyyyyyyyyyyy#",
          "     #yyyyyyyyyyyyyyyyyy#",
          "    #yyyyyyyyyyyyyyyyyyyy#",
          "    #yyyyyyyy####yyyyyyyy#",
          "   #yyyyyyyyy####yyyyyyyyy#",
          "   #yyyyyyyyy####yyyyyyyyy#",
          "  #yyyyyyyyyyyyyyyyyyyyyyyy#",
          " ##yyyyyyyyyyyyyyyyyyyyyyyy##",
          " #yyyyyyyyyyyyyyyyyyyyyyyyyy#",
          "##############################"});
}

}  // namespace

void messageIcon(HDC dc, POINT at, UINT kind) {
  // The type of a message box also holds its buttons and other flags, which the mask takes away. A
  // type without one of these four signs draws nothing.
  switch (kind & MB_ICONMASK) {
    case MB_ICONERROR:
      return errorSign(dc, at);
    case MB_ICONWARNING:
      return warningSign(dc, at);
    case MB_ICONINFORMATION:
      return informationSign(dc, at);
    case MB_ICONQUESTION:
      return questionSign(dc, at);
  }
}

}  // namespace platform::look
