/*
 * Writes and reads the entries that tell clients where an interface is served. The publisher
 * prepares a draft and renames it into place, and the descriptor it returns keeps the lock that
 * makes the entry count. The finder looks for an administrator's entry first and for the user's
 * own only if that yields nothing. Both sides build the path with the same function, so they agree
 * on the name.
 */
#include "platform/rpc/Endpoints.h"

#include <sys/stat.h>

#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "platform/base/FileLock.h"
#include "platform/base/Root.h"
#include "platform/base/SharedPlace.h"
#include "platform/com/ClassNames.h"
#include "platform/winsock/Network.h"

namespace platform::rpc {
namespace {

std::string pathOf(const std::string& computer, const RPC_SYNTAX_IDENTIFIER& interface, uid_t owner) {
  std::string path = computer + "/run/rpc/" + textOf(interface.SyntaxGUID) + '.' +
                     std::to_string(interface.SyntaxVersion.MajorVersion);
  return isAdministrator(owner, computer) ? path : path + '~' + std::to_string(owner);
}

// Everybody can put anything into that folder: a pipe must not stop the reader, nor a long file fill its memory.
std::string readEntry(const std::string& computer, const std::string& path) {
  // O_NOFOLLOW refuses a symbolic link in the entry's place.
  Descriptor file(open(placeToFind(path, computer).c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK));
  struct stat found;
  // Asks about the open file, not the path, so the owner checked is that of the file read below.
  if (!file || fstat(file, &found) != 0 || !isTrusted(found.st_uid, computer)) return {};
  // Filled with zeros and read up to 1023 bytes, so the text always ends with a zero.
  char text[1024] = "";
  return hasWriterElsewhere(file) && read(file, text, sizeof text - 1) > 0 ? text : "";
}

}  // namespace

// Complete and locked before others can open it: who may read it could lock it, too.
Descriptor publishEndpoints(const RPC_SYNTAX_IDENTIFIER& interface,
                            const std::vector<InternetPlace>& places) {
  std::string lines, path = pathOf(root(), interface, geteuid()), draft = path + ".XXXXXX";
  for (auto [address, port] : places) lines += textOfAddress(address) + ' ' + std::to_string(port) + '\n';
  // Replaces the X's in draft with a unique ending and creates the file for its owner alone.
  // Nobody else can open it until fchmod, by which time the lock is held.
  Descriptor file(mkostemp(draft.data(), O_CLOEXEC));
  if (!file) return file;
  // The rename replaces an earlier entry in one step: readers find the old one or the new one,
  // never half of either.
  if (write(file, lines.data(), lines.size()) == std::ssize(lines) && lockBytes(file, F_WRLCK) &&
      fchmod(file, 0644) == 0 && rename(draft.c_str(), placeToMake(path).c_str()) == 0)
    return file;
  unlink(draft.c_str());
  return Descriptor();
}

std::vector<InternetPlace> findEndpoints(const std::string& computer,
                                         const RPC_SYNTAX_IDENTIFIER& interface) {
  std::string text = readEntry(computer, pathOf(computer, interface, 0));
  if (text.empty()) text = readEntry(computer, pathOf(computer, interface, geteuid()));
  std::vector<InternetPlace> places;
  std::istringstream lines(text);
  uint16_t port;
  for (std::string word; lines >> word >> port;)
    if (auto address = addressIn(word)) places.push_back({*address, port});
  return places;
}

}  // namespace platform::rpc
