#include "ui/util/services/CDataRetriever.h"

#include "framework/libraries/OutsideLibrary.h"
#include "ui/util/options/QnlProduct.h"

namespace kiv {
namespace {

// As the library counts.
constexpr int kTakesPart = 2;
constexpr int kDoesNot = 3;

OutsideLibrary load() {
  return OutsideLibrary(QnlProduct().getText("IDO_DATARETRIEVER_FILENAME"));
}

}  // namespace

int CDataRetriever::GetParticipationLevel() {
  const OutsideLibrary library = load();
  auto query = library.find<int()>("QueryParticipationLevel");
  int level = query ? query() : 0;
  if (query && level != kTakesPart && level != kDoesNot) level = 9;
  CSpy().trace("CDataRetriever::GetParticipationLevel()...level = %d", level);
  return level;
}

BOOL CDataRetriever::SetParticipationLevel(int level) {
  const OutsideLibrary library = load();
  auto set = library.find<int(int)>("SetParticipationLevel");
  return set && set(level == 1 ? kTakesPart : kDoesNot) == 1;
}

}  // namespace kiv
