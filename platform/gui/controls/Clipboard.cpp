#include "platform/gui/controls/Clipboard.h"

#include <unistd.h>

#include <fstream>
#include <iterator>

#include "platform/base/Root.h"
#include "platform/files/NewFile.h"

namespace platform {
namespace {

// Each user has a file of his own: what somebody copies is nobody else's business.
std::string path() {
  return runPath("clipboard/" + std::to_string(geteuid()));
}

}  // namespace

std::string copiedText() {
  std::ifstream file(path(), std::ios::binary);
  return {std::istreambuf_iterator(file), {}};
}

void copyToAll(std::string_view text) {
  replaceFile(path(), kForItsCreator, text);
}

}  // namespace platform
