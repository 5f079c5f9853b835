#include "platform/gui/look/FileSigns.h"

#include "platform/gui/look/Strokes.h"

void platform::look::fileSign(HDC dc, POINT at, FileSign sign) {
  switch (sign) {
    case FileSign::kDrive:
      return sprite(dc, at,
                    {"", "", "", "", "  WWWWWWWWWWWW", " W------------gD", "W------------ggD",
                     "WWWWWWWWWWWWWggD", "W-----------gggD", "W--------yy-gggD", "W-DDDDDD----gggD",
                     "W-----------ggD", "WggggggggggggD", " DDDDDDDDDDDD"});
    case FileSign::kFolder:
      return sprite(dc, at,
                    {"", "", "  ggggg", " gyWyWyg", "gyWyWyWygggggg", "gWWWWWWWWWWWWgD", "gWyWyWyWyWyWygD",
                     "gWWyWyWyWyWyWgD", "gWyWyWyWyWyWygD", "gWWyWyWyWyWyWgD", "gWyWyWyWyWyWygD",
                     "gWWyWyWyWyWyWgD", "ggggggggggggggD", " DDDDDDDDDDDDDD"});
    case FileSign::kOpenFolder:
      return sprite(dc, at,
                    {"", "", "  ggggg", " gyWyWyg", "gyWyWyWygggggg", "gWyWyWyWyWyWygD", "gyWgggggggggggggD",
                     "gWgWWWWWWWWWWWgD", "gygyWyWyWyWyWygD", "ggWyWyWyWyWyWgDD", "ggyWyWyWyWyWygD",
                     "gWyWyWyWyWyWygDD", "gggggggggggggD", " DDDDDDDDDDDDDD"});
    default:
      return sprite(dc, at,
                    {"", "  gggggggg", "  gPPPPPPgD", "  gPPPPPPgPD", "  gPPPPPPDDDD", "  gPPPPPPPPPD",
                     "  gPggggggPPD", "  gPPPPPPPPPD", "  gPggggggggD", "  gPPPPPPPPPD", "  gPggggggPPD",
                     "  gPPPPPPPPPD", "  gPPPPPPPPPD", "  DDDDDDDDDDD"});
  }
}
