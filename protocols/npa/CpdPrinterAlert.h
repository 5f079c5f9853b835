#pragma once
#include <map>

#include "framework/base/Data.h"

namespace kiv {

/// An alert of a Cpd printer whose meaning is known; there are three kinds.
class CpdPrinterAlert {
public:
  /// The printer was switched on again, and has forgotten which alerts it was asked for.
  static bool isPorAlert(const Data& alert);
  /// The printer has thrown away the rest of a cancelled job, and listens again.
  static bool isCancelAcknowledged(const Data& alert);
  /// Brings new values for records of the printer's cache.
  static bool isStatusAlert(const Data& alert);
  static bool isValid(const Data& alert);

  /// Raises a Win32Exception with code 87 for anything else.
  explicit CpdPrinterAlert(const Data& alert);

  /// By the id of the cache record that it is for. Answers 0 or 1168: only status alerts have any.
  int getField(WORD id, Data& value) const;

private:
  std::map<WORD, Data> fields_;
};

}  // namespace kiv
