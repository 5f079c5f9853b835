#pragma once
#include <string>

#include "platform/include/windef.h"
#include "platform/spooler/PrintKey.h"

namespace platform {

/// Drivers count in an INI file of the Windows folder what their printers do, in a section for each printer at its
/// port: "Vorn X100 Series, USB001". Whoever prints has no right to change that file, and yet his documents count.
///
/// Writes such a number for a process that may be anybody's. Answers a code: 5 for all that is no count of that
/// printer, in a file that an administrator's program has begun.
DWORD writeCount(const PrinterSettings& printer, const std::string& file, const std::string& section,
                 const std::string& key, const std::string& value);

}  // namespace platform
