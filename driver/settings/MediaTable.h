#pragma once
#include "driver/settings/LCDEVMODE.h"

namespace kiv {

/// A kind of paper that a document can be printed on. What the printer detects is one of them.
struct MediaKind {
  LONG type;            // as in dmMediaType
  int engineCode;       // what the print engine calls it
  const char* counter;  // of the pages that were printed on it; null where nobody counts them

  /// Null for what no document can have.
  static const MediaKind* find(LONG type);
  /// Plain paper for those.
  static const MediaKind& get(LONG type);
};

}  // namespace kiv
