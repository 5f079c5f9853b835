#pragma once
#include <optional>

#include "ui/util/registry/CRegistry.h"

namespace kiv {

// Single values of an open key, without the exceptions where a missing one is nothing unusual.

/// Nothing when there is none, or none of that size.
std::optional<DWORD> readNumber(CRegistry& key, const char* name);
/// Nothing, too, when it does not fit with its terminating zero.
std::optional<CString> readText(CRegistry& key, const char* name, DWORD size = MAX_PATH);

// These throw what the key throws.

void writeNumber(CRegistry& key, const char* name, DWORD value);
void writeText(CRegistry& key, const char* name, const CString& value);

/// One part of a printer's key, which is made when it is not there.
class PrinterPartKey : public CRegistry {
public:
  PrinterPartKey(const CString& printer, const char* part) {
    SetFriendlyName(printer);
    DWORD disposition = 0;
    Create(disposition, 0, part, 0, KEY_ALL_ACCESS, nullptr);
  }
};

}  // namespace kiv
