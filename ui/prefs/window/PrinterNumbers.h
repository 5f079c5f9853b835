#pragma once
#include <optional>

#include "ui/util/registry/CRegistry.h"

namespace kiv {

/// What windows remember for a printer, in its registry keys. Not everybody may write those, and that must not keep a
/// window from working: nothing here throws.
class PrinterNumbers {
public:
  explicit PrinterNumbers(const CString& printer) { key_.SetFriendlyName(printer); }

  /// False for who may not write there.
  bool open(const char* subKey);
  /// When it is missing, nothing; the next time it will be `otherwise`.
  std::optional<LONG> readOrStore(const char* subKey, const char* name, LONG otherwise);
  void store(const char* subKey, const char* name, LONG value);

private:
  CRegistry key_;
};

}  // namespace kiv
