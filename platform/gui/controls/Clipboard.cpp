#include "platform/gui/controls/Clipboard.h"

#include <sys/stat.h>
#include <unistd.h>

#include <fstream>
#include <iterator>

#include "platform/base/SharedPlace.h"
#include "platform/files/NewFile.h"

namespace platform {
namespace {

// Each user has a file of his own: what somebody copies is nobody else's business.
std::string path() {
  return runPath("clipboard/" + std::to_string(geteuid()));
}

}  // namespace

// Another user may have been first with the name, to say what this one pastes.
std::string copiedText() {
  const std::string place = placeToFind(path());
  struct stat found;
  if (lstat(place.c_str(), &found) != 0 || found.st_uid != geteuid()) return "";
  std::ifstream file(place, std::ios::binary);
  return {std::istreambuf_iterator(file), {}};
}

void copyToAll(std::string_view text) {
  replaceFile(placeToMake(path()), kForItsCreator, text);
}

}  // namespace platform
