#pragma once
// Everybody can make names below run/, also one that another's program needs, and then a file, folder, pipe, link or
// socket of a stranger lies there. Administrators move it away. Other users cannot, and have a second name:
//
//   NAME          of a trusted user, or nobody's yet
//   NAME~~ANY     of a user who has found a stranger's NAME. Nobody can know the end before, and take that, too
//
// Whoever looks for something under a name goes by its owner.

#include <string>

#include "platform/base/Root.h"

namespace platform {

/// Where a trusted user of that computer has put what bears the name in that path; the path itself when there is none.
std::string placeToFind(const std::string& path, const std::string& computer = root());

/// Where this process can put it. What an earlier one has left may still be there.
std::string placeToMake(const std::string& path);

}  // namespace platform
