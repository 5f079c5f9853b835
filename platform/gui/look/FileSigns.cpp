#include "platform/gui/look/FileSigns.h"

#include "platform/gui/look/Strokes.h"

void platform::look::fileSign(HDC dc, POINT at, FileSign sign) {
  switch (sign) {
    case FileSign::kDrive:
      return sprite(dc, at,
                    {"", "", "", "", "", "WWWWWWWWWWWWWWg", "W-------------gD", "W-------------gD",
                     "W-DDDDDDD--yy-gD", "W-------------gD", "gggggggggggggggD", " DDDDDDDDDDDDDDD"});
    case FileSign::kFolder:
      return sprite(dc, at,
                    {"", "", "  ggggg", " gyWyWyg", "gyWyWyWygggggg", "gWWWWWWWWWWWWgD", "gWyWyWyWyWyWygD",
                     "gWWyWyWyWyWyWgD", "gWyWyWyWyWyWygD", "gWWyWyWyWyWyWgD", "gWyWyWyWyWyWygD",
                     "gWWyWyWyWyWyWgD", "ggggggggggggggD", " DDDDDDDDDDDDDD"});
    case FileSign::kOpenFolder:
      return sprite(dc, at,
                    {"", "", "  ggggg", " gyWyWyg", "gyWyWyWygggggg", "gWyWyWyWyWyWygD", "gWyWgggggggggggg",
                     "gyWgWWWWWWWWWWWg", "gWygyWyWyWyWyWgD", "gygyWyWyWyWyWygD", "gWgyWyWyWyWyWgD",
                     "ggyWyWyWyWyWygD", "gggggggggggggD", " DDDDDDDDDDDDD"});
    case FileSign::kPrinter:
      return sprite(
          dc, at,
          {"", "    gggggggg", "    gPPPPPPgD", "    gPggggPgD", "    gPPPPPPgD", " ggggPggggPgggg",
           " gWWWWWWWWWWWWgD", " gW----------ggD", " gW-------yy-ggD", " gW----------ggD", " ggggggggggggggD",
           "  gPPPPPPPPPPgD", "  gPPPPPPPPPPgD", "  ggggggggggggD", "   DDDDDDDDDDDD"});
    case FileSign::kComputer:
      return sprite(
          dc, at,
          {"", "  WWWWWWWWWWWg", "  W----------gD", "  W-gggggggW-gD", "  W-gbbbbbbW-gD", "  W-gbbbbbbW-gD",
           "  W-gbbbbbbW-gD", "  W-gbbbbbbW-gD", "  W-WWWWWWWW-gD", "  ggggggggggggD", "   DDDDDDDDDDDD",
           " WWWWWWWWWWWWWWg", " W--------yy--gD", " ggggggggggggggD", "  DDDDDDDDDDDDDD"});
    default:
      return sprite(dc, at,
                    {"", "  gggggggg", "  gPPPPPPgD", "  gPPPPPPgPD", "  gPPPPPPDDDD", "  gPPPPPPPPPD",
                     "  gPggggggPPD", "  gPPPPPPPPPD", "  gPggggggggD", "  gPPPPPPPPPD", "  gPggggggPPD",
                     "  gPPPPPPPPPD", "  gPPPPPPPPPD", "  DDDDDDDDDDD"});
  }
}
