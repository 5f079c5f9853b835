#pragma once
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// How windows name and show the cartridge with that id. Both are numbers of resources.
struct CartridgeLook {
  UINT name, picture;
  bool isKnown;  // else the host has given a number that there is not
};
/// The place is 0 or 1: an empty one has its own picture.
CartridgeLook getCartridgeLook(DWORD id, int place);
UINT GetCartridgeBitmapID(int id);

/// New cartridges count from now on. One that the product does not take in that place becomes an invalid one.
void correctCartridges(INKINFO& ink);

}  // namespace kiv
