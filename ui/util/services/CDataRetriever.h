#pragma once
#include <windows.h>

namespace kiv {

/// Whether the customer takes part in the counting of use.
class CDataRetriever {
public:
  /// 2 he does, 3 he does not, 9 the library says something else, 0 there is no library.
  int GetParticipationLevel();
  /// 1: he does; anything else: he does not. FALSE when it could not be kept.
  BOOL SetParticipationLevel(int level);
};

}  // namespace kiv
