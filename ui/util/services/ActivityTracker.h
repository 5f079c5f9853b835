#pragma once
#include "ui/util/options/QnlProduct.h"

namespace kiv {

/// Counts how the product is used, for those customers who take part; items are numbers. The libraries that keep the
/// counts may be missing: then, and where the product does not count, the answer is FALSE. They are loaded for the
/// length of one call.
class ActivityTracker {
public:
  BOOL WriteData(WORD item, const char* serialNumber) { return WriteData(item, 1, 1, serialNumber); }
  BOOL WriteData(WORD item, int value, const char* serialNumber) {
    return WriteData(item, value, 1, serialNumber);
  }
  BOOL WriteData(WORD item, int value, DWORD count, const char* serialNumber);
  BOOL WriteData(WORD item, const char* text, DWORD length, const char* serialNumber);

private:
  template <class Write>
  BOOL record(WORD item, const char* serialNumber, Write write);

  QnlProduct product_;
  CSpy spy_;
};

}  // namespace kiv
